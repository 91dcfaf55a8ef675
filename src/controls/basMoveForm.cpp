#include "basMoveForm.h"

#include "Deferred.h"
#include "basRegCtrlEx.h"
#include "basScreen.h"

#include <QEvent>
#include <QGuiApplication>
#include <QLayout>
#include <QScreen>
#include <QWidget>

#include <algorithm>
#include <utility>

static bool canMove(const QWidget* form) {
    return form &&
           !(form->windowState() & (Qt::WindowMinimized | Qt::WindowMaximized | Qt::WindowFullScreen));
}

// What the window manager adds around the window; nothing before it is shown.
static QSize frameOf(const QWidget* form) {
    return form->frameGeometry().size() - form->size();
}

// Qt gives a window two thirds of the screen at most. One with texts of several lines may need more.
static void fitContents(QWidget* form) {
    form->adjustSize();
    const QLayout* layout = form->layout();
    if (layout && layout->hasHeightForWidth())
        form->resize(form->width(),
                     std::max(form->height(), layout->totalMinimumHeightForWidth(form->width())));
}

static int placeIn(int start, int free, double divisor) {
    return start + std::clamp(int(free / divisor), 0, std::max(free, 0));
}

bool basMoveForm::GetWorkAreaSize(double& width, double& height) {
    width = basScreen::GetWorkAreaWidth();
    height = basScreen::GetWorkAreaHeight();
    return width > 0 && height > 0;
}

void basMoveForm::CenterForm(QWidget* form, double xDivisor, double yDivisor) {
    if (!canMove(form)) return;
    if (!form->testAttribute(Qt::WA_Resized)) fitContents(form);
    const QWidget* owner = form->parentWidget();
    const QRect area = (owner ? owner->screen() : form->screen())->availableGeometry();
    const QSize free = area.size() - form->size() - frameOf(form);
    form->move(placeIn(area.left(), free.width(), xDivisor == 0 ? 2 : xDivisor),
               placeIn(area.top(), free.height(), yDivisor == 0 ? 2.8 : yDivisor));
}

void basMoveForm::BringForward(QWidget* form) {
    form->setWindowState(form->windowState() & ~Qt::WindowMinimized);
    form->show();
    form->raise();
    form->activateWindow();
}

void basMoveForm::MoveFormInWorkArea(QWidget* form, double left, double top, double width, double height) {
    if (!canMove(form)) return;
    const QSize corner = basScreen::toPixels(left, top);
    QPoint place(corner.width(), top > 0 || width > 0 || height > 0 ? corner.height() : form->y());
    const QScreen* screen = QGuiApplication::screenAt(place);
    const QRect area = (screen ? screen : form->screen())->availableGeometry();

    const QSize wanted = basScreen::toPixels(width, height);
    QSize size = form->size() + frameOf(form);
    if (width > 0) size.setWidth(wanted.width());
    if (height > 0) size.setHeight(wanted.height());
    size = size.boundedTo(area.size());
    form->resize(size - frameOf(form));

    place.setX(std::clamp(place.x(), area.left(), area.right() + 1 - size.width()));
    place.setY(std::clamp(place.y(), area.top(), area.bottom() + 1 - size.height()));
    form->move(place);
}

namespace {

// Stores the place of a window in its normal state, while it has its frame. It waits until the window rests:
// Xfce 4.18 makes it large before it says that it is maximised.
class PlaceKeeper final : public QObject {
public:
    PlaceKeeper(QWidget* form, QString section) : QObject(form), m_form(form), m_section(std::move(section)) {
        form->installEventFilter(this);
    }

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        const bool isMoved = event->type() == QEvent::Move || event->type() == QEvent::Resize;
        if (isMoved && m_form->isVisible()) m_moved.request();
        if (event->type() == QEvent::Hide) m_moved.finish();
        return false;
    }

private:
    // Inner size, but the corner of the frame: what a window that isn't shown yet can be given.
    void store() const {
        if (!canMove(m_form)) return;
        const double x = basScreen::GetTwipsPerPixelX(), y = basScreen::GetTwipsPerPixelY();
        basRegCtrlEx::SaveAppSetting(m_section, "Left", std::max(0, m_form->x()) * x);
        basRegCtrlEx::SaveAppSetting(m_section, "Top", std::max(0, m_form->y()) * y);
        basRegCtrlEx::SaveAppSetting(m_section, "Width", m_form->width() * x);
        basRegCtrlEx::SaveAppSetting(m_section, "Height", m_form->height() * y);
    }

    const QWidget* m_form;
    const QString m_section;
    Deferred m_moved{[this] { store(); }, 500};
};

} // namespace

void basMoveForm::RestoreForm(QWidget* form, const QString& section, const FormPlace& usual) {
    const auto read = [&section](const char* name, double fallback) {
        return double(basRegCtrlEx::GetAppSettingSingle(section, name, float(fallback)));
    };
    MoveFormInWorkArea(form, read("Left", usual.left), read("Top", usual.top), read("Width", usual.width),
                       read("Height", usual.height));
    new PlaceKeeper(form, section);
}

static constexpr int normal = 0, maximised = 2; // as they are stored

void basMoveForm::RestoreMaximised(QWidget* form, const QString& section, bool usual) {
    if (basRegCtrlEx::GetAppSettingLong(section, "State", usual ? maximised : normal) == maximised)
        form->setWindowState(Qt::WindowMaximized);
}

void basMoveForm::SaveMaximised(const QWidget* form, const QString& section) {
    if (form->isMinimized()) return; // it stays as it was before
    basRegCtrlEx::SaveAppSetting(section, "State", form->isMaximized() ? maximised : normal);
}
