#include "frmMediaCheckMsg.h"

#include "Icons.h"
#include "basFileIO.h"
#include "basMoveForm.h"
#include "mdlLX6App.h"

#include <QDialogButtonBox>
#include <QDir>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>

namespace {

// The folder whose content should be that of the disc. Photos alone lie in a folder of their own there.
QString topOf(const QString& file) {
    const QString folder = basFileIO::GetParentPath(file);
    const auto isNamed = [](const QString& path, QStringView name) {
        return basFileIO::GetFileName(path).compare(name, Qt::CaseInsensitive) == 0;
    };
    const bool isPhotoFolder = isNamed(file, u"PHOTO.XML") && isNamed(folder, u"PHOTO");
    return basFileIO::RemoveBackslash(isPhotoFolder ? basFileIO::GetParentPath(folder) : folder);
}

// The folders that lead to it from the root of the disc.
QStringList foldersTo(const QString& file) {
    const QString top = topOf(file);
    return top.sliced(qMin(basFileIO::GetPathRoot(file).size(), top.size())).split('/', Qt::SkipEmptyParts);
}

QString listed(const QStringList& folders) {
    constexpr qsizetype shown = 3;
    QString text;
    for (const QString& folder : folders.first(qMin(shown, folders.size())))
        text += (text.isEmpty() ? "[ " : "\n[ ") + folder + " ]";
    return folders.size() > shown ? text + "       ・・・など" : text;
}

QLabel* line(const QString& text, const QString& style = {}) {
    auto* label = new QLabel(text);
    label->setTextFormat(Qt::PlainText);
    label->setStyleSheet(style);
    return label;
}

// One row of the example: what lies in what, and the path.
void addExample(QGridLayout* layout, int row, const QString& caption, const QStringList& icons,
                const QString& path) {
    layout->addWidget(new QLabel(caption), row, 0);
    auto* chain = new QHBoxLayout;
    for (const QString& icon : icons) {
        if (chain->count()) chain->addWidget(new QLabel("›"));
        auto* picture = new QLabel;
        picture->setPixmap(Icons::get(icon).pixmap(24));
        chain->addWidget(picture);
    }
    chain->addStretch();
    layout->addLayout(chain, row, 1);
    auto* box = new QLineEdit(path);
    box->setReadOnly(true);
    box->setMinimumWidth(320);
    layout->addWidget(box, row, 2);
}

} // namespace

frmMediaCheckMsg::frmMediaCheckMsg(const QString& rootFile, QWidget* owner) : QDialog(owner) {
    setWindowTitle(owner ? owner->windowTitle() : mdlLX6App::GetAppTitle());
    const QString name = basFileIO::GetFileName(rootFile);
    const QStringList folders = foldersTo(rootFile);

    auto* cmdOK = new QDialogButtonBox(QDialogButtonBox::Ok);
    connect(cmdOK, &QDialogButtonBox::accepted, this, &QDialog::accept);
    auto* lblFolders = line(listed(folders));
    lblFolders->setObjectName("lblFolders");
    auto* example = new QGridLayout;
    addExample(example, 0, "（誤）", {"disc", "folder", "documents"}, rootFile);
    addExample(example, 1, "（正）", {"disc", "documents"},
               basFileIO::AddBackslash(basFileIO::GetPathRoot(rootFile)) +
                   QDir(topOf(rootFile)).relativeFilePath(rootFile));

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setSpacing(12);
    layout->addWidget(
        line(QString("管理ファイル [ %1 ] ファイルが\nCD-Rのルートに保存されていません").arg(name),
             "color: red; font-weight: bold"));
    layout->addWidget(line("電子納品時に提出するCD-Rに、以下のフォルダを含めることはできません。"));
    layout->addWidget(lblFolders);
    layout->addWidget(line(QString("[ %1 ] フォルダ内の内容のみをCD-Rへ書き込む必要があります。")
                               .arg(folders.value(folders.size() - 1)),
                           "text-decoration: underline"));
    layout->addWidget(line("＜作成例＞"));
    layout->addLayout(example);
    layout->addWidget(cmdOK);
    basMoveForm::CenterForm(this, 2, 3);
}

void frmMediaCheckMsg::showWhenNeeded(const QString& rootFile, QWidget* owner) {
    if (basFileIO::GetDriveKind(rootFile) == basFileIO::CdRom && !foldersTo(rootFile).isEmpty())
        frmMediaCheckMsg(rootFile, owner).exec();
}
