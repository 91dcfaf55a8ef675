#include "TextSearch.h"

#include "Text.h"

#include <QByteArray>
#include <QByteArrayList>
#include <QString>
#include <QStringList>
#include <QStringMatcher>

#include <algorithm>
#include <cstring>
#include <optional>
#include <sqlite3.h>
#include <string_view>

namespace {

std::string_view textOf(sqlite3_value* value) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(value));
    return {text, size_t(sqlite3_value_bytes(value))};
}

bool contains(std::string_view text, const QByteArray& part) {
    return memmem(text.data(), text.size(), part.constData(), size_t(part.size()));
}

// The letters from ｡ to ﾟ are EF BD A1 to EF BE 9F.
bool hasHalfKatakana(std::string_view text) {
    for (size_t at = text.find('\xef'); at < text.size() - 2; at = text.find('\xef', at + 3)) {
        const uchar second = uchar(text[at + 1]), third = uchar(text[at + 2]);
        if ((second == 0xbd && third >= 0xa1) || (second == 0xbe && third <= 0x9f)) return true;
    }
    return false;
}

// The half-width katakana, of a voiced one without its mark; null for other letters.
QChar halfKatakanaOf(QChar letter) {
    const QChar plain = QString(letter).normalized(QString::NormalizationForm_D).front();
    for (char16_t half = 0xff61; half <= 0xff9d; ++half)
        if (Text::toWide(QChar(half)) == plain) return half;
    return {};
}

bool hasTwin(QChar letter) {
    return std::ranges::any_of(Text::markTwins, [=](const auto& twin) { return letter == twin[1]; });
}

QString withMarksOfWindows(QString text) {
    for (QChar& letter : text)
        for (const auto& [other, mark] : Text::markTwins)
            if (letter == other) letter = mark;
    return text;
}

// The text that is sought, made ready once for all rows of a statement. Letters are the same in upper and
// lower case, and in full and half width; marks, as every system writes them. Most rows are told by their
// bytes as they are stored: where no form of the first letter is in them, nothing need be decoded.
class Part {
public:
    explicit Part(std::string_view part) {
        const QString sought = Text::toCommonLetters(QString::fromUtf8(part.data(), qsizetype(part.size())));
        const QString wide = Text::toWide(withMarksOfWindows(sought)), text = Text::toNarrow(wide);
        m_letters = QStringMatcher(text, Qt::CaseInsensitive);
        m_hasMarks = std::ranges::any_of(wide, hasTwin);
        if (formsOf(text).size() == 1 && !m_hasMarks) m_onlyForm = text.toUtf8();
        m_hasKatakana =
            std::ranges::any_of(text, [](QChar letter) { return !halfKatakanaOf(letter).isNull(); });
        if (text.isEmpty()) return;
        for (const QString& first : formsOf(text.left(text[0].isHighSurrogate() ? 2 : 1)))
            m_firsts << first.toUtf8();
        if (const QChar half = halfKatakanaOf(text[0]); !half.isNull()) m_firsts << QString(half).toUtf8();
        for (const auto& [other, mark] : Text::markTwins)
            if (wide[0] == mark) m_firsts << QString(other).toUtf8();
    }

    bool isIn(std::string_view text) const {
        if (m_onlyForm) {
            if (contains(text, *m_onlyForm)) return true;
            if (!m_hasKatakana) return false;
        }
        const auto isThere = [&](const QByteArray& first) { return contains(text, first); };
        if (std::ranges::none_of(m_firsts, isThere)) return false;
        const bool isHalf = m_hasKatakana && hasHalfKatakana(text);
        if (m_onlyForm && !isHalf) return false;
        QString letters = QString::fromUtf8(text.data(), qsizetype(text.size()));
        if (m_hasMarks) letters = withMarksOfWindows(letters);
        return m_letters.indexIn(Text::toNarrow(isHalf ? Text::toWide(letters) : letters)) >= 0;
    }

private:
    static QStringList formsOf(const QString& text) {
        QStringList forms{text.toLower(), text.toUpper()};
        forms << Text::toWide(forms[0]) << Text::toWide(forms[1]);
        forms.removeDuplicates();
        return forms;
    }

    QStringMatcher m_letters;
    std::optional<QByteArray> m_onlyForm; // but for half-width katakana
    bool m_hasKatakana;
    bool m_hasMarks;
    QByteArrayList m_firsts;
};

void holds(sqlite3_context* context, int, sqlite3_value** values) {
    if (sqlite3_value_type(values[0]) == SQLITE_NULL || sqlite3_value_type(values[1]) == SQLITE_NULL) return;
    auto* part = static_cast<const Part*>(sqlite3_get_auxdata(context, 1));
    std::optional<Part> once;
    if (!part) {
        // SQLite may drop what it is given to keep, even at once.
        part = &once.emplace(textOf(values[1]));
        sqlite3_set_auxdata(context, 1, new Part(*once),
                            [](void* kept) { delete static_cast<const Part*>(kept); });
    }
    sqlite3_result_int(context, part->isIn(textOf(values[0])));
}

} // namespace

int TextSearch::addTo(sqlite3* connection) {
    return sqlite3_create_function(connection, "HOLDS", 2, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, holds,
                                   nullptr, nullptr);
}
