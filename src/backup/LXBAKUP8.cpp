// The library LXBAKUP8.
#include "LXBAKUP8.h"

#include "Backup.h"
#include "ComponentRegistry.h"
#include "frmBackupData.h"
#include "frmBackupMaster.h"
#include "frmRestoreData.h"
#include "frmRestoreMaster.h"

namespace {

class BackupData final : public LXBAKUP8::BackupData {
public:
    void StartBackup(QWidget* owner) override {
        frmBackupData wizard(CurrentEditFile, !NotDataSelect, owner);
        // With NotDataSelect the wizard opens only if it has a job; without it, it opens in any
        // case.
        if (!NotDataSelect || wizard.hasJob()) wizard.exec(); // else the user has been told why not
    }
};

class RestoreData final : public LXBAKUP8::RestoreData {
public:
    void StartRestore(QWidget* owner) override {
        frmRestoreData wizard(owner);
        wizard.exec();
        // Read after the wizard has closed, however it ended, so a cancelled run replaces an
        // earlier result, too.
        RestoredFolder = wizard.restoredFolder();
    }
};

class BackupMaster final : public LXBAKUP8::BackupMaster {
public:
    // The temporary wizard lives until exec returns; nothing of it is kept.
    void StartBackup(QWidget* owner) override { frmBackupMaster(owner).exec(); }
};

class RestoreMaster final : public LXBAKUP8::RestoreMaster {
public:
    void StartRestore(QWidget* owner) override { frmRestoreMaster(owner).exec(); }
};

} // namespace

// Pairs each component's name with the function that makes it. The array is static because the
// span only points to it and is used after the return. A new component needs an entry here.
std::span<const ComponentClass> lxComponentClasses() {
    static constexpr ComponentClass classes[] = {{"LXBAKUP8.Backup", newComponent<Backup>},
                                                 {"LXBAKUP8.BackupData", newComponent<BackupData>},
                                                 {"LXBAKUP8.RestoreData", newComponent<RestoreData>},
                                                 {"LXBAKUP8.BackupMaster", newComponent<BackupMaster>},
                                                 {"LXBAKUP8.RestoreMaster", newComponent<RestoreMaster>}};
    return classes;
}
