#include "frmMediaCheckMsg.h"

#include "Icons.h"
#include "basFileIO.h"
#include "basMoveForm.h"
#include "mdlLX6App.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>

namespace {

// The folders that lead from the root of the disc to the file.
QStringList foldersTo(const QString& file) {
    const QString folder = basFileIO::RemoveBackslash(basFileIO::GetParentPath(file));
    return folder.sliced(qMin(basFileIO::GetPathRoot(file).size(), folder.size()))
        .split('/', Qt::SkipEmptyParts);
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
    auto* example = new QGridLayout;
    addExample(example, 0, tr("（誤）"), {"disc", "folder", "documents"}, rootFile);
    addExample(example, 1, tr("（正）"), {"disc", "documents"},
               basFileIO::AddBackslash(basFileIO::GetPathRoot(rootFile)) + name);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->setSpacing(12);
    layout->addWidget(line(tr("管理ファイル [ %1 ] ファイルが\nCD-Rのルートに保存されていません").arg(name),
                           "color: red; font-weight: bold"));
    layout->addWidget(line(tr("電子納品時に提出するCD-Rに、以下のフォルダを含めることはできません。")));
    layout->addWidget(line(listed(folders)));
    layout->addWidget(line(tr("[ %1 ] フォルダ内の内容のみをCD-Rへ書き込む必要があります。")
                               .arg(folders.value(folders.size() - 1)),
                           "text-decoration: underline"));
    layout->addWidget(line(tr("＜作成例＞")));
    layout->addLayout(example);
    layout->addWidget(cmdOK);
    basMoveForm::CenterForm(this, 2, 3);
}

void frmMediaCheckMsg::showWhenNeeded(const QString& rootFile, QWidget* owner) {
    if (basFileIO::GetDriveKind(rootFile) == basFileIO::CdRom && !foldersTo(rootFile).isEmpty())
        frmMediaCheckMsg(rootFile, owner).exec();
}
