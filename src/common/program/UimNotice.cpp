/*
 * Warns a user whose environment names uim, and nothing else, as Qt's input method, and remembers
 * that it did.
 */
#include "UimNotice.h"

#include "Messages.h"
#include "basRegCtrlEx.h"

void UimNotice::tell(QWidget* owner) {
    // Since Qt 6.7 the list comes first.
    const QString inUse = qEnvironmentVariable("QT_IM_MODULES", qEnvironmentVariable("QT_IM_MODULE"));
    if (inUse != u"uim" || basRegCtrlEx::GetAppSettingBool("Common", "UimNotice", false)) return;
    // Noted before the message opens, not after it is closed.
    basRegCtrlEx::SaveAppSetting("Common", "UimNotice", true);
    Messages::warn(owner, "日本語入力に uim が使われています。uim では、日本語を入力できなかったり、"
                          "確定していない文字が失われたり、別の欄に入ったりすることがあります。\n\n"
                          "日本語入力を fcitx5-mozc または ibus-mozc に変更してください。");
}
