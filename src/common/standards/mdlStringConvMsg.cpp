#include "mdlStringConvMsg.h"

#include "Deferred.h"
#include "Options.h"
#include "frmStringConvMsg.h"

#include <QApplication>
#include <QInputMethodEvent>
#include <QPointer>

#include <utility>

// What is worth telling although the user knows the notice.
static TextChanges news(TextChanges changes, const TextChanges& told) {
    changes.removeIf([&](const TextChange& change) {
        return change.kind == TextChange::Width ||
               (change.kind == TextChange::Spelling && told.contains(change));
    });
    return changes;
}

void mdlStringConvMsg::ShowStringConvMessage(QWidget* owner, const TextChanges& changes, bool force) {
    static TextChanges told; // since the program's start
    const bool isOff = !force && Options::isOn(Option::AutoConvertNoMessage);
    const TextChanges shown = isOff ? news(changes, told) : changes;
    if (shown.isEmpty()) return;
    QStringList lines;
    for (const TextChange& change : shown) {
        lines << change.words;
        if (!told.contains(change)) told << change;
    }

    frmStringConvMsg notice(owner);
    notice.SetDetailMessage(lines.join(QStringLiteral("\r\n")));
    notice.exec();
    if (notice.InvisibleMessage()) Options::store(Option::AutoConvertNoMessage, 1);
    if (owner) owner->activateWindow();
}

namespace {

class Notice : public QObject {
public:
    Notice() : QObject(qApp) {}

    void add(const TextChanges& changes) {
        for (const TextChange& change : changes)
            if (!m_changes.contains(change)) m_changes << change;
        if (m_changes.isEmpty()) return;
        m_dialog = QApplication::activeModalWidget();
        qApp->installEventFilter(this);
        m_soon.request();
    }

    void show() {
        const TextChanges changes = m_changes;
        forget();
        QWidget* dialog = QApplication::activeModalWidget();
        mdlStringConvMsg::ShowStringConvMessage(dialog ? dialog : QApplication::activeWindow(), changes);
    }

    void forget() {
        m_soon.cancel();
        m_changes.clear();
        qApp->removeEventFilter(this);
    }

protected:
    bool eventFilter(QObject*, QEvent* event) override {
        const QEvent::Type type = event->type();
        if (type == QEvent::InputMethod)
            m_isComposing = !static_cast<QInputMethodEvent*>(event)->preeditString().isEmpty();
        if (type == QEvent::InputMethod || type == QEvent::KeyPress || type == QEvent::MouseButtonRelease ||
            type == QEvent::WindowActivate)
            m_soon.request();
        return false;
    }

private:
    // Not over a question or the progress of some work either.
    bool isGoodMoment() const {
        const QWidget* dialog = QApplication::activeModalWidget();
        return !m_isComposing && QGuiApplication::mouseButtons() == Qt::NoButton &&
               QGuiApplication::applicationState() == Qt::ApplicationActive &&
               !QApplication::activePopupWidget() && (!dialog || dialog == m_dialog);
    }

    TextChanges m_changes;
    QPointer<QWidget> m_dialog; // in front when the latest change came
    bool m_isComposing = false; // with an input method
    Deferred m_soon{[this] { isGoodMoment() ? show() : m_soon.request(); }, 1000};
};

Notice& notice() {
    static auto* notice = new Notice; // the application deletes it
    return *notice;
}

} // namespace

void ConversionNotice::add(const TextChanges& changes) {
    notice().add(changes);
}

void ConversionNotice::show() {
    notice().show();
}

void ConversionNotice::forget() {
    notice().forget();
}
