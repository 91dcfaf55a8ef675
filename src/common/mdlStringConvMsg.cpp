/*
 * Shows a notice with the changes of a conversion and stores the user's wish not to see it again.
 */
#include "mdlStringConvMsg.h"

#include "basRegCtrlEx.h"
#include "frmStringConvMsg.h"
#include "mdlStringConv.h"

namespace {

const QString section = QStringLiteral("Options");
const QString noMessage = QStringLiteral("AutoConvertNoMessage");

} // namespace

void mdlStringConvMsg::ShowStringConvMessage(QWidget* owner, bool force) {
    ShowConversions(owner, mdlStringConv::GetLastConvertDescription(), force);
}

void mdlStringConvMsg::ShowConversions(QWidget* owner, const QString& changes, bool force) {
    // Holds for forced calls too: without changes there is nothing to show.
    if (changes.isEmpty()) return;
    if (!force && basRegCtrlEx::GetAppSettingLong(section, noMessage, 0) != 0) return;

    frmStringConvMsg notice(owner);
    notice.SetDetailMessage(changes);
    notice.exec();
    // The setting is only switched on here; a forced notice that is closed without the wish leaves
    // it as it was.
    if (notice.InvisibleMessage()) basRegCtrlEx::SaveAppSetting(section, noMessage, 1);
    if (owner) owner->activateWindow();
}
