/*
 * Walks a tree of DocumentElement from the root down and writes each element as Shift_JIS XML,
 * with texts from the job's tables or from DocumentContents. write() makes the head and hands each
 * child to element(), which chooses by the kind of source; groups and record lists come back to
 * element() for their children. Lines gather in m_lines and reach the target between photos and at
 * the end, so a group that turns out empty can still be taken back. Each element with a table
 * keeps one prepared query, restarted with new keys for each record above it.
 */
#include "DocumentWalk.h"

#include "DocumentValues.h"
#include "Failure.h"
#include "FileComment.h"
#include "OrdererCode.h"
#include "RouteRecord.h"
#include "Xml.h"
#include "mdlStringConv.h"

#include <QIODevice>

#include <algorithm>

namespace {

// How the records of a table hang on the record above them.
struct RecordSet {
    const char* table;
    // ?1 is the id of the record above, ?2 the number of the drawing; empty takes the whole table.
    const char* condition;
    const char* order;
    const char* id; // the column by which the tables below know the record
};

// A drawing passes on its photo's id, so its notes are told apart by ?2: with drawing 2 the
// condition ?2 IN (0, DraViewNo) takes those whose DraViewNo is 2, with 0 it takes all notes of
// the photo.
constexpr RecordSet recordSets[] = {
    {"tManageKosyu", "", "vno, ID", "ID"},
    {"tManageReserve", "", "vno, ID", "ID"},
    {"tManageBunyaCode", "", "vno, ID", "ID"},
    {"tManageKeyword", "", "vno, ID", "ID"},
    {"tManageRosen", "", "vno, ID", "ID"},
    {"tManageKasenCode", "RosenID = ?1", "vno, KasenCodeID", "KasenCodeID"},
    {"tManageLRCode", "RosenID = ?1", "vno, LRCodeID", "LRCodeID"},
    {"tManageSokuten", "RosenID = ?1", "vno, PlacePID", "PlacePID"},
    {"tManageKyorihyo", "RosenID = ?1", "vno, PlaceMID", "PlaceMID"},
    {"tPicInfo", "PicInfoID = ?1", "PicInfoID", "PicInfoID"},
    {"tPicInfoFolderNote", "PicInfoID = ?1", "ViewNo, ID", "ID"},
    {"tPicInfoDra", "PicInfoID = ?1", "ViewNo, ID", "PicInfoID"},
    {"tPicInfoDraNote", "PicInfoID = ?1 AND ?2 IN (0, DraViewNo)", "ViewNo, ID", "ID"},
    {"tPicInfoShootNote", "PicInfoID = ?1", "ViewNo, ID", "ID"},
    {"tPicInfoManageNote", "PicInfoID = ?1", "ViewNo, ID", "ID"},
    {"tPicInfoNote", "PicInfoID = ?1", "ViewNo, ID", "ID"},
};

const RecordSet& setOf(const DocumentElement& element) {
    const auto found = std::ranges::find(recordSets, QByteArrayView(element.source.table),
                                         [](const RecordSet& set) { return QByteArrayView(set.table); });
    // Gone in release builds, so each table that query() is asked for needs an entry above.
    // tManageAddr has none, because records() and pairs() turn to addresses() for it.
    Q_ASSERT(found != std::end(recordSets));
    return *found;
}

// The column with the name of the file whose type is told.
const char* fileColumn(const DocumentElement& type) {
    return QByteArrayView(type.source.column) == "DraFileMIME" ? "DraFileName" : "PicFileName";
}

bool isOfAddresses(const DocumentElement& element) {
    return QByteArrayView(element.source.table) == "tManageAddr";
}

// The columns that an element and all that shares its record read.
void collectColumns(const DocumentElement& element, QStringList& columns) {
    if (*element.source.column) columns << element.source.column;
    // managementValues() reads this column as well, though no element names it as its own.
    if (element.source.kind == ElementSource::ManagementValues) columns << "ManagedTableID";
    if (element.source.kind == ElementSource::PictureType) columns << fileColumn(element);
    // A child with a table of its own has its own query; the others read the row of this one, and
    // their columns must be in it.
    for (const DocumentElement& child : element.children)
        if (!*child.source.table) collectColumns(child, columns);
}

// The groups that hold texts of the job's record are absent without one.
bool needsRecord(const DocumentElement& element) {
    // Looks through nested groups too. A group with nothing but media numbers and constants
    // doesn't need the record and is written without it.
    return element.source.kind == ElementSource::Column ||
           (element.source.kind == ElementSource::Group &&
            std::ranges::any_of(element.children, needsRecord));
}

// Bytes that may gather before flush() writes between photos.
constexpr qsizetype flushSize = 1 << 20;

} // namespace

DocumentWalk::DocumentWalk(const Database& job, const DocumentContents& contents, QIODevice& target)
    : m_job(job), m_contents(contents), m_target(target) {}

bool DocumentWalk::write(const DocumentElement& root, const DocumentHead& head, Progress& progress) {
    const Snapshot snapshot(m_job);
    const bool isPhotoFile = root.name == u"photodata";
    // The head goes through toLatin1, which has no Japanese characters: the root's name, the DTD
    // and the style sheet must do without them. Texts of elements take the way through
    // Xml::toShiftJis.
    m_lines = "<?xml version=\"1.0\" encoding=\"shift_jis\" ?>\r\n";
    m_lines += QString("<!DOCTYPE %1 SYSTEM \"%2\"%3>\r\n")
                   .arg(root.name, head.dtd, isPhotoFile ? " " : "")
                   .toLatin1();
    if (!head.styleSheet.isEmpty())
        m_lines +=
            QString("<?xml-stylesheet type=\"text/xsl\" href=\"%1\"?>\r\n").arg(head.styleSheet).toLatin1();
    const QString version =
        head.version.isEmpty() ? QString() : QString(" DTD_version=\"%1\"").arg(head.version);
    m_lines += QString("<%1%2>\r\n").arg(root.name, version).toLatin1();

    Query management(m_job, "SELECT * FROM tManageInfo ORDER BY ID LIMIT 1");
    // Points into the query above, which stays on its one row until the document is done.
    const Record record{.row = management.next() ? &management : nullptr};
    for (const DocumentElement& child : root.children) {
        if (!record.row && needsRecord(child)) continue;
        // Photos don't follow the table but the list in DocumentContents, and the user may give up
        // between them. The target then keeps a document without its end, which the caller has to
        // discard.
        if (child.source.kind == ElementSource::Records && QByteArrayView(child.source.table) == "tPicInfo") {
            if (!photos(child, progress)) return false;
        } else {
            element(child, record, 1);
        }
    }
    close(0, root);
    flush(true);
    return true;
}

bool DocumentWalk::element(const DocumentElement& element, const Record& record, int depth) {
    const ElementSource& source = element.source;
    if (source.presence == ElementSource::WithoutIndex && m_contents.hasIndex) return false;
    switch (source.kind) {
    case ElementSource::None:
        return false;
    case ElementSource::Group:
        return group(element, record, depth);
    case ElementSource::Records:
        return records(element, record, depth);
    case ElementSource::Pairs:
        return pairs(element, depth);
    case ElementSource::SewageReserve:
        return sewageReserve(element, record, depth);
    default:
        break;
    }
    const QString value = text(element, record);
    // Without WhenFilled an empty text still makes an element, with nothing between its tags.
    if (value.isEmpty() && source.presence == ElementSource::WhenFilled) return false;
    if (source.presence == ElementSource::WithDrawing && record.row->text("DraFileName").isEmpty())
        return false;

    QString path;
    if (!m_contents.jobFolder.isEmpty() && element.form == TextForm::PhotoFile)
        path = m_contents.jobFolder + "/PHOTO/PIC/" + value;
    else if (!m_contents.jobFolder.isEmpty() && element.form == TextForm::DrawingFile)
        path = m_contents.jobFolder + "/PHOTO/DRA/" + value;
    line(depth, element, value, path);
    // An element written empty counts as not filled, so that a WhenFilled group with nothing but
    // such elements disappears.
    return !value.isEmpty();
}

bool DocumentWalk::group(const DocumentElement& element, const Record& record, int depth) {
    // The group is written first and judged afterwards. These positions hold because flush() isn't
    // called while a group is open; a flush inside would make truncate() cut at the wrong place.
    const qsizetype before = m_lines.size();
    open(depth, element);
    const qsizetype inner = m_lines.size();
    bool filled = false;
    // |= calls element() for each child even when an earlier one was filled; || would skip the
    // rest.
    for (const DocumentElement& child : element.children)
        filled |= this->element(child, record, depth + 1);
    // Three outcomes: a WhenFilled group without a text vanishes with its empty children, a group
    // in which nothing was written shrinks to a single empty tag, and the rest is closed as usual.
    if (!filled && element.source.presence == ElementSource::WhenFilled) {
        m_lines.truncate(before);
    } else if (m_lines.size() == inner) {
        m_lines.truncate(before);
        m_lines += QByteArray(depth, ' ') + '<' + element.tag + "/>\r\n";
    } else {
        close(depth, element);
    }
    return filled;
}

bool DocumentWalk::records(const DocumentElement& element, const Record& record, int depth) {
    bool filled = false;
    const auto add = [&](const QString& text) {
        const QString value = converted(element, text);
        if (value.isEmpty()) return;
        line(depth, element, value);
        filled = true;
    };
    if (isOfAddresses(element)) {
        const auto [codes, places] = addresses();
        for (const QString& text : QByteArrayView(element.source.column) == "AddrCode" ? codes : places)
            if (text.isEmpty())
                line(depth, element, {}); // keeps the others in their places
            else
                add(text);
    } else {
        Query& row = query(element, record);
        // The count from 1 goes down as the drawing's number, by which the notes of a drawing are
        // found. Column 0 is the id that query() puts first, so an element's own text is in column
        // 1.
        for (int number = 1; row.next(); ++number) {
            if (element.isGroup())
                filled |= group(element, {.row = &row, .id = row.number(0), .drawing = number}, depth);
            else
                add(row.text(1));
        }
    }
    // Neither a record nor a text was found, but the element must be there: one empty line stands
    // for it.
    if (!filled && element.source.presence == ElementSource::Always) line(depth, element, {});
    return filled;
}

// The two lists are gathered each by itself: equally long ones make a group of each pair, others one group of
// all texts.
bool DocumentWalk::pairs(const DocumentElement& element, int depth) {
    // Expects two children, the first side's and then the second's: columns 1 and 2 of the row
    // come in the order of the children.
    std::array<QStringList, 2> texts;
    if (isOfAddresses(element))
        texts = addresses();
    else
        for (Query& row = query(element, {}); row.next();)
            for (int side : {0, 1})
                if (const QString value = row.text(side + 1); !value.isEmpty()) texts[side] << value;
    // A side without texts still gets its element, and the loop below runs at least once.
    for (QStringList& list : texts)
        if (list.isEmpty()) list << QString();

    // Two codes and two places make two groups; two codes and one place make one group of three
    // lines.
    const qsizetype groups = texts[0].size() == texts[1].size() ? texts[0].size() : 1;
    for (qsizetype i = 0; i < groups; ++i) {
        open(depth, element);
        for (int side : {0, 1})
            for (const QString& value : groups > 1 ? texts[side].mid(i, 1) : texts[side])
                line(depth + 1, element.children[side], value);
        close(depth, element);
    }
    return true;
}

// The codes and the places. Readers pair them by their order, but in the job a place may go on with the code
// above it, and a code with the place: what is left out there is told again as soon as another follows. A
// text that nothing above tells stays empty.
std::array<QStringList, 2> DocumentWalk::addresses() const {
    std::array<QStringList, 2> texts;
    for (Query row(m_job, "SELECT AddrCode, Addr FROM tManageAddr ORDER BY vno, ID"); row.next();) {
        // Taken before either side grows, so that both texts of one row land at the same position.
        const qsizetype before = std::max(texts[0].size(), texts[1].size());
        for (int side : {0, 1}) {
            const QString text = row.text(side);
            if (text.isEmpty()) continue;
            QStringList& list = texts[side];
            // Rows (A, P), (empty, Q), (B, empty): the third finds one code but two places,
            // repeats A and adds B, which gives A, A, B beside P, Q. The end isn't filled up. On
            // an empty list value(-1) gives an empty text.
            while (list.size() < before)
                list << list.value(list.size() - 1);
            list << text;
        }
    }
    return texts;
}

// The agency's three texts, then the free ones.
bool DocumentWalk::sewageReserve(const DocumentElement& element, const Record& record, int depth) {
    QStringList texts;
    for (const char* column : {"RsvGroupJS", "RsvProCodeJS", "ContractPrice"})
        texts << (record.row ? record.row->text(column) : QString());
    // The commas stay where texts are empty, so each keeps its position; without a record the line
    // is two commas.
    line(depth, element, texts.join(u','));

    Query reserve(m_job, "SELECT Reserve FROM tManageReserve ORDER BY vno, ID");
    while (reserve.next())
        if (const QString value = converted(element, reserve.text(0)); !value.isEmpty())
            line(depth, element, value);
    return true;
}

bool DocumentWalk::photos(const DocumentElement& element, Progress& progress) {
    for (int i = 0; i < m_contents.photos.size(); ++i) {
        if (!progress.step(double(i) / double(m_contents.photos.size()))) return false;
        Query& row = query(element, {.id = m_contents.photos[i]});
        // A number without a record is passed over, but i goes on counting, so the others still
        // find their own medium in photoMedia.
        if (!row.next()) continue;
        // Set before the photo's elements are converted, so that a bad date can be reported with
        // the file it belongs to.
        m_photoFile = row.text("PicFileName");
        group(element, {.row = &row, .id = m_contents.photos[i], .photo = i + 1}, 1);
        // No group that might be taken back is open here, so the lines may leave memory.
        flush(false);
    }
    return true;
}

// Stations and distance marks have leading zeros, as many as the standard had by which the record was last
// edited. Only the motorways' marks have more than the usual ones.
static QString fitted(const DocumentElement& element, const QString& stored) {
    const QLatin1String column(element.source.column);
    const bool isMark = column.startsWith(QLatin1String("PlaceM"));
    const bool isPlace = isMark || column.startsWith(QLatin1String("PlaceP"));
    // Longer than the limit, or a mark of exactly MarkDigits characters even if the limit would
    // allow it. With a limit of 4, a station of five digits is refitted and one of three stays.
    const bool isOfOthers = stored.size() > element.rule.limit || (isMark && stored.size() == MarkDigits);
    return isPlace && isOfOthers ? paddedNumber(stored, element.rule.limit) : stored;
}

QString DocumentWalk::text(const DocumentElement& element, const Record& record) {
    const Query* row = record.row;
    // The element wants the record of that number: 2 steps twice and reads the second. With fewer
    // records the text is empty.
    if (element.source.number > 0) {
        Query& records = query(element, record);
        for (int number = 0; number < element.source.number; ++number)
            if (!records.next()) return {};
        row = &records;
    }
    // Gives an empty text without a record, so the cases below needn't ask for one.
    const auto column = [row](const char* name) { return row ? row->text(name) : QString(); };

    // Must come before the column is read: for the software kinds source.column is a name for
    // DocumentValues::software(), not a column of the row.
    switch (element.source.kind) { // those that aren't in the record
    case ElementSource::Constant:
        return QString::fromUtf16(element.source.text);
    case ElementSource::Software:
    case ElementSource::SoftwareName:
        return DocumentValues::software(element.source.column,
                                        element.source.kind == ElementSource::SoftwareName);
    case ElementSource::MediaInfo:
        return converted(element, m_contents.mediaInfo);
    case ElementSource::Joined:
        return joined(element, record);
    default:
        break;
    }

    const QString stored =
        *element.source.column ? fitted(element, column(element.source.column)) : QString();
    switch (element.source.kind) {
    case ElementSource::StandardName:
        return m_contents.standardName;
    case ElementSource::MediaCount:
        return QString::number(m_contents.mediaCount);
    case ElementSource::MediaNumber: {
        // photo counts from 1 and photoMedia from 0, and the list must be as long as that of the
        // photos. Elements outside a photo take the medium of the document.
        const bool ofPhoto = record.photo > 0 && !m_contents.photoMedia.isEmpty();
        return QString::number(ofPhoto ? m_contents.photoMedia[record.photo - 1] : m_contents.mediaNumber);
    }
    case ElementSource::LedgerFolder:
        return VariantToLong(stored) == 1 ? "K_LDR" : "";
    case ElementSource::DrawingFolder:
        return m_job.number("SELECT EXISTS (SELECT 1 FROM tPicInfoDra)")
                   ? QString::fromUtf16(element.source.text)
                   : QString();
    case ElementSource::OrdererCode:
        return converted(element, ordererCode(column, element.source.column, true));
    case ElementSource::JobOrdererCode:
        return converted(element, chosenOrdererCode(column));
    case ElementSource::PictureType: {
        // A type that is filled in wins. Otherwise the file's name decides: plan.TIF is
        // image/tiff, another ending image/jpeg, no file gives an empty text.
        if (!stored.trimmed().isEmpty()) return converted(element, stored);
        const QString file = column(fileColumn(element));
        return file.isEmpty() ? "" : file.endsWith(".tif", Qt::CaseInsensitive) ? "image/tiff" : "image/jpeg";
    }
    case ElementSource::OrderYear:
        return converted(element, DocumentValues::orderYear(stored));
    case ElementSource::EngagementOrderYear: {
        // A year in the engagement's name goes before the stored one, which serves when the name
        // has none.
        const QString ofName = DocumentValues::splitEngagementName(column("GyomuName")).year;
        return converted(element, ofName.isEmpty() ? DocumentValues::eraYear(stored) : ofName);
    }
    case ElementSource::EngagementName:
        return converted(element, DocumentValues::splitEngagementName(stored).name);
    case ElementSource::ManagementValues:
        return converted(element, DocumentValues::managementValues(m_job, *record.row));
    case ElementSource::Flag:
        // Flag and Mark are opposites: a Flag left empty is written as 0, a Mark of 0 as empty.
        return stored.isEmpty() ? "0" : converted(element, stored);
    case ElementSource::Mark:
        return stored == u"0" ? QString() : converted(element, stored);
    default:
        return converted(element, stored);
    }
}

QString DocumentWalk::converted(const DocumentElement& element, const QString& text) const {
    if (text.isEmpty() || !element.source.converted) return text;
    const QString result = mdlStringConv::ConvertStringForXml(text);
    if (element.form != TextForm::HyphenDate && element.form != TextForm::KanjiDate &&
        element.form != TextForm::DigitDate)
        return result;
    bool isDate = true;
    const QString date = DocumentValues::date(result, element.form, &isDate);
    // Reported but not dropped: date() has returned the text unchanged, and it goes into the
    // document.
    if (!isDate && oddDate)
        oddDate(m_photoFile.isEmpty() ? element.name : m_photoFile + " の" + element.name, result);
    return date;
}

// From the first one that is filled.
QString DocumentWalk::joined(const DocumentElement& element, const Record& record) {
    QStringList texts;
    // Empty texts are dropped before the first filled one and kept after it: empty, a, empty, b
    // gives a, a blank line and b.
    for (Query& row = query(element, record); row.next();)
        if (const QString text = row.text(1); !texts.isEmpty() || !text.isEmpty()) texts << text;
    return converted(element, texts.join("\r\n"));
}

void DocumentWalk::line(int depth, const DocumentElement& element, const QString& text,
                        const QString& comment) {
    m_lines.append(depth, ' ').append('<').append(element.tag).append('>');
    // With a comment, the text and the comment each get a line of their own, so line breaks and
    // indentation become part of the element's content.
    if (comment.isEmpty()) {
        m_lines += Xml::toShiftJis(text);
    } else {
        const QByteArray inner = "\r\n" + QByteArray(depth + 1, ' ');
        m_lines += inner + Xml::toShiftJis(text) + inner + "<!--" + FileComment::of(comment) + "-->\r\n" +
                   QByteArray(depth, ' ');
    }
    m_lines.append("</").append(element.tag).append(">\r\n");
}

void DocumentWalk::open(int depth, const DocumentElement& element) {
    m_lines.append(depth, ' ').append('<').append(element.tag).append(">\r\n");
}

void DocumentWalk::close(int depth, const DocumentElement& element) {
    m_lines.append(depth, ' ').append("</").append(element.tag).append(">\r\n");
}

void DocumentWalk::flush(bool all) {
    if (!all && m_lines.size() < flushSize) return;
    // A short write counts as a failure too; going on would leave a gap in the document.
    if (m_target.write(m_lines) != m_lines.size()) throw Failure(Failure::DiskFull, m_target.errorString());
    m_lines.resize(0); // keeps its room
}

Query& DocumentWalk::query(const DocumentElement& element, const Record& record) {
    const RecordSet& set = setOf(element);
    QVariantList keys;
    if (QByteArrayView(set.condition).contains("?1")) keys << record.id;
    if (QByteArrayView(set.condition).contains("?2")) keys << record.drawing;
    // Known by the element's address, so the tree must outlive the walk. One element's rows can be
    // gone through by one loop at a time, as a second call rewinds them.
    if (const auto known = m_queries.find(&element); known != m_queries.end()) {
        known->second.restart(keys);
        return known->second;
    }
    QStringList columns{set.id};
    // For the river codes this makes SELECT KasenCodeID,KasenCode FROM tManageKasenCode WHERE
    // RosenID = ?1 ORDER BY vno, KasenCodeID.
    collectColumns(element, columns);
    QString sql = QString("SELECT %1 FROM %2").arg(columns.join(u','), set.table);
    if (*set.condition) sql += QString(" WHERE ") + set.condition;
    // A map keeps references valid when it grows; records() relies on that, holding its row while
    // the children add queries.
    return m_queries.try_emplace(&element, m_job, sql + " ORDER BY " + set.order, keys).first->second;
}
