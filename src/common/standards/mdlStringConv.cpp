/*
 * Holds the one converter of the program and passes every text through it. It is made at the first
 * conversion or by CreateStringConverter, and made again if a text comes after its release.
 */
#include "mdlStringConv.h"

#include "ProjectDatabase.h"
#include "mdlCreateObject.h"

namespace {

std::unique_ptr<LXCMLIB8::StringCtrl>& converter() {
    static std::unique_ptr<LXCMLIB8::StringCtrl> object;
    return object;
}

} // namespace

void mdlStringConv::CreateStringConverter() {
    converter() = mdlCreateObject::CreateStringCtrl();
}

void mdlStringConv::ReleaseStringConverter() {
    converter().reset();
}

// Without a converter the text comes back as it was, with no changes reported and without the
// limit applied.
ConvertedText mdlStringConv::ConvertString(const QString& text, int mode, int limit, int options) {
    if (!converter()) CreateStringConverter();
    return converter() ? converter()->ConvertString(text, mode, limit, options) : ConvertedText{text, {}};
}

ConvertedText mdlStringConv::ConvertString(const ProjectDatabase& job, const QString& text, int mode,
                                           int limit, int options) {
    return ConvertString(text, job.IsAutoConvertEnabled() ? mode : 0, limit, options);
}

QString mdlStringConv::ConvertStringForXml(const QString& text) {
    return ConvertString(text, 0, 0, LXCMLIB8::StringCtrl::ForDeliveryFile).text;
}

// Keeps the last digit and a zero before the point: "007.50" becomes "7.50", "000" becomes "0",
// and "0.5" stays.
QString mdlStringConv::TrimLeadingZeros(QString text) {
    qsizetype zeros = 0;
    while (text.size() > zeros + 1 && text[zeros] == QLatin1Char('0') && text[zeros + 1] != QLatin1Char('.'))
        ++zeros;
    return text.mid(zeros);
}

// Looks at zeros alone and leaves the point: "1.50" becomes "1.5", "2.00" becomes "2.".
QString mdlStringConv::TrimTrailingZeros(QString text) {
    while (text.endsWith(QLatin1Char('0')))
        text.chop(1);
    return text;
}
