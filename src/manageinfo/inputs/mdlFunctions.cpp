/*
 * Leads the user to a web service for boundary coordinates and reads what was copied there from
 * the clipboard. The text is split into lines, the first character of a line tells the side, and
 * the numbers before the degree, minute and second marks are picked out. Coordinates are returned
 * only after the user has agreed to paste them.
 */
#include "mdlFunctions.h"

#include "Messages.h"
#include "RouteRecord.h"
#include "basRegCtrlEx.h"
#include "basShell.h"
#include "mdlLX6Help.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QRegularExpression>

constexpr int HelpTopic = 50106;

// A message with a help button. Help ends it, so that the page can be read.
static bool isConfirmed(QWidget* owner, Messages::Message message) {
    message.buttons |= QMessageBox::Help;
    const auto answer = Messages::show(owner, message);
    if (answer == QMessageBox::Help) mdlLX6Help::ShowHelpTopic(owner, HelpTopic);
    // Help gives false just like a refusal, so the caller goes no further and the user starts
    // again after reading.
    return answer == QMessageBox::Ok;
}

void mdlFunctions::OpenBoundaryCoordinateService(QWidget* owner) {
    const QString address = basRegCtrlEx::GetAppSettingText(
        "Common", "BoundaryServiceAddress", "https://psgsv2.gsi.go.jp/koukyou/rect/index.html");
    if (isConfirmed(owner, {.text = "測量成果電子納品「業務管理項目」境界座標入力支援サービスの"
                                    "ホームページを開いて境界座標を取得します。\r\n(Web ブラウザにて " +
                                    address + " を開きます。)",
                            .title = "境界座標入力支援サービス",
                            .icon = QMessageBox::Information,
                            .buttons = QMessageBox::Ok | QMessageBox::Cancel}))
        basShell::OpenURL(address, nullptr, true);
}

void mdlFunctions::ParseDegreesMinutesSeconds(QString& degrees, QString& minutes, QString& seconds,
                                              const QString& line) {
    // The pairs hold references, so assigning to a part below writes to the caller's string,
    // although the array is const.
    const std::pair<QString&, QString> parts[] = {{degrees, "°"}, {minutes, "′"}, {seconds, "″"}};
    for (const auto& [part, mark] : parts) {
        // The fraction is matched but not captured: "39.45″" gives 39, cut off and not rounded.
        // Without that piece the pattern would find the 45 that stands right before the mark.
        const QRegularExpression number("([0-9]+)(?:\\.[0-9]*)?\\s*" + mark);
        const auto match = number.match(line);
        if (match.hasMatch()) part = match.captured(1);
    }
}

static Boundary parseBoundary(const QString& text) {
    static const QRegularExpression lineEnd("\r\n|\n|\r");
    Boundary found;
    for (const QString& each : text.split(lineEnd)) {
        const QString line = each.trimmed();
        // Lines that begin with none of the four characters are skipped. If a side comes twice,
        // the later line replaces the parts that it has.
        Coordinate* side = line.startsWith("東")   ? &found.east
                           : line.startsWith("西") ? &found.west
                           : line.startsWith("北") ? &found.north
                           : line.startsWith("南") ? &found.south
                                                   : nullptr;
        if (side) mdlFunctions::ParseDegreesMinutesSeconds(side->degrees, side->minutes, side->seconds, line);
    }
    for (Coordinate* side : {&found.east, &found.west, &found.north, &found.south}) {
        // Only parts that were found are padded. A missing one has to stay empty, because the
        // comparison with an empty Boundary later tells whether anything was found.
        if (!side->degrees.isEmpty()) side->degrees = paddedNumber(side->degrees, 3);
        if (!side->minutes.isEmpty()) side->minutes = paddedNumber(side->minutes, 2);
        if (!side->seconds.isEmpty()) side->seconds = paddedNumber(side->seconds, 2);
    }
    return found;
}

std::optional<Boundary> mdlFunctions::PasteBoundaryCoordinates(QWidget* owner) {
    const QString title = "境界座標の貼り付け";
    const QString text = QGuiApplication::clipboard()->text();
    const Boundary found = parseBoundary(text);
    // The clipboard also gives an empty text when it holds something else, such as a picture. The
    // answer doesn't matter here, as there is nothing to paste.
    if (text.isEmpty()) {
        isConfirmed(owner, {"境界座標入力支援サービスのホームページにて経度緯度をコピーしてから"
                            "おこなって下さい。",
                            title});
        return {};
    }
    // One part found on one side is enough to get past this; the others are then returned empty.
    if (found == Boundary()) {
        isConfirmed(owner, {"境界座標入力支援サービスのホームページにて境界座標をコピーして下さい。\r\n\r\n"
                            "境界座標はコピーされた内容が次のような書式であれば貼り付けることができます。\r\n"
                            "　東端: 139°45′39″\r\n　西端: 139°45′36″\r\n"
                            "　北端: 35°40′45″\r\n　南端: 35°40′42″\r\n",
                            title});
        return {};
    }
    const auto answer = Messages::show(
        owner, {.text = "境界座標入力支援サービスのホームページにてコピーした経度緯度を貼り付けます。",
                .title = title,
                .icon = QMessageBox::Information,
                .buttons = QMessageBox::Ok | QMessageBox::Cancel});
    if (answer != QMessageBox::Ok) return {};
    return found;
}
