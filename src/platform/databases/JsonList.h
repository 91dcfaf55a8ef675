// Numbers as one value of a query, which takes them apart with json_each.
#pragma once

#include <QList>
#include <QString>
#include <QStringList>

inline QString jsonOf(const QList<int>& numbers) {
    QStringList texts;
    for (const int number : numbers)
        texts << QString::number(number);
    return u'[' + texts.join(u',') + u']';
}
