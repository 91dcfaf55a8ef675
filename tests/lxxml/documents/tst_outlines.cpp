// Writes every delivery file from a job whose columns hold their own names, and compares it with the outline
// that the standard gives: no element is misspelt, misplaced, filled from a wrong column, or there when it
// shouldn't be.
#include "CreatePHOTO03.h"
#include "Outlines.h"
#include "SampleJob.h"
#include "Text.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QRegularExpression>
#include <QTest>
#include <QXmlStreamReader>

namespace {

// Fills a sample job with text columns that hold their own names, lets the document writers make
// XML from it, and compares the result line by line with an outline. The parsed outline goes
// through expected, which gives the lines due for a set of empty columns, while fill puts the same
// set into the job and written flattens the file to the same form. That set links both sides, so a
// column must have the same name in the job, the outline and the set. Each outline is tried with
// eight sets, and the tables are refilled before each of them.
struct Table {
    const char* name;
    const char* keys = ""; // set beside the texts
};
constexpr Table lists[] = {
    {"tManageKosyu"},
    {"tManageAddr"},
    {"tManageReserve"},
    {"tManageBunyaCode"},
    {"tManageKeyword"},
    {"tManageKasenCode", "RosenID"},
    {"tManageLRCode", "RosenID"},
    {"tPicInfoDra", "PicInfoID"},
    {"tPicInfoDraNote", "PicInfoID DraViewNo"},
    {"tPicInfoFolderNote", "PicInfoID"},
    {"tPicInfoShootNote", "PicInfoID"},
    {"tPicInfoManageNote", "PicInfoID"},
    {"tPicInfoNote", "PicInfoID"},
};
// These get one record at most, whatever the count asked of the lists.
constexpr Table single[] = {{"tManageRosen"}, {"tManageSokuten", "RosenID"}, {"tManageKyorihyo", "RosenID"}};

// How an outline knows a column.
QString nameOf(const QString& table, const QString& column) {
    // Several tables have a column Note, so it takes the name of its table without the first
    // letter: Note of tPicInfoDraNote is known as PicInfoDraNote.
    return column == u"Note" ? table.sliced(1) : column;
}

struct Line {
    // The number of leading spaces, one for each level; written indents in the same way, so both
    // can be compared as plain strings.
    int depth = 0;
    QString name, text, instead, with;
    // Set by a star after the name: the element is kept though nothing in it is filled.
    bool stays = false;
};

// The placeholders are replaced before the lines are matched, so they may stand for a column as
// well as for a part of a fixed text. A line "  A* B else C with D" gives depth 2, name A, text B,
// instead C, with D, and stays.
QList<Line> parse(const Outline& outline) {
    static const QRegularExpression form(
        R"(^( *)([^ *]+)(\*?)(?: ("[^"]*"|[^" ]+))?(?: else (\S+))?(?: with (\S+))?$)");
    QString text = QString::fromStdString(outline.text);
    text.replace("$file", outline.file).replace("$standard", outline.standard);
    text.replace("$own", outline.own);
    QList<Line> lines;
    for (const QString& line : text.split('\n', Qt::SkipEmptyParts)) {
        const auto match = form.match(line);
        // Stops the whole run, as a line passed over here would silently drop an element from the
        // comparison.
        if (!match.hasMatch()) qFatal("not a line of an outline: %s", qPrintable(line));
        lines << Line{int(match.captured(1).size()),
                      match.captured(2),
                      match.captured(4),
                      match.captured(5),
                      match.captured(6),
                      !match.captured(3).isEmpty()};
    }
    return lines;
}

// A text in quotes is fixed; anything else names one or more columns.
bool isColumn(const Line& line) {
    return !line.text.isEmpty() && !line.text.startsWith('"');
}

// The columns of a text, without the numbers of lists.
QStringList columnsOf(const QString& text) {
    // Everything from the first = or # on is cut from a part, so "A#1,B#2" gives A and B, and
    // "A=5" gives A.
    static const QRegularExpression end("=.*|#.*"), joint("[+,]");
    QStringList columns;
    for (QString part : text.split(joint))
        columns << part.remove(end);
    return columns;
}

using Columns = QSet<QString>;

// With a comma each column is blanked on its own and the comma stays: "A,B" with A empty gives
// ",B". In other texts the first column alone decides whether the element counts as empty. "A=5"
// looks at column A but expects 5, for columns that don't hold their own name.
QString textOf(const Line& line, const Columns& empty) {
    if (!isColumn(line)) return QString(line.text).remove('"');
    const QStringList columns = columnsOf(line.text);
    const bool isEmpty = empty.contains(columns.first());
    if (line.text.contains(',')) { // each for itself
        QStringList parts;
        for (const QString& column : columns)
            parts << (empty.contains(column) ? "" : column);
        return parts.join(',');
    }
    if (!isEmpty) return line.text.section('=', -1).replace('+', ' '); // so line breaks are converted
    // The substitute after "else" is due when the column is empty, unless the column after "with"
    // is empty too; then there is no text at all.
    return line.with.isEmpty() || !empty.contains(columnsOf(line.with).first()) ? line.instead : QString();
}

// What the outline makes of a job in which the columns are empty, from the line on.
struct Part {
    QStringList lines;
    // True if the element or something kept below it has a text.
    bool isFilled = false;
};
// Goes down the outline recursively. The position moves past the line and all deeper ones even if
// the element is dropped, so the caller goes on with the next sibling.
Part expected(const QList<Line>& lines, qsizetype& at, const Columns& empty) {
    const Line& line = lines[at++];
    const QString text = textOf(line, empty);
    Part part{{QString(line.depth, ' ') + line.name + (text.isEmpty() ? "" : ' ' + text)}, !text.isEmpty()};
    // The root counts as a group even without children, so the rule about "with" below can't
    // remove it.
    const bool isGroup = line.depth == 0 || (at < lines.size() && lines[at].depth > line.depth);
    while (at < lines.size() && lines[at].depth > line.depth) {
        const Part child = expected(lines, at, empty);
        part.lines << child.lines;
        part.isFilled |= child.isFilled;
    }
    // A leaf that has a "with" but no substitute goes when that other column is empty, even if its
    // own column is filled or it has a star.
    const bool isLost = !isGroup && line.instead.isEmpty() && !line.with.isEmpty() &&
                        empty.contains(columnsOf(line.with).first());
    // Emptiness climbs up: if all children are dropped, the group has nothing filled and is
    // dropped by its own parent's call as well. A starred child without text keeps its own line
    // but doesn't count as filled, so it can't hold a group without a star.
    return isLost || (!line.stays && !part.isFilled) ? Part() : part;
}

// Gives one line for each element: its indentation, its name and its text.
QStringList written(const QByteArray& file) {
    QString text = Text::fromCp932(file);
    // The bytes are decoded already, so the reader starts behind the XML declaration.
    text.remove(0, text.indexOf("?>") + 2);
    QXmlStreamReader xml(text);
    QStringList lines;
    int depth = 0;
    while (!xml.atEnd()) {
        const auto token = xml.readNext();
        if (token == QXmlStreamReader::DTD) {
            // The system identifier opens the first line, and the root then puts its name before
            // it and its version behind. So the document type must come before the root, or there
            // is no first line to add to.
            lines << xml.dtdSystemId().toString();
        } else if (token == QXmlStreamReader::StartElement) {
            if (depth == 0) {
                const QString version = xml.attributes().value("DTD_version").toString();
                lines.first().prepend(xml.name().toString() + ' ');
                if (!version.isEmpty()) lines.first() += ' ' + version;
            } else {
                lines << QString(depth, ' ') + xml.name().toString();
            }
            ++depth;
        } else if (token == QXmlStreamReader::EndElement) {
            --depth;
        } else if (token == QXmlStreamReader::Characters && !xml.isWhitespace()) {
            // Text belongs to the element started last. White space between elements is skipped,
            // or it would be added to the line before.
            lines.last() += ' ' + xml.text().toString();
        }
    }
    // An error becomes a line of its own, so a broken or empty file shows up as a difference.
    if (xml.hasError()) lines << xml.errorString();
    return lines;
}

} // namespace

class OutlinesTest : public QObject {
    Q_OBJECT

private slots:
    void initTestCase();
    void everyFileIsAsTold_data();
    void everyFileIsAsTold();
    void everyTableHasItsOutline();

private:
    void fill(const Columns& empty, int count, bool isEngagement);
    void fillRow(const Table& table, int number, const Columns& empty);
    QByteArray write(const Outline& outline, const Columns& empty);

    SampleJob m_job;
    // The ID of the one photo, which the records of the picture tables refer to.
    int m_photo = 0;
};

void OutlinesTest::initTestCase() {
    for (const char* title : {"FormalTitle", "FormalTitleNoVer"})
        basRegCtrlEx::SaveAppSetting("Common", title, title);
    mdlLX6App::Reload();
    m_photo = m_job.addPhoto(m_job.addFolder("土工"));
}

// In record 2 a text column Koho holds "Koho#2", which tells both the column and the record that a
// value came from. Empty columns are left out of the insert.
void OutlinesTest::fillRow(const Table& table, int number, const Columns& empty) {
    const Database& job = m_job.database();
    QList<std::pair<QString, QVariant>> values;
    // DraViewNo puts two records under each number: 1 and 2 give 1, 3 and 4 give 2.
    for (const QString& key : QString(table.keys).split(' ', Qt::SkipEmptyParts))
        values.append({key, key == u"PicInfoID" ? m_photo : key == u"DraViewNo" ? (number + 1) / 2 : 1});
    // Columns and types are read from the database itself, so a new text column is filled without
    // a change here. Integer columns whose names end in ID get the record's number, except the
    // keys, which are set above and mustn't be listed twice.
    for (Query column(job, "SELECT name, type FROM pragma_table_info(?)", {table.name}); column.next();) {
        const QString name = column.text(0), known = nameOf(table.name, name);
        if (column.text(1).startsWith("TEXT") && !empty.contains(known))
            values.append({name, known + '#' + QString::number(number)});
        else if (name.compare("vno", Qt::CaseInsensitive) == 0 || name == u"ViewNo")
            values.append({name, number});
        else if (column.text(1).startsWith("INTEGER") && name.endsWith("ID", Qt::CaseInsensitive) &&
                 !QString(table.keys).split(' ').contains(name))
            values.append({name, number});
    }
    job.insert(table.name, values);
}

// The lists have so many records; none at all when the columns are those of lists.
void OutlinesTest::fill(const Columns& empty, int count, bool isEngagement) {
    const Database& job = m_job.database();
    Transaction transaction(job);
    for (const char* table : {"tManageInfo", "tPicInfo"}) {
        // This record is made anew because its DataType depends on the kind of the job; the record
        // of the photo stays and is only updated.
        if (QByteArrayView(table) == "tManageInfo") {
            job.execute("DELETE FROM tManageInfo");
            job.insert(table, {{"ID", 1}, {"DataType", isEngagement ? 2 : 1}});
        }
        QStringList texts;
        for (Query column(job, "SELECT name FROM pragma_table_info(?) WHERE type LIKE 'TEXT%'", {table});
             column.next();)
            texts << QString("%1 = '%2'")
                         .arg(column.text(0), empty.contains(column.text(0)) ? "" : column.text(0));
        job.execute(QString("UPDATE %1 SET %2").arg(table, texts.join(',')));
    }
    job.execute("UPDATE tManageInfo SET UseKKOrderCode = 1");
    // These two hold digits instead of their names. They must follow the update above, which would
    // overwrite them.
    if (!empty.contains("KojiNendo")) job.execute("UPDATE tManageInfo SET KojiNendo = '2007'");
    if (!empty.contains("KKMLDR")) job.execute("UPDATE tManageInfo SET KKMLDR = '1'");

    for (const Table& table : single) {
        job.execute(QString("DELETE FROM ") + table.name);
        if (count > 0) fillRow(table, 1, empty);
    }
    for (const Table& table : lists) {
        job.execute(QString("DELETE FROM ") + table.name);
        // With a count of 2 there is one drawing, and both of its notes get DraViewNo 1. With 4
        // there are four drawings, and the notes go in pairs to the numbers 1 and 2.
        const bool isSingle = count == 2 && QByteArrayView(table.name) == "tPicInfoDra";
        for (int number = 1; number <= (isSingle ? 1 : count); ++number)
            fillRow(table, number, empty);
    }
    // The maker is kept in the settings and not in the job, so it is set apart from the columns
    // and outside the transaction.
    for (const char* maker : {"MakerName", "MakerContact"})
        basRegCtrlEx::SaveAppSetting("Common", maker, empty.contains(maker) ? "" : maker);
    transaction.commit();
}

QByteArray OutlinesTest::write(const Outline& outline, const Columns& empty) {
    DocumentWriter index(outline.kind);
    CreatePHOTO03 photo;
    photo.UpperStandardName = "UpperStandard";
    if (!empty.contains("MediaInfo")) photo.MediaInfo = "MediaInfo";
    photo.Portal = !outline.isAlone;
    photo.ExportPhoto04DTD = outline.code != 9;
    // The reference binds to the chosen object itself, so a photo writer keeps its own behaviour.
    DocumentWriter& writer = outline.kind == DocumentKind::Photo ? photo : index;
    writer.DatabaseFile = m_job.databaseFile();
    writer.StandardType = outline.code;
    QFile file(m_job.folder() + "/test.xml");
    NoProgress nobody;
    // All cases write to the same path. Leaving here on failure keeps the file of an earlier case
    // from being read as this one's result.
    if (!writer.CreateXMLDoc() || !writer.SaveXMLDoc(file.fileName(), nobody)) return {};
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

void OutlinesTest::everyFileIsAsTold_data() {
    QTest::addColumn<int>("number");
    // Indexed by the value of DocumentKind, so the names must stand in the order of that
    // enumeration.
    static const char* const kinds[] = {"works", "engagement", "works-supplement", "engagement-supplement",
                                        "photo"};
    int number = 0;
    for (const Outline& outline : outlines())
        QTest::addRow("%s%02d%s %s", kinds[int(outline.kind)], outline.code, outline.isAlone ? "-alone" : "",
                      outline.own)
            << number++;
}

void OutlinesTest::everyFileIsAsTold() {
    QFETCH(int, number);
    const Outline& outline = outlines()[number];
    const QList<Line> lines = parse(outline);
    const bool isFirst = outline.kind == DocumentKind::Photo && outline.code == 1;
    const int count = isFirst ? 4 : 2;

    // Once whole, once empty, once without the records of lists, and in between with every third column
    // empty: so each is seen empty beside others that are filled.
    QStringList columns;
    // PicInfoDra is the Note of tPicInfoDra; it is put in beforehand, as the third case has no
    // records in that table.
    Columns all, ofLists{"PicInfoDra"};
    for (const Line& line : lines)
        if (isColumn(line))
            for (const QString& column : columnsOf(line.text)) {
                // The list keeps the order of first appearance, since a column's place in it
                // decides which case it falls into.
                if (!columns.contains(column)) columns << column;
                if (line.text.contains('#')) ofLists << column;
            }
    all = Columns(columns.begin(), columns.end());
    QList<Columns> cases{{}, all, ofLists, {}, {}, {}};
    // Both columns of a pair go into the same case, by the place of the partner named here.
    static const QMap<QString, QString> partners{{"Koho", "Kosyu"}, {"Addr", "AddrCode"}}; // of paired lists
    for (const QString& column : std::as_const(columns)) {
        const qsizetype place = columns.indexOf(partners.value(column, column));
        // The column at index 4 is empty in case 3 + 4 % 3 = 4. If the outline lacks the partner,
        // the column goes to case 3.
        cases[3 + (place < 0 ? 0 : place % 3)] << column;
    }

    // And every second group empty beside others.
    cases.resize(8);
    for (qsizetype i = 0, group = 0; i < lines.size(); ++i) {
        // A group is a run of neighbouring lines of one depth. Groups 0 and 1 are empty in case 6,
        // 2 and 3 in case 7, 4 and 5 in case 6 again.
        if (i > 0 && lines[i].depth != lines[i - 1].depth) ++group;
        if (isColumn(lines[i]))
            for (const QString& column : columnsOf(lines[i].text))
                cases[6 + group % 4 / 2] << column;
    }

    for (qsizetype i = 0; i < cases.size(); ++i) {
        fill(cases[i], i == 2 ? 0 : count, QByteArrayView(outline.own) == "GyomuOrderCode");
        qsizetype at = 0;
        const QStringList told = expected(lines, at, cases[i]).lines,
                          found = written(write(outline, cases[i]));
        // Runs to the end of the longer list; value gives an empty string past the end of the
        // other, so missing and surplus lines at the end are found too.
        for (qsizetype line = 0; line < std::max(told.size(), found.size()); ++line)
            if (told.value(line) != found.value(line))
                QFAIL(qPrintable(QString("case %1, line %2: '%3', not '%4'")
                                     .arg(i)
                                     .arg(line + 1)
                                     .arg(found.value(line), told.value(line))));
    }
}

// The rows of the other test come from the outlines, so a table without one would go unnoticed
// there. This goes the other way, from the codes of each kind to the outlines.
void OutlinesTest::everyTableHasItsOutline() {
    for (const DocumentKind kind : documentKinds)
        for (const int code : DocumentTable::codes(kind))
            QVERIFY2(std::ranges::any_of(outlines(),
                                         [&](const Outline& o) { return o.kind == kind && o.code == code; }),
                     qPrintable(QString("%1 %2").arg(int(kind)).arg(code)));
}

QTEST_MAIN(OutlinesTest)
#include "tst_outlines.moc"
