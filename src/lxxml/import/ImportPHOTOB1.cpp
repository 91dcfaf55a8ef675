/*
 * Reads a medium of building works, which describes its photos in text files and folder names
 * instead of XML. works() makes the record of the job; content() finds the photos, from a list if
 * there is one and else from the folder tree; photo() then builds a record from one of these paths
 * and the files beside it. Paths are relative to the medium's folder, with '/' between the names.
 * Texts that can't be taken over as written are gathered in m_losses, and m_target decides whether
 * values are fitted to a job or left for viewing.
 */
#include "ImportPHOTOB1.h"

#include "BuildingWorks.h"
#include "Dates.h"
#include "DeliveredPhoto.h"
#include "Failure.h"
#include "Masters.h"
#include "MediaFinder.h"
#include "OrdererMaster.h"
#include "Paths.h"
#include "PhotoNotes.h"
#include "Text.h"
#include "basFileIO.h"

#include <QDir>
#include <QRegularExpression>

using BuildingTexts::List;

// Folder levels that addTree goes down. Files on level 10 are still found, but the folders in them
// aren't entered.
constexpr int deepest = 10;

// --- the works -------------------------------------------------------------------------------------------

static bool isCalled(const Orderer& orderer, const QString& name) {
    const auto plain = [](const QString& text) { return Text::toWide(text).remove(u'　'); };
    const auto& classes = orderer.classes;
    return plain(name) == plain(orderer.name) ||
           plain(name) == plain(OrdererMaster::nameOf({classes[1], classes[2], classes[3]}));
}

// Our list knows the orderer by a code, which may stand for another one where the medium comes from: then the
// delivered name alone says who it is.
static void addOrderer(DocumentRecord& works) {
    const QString code = works.text("OrderCode"), name = works.text("GyomuOrderName");
    // A master that can't be read counts like an unknown code, so the import goes on with the
    // delivered name.
    const auto orderer = attemptOr(std::optional<Orderer>(), [&]() -> std::optional<Orderer> {
        const Database master = Masters::get(Master::OrderCurrent);
        return master.isOpen() && !code.isEmpty() ? OrdererMaster(master).withCorinsCode(code) : std::nullopt;
    });
    const auto set = [&works](const char* column, const QString& text) {
        // An empty text or NoClass leaves the column as it is, so a gap in the master erases
        // nothing.
        if (!text.isEmpty() && text != OrdererMaster::NoClass) works.set(column, text);
    };
    if (!orderer || !(name.isEmpty() || isCalled(*orderer, name))) return set("OrderName1", name);
    set("GyomuOrderCode", orderer->tecrisCode);
    set("NNOrderCode", orderer->agricultureCode);
    set("OrderName1", orderer->classes[1]);
    set("OrderName2", orderer->classes[2]);
    set("OrderName3", orderer->classes[3]);
    // A delivered name stays as it was written, even if the master spells it differently.
    if (name.isEmpty()) set("GyomuOrderName", orderer->name);
}

QList<BuildingTexts::Entry> ImportPHOTOB1::textsIn(const QString& path, BuildingTexts::Of subject) {
    const QList<BuildingTexts::Entry> entries = BuildingTexts::read(path, subject);
    // Bytes without a single entry mean that the file wasn't understood. A missing file has size 0
    // and isn't reported, like an empty one.
    if (entries.isEmpty() && QFileInfo(path).size() > 0) m_losses.textFiles << basFileIO::GetFileName(path);
    return entries;
}

// What is no date stays, until the user knows better. The viewer shows all as it is written.
DocumentRecord ImportPHOTOB1::works() {
    constexpr int longest = 255;
    DocumentRecord works;
    // A first value from the folder's name; a KojiName in the list replaces it.
    works.set("KojiName", Text::toCommonLetters(basFileIO::GetFileName(m_folder)));
    for (const auto& [name, text] :
         textsIn(BuildingTexts::find(m_folder, List::Works), BuildingTexts::Of::Works))
        for (const auto& [column, label] : {std::pair("KojiNo", "工事番号"),
                                            {"KojiName", "工事名称"},
                                            {"KojiBegin", "工期開始日"},
                                            {"KojiEnd", "工期終了日"},
                                            {"OrderCode", "発注者コード"},
                                            {"GyomuOrderName", "発注者名"},
                                            {"CompCode", "請負者コード"},
                                            {"CompName", "請負者名"}}) {
            if (name != QLatin1String(column) || text.isEmpty()) continue;
            const bool isDate = m_target == Target::Job && (name.endsWith(u"Begin") || name.endsWith(u"End"));
            const QDate date = isDate ? Dates::parseWritten(text) : QDate();
            if (isDate && !date.isValid())
                m_losses.noDates << QString("%1 '%2'").arg(label, text.left(longest));
            // A name of 300 characters is stored with its first 255, and its label is noted. If a
            // column comes twice, the last text that isn't empty wins.
            if (text.size() > longest) m_losses.cutTexts << label;
            works.set(column, date.isValid() ? Dates::stored(date) : text.left(longest));
        }
    if (m_target == Target::Job) addOrderer(works);
    return works;
}

// --- the photos ------------------------------------------------------------------------------------------

QStringList ImportPHOTOB1::namesOf(const QString& path) {
    // Empty parts are dropped, so "A//B" gives A and B.
    return Text::toCommonLetters(path).split(u'/', Qt::SkipEmptyParts);
}

void ImportPHOTOB1::Content::add(const QString& photo) {
    photos << photo;
    const QString folder = photo.section(u'/', 0, -2);
    // Compares with the last folder alone, so photos of one folder must come one after the other
    // to name it once: "A/1.JPG" and "A/2.JPG" give one "A". A photo without a folder adds none.
    if (!folder.isEmpty() && (folders.isEmpty() || folders.last() != folder)) folders << folder;
}

ImportPHOTOB1::Content ImportPHOTOB1::content() const {
    const QString path = BuildingTexts::find(m_folder, List::Photos);
    Content content;
    if (path.isEmpty()) {
        addTree({}, 0, content);
    } else {
        // The list decides on photos and their order. The tree then serves to find the pictures
        // that it doesn't name.
        content = list(path);
        content.leftOut = unlisted(content.photos);
    }
    return content;
}

// Of the disc in the folder. A list may write their names in another way than the drive does.
QStringList ImportPHOTOB1::unlisted(const QStringList& listed) const {
    Content found;
    addTree({}, 0, found);
    // Pictures at the top level are in leftOut and the deeper ones in photos; both count here.
    // Links don't.
    QStringList photos = found.leftOut + found.photos;
    const auto leave = [&photos](const QSet<QString>& known) {
        photos.removeIf([&known](const QString& photo) { return known.contains(photo); });
    };
    // Exact spelling first, which needs no access to the drive. The files behind the listed names
    // are looked up only if pictures remain.
    leave({listed.begin(), listed.end()});
    if (photos.isEmpty()) return {};
    QSet<QString> files;
    for (const QString& photo : listed)
        if (const QString path = MediaFinder::plainFile(m_folder, photo); !path.isEmpty())
            files << QDir(m_folder).relativeFilePath(path);
    // Now the names are those of the drive, so a listed "a/p1.jpg" that was found as "A/P1.JPG"
    // removes that picture.
    leave(files);
    return photos;
}

ImportPHOTOB1::Content ImportPHOTOB1::list(const QString& path) const {
    Content content;
    for (QString line : BuildingTexts::lines(path)) {
        line = Paths::toNative(line.trimmed());
        // With a leading slash the line would look like an absolute path, though it is meant from
        // the medium's folder.
        while (line.startsWith(u'/'))
            line.remove(0, 1);
        const auto place = Paths::below(m_folder, line);
        if (!place) continue;
        // A name without a dot counts as a folder even if it isn't on the disc. One with a dot,
        // such as "A.1", must exist as a folder to count.
        const bool isFolder = QFileInfo(*place).isDir() || !basFileIO::GetFileName(line).contains(u'.');
        if (isFolder)
            content.folders << line;
        else if (line.contains(u'/') || !line.endsWith(u".TXT", Qt::CaseInsensitive)) // the lists themselves
            content.add(line);
    }
    return content;
}

// Drives list them in any order.
void ImportPHOTOB1::addTree(const QString& below, int depth, Content& content) const {
    // The prefix must be empty or end in '/', as names are simply appended to it.
    const QDir folder(m_folder + '/' + below);
    const auto sorted = [&](QDir::Filters kind) {
        QStringList names = folder.entryList(kind | QDir::NoDotAndDotDot, QDir::NoSort);
        std::ranges::sort(names);
        return names;
    };
    // System makes Qt list links whose target is gone, too, so that they can be noted below.
    const QStringList files = sorted(QDir::Files | QDir::System);
    for (const QString& name : files) {
        if (!BuildingWorks::isPicture(name)) continue;
        if (MediaFinder::plainFile(m_folder, below + name).isEmpty())
            content.links << below + name;
        else if (depth == 0)
            content.leftOut << name;
        else
            content.add(below + name);
    }
    // No photo would bring in a folder without files, so it is named here, with "A/B/" cut to
    // "A/B". It may still have folders in it.
    if (depth > 0 && files.isEmpty()) content.folders << below.chopped(1);
    if (depth == deepest) return;
    // Linked folders are noted but not entered, so a link to a parent can't lead the walk round in
    // circles.
    for (const QString& name : sorted(QDir::Dirs))
        if (QFileInfo(folder, name).isSymLink())
            content.links << below + name;
        else
            addTree(below + name + '/', depth + 1, content);
}

PicInfo3 ImportPHOTOB1::photo(const QString& folder, const QString& path) {
    // "P0000012.JPG" gives the serial number 0000012. With an eighth digit nothing matches, and
    // the number stays empty.
    static const QRegularExpression numbered("^P(\\d{7})(?!\\d)", QRegularExpression::CaseInsensitiveOption);
    const QString name = basFileIO::GetFileName(path), base = path.left(path.lastIndexOf(u'.'));
    const bool isForJob = m_target == Target::Job; // which keeps pictures as JPEG files
    PicInfo3 photo;
    photo.SerialNo = numbered.match(name).captured(1);
    // The full name stays that of the file on the disc, to find the source; PicFileName is the
    // name it gets. For a job "A/1.TIF" thus becomes "1.JPG".
    photo.PicFullFileName = path;
    photo.PicFileName = isForJob ? basFileIO::GetFileBaseName(name) + ".JPG" : name;

    // A bitmap with the photo's base name is its drawing: "A/P1.BMP" goes with "A/P1.JPG".
    if (const QString bitmap = MediaFinder::plainFile(folder, base + ".BMP"); !bitmap.isEmpty()) {
        PicInfo3Dra& drawing = photo.DraFiles.emplaceBack();
        drawing.DraFileTitle = basFileIO::GetFileBaseName(name);
        drawing.DraFileName = drawing.DraFileTitle + (isForJob ? ".JPG" : ".BMP");
        drawing.DraFullFileName = base + ".BMP";
        drawing.DraFilePrint1 = drawing.DraFilePrint2 = drawing.DraFilePrint3 = 1;
    }
    const QString texts = MediaFinder::plainFile(folder, base + ".TXT");
    for (const auto& [column, text] : textsIn(texts, BuildingTexts::Of::Photo)) {
        const auto member = DeliveredPhoto::memberOf(column.toStdString());
        if (!member || text.isEmpty()) continue;
        // Other columns may come several times, and their texts are joined line by line. Of the
        // dates, the first that can be stored counts.
        if (column != u"ShootDate") {
            PhotoNotes::addLine(photo.*member, text);
        } else if (photo.ShootDate.isEmpty()) {
            const QDate day = Dates::parseWritten(text);
            // The viewer gets a text that is no date as it stands. If the field is still empty
            // after this, the text is noted as lost, and a later entry may fill it.
            photo.ShootDate = day.isValid() || isForJob ? Dates::stored(day) : text;
            if (photo.ShootDate.isEmpty()) m_losses.noDates << QString("撮影年月日 '%1'").arg(text);
        }
    }
    // Comes after the text file, whose title goes before the file's name.
    if (photo.PicFileTitle.isEmpty())
        photo.PicFileTitle = Text::toCommonLetters(basFileIO::GetFileBaseName(name));

    const QStringList folders = namesOf(path.section(u'/', 0, -2));
    QString PicInfo3::*const levels[] = {&PicInfo3::Folder1, &PicInfo3::Folder2, &PicInfo3::Folder3,
                                         &PicInfo3::Folder4, &PicInfo3::Folder5};
    // The first five folders have fields of their own. In "A/B/C/D/E/F/1.JPG", F becomes a line of
    // FolderNote, so deeper names aren't lost.
    for (qsizetype level = 0; level < folders.size(); ++level)
        if (level < qsizetype(std::size(levels)))
            photo.*levels[level] = folders[level];
        else
            PhotoNotes::addLine(photo.FolderNote, folders[level]);
    return photo;
}
