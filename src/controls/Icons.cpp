#include "Icons.h"

#include <QFile>

QIcon Icons::get(const QString& name) {
    const QString file = QStringLiteral(":/icons/%1.svg").arg(name);
    return !name.isEmpty() && QFile::exists(file) ? QIcon(file) : QIcon();
}
