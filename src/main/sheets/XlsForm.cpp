/*
 * Puts texts into the cells of an existing .xls file while everything else in it is kept. The
 * constructor splits the workbook stream into records, one list for the globals and one for each
 * sheet. setText() changes only these lists in memory, and holds() searches them. save() joins
 * them again, corrects the sheet positions in the globals and copies the other streams from the
 * source file. It reads that file a second time, so the file must still be there and unchanged.
 */
#include "XlsForm.h"

#include "Failure.h"
#include "Paths.h"

#include <QFile>
#include <QRegularExpression>
#include <QtEndian>

#include <algorithm>
#include <gsf/gsf-infile-msole.h>
#include <gsf/gsf-input-memory.h>
#include <gsf/gsf-outfile-msole.h>
#include <gsf/gsf-output-memory.h>
#include <gsf/gsf-utils.h>
#include <memory>

// The file is a small file system; the cells lie in its stream "Workbook", which is a list of records.
namespace {

enum RecordType : quint16 {
    Formula = 0x0006,
    EndOfPart = 0x000a,
    Continuation = 0x003c,
    Encryption = 0x002f,
    Sheet = 0x0085,
    Numbers = 0x00bd,
    Blanks = 0x00be,
    RichLabel = 0x00d6,
    CellBlocks = 0x00d7,
    SharedLabel = 0x00fd,
    Blank = 0x0201,
    Number = 0x0203,
    Label = 0x0204,
    BoolOrError = 0x0205,
    FormulaText = 0x0207,
    RowIndex = 0x020b,
    ShortNumber = 0x027e,
    BeginOfPart = 0x0809,
};

// FormulaText is left out on purpose: it holds the text result of the formula before it and isn't
// a cell of its own. setText() handles it together with its formula.
constexpr quint16 cellTypes[] = {Formula, Numbers, Blanks, RichLabel,   SharedLabel,
                                 Blank,   Number,  Label,  BoolOrError, ShortNumber};

// A place beyond the end gives 0, so records that are too short need no check of their own where
// they are read.
quint16 number(const QByteArray& data, qsizetype place) {
    return place + 2 <= data.size() ? qFromLittleEndian<quint16>(data.constData() + place) : quint16(0);
}

// Two bytes for each number, the lower one first: 0x0204 becomes 04 02. Higher bits are dropped.
QByteArray bytes(std::initializer_list<int> numbers) {
    QByteArray result;
    for (const int value : numbers)
        result.append(char(value)).append(char(value >> 8));
    return result;
}

struct Unref {
    void operator()(gpointer object) const { g_object_unref(object); }
};
template <typename Object>
using Ref = std::unique_ptr<Object, Unref>;

Failure unreadable(const QString& path) {
    return Failure(Failure::BadFileMode, "Excel のファイルとして読み込めません。\n" + path);
}

// The input uses the content's memory without copying it (FALSE), so the caller must keep the
// content alive as long as the returned file.
Ref<GsfInfile> openFile(const QByteArray& content, const QString& path) {
    static const bool ready = (gsf_init(), true);
    Q_UNUSED(ready)
    const Ref<GsfInput> input(
        gsf_input_memory_new(reinterpret_cast<const guint8*>(content.constData()), content.size(), FALSE));
    Ref<GsfInfile> file(gsf_infile_msole_new(input.get(), nullptr));
    if (!file) throw unreadable(path);
    return file;
}

// Reads from the start wherever the stream stands. A failed read gives an empty result, just as an
// empty stream does.
QByteArray contentOf(GsfInput* stream) {
    const gsf_off_t size = gsf_input_size(stream);
    QByteArray content(qsizetype(size), '\0');
    gsf_input_seek(stream, 0, G_SEEK_SET);
    if (size > 0 && !gsf_input_read(stream, size_t(size), reinterpret_cast<guint8*>(content.data())))
        return {};
    return content;
}

const char* const workbook = "Workbook";

// All that the file holds, but for the workbook's own stream.
void copyFolder(GsfInfile* from, GsfOutfile* to, const QByteArray& cells, const QString& path) {
    // The class id tells which program a folder belongs to, so it is carried over at each level.
    guint8 program[16];
    if (gsf_infile_msole_get_class_id(GSF_INFILE_MSOLE(from), program))
        gsf_outfile_msole_set_class_id(GSF_OUTFILE_MSOLE(to), program);
    for (int i = 0; i < gsf_infile_num_children(from); ++i) {
        const Ref<GsfInput> child(gsf_infile_child_by_index(from, i));
        const char* name = gsf_infile_name_by_index(from, i);
        if (!child) throw unreadable(path);
        // Here the library hands out plain streams as GsfInfile, too, but with a negative number
        // of children. Zero is an empty folder, which must remain a folder.
        const bool isFolder =
            GSF_IS_INFILE(child.get()) && gsf_infile_num_children(GSF_INFILE(child.get())) >= 0;
        const Ref<GsfOutput> copy(gsf_outfile_new_child(to, name, isFolder));
        if (isFolder) {
            // Without cells, so a stream of the same name inside an embedded document is copied as
            // it is and not replaced by ours.
            copyFolder(GSF_INFILE(child.get()), GSF_OUTFILE(copy.get()), {}, path);
        } else {
            const QByteArray content =
                !cells.isEmpty() && qstrcmp(name, workbook) == 0 ? cells : contentOf(child.get());
            gsf_output_write(copy.get(), size_t(content.size()),
                             reinterpret_cast<const guint8*>(content.constData()));
        }
        // A child has to be closed before the folder that contains it.
        gsf_output_close(copy.get());
    }
}

} // namespace

XlsForm::XlsForm(const QString& path) : m_path(path) {
    const QByteArray file = Paths::readFile(path);
    const Ref<GsfInfile> folder = openFile(file, path);
    const Ref<GsfInput> stream(gsf_infile_child_by_name(folder.get(), workbook));
    if (!stream) throw unreadable(path);
    const QByteArray content = contentOf(stream.get());

    // The parts follow each other: the globals, then the sheets. A chart within a sheet is a part within it.
    QList<Records> parts;
    int depth = 0;
    // Each record is a type and a length of two bytes each, then the data. A length of 8 moves the
    // place on by 12. Fewer than four bytes at the end are ignored.
    for (qsizetype place = 0; place + 4 <= content.size();) {
        const Record record{number(content, place), content.mid(place + 4, number(content, place + 2))};
        place += 4 + number(content, place + 2);
        // Only a beginning at depth 0 opens a new part. One within a sheet just raises the depth,
        // so its records stay in the sheet's list in their order.
        if (record.type == BeginOfPart && depth++ == 0) parts.emplaceBack();
        if (depth == 0) continue; // nothing belongs between them
        // Both only help to find rows faster, and would be wrong afterwards.
        if (record.type != RowIndex && record.type != CellBlocks) parts.last() << record;
        // Lowered only after the record was added, so the end mark belongs to the part that it
        // closes.
        if (record.type == EndOfPart) --depth;
    }
    if (parts.isEmpty() || number(parts[0][0].data, 0) != 0x0600) throw unreadable(path); // Excel 97 or later
    m_globals = parts.takeFirst();
    m_sheets = parts;
    const auto count = [&](RecordType type) {
        return std::count_if(m_globals.begin(), m_globals.end(),
                             [type](const Record& record) { return record.type == type; });
    };
    // save() matches the Sheet records with the sheets by their order, so the numbers must agree.
    // Encrypted records couldn't be read or changed here.
    if (count(Encryption) > 0 || count(Sheet) != m_sheets.size()) throw unreadable(path);
}

// --- cells -----------------------------------------------------------------------------------------------

using Record = XlsForm::Record;

namespace {

struct Place {
    int row, column; // from 0
};

// Turns a name such as "B5" into row 4, column 1. Anything but capital letters followed by digits
// throws.
Place placeOf(const QString& cell) {
    static const QRegularExpression form("\\A([A-Z]+)([0-9]+)\\z");
    const auto match = form.match(cell);
    if (!match.hasMatch()) throw Failure(Failure::InvalidCall, cell);
    int column = 0;
    // Letters count from 1 in base 26: "AA" gives 1 * 26 + 1 = 27, hence column 26 counted from 0.
    for (const QChar letter : match.captured(1))
        column = column * 26 + letter.unicode() - 'A' + 1;
    return {match.captured(2).toInt() - 1, column - 1};
}

bool isCell(const Record& record) {
    return std::ranges::find(cellTypes, record.type) != std::end(cellTypes);
}

// One record may hold a run of cells: their row, the first column, the cells, the last column.
bool isRun(const Record& record) {
    return record.type == Blanks || record.type == Numbers;
}

Place firstOf(const Record& record) {
    return {number(record.data, 0), number(record.data, 2)};
}

// A run keeps its last column in its final two bytes. For a single cell it is the same as the
// first.
int lastColumnOf(const Record& record) {
    return number(record.data, isRun(record) ? record.data.size() - 2 : 2);
}

// Row, column, format and length take 8 bytes and the mark for 16-bit letters one more. With 4000
// letters that makes 8009 bytes, below the 8224 that a record may hold. Longer texts are cut off.
Record label(Place place, int format, const QString& text) {
    constexpr int longest = 4000; // letters in one record
    const QString shown = QString(text).remove(u'\r').left(longest);
    QByteArray data = bytes({place.row, place.column, format, int(shown.size())}) + '\1'; // 16 bits a letter
    for (const QChar letter : shown)
        data += bytes({letter.unicode()});
    return {Label, data};
}

// What takes the place of the record when one of its cells gets a text in its present format.
QList<Record> withText(const Record& record, Place place, const QString& text) {
    if (!isRun(record)) return {label(place, number(record.data, 4), text)};
    const int first = firstOf(record).column, last = lastColumnOf(record);
    // A blank cell has just its format (2 bytes), one in a run of numbers also a number of 4
    // bytes.
    const int size = record.type == Blanks ? 2 : 6; // of one cell: its format, and perhaps a number
    // What remains of the run on one side of the cell: nothing, a single cell in its own record
    // type, or a shorter run. A blank run over columns 1 to 5 with a text in column 2 becomes a
    // Blank for 1, the label, and a run for 3 to 5.
    const auto part = [&](int from, int to) -> QList<Record> {
        if (from > to) return {};
        const QByteArray cells =
            bytes({place.row, from}) + record.data.mid(4 + (from - first) * size, (to - from + 1) * size);
        if (from < to) return {{record.type, cells + bytes({to})}};
        return {{record.type == Blanks ? Blank : ShortNumber, cells}};
    };
    // Taken from the cell within the run, so the text keeps the look that the template gives to
    // this very cell.
    const int format = number(record.data, 4 + (place.column - first) * size);
    return part(first, place.column - 1) + QList{label(place, format, text)} + part(place.column + 1, last);
}

} // namespace

void XlsForm::setText(int sheet, const QString& cell, const QString& text) {
    if (sheet < 1 || sheet > m_sheets.size()) throw Failure(Failure::InvalidCall, cell);
    const Place place = placeOf(cell);
    Records& records = m_sheets[sheet - 1];
    qsizetype behind = -1; // the last cell before it
    for (qsizetype i = 0; i < records.size(); ++i) {
        if (!isCell(records[i])) continue;
        const auto [row, column] = firstOf(records[i]);
        // Cell records are sorted by row, then by column, so the first one behind the place ends
        // the search.
        if (row > place.row || (row == place.row && column > place.column)) break;
        behind = i;
        // This one ends before the place. A run that begins earlier but reaches the place goes on
        // to be split.
        if (row < place.row || lastColumnOf(records[i]) < place.column) continue;

        const Records instead = withText(records[i], place, text);
        // If the cell was a formula with a text result, that result follows as its own record and
        // must go, too, or it would stand there without its formula.
        const bool hasResult = i + 1 < records.size() && records[i + 1].type == FormulaText;
        records = records.first(i) + instead + records.sliced(i + (hasResult ? 2 : 1));
        return;
    }
    // A cell that has neither a look nor a content has no record yet.
    constexpr int usualFormat = 15;
    // The new record is inserted behind the nearest cell before it. Without such a cell there is
    // no known spot for it.
    if (behind < 0) throw Failure(Failure::InvalidCall, "An empty sheet: " + m_path);
    const bool hasResult = behind + 1 < records.size() && records[behind + 1].type == FormulaText;
    // Behind the formula's result, if there is one, so the two aren't torn apart.
    records.insert(behind + (hasResult ? 2 : 1), label(place, usualFormat, text));
}

// Programs keep texts beside the cells or in them, with one byte to the letter where that will do. One that
// goes on in another record has a byte in between.
bool XlsForm::holds(const QString& text) const {
    // label() drops the carriage returns as well, so a text of several lines is found again in a
    // file written here.
    const QString shown = QString(text).remove(u'\r');
    QByteArray wide;
    for (const QChar letter : shown)
        wide += bytes({letter.unicode()});
    // The data is joined without the record headers, so a text that runs over into a continuation
    // is found in one piece. Letters outside Latin-1 become question marks in the narrow form, so
    // Japanese text is found through the wide one.
    const auto isThere = [&](const Records& records) {
        QByteArray all;
        for (const Record& record : records)
            all += record.type == Continuation ? record.data.mid(1) : record.data;
        return all.contains(wide) || all.contains(shown.toLatin1());
    };
    return isThere(m_globals) || std::ranges::any_of(m_sheets, isThere);
}

QByteArray XlsForm::joined(const Records& records) {
    QByteArray result;
    for (const Record& record : records)
        result += bytes({record.type, int(record.data.size())}) + record.data;
    return result;
}

void XlsForm::save(const QString& path) const {
    // The globals tell where each sheet begins.
    Records globals = m_globals;
    QByteArray sheets;
    // Measured before the positions are filled in. That is fine, since four bytes replace four
    // bytes and the size stays the same.
    const qsizetype globalSize = joined(globals).size();
    qsizetype next = 0;
    for (Record& record : globals) {
        if (record.type != Sheet) continue;
        // Counted from the start of the stream: with globals of 1000 bytes and a first sheet of
        // 300, the sheets begin at 1000 and 1300.
        const auto begin = qToLittleEndian(quint32(globalSize + sheets.size()));
        record.data.replace(0, 4, QByteArray(reinterpret_cast<const char*>(&begin), 4));
        sheets += joined(m_sheets[next++]);
    }

    // Must live until copyFolder() is done, because the opened file reads from this memory. The
    // source is complete in memory before anything is written, so path may also be the source
    // itself.
    const QByteArray old = Paths::readFile(m_path);
    const Ref<GsfInfile> from = openFile(old, m_path);
    const Ref<GsfOutput> memory(gsf_output_memory_new());
    const Ref<GsfOutfile> to(gsf_outfile_msole_new(memory.get()));
    copyFolder(from.get(), to.get(), joined(globals) + sheets, m_path);
    // Closing completes the container in memory, so its bytes can be fetched only afterwards.
    gsf_output_close(GSF_OUTPUT(to.get()));
    const auto* content = gsf_output_memory_get_bytes(GSF_OUTPUT_MEMORY(memory.get()));
    Paths::writeFile(
        path, QByteArray(reinterpret_cast<const char*>(content), qsizetype(gsf_output_size(memory.get()))));
}
