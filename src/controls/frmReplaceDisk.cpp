#include "frmReplaceDisk.h"

#include "Icons.h"
#include "basMoveForm.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QToolButton>

frmReplaceDisk::frmReplaceDisk(QWidget* owner, Choice choice)
    : QDialog(owner, Qt::Dialog | Qt::CustomizeWindowHint | Qt::WindowTitleHint),
      lblMessage(new QLabel("メディアを交換してください。")),
      Label2(new QLabel("読み込み元(&F):")),
      txtPath(new QLineEdit) {
    setWindowTitle("ディスクの交換");
    lblMessage->setObjectName(QStringLiteral("lblMessage"));
    lblMessage->setWordWrap(true);
    txtPath->setObjectName(QStringLiteral("txtPath"));
    basStandardCtrl::SelectAllOnFocus(txtPath);

    auto* imgIcon = new QLabel;
    imgIcon->setPixmap(Icons::get(QStringLiteral("disc")).pixmap(48));
    Label2->setBuddy(txtPath);
    auto* cmdFolder = new QToolButton;
    cmdFolder->setObjectName(QStringLiteral("cmdFolder"));
    cmdFolder->setIcon(Icons::get(QStringLiteral("folder-open")));
    cmdFolder->setToolTip("フォルダの選択");
    cmdFolder->setFocusPolicy(Qt::TabFocus);
    connect(cmdFolder, &QToolButton::clicked, this, &frmReplaceDisk::chooseFolder);

    auto* buttons = new QDialogButtonBox;
    cmdResume = buttons->addButton("続行(&C)", QDialogButtonBox::AcceptRole);
    cmdResume->setObjectName(QStringLiteral("cmdResume"));
    if (choice == Choice::ResumeOrIgnore) {
        auto* cmdIgnore = buttons->addButton("無視(&I)", QDialogButtonBox::ActionRole);
        cmdIgnore->setObjectName(QStringLiteral("cmdIgnore"));
        connect(cmdIgnore, &QPushButton::clicked, this, [this] { done(Ignored); });
    }
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole)
        ->setObjectName(QStringLiteral("cmdCancel"));
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setHorizontalSpacing(12);
    layout->setVerticalSpacing(12);
    layout->addWidget(imgIcon, 0, 0, Qt::AlignTop);
    layout->addWidget(lblMessage, 0, 1, 1, 3);
    layout->addWidget(Label2, 1, 1);
    layout->addWidget(txtPath, 1, 2);
    layout->addWidget(cmdFolder, 1, 3);
    layout->addWidget(buttons, 2, 0, 1, 4);
    layout->setColumnMinimumWidth(2, 300);
    cmdResume->setDefault(true); // only now it knows its window, and stays the default one
    basMoveForm::CenterForm(this);
}

QString frmReplaceDisk::Message() const {
    return lblMessage->text();
}

void frmReplaceDisk::setMessage(const QString& message) {
    lblMessage->setText(message);
}

QString frmReplaceDisk::Path() const {
    return txtPath->text();
}

void frmReplaceDisk::setPath(const QString& path) {
    txtPath->setText(path);
}

void frmReplaceDisk::setPathCaption(const QString& caption) {
    Label2->setText(caption);
}

// Every way out comes through here, closing the window included.
void frmReplaceDisk::done(int result) {
    m_cancel = result == Rejected;
    QDialog::done(result);
}

// The window comes back for each disc, and Enter goes on every time.
void frmReplaceDisk::showEvent(QShowEvent* event) {
    cmdResume->setFocus();
    QDialog::showEvent(event);
}

void frmReplaceDisk::chooseFolder() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Flags = CSHBF::FileSystemOnly | CSHBF::NewDialogStyle;
    browser->RootID = -1;
    browser->Path = Path();
    const QString chosen = browser->Show(this);
    if (!chosen.isEmpty()) setPath(chosen);
}
