// Amounts of money: shown with their currency and separators, kept as plain numbers.
#pragma once

#include <QString>

QString formatPrice(const QString& text);
QString plainPrice(const QString& text);
