#include "CopiedText.h"

#include "QuotedRecords.h"
#include "Text.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QSet>
#include <QStringDecoder>
#include <QUrl>

#include <algorithm>

static bool onlyNamesFiles(const QString& text, const QList<QUrl>& files) {
    QSet<QString> names;
    for (const QUrl& file : files)
        names << file.toLocalFile() << file.toString() << QString::fromLatin1(file.toEncoded());
    const QStringList lines = text.split(u'\n', Qt::SkipEmptyParts);
    return std::ranges::all_of(lines, [&](const QString& line) { return names.contains(line.trimmed()); });
}

static QString plainText(const QMimeData& data) {
    const bool hasText = data.hasFormat("text/plain") || data.hasFormat("text/plain;charset=utf-8");
    const QString text = hasText ? data.text() : QString(); // without one, Qt makes one of the addresses
    return data.hasUrls() && onlyNamesFiles(text, data.urls()) ? QString() : text;
}

const QMimeData* CopiedText::onClipboard() {
    return QGuiApplication::clipboard()->mimeData();
}

// The plain text of LibreOffice doesn't tell lines within a cell from rows; its own format quotes such cells.
QList<QStringList> CopiedText::cells(const QMimeData* data) {
    if (!data) return {};
    QStringDecoder utf16(QStringDecoder::Utf16);
    QString text = utf16(data->data("application/x-libreoffice-tsvc"));
    if (text.isEmpty()) text = plainText(*data);
    text.replace("\r\n", "\n").replace(u'\n', "\r\n");
    return QuotedRecords::read(text, QuotedRecords::Clipboard);
}

QString CopiedText::letters(const QMimeData* data) {
    QStringList lines;
    for (const QStringList& row : cells(data))
        lines << row.join(u' ');
    while (!lines.isEmpty() && lines.last().isEmpty())
        lines.removeLast(); // a field for one line would show only the last one
    return Text::toCommonLetters(lines.join("\r\n"));
}
