#include "mdlStringConvMsg.h"

#include "Options.h"
#include "TypingPause.h"
#include "frmStringConvMsg.h"

#include <QApplication>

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

struct Notice {
    TextChanges changes;
    TypingPause pause{ConversionNotice::show};
};

Notice& notice() {
    static auto* notice = new Notice; // never deleted: the application goes first
    return *notice;
}

} // namespace

void ConversionNotice::add(const TextChanges& changes) {
    for (const TextChange& change : changes)
        if (!notice().changes.contains(change)) notice().changes << change;
    if (!notice().changes.isEmpty()) notice().pause.request();
}

void ConversionNotice::show() {
    const TextChanges changes = notice().changes;
    forget();
    QWidget* dialog = QApplication::activeModalWidget();
    mdlStringConvMsg::ShowStringConvMessage(dialog ? dialog : QApplication::activeWindow(), changes);
}

void ConversionNotice::forget() {
    notice().pause.cancel();
    notice().changes.clear();
}
