/*
 * Finds layouts by their key and makes keys for new ones. Item tries the full text first and then
 * the number alone, and CreateName relies on that to refuse a number that is taken in either form.
 */
#include "CDesignSheets.h"

#include <QRandomGenerator>

#include <algorithm>

static const QString mark = QStringLiteral("sht");

QString CDesignSheets::CreateName() const {
    constexpr int firstNumber = 1'000; // smaller ones were given in turn, by every user
    for (;;) {
        const int number = QRandomGenerator::global()->bounded(firstNumber, 1'000'000'000);
        const QString name = QString::number(number) + mark;
        if (!Item(name)) return name;
    }
}

const CDesignSheet* CDesignSheets::Item(const QString& key) const {
    const auto find = [this](auto matches) {
        const auto found = std::ranges::find_if(*this, matches);
        return found == end() ? nullptr : &*found;
    };
    if (const CDesignSheet* exact = find(
            [&](const CDesignSheet& sheet) { return sheet.Name.compare(key, Qt::CaseInsensitive) == 0; }))
        return exact;
    const int number = LayoutKey::number(key);
    // Texts without a number all yield 0; without this line they would match one another.
    if (number == 0) return nullptr;
    return find([&](const CDesignSheet& sheet) { return LayoutKey::number(sheet.Name) == number; });
}

int LayoutKey::number(const QString& key) {
    QString digits = key;
    return digits.remove(mark, Qt::CaseInsensitive).toInt();
}
