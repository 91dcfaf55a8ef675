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

// The text that is sought, made ready once for all rows of a statement. Letters are the same in upper and
// lower case, and in full and half width: what is typed in full width may have been stored in half width.
// Most rows are told by their bytes as they are stored: where no form of the first letter is in them, nothing
// need be decoded.
class Part {
public:
    explicit Part(std::string_view part) {
        const QString typed = QString::fromUtf8(part.data(), qsizetype(part.size()));
        const QString text = Text::toNarrow(Text::toWide(typed));
        if (text != Text::toNarrow(typed)) m_asTyped = typed.toUtf8();
        const QStringList forms = formsOf(text);
        if (forms.size() == 1) {
            m_firsts = {text.toUtf8()};
            return;
        }
        m_letters = QStringMatcher(text, Qt::CaseInsensitive);
        for (const QString& first : formsOf(text.left(text.at(0).isHighSurrogate() ? 2 : 1)))
            m_firsts << first.toUtf8();
    }

    bool isIn(std::string_view text) const {
        if (!m_asTyped.isEmpty() && contains(text, m_asTyped)) return true;
        const auto isThere = [&](const QByteArray& first) { return contains(text, first); };
        if (std::ranges::none_of(m_firsts, isThere)) return false;
        return !m_letters || m_letters->indexIn(
                                 Text::toNarrow(QString::fromUtf8(text.data(), qsizetype(text.size())))) >= 0;
    }

private:
    static QStringList formsOf(const QString& text) {
        QStringList forms{text.toLower(), text.toUpper()};
        forms << Text::toWide(forms[0]) << Text::toWide(forms[1]);
        forms.removeDuplicates();
        return forms;
    }

    QByteArray m_asTyped;    // katakana in half width, which older jobs may have
    QByteArrayList m_firsts; // the whole text, when it has one form only
    std::optional<QStringMatcher> m_letters;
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
