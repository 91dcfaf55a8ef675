/*
 * Keeps a JSON object in one settings row of the job, with a note under each layout number: the
 * name, photo count and boxes that the albums knew. note() fills it from the layouts at hand;
 * changed() and problems() compare it with the layouts here. take() stores the user's answer, and
 * load() leaves out what was refused. Nothing is cached between calls, and write() replaces the
 * row whole, so a writer has to start from read().
 */
#include "AlbumLayouts.h"

#include "CLayouts2.h"
#include "Database.h"
#include "Failure.h"

#include <QJsonArray>
#include <QJsonDocument>
#include <QJsonObject>

#include <algorithm>

namespace {

// The row among the job's settings records, beside those of JobId and JobRecord.
constexpr int dataType = 102;

const QLatin1String nameField("name"), photosField("photos"), boxesField("boxes"), refusedField("refused");

QJsonObject read(const Database& job) {
    // Text that isn't a JSON object gives an empty one; against an empty note isChanged finds no
    // change.
    return attemptOr(QJsonObject(), [&] {
        const QByteArray stored =
            job.value("SELECT DataSource FROM tSYSOPTION WHERE DataType = ?", {dataType}).toByteArray();
        return QJsonDocument::fromJson(stored).object();
    });
}

void write(const Database& job, const QJsonObject& notes) {
    job.execute("DELETE FROM tSYSOPTION WHERE DataType = ?", {dataType});
    // The ID is never below dataType: a next ID of 40 becomes 102, 250 stays.
    job.insert("tSYSOPTION", {{"ID", std::max(dataType, job.nextId("tSYSOPTION", "ID"))},
                              {"DataType", dataType},
                              {"DataSource", QJsonDocument(notes).toJson(QJsonDocument::Compact)}});
}

QString idOf(const QString& key) {
    return QString::number(LayoutKey::number(key)); // "1sht" is "sht1"
}

int photosOf(const CDesignSheet& sheet) {
    return sheet.DPages.isEmpty() ? 0 : int(sheet.DPages.first().Photos.size());
}

// Where the photos stand.
QJsonArray boxesOf(const CDesignSheet& sheet) {
    // Four numbers for each photo, 12 for 3 photos, compared as a whole: one moved edge makes
    // other boxes.
    QJsonArray boxes;
    if (!sheet.DPages.isEmpty())
        for (const CPhotoPrintStyle& box : sheet.DPages.first().Photos)
            boxes << box.Left << box.Top << box.Right << box.Bottom;
    return boxes;
}

QJsonObject noteOf(const CDesignSheet& sheet) {
    return {{nameField, sheet.ShtName}, {photosField, photosOf(sheet)}, {boxesField, boxesOf(sheet)}};
}

// Other boxes under the same name are an edited layout, another name over the same boxes is a new one for it.
// Older notes have no boxes: then a new name tells nothing.
bool isChanged(const QJsonObject& note, const CDesignSheet& sheet) {
    if (note.isEmpty()) return false;
    // With 3 photos noted, 4 here are a change under any name; with equal counts, both name and
    // boxes must differ.
    return note[photosField].toInt() != photosOf(sheet) ||
           (note[nameField] != sheet.ShtName && note.contains(boxesField) &&
            note[boxesField] != boxesOf(sheet));
}

// Of a layout that isn't the albums' own its note is kept, too; in older jobs the number of its photos.
bool isRefused(const QJsonObject& note, const CDesignSheet& sheet) {
    const QJsonValue refused = note[refusedField];
    if (refused.isDouble()) return refused.toInt() == photosOf(sheet);
    // Refused as long as it is still the layout that was turned down and still differs from the
    // albums' note. Edited back to fit the note, it is taken again.
    return refused.isObject() && !isChanged(refused.toObject(), sheet) && isChanged(note, sheet);
}

QString problemOf(const LayoutChoice& page, const QJsonObject& notes, const PageLayouts& layouts) {
    if (page.LayoutID != PageLayouts::UserLayout) return {};
    const CDesignSheet* sheet = layouts.user.Item(page.LayoutName);
    const QJsonObject note = notes[idOf(page.LayoutName)].toObject();
    if (sheet && !isChanged(note, *sheet)) return {};
    QString name = note.isEmpty() ? page.LayoutName : note[nameField].toString();
    name.replace(u'：', u':'); // which parts the page from the problem
    // A layout that gets here has changed. 3 photos noted and 4 here give this message; equal
    // counts mean another name and other boxes, so the next one tells both names.
    if (sheet && note[photosField].toInt() != photosOf(*sheet))
        return QString("レイアウト「%1」の写真の枚数が、アルバムを保存したときと違います。").arg(name);
    if (sheet)
        return QString("アルバムを保存したときのレイアウト「%1」とは別の「%2」で印刷されます。")
            .arg(name, QString(sheet->ShtName).replace(u'：', u':'));
    const QString photos = note.isEmpty() ? "" : QString("(写真 %1 枚)").arg(note[photosField].toInt());
    return QString("ユーザー定義レイアウト「%1」%2がこのパソコンにないため、3 枚帳票で代用します。")
        .arg(name, photos);
}

} // namespace

PageLayouts AlbumLayouts::load(const Database& job) {
    PageLayouts layouts = PageLayouts::load();
    const QJsonObject notes = read(job);
    // Gone from this copy, a refused layout looks missing to Item(): note() then leaves its note
    // alone, and problems() reports the substitute.
    layouts.user.removeIf(
        [&](const CDesignSheet& sheet) { return isRefused(notes[idOf(sheet.Name)].toObject(), sheet); });
    return layouts;
}

void AlbumLayouts::note(const Database& job, const CLayouts2& pages, const PageLayouts& layouts) {
    const QJsonObject before = read(job);
    QJsonObject notes = before;
    for (const CLayout2& page : pages) {
        if (page.LayoutID != PageLayouts::UserLayout) continue;
        // A layout that is missing here keeps its old note, so its name survives saving on another
        // computer.
        if (const CDesignSheet* sheet = layouts.user.Item(page.LayoutName))
            notes[idOf(page.LayoutName)] = noteOf(*sheet);
    }
    if (notes != before) write(job, notes);
}

QList<AlbumLayouts::Changed> AlbumLayouts::changed(const Database& job, int album,
                                                   const PageLayouts& layouts) {
    QList<Changed> result;
    const QJsonObject notes = read(job);
    Query row(job, "SELECT DISTINCT LayoutName FROM tAlbumPage WHERE AlbumID = ? AND LayoutID = ?",
              {album, PageLayouts::UserLayout});
    while (row.next()) {
        const CDesignSheet* sheet = layouts.user.Item(row.text(0));
        const QJsonObject note = notes[idOf(row.text(0))].toObject();
        if (sheet && isChanged(note, *sheet))
            result << Changed{row.text(0), note[nameField].toString(), sheet->ShtName,
                              note[photosField].toInt(), photosOf(*sheet)};
    }
    return result;
}

void AlbumLayouts::take(const Database& job, const QString& key, bool isTaken) {
    // Not AlbumLayouts::load(), which would hide a layout refused earlier, so that it could no
    // longer be taken.
    const PageLayouts layouts = PageLayouts::load();
    const CDesignSheet* sheet = layouts.user.Item(key);
    if (!sheet) return;
    QJsonObject notes = read(job);
    QJsonObject note = notes[idOf(key)].toObject();
    note[refusedField] = noteOf(*sheet);
    // A yes replaces the whole note and so drops an old refusal; a no keeps the albums' name and
    // boxes and adds what was refused.
    notes[idOf(key)] = isTaken ? noteOf(*sheet) : note;
    write(job, notes);
}

QStringList AlbumLayouts::problems(const Database& job, const CLayouts2& pages, const PageLayouts& layouts) {
    const QJsonObject notes = read(job);
    QStringList result;
    // One entry for each page, blank ones too, so that an index in the result is that of the page.
    for (const CLayout2& page : pages)
        result << (page.BlankPage ? QString() : problemOf(page, notes, layouts));
    return result;
}
