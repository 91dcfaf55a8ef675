/*
 * Asks for a distance across and down and copies the selection there, beside a small drawing of
 * where the copy would lie. The drawing and the button that copies both get the distance from
 * offset(), which reads the two boxes anew each time. No distance is stored in between, so there
 * is nothing to keep in step when a box changes.
 */
#include "frmFukusha.h"

#include "DesignScene.h"
#include "LengthBox.h"
#include "basMoveForm.h"

#include <QDialogButtonBox>
#include <QGridLayout>
#include <QGroupBox>
#include <QLabel>
#include <QPainter>
#include <QPushButton>

#include <functional>

namespace {

// The sheet, with a square in its middle and another where a copy of it would lie.
class SheetPreview : public QWidget {
public:
    SheetPreview(const QSizeF& sheet, std::function<QPointF()> offset)
        : m_sheet(sheet), m_offset(std::move(offset)) {
        setFixedSize(130, 130);
    }

protected:
    void paintEvent(QPaintEvent*) override {
        // The longer side of the sheet takes nine tenths of the height, 117 of 130 pixels. The
        // offset is multiplied by the same scale below, so it must come in the unit of the sheet.
        const double scale = 0.9 * height() / std::max(m_sheet.width(), m_sheet.height());
        QRectF paper({0, 0}, m_sheet * scale);
        paper.moveCenter(QRectF(rect()).center());
        QRectF square(0, 0, 20, 20);
        square.moveCenter(paper.center());
        QPainter painter(this);
        painter.fillRect(rect(), palette().mid());
        painter.fillRect(paper, Qt::white);
        painter.setPen(QPen(QColor(192, 192, 192), 2));
        painter.drawRect(square);
        painter.setPen(QPen(Qt::blue, 2));
        // The squares keep their 20 pixels on a sheet of any size; only the distance between them
        // is to scale.
        painter.drawRect(square.translated(m_offset() * scale));
    }

private:
    QSizeF m_sheet;
    std::function<QPointF()> m_offset;
};

} // namespace

frmFukusha::frmFukusha(DesignScene* scene, QWidget* owner)
    : QDialog(owner), m_scene(scene), txtX(new LengthBox(-90, 90, 2)), txtY(new LengthBox(-90, 90, 2)) {
    setWindowTitle("複写");
    auto* preview = new SheetPreview(scene->sheet(), [this] { return offset(); });
    auto* target = new QGroupBox("複写先");
    auto* fields = new QGridLayout(target);
    int row = 0;
    for (auto [box, name, caption] :
         {std::tuple(txtX, "txtX", "X方向(&X):"), std::tuple(txtY, "txtY", "Y方向(&Y):")}) {
        box->setObjectName(QLatin1String(name));
        box->setTwips(0);
        connect(box, &LengthBox::settled, preview, qOverload<>(&QWidget::update));
        auto* label = new QLabel(QString::fromUtf8(caption));
        label->setBuddy(box);
        fields->addWidget(label, row, 0);
        fields->addWidget(box, row, 1);
        fields->addWidget(new QLabel(QStringLiteral("mm")), row++, 2);
    }
    fields->addWidget(preview, 0, 3, 3, 1);
    // The third row holds nothing but the lower part of the preview and takes the spare height,
    // which keeps both fields together at the top.
    fields->setRowStretch(2, 1);

    auto* buttons = new QDialogButtonBox;
    buttons->addButton("実行(&A)", QDialogButtonBox::AcceptRole);
    buttons->addButton("キャンセル", QDialogButtonBox::RejectRole);
    // This doesn't lead to accept(), so the dialog stays open and the button can copy again.
    connect(buttons, &QDialogButtonBox::accepted, this, [this] { m_scene->duplicate(offset()); });
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);

    auto* layout = new QVBoxLayout(this);
    layout->setSizeConstraint(QLayout::SetFixedSize);
    layout->addWidget(target);
    layout->addWidget(buttons);
    txtX->setFocus();
    basMoveForm::CenterForm(this);
}

QPointF frmFukusha::offset() const {
    return {txtX->twips(), txtY->twips()};
}
