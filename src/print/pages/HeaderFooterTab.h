// What stands above and below the pages, and how they are numbered.
#pragma once

#include "PageLines.h"

#include <QWidget>

#include <functional>

class NumberBox;
class QButtonGroup;
class QCheckBox;
class QComboBox;
class QLabel;
class QToolButton;

class HeaderFooterTab : public QWidget {
    Q_OBJECT

public:
    // Only thumbnail sheets can show the tree of their folders.
    explicit HeaderFooterTab(bool offersTree, QWidget* parent = nullptr);

    void reset();
    void save(const CPrintManageInfo& info) const;

    QPair<double, double> positions() const; // of header and footer, mm
    void setPositions(double header, double footer);
    // Tells the room above and below the photos of a thumbnail sheet.
    std::function<QPair<double, double>()> margins;

private:
    struct Line {
        QString name; // what users call it
        PageLine line;
        QComboBox* kind;
        NumberBox* position;
        QButtonGroup* align;
        QToolButton* font;
        QLabel* sample;
    };
    QWidget* makeLine(Line& line, const QString& name, const QString& objectName);
    void show(const PageLines& lines);
    void showLine(Line& line);
    void showSample(const Line& line);
    void chooseKind(Line& line);
    void chooseFont(Line& line);
    void checkPosition(Line& line);

    const bool m_offersTree;
    Line m_header, m_footer;
    QCheckBox* chkBeginPage;
    NumberBox* txtBeginPage;
    QCheckBox* chkTotalPage;
    NumberBox* txtTotalPage;
};
