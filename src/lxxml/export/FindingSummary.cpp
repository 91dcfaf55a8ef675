/*
 * Condenses the findings of a check into a few lines. summaryOf() drops what isn't grave, collects
 * the messages about the job's record in one list and sorts those about photos into kinds, by what
 * remains of a message without its details. joined() then merges sentences that differ only in
 * their items or characters. The recognition rests on the wording of the messages, so a change to
 * the check's sentences has to be followed here.
 */
#include "FindingSummary.h"

#include "DocumentTable.h"
#include "ErrLogs.h"
#include "LXXMLC8.h"

#include <QRegularExpression>
#include <QSet>

#include <algorithm>

namespace {

struct Kind {
    QString name; // what its messages have in common
    QStringList messages = {};
    QSet<int> photos = {};
};

// `choice` ends with `request`, so whoever looks for a plain request has to rule out `choice` as
// well.
const QString request = "を記入して下さい。", choice = "のいずれか" + request,
              onlyChoice = "」と記入して下さい。";

// Standards leave much free: of what is merely missing only that counts which they demand.
bool isGrave(const ErrLog& finding) {
    if (finding.ErrType >= ElementRule::Warning || finding.ErrNumber != 0) return true;
    if (finding.ErrMessage.endsWith(choice) || finding.ErrMessage.endsWith(onlyChoice)) return true;
    // For photos an item that is merely missing never gets here as grave; for the record other
    // remarks do.
    return finding.SrcID1 != int(LXXMLC8::CheckList::Photos) && !finding.ErrMessage.endsWith(request);
}

// Without the names and characters that differ from photo to photo.
QString withoutDetails(QString message) {
    // "撮影年月日 'x' は日付ではありません。" becomes "撮影年月日は日付ではありません。", the same for every photo.
    static const QRegularExpression details(" ?'[^']*' ?|（[^）]*）");
    return message.remove(details);
}

// A sentence about characters: the item, what is wrong, and which they are.
QRegularExpressionMatch aboutCharacters(const QString& message) {
    // The item ends at the first に, the characters are those in the last brackets.
    static const QRegularExpression sentence("^([^に]+)に(.+)（([^）]*)）$");
    return sentence.match(message);
}

// "工種、住所を記入して下さい。" in place of a sentence for each item, and one for all rare characters.
QString joined(const QStringList& messages) {
    struct Shared {
        QString text;
        QStringList items, characters;
    };
    QList<Shared> sentences;
    QStringList missing, others;
    for (const QString& message : messages) {
        const auto match = aboutCharacters(message);
        if (match.hasMatch()) {
            // "AにXです（①）" and "BにXです（②、①）" become "A、BにXです（①、②）".
            auto same = std::ranges::find(sentences, match.captured(2), &Shared::text);
            if (same == sentences.end()) same = sentences.insert(sentences.end(), {match.captured(2)});
            same->items << match.captured(1);
            same->characters << match.captured(3).split("、");
        } else if (message.endsWith(request) && !message.endsWith(choice)) {
            missing << message.chopped(request.size());
        } else {
            others << message;
        }
    }
    if (!missing.isEmpty()) others.prepend(missing.join("、") + request);
    for (Shared& sentence : sentences) {
        sentence.items.removeDuplicates();
        sentence.characters.removeDuplicates();
        others << sentence.items.join("、") + "に" + sentence.text + "（" + sentence.characters.join("、") +
                      "）";
    }
    return others.join(QString());
}

} // namespace

QStringList summaryOf(const ErrLogs& findings, bool isEngagement) {
    QStringList ofRecord;
    QList<Kind> kinds;
    for (const ErrLogs::Record& finding : findings) {
        if (!isGrave(*finding)) continue;
        if (finding->SrcID1 != int(LXXMLC8::CheckList::Photos)) {
            ofRecord << finding->ErrMessage;
            continue;
        }
        // Sentences about characters are grouped by what is wrong, whatever the item, so that
        // joined() can merge them.
        const auto match = aboutCharacters(finding->ErrMessage);
        const QString name = match.hasMatch() ? match.captured(2) : withoutDetails(finding->ErrMessage);
        auto kind = std::ranges::find(kinds, name, &Kind::name);
        if (kind == kinds.end()) kind = kinds.insert(kinds.end(), {name});
        kind->messages << finding->ErrMessage;
        // Findings without a photo have 0 here. The set counts a photo once, however many findings
        // it has.
        if (finding->SrcID2 != 0) kind->photos << finding->SrcID2;
    }

    QStringList lines;
    ofRecord.removeDuplicates();
    if (!ofRecord.isEmpty())
        lines << QString("%1情報（%2 件）：%3")
                     .arg(isEngagement ? "業務" : "工事")
                     .arg(ofRecord.size())
                     .arg(joined(ofRecord));
    for (Kind& kind : kinds) {
        kind.messages.removeDuplicates();
        const QString& first = kind.messages.first();
        // A single message keeps its details. Several that differ in them are told by the bare
        // name of their kind, except those about characters, which can be merged.
        const bool isOne = kind.messages.size() == 1 || aboutCharacters(first).hasMatch();
        const QString text = isOne ? joined(kind.messages) : kind.name;
        lines << (kind.photos.isEmpty() ? text : QString("写真 %1 枚：%2").arg(kind.photos.size()).arg(text));
    }
    return lines;
}
