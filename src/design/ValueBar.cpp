#include "ValueBar.h"

#include "DesignCanvas.h"
#include "LengthBox.h"
#include "Messages.h"
#include "basComboBox.h"
#include "basStandardCtrl.h"

#include <QComboBox>
#include <QLabel>
#include <QLineEdit>
#include <QScopedValueRollback>
#include <QToolBar>

static constexpr struct {
    const char* name;
    const char* tip;
} boxes[] = {
    {"IDM_MNUCTRLX", "Ｘ座標"},
    {"IDM_MNUCTRLY", "Ｙ座標"},
    {"IDM_MNUCTRLW", "幅"},
    {"IDM_MNUCTRLH", "高さ"},
};

// Tells a choice in the opened list from the arrow keys, which go on choosing.
class ZoomBox final : public QComboBox {
public:
    bool isAtKeys = false;

protected:
    void keyPressEvent(QKeyEvent* event) override {
        const QScopedValueRollback atKeys(isAtKeys, true);
        QComboBox::keyPressEvent(event);
    }
};

static QLabel* addLabel(QToolBar* bar, const QString& text = {}) {
    auto* label = new QLabel(text);
    label->setContentsMargins(6, 0, 3, 0);
    bar->addWidget(label);
    return label;
}

ValueBar::ValueBar(DesignCanvas* canvas, const ZoomRange& range, QToolBar* places, QToolBar* zoom)
    : QObject(canvas), m_canvas(canvas), m_range(range), m_zoom(new ZoomBox) {
    const auto leave = [canvas](bool taken) { // the arrow keys move objects again
        if (taken) canvas->setFocus();
    };
    for (size_t i = 0; i < m_boxes.size(); ++i) {
        auto* box = m_boxes[i] = new QLineEdit;
        box->setObjectName(QLatin1String(boxes[i].name));
        box->setToolTip(QString::fromUtf8(boxes[i].tip));
        box->setAlignment(Qt::AlignRight);
        box->setFixedWidth(box->fontMetrics().horizontalAdvance(QStringLiteral("00.0000")) + 14);
        basStandardCtrl::FilterSignedDecimalKey(box);
        basStandardCtrl::SelectAllOnFocus(box);
        const auto take = [this, i] { return takeMeasure(DesignObject::Measure(i)); };
        connect(box, &QLineEdit::editingFinished, this, take);
        connect(box, &QLineEdit::returnPressed, this, [=] { leave(take()); });
        m_names[i] = addLabel(places);
        places->addWidget(box);
    }
    m_zoom->setObjectName(QStringLiteral("IDM_MNUFMTZOOM"));
    m_zoom->setToolTip("ズーム");
    basComboBox::MakeEditable(m_zoom);
    basComboBox::KeepTypedNames(m_zoom); // whoever goes on to another box isn't brought back
    m_zoom->setFixedWidth(80);
    for (const int step : range.steps)
        m_zoom->addItem(QString::number(step) + u'%');
    connect(m_zoom, &QComboBox::activated, this,
            [=, this] { leave(takeZoom() && !static_cast<ZoomBox*>(m_zoom)->isAtKeys); });
    connect(m_zoom->lineEdit(), &QLineEdit::returnPressed, this, [=, this] { leave(takeZoom()); });
    connect(m_zoom->lineEdit(), &QLineEdit::editingFinished, this, &ValueBar::takeZoom);
    addLabel(zoom, "ズーム");
    zoom->addWidget(m_zoom);

    connect(canvas, &DesignCanvas::zoomChanged, this, &ValueBar::show);
    connect(canvas->scene(), &DesignScene::changed, this, &ValueBar::show);
    connect(canvas->scene(), &DesignScene::selectionChanged, this, &ValueBar::show);
    show();
}

void ValueBar::show() {
    const DesignScene::Object& current = m_canvas->scene()->current();
    for (size_t i = 0; i < m_boxes.size(); ++i) {
        const auto which = DesignObject::Measure(i);
        const double twips = current ? current->measure(which) : 0;
        const QString name = current ? current->measureName(which) : DesignObject::usualMeasureName(which);
        m_names[i]->setText(name + QStringLiteral("(cm)"));
        m_boxes[i]->setEnabled(bool(current));
        m_boxes[i]->setText(current ? LengthBox::textOf(twips) : QString());
    }
    m_zoom->setEditText(QString::number(m_canvas->zoom()) + u'%');
}

// Whoever has clicked on an object goes on there: the boxes show another one now.
void ValueBar::refuse(QWidget* box, const QString& problem, const QString& title) const {
    if (m_canvas->hasFocus())
        Messages::warn(m_canvas->window(), problem, title);
    else
        Messages::refuse(box, problem, title);
}

void ValueBar::take() {
    for (size_t i = 0; i < m_boxes.size(); ++i)
        takeMeasure(DesignObject::Measure(i));
    takeZoom();
}

bool ValueBar::takeMeasure(DesignObject::Measure which) {
    QLineEdit* box = m_boxes[which];
    if (!box->isModified()) return true;
    bool isNumber = false;
    const double value = box->text().toDouble(&isNumber);
    box->setModified(false); // a message takes the focus, and would bring us here again
    QString problem;
    if (!isNumber) {
        problem = "数値を入力してください。";
    } else if (!m_canvas->scene()->setMeasure(which, value * LengthBox::TwipsPerCentimetre)) {
        problem = m_canvas->scene()->current()->refusal(which);
    }
    show();
    if (!problem.isEmpty()) refuse(box, problem, m_names[which]->text());
    return problem.isEmpty();
}

bool ValueBar::takeZoom() {
    const QString text = m_zoom->currentText();
    if (text == QString::number(m_canvas->zoom()) + u'%') return true;
    QString problem;
    const int zoom = m_range.read(text, problem);
    show(); // the old one, also while a message is shown
    if (problem.isEmpty()) {
        m_canvas->setZoom(zoom);
    } else {
        refuse(m_zoom, problem, m_zoom->toolTip());
    }
    return problem.isEmpty();
}
