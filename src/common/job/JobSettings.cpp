/*
 * Keeps each settings record as packed bytes in a row of tSYSOPTION, found by its DataType.
 * Reading fetches the bytes and decodes them, or gives the defaults when there are none; writing
 * encodes the record, compares it with what is stored and replaces the row only on a difference.
 * Both directions take the field order from one place, fields. The standards are the exception to
 * one row per record: they are stored in five, each older form derived from the next newer one.
 */
#include "JobSettings.h"

#include "Database.h"
#include "Failure.h"

#include <QDataStream>
#include <QIODevice>
#include <QStringConverter>

#include <tuple>

namespace {

// --- how the records lie in their bytes: little-endian, field after field -------------------------------

template <typename Record>
auto fields(Record& r) {
    using Plain = std::remove_const_t<Record>;
    // The order in each tie is the stored layout, so moving, inserting or retyping a field makes
    // existing jobs read wrongly. A const record yields const references for encode, a plain one
    // yields references that decode fills. The last branch takes whatever type isn't named, which
    // here is StandardSettings.
    if constexpr (std::is_same_v<Plain, CurrentDataFlags>)
        return std::tie(r.ConvertCurrentOff, r.BackupCurrentOff);
    else if constexpr (std::is_same_v<Plain, WorkSettings>)
        return std::tie(r.WorkValue1, r.WorkValue2);
    else if constexpr (std::is_same_v<Plain, DataOptions>)
        return std::tie(r.FolderNote, r.AutoCompact, r.AutoCompactValue, r.CompactCount, r.CompactDate,
                        r.Spare1, r.Spare2, r.Spare3);
    else if constexpr (std::is_same_v<Plain, PageSettings>)
        return std::tie(r.PaperSize, r.PaperBin, r.Orientation, r.StyleSpread); // behind the printer's name
    else
        return std::tie(r.IndexC, r.IndexD, r.Photo, r.Drawing, r.DrawingS, r.DrawingF, r.Survey, r.Boring);
}

// In bytes, so 501 UTF-16 units for the printer's name, a zero and the paper key together. With
// the four shorts behind it, a page record takes 1010 bytes.
constexpr int printerNameSize = 1002; // UTF-16, filled up with zeros

template <typename Record>
QByteArray encode(const Record& record) {
    QByteArray bytes;
    QDataStream stream(&bytes, QIODevice::WriteOnly);
    stream.setByteOrder(QDataStream::LittleEndian);
    if constexpr (std::is_same_v<Record, PageSettings>) {
        QByteArray name =
            QStringEncoder(QStringEncoder::Utf16LE)(record.PrinterName + QChar(0) + record.PaperKey);
        // Pads a short name with zeros and cuts a long one, so that the fields behind it begin at
        // a fixed offset. The raw write adds no length of its own.
        name.resize(printerNameSize, 0);
        stream.writeRawData(name, printerNameSize);
    }
    std::apply([&](const auto&... field) { (stream << ... << field); }, fields(record));
    return bytes;
}

// Missing bytes count as zeros.
template <typename Record>
Record decode(const QByteArray& stored) {
    Record record;
    // Encoding a default record tells the full size. Adding that many zeros means that the reads
    // below never run out, even with a stored value of a few bytes; surplus bytes are ignored. A
    // field cut off reads as 0 and not as its default: DataOptions from 4 bytes has AutoCompact 0,
    // not 1.
    const QByteArray bytes = stored + QByteArray(encode(record).size(), 0);
    QDataStream stream(bytes);
    stream.setByteOrder(QDataStream::LittleEndian);
    if constexpr (std::is_same_v<Record, PageSettings>) {
        const QString name = QStringDecoder(QStringDecoder::Utf16LE)(bytes.first(printerNameSize));
        // The text still holds its zeros: the part before the first is the name, the part up to
        // the second the key. A record without a key has only zeros there, which gives an empty
        // key.
        record.PrinterName = name.section(QChar(0), 0, 0);
        record.PaperKey = name.section(QChar(0), 1, 1);
        stream.skipRawData(printerNameSize);
    }
    std::apply([&](auto&... field) { (stream >> ... >> field); }, fields(record));
    return record;
}

// --- their rows -------------------------------------------------------------------------------------------

QByteArray storedBytes(const Database& database, int dataType) {
    // A failed query counts as an absent row, so callers fall back to defaults or to an older
    // form. The order by rowid settles which row is taken if a type has several.
    return attemptOr(QByteArray(), [&] {
        return database
            .value("SELECT DataSource FROM tSYSOPTION WHERE DataType = ? ORDER BY rowid", {dataType})
            .toByteArray();
    });
}

template <typename Record>
Record read(const Database& database, int dataType) {
    const QByteArray bytes = storedBytes(database, dataType);
    // No bytes at all gives the defaults of the struct, whereas decoding them would give zeros.
    return bytes.isEmpty() ? Record() : decode<Record>(bytes);
}

// Deleting by type also clears duplicates. The two statements belong together, so the callers hold
// a transaction around them.
void replaceRow(const Database& database, int dataType, const QByteArray& bytes, const QString& label) {
    database.execute("DELETE FROM tSYSOPTION WHERE DataType = ?", {dataType});
    database.insert("tSYSOPTION",
                    {{"ID", dataType}, {"DataType", dataType}, {"DataSource", bytes}, {"Comments", label}});
}

template <typename Record>
bool write(const Database& database, int dataType, const Record& record, const QString& label) {
    const QByteArray bytes = encode(record);
    // Compares the record as it would be read back, not as given: a printer name cut to its field
    // would otherwise differ each time and be written again. Defaults without a row count as
    // stored too.
    if (decode<Record>(bytes) == read<Record>(database, dataType)) return true;
    Transaction transaction(database);
    replaceRow(database, dataType, bytes, label);
    transaction.commit();
    return true;
}

// From the newest form of the standards' record to the oldest; older programs read the older ones.
constexpr int standardTypes[] = {11, 10, 9, 4, 2};

struct Triple {
    int IndexC, IndexD, Photo;
    bool operator==(const Triple&) const = default;
};

// A rule applies only if all three numbers match, and the first match ends the search. Without a
// match the record stays as it is; the other fields are never touched.
void map(StandardSettings& record, std::initializer_list<std::pair<Triple, Triple>> rules) {
    for (const auto& [from, to] : rules) {
        if (Triple{record.IndexC, record.IndexD, record.Photo} != from) continue;
        record.IndexC = to.IndexC;
        record.IndexD = to.IndexD;
        record.Photo = to.Photo;
        return;
    }
}

void map(int& value, std::initializer_list<int> from, int to) {
    if (std::find(from.begin(), from.end(), value) != from.end()) value = to;
}

} // namespace

CurrentDataFlags ReadCurrentDataFlags(const Database& database) {
    return read<CurrentDataFlags>(database, 1);
}

bool WriteCurrentDataFlags(const Database& database, const CurrentDataFlags& record) {
    return write(database, 1, record, "オプション設定");
}

WorkSettings ReadWorkSettings(const Database& database) {
    return read<WorkSettings>(database, 3);
}

bool WriteWorkSettings(const Database& database, const WorkSettings& record) {
    return write(database, 3, record, "作業設定");
}

DataOptions ReadDataOptions(const Database& database) {
    return read<DataOptions>(database, 5);
}

bool WriteDataOptions(const Database& database, const DataOptions& record) {
    return write(database, 5, record, "オプション設定");
}

// Kinds 0 to 2 give the types 6 to 8, and 0 stands for no record. A fourth kind would get type 9,
// which already belongs to the standards.
int GetPageSettingsDataType(int printKind) {
    return printKind >= 0 && printKind < printKinds ? 6 + printKind : 0;
}

PageSettings ReadPageSettings(const Database& database, int printKind) {
    const int dataType = GetPageSettingsDataType(printKind);
    return dataType == 0 ? PageSettings() : read<PageSettings>(database, dataType);
}

bool WritePageSettings(const Database& database, int printKind, const PageSettings& record) {
    static constexpr const char* labels[printKinds] = {"ページ設定(アルバム印刷)",
                                                       "ページ設定(サムネイル印刷)", "ページ設定(表示印刷)"};
    const int dataType = GetPageSettingsDataType(printKind);
    // The type is tested first, which keeps an unknown kind from indexing labels.
    return dataType != 0 && write(database, dataType, record, labels[printKind]);
}

StandardSettings ReadStandardSettings(const Database& database) {
    // The first type with any bytes wins, so a job that has only older rows is read from the
    // newest of those.
    for (const int dataType : standardTypes)
        if (const QByteArray bytes = storedBytes(database, dataType); !bytes.isEmpty())
            return decode<StandardSettings>(bytes);
    return {};
}

bool WriteStandardSettings(const Database& database, const StandardSettings& record) {
    if (record == ReadStandardSettings(database)) return false;
    StandardSettings copy = record;
    Transaction transaction(database);
    // The copy is changed cumulatively, so the order of standardTypes matters. With IndexC 19,
    // IndexD 0 and Photo 13, row 11 gets 19, 0, 13; version 10 makes it 6, 0, 9, which rows 9 and
    // 4 keep; version 2 turns that into 6, 0, 5. Its rules know Photo 9 but not 13.
    for (const int dataType : standardTypes) {
        if (dataType == 10) MapStandardToVersion10(copy);
        if (dataType == 9) MapStandardToVersion9(copy);
        if (dataType == 4) MapStandardToVersion4(copy);
        if (dataType == 2) MapStandardToVersion2(copy);
        replaceRow(database, dataType, encode(copy), "適用要領・基準(案)設定");
    }
    transaction.commit();
    return true;
}

void MapStandardToVersion10(StandardSettings& record) {
    map(record.IndexC, {19, 20, 21, 22}, 6);
    map(record.IndexD, {14, 15, 16, 17}, 4);
    map(record.Photo, {13, 14, 15, 16}, 9);
}

// IndexC 19, IndexD 14 and Photo 13 are already replaced when the record comes through
// MapStandardToVersion10; they matter when this is called by itself.
void MapStandardToVersion9(StandardSettings& record) {
    map(record.IndexC, {16, 17, 19}, 6);
    map(record.IndexC, {18}, 10);
    map(record.IndexD, {12, 14}, 4);
    map(record.IndexD, {13}, 10);
    map(record.Photo, {12, 13}, 9);
}

// From here on the numbers are mapped as a combination: 10, 0, 11 becomes 10, 0, 6 here and 6, 0,
// 5 in version 2.
void MapStandardToVersion4(StandardSettings& record) {
    map(record, {{{10, 0, 11}, {10, 0, 6}},
                 {{11, 0, 11}, {11, 0, 6}},
                 {{0, 10, 11}, {0, 10, 5}},
                 {{0, 11, 11}, {0, 11, 5}},
                 {{15, 0, 10}, {4, 0, 3}}});
}

// Each rule leaves IndexD at 0 and tells the engagement in IndexC instead: IndexD 14 with Photo 13
// arrives as 0, 4, 9 and becomes 6, 0, 5.
void MapStandardToVersion2(StandardSettings& record) {
    map(record, {{{0, 4, 5}, {6, 0, 5}},
                 {{0, 1, 2}, {1, 0, 2}},
                 {{0, 5, 5}, {7, 0, 5}},
                 {{0, 2, 2}, {2, 0, 2}},
                 {{10, 0, 6}, {6, 0, 5}},
                 {{11, 0, 6}, {7, 0, 5}},
                 {{0, 10, 6}, {6, 0, 5}},
                 {{0, 11, 6}, {7, 0, 5}},
                 {{12, 0, 7}, {9, 0, 2}},
                 {{13, 0, 8}, {9, 0, 2}},
                 {{6, 0, 9}, {6, 0, 5}},
                 {{7, 0, 9}, {7, 0, 5}},
                 {{0, 4, 9}, {6, 0, 5}},
                 {{0, 5, 9}, {7, 0, 5}}});
}
