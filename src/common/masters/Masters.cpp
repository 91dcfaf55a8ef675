#include "Masters.h"

#include "Failure.h"
#include "TaikeiFile.h"
#include "Text.h"
#include "basFileExist.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QFile>

#include <map>

namespace {

struct Entry {
    QString override;
    int loans = 0;
};

Entry& entry(Master master) {
    static std::map<Master, Entry> entries;
    return entries[master];
}

} // namespace

// --- where they lie -------------------------------------------------------------------------------------

QString Masters::defaultPath(Master master) {
    const auto program = [](const char* name) { return mdlLX6App::GetAppPath() + '/' + name; };
    const auto data = [](const char* name) { return mdlLX6App::GetMasterFolder() + '/' + name; };
    switch (master) {
    case Master::KojiInfo:
        return data("KojiInfo.dat");
    case Master::DsgnInfo:
        return data("DsgnInfo.dat");
    case Master::PicInfo:
        return data("PicInfo.dat");
    case Master::Folder:
        return data("Folder.dat");
    case Master::Corins:
        return program("Corins.dat");
    case Master::Tecris:
        return program("Tecris.dat");
    case Master::NNCode:
        return program("NNCode.dat");
    case Master::Address:
        return program("Address.dat");
    case Master::Order:
        return program("Order.dat");
    case Master::Order2:
        return program("Order2.dat");
    case Master::Order3:
        return program("Order3.dat");
    case Master::NNOrder3:
        return program("NNOrder3.dat");
    case Master::RegisteredFolder:
        return data("Registf.dat");
    case Master::Taikei:
        return data("Taikei.dat");
    }
    return {};
}

QString Masters::path(Master master) {
    const QString& chosen = entry(master).override;
    return !chosen.isEmpty() && basFileExist::FileExists(chosen) ? chosen : defaultPath(master);
}

void Masters::setOverride(Master master, const QString& path) {
    entry(master).override = path;
}

// --- their connections ----------------------------------------------------------------------------------

Database Masters::get(Master master) {
    const QString file = path(master);
    if (entry(master).loans > 0 || !basFileExist::FileExists(file)) return {};
    return Database::open(file, Database::Mode::ReadOnly);
}

static QList<Master> all() {
    QList<Master> masters;
    for (int master = 0; master <= int(Master::Taikei); ++master)
        masters << Master(master);
    return masters;
}

Masters::Loan::Loan() : Loan(all()) {}

Masters::Loan::Loan(const QList<Master>& masters) : m_masters(masters) {
    for (const Master master : masters)
        ++entry(master).loans;
}

Masters::Loan::~Loan() {
    for (const Master master : std::as_const(m_masters))
        --entry(master).loans;
}

// --- classifications ------------------------------------------------------------------------------------

QString Masters::GetSelectedFolderMasterPath() {
    const QString standard = defaultPath(Master::Folder);
    const QString chosen = basRegCtrlEx::GetAppSettingText("Common", "FolderDataPath", standard);
    return CheckFolderMaster(chosen) ? chosen : standard;
}

void Masters::RefreshFolderMasterPath() {
    setOverride(Master::Folder, GetSelectedFolderMasterPath());
}

bool Masters::CheckFolderMaster(const QString& path, QString* description) {
    return basFileExist::FileExists(path) && attempt([&] {
               const Database master = Database::open(path, Database::Mode::ReadOnly);
               for (const char* sql :
                    {"SELECT code1, Folder1, Folder1Kana FROM tFolder1 LIMIT 1",
                     "SELECT code1, code2, Folder2, Folder2Kana FROM tFolder2 LIMIT 1",
                     "SELECT code1, code2, code3, Folder3, Folder3Kana FROM tFolder3 LIMIT 1"})
                   master.value(sql);
               if (description)
                   *description = attemptOr(
                       QString(), [&] { return master.text("SELECT other FROM tSYSINFO ORDER BY rowid"); });
           });
}

QString Masters::GetTaikeiTitle() {
    QFile file(path(Master::Taikei));
    if (!file.open(QIODevice::ReadOnly) || file.size() == 0) return "新土木工事積算大系";
    const QString title = TaikeiFile::titleOf(Text::fromCp932(file.readLine())).value_or(QString());
    return title.isEmpty() ? "大系データ" : title;
}
