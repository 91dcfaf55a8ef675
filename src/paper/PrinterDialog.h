// Asks for printer, paper, pages and copies. The owner may also offer its page setup here, and have the
// choice shown in a preview instead of printed.
#pragma once

#include "PrintSetup.h"
#include "SheetPlan.h"

#include <QDialog>
#include <QHash>

class PaperBox;
class QCheckBox;
class QComboBox;
class QLabel;
class QRadioButton;
class QSpinBox;

// The pages that the user wants.
struct PageChoice {
    enum Kind { All, Current, Range };
    Kind kind = All;
    int first = 1, last = 1;
    Parity parity = Parity::All;
};

class PrinterDialog : public QDialog {
    Q_OBJECT

public:
    enum Answer { Cancelled, Print, Redraw, PageSetup }; // all but the first take over the choice

    struct Offers {
        int pageCount = 1;
        bool currentPage = false;
        bool parity = false; // odd or even pages only
        bool redraw = false;
        bool pageSetup = false;
    };

    static Answer ask(QWidget* owner, const Offers& offers, PrintSetup& setup, PageChoice& pages);

private:
    PrinterDialog(QWidget* owner, const Offers& offers, const PrintSetup& setup, const PageChoice& pages);

    QWidget* printerBox();
    QWidget* pagesBox(const Offers& offers, const PageChoice& pages);
    QWidget* copiesBox();
    void addButtons(const Offers& offers);
    void showPrinter(); // what depends on it
    void take();        // the choice from the fields

    PrintSetup m_setup;
    PageChoice m_pages;
    QHash<QString, PrintSetup> m_left; // by the names of printers to which the user may come back

    QComboBox* cboPrinter;
    PaperBox* m_paper;
    QRadioButton* optAll;
    QRadioButton* optCurrent;
    QRadioButton* optRange;
    QSpinBox* txtFrom;
    QSpinBox* txtTo;
    QComboBox* cboParity;
    QSpinBox* txtCopies;
    QCheckBox* chkCollate;
    QComboBox* cboSides;
};
