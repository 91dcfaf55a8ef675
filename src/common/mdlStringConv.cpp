/*
 * Passes texts to one shared converter, which is created at the first conversion and kept until it
 * is released. The result and description of a conversion are asked of that same object, so they
 * have to be fetched before the next conversion or the release.
 */
#include "mdlStringConv.h"

#include "LXCMLIB8.h"
#include "ProjectDatabase.h"
#include "mdlCreateObject.h"

namespace {

std::unique_ptr<LXCMLIB8::StringCtrl>& converter() {
    static std::unique_ptr<LXCMLIB8::StringCtrl> object;
    return object;
}

QString convert(const QString& text, int mode, int limit, int options) {
    if (!converter()) mdlStringConv::CreateStringConverter();
    // If no converter could be created, the text comes back as it was, without its limit applied.
    return converter() ? converter()->ConvertString(text, mode, limit, options) : text;
}

} // namespace

void mdlStringConv::CreateStringConverter() {
    converter() = mdlCreateObject::CreateStringCtrl();
}

void mdlStringConv::ReleaseStringConverter() {
    converter().reset();
}

QString mdlStringConv::ConvertString(const ProjectDatabase& job, const QString& text, int mode, int limit,
                                     int options, bool force) {
    const bool convertsCharacters = force || job.IsAutoConvertEnabled();
    return convert(text, convertsCharacters ? mode : 0, limit, options);
}

QString mdlStringConv::ConvertStringForXml(const QString& text) {
    return convert(text, 0, 0, LXCMLIB8::StringCtrl::ForDeliveryFile);
}

int mdlStringConv::GetLastConvertResult() {
    // Asking doesn't create a converter: before the first conversion and after a release the
    // answer is 0.
    return converter() ? converter()->LastResult() : 0;
}

QString mdlStringConv::GetLastConvertDescription() {
    return converter() ? converter()->LastDescription() : QString();
}

QString mdlStringConv::TrimLeadingZeros(QString text) {
    qsizetype zeros = 0;
    // Stops before the last character and before a zero that precedes a decimal point: 007 gives
    // 7, 000 gives 0, and 00.5 gives 0.5.
    while (text.size() > zeros + 1 && text[zeros] == QLatin1Char('0') && text[zeros + 1] != QLatin1Char('.'))
        ++zeros;
    return text.mid(zeros);
}

QString mdlStringConv::TrimTrailingZeros(QString text) {
    while (text.endsWith(QLatin1Char('0')))
        text.chop(1);
    return text;
}
