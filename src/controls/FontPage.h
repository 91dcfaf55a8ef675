// Where the user sets the fonts of printed items: those of as many as he selects at once. Albums print
// titles, too, which have fonts of their own.
#pragma once

#include "CFont.h"

#include <QList>
#include <QWidget>

class QCheckBox;
class QComboBox;
class QLabel;
class QListWidget;
class QRadioButton;

class FontPage : public QWidget {
    Q_OBJECT

public:
    // For a single item there is no list.
    FontPage(const QStringList& items, bool hasTitles, QWidget* parent = nullptr);

    void setFonts(const QList<CFont>& contents, const QList<CFont>& titles = {});
    const QList<CFont>& contents() const { return m_contents; }
    const QList<CFont>& titles() const { return m_titles; }

    bool editsTitles() const;
    QList<int> selected() const;
    void selectAll();

signals:
    void changed();          // a font, by the user
    void selectionChanged(); // or the other kind of fonts is edited

private:
    QList<CFont>& edited() { return editsTitles() ? m_titles : m_contents; }
    void showFont();
    QString enteredName() const;
    double enteredSize() const;
    void setName();
    void setSize();
    template <typename Change>
    void change(Change&& change);

    QList<CFont> m_titles;
    QList<CFont> m_contents;
    QListWidget* lstFontList;
    QRadioButton* optTitle = nullptr;
    QRadioButton* optContent = nullptr;
    QComboBox* cboFontName;
    QComboBox* cboFontSize;
    QCheckBox* chkFont[4]; // bold, underline, italic, struck through
    QLabel* lblSample;
};
