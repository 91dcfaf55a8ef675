#include "frmSelectClipboardFormat.h"

#include "Messages.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QLabel>
#include <QListWidget>
#include <QVBoxLayout>

frmSelectClipboardFormat::frmSelectClipboardFormat(QWidget* owner)
    : QDialog(owner), m_formats(ClipboardPictures::available()), m_list(new QListWidget) {
    setObjectName("frmSelectClipboardFormat");
    setWindowTitle("形式を選択して貼り付け");
    for (const ClipboardPictures::Format& format : m_formats)
        m_list->addItem(format.name);
    m_list->setCurrentRow(0); // the best one
    auto* label = new QLabel("貼り付ける形式(&F):");
    label->setBuddy(m_list);
    auto* buttons = new QDialogButtonBox;
    buttons->addButton("OK", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &frmSelectClipboardFormat::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    connect(m_list, &QListWidget::itemDoubleClicked, this, &frmSelectClipboardFormat::accept);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(label);
    layout->addWidget(m_list);
    layout->addWidget(buttons);
    resize(280, 200);
    basMoveForm::CenterForm(this);
}

void frmSelectClipboardFormat::accept() {
    if (m_list->selectedItems().isEmpty())
        return Messages::warn(this, "形式が選択されていません。", windowTitle());
    QDialog::accept();
}

std::optional<ClipboardPictures::Format> frmSelectClipboardFormat::SelectFormat() const {
    if (result() != Accepted) return {};
    return m_formats.value(m_list->currentRow());
}
