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
    QString message;
    QSet<int> photos = {};
};

const QString request = "を記入して下さい。", choice = "のいずれか" + request;

// Standards leave much free: of what is merely missing only that counts which they demand.
bool isGrave(const ErrLog& finding) {
    if (finding.ErrType >= ElementRule::Warning || finding.ErrNumber != 0) return true;
    if (finding.ErrMessage.endsWith(choice)) return true;
    return finding.SrcID1 != int(LXXMLC8::CheckList::Photos) && !finding.ErrMessage.endsWith(request);
}

// Without the names and characters that differ from photo to photo.
QString withoutDetails(QString message) {
    static const QRegularExpression details(" ?'[^']*' ?|（[^）]*）");
    return message.remove(details);
}

// "工種、住所を記入して下さい。" in place of a sentence for each item, and one for all rare characters.
QString joined(const QStringList& messages) {
    static const QRegularExpression rare("^([^に]+)に(.+)（([^）]*)）$");
    struct Shared {
        QString text;
        QStringList items, characters;
    };
    QList<Shared> sentences;
    QStringList missing, others;
    for (const QString& message : messages) {
        const auto match = rare.match(message);
        if (match.hasMatch()) {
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
        const QString name = withoutDetails(finding->ErrMessage);
        auto kind = std::ranges::find(kinds, name, &Kind::name);
        if (kind == kinds.end()) kind = kinds.insert(kinds.end(), {name, finding->ErrMessage});
        if (kind->message != finding->ErrMessage) kind->message = name;
        if (finding->SrcID2 != 0) kind->photos << finding->SrcID2;
    }

    QStringList lines;
    ofRecord.removeDuplicates();
    if (!ofRecord.isEmpty())
        lines << QString("%1情報（%2 件）：%3")
                     .arg(isEngagement ? "業務" : "工事")
                     .arg(ofRecord.size())
                     .arg(joined(ofRecord));
    for (const Kind& kind : std::as_const(kinds))
        lines << (kind.photos.isEmpty()
                      ? kind.message
                      : QString("写真 %1 枚：%2").arg(kind.photos.size()).arg(kind.message));
    return lines;
}
