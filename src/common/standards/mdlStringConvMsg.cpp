#include "mdlStringConvMsg.h"

#include "Options.h"
#include "frmStringConvMsg.h"

void mdlStringConvMsg::ShowStringConvMessage(QWidget* owner, const QStringList& changes, bool force) {
    if (changes.isEmpty()) return;
    if (!force && Options::isOn(Option::AutoConvertNoMessage)) return;

    frmStringConvMsg notice(owner);
    notice.SetDetailMessage(changes.join(QStringLiteral("\r\n")));
    notice.exec();
    if (notice.InvisibleMessage()) Options::store(Option::AutoConvertNoMessage, 1);
    if (owner) owner->activateWindow();
}

ConversionNotice::ConversionNotice(std::function<QWidget*()> owner)
    : m_owner(std::move(owner)), m_soon([this] { show(); }, 10) {}

void ConversionNotice::add(const QStringList& changes) {
    for (const QString& change : changes)
        if (!m_changes.contains(change)) m_changes << change;
    resume();
}

void ConversionNotice::show() {
    m_soon.cancel();
    mdlStringConvMsg::ShowStringConvMessage(m_owner(), std::exchange(m_changes, {}));
}

void ConversionNotice::putOff() {
    m_soon.cancel();
}

void ConversionNotice::forget() {
    m_soon.cancel();
    m_changes.clear();
}

void ConversionNotice::resume() {
    if (!m_changes.isEmpty()) m_soon.request();
}
