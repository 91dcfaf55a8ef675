/*
 * Builds a row for the folder's path over a short table about its drive, and keeps both in step.
 * The text field holds the only copy of the path: folder() reads it anew each time, and typing,
 * setFolder() and chooseFolder() all end in its textChanged, which refreshes the table and emits
 * changed().
 */
#include "SaveFolderBox.h"

#include "SaveFolder.h"
#include "WizardFrame.h"
#include "basFileIO.h"
#include "basStandardCtrl.h"
#include "basVQSHBF.h"

#include <QFormLayout>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QLocale>
#include <QPushButton>
#include <QRegularExpressionValidator>

SaveFolderBox::SaveFolderBox(const QString& title)
    : m_title(title),
      txtFolder(new QLineEdit),
      lblDrive(new QLabel),
      lblFree(new QLabel),
      lblNeeded(new QLabel) {
    txtFolder->setObjectName("txtFolder");
    static const QRegularExpression possible(R"([^|<>"*?]*)");
    // Typed characters that the pattern excludes are refused as they come.
    txtFolder->setValidator(new QRegularExpressionValidator(possible, this));
    basStandardCtrl::SelectAllOnFocus(txtFolder);
    auto* cmdSelect = new QPushButton("選択(&S)...");
    cmdSelect->setObjectName("cmdFolder");
    // In a dialog, a push button would otherwise be ready to take Enter from the text field.
    cmdSelect->setAutoDefault(false);

    auto* folder = new QHBoxLayout;
    auto* caption = new QLabel("保存先(&T):");
    caption->setBuddy(txtFolder);
    folder->addWidget(caption);
    folder->addWidget(txtFolder, 1);
    folder->addWidget(cmdSelect);
    auto* sizes = m_sizes = new QFormLayout;
    sizes->addRow("メディアの種類:", lblDrive);
    sizes->addRow("空き容量:", lblFree);
    sizes->addRow("必要な容量:", lblNeeded);
    sizes->setRowVisible(lblNeeded, false);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addLayout(folder);
    layout->addLayout(sizes);

    connect(txtFolder, &QLineEdit::textChanged, this, [this] {
        showDrive();
        emit changed();
    });
    connect(cmdSelect, &QPushButton::clicked, this, &SaveFolderBox::chooseFolder);
}

QString SaveFolderBox::folder() const {
    return SaveFolder::cleaned(txtFolder->text());
}

void SaveFolderBox::setFolder(const QString& folder) {
    txtFolder->setText(folder);
}

void SaveFolderBox::showNeeded(const QString& size) {
    lblNeeded->setText(size);
    m_sizes->setRowVisible(lblNeeded, true);
}

void SaveFolderBox::takeFocus() {
    // Setting the same text again emits nothing, so the drive is asked here directly.
    showDrive(); // whose free space may have changed
    txtFolder->setFocus();
}

void SaveFolderBox::chooseFolder() {
    const auto browser = basVQSHBF::CreateFolderBrowser();
    browser->Title = m_title;
    browser->RootID = -1;
    browser->Path = folder();
    const QString chosen = browser->Show(this);
    // An empty answer leaves the folder as it was.
    if (chosen.isEmpty()) return;
    txtFolder->setText(chosen);
    WizardFrame::offerNext(this);
}

void SaveFolderBox::showDrive() {
    lblDrive->setText(basFileIO::GetDriveKindName(folder()));
    const auto free = basFileIO::GetAvailableDiskSpace(folder());
    // The English locale groups digits with commas on every system: 1234567 becomes 1,234,567 バイト.
    const QString exact = free ? QLocale(QLocale::English).toString(*free) + " バイト" : QString();
    const QString rounded = free ? basFileIO::FormatFileSize(*free) : QString();
    // Without a known size both texts are empty and thus equal, which clears the label instead of
    // showing empty brackets.
    lblFree->setText(rounded == exact ? exact : QString("%1 (%2)").arg(exact, rounded));
}
