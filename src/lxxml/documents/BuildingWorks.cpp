/*
 * Tells whether a folder holds a delivery of building works, and whether it is one of architecture
 * or of equipment. detect lets folderOfWorks settle on one folder, then has Contents tally the
 * folder names, from the photo list or, when that names no picture, from the disc. The larger
 * tally picks the codes, and readTexts adds what the list of the works says. scoreDrawing stands
 * apart and weighs the kind of a single drawing for its caller.
 */
#include "BuildingWorks.h"

#include "BuildingTexts.h"
#include "Dates.h"
#include "Failure.h"
#include "JobSummary.h"
#include "MediaFinder.h"
#include "Paths.h"
#include "StandardVersion.h"
#include "Standards.h"
#include "Text.h"

#include <QDir>
#include <QSet>

#include <algorithm>
#include <optional>

namespace {

// Names are compared whole, so a folder called "01 鉄筋工事" counts for nothing.
constexpr QStringView architectureNames[] = {
    u"仮設工事",
    u"土工事",
    u"地業工事",
    u"鉄筋工事",
    u"コンクリート工事",
    u"鉄骨工事",
    u"コンクリートブロック工事",
    u"ALCパネル工事",
    u"押出成形セメント板工事",
    u"防水工事",
    u"石工事",
    u"タイル工事",
    u"木工事",
    u"屋根及びとい工事",
    u"金属工事",
    u"左官工事",
    u"建具工事",
    u"塗装工事",
    u"内装工事",
    u"カーテンウォール工事",
    u"ユニット工事",
    u"舗装工事",
    u"排水工事",
    u"植栽工事",
    u"工作物",
};

constexpr QStringView equipmentNames[] = {
    u"配管工事",           u"配線工事",         u"電灯設備",
    u"動力設備",           u"受変電設備",       u"自家発電設備",
    u"避雷設備",           u"構内交換設備",     u"電気時計設備",
    u"拡声設備",           u"表示設備",         u"インターホン設備",
    u"テレビ共同受信設備", u"火災報知設備",     u"構内配電線路",
    u"構内通信線路",       u"総合調製",         u"スリーブ・インサート工事",
    u"ダクト工事",         u"保温・塗装工事",   u"機器基礎工事",
    u"搬入据付工事",       u"自動制御設備工事", u"ガス設備工事",
    u"昇降機設備工事",     u"屋外・土工事",     u"さく井設備工事",
    u"し尿浄化槽設備工事",
};

// Points that a kind of drawing adds to each side. Longer parts must stand before the shorter ones
// they contain: 各階平面図 gives 2 and 0, but behind 平面図 it would never be reached and would give 1 and
// 2.
struct DrawingScore {
    QStringView part;
    int architecture;
    int equipment;
};

// The first part that the text contains holds.
constexpr DrawingScore drawingScores[] = {
    {u"配置図及び案内図", 2, 0}, {u"各階平面図", 2, 0},     {u"各立面図", 2, 0}, {u"断面図", 2, 2},
    {u"仕上表", 2, 0},           {u"施工図", 2, 0},         {u"表紙", 0, 2},     {u"図面目録", 0, 2},
    {u"仕様書", 0, 2},           {u"機器表・器具表", 0, 2}, {u"案内図", 1, 2},   {u"配置図", 1, 2},
    {u"系統図", 0, 2},           {u"平面図", 1, 2},         {u"詳細図", 0, 2},   {u"設備", 0, 2},
    {u"その他", 0, 2},           {u"機器表", 0, 1},         {u"器具表", 0, 1},
};

// Whether there are pictures, and what the names of the folders speak for.
struct Contents {
    static constexpr int mostFolders = 100, deepest = 10, deepestNamed = 3;
    bool hasPictures = false;
    bool hasOthers = false; // media or jobs, whose photos these are
    int architecture = 0, equipment = 0;

    // No name stands twice in the tables or in both, so a folder adds one point to one side at
    // most.
    void count(const QString& folder) {
        architecture += std::ranges::count(architectureNames, folder);
        equipment += std::ranges::count(equipmentNames, folder);
    }

    // All that the delivery has, on whichever disc.
    void readList(const QString& path) {
        // Paths of the folders already counted. A list names a folder again for each photo in it,
        // and a folder with many photos must not weigh more than one with few.
        QSet<QString> known;
        for (const QString& line : attemptOr(QStringList(), [&] { return BuildingTexts::lines(path); })) {
            QStringList names = Paths::toNative(line.trimmed()).split(u'/', Qt::SkipEmptyParts);
            if (names.isEmpty()) continue;
            // Only a picture's name is taken off; a line that names an empty folder counts with
            // all its parts.
            if (BuildingWorks::isPicture(names.last())) {
                hasPictures = true;
                names.removeLast();
            }
            QString folder;
            for (const QString& name : std::as_const(names).first(qMin(names.size(), deepestNamed))) {
                // The key is the path so far, not the name: 鉄筋工事 below two different parents
                // counts twice, while a second photo in the same folder adds nothing.
                folder += '/' + name;
                if (known.contains(folder)) continue;
                known << folder;
                count(name);
            }
        }
    }

    // Without a list. The user may have chosen any folder of his computer: not all of it is looked through.
    void search(const QDir& folder, int depth = 0) {
        // Links are left out, since one could lead back up or out of the chosen folder.
        for (const QString& name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks)) {
            // m_visited runs on through the whole recursion, so once the limit is passed, the
            // callers' loops stop at this check as well.
            if (depth == deepest || m_visited++ > mostFolders) return;
            if (depth < deepestNamed) count(name);
            const QDir child(folder.filePath(name));
            const auto holds = [&child](const QStringList& names) {
                return !child.entryList(names, QDir::Files | QDir::NoSymLinks).isEmpty();
            };
            // Only the folders below the start are examined: pictures that lie directly in it
            // don't make it a delivery. The filters of QDir ignore case, so .jpg is found too.
            hasPictures |= holds({"*.JPG", "*.JPEG"});
            hasOthers |= holds(QStringList{"INDEX_*.XML", "PHOTO.XML", "PHOTO_JH.XML"} + jobFileNames);
            search(child, depth + 1);
        }
    }

private:
    int m_visited = 0;
};

// The folder of the works: the one that has the lists, on a medium or in a folder of media. Without lists,
// the only one in what an export left. Nothing when several could be meant.
std::optional<QString> folderOfWorks(const QString& path) {
    constexpr int most = 300; // that are looked at
    int looked = 0;
    // The count is shared by all the lookups below. Once it is used up, every further folder
    // passes for one without lists, which bounds the time spent on a large disc.
    const auto hasLists = [&looked](const QString& folder) {
        return ++looked <= most && (!BuildingTexts::find(folder, BuildingTexts::List::Works).isEmpty() ||
                                    !BuildingTexts::find(folder, BuildingTexts::List::Photos).isEmpty());
    };
    const auto worksOn = [&](const QString& medium) {
        return hasLists(medium) ? QStringList{medium} : MediaFinder::mediaIn(medium, hasLists);
    };
    QStringList works = worksOn(path);
    // Only when neither the path nor a medium in it has lists is the search taken one level
    // further, to folders that hold such media.
    if (works.isEmpty())
        for (const QString& medium :
             MediaFinder::mediaIn(path, [&](const QString& folder) { return !worksOn(folder).isEmpty(); }))
            works << worksOn(medium);
    if (works.size() > 1) return {};
    if (works.size() == 1) return works[0];
    const QDir root(path);
    const QStringList inside = root.entryList(QDir::Dirs | QDir::NoDotAndDotDot | QDir::NoSymLinks);
    // Without lists, a single subfolder is entered only if the name of the folder marks it as an
    // export; otherwise the path itself is judged.
    const bool isExport = root.dirName().contains(u"提出") || root.dirName().contains(u"dtchk");
    return isExport && inside.size() == 1 ? root.filePath(inside[0]) : path;
}

} // namespace

bool BuildingWorks::isPicture(const QString& name) {
    return name.endsWith(u".JPG", Qt::CaseInsensitive) || name.endsWith(u".JPEG", Qt::CaseInsensitive);
}

void BuildingWorks::readTexts(const QString& folder, StandardVersion& medium) {
    for (const auto& [column, text] : BuildingTexts::read(
             BuildingTexts::find(folder, BuildingTexts::List::Works), BuildingTexts::Of::Works)) {
        // An empty text must not wipe out what the medium already has. If a label comes twice, the
        // later text holds.
        if (text.isEmpty()) continue;
        if (column == u"KojiNo") medium.KojiNumber = text;
        if (column == u"KojiName") medium.KojiName = text;
        const QDate date = Dates::parseWritten(text);
        if (column == u"KojiBegin" && date.isValid()) medium.KokiBegin = Dates::format(date, "yyyy/mm/dd");
        if (column == u"KojiEnd" && date.isValid()) medium.KokiEnd = Dates::format(date, "yyyy/mm/dd");
    }
}

bool BuildingWorks::detect(const QString& path, StandardVersion& medium) {
    const std::optional<QString> works = folderOfWorks(path);
    // Set before the first return, so that a caller who gets false can tell several deliveries
    // from none. The other fields are written only once the delivery is certain.
    medium.HasSeveral = !works;
    if (!works) return false;
    const QDir root(*works);
    Contents contents;
    contents.readList(BuildingTexts::find(root.path(), BuildingTexts::List::Photos));
    // Looking through the disc is the slower way and the only one that sets hasOthers; a list that
    // names a picture spares it.
    if (!contents.hasPictures) contents.search(root);
    if (!contents.hasPictures || contents.hasOthers) return false;
    readTexts(root.path(), medium);
    // A tie goes to architecture: 2 against 2 gives 12 and 7, 1 against 3 gives 13 and 8.
    const bool equipment = contents.architecture < contents.equipment;
    medium.RootFile = root.path();
    medium.Codes.IndexC = equipment ? 13 : 12;
    medium.Codes.Photo = equipment ? 8 : 7;
    medium.StandardName = QString::fromUtf16(Standards::works(medium.Codes.IndexC)->title);
    // Comes after readTexts, so that the folder's name serves only where the texts gave none.
    if (medium.KojiName.isEmpty()) medium.KojiName = Text::toCommonLetters(root.dirName());
    return true;
}

void BuildingWorks::scoreDrawing(const QString& kind, int& architecture, int& equipment) {
    const auto score = std::ranges::find_if(
        drawingScores, [&kind](const DrawingScore& row) { return kind.contains(row.part); });
    // An unknown kind leaves both sums as they are. Points are added, not set, so a caller can sum
    // up many drawings.
    if (score == std::end(drawingScores)) return;
    architecture += score->architecture;
    equipment += score->equipment;
}
