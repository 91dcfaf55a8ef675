/*
 * Reduces clipboard data to a list of texts that can be compared: the mark if there is one,
 * otherwise the formats followed by the text.
 */
#include "ClipboardState.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>
#include <QUuid>

static const QString markFormat = QStringLiteral("application/x-lumidex-copy");

void ClipboardState::mark(QMimeData& copy) {
    copy.setData(markFormat, QUuid::createUuid().toByteArray());
}

QStringList ClipboardState::content() {
    const QMimeData* data = QGuiApplication::clipboard()->mimeData();
    return data ? contentOf(*data) : QStringList();
}

QStringList ClipboardState::contentOf(const QMimeData& data) {
    // The mark is a new UUID for each copy, so two marked copies differ even with equal content.
    if (data.hasFormat(markFormat)) return {QString::fromLatin1(data.data(markFormat))};
    return data.formats() << data.text();
}
