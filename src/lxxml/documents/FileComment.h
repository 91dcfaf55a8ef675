// In a document made for a check, the name of a file is followed by a comment with its full path in the job,
// written so that every path survives.
#pragma once

#include <QString>
#include <QUrl>

namespace FileComment {

inline QByteArray of(const QString& path) {
    return QUrl::toPercentEncoding(path, "/ ", "-~"); // two hyphens would end the comment
}

inline QString path(const QString& comment) {
    return QUrl::fromPercentEncoding(comment.trimmed().toLatin1());
}

} // namespace FileComment
