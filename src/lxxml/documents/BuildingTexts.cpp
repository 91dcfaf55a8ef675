/*
 * Turns rows of a job into the text lists of a building-works delivery and reads such lists back,
 * those of other programs included. Both directions rest on the same tables, which pair a label
 * with a column. ofWorks and ofPhoto join one line for each label whose text isn't empty; lines
 * decodes a file, and read looks each line's label up through fieldOf to tell a new entry from
 * more of the last one. Nothing is kept between calls.
 */
#include "BuildingTexts.h"

#include "DocumentValues.h"
#include "Failure.h"
#include "FileAccess.h"
#include "MediaFinder.h"
#include "OrdererCode.h"
#include "OrdererMaster.h"
#include "QuotedRecords.h"
#include "Text.h"

#include <QFile>

#include <algorithm>
#include <span>

namespace {

// An empty column marks a label that is recognised but has no place in the job. It has to be
// listed all the same: read could otherwise take its line for more of the text before it.
struct Field {
    const char16_t* label;
    const char* column;
};

constexpr Field works[] = {
    {u"工事番号", "KojiNo"},       {u"工事名称", "KojiName"},      {u"工期開始日", "KojiBegin"},
    {u"工期終了日", "KojiEnd"},    {u"発注者コード", "OrderCode"}, {u"発注者名", "GyomuOrderName"},
    {u"請負者コード", "CompCode"}, {u"請負者名", "CompName"},
};

// The order here is that of the lines ofPhoto writes, and hasOfPhoto answers from this table
// alone.
constexpr Field photo[] = {
    {u"写真タイトル", "PicFileTitle"},   {u"撮影箇所", "Place"},
    {u"撮影年月日", "ShootDate"},        {u"施工管理値", "ManagedVal"},
    {u"請負者説明文", "ContractorNote"},
};

// Of deliveries that other programs made.
constexpr Field otherWorks[] = {
    {u"発注者名称", "GyomuOrderName"},
    {u"請負者名称", "CompName"},
    {u"工事分野", ""},
    {u"工事業種", ""},
    {u"工種", ""},
    {u"工法型式", ""},
    {u"契約金額", ""},
    {u"工事内容", ""},
    {u"予備", ""},
};
constexpr Field otherPhoto[] = {
    {u"説明文", "ContractorNote"},
    {u"年月日", "ShootDate"},
    {u"建物名称", ""},
    {u"工事種目", ""},
    {u"施工内容", ""},
    {u"施工階", ""},
    {u"施工部位", ""},
    {u"施工予備", ""},
    {u"施工状況", ""},
    {u"整理区分", ""},
    {u"備考", ""},
    {u"その他1", ""},
    {u"その他2", ""},
    {u"その他3", ""},
    {u"転送前ファイル名", ""},
};

// Our own labels are tried first, and a label must match whole: 発注者名称 misses in works, which has
// 発注者名, and is found in otherWorks with the same column. The pointer leads into a constant table,
// so it stays valid.
const Field* fieldOf(const QString& label, BuildingTexts::Of subject) {
    const bool isOfWorks = subject == BuildingTexts::Of::Works;
    for (const std::span<const Field> fields : {isOfWorks ? std::span<const Field>(works) : photo,
                                                isOfWorks ? std::span<const Field>(otherWorks) : otherPhoto})
        for (const Field& field : fields)
            if (label == QStringView(field.label)) return &field;
    return nullptr;
}

QString line(const Field& field, const QString& text) {
    constexpr int width = 6;
    // Full-width blanks fill the label up to six letters, so that the tabs line up: 撮影箇所 gets two.
    // No label of works or photo is longer. read trims the blanks off again.
    return text.isEmpty()
               ? QString()
               : QString::fromUtf16(field.label).leftJustified(width, u'　') + '\t' + text + "\r\n";
}

// Older records may have its classes alone.
QString ordererOf(const Query& management) {
    const QString name = management.text("GyomuOrderName");
    return name.isEmpty()
               ? OrdererMaster::nameOf({management.text("OrderName1"), management.text("OrderName2"),
                                        management.text("OrderName3")})
               : name;
}

QString withoutQuotes(QString text) {
    const bool quoted =
        (text.startsWith(u'"') && text.endsWith(u'"')) || (text.startsWith(u'<') && text.endsWith(u'>'));
    // A single quotation mark both begins and ends its text; without the check of the size, the
    // length to keep would be -1.
    return quoted && text.size() >= 2 ? text.sliced(1, text.size() - 2) : text;
}

} // namespace

QString BuildingTexts::nameOf(List list) {
    return list == List::Works ? "INDEX.TXT" : "PHOTO.TXT";
}

QString BuildingTexts::find(const QString& folder, List list) {
    for (const QString& name : {nameOf(list), QString(list == List::Works ? "工事情報.TXT" : "写真一覧.TXT")})
        if (const QString path = MediaFinder::plainFile(folder, name); !path.isEmpty()) return path;
    return {};
}

QString BuildingTexts::ofWorks(const Query& management) {
    const auto stored = [&management](const char* column) { return management.text(column); };
    QString text;
    for (const Field& field : works) {
        // A view compares the letters; two plain pointers would compare addresses.
        const QByteArrayView column = field.column;
        text += line(field, column == "OrderCode"        ? chosenOrdererCode(stored)
                            : column == "GyomuOrderName" ? ordererOf(management)
                                                         : stored(field.column));
    }
    return text;
}

QString BuildingTexts::ofPhoto(const Database& job, const Query& row) {
    QString text;
    for (const Field& field : photo) {
        const QByteArrayView column = field.column;
        text += line(field, column == "ManagedVal" ? DocumentValues::managementValues(job, row)
                            : column == "ShootDate"
                                ? DocumentValues::date(row.text(field.column), TextForm::HyphenDate)
                                : row.text(field.column));
    }
    return text;
}

bool BuildingTexts::hasOfPhoto(const QString& column) {
    return std::ranges::any_of(photo,
                               [&](const Field& field) { return column == QLatin1String(field.column); });
}

QStringList BuildingTexts::lines(const QString& path, bool* isShiftJis) {
    constexpr qint64 longest = 64 << 20; // a list of a million photos
    QFile file(path);
    if (!FileAccess::openPlain(file)) throw Failure(Failure::AccessDenied, path + u'\n' + file.errorString());
    QStringList lines = QuotedRecords::decoded(file.read(longest), isShiftJis).split(u'\n');
    // Splitting at LF serves both kinds of line end, but leaves the CR of a CR LF behind.
    for (QString& line : lines)
        if (line.endsWith(u'\r')) line.chop(1);
    return lines;
}

// Texts of several lines, of which each may look like a label and its text.
static bool isFreeText(const QString& column) {
    return column == u"ManagedVal" || column == u"ContractorNote";
}

// Lines of a label and its text, or a label and its text on the next lines. A text goes on while the lines
// begin with no label. Others tell more, under labels of their own, which end it, too.
QList<BuildingTexts::Entry> BuildingTexts::read(const QString& path, Of subject) {
    QList<Entry> entries;
    bool goesOn = false, isBelow = false; // the label stood alone
    for (const QString& written : attemptOr(QStringList(), [&] { return lines(path); })) {
        const QString line = Text::toCommonLetters(written);
        qsizetype separator = line.indexOf(u'\t');
        if (separator < 0) separator = line.indexOf(u',');
        const QString label = withoutQuotes(separator < 0 ? line : line.first(separator).trimmed());
        const QString text = separator < 0 ? QString() : withoutQuotes(line.sliced(separator + 1).trimmed());
        if (const Field* field = fieldOf(label.trimmed(), subject)) {
            entries.append({field->column, text});
            goesOn = true;
            // With the label alone, the next line is its text even if it holds a tab or comma:
            // after 工事名称 by itself, "A,B" is taken whole.
            isBelow = separator < 0;
            continue;
        }
        if (!goesOn) continue;
        Entry& latest = entries.last();
        // A line without a separator always continues the text. One with a separator does so only
        // right below a lone label or in free text; otherwise it is an unknown label, and what
        // follows it is dropped until a known one comes. last() exists here, since goesOn is set
        // only after an entry was appended.
        goesOn = separator < 0 || isBelow || isFreeText(latest.column);
        if (goesOn) latest.text += (latest.text.isEmpty() ? "" : "\r\n") + (separator < 0 ? label : line);
        isBelow = false;
    }
    // Blank lines before the next label were joined on as empty lines. Those inside a text stay.
    for (Entry& entry : entries)
        while (entry.text.endsWith("\r\n"))
            entry.text.chop(2);
    return entries;
}
