#include "TextSearch.h"

#include <QByteArray>
#include <QString>
#include <QStringMatcher>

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

// The text that is sought, made ready once for all rows of a statement. Most rows are told by their bytes as
// they are stored: Japanese texts seldom have letters of two cases, and where the first one is missing in
// both nothing need be decoded.
class Part {
public:
    explicit Part(std::string_view part) : m_bytes(part.data(), qsizetype(part.size())) {
        const QString text = QString::fromUtf8(m_bytes);
        if (text.toUpper() == text && text.toLower() == text) return;
        const QString first = text.left(text.at(0).isHighSurrogate() ? 2 : 1);
        m_letters = Letters{QStringMatcher(text, Qt::CaseInsensitive), first.toLower().toUtf8(),
                            first.toUpper().toUtf8()};
    }

    bool isIn(std::string_view text) const {
        if (!m_letters) return contains(text, m_bytes);
        if (!contains(text, m_letters->firstLower) && !contains(text, m_letters->firstUpper)) return false;
        return m_letters->all.indexIn(QString::fromUtf8(text.data(), qsizetype(text.size()))) >= 0;
    }

private:
    struct Letters {
        QStringMatcher all;
        QByteArray firstLower, firstUpper;
    };
    QByteArray m_bytes;
    std::optional<Letters> m_letters;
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
