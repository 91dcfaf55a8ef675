#include "frmSplash.h"

#include "Messages.h"
#include "Options.h"
#include "Product.h"
#include "SplashPicture.h"
#include "basDeviceBits.h"
#include "basFileVersion.h"
#include "basMoveForm.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"
#include "basShell.h"
#include "mdlLX6App.h"
#include "mdlLX6Help.h"

#include <QCoreApplication>
#include <QDeadlineTimer>
#include <QMessageBox>
#include <QPainter>
#include <QProcess>
#include <QStandardPaths>
#include <QWindow>

static constexpr int margin = 24;

static QLabel* addLabel(QWidget* parent, const QString& text, int top) {
    auto* label = new QLabel(text, parent);
    label->adjustSize();
    label->move(margin, top);
    return label;
}

// An address to click on; it changes its colour below the mouse.
static QPushButton* addLink(QWidget* parent, const char* name, const QString& text, int top) {
    auto* link = new QPushButton(text, parent);
    link->setObjectName(name);
    link->setCursor(Qt::PointingHandCursor);
    link->setAutoDefault(false);
    link->setStyleSheet("QPushButton { border: none; color: rgb(0, 0, 204) }"
                        "QPushButton:hover { color: rgb(204, 51, 102) }"
                        "QPushButton:focus { text-decoration: underline }");
    link->adjustSize();
    link->move(margin, top);
    return link;
}

// Of a product beside the main program with that of the checker, which comes with it.
static QString versionText() {
    const QString version = QCoreApplication::applicationVersion();
    if (Product::title().isEmpty()) return "Version " + version;
    const auto checker = basFileVersion::GetFileVersion(QCoreApplication::applicationDirPath() + "/LXXMLCHK");
    return Product::title() + ' ' + version +
           (checker ? QString("  (データチェック %1.%2.%3)")
                          .arg(checker->Major)
                          .arg(checker->Minor)
                          .arg(checker->Revision)
                    : QString());
}

static QPushButton* addButton(QWidget* parent, const char* name, const QString& text, int top) {
    auto* button = new QPushButton(text, parent);
    button->setObjectName(name);
    button->setGeometry(parent->width() - 140 - 16, top, 140, 28);
    return button;
}

frmSplash::frmSplash(QWidget* owner) : QDialog(owner, Qt::Dialog | Qt::FramelessWindowHint) {
    setObjectName("frmSplash");
    setFixedSize(basScreen::toPixels(7305, 4710));

    const int bottom = height();
    const QString url = mdlLX6Help::GetHomePage(), mail = mdlLX6Help::GetSupportMail();
    addLabel(this, versionText(), bottom - 132);
    addLabel(this, "Velquin Corporation", bottom - 112);
    m_addresses = addLabel(this, url + "\n" + mail, bottom - 90);
    pnlURL = addLink(this, "pnlURL", url, bottom - 90);
    pnlEMail = addLink(this, "pnlEMail", mail, bottom - 72);
    m_notice = addLabel(this,
                        "このプログラムは著作権法によって保護されています。\n"
                        "許可なく複製または頒布することはできません。",
                        bottom - 44);
    scmdOK = addButton(this, "scmdOK", "OK", bottom - 80);
    scmdSysInfo = addButton(this, "scmdSysInfo", "システム情報(&S)...", bottom - 44);
    scmdOK->setDefault(true);

    connect(scmdOK, &QPushButton::clicked, this, &QDialog::accept);
    connect(scmdSysInfo, &QPushButton::clicked, this, &frmSplash::ShowSystemInfo);
    connect(pnlURL, &QPushButton::clicked, this, [this, url] { basShell::OpenURL(url, this, true); });
    connect(pnlEMail, &QPushButton::clicked, this, [this, mail] { basShell::OpenMailTo(mail, this, true); });

    setAttribute(Qt::WA_QuitOnClose, false); // the program ends with the main window, however early
    setVersionInfoMode(false);
    basMoveForm::CenterForm(this, 2, 2.8);
}

void frmSplash::setVersionInfoMode(bool on) {
    m_versionInfo = on;
    // Of two windows with one title, as at the start, KDE numbers the second: that would be the main window.
    setWindowTitle(on ? mdlLX6App::GetAppTitle() : QString());
    setWindowFlag(Qt::WindowStaysOnTopHint, !on); // above the main window, which opens meanwhile
    for (QWidget* widget : {scmdOK, scmdSysInfo, pnlURL, pnlEMail})
        widget->setVisible(on);
    m_addresses->setVisible(!on);
    m_notice->setFixedWidth(int(width() * (on ? 0.74 : 0.96)) - margin);
    if (on) scmdOK->setFocus();
}

void frmSplash::paintEvent(QPaintEvent*) {
    QPainter painter(this);
    SplashPicture::paint(painter, rect());
}

// A click puts the splash window away; the version information waits for its button.
void frmSplash::mousePressEvent(QMouseEvent*) {
    if (!m_versionInfo) hide();
}

void frmSplash::showEvent(QShowEvent* event) {
    QDialog::showEvent(event);
    if (!m_versionInfo) qApp->installEventFilter(this);
}

void frmSplash::hideEvent(QHideEvent*) {
    qApp->removeEventFilter(this);
}

// The splash lies above all windows: it makes way for a message. Only its own lie in front of it.
bool frmSplash::eventFilter(QObject* watched, QEvent* event) {
    if (event->type() == QEvent::Show)
        if (const auto* box = qobject_cast<QMessageBox*>(watched); box && box->parentWidget() != this) hide();
    return false;
}

QString colorSettingName(int bitsPerPixel) {
    if (bitsPerPixel >= 24) return {};
    if (bitsPerPixel == 1) return "グレースケール";
    if (bitsPerPixel <= 8) return QString::number(1 << bitsPerPixel) + "色";
    return "HighColor (16 ビット)";
}

void frmSplash::ShowAndCheckColors() {
    show();
    // The screen shows a window only some moments later, and the start goes on without the event loop.
    for (QDeadlineTimer end(300); !windowHandle()->isExposed() && !end.hasExpired();)
        QCoreApplication::processEvents(QEventLoop::ExcludeUserInputEvents, 20);
    repaint();
    if (m_versionInfo || std::exchange(m_checked, true)) return;
    if (!Options::isOn(Option::ColorCheck)) return;
    const QString name = colorSettingName(basDeviceBits::GetColorBits());
    if (name.isEmpty()) return;
    Messages::inform(this,
                     "現在、画面の色の設定は " + name +
                         " です。\r\n\r\nこの設定では十分な写真の画質を保つことができません。\r\n"
                         "ご使用になる前に OS の画面のプロパティで、画面の色の設定を True Color (24 ビット) "
                         "以上にして下さい。",
                     "画面の色の設定を変更して下さい");
    repaint();
}

void frmSplash::ShowVersionInfo(QWidget* owner) {
    frmSplash box(owner);
    box.setVersionInfoMode(true);
    box.exec();
}

// The tool that a setting names, else the first of the usual ones that is installed.
void frmSplash::ShowSystemInfo() {
    QStringList tools{"hardinfo2", "hardinfo", "kinfocenter", "gnome-control-center info-overview"};
    tools.prepend(basRegCtrlEx::GetAppSettingText("Common", "SystemInfoTool"));
    for (const QString& tool : tools) {
        QStringList command = QProcess::splitCommand(tool);
        if (command.isEmpty()) continue;
        const QString program = QStandardPaths::findExecutable(command.takeFirst());
        if (!program.isEmpty() && QProcess::startDetached(program, command)) return;
    }
    Messages::show(this, {"システム情報を使用できません。", "システム情報", QMessageBox::NoIcon});
}
