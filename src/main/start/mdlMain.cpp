#include "mdlMain.h"

#include "Failure.h"
#include "InstallFolder.h"
#include "JobFiles.h"
#include "LXCNVRT8.h"
#include "LinkStart.h"
#include "Messages.h"
#include "Options.h"
#include "UimNotice.h"
#include "basErrTrap.h"
#include "basGetSpecialFolder.h"
#include "basPreventMultInstances.h"
#include "basRegCtrlEx.h"
#include "frmMain.h"
#include "frmSplash.h"
#include "mdlCreateObject.h"
#include "mdlLX5RegView.h"
#include "mdlLX6App.h"
#include "mdlLXDBMain.h"
#include "mdlLXRegConvert.h"
#include "mdlRecent.h"
#include "mdlStringConv.h"

#include <QApplication>
#include <QElapsedTimer>
#include <QTimer>

#include <memory>

static std::unique_ptr<frmMain> mainForm;
static std::unique_ptr<frmSplash> splashForm;

// The shipped files are brought into the user's folder, which the setting names to all programs.
static void prepareInstallFolder() {
    basRegCtrlEx::SaveAppSetting("Common", "Path", mdlLX6App::GetUserPath());
    mdlLX6App::Reload();
    basErrTrap::reported([] { InstallFolder::update(); });
}

// "/RL" renews the records of the libraries, "/TRL" only when one of them fails the test.
static void renewLibraries() {
    const QString line = QApplication::arguments().mid(1).join(u' ').trimmed().toUpper();
    const bool test = line == u"/TRL" || line == u"-TRL";
    const bool renew = line == u"/RL" || line == u"-RL";
    if (!renew && (!test || mdlCreateObject::TestControls())) return;
    for (const QString& file : mdlCreateObject::RegisterControls())
        Messages::warn(nullptr, QString("このアプリケーションを正常に動作させるために必要なファイル '%1' "
                                        "が見つかりません。\r\nアプリケーションを再インストールして下さい。")
                                    .arg(file));
}

static void createMainForm() {
    mainForm = std::make_unique<frmMain>();
    mainForm->show();
}

// A window that fails for want of a library is tried once more after the libraries' records were renewed.
static void openMainForm() {
    try {
        createMainForm();
    } catch (const Failure& failure) {
        if (failure.number() != Failure::ComponentNotCreated) return basErrTrap::ShowErrorMessage();
        mainForm.reset();
        if (mdlCreateObject::RegisterControls().isEmpty())
            Messages::warn(
                nullptr,
                "アプリケーションを修復しました。\r\n\r\n"
                "起動したときに再びこのメッセージが表示される場合は、アプリケーションの再インストールを"
                "おこなって下さい。\r\n"
                "なお、アプリケーションの再インストールによって、作成したデータが消えることはありません。");
        attempt(createMainForm);
    }
}

// The masters of an older version that was installed before, once.
static void offerOlderMasters() {
    const auto masters = mdlCreateObject::CreateConvertMasterV4();
    if (!masters || masters->Need() == 0) return;
    masters->Start(mainForm.get());
    masters->InitData();
    emit mainForm->commands.mastersChanged();
}

// What the user finds at the start: the job of a linked product that started the program, the list of jobs,
// or the job that was used last. Shift leaves the window empty.
static void openFirst() {
    if (!mainForm) return;
    UimNotice::tell(mainForm.get());
    attempt(offerOlderMasters);
    if (LinkStart::Open(mainForm->commands, QApplication::arguments().mid(1))) return;
    if (QApplication::queryKeyboardModifiers() & Qt::ShiftModifier) return;
    JobSession& session = mainForm->session;
    // Another job in the place of one whose drive is away would get the photos of the day.
    bool isAway = false;
    if (const QStringList recent = mdlRecent::GetRecentFiles();
        Options::isOn(Option::ShowFirstKoji) && !recent.isEmpty()) {
        isAway = !JobFiles::IsHere(recent.first(), mainForm.get());
        if (!isAway) JobFiles::Open(session, recent.first(), mainForm.get());
    }
    if (!session.isOpen() && (isAway || Options::isOn(Option::ShowFirstOpen)))
        mainForm->commands.run("IDM_DBOPEN");
}

int mdlMain::Main() {
    mdlCreateObject::LoadControls();
    if (basPreventMultInstances::ActivatePrevInstance()) {
        LinkStart::TellToClose(QApplication::arguments().mid(1));
        return 0;
    }
    const basPreventMultInstances::Instance instance;

    QElapsedTimer sinceStart;
    sinceStart.start();
    attempt(mdlLXRegConvert::ConvertOldSettings); // before the path tells that there was a first start
    attempt(prepareInstallFolder);
    attempt(basGetSpecialFolder::MakeDocumentsFolder); // new jobs go there
    attempt([] {
        splashForm = std::make_unique<frmSplash>();
        splashForm->ShowAndCheckColors();
    });
    attempt(renewLibraries);
    attempt([] { mdlLXDBMain.InitializeDatabase(); });
    attempt(mdlLX5RegView::LoadViewSettings);
    attempt(mdlStringConv::CreateStringConverter);
    openMainForm();
    // A start is so short that the splash would only flicker: it stays a moment above the main window. A
    // message that came meanwhile may belong to it, so it is only hidden.
    QTimer::singleShot(std::max<qint64>(0, 800 - sinceStart.elapsed()), [] {
        if (splashForm) splashForm->hide();
    });

    QTimer::singleShot(0, openFirst);
    const int result = mainForm ? QApplication::exec() : 1;
    splashForm.reset();
    mainForm.reset();
    mdlStringConv::ReleaseStringConverter();
    return result;
}

QString mdlMain::GetInstanceTag() {
    return QStringLiteral("LX%1").arg(QApplication::applicationPid(), 8, 16, QChar(u'0')).toUpper();
}

QString mdlMain::GetPictureListTag() {
    return GetInstanceTag() + "PictureList";
}

QString mdlMain::GetPictureImageTag() {
    return GetInstanceTag() + "PictureImage";
}

int mdlMain::GetFolderIconColorBits() {
    static const int bits = Options::isOn(Option::FolderColor) ? 16 : 4;
    return bits;
}
