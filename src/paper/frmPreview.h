// The preview of anything that is printed: sheet by sheet, as it comes out of the printer. From here the user
// prints, and changes how it will look.
#pragma once

#include "CommandBars.h"
#include "Deferred.h"
#include "PrintSetup.h"
#include "SheetPlan.h"

#include <QDialog>

#include <functional>

class PagedDocument;
class QLabel;
class QStatusBar;
class SheetView;

// What a feature adds to its preview, or leaves out.
struct PreviewOffers {
    // Shows the page setup over the preview; true when something changed. Without one there is no such
    // button.
    std::function<bool(QWidget*)> pageSetup = {};
    bool pageMoves = true;
    bool parity = true;                        // printing odd or even pages only
    bool explainsSpread = false;               // tells once why two pages don't fit onto small paper
    QList<CommandBars::Command> commands = {}; // more buttons; "run" tells of a click
    QWidget* bar = nullptr;                    // below the tool bar
    bool isDesigner = false;                   // begins at 100 % and zooms by steps of 20
};

class frmPreview : public QDialog {
    Q_OBJECT

public:
    frmPreview(QWidget* owner, PagedDocument& document, PrintSetup& setup, PreviewOffers offers = {});

    int currentSheet() const { return m_sheet; }
    void showSheet(int sheet);
    void refresh(); // the document, its style or the paper have changed
    void print();
    void ShowPageSet();

signals:
    void run(const QString& command); // one of the feature's own

private:
    SheetPlan plan() const;
    void runCommand(const QString& id);
    void setZoom(double zoom);
    void updateToolBar();
    void redraw();
    void explainSpread();

    PagedDocument& m_document;
    PrintSetup& m_setup;
    PreviewOffers m_offers;
    int m_sheet = 1;
    double m_zoom;
    bool m_hasExplained = false;

    CommandBars m_bars;
    SheetView* vpBack;
    QLabel* lblProblems;
    QLabel* lblPage;
    QLabel* lblZoom;
    Deferred m_redraw;
};
