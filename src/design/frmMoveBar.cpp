/*
 * Builds a tool window with four arrows round a box for the distance. The table of arrows gives
 * each button its place in the grid and a direction one unit long; a click hands that direction to
 * move(), which multiplies it by the distance in the box and passes the result to the scene.
 */
#include "frmMoveBar.h"

#include "DesignScene.h"
#include "Icons.h"
#include "LengthBox.h"
#include "basMoveForm.h"

#include <QGridLayout>
#include <QLabel>
#include <QToolButton>

static const QString section = QStringLiteral("MoveBar");

// Directions count downwards as Qt does, so up is -1 in y.
static constexpr struct {
    const char* name;
    const char* caption;
    int row, column;
    QPoint direction;
} arrows[] = {
    {"up", "上へ", 0, 1, {0, -1}},
    {"left", "左へ", 1, 0, {-1, 0}},
    {"right", "右へ", 1, 2, {1, 0}},
    {"down", "下へ", 2, 1, {0, 1}},
};

frmMoveBar::frmMoveBar(DesignScene* scene, QWidget* owner)
    : QWidget(owner, Qt::Tool), m_scene(scene), txt(new LengthBox(0, 99.99, 2)) {
    setWindowTitle("移動ツールバー");
    auto* layout = new QGridLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    for (const auto& arrow : arrows) {
        auto* button = new QToolButton;
        button->setObjectName(QLatin1String(arrow.name));
        button->setIcon(Icons::get(QLatin1String(arrow.name)));
        button->setIconSize({24, 24});
        button->setToolTip(QString::fromUtf8(arrow.caption));
        // The reference to the arrow outlives the loop because the table is static.
        connect(button, &QToolButton::clicked, this, [this, &arrow] { move(arrow.direction); });
        layout->addWidget(button, arrow.row, arrow.column);
    }
    txt->setObjectName(QStringLiteral("txt"));
    txt->setTwips(10 * LengthBox::TwipsPerMillimetre);
    auto* label = new QLabel("移動距離(&M)");
    label->setBuddy(txt);
    layout->addWidget(label, 0, 3, 1, 2, Qt::AlignBottom);
    layout->addWidget(txt, 1, 3);
    layout->addWidget(new QLabel(QStringLiteral("mm")), 1, 4);

    // At the right, below the properties.
    constexpr double top = 9300;
    double workWidth = 0, workHeight = 0;
    basMoveForm::GetWorkAreaSize(workWidth, workHeight);
    adjustSize();
    basMoveForm::RestoreForm(this, section, {workWidth, top, 0, 0});
}

// Hides QWidget::move: the QPoint of an arrow becomes a QPointF and moves the selection, not this
// window.
void frmMoveBar::move(const QPointF& direction) {
    // What is still being typed must be settled before twips() is read below.
    txt->settle();
    txt->selectAll();
    m_scene->moveSelection(direction * txt->twips(), DesignScene::By::Typing);
}
