/*
 * Keeps one settings key and one title for the whole process, which set replaces together.
 */
#include "Product.h"

static QString key = QStringLiteral("Lumidex\\8.0");
static QString name;

void Product::set(const QString& settingsKey, const QString& title) {
    key = settingsKey;
    name = title;
}

QString Product::settingsKey() {
    return key;
}

QString Product::title() {
    return name;
}
