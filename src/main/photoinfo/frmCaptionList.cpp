/*
 * A list dialog in two shapes: one column of words, or survey points with their distances when no
 * word list is given. The constructor fills the list and selects the present text, and edit() does
 * both again after the user has changed the entries. OK follows the selection, so accepting means
 * that SelCaption() has something to return.
 */
#include "frmCaptionList.h"

#include "ListView.h"
#include "MasterEditing.h"
#include "Masters.h"
#include "SurveyPoints.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmSokutenList.h"

#include <QHeaderView>
#include <QLabel>
#include <QPushButton>
#include <QVBoxLayout>

frmCaptionList::frmCaptionList(ProjectDatabase& job, std::optional<WordList> words, const QString& name,
                               const QString& present, QWidget* owner)
    : QDialog(owner),
      m_job(job),
      m_words(words),
      lvwList(new ListView(words ? QStringList{"名前"} : QStringList{"測点名", "追加距離"})),
      cmdOK(new QPushButton("OK")) {
    setWindowTitle(name + "の選択");
    lvwList->setObjectName("lvwList");
    lvwList->header()->setStretchLastSection(false);
    lvwList->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    if (!words) lvwList->headerItem()->setTextAlignment(1, Qt::AlignRight);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    auto* cmdEdit = new QPushButton("編集(&E)...");
    auto* cmdCancel = new QPushButton("キャンセル");

    auto* buttons = new QHBoxLayout;
    buttons->addWidget(cmdEdit);
    buttons->addStretch();
    buttons->addWidget(cmdOK);
    buttons->addWidget(cmdCancel);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel(name + "を選択してください。"));
    layout->addWidget(lvwList, 1);
    layout->addLayout(buttons);
    // Words can be edited only if AreWordsOurs() agrees; survey points have no such condition
    // here.
    cmdEdit->setEnabled(!words || MasterEditing::AreWordsOurs());
    // Buttons of a dialog take Enter when they have the focus; without this, Enter could open the
    // editor or cancel instead of choosing.
    for (QPushButton* button : {cmdEdit, cmdCancel})
        button->setAutoDefault(false);

    connect(lvwList, &QTreeWidget::itemSelectionChanged, this,
            [this] { cmdOK->setEnabled(!lvwList->selectedItems().isEmpty()); });
    // The double click goes through the button, so it does nothing while OK is disabled.
    connect(lvwList, &QTreeWidget::itemDoubleClicked, cmdOK, &QPushButton::click);
    connect(cmdEdit, &QPushButton::clicked, this, &frmCaptionList::edit);
    connect(cmdOK, &QPushButton::clicked, this, &QDialog::accept);
    connect(cmdCancel, &QPushButton::clicked, this, &QDialog::reject);
    fill();
    select(present);
    lvwList->setFocus();
    resize(360, 400);
    basMoveForm::CenterForm(this, 2, 2);
}

// The list is cleared first, so a read that fails leaves it empty.
void frmCaptionList::fill() {
    lvwList->clear();
    basErrTrap::reported([this] {
        if (m_words) {
            for (const QString& word : WordLists::read(Masters::get(Master::PicInfo), *m_words))
                lvwList->add({}, {word});
        } else {
            for (const SurveyPoint& point : SurveyPoints::read(m_job))
                lvwList->add({}, {point.name, point.distanceText()})
                    ->setTextAlignment(1, Qt::AlignRight | Qt::AlignVCenter);
        }
    });
}

void frmCaptionList::select(const QString& name) {
    const auto found = lvwList->findItems(name, Qt::MatchFixedString | Qt::MatchCaseSensitive);
    // value(0) is null when nothing was found, which clears the current entry.
    lvwList->setCurrentItem(found.value(0)); // without one the Down key leads to the first word
    // Set here as well, because no selection signal comes when nothing was selected before and
    // nothing is now.
    cmdOK->setEnabled(!found.isEmpty());
}

QString frmCaptionList::SelCaption() const {
    const auto selected = lvwList->selectedItems();
    return selected.isEmpty() ? QString() : selected.first()->text(0);
}

void frmCaptionList::edit() {
    // Must be read before fill(), which clears the list and the selection with it.
    QString chosen = SelCaption();
    if (m_words) {
        const QStringList before = lvwList->names();
        MasterEditing::ShowCandidate(this, *m_words);
        fill();
        chosen = MasterEditing::Added(before, lvwList->names(), chosen);
    } else {
        frmSokutenList points(m_job, frmSokutenList::Edits, this);
        points.SetSokuten(chosen);
        // Cancelling keeps the old choice, but the list is read again in either case.
        if (points.exec() == Accepted) chosen = points.Sokuten();
        fill();
    }
    select(chosen);
    lvwList->setFocus(); // Enter takes the word, and doesn't open the editor again
}
