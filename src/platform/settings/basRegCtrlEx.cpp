/*
 * Reads and writes the running product's settings, all under the current user. SectionKey asks
 * Product for its key on every call, so Product::set has to come before the first access. Reads
 * pass through GetAppSetting; the number and truth getters add a shared conversion by way of
 * double, which also understands stored truth words.
 */
#include "basRegCtrlEx.h"

#include "Failure.h"
#include "Product.h"
#include "Text.h"
#include "basRegCtrl2.h"

namespace {

// A truth value counts as -1 or 0 where a number is asked for.
double numberOf(const QString& text) {
    // IsBoolText has let only two words through, so the length tells them apart: "True" has 4
    // letters and gives -1, "False" has 5 and gives 0.
    if (basRegCtrlEx::IsBoolText(text)) return text.size() == 4 ? -1 : 0;
    return Text::leadingNumber(text);
}

template <typename Number>
Number read(const QString& section, const QString& key, Number fallback, Number (*convert)(double)) {
    const QVariant value = basRegCtrlEx::GetAppSetting(section, key);
    // Without this check a missing value would be converted as an empty text instead of giving the
    // fallback.
    if (!value.isValid()) return fallback;
    return attemptOr(fallback, [&] { return convert(numberOf(value.toString())); });
}

} // namespace

namespace basRegCtrlEx {

QString SectionKey(const QString& section) {
    return basRegCtrl2::BasePath + Product::settingsKey() + u'\\' + section;
}

QVariant GetAppSetting(const QString& section, const QString& key, const QVariant& fallback) {
    const QVariant value =
        basRegCtrl2::ReadRegValue(basRegCtrl2::HKEY_CURRENT_USER, SectionKey(section), key);
    return value.isValid() ? value : fallback;
}

QString GetAppSettingText(const QString& section, const QString& key, const QString& fallback) {
    return GetAppSetting(section, key, fallback).toString();
}

bool GetAppSettingBool(const QString& section, const QString& key, bool fallback) {
    // Compares with 0 rather than 1, because a stored "True" arrives here as -1.
    return read<bool>(section, key, fallback, [](double number) { return number != 0; });
}

int GetAppSettingLong(const QString& section, const QString& key, int fallback) {
    return read<int>(section, key, fallback, Text::roundToLong);
}

float GetAppSettingSingle(const QString& section, const QString& key, float fallback) {
    return read<float>(section, key, fallback, [](double number) { return float(number); });
}

double GetAppSettingDouble(const QString& section, const QString& key, double fallback) {
    return read<double>(section, key, fallback, [](double number) { return number; });
}

QByteArray GetAppSettingBytes(const QString& section, const QString& key) {
    // Without a fallback a missing value stays invalid, so it fails the type test and gives an
    // empty array, as text does.
    const QVariant value = GetAppSetting(section, key);
    return value.typeId() == QMetaType::QByteArray ? value.toByteArray() : QByteArray();
}

bool IsBoolText(const QString& text) {
    return text.compare(u"TRUE", Qt::CaseInsensitive) == 0 ||
           text.compare(u"FALSE", Qt::CaseInsensitive) == 0;
}

int SaveAppSetting(const QString& section, const QString& key, const QVariant& value) {
    // The type follows the value, since bytes written as REG_SZ would be stored as text and
    // GetAppSettingBytes would then return nothing.
    const bool isBinary = value.typeId() == QMetaType::QByteArray;
    return basRegCtrl2::WriteRegValue(basRegCtrl2::HKEY_CURRENT_USER, SectionKey(section), key, value,
                                      isBinary ? basRegCtrl2::REG_BINARY : basRegCtrl2::REG_SZ);
}

} // namespace basRegCtrlEx
