/*
 * Judges a layout by arithmetic on the widgets: what a label or button needs by its size hint or
 * wrapped height against the size it was given, and its rectangle against that of its parent. An
 * empty result means that no fault was found.
 */
#include "WindowLook.h"

#include <QAbstractButton>
#include <QAbstractScrollArea>
#include <QDir>
#include <QLabel>
#include <QToolBar>

QString WindowLook::faults(QWidget& window, const QString& name) {
    if (const QString folder = qEnvironmentVariable("KEEP_PICTURES"); !folder.isEmpty()) {
        QDir().mkpath(folder);
        window.grab().save(folder + '/' + name + ".png");
    }

    QStringList found;
    for (const QWidget* control : window.findChildren<QWidget*>()) {
        const bool isArrow = control->inherits("QToolButton") && control->parentWidget()->inherits("QTabBar");
        if (isArrow && control->isVisibleTo(&window)) found << "tabs that don't fit";
        const auto* label = qobject_cast<const QLabel*>(control);
        const auto* button = qobject_cast<const QAbstractButton*>(control);
        const QString text = label ? label->text() : button ? button->text() : QString();
        const bool inToolBar = qobject_cast<const QToolBar*>(control->parentWidget());
        if (!control->isVisibleTo(&window) || text.isEmpty() || inToolBar) continue;

        const bool wraps = label && label->wordWrap();
        // A wrapped text needs more height the narrower it gets, so its need is worked out for the
        // present width. Buttons get 0 and are judged by width alone.
        const int height = wraps   ? label->heightForWidth(label->width())
                           : label ? label->sizeHint().height()
                                   : 0;
        const bool isCut =
            height > control->height() || (!wraps && control->sizeHint().width() > control->width());
        if (isCut && !control->toolTip().contains(text)) found << "cut: " + text;

        const QWidget* place = control->parentWidget();
        const bool scrolls = qobject_cast<const QAbstractScrollArea*>(place->parentWidget());
        // A direct child of a viewport may reach beyond it, as scrolling brings it into view.
        if (!scrolls && !place->rect().contains(control->geometry())) found << "out of place: " + text;
    }
    return found.join('\n');
}
