/*
 * Ties a line edit to a text rule by a validator that rewrites what is typed, and passes on every
 * cut to the form's convert(), which tells the user.
 */
#include "InputHost.h"

#include "Text.h"
#include "basStandardCtrl.h"
#include "mdlCheckXMLString.h"

#include <QLineEdit>

void InputHost::tellCuts(const ByteLimit* limit) {
    // The limit is also the context of the connection, which therefore ends when the limit is
    // deleted.
    QObject::connect(limit, &ByteLimit::cut, limit,
                     [this](const QString& text, int bytes) { convert(text, 0, bytes); });
}

void InputHost::limit(QLineEdit* box, const TextRule& rule) {
    if (rule.limit <= 0) return;
    const bool isCode =
        rule.mode >= mdlCheckXMLString::DecimalDigits && rule.mode <= mdlCheckXMLString::HalfWidth;
    auto* limit = new ByteLimit(rule.limit, box, [=, this](const QString& text) {
        if (isCode) {
            QString code = Text::toKeys(text);
            // People part long numbers: what isn't kept must take no room.
            if (rule.mode == mdlCheckXMLString::DecimalDigits) code.remove(u'-').remove(u' ');
            return code;
        }
        // A name that fits stays as typed; only one with too many bytes is converted while the
        // user writes.
        return Text::byteLength(text) > rule.limit ? convert(text, rule.mode, 0) : text;
    });
    tellCuts(limit);
    box->setValidator(limit);
}
