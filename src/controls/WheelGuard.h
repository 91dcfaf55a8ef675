// Tabs and lists change under the wheel, though the user only wants to scroll. Guarded ones leave it
// to what lies around them.
#pragma once

#include <QEvent>
#include <QWidget>

class WheelGuard final : public QObject {
public:
    static void guard(QWidget* control) { control->installEventFilter(new WheelGuard(control)); }

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        if (event->type() != QEvent::Wheel) return false;
        event->ignore();
        return true;
    }

private:
    using QObject::QObject;
};
