/*
 * Picks the mode and byte limit for a kind of text and leaves the work to mdlStringConv. Photo
 * items take theirs from the job's photo standard; data names, comments and file names have fixed
 * ones. The overload decides what the user's switch does: with the job passed along, conversion
 * that is off turns the mode to 0, without it the mode always holds.
 */
#include "mdlStrConvMain.h"

#include "ProjectDatabase.h"

static constexpr int keepBreaks = LXCMLIB8::StringCtrl::KeepLineBreaks;

TextRule mdlStrConvMain::GetRule(const ProjectDatabase& job, PhotoItem item) {
    TextRule rule = PhotoItems::info(item).rule(job.GetStandardSettings().Photo);
    // Management values may be tables: they are never cut while the user wants texts left alone.
    if (item == PhotoItem::KanriText && !job.IsAutoConvertEnabled()) rule.limit = 0;
    return rule;
}

ConvertedText mdlStrConvMain::Convert(const ProjectDatabase& job, PhotoItem item, const QString& text,
                                      bool keepLineBreaks) {
    const TextRule rule = GetRule(job, item);
    const int options = keepLineBreaks ? keepBreaks : 0;
    // Ticks obey the standard even where automatic conversion is off.
    return PhotoItems::info(item).isTick()
               ? mdlStringConv::ConvertString(text, rule.mode, rule.limit, options)
               : mdlStringConv::ConvertString(job, text, rule.mode, rule.limit, options);
}

// With automatic conversion off, the characters stay free but the limit of 254 bytes still cuts.
ConvertedText mdlStrConvMain::ConvertDataName(const ProjectDatabase& job, const QString& text) {
    return mdlStringConv::ConvertString(job, text, 6, MaxLenDataName);
}

ConvertedText mdlStrConvMain::ConvertDataComment(const ProjectDatabase& job, const QString& text) {
    return mdlStringConv::ConvertString(job, text, 15, 254);
}

ConvertedText mdlStrConvMain::ConvertFileName(const QString& text) {
    return mdlStringConv::ConvertString(text, 13, 255);
}
