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

bool isGrave(const ErrLog& finding) {
    return finding.ErrType >= ElementRule::Warning || finding.ErrNumber != 0;
}

// Without the names and characters that differ from photo to photo.
QString withoutDetails(QString message) {
    static const QRegularExpression details(" ?'[^']*' ?|（[^）]*）");
    return message.remove(details);
}

// "工種、住所を記入して下さい。" in place of a sentence for each item.
QString joined(const QStringList& messages) {
    static const QString request = "を記入して下さい。";
    QStringList missing, others;
    for (const QString& message : messages)
        if (message.endsWith(request))
            missing << message.chopped(request.size());
        else
            others << message;
    if (!missing.isEmpty()) others.prepend(missing.join("、") + request);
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
