/*
 * Finds out whether a job file must be converted before it is opened, asks the user, and runs the
 * conversion. BringUpToDate() reads the origin of the file, puts the questions, then hands
 * versions 3 and 4 to a wizard and the others to convert(). An empty path from any of these steps
 * means that no job is to be opened, while the unchanged path means that the file is opened as it
 * is.
 */
#include "OlderJobs.h"

#include "Database.h"
#include "Failure.h"
#include "JetFile.h"
#include "JobConversion.h"
#include "LXCNVRT8.h"
#include "Messages.h"
#include "Paths.h"
#include "ProgressWindow.h"
#include "basErrTrap.h"
#include "mdlCreateObject.h"
#include "mdlLX6App.h"
#include "mdlLXConvKojiDB.h"

#include <QFileInfo>

static const QString title = "データの変換";

namespace {

struct Origin {
    int version = 0; // 3, or the format; 0 when the job can be worked in as it is
    bool isFromWindows = false;
};

// What can't be read is for the opening to tell.
Origin originOf(const QString& jobFile) {
    // A failed read gives the default Origin: BringUpToDate() then returns the path unchanged, and
    // IsFromWindows() answers false.
    return attemptOr(Origin(), [&] {
        const Database job = Database::open(jobFile, Database::Mode::ReadOnly);
        const Snapshot state(job);
        const bool isFromWindows = JetFile::isOpenIn(job);
        // Tested first, so that a job with this table counts as version 3 whatever isNeeded()
        // would say.
        if (job.hasTable("tDatPicInfo")) return Origin{3, isFromWindows};
        // The edition is dropped here too, so IsFromWindows() is true only for jobs that need a
        // conversion.
        if (!JobConversion::isNeeded(job)) return Origin();
        return Origin{mdlLXConvKojiDB::GetDataVersion(job), isFromWindows};
    });
}

// Windows editions leave such a file beside a database while it is open.
bool mayBeOpenElsewhere(const QString& jobFile, QWidget* owner) {
    const QFileInfo file(jobFile);
    // For Photo.mdb this is Photo.ldb in the same folder. Without that file nothing is asked; with
    // it, only a yes lets the conversion go on.
    const QString lock = Paths::resolve(file.path() + u'/' + file.completeBaseName() + ".ldb");
    return QFileInfo::exists(lock) &&
           !Messages::ask(owner,
                          "ほかの人が、このデータを Windows 版の Lumidex で開いている可能性があります。\n"
                          "開いている間に変換すると、その人の変更は変換後のデータに入りません。\n\n"
                          "だれも開いていないことを確認しましたか?\n" +
                              lock,
                          title, QMessageBox::No, QMessageBox::Warning);
}

bool isWanted(const Origin& origin, QWidget* owner) {
    const QString question =
        QString("選択したデータは %1Lumidex %2.0 で作成されています。\n"
                "このデータを %3 でお使いいただくためにはファイルの変換処理が必要になります。　\n\n"
                "データの変換をおこないますか?\n")
            .arg(origin.isFromWindows ? "Windows 版の " : "")
            .arg(origin.version)
            .arg(mdlLX6App::GetAppTitle());
    // Version 3 comes first because its text holds for either edition: the original stays as it
    // is.
    const QString kept =
        origin.version == 3    ? "(変換後のデータは新しいフォルダに作成します。元のデータは変更しません。)"
        : origin.isFromWindows ? "(変換後のデータは Windows 版の Lumidex では開けません。\n"
                                 "変換前のファイルは、同じフォルダに Photo.bak として残ります。)"
                               : "(変換前のファイルは、同じフォルダに Photo.bak として残ります。)";
    return Messages::ask(owner, question + kept, title);
}

QString convertByWizard(std::unique_ptr<LXCNVRT8::ConvertKoji> wizard, const QString& jobFile,
                        QWidget* owner) {
    if (!wizard) {
        Messages::warn(owner, "データ変換ウィザードを開始できませんでした。", title);
        return {};
    }
    wizard->InputFile = jobFile;
    wizard->Start(owner);
    return wizard->OpenThisFile ? wizard->OutputFile : QString();
}

QString convert(const QString& jobFile, QWidget* owner) {
    ProgressWindow window(owner, title, "データの変換を中断しますか?", title);
    const auto goesOn = [&](const QString& damage) {
        return Messages::ask(&window, JobConversion::damageQuestion(damage), title, QMessageBox::No,
                             QMessageBox::Warning);
    };
    QString file;
    basErrTrap::reported([&] {
        try {
            file = JobConversion::convert(jobFile, window, goesOn).file;
        } catch (const Failure& failure) {
            // Cancelling is the user's own choice and not an error to report, so it ends here with
            // the path still empty. Other failures go on to basErrTrap::reported().
            if (failure.number() != Failure::DialogCancelled) throw;
        }
    });
    return file;
}

} // namespace

QString OlderJobs::BringUpToDate(const QString& jobFile, QWidget* owner) {
    const Origin origin = originOf(jobFile);
    if (origin.version == 0) return jobFile;
    // Version 3 passes even when it can't be written, since its converted data goes to a new
    // folder.
    if (origin.version > 3 && !Database::isWritable(jobFile)) return jobFile;
    // The order matters to the user: the lock file is looked for only once he has agreed to
    // convert.
    if (!isWanted(origin, owner) || mayBeOpenElsewhere(jobFile, owner)) return {};
    if (origin.version == 3) return convertByWizard(mdlCreateObject::CreateConvertKojiV3(), jobFile, owner);
    if (origin.version == 4) return convertByWizard(mdlCreateObject::CreateConvertKojiV4(), jobFile, owner);
    return convert(jobFile, owner);
}

bool OlderJobs::IsFromWindows(const QString& jobFile) {
    return originOf(jobFile).isFromWindows;
}
