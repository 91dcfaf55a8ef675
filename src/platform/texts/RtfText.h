// Formatted text as a plain value: what lies between RTF and the forms that RichText offers.
#pragma once

#include "CFont.h"

#include <QString>

#include <vector>

struct RtfText {
    struct Run {
        qsizetype length;
        CFont font;
    };

    QString text;                            // '\n' between paragraphs, LineBreak within one
    std::vector<Run> runs;                   // cover the text; neighbours differ
    std::vector<Qt::Alignment> paragraphs{}; // one more than there are '\n'; empty: all at the left

    static constexpr QChar LineBreak = QChar(0x2028);

    void append(QStringView more, const CFont& font);
    void append(const RtfText& more);

    static RtfText fromRtf(QStringView rtf);
    // The same text always gives the same bytes.
    QString toRtf() const;
};
