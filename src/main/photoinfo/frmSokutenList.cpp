#include "frmSokutenList.h"

#include "ListView.h"
#include "Messages.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "frmSokutenAdd.h"
#include "frmSokutenAuto.h"

#include <QHeaderView>
#include <QPushButton>
#include <QVBoxLayout>

#include <algorithm>

frmSokutenList::frmSokutenList(ProjectDatabase& job, Mode mode, QWidget* owner)
    : QDialog(owner),
      m_job(job),
      m_mode(mode),
      vfaSokutenList(new ListView({"測点名", "追加距離"})),
      cmdEdit(new QPushButton("変更(&E)...")),
      cmdDelete(new QPushButton("削除(&D)")),
      cmdOK(new QPushButton(mode == Picks ? "選択(&S)" : "OK")) {
    setWindowTitle("測点リスト");
    vfaSokutenList->setObjectName("vfaSokutenList");
    vfaSokutenList->header()->setStretchLastSection(false);
    vfaSokutenList->header()->setSectionResizeMode(0, QHeaderView::Stretch);
    vfaSokutenList->headerItem()->setTextAlignment(1, Qt::AlignRight);
    cmdOK->setObjectName("cmdOK");
    cmdOK->setDefault(true);
    auto* cmdAdd = new QPushButton("追加(&A)...");
    auto* cmdAuto = new QPushButton("自動作成(&M)...");
    auto* cmdCancel = new QPushButton("キャンセル");

    auto* tools = new QVBoxLayout;
    for (QPushButton* button : {cmdAdd, cmdEdit, cmdDelete, cmdAuto})
        tools->addWidget(button);
    tools->addStretch();
    auto* top = new QHBoxLayout;
    top->addWidget(vfaSokutenList, 1);
    top->addLayout(tools);
    auto* buttons = new QHBoxLayout;
    buttons->addStretch();
    buttons->addWidget(cmdOK);
    buttons->addWidget(cmdCancel);
    auto* layout = new QVBoxLayout(this);
    layout->addLayout(top, 1);
    layout->addLayout(buttons);
    for (QPushButton* button : findChildren<QPushButton*>())
        button->setAutoDefault(false);

    connect(cmdAdd, &QPushButton::clicked, this, &frmSokutenList::add);
    connect(cmdEdit, &QPushButton::clicked, this, &frmSokutenList::change);
    connect(cmdDelete, &QPushButton::clicked, this, &frmSokutenList::remove);
    connect(cmdAuto, &QPushButton::clicked, this, &frmSokutenList::makeSeries);
    // Afterwards Enter is for OK, not for the same dialog again.
    for (const QPushButton* done : {cmdAdd, cmdEdit, cmdAuto})
        connect(done, &QPushButton::clicked, this, [this] { vfaSokutenList->setFocus(); });
    connect(cmdOK, &QPushButton::clicked, this, &frmSokutenList::accept);
    connect(cmdCancel, &QPushButton::clicked, this, &QDialog::reject);
    connect(vfaSokutenList, &QTreeWidget::itemDoubleClicked, this,
            [this] { (m_mode == Picks ? cmdOK : cmdEdit)->click(); });

    basErrTrap::reported([this] { m_points = m_stored = SurveyPoints::read(m_job); });
    fill(0);
    vfaSokutenList->setFocus();
    resize(420, 420);
    basMoveForm::CenterForm(this);
}

void frmSokutenList::fill(qsizetype current) {
    vfaSokutenList->clear();
    QList<QTreeWidgetItem*> rows;
    for (const SurveyPoint& point : std::as_const(m_points)) {
        rows << new QTreeWidgetItem({point.name, point.distanceText()});
        rows.last()->setTextAlignment(1, Qt::AlignRight | Qt::AlignVCenter);
    }
    vfaSokutenList->addTopLevelItems(rows);
    const bool hasPoints = !m_points.isEmpty();
    if (hasPoints) vfaSokutenList->setCurrentItem(rows[std::clamp(current, qsizetype(0), rows.size() - 1)]);
    cmdEdit->setEnabled(hasPoints);
    cmdDelete->setEnabled(hasPoints);
    cmdOK->setEnabled(hasPoints || (m_mode == Edits && !m_stored.isEmpty()));
}

qsizetype frmSokutenList::current() const {
    return vfaSokutenList->indexOfTopLevelItem(vfaSokutenList->currentItem());
}

QString frmSokutenList::Sokuten() const {
    return m_points.value(current()).name;
}

void frmSokutenList::SetSokuten(const QString& name) {
    const auto found = std::ranges::find(m_points, name, &SurveyPoint::name);
    if (found != m_points.end())
        vfaSokutenList->setCurrentItem(vfaSokutenList->topLevelItem(int(found - m_points.begin())));
}

// --- changing them ---------------------------------------------------------------------------------------

void frmSokutenList::add() {
    frmSokutenAdd dialog(frmSokutenAdd::Add, {{}, m_points.value(current()).distance}, this);
    connect(&dialog, &frmSokutenAdd::entered, this, [this](const SurveyPoint& point) {
        m_points << point;
        std::ranges::stable_sort(m_points, {}, &SurveyPoint::distance);
        // Behind others at the same distance.
        fill(std::ranges::upper_bound(m_points, point.distance, {}, &SurveyPoint::distance) -
             m_points.begin() - 1);
    });
    dialog.exec();
}

void frmSokutenList::change() {
    const qsizetype place = current();
    frmSokutenAdd dialog(frmSokutenAdd::Change, m_points.value(place), this);
    connect(&dialog, &frmSokutenAdd::entered, this, [this, place](const SurveyPoint& point) {
        m_points[place] = point;
        fill(place);
    });
    dialog.exec();
}

void frmSokutenList::remove() {
    const qsizetype place = current();
    m_points.removeAt(place);
    fill(place);
}

void frmSokutenList::makeSeries() {
    frmSokutenAuto dialog(this);
    if (dialog.exec() != Accepted) return;
    m_points << dialog.points();
    fill(m_points.size() - dialog.points().size());
}

void frmSokutenList::accept() {
    const bool isStored = m_points == m_stored ||
                          basErrTrap::reported([this] { SurveyPoints::write(m_job, m_points, m_stored); });
    if (isStored) QDialog::accept();
}

void frmSokutenList::reject() {
    if (m_points == m_stored || Messages::askToDrop(this, windowTitle())) QDialog::reject();
}
