/*
 * Lets the user turn a picture and change its brightness on a reduced copy, then applies the same
 * settings to the file itself. Each control leads to showPicture(), which draws the preview anew
 * from the untouched copy and enables the buttons. Saving goes through accept() to save(), which
 * starts again from the source file and writes the target. A null m_picture marks a file that
 * can't be edited, so callers must ask canEdit() before they run the dialog.
 */
#include "frmImageEdit.h"

#include "Brightness.h"
#include "Exif.h"
#include "Failure.h"
#include "Icons.h"
#include "Images.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QLabel>
#include <QPainter>
#include <QPushButton>
#include <QScreen>
#include <QSlider>
#include <QToolButton>
#include <QVBoxLayout>

// The whole picture, as large as there is room.
class PreviewBox : public QWidget {
public:
    void setPicture(const QImage& picture) {
        m_picture = picture;
        update();
    }
    QSize sizeHint() const override { return {800, 560}; }

protected:
    void paintEvent(QPaintEvent*) override {
        QPainter painter(this);
        painter.fillRect(rect(), palette().dark());
        // Works in device pixels and goes back to widget units for the place: at a ratio of 2, a
        // box of 800 by 560 has room for 1600 by 1120, which keeps the picture sharp.
        const QSize room = size() * devicePixelRatio();
        const QImage shown = Images::enlarged(Images::fitted(m_picture, room), room);
        QRect place({}, shown.size() / devicePixelRatio());
        place.moveCenter(rect().center());
        painter.drawImage(place, shown);
    }

private:
    QImage m_picture;
};

// The turns are kept from 0 to 3 by the mask, so -1 becomes 3. m_turns is set from m_firstTurns,
// which must therefore stay declared before it.
frmImageEdit::frmImageEdit(const QString& file, int quarterTurns, const QString& target, QWidget* owner)
    : QDialog(owner),
      m_file(file),
      m_target(target),
      m_firstTurns(quarterTurns & 3),
      m_turns(m_firstTurns),
      m_view(new PreviewBox) {
    setObjectName("frmImageEdit");
    const Images::Info info = Images::info(file);
    m_isScan = info.depth == 1;
    const bool losesPages = info.pages > 1 && !m_isScan; // JPEG files have one
    // Skipping the load leaves the picture null, and that is how canEdit() learns of the pages
    // that would be lost.
    if (!losesPages) m_picture = Images::load(file, screen()->size());
    const auto addTurn = [this](const char* icon, const QString& caption, int turns) {
        auto* button = new QToolButton;
        button->setIcon(Icons::get(icon));
        button->setIconSize({24, 24});
        button->setText(caption);
        button->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
        connect(button, &QToolButton::clicked, this, [this, turns] { turn(turns); });
        return button;
    };
    auto* left = addTurn("rotate-left", "左に回転(&L)", -1);
    auto* right = addTurn("rotate-right", "右に回転(&R)", 1);
    left->setObjectName("cmdTurnLeft");
    right->setObjectName("cmdTurnRight");
    sldBrightness = new QSlider(Qt::Horizontal);
    sldBrightness->setObjectName("sldBrightness");
    sldBrightness->setRange(-Brightness::most, Brightness::most);
    sldBrightness->setPageStep(10);
    sldBrightness->setTickInterval(Brightness::most);
    sldBrightness->setTickPosition(QSlider::TicksBelow);
    sldBrightness->setEnabled(!m_isScan);
    auto* lblBrightness = new QLabel("明るさ(&B):");
    lblBrightness->setBuddy(sldBrightness);

    auto* tools = new QHBoxLayout;
    tools->addWidget(left);
    tools->addWidget(right);
    tools->addSpacing(20);
    tools->addWidget(lblBrightness);
    tools->addWidget(new QLabel("暗く"));
    tools->addWidget(sldBrightness, 1);
    tools->addWidget(new QLabel("明るく"));

    cmdReset = new QPushButton("元に戻す(&U)");
    cmdReset->setObjectName("cmdReset");
    cmdReset->setAutoDefault(false);
    cmdSave = new QPushButton("保存(&S)");
    cmdSave->setObjectName("cmdSave");
    cmdSave->setDefault(true);
    auto* cmdCancel = new QPushButton("キャンセル");
    cmdCancel->setAutoDefault(false);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(
        new QLabel("写真の編集には、監督職員の承諾が必要です。回転と全体の明るさだけを変更できます。"), 1);
    buttons->addWidget(cmdReset);
    buttons->addWidget(cmdSave);
    buttons->addWidget(cmdCancel);

    auto* layout = new QVBoxLayout(this);
    layout->addWidget(m_view, 1);
    layout->addLayout(tools);
    layout->addLayout(buttons);

    // Connected only now because showPicture() uses both buttons, which must exist by then.
    connect(sldBrightness, &QSlider::valueChanged, this, &frmImageEdit::showPicture);
    connect(cmdReset, &QPushButton::clicked, this, [this] {
        m_turns = m_firstTurns;
        sldBrightness->setValue(0);
        // Needed besides setValue: a slider that is already at 0 sends no signal, and the turns
        // would be reset without being shown.
        showPicture();
    });
    // accept() is virtual, so this runs the override below, which saves first.
    connect(cmdSave, &QPushButton::clicked, this, &QDialog::accept);
    connect(cmdCancel, &QPushButton::clicked, this, &QDialog::reject);
    // The owner is the parent of the message, as this dialog isn't on the screen yet.
    if (!canEdit())
        Messages::warn(owner, losesPages ? "複数のページがあるため、この画像は編集できません。"
                                         : "画像を読み込めません。");
    showPicture();
    basMoveForm::CenterForm(this);
}

void frmImageEdit::turn(int quarterTurns) {
    // Wraps both ways: a left turn from 0 gives 3, a right turn from 3 gives 0.
    m_turns = (m_turns + quarterTurns) & 3;
    showPicture();
}

// Compares with the state at the start, so four turns to the right count as no change.
bool frmImageEdit::isChanged() const {
    return m_turns != m_firstTurns || sldBrightness->value() != 0;
}

// Starts from m_picture each time, so moving the slider to and fro adds up no rounding losses.
void frmImageEdit::showPicture() {
    m_view->setPicture(Images::turned(Brightness::changed(m_picture, sldBrightness->value()), m_turns));
    cmdReset->setEnabled(isChanged());
    cmdSave->setEnabled(isChanged());
}

// Scanned drawings of one bit a pixel stay what they are, with all pages; all else is a JPEG picture.
void frmImageEdit::save() const {
    if (m_isScan) return Images::convertToTiffG4(m_file, m_target, {}, m_turns);
    constexpr int quality = 95;
    // The copy in m_picture was loaded for the size of the screen, so the file is read again for
    // saving. Turning comes before brightening here and after it in the preview; the result is the
    // same, as each pixel is changed by itself.
    const QImage whole = Images::load(m_file, {}, m_turns);
    if (whole.isNull()) throw Failure(Failure::InvalidPicture, "画像を読み込めません。");
    Images::saveJpeg(Brightness::changed(whole, sldBrightness->value()), m_target, quality);
    // Must follow saveJpeg, which writes the target that this adds to.
    Exif::inherit(m_file, m_target);
}

void frmImageEdit::accept() {
    const PointerHourglass hourglass;
    // When save() throws, the dialog stays open with its settings, so the user can try again or
    // cancel.
    if (basErrTrap::reported([this] { save(); })) QDialog::accept();
}
