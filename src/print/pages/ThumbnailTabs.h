// The pages of the page setup that lay out thumbnail sheets, and the named sets of all their values. They
// belong together: a change of paper, margins or counts proposes new cells.
#pragma once

#include "NamedSets.h"
#include "ThumbnailStyle.h"

#include <QObject>

#include <functional>

class CaptionItemList;
class CellSample;
class FontPage;
class NumberBox;
class QCheckBox;
class QComboBox;
class QLabel;
class QPushButton;
class QRadioButton;
class QWidget;

class ThumbnailTabs : public QObject {
    Q_OBJECT

public:
    // What the other pages know: how pages lie on their sheets, the distances of header and footer.
    struct Others {
        std::function<SheetStyle()> sheet;
        std::function<QPair<double, double>()> positions;
        std::function<void(double, double)> setPositions;
    };
    ThumbnailTabs(QWidget* window, const Others& others);

    struct Tab {
        QWidget* page;
        QString caption;
        std::function<void()> reset;
    };
    const QList<Tab>& tabs() const { return m_tabs; }
    QWidget* setBar() const { return m_setBar; } // stands over the pages

    void save() const;
    QPair<double, double> margins() const; // above and below the photos, mm
    // The cells get room or lose it; what is in them stays. The user is told when they become too small.
    void followSheet(bool tells);

private:
    struct Length { // of a cell
        double ThumbnailCell::*value;
        NumberBox* box;
        QLabel* most;
    };
    struct LineFields {
        QCheckBox* isPrinted;
        QComboBox* width;
        QPushButton* color;
        QLabel* sample;
        ThumbnailLine line;
        double usual;
    };
    QWidget* makeSetBar();
    QWidget* makeBasicPage();
    QWidget* makeDetailPage();
    QWidget* makeCommentPage();
    QWidget* makeFontPage();
    QWidget* makeFramePage();
    void makeLine(LineFields& fields, const QString& objectName, const QString& caption, const QString& what,
                  QWidget* page);

    void show(const ThumbnailStyle& style);
    void showBasics();
    void showPaperNames();
    void showCell();
    void showBounds();
    void showLine(LineFields& fields, const ThumbnailLine& line);
    ThumbnailStyle style() const;

    void choosePaper();
    bool hasRoom(const ThumbnailStyle& style, const SheetStyle& sheet) const;
    bool changeBasics(); // takes them back when the cells become too small
    void changeCell(const QObject* field);
    void chooseSet(int index);
    void saveSet();

    QWidget* m_window;
    Others m_others;
    QList<Tab> m_tabs;
    NamedSets m_sets{"LXTHM", ".thm", "ThDef"};
    ThumbnailStyle m_style; // as it was accepted last: paper, counts, margins and cell
    SheetStyle m_sheet;

    QWidget* m_setBar;
    QComboBox* cboThumbSetting;
    QComboBox* cboThumbPaperSize;
    QRadioButton* optPortrait;
    QRadioButton* optLandscape;
    NumberBox* txtThumbRows;
    NumberBox* txtThumbCols;
    NumberBox* txtMargin[4]; // left, top, right, bottom
    QLabel* lblCellSize[2];  // on the pages of the sheet and of the cell
    QLabel* lblPhotoCount;
    QWidget* picThumbSample;
    NumberBox* txtThumbWidth;
    NumberBox* txtThumbHeight;
    NumberBox* txtCommentHeight;
    NumberBox* txtBlankLevel;
    NumberBox* txtBlankVertical;
    QList<Length> m_lengths;
    CellSample* picThumbCell;
    QComboBox* cboThumbView;
    QComboBox* cboThumbPosi;
    CaptionItemList* m_items;
    QCheckBox* chkCloseBlank;
    FontPage* m_fonts;
    LineFields m_pageLine, m_photoLine;
};
