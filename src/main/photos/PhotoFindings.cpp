/*
 * Finds the entries of a check whose SrcID2 is the photo's number, and joins their messages into
 * one text.
 */
#include "PhotoFindings.h"

#include <algorithm>

bool PhotoFindings::has(const ErrLogs* logs, int photo) {
    return logs && photo > 0 &&
           std::any_of(logs->begin(), logs->end(), [=](const auto& log) { return log->SrcID2 == photo; });
}

QString PhotoFindings::text(const ErrLogs* logs, int photo, int limit) {
    constexpr int lineLength = 50, shown = 100;
    QStringList lines;
    // Also catches null logs, which the loop below could not take.
    if (!has(logs, photo)) return {};
    for (const auto& log : *logs) {
        if (log->SrcID2 != photo) continue;
        // A message of 120 characters gives lines of 50, 50 and 20; an empty one gives none.
        for (qsizetype i = 0; i < log->ErrMessage.size(); i += lineLength)
            lines << log->ErrMessage.mid(i, lineLength);
        if (limit > 0 && lines.join("\r\n").size() >= limit) break;
    }
    const QString text = lines.join("\r\n");
    return limit > 0 && text.size() >= shown ? text.first(shown) + "･･･" : text;
}
