/*
 * Offers a job without folders the set its standard calls for and adds it once the user agrees.
 * The checks that need no answer come first, then the questions, then the one write. The session's
 * foldersChanged goes out only after a write that reported no failure.
 */
#include "AddDefaultFolders.h"

#include "ChoiceDialog.h"
#include "DefaultFolders.h"
#include "Failure.h"
#include "JobSession.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "ProjectDatabase.h"
#include "Standards.h"
#include "basErrTrap.h"
#include "basRegCtrlEx.h"
#include "frmSelectJSKojiType.h"

bool AddDefaultFolders(JobSession& session, QWidget* owner, LinkMode linkMode) {
    const QString title = "既定フォルダの追加";
    ProjectDatabase& job = session.database();
    const StandardSettings standard = job.GetStandardSettings();
    DefaultFolders::Options options;
    // The true stands in when the count fails: a job whose table can't be read is taken to have
    // folders, so nothing is offered.
    const bool hasFolders = attemptOr(
        true, [&] { return job.RequireConnection().number("SELECT count(*) FROM tPicInfoFolder") > 0; });
    if (hasFolders || job.IsReadOnly() || DefaultFolders::For(standard).folders.isEmpty()) return false;

    if (standard.Photo == DefaultFolders::EquipmentOfBuildings) {
        // The answer counts from 1 in the order of the list, so 2 is the mechanical set; 0 means
        // nothing was chosen.
        const int choice = ChoiceDialog::choose(owner, title, "追加する既定のフォルダを選択してください。",
                                                {"電気設備工事(&E)", "機械設備工事(&M)"}, 1);
        if (choice == 0) return false;
        options.isMechanical = choice == 2;
    } else if (!Messages::ask(owner, "適用要領・基準(案)に沿った既定のフォルダを追加しますか?", title)) {
        return false;
    }
    // Elsewhere the kind of works was asked for together with the standard.
    const bool isLinked = linkMode == LinkMode::HestrelKoji || linkMode == LinkMode::HestrelGyomu;
    if (isLinked && Standards::hasWorkKinds(standard.Photo) &&
        frmSelectJSKojiType(owner).exec() != QDialog::Accepted)
        return false;
    // Read after the dialog above, so that a value changed there is the one that counts.
    options.hasMachineMaking = basRegCtrlEx::GetAppSettingLong("Common", "RulePhotoJSType", 0) != 0;

    const PointerHourglass hourglass;
    if (!basErrTrap::reported([&] { FolderOutlines::addTo(job, DefaultFolders::For(standard, options)); }))
        return false;
    emit session.foldersChanged();
    return true;
}
