/*
 * Turns the element trees of a delivery file into records of the job's tables.
 * DocumentReader::read chooses by the source in an element's row whether its text becomes a
 * column, a record of a nested table or nothing; groups lead back to it through readContent and
 * readRecords. Texts pass through textOf, which converts dates, letters and line ends and cuts to
 * length. The target decides how dates are treated and whether viewer columns are filled. What
 * gets lost on the way is collected in m_losses, and the standard's name is remembered for
 * elements that come later.
 */
#include "DocumentReader.h"

#include "Dates.h"
#include "DocumentValues.h"
#include "Text.h"

#include <algorithm>

// --- records ---------------------------------------------------------------------------------------------

static auto find(const DocumentRecord& record, std::string_view column) {
    return std::ranges::find(record.texts, column, &std::pair<std::string_view, QString>::first);
}

// True for an empty text, too: a column that was set counts as taken when lists are paired.
bool DocumentRecord::has(std::string_view column) const {
    return find(*this, column) != texts.end();
}

QString DocumentRecord::text(std::string_view column) const {
    const auto found = find(*this, column);
    return found == texts.end() ? QString() : found->second;
}

// Only a view of the column's name is kept, so its characters must outlive the record, as those of
// literals do. The iterator found is a const one, hence the write by index.
void DocumentRecord::set(std::string_view column, const QString& text) {
    if (const auto found = find(*this, column); found != texts.end())
        texts[size_t(found - texts.begin())].second = text;
    else
        texts.emplace_back(column, text);
}

// Nested tables count as well: a record that holds nothing but empty records is empty itself.
bool DocumentRecord::isEmpty() const {
    return std::ranges::all_of(texts, [](const auto& text) { return text.second.isEmpty(); }) &&
           std::ranges::all_of(records, [](const auto& table) {
               return std::ranges::all_of(table.second, &DocumentRecord::isEmpty);
           });
}

// Lists are told one by one, or text after text, and paired by their places: each text goes to the first
// record that lacks it.
static void addToList(std::vector<DocumentRecord>& records, size_t first, std::string_view column,
                      const QString& text) {
    const auto has = [column](const DocumentRecord& record) { return record.has(column); };
    // Each text fills the first gap, so the records with the column stand before those without, as
    // partition_point requires. Names A and B followed by codes 1 and 2 give (A, 1) and (B, 2).
    // When no record lacks the column, a new one is opened.
    const auto place = std::partition_point(records.begin() + ptrdiff_t(first), records.end(), has);
    (place == records.end() ? records.emplace_back() : *place).set(column, text);
}

// Where an empty text takes a place, too.
static bool keepsPlaces(std::string_view table) {
    return table == "tManageKosyu" || table == "tManageSokuten";
}

// --- elements --------------------------------------------------------------------------------------------

void DocumentReader::readContent(const DeliveredElement& group, DocumentRecord& record) {
    for (const DeliveredElement& child : group.children)
        read(child, record);
}

void DocumentReader::read(const DeliveredElement& delivered, DocumentRecord& record) {
    if (!delivered.element) return leaveOut(delivered);
    const ElementSource& source = delivered.element->source;
    // A row with a viewer column ends here for either target, so its kind matters only for the one
    // year that an import takes from it.
    if (*source.viewerColumn) {
        if (m_target == Target::Viewer)
            record.set(source.viewerColumn, delivered.text);
        else if (source.kind == ElementSource::EngagementOrderYear) // their index files don't tell it
            record.set(source.column, DocumentValues::yearOfEra(delivered.text.trimmed()));
        return;
    }

    switch (source.kind) {
    case ElementSource::None:
        // The table is asked first, because a group can have one, too; its children then belong to
        // a new record and not to this one.
        if (*source.table) return readRecords(delivered, record);
        if (delivered.element->isGroup()) return readContent(delivered, record);
        return put(delivered, record, source.column);
    case ElementSource::Group:
        return readContent(delivered, record);
    case ElementSource::Records:
    case ElementSource::Pairs:
        return readRecords(delivered, record);
    case ElementSource::Joined:
        // One text holds several records: "A\nB" comes out of textOf with "\r\n" between the lines
        // and gives two. An empty text still gives one record with an empty column.
        for (const QString& line : textOf(delivered).split("\r\n"))
            record.records[source.table].emplace_back().set(source.column, line);
        return;
    case ElementSource::SewageReserve:
        if (!delivered.text.isEmpty())
            addToList(record.records["tManageReserve"], 0, "Reserve", textOf(delivered));
        return;
    case ElementSource::StandardName:
        m_standardName = delivered.text;
        return;
    case ElementSource::OrdererCode:
        // Relies on the standard's name having been read before; otherwise the code goes to the
        // usual column.
        return put(delivered, record, m_standardName.contains(u"農村振興") ? "NNOrderCode" : source.column);
    case ElementSource::Software:
    case ElementSource::SoftwareName: // that of the photo file says the same
        if (m_kind != DocumentKind::Photo && !delivered.text.isEmpty())
            addToList(record.records["tManageSoft"], 0, source.column, textOf(delivered));
        return;
    case ElementSource::Column:
    case ElementSource::JobOrdererCode:
    case ElementSource::ManagementValues:
    case ElementSource::Flag:
    case ElementSource::Mark:
    case ElementSource::PictureType:
    case ElementSource::MediaNumber:
    case ElementSource::OrderYear:
    case ElementSource::EngagementOrderYear:
    case ElementSource::EngagementName:
        return put(delivered, record, source.column);
    case ElementSource::Constant: // these tell of the medium, not of the job
    case ElementSource::MediaCount:
    case ElementSource::LedgerFolder:
    case ElementSource::DrawingFolder:
    case ElementSource::MediaInfo:
        return;
    }
}

// Of another standard, or the maker's own.
void DocumentReader::leaveOut(const DeliveredElement& delivered) {
    // Each name is noted once, and elements without text aren't noted, since nothing is lost with
    // them.
    if (!delivered.text.isEmpty() && !m_losses.unknown.contains(delivered.name))
        m_losses.unknown << delivered.name;
}

void DocumentReader::readRecords(const DeliveredElement& delivered, DocumentRecord& record) {
    const ElementSource& source = delivered.element->source;
    std::vector<DocumentRecord>& records = record.records[source.table];
    if (!delivered.element->isGroup()) {
        // Elements without a group around them are paired over the whole table, hence the start at
        // 0.
        if (!delivered.text.isEmpty()) addToList(records, 0, source.column, textOf(delivered));
        return;
    }
    // Kept as an index, since adding records can move them in memory. Texts of this group are
    // paired from here on, so they can't fill gaps in the records of an earlier group.
    const size_t first = records.size();
    records.emplace_back();
    for (const DeliveredElement& child : delivered.children) {
        if (!child.element) {
            leaveOut(child);
            continue;
        }
        const ElementSource& its = child.element->source;
        // Children with a structure of their own, or without a column, go the general way and into
        // the group's first record. Plain texts are listed: when one repeats, it opens a further
        // record. An empty one is dropped unless its place counts, for without it the texts behind
        // it would move up to the wrong record.
        if (child.element->isGroup() || *its.table || !*its.column)
            read(child, records[first]);
        else if (!child.text.isEmpty() || keepsPlaces(source.table))
            addToList(records, first, its.column, textOf(child));
    }
}

static bool isDate(const DocumentElement& element) {
    return element.form == TextForm::HyphenDate || element.form == TextForm::KanjiDate ||
           element.form == TextForm::DigitDate;
}

void DocumentReader::put(const DeliveredElement& delivered, DocumentRecord& record, const char* column) {
    const ElementSource& source = delivered.element->source;
    // Empty texts are not written, so what the record already has stays.
    if (!*column || delivered.text.isEmpty()) return;
    const QString text = textOf(delivered);
    if (text.isEmpty()) return;
    if (isDate(*delivered.element) && !Dates::parseWritten(text).isValid() && !record.text(column).isEmpty())
        return; // what another file told holds
    // The row names a fixed place, counted from 1. Number 3 in an empty table makes three records
    // and fills the last; the two before it stay empty until their own elements come.
    if (source.number > 0) {
        std::vector<DocumentRecord>& records = record.records[source.table];
        if (records.size() < size_t(source.number)) records.resize(size_t(source.number));
        return records[size_t(source.number) - 1].set(column, text);
    }
    record.set(column, text);
    // Once works had a name for each river or road, and nothing else of it.
    if (m_kind == DocumentKind::Works && std::string_view(column) == "KojiRosen")
        record.records["tManageRosen"].emplace_back().set("Rosen", text);
}

// --- texts -----------------------------------------------------------------------------------------------

QString DocumentReader::textOf(const DeliveredElement& delivered) {
    if (isDate(*delivered.element)) return date(delivered);
    QString text = Text::toCommonLetters(delivered.text);
    // The XML reader gives line ends as a single "\n". This comes before the cut, so both
    // characters of a line end count towards the length.
    if (text.contains(u'\n')) text.replace("\n", "\r\n"); // as jobs have them
    return cut(text, *delivered.element);
}

// What is no date stays in the job's record, until the user knows better. A photo has none then. The viewer
// shows what is written; only photos, which are searched for by their dates, have those that are meant.
QString DocumentReader::date(const DeliveredElement& delivered) {
    const QString text = delivered.text.trimmed();
    const bool isShown = m_target == Target::Viewer;
    // For the viewer, outside photo files, only the form yyyy-MM-dd is taken as a date; others
    // fall through and are shown as written.
    const QDate day = isShown && m_kind != DocumentKind::Photo ? QDate::fromString(text, "yyyy-MM-dd")
                                                               : Dates::parseWritten(text);
    if (day.isValid() || text.isEmpty()) return Dates::stored(day);
    const DocumentElement& element = *delivered.element;
    if (isShown) return cut(text, element);
    m_losses.noDates << QString("%1 '%2'").arg(element.name, text);
    // The empty text for ShootDate makes put leave the column alone.
    return std::string_view(element.source.column) == "ShootDate" ? QString() : cut(text, element);
}

// Index files are measured in characters, photo files in bytes.
QString DocumentReader::cut(const QString& text, const DocumentElement& element) {
    constexpr int longest = 255, longestSummary = 300;
    // Up to 127 characters pass without being measured: at two bytes each they make 254.
    if (text.size() * 2 <= longest) return text;
    if (m_kind == DocumentKind::Photo) {
        if (Text::byteLength(text) <= longest) return text;
        m_losses.cutTexts << element.name;
        return Text::leftBytes(text, longest).trimmed();
    }
    // A summary of 280 characters stays whole under GyomuGaiyo, while in another column it is cut
    // to 255.
    const int limit = std::string_view(element.source.column) == "GyomuGaiyo" ? longestSummary : longest;
    if (text.size() > limit) m_losses.cutTexts << element.name;
    return text.left(limit);
}
