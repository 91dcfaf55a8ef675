/*
 * Finds the masters of an older installation and copies them to where this program keeps its own.
 * offered() looks the installation up in the registry settings, gives nothing once the matter is
 * settled, and otherwise pairs each existing source with a target; take() then copies one pair.
 * Whether it is settled stands in the importable column of tSysInfo in the marked masters:
 * decline() writes 0 there and isTakenOver() reads it.
 */
#include "OlderMasters.h"

#include "Database.h"
#include "Failure.h"
#include "MasterFiles.h"
#include "Masters.h"
#include "Paths.h"
#include "QuotedRecords.h"
#include "basFileIO.h"
#include "basRegCtrl.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFileInfo>

#include <optional>

namespace {

struct Installation {
    int version;
    QString folder;

    // Versions above 4 have their masters in a Data folder below the installation, version 4 in
    // the installation folder itself.
    QString masters() const { return version > 4 ? Paths::resolve(folder + "/Data") : folder; }
};

} // namespace

static std::optional<Installation> findInstallation() {
    // Newest first: with 6 and 4 both installed, only 6 is used. A setting whose folder is gone is
    // passed over, so an earlier version can still be found.
    for (const int version : {7, 6, 5, 4}) {
        const QString stored =
            basRegCtrl::GetRegSetting(QString("Lumidex\\%1.0").arg(version), "Common", "Path");
        const QString folder = basFileIO::RemoveBackslash(Paths::toNative(stored));
        if (!folder.isEmpty() && QFileInfo(folder).isDir()) return Installation{version, folder};
    }
    return {};
}

// The three masters that remember it.
static const QList<Master>& marked() {
    static const QList<Master> masters{Master::KojiInfo, Master::PicInfo, Master::Folder};
    return masters;
}

// A master that can't be read counts as not taken over, so the offer is still made.
static bool isTakenOver(Master master) {
    return attemptOr(false, [&] {
        const Database file = Database::open(Masters::defaultPath(master), Database::Mode::ReadOnly);
        const QVariant mark = file.value("SELECT importable FROM tSysInfo ORDER BY id");
        return mark.isValid() && mark.toInt() == 0;
    });
}

void OlderMasters::decline() {
    const Masters::Loan loan(marked());
    // Each master is tried on its own, so one that can't be written doesn't keep the others from
    // being marked.
    for (const Master master : marked())
        attempt([&] {
            const Database file = Database::open(Masters::defaultPath(master));
            // The update changes no row when tSysInfo is empty; the mark then needs a row of its
            // own.
            if (file.execute("UPDATE tSysInfo SET importable = 0") == 0)
                file.insert("tSysInfo", {{"importable", 0}});
        });
}

// --- what there is ---------------------------------------------------------------------------------------

static QStringList namesIn(const QString& folder, const QString& pattern) {
    return QDir(folder).entryList({pattern}, QDir::Files, QDir::Name);
}

// A name beside those that are there.
static QString freeName(const QString& wanted, int version) {
    // With version 5, a taken A.dat becomes A_v5.dat, then A_v5_1.dat, A_v5_2.dat and so on. The
    // number is added to base each time, not to the last name tried.
    if (!QFileInfo::exists(Paths::resolve(wanted))) return wanted;
    const QString base = wanted.left(wanted.lastIndexOf(u'.')) + "_v" + QString::number(version);
    QString name = base + ".dat";
    for (int number = 1; QFileInfo::exists(Paths::resolve(name)); ++number)
        name = base + QString("_%1.dat").arg(number);
    return name;
}

static bool hasOwnClasses(const QString& file) {
    return attemptOr(
        false, [&] { return Database::open(file, Database::Mode::ReadOnly).hasColumn("tFolder1", "codep"); });
}

QList<OlderMaster> OlderMasters::offered() {
    const auto old = findInstallation();
    // One mark among the three is enough to end the offer.
    if (!old || std::any_of(marked().begin(), marked().end(), isTakenOver)) return {};

    QList<OlderMaster> list;
    const QString own = mdlLX6App::GetMasterFolder();
    const auto in = [&](const QString& name) { return Paths::resolve(old->masters() + u'/' + name); };
    const auto add = [&](const QString& name, const QString& file,
                         OlderMaster::Kind kind = OlderMaster::Plain) {
        list << OlderMaster{name, in(file), Paths::resolve(own + u'/' + file), kind, in("PicInfo.dat")};
    };
    add("工事情報マスタ", "KojiInfo.dat");
    add("写真情報マスタ", "PicInfo.dat");
    add("アルバム印刷レイアウトデータ", "DSGNUSR.LXD");
    for (const QString& file : namesIn(old->masters(), "LXTHM*.thm")) {
        // The layout's name is the first field of the first record. A file that can't be read
        // gives an empty name and is left out.
        const QString name = attemptOr(QString(), [&] {
            return QuotedRecords::fromFile(Paths::readFile(in(file)), QuotedRecords::Own).value(0).value(0);
        });
        if (!name.isEmpty() && old->version > 4) add("サムネイル印刷レイアウトデータ (" + name + ')', file);
    }
    add("大系データ", "Taikei.dat");
    add("登録フォルダデータ", "Registf.dat");
    add("工種区分フォルダデータ (既定データ)", "Folder.dat", OlderMaster::WorkTypes);
    const QString further = Paths::resolve(old->folder + "/Folder");
    for (const QString& file : namesIn(further, "*.dat")) {
        const QString source = further + u'/' + file;
        QString title;
        if (!Masters::CheckFolderMaster(source, &title)) continue;
        // These get a free name, so they stand beside the folder files already here, while the
        // masters above keep their file name and replace. The name is settled now, not when the
        // file is copied.
        list << OlderMaster{"工種区分フォルダデータ (" + title + ')', source,
                            freeName(mdlLX6App::GetAppPath() + "/Folder/" + file, old->version),
                            hasOwnClasses(source) ? OlderMaster::Plain : OlderMaster::WorkTypes,
                            in("PicInfo.dat")};
    }
    // add() lists its fixed names without looking, so those the older version doesn't have are
    // dropped here.
    list.removeIf([](const OlderMaster& master) { return !QFileInfo(master.source).isFile(); });
    return list;
}

// --- how it becomes ours ---------------------------------------------------------------------------------

void OlderMaster::take() const {
    // The target's folder may not exist yet.
    QDir().mkpath(QFileInfo(target).path());
    switch (kind) {
    case Plain:
        MasterFiles::put(source, target);
        break;
    case WorkTypes:
        return MasterFiles::putFolders(source, photoWords, target);
    }
}
