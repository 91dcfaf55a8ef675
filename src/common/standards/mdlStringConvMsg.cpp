#include "mdlStringConvMsg.h"

#include "Notices.h"
#include "Options.h"

// What is worth telling although the user knows the notice.
static TextChanges news(TextChanges changes, const TextChanges& told) {
    changes.removeIf([&](const TextChange& change) {
        return change.kind == TextChange::Width ||
               (change.kind == TextChange::Spelling && told.contains(change));
    });
    return changes;
}

void mdlStringConvMsg::ShowStringConvMessage(const TextChanges& changes, bool force) {
    static TextChanges told; // since the program's start
    const bool isOff = Options::isOn(Option::AutoConvertNoMessage);
    const TextChanges shown = isOff && !force ? news(changes, told) : changes;
    if (shown.isEmpty()) return;
    Notices::Notice notice{"要領・基準(案)に沿わない文字が入力されたため自動変換されました。",
                           "文字の自動変換"};
    for (const TextChange& change : shown) {
        notice.details << change.words;
        if (!told.contains(change)) told << change;
    }
    if (!isOff) { // else it is ticked: what got lost is told all the same
        notice.choice = "今後、このメッセージを表示しない";
        notice.chosen = [](bool isChosen) { Options::store(Option::AutoConvertNoMessage, isChosen); };
    }
    Notices::tell(notice);
}
