// Amounts of money: shown with their currency and separators, kept as plain numbers.
#pragma once

#include <QString>

// "￥1,234円" without what isn't the number itself.
QString withoutPriceMarks(const QString& text);
QString formatPrice(const QString& text);
QString plainPrice(const QString& text);
