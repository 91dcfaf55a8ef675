// The header and the footer of printed pages, as the user set them up, and their page numbers.
#pragma once

#include "CFont.h"

#include <QSizeF>
#include <QStringList>

class PagePainter;
struct CPrintManageInfo;

struct PageLine {
    // What it shows; the lists of the page setup have this order.
    enum Kind {
        Nothing,
        Page,
        PageOfTotal,
        PageWord,
        PageOfTotalWord,
        Dashes,
        DashesOfTotal,
        JobName,
        River,
        Place,
        FreeText,
        FolderTree, // on thumbnail sheets only
    };
    enum Align { Left, Centre, Right };

    int kind = Nothing;
    QString freeText;
    double position = 10; // mm from the paper's edge
    int align = Centre;
    CFont font;

    static const QStringList& kindNames();
    static PageLine load(const QString& name); // "Header" or "Footer"
    void save(const QString& name) const;
    bool operator==(const PageLine&) const = default;
};

struct PageLines {
    PageLine header;
    PageLine footer;
    bool hasFirstNumber = false;
    int firstNumber = 1;
    bool hasTotal = false;
    int total = 0;
    bool mirrorsEven = false; // left and right change places on even pages
    double marginLeft = 12.7; // mm
    double marginRight = 12.7;
    double marginTop = 12.7;
    double marginBottom = 12.7;
    // The works for which they were set up, and others with which the user has printed them since: texts and
    // numbers may be meant for the first alone.
    QStringList jobs;

    static PageLines load();
    // Without the margins and the mirror, which have settings of their own. What was changed is for these
    // works.
    void save(const CPrintManageInfo& info);

    // The sheet's size is in twips.
    void draw(PagePainter& painter, int page, int pageCount, const QSizeF& sheet,
              const CPrintManageInfo& info) const;
    void keepFor(const CPrintManageInfo& info); // the user has seen them with these works
    QString textOf(const PageLine& line, int page, int pageCount, const CPrintManageInfo& info) const;

private:
    void tellOfOthers(PagePainter& painter, const PageLine& line, int page,
                      const CPrintManageInfo& info) const;
    void drawTree(PagePainter& painter, const PageLine& line, const QSizeF& sheet, const QString& text) const;
};
