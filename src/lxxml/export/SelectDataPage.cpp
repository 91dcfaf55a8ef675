/*
 * Lets the user choose between the open job and one picked from disk, reads it and shows its main
 * data. Both ways lead through load(), which passes its result to show(); show() stores it for
 * job(), fills the labels and sends jobChanged(). A job that can't be read is passed on as an
 * empty one, so listeners have to look at job() after the signal. The constructor reads nothing,
 * so the owner has to call load() for the first job.
 */
#include "SelectDataPage.h"

#include "Messages.h"
#include "basErrTrap.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"

#include <QFileDialog>
#include <QFormLayout>
#include <QGroupBox>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

// Both tables must keep one order: caption of the file, title of the group, then the four rows as
// in lblValues.
static const QString works[] = {
    "工事データ :", "工事情報", "工事名称 :", "工事箇所 :", "工期開始日 :", "工期終了日 :"};
static const QString engagement[] = {
    "業務データ :", "業務情報", "業務名称 :", "業務箇所 :", "履行着手 :", "履行完了 :"};

SelectDataPage::SelectDataPage(const QString& currentFile)
    : m_currentFile(currentFile),
      optCurrent(new QRadioButton("現在、編集中のデータを選択する(&N)")),
      lblFault(new QLabel),
      optOther(new QRadioButton("提出するデータを選択する(&U)")),
      txtFile(new QLineEdit),
      cmdSelect(new QPushButton("選択(&S)...")),
      fraInfo(new QGroupBox),
      m_form(new QFormLayout(fraInfo)),
      lblFile(new QLabel),
      lblLeftOut(new QLabel) {
    optCurrent->setObjectName("optCurrent");
    optOther->setObjectName("optOther");
    txtFile->setObjectName("txtFile");
    txtFile->setReadOnly(true);
    txtFile->setFocusPolicy(Qt::NoFocus);
    cmdSelect->setObjectName("cmdSelect");
    // In a dialog, Enter could otherwise press this button.
    cmdSelect->setAutoDefault(false);

    lblFault->setObjectName("lblFault");
    lblFault->setIndent(24);
    lblFault->hide();
    lblLeftOut->setObjectName("lblLeftOut");
    for (QLabel* label : {lblFault, lblLeftOut})
        label->setWordWrap(true);

    auto* hint = new QLabel(QString("提出する %1 データを選んでください。作成するデータが編集中でない場合は、"
                                    "[選択] をクリックしてデータを選んでください。")
                                .arg(mdlLX6App::GetAppTitleNoVer()));
    hint->setWordWrap(true);
    auto* file = new QHBoxLayout;
    file->addWidget(lblFile);
    file->addWidget(txtFile, 1);
    file->addWidget(cmdSelect);
    for (QLabel*& value : lblValues) {
        value = new QLabel;
        // The values come from the job's data; a "<" in a name must not be taken for markup.
        value->setTextFormat(Qt::PlainText);
        value->setWordWrap(true);
        m_form->addRow(new QLabel, value);
    }

    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(hint);
    layout->addWidget(optCurrent);
    layout->addWidget(lblFault);
    layout->addWidget(optOther);
    layout->addLayout(file);
    layout->addWidget(fraInfo);
    layout->addWidget(lblLeftOut);

    const bool hasCurrent = !m_currentFile.isEmpty();
    optCurrent->setEnabled(hasCurrent);
    (hasCurrent ? optCurrent : optOther)->setChecked(true);
    // The signals are connected after this, so neither the choice above nor this call starts
    // load().
    show({});
    // One button's signal is enough: the two exclude each other as children of the page, so every
    // switch toggles optCurrent exactly once.
    connect(optCurrent, &QRadioButton::toggled, this, &SelectDataPage::load);
    connect(cmdSelect, &QPushButton::clicked, this, &SelectDataPage::chooseFile);
}

void SelectDataPage::load() {
    cmdSelect->setEnabled(optOther->isChecked());
    const bool isCurrent = optCurrent->isChecked();
    std::optional<ExportJob> job;
    try {
        job = ExportJob::read(isCurrent ? m_currentFile : m_otherFile);
    } catch (...) {
        const QString fault = basErrTrap::CurrentFailure().description();
        Messages::warn(window(), fault, window()->windowTitle());
        // A fault of another file is told in the message alone; the label keeps what it says about
        // the open job.
        lblFault->setText(isCurrent ? fault : lblFault->text());
    }
    show(job);
    if (job || !isCurrent) return;
    // The open job can't be exported.
    lblFault->setVisible(!lblFault->text().isEmpty());
    optCurrent->setEnabled(false);
    // This toggles optCurrent and so runs load() again from within, now for m_otherFile. Listeners
    // get a second jobChanged(), and the fault stays in view beside the disabled button.
    optOther->setChecked(true);
}

void SelectDataPage::chooseFile() {
    const QString folder = m_otherFile.isEmpty() ? mdlDataPath::GetDataPath() : QFileInfo(m_otherFile).path();
    const QString chosen =
        QFileDialog::getOpenFileName(this, "データの選択", folder, "工事ファイル (PHOTO.LXG PHOTO.DT)");
    if (chosen.isEmpty()) return;
    // Kept even when reading fails, so the next dialog opens in the same folder.
    m_otherFile = chosen;
    load();
}

void SelectDataPage::show(const std::optional<ExportJob>& job) {
    // Stored before the signal at the end, as listeners read it through job().
    m_job = job;
    const ExportJob shown = job.value_or(ExportJob());
    const QString* captions = shown.record.IsEngagement ? engagement : works;
    lblFile->setText(captions[0]);
    fraInfo->setTitle(captions[1]);
    const QString values[] = {shown.record.Name, shown.record.Place, shown.record.BeginDate,
                              shown.record.EndDate};
    // Row 0 takes captions[2] and the name, row 3 captions[5] and the end date. The cast holds
    // because the constructor put a QLabel in the label place of each row.
    for (int row = 0; row < 4; ++row) {
        static_cast<QLabel*>(m_form->itemAt(row, QFormLayout::LabelRole)->widget())
            ->setText(captions[row + 2]);
        lblValues[row]->setText(values[row]);
    }
    lblLeftOut->setText(shown.leftOut);
    txtFile->setText(shown.file);
    txtFile->setToolTip(shown.file);
    emit jobChanged();
}
