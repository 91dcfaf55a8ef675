#include "TextConversion.h"

#include "Text.h"
#include "mdlCheckXMLString.h"

#include <QHash>

using LXCMLIB8::ConvertedText;
using LXCMLIB8::StringCtrl;
using LXCMLIB8::TextChange;
using LXCMLIB8::TextChanges;

namespace {

// Whether a mode's texts may hold the character, given by its CP932 code.
bool isAllowed(int mode, unsigned code) {
    using namespace mdlCheckXMLString;
    switch (mode) {
    case AnyCharacters:
        return code >= 0x20;
    case DateMode:
        return CheckCharacter(code, NumberCharacters) == 0;
    case FileNameMode:
        return code >= 0x20 && !(code < 0x80 && QByteArrayView("\\/:*?\"<>|").contains(char(code)));
    case FullWidthMode:
        return CheckCharacter(code, FullWidth) == 0 && code > 0xFF;
    default:
        return CheckCharacter(code, mode) == 0 && (mode != FullWidth || code > 0xFF);
    }
}

bool isAllowed(int mode, const QString& text) {
    QStringList lacking;
    const QByteArray bytes = Text::toCp932(text, &lacking);
    if (bytes.isEmpty() || !lacking.isEmpty()) return false;
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        unsigned code = uchar(bytes[i]);
        const bool isLead = (code >= 0x81 && code <= 0x9F) || (code >= 0xE0 && code <= 0xFC);
        if (isLead && i + 1 < bytes.size()) code = code << 8 | uchar(bytes[++i]);
        if (!isAllowed(mode, code)) return false;
    }
    return true;
}

// Forms of kanji that Shift_JIS lacks, or only some makers' versions hold, with the form that it has: those
// of names, those that input methods prefer by now (剝, 塡), and older ones.
const QHash<char32_t, QString>& commonKanji() {
    static const QHash<char32_t, QString> forms = [] {
        constexpr char16_t pairs[] =
            u"髙高﨑崎德徳栁柳瀨瀬濵浜增増寬寛橫横淸清黑黒緖緒靑青曻昇鄕郷敎教歷歴薰薫靍鶴靏鶴"
            u"綠緑賴頼郞郎悅悦昻昂桒桑冝宜吳呉彥彦戶戸黃黄內内步歩溫温尙尚强強緣縁巢巣"
            u"剝剥塡填囊嚢頰頬俱倶俠侠倂併吞呑噓嘘啞唖嚙噛姸妍屛屏屢屡幷并搔掻摑掴攢攅潑溌"
            u"瀆涜焰焔瘦痩禱祷簞箪繡繍繫繋萊莱蔣蒋蟬蝉蠟蝋軀躯醬醤醱醗顚顛驒騨鷗鴎鹼鹸麴麹麵麺"
            u"卽即戾戻拋抛旣既晚晩曆暦查査槪概每毎涉渉淚涙渴渇狀状硏研稅税絕絶脫脱虛虚說説錄録"
            u"鍊錬閱閲銳鋭產産擊撃揭掲";
        QHash<char32_t, QString> made;
        for (size_t i = 0; i + 2 < std::size(pairs); i += 2)
            made.insert(pairs[i], QString(QChar(pairs[i + 1])));
        made.insert(U'𠮷', QStringLiteral("吉"));
        return made;
    }();
    return forms;
}

// Marks of Western keyboards: the user sees at once how Shift_JIS has them.
QString familiar(const QString& character) {
    return QStringView(u"¥£¢¬—–·µÅ").contains(character) ? Text::fromCp932(Text::toCp932(character))
                                                         : character;
}

// How letters and digits are read where only full-width kana and kanji may stand.
QString reading(QChar narrow) {
    static const QStringList letters =
        QStringLiteral("エー,ビー,シー,ディー,イー,エフ,ジー,エイチ,アイ,ジェイ,ケー,エル,"
                       "エム,エヌ,オー,ピー,キュー,アール,エス,ティー,ユー,ブイ,"
                       "ダブリュー,エックス,ワイ,ゼット")
            .split(QLatin1Char(','));
    static const QString digits = QStringLiteral("〇一二三四五六七八九");
    const char16_t code = narrow.toUpper().unicode();
    if (code >= 'A' && code <= 'Z') return letters[code - 'A'];
    if (code >= '0' && code <= '9') return digits.mid(code - '0', 1);
    if (code == '/') return QStringLiteral("／");
    return {};
}

QString readingOf(const QString& text) {
    QString read;
    for (const QChar character : text)
        read += reading(character);
    return read;
}

// Whether the sign shows its number in a ring: ① to ⑳, ㉑ to ㉟, ㊱ to ㊿.
bool isRinged(char32_t code) {
    return (code >= 0x2460 && code <= 0x24FF) || (code >= 0x3251 && code <= 0x325F) ||
           (code >= 0x32B1 && code <= 0x32BF);
}

const QString lost = QStringLiteral("〓"); // in the place of what has no form that is allowed

// The other forms of a character, the closest first.
QStringList formsOf(const QString& character) {
    const QString narrow = Text::toNarrow(character);
    // ① is (1), ㈱ is (株), ㎡ is m2: the character set's own compatibility forms, in parentheses where the
    // sign shows a ring.
    QString spelled = character.normalized(QString::NormalizationForm_KC).replace(QChar(0x2044), u'/'); // ½
    const char32_t code = character.toUcs4().value(0);
    if (isRinged(code)) spelled = QLatin1Char('(') + spelled + QLatin1Char(')');
    return {narrow,
            narrow.toUpper(),
            Text::toWide(character),
            Text::toHyphens(character),
            commonKanji().value(code),
            spelled,
            spelled.toUpper(),
            Text::toWide(spelled),
            readingOf(Text::toNarrow(spelled)),
            lost};
}

QString replacementOf(const QString& character, int mode) {
    for (const QString& form : formsOf(character))
        if (!form.isEmpty() && isAllowed(mode, form)) return form;
    return {};
}

class Conversion {
public:
    Conversion(int mode, int options)
        : m_mode(mode),
          m_keepLineBreaks((options & StringCtrl::KeepLineBreaks) == StringCtrl::KeepLineBreaks),
          m_oneLine(mode != AnyCharacters || options & StringCtrl::ForDeliveryFile) {}

    void take(const QString& character) {
        if (m_mode == AnyCharacters && !m_oneLine) return keep(character);
        const QChar first = character.front();
        if (first == QLatin1Char('\r') || first == QLatin1Char('\n')) return takeLineBreak(character);
        if (first == QLatin1Char('\t')) return replace(blank(), QStringLiteral("タブ"));
        if (first < QLatin1Char(' ')) return replace({}, QStringLiteral("制御文字"));
        // A delivery file spells by number what Shift_JIS lacks.
        if (m_mode == AnyCharacters) return keep(character);
        const QString known = familiar(character);
        const QString allowed = isAllowed(m_mode, known) ? known : replacementOf(known, m_mode);
        if (allowed == character)
            keep(character);
        else
            replace(allowed, character);
    }

    ConvertedText result(int limit) {
        if (limit > 0 && Text::byteLength(m_text) > limit) {
            m_text = Text::leftBytes(m_text, limit);
            while (m_text.endsWith(QLatin1Char('\r')))
                m_text.chop(1);
            note({QStringLiteral("%1 バイトを超える部分を削除").arg(limit), TextChange::Loss});
        }
        return {m_text, m_changes};
    }

private:
    void keep(const QString& character) { m_text += character; }

    void takeLineBreak(const QString& lineBreak) {
        if (m_keepLineBreaks) return keep(lineBreak);
        replace(m_text.isEmpty() ? QString() : blank(), QStringLiteral("改行"));
    }

    QString blank() const {
        for (const QString& form : {QStringLiteral(" "), QStringLiteral("　")})
            if (isAllowed(m_mode, form)) return form;
        return {};
    }

    void replace(const QString& by, const QString& shown) {
        m_text += by;
        const QString words =
            by.trimmed().isEmpty()
                ? QStringLiteral("%1 を%2").arg(quoted(shown), by.isEmpty() ? QStringLiteral("削除")
                                                                            : QStringLiteral("空白に変換"))
                : QStringLiteral("%1 を %2 に変換").arg(quoted(shown), quoted(by));
        note({words, kindOf(shown, by)});
    }

    static TextChange::Kind kindOf(const QString& before, const QString& after) {
        if (after.isEmpty() || after == lost) return TextChange::Loss;
        const auto wide = [](const QString& text) { return Text::toHyphens(Text::toWide(text)); };
        return wide(before) == wide(after) ? TextChange::Width : TextChange::Spelling;
    }

    static QString quoted(const QString& text) { return QStringLiteral("「%1」").arg(text); }

    void note(const TextChange& change) {
        if (!m_changes.contains(change)) m_changes << change;
    }

    int m_mode;
    bool m_keepLineBreaks;
    bool m_oneLine;
    QString m_text;
    TextChanges m_changes;
};

// The length of the character at a position: a pair of surrogates, a line break, and half-width katakana with
// its voice mark are one.
int characterLength(const QString& text, qsizetype at) {
    if (at + 1 >= text.size()) return 1;
    const QChar first = text[at];
    const QChar second = text[at + 1];
    if (first.isHighSurrogate()) return 2;
    if (first == QLatin1Char('\r') && second == QLatin1Char('\n')) return 2;
    const bool isHalfWidthKatakana = first.unicode() >= 0xFF66 && first.unicode() <= 0xFF9D;
    const bool isVoiceMark = second.unicode() == 0xFF9E || second.unicode() == 0xFF9F;
    return isHalfWidthKatakana && isVoiceMark ? 2 : 1;
}

} // namespace

ConvertedText convertText(const QString& text, int mode, int limit, int options) {
    const QString source = Text::toCommonLetters(text); // it looks the same: nothing to tell
    Conversion conversion(mode, options);
    for (qsizetype at = 0; at < source.size();) {
        const int length = characterLength(source, at);
        conversion.take(source.mid(at, length));
        at += length;
    }
    return conversion.result(limit);
}
