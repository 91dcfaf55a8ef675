/*
 * Lets the user choose between the job at m_currentFile and another one at m_otherFile, and holds
 * the outcome in m_file, m_summary and m_note. A toggle of optCurrent or a file picked in
 * chooseFile leads to load(), which has read() fill these three and show() put them into the
 * widgets and emit jobChanged. An empty m_file means that no acceptable job is chosen. The
 * constructor reads nothing, since look can be set only afterwards; the first reading comes with
 * the first load().
 */
#include "SelectJobPage.h"

#include "Failure.h"
#include "FileWindows.h"
#include "Messages.h"
#include "WizardFrame.h"
#include "basErrTrap.h"
#include "basStandardCtrl.h"
#include "mdlDataPath.h"
#include "mdlLX6App.h"

#include <QFileInfo>
#include <QHBoxLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>
#include <QRadioButton>

#include <utility>

static QLabel* paragraph(const char* name = "") {
    auto* label = new QLabel;
    label->setObjectName(name);
    label->setWordWrap(true);
    return label;
}

SelectJobPage::SelectJobPage(const QString& currentFile, const Look& look)
    : m_currentFile(currentFile),
      m_fileCaption(look.fileCaption),
      optCurrent(new QRadioButton("現在、編集中のデータを選択する(&N)")),
      lblFault(paragraph("lblFault")),
      optOther(new QRadioButton(look.other)),
      lblFile(new QLabel),
      txtFile(new QLineEdit),
      cmdSelect(new QPushButton("選択(&S)...")),
      fraData(new JobSummaryPane(look.rows)),
      lblNote(paragraph("lblNote")) {
    optCurrent->setObjectName("optCurrent");
    optOther->setObjectName("optOther");
    txtFile->setObjectName("txtFile");
    basStandardCtrl::ShowOnly(txtFile);
    txtFile->setFocusPolicy(Qt::NoFocus);
    cmdSelect->setObjectName("cmdSelect");
    cmdSelect->setAutoDefault(false);
    lblFault->setIndent(24);
    lblNote->setMinimumHeight(2 * fontMetrics().lineSpacing()); // else a second line takes the rows' room
    fraData->setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Maximum);

    QLabel* hint = paragraph();
    hint->setText(look.hint);
    auto* file = new QHBoxLayout;
    file->addWidget(lblFile);
    file->addWidget(txtFile, 1);
    file->addWidget(cmdSelect);
    auto* layout = new QVBoxLayout(this);
    layout->setContentsMargins({});
    layout->addWidget(hint);
    for (QWidget* widget : {static_cast<QWidget*>(optCurrent), static_cast<QWidget*>(lblFault),
                            static_cast<QWidget*>(optOther)}) {
        layout->addWidget(widget);
        // Only after addWidget, which makes the widget a child of the page: shown without a parent
        // it would open as a window of its own. With an empty look.other both buttons stay hidden.
        widget->setVisible(widget != lblFault && !look.other.isEmpty());
    }
    layout->addLayout(file);
    layout->addWidget(fraData);
    layout->addWidget(lblNote);

    const bool hasCurrent = !m_currentFile.isEmpty();
    optCurrent->setEnabled(hasCurrent);
    (hasCurrent ? optCurrent : optOther)->setChecked(true);
    show();
    // Connected after the initial setChecked, which with a current file would call load() before
    // look is set.
    connect(optCurrent, &QRadioButton::toggled, this, &SelectJobPage::load);
    connect(cmdSelect, &QPushButton::clicked, this, &SelectJobPage::chooseFile);
}

void SelectJobPage::read(const QString& file) {
    // Emptied first, so that a refusal leaves no earlier job behind; they are filled only after
    // look and ReadJobSummary have both accepted the file. A path that is empty or names no file
    // isn't a fault: all stays empty.
    m_file.clear();
    m_note.clear();
    m_summary = {};
    if (!QFileInfo(file).isFile()) return;
    const QString note = look ? look(file) : QString();
    const auto summary = ReadJobSummary(file);
    if (!summary)
        throw Failure(Failure::InvalidCall,
                      QString("選択されたファイルは %1 の工事データではありません。\n%2")
                          .arg(mdlLX6App::GetAppTitle(), file));
    m_file = file;
    m_note = note;
    m_summary = *summary;
}

void SelectJobPage::load() {
    const bool isCurrent = optCurrent->isChecked();
    cmdSelect->setEnabled(!isCurrent);
    try {
        read(isCurrent ? m_currentFile : m_otherFile);
    } catch (...) {
        const QString fault = basErrTrap::CurrentFailure().description();
        Messages::warn(window(), fault, window()->windowTitle());
        if (isCurrent) lblFault->setText(fault);
    }
    show();
    if (!m_file.isEmpty() || !isCurrent) return;
    // The current job won't do.
    lblFault->setVisible(!lblFault->text().isEmpty());
    optCurrent->setEnabled(false);
    // Unchecks optCurrent by exclusion, and its toggled signal runs load() once more, within this
    // call, for m_otherFile.
    optOther->setChecked(true);
}

void SelectJobPage::chooseFile() {
    const QString folder = m_otherFile.isEmpty() ? mdlDataPath::GetDataPath() : QFileInfo(m_otherFile).path();
    const QString chosen = FileWindows::toOpen(this, "データの選択", folder, jobFileFilter);
    if (chosen.isEmpty()) return;
    const QString before = std::exchange(m_otherFile, chosen);
    load();
    if (!m_file.isEmpty()) return WizardFrame::offerNext(this);
    // After a refusal of B with A chosen before, m_otherFile goes back to A, which is read again
    // as load() has emptied m_file. Without an earlier choice the refused path stays, and the next
    // dialog opens in its folder.
    if (before.isEmpty() || before == chosen) return;
    m_otherFile = before; // one that won't do doesn't take its place
    load();
}

void SelectJobPage::show() {
    lblFile->setText(QString(m_fileCaption).replace("%1", m_summary.IsEngagement ? "業務" : "工事"));
    fraData->showJob(m_file, m_summary);
    lblNote->setText(m_note);
    txtFile->setText(m_file);
    txtFile->setToolTip(m_file);
    emit jobChanged();
}
