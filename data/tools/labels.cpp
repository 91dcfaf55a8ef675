// Makes the label styles that ship with the programs from their readable source.
// labels <source> <folder>
#include "PagePainter.h"
#include "Twips.h"
#include "basDesignFileIO.h"
#include "basGetData.h"

#include <QDir>
#include <QFile>
#include <QMap>
#include <QTextStream>

#include <cmath>
#include <stdexcept>

namespace {

// parts[0] tells what the line is and so what the parts after it mean. A null mark stands for
// both.
struct Line {
    QChar only; // for works or for engagements alone
    QStringList parts;
};

using Source = QMap<QString, QList<Line>>; // the lines of styles and blocks, by their heads

// Collects the lines under their heads before any is used, so a block may stand below the styles
// that use it. Two heads with the same text share one list.
Source readSource(const QString& path) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) throw std::runtime_error("can't read the source");
    Source source;
    QString head;
    for (QString line : QString::fromUtf8(file.readAll()).split(u'\n')) {
        if (line.trimmed().isEmpty() || line.startsWith(u'#')) continue;
        if (line.startsWith(u"style ") || line.startsWith(u"block ")) {
            head = line.trimmed();
            continue;
        }
        // The mark is the first letter of the line, without a bar after it: "Kbox|10 20 5" becomes
        // 'K' with the parts "box" and "10 20 5". Lines for both therefore can't begin with a
        // capital K or G.
        const QChar only = line[0] == u'K' || line[0] == u'G' ? line[0] : QChar();
        if (!only.isNull()) line.remove(0, 1);
        QStringList parts;
        for (const QString& part : line.split(u'|'))
            parts << part.trimmed();
        source[head].append({only, parts});
    }
    return source;
}

int twips(double mm) {
    return int(std::nearbyint(Twips::fromMm(mm)));
}

QList<double> numbers(const QString& text) {
    QList<double> numbers;
    for (const QString& number : text.split(u' ', Qt::SkipEmptyParts))
        numbers << number.toDouble();
    return numbers;
}

class Maker {
public:
    Maker(const Source& source, int showType) : m_source(source), m_showType(showType) {}

    LabelStyle make(const QString& name) {
        LabelStyle style;
        style.LabelKind = m_showType;
        // An unknown name gives an empty list and so ends in the exception below. Objects go to
        // the sheet of the layout line before them, so a style has to begin with a layout: last()
        // needs a sheet.
        for (const Line& line : m_source.value(QStringLiteral("style ") + name)) {
            if (line.parts[0] == u"layout") {
                style.sheets.append(sheet(line.parts));
            } else {
                add(style.sheets.last().DPages[0], line, {});
            }
        }
        if (style.sheets.isEmpty()) throw std::runtime_error("a style without layouts");
        return style;
    }

private:
    static LabelSheet sheet(const QStringList& parts) {
        constexpr int userSize = 42;
        LabelSheet sheet;
        sheet.Name = parts[1];
        sheet.Comment = parts[2];
        // Other papers give width and height in millimetres, as in "100 62"; for A4 the size
        // fields keep their defaults.
        if (parts[3] != u"A4") {
            const QList<double> size = numbers(parts[3]);
            sheet.SizeNo = userSize;
            sheet.SIZE = {twips(size[0]), twips(size[1])};
        }
        sheet.shType = parts[4].toInt();
        sheet.PosName = QStringLiteral("標準印刷位置");
        if (parts.size() > 5) {
            const QList<double> way = numbers(parts[5]);
            sheet.PrtMode = LabelSheet::TwoUp;
            sheet.PrtPosiX = twips(way[0]);
            sheet.PrtPosiY = twips(way[1]);
        }
        return sheet;
    }

    // Places are in millimetres from corner, the origin of the block that the line stands in. A
    // use calls this again for each line of its block with the corner moved: a box at "5 5" in a
    // block used at "20 30" lands at 25, 35. Blocks may nest but must not come back to themselves,
    // as nothing would end the recursion.
    void add(LabelPage& page, const Line& line, const QPointF& corner) {
        // Lines with G are left out unless the labels are for engagements, and those with K when
        // they are. On a use line the mark decides about the whole block.
        if (!line.only.isNull() && (line.only == u'G') != (m_showType == basGetData::Engagement)) return;
        const QString& what = line.parts[0];
        if (what == u"use") {
            const QList<double> at = numbers(line.parts[2]);
            const auto block = m_source.constFind(QStringLiteral("block ") + line.parts[1]);
            if (block == m_source.constEnd()) throw std::runtime_error("an unknown block");
            for (const Line& each : *block)
                add(page, each, corner + QPointF(at[0], at[1]));
            return;
        }
        const QList<double> place = numbers(line.parts[1]);
        const QPointF at = corner + QPointF(place[0], place[1]);
        // A missing height is the width, so "10 20 5" is a square of 5.
        const double width = place[2], height = place.value(3, width);
        const QStringList look = line.parts.last().split(u' ');
        const auto put = [&](LabelBox& box) {
            box.prt = look.contains(QStringLiteral("hidden"));
            box.Left = twips(at.x());
            box.Top = twips(at.y());
            // Rounds the sum, not the width alone, so boxes that touch in millimetres get the same
            // edge in twips.
            box.Right = twips(at.x() + width);
            box.Bottom = twips(at.y() + height);
        };
        if (what == u"circle") {
            CCirPrintStyle circle;
            put(circle);
            circle.rd = circle.Width() / 2;
            page.Cirs.append(circle);
        } else if (what == u"box") {
            CSquarePrintStyle square;
            put(square);
            square.Pattern = int(Filling::None);
            page.Squares.append(square);
        } else if (what == u"fold") {
            // Goes from corner to corner, so a level fold must give its height as 0, as in "0 148
            // 210 0"; without it the line would slant.
            CLinePrintStyle fold;
            fold.X1 = twips(at.x());
            fold.Y1 = twips(at.y());
            fold.X2 = twips(at.x() + width);
            fold.Y2 = twips(at.y() + height);
            fold.BorderStyle = 2; // dotted
            page.Lines.append(fold);
        } else if (what == u"text" || what == u"data") {
            CDataPrintStyle box;
            put(box);
            setLook(box, line.parts[3].toDouble(), look);
            if (what == u"text") {
                CLabelPrintStyle label;
                static_cast<LabelTextBox&>(label) = box;
                label.Text = line.parts[2];
                page.Labels.append(label);
            } else {
                setItem(box, line.parts[2]);
                page.Datas.append(box);
            }
        } else {
            throw std::runtime_error("an unknown object");
        }
    }

    static void setLook(LabelTextBox& box, double points, const QStringList& look) {
        const auto place = [&](const char* second, const char* third) {
            return look.contains(QLatin1String(third)) ? 2 : look.contains(QLatin1String(second)) ? 1 : 0;
        };
        box.Font.Name = QStringLiteral("ＭＳ ゴシック");
        box.Font.Size = points;
        box.Font.Bold = look.contains(QStringLiteral("bold"));
        // Row times three plus column: "middle right" is 1 * 3 + 2 = 5, and a look without such
        // words is 0.
        box.Align = place("middle", "bottom") * 3 + place("center", "right");
        box.WordWrap = look.contains(QStringLiteral("wrap"));
        box.Direct = look.contains(QStringLiteral("down"));
        if (look.contains(QStringLiteral("underline"))) box.BorderStyle = 2;
    }

    void setItem(CDataPrintStyle& box, const QString& name) const {
        box.StartRow = 1;
        // The fields are the counters themselves, so they hold the found place on return. Sources
        // are searched in order: a name that several have is taken from the first.
        for (box.shNo = 0; box.shNo < basGetData::SourceCount; ++box.shNo) {
            box.dtNo = int(basGetData::GetItemNames(m_showType, box.shNo).indexOf(name));
            if (box.dtNo >= 0) return;
        }
        throw std::runtime_error("an unknown text of the job: " + name.toStdString());
    }

    // Not a copy: the source must outlive the maker.
    const Source& m_source;
    int m_showType;
};

} // namespace

int main(int argc, char** argv) {
    try {
        if (argc != 3) throw std::runtime_error("usage: labels <source> <folder>");
        const Source source = readSource(QFile::decodeName(argv[1]));
        const QDir folder(QFile::decodeName(argv[2]));
        folder.mkpath(QStringLiteral("."));
        const auto write = [&](const char* file, const char* style, int showType) {
            basDesignFileIO::WriteStyleFile(folder.filePath(QLatin1String(file)),
                                            Maker(source, showType).make(QLatin1String(style)));
        };
        // The first two come from the same style; the marks K and G and the item numbers make the
        // difference.
        write("KDefault.ztd", "Default", basGetData::Works);
        write("GDefault.ztd", "Default", basGetData::Engagement);
        write("Tempstl.ztd", "Tempstl", basGetData::Works);
        return 0;
    } catch (const std::exception& failure) {
        QTextStream(stderr) << failure.what() << '\n';
        return 1;
    }
}
