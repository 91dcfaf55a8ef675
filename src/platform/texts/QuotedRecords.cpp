/*
 * Writes rows of fields as lines of text and reads them back, in dialects that differ in their
 * separator and in what a quote means. Reading moves a single position forward through the text,
 * and tries a field as a quoted one before it falls back to plain text up to the next separator or
 * line end. Encodings are dealt with apart from this, on the whole text before reading or after
 * writing.
 */
#include "QuotedRecords.h"

#include "Text.h"

#include <QStringDecoder>
#include <QStringEncoder>

namespace {

using namespace QuotedRecords;

bool isTabbed(Dialect dialect) {
    return dialect == Tabs || dialect == Clipboard;
}

QChar separatorOf(Dialect dialect) {
    return isTabbed(dialect) ? u'\t' : u',';
}

bool isLineEnd(QChar letter) {
    return letter == u'\r' || letter == u'\n';
}

bool needsQuotes(const QString& field, Dialect dialect) {
    if (dialect == Own) return true;
    // Between tabs a quote matters only in first place, since that is where the reader looks for
    // one: 5" pipe needs no quotes there, but does between commas.
    const bool hasQuote = isTabbed(dialect) ? field.startsWith(u'"') : field.contains(u'"');
    return hasQuote || field.contains(separatorOf(dialect)) || std::ranges::any_of(field, isLineEnd);
}

// Keeps a reference to the text, which must outlive it.
class Reader {
public:
    Reader(const QString& text, Dialect dialect)
        : m_text(text), m_dialect(dialect), m_separator(separatorOf(dialect)) {}

    Rows rows() {
        Rows rows;
        while (m_place < m_text.size())
            rows << row();
        return rows;
    }

private:
    QStringList row() {
        QStringList fields{field()};
        while (m_place < m_text.size() && m_text[m_place] == m_separator) {
            ++m_place;
            fields << field();
        }
        // A field stops only at a separator, a line end or the end of the text, so what stands
        // here is a line end. CR LF is taken as one, and a line end that closes the text begins no
        // further row.
        if (m_place < m_text.size() && m_text[m_place++] == u'\r' && m_place < m_text.size() &&
            m_text[m_place] == u'\n')
            ++m_place;
        return fields;
    }

    QString field() {
        // Blanks before a field of our own files are dropped; those inside its quotes stay.
        while (m_dialect == Own && m_place < m_text.size() && m_text[m_place] == u' ')
            ++m_place;
        QString field;
        // When takeQuoted fails it leaves m_place alone, so the same characters are read again as
        // plain text, the quote included.
        if (m_place < m_text.size() && m_text[m_place] == u'"' && takeQuoted(field)) return field;
        const qsizetype begin = m_place;
        while (!isEnd(m_place))
            ++m_place;
        return m_text.mid(begin, m_place - begin);
    }

    bool isEnd(qsizetype place) const {
        return place >= m_text.size() || m_text[place] == m_separator || isLineEnd(m_text[place]);
    }

    // False when the text merely begins with a quote.
    bool takeQuoted(QString& field) {
        if (m_unclosed) return false;
        QString inside;
        // On the clipboard "abc" keeps its quotes as text, unless a tab, a line end or a doubled
        // quote inside shows that they were needed.
        bool areNeeded = m_dialect != Clipboard;
        for (qsizetype i = m_place + 1; i < m_text.size(); ++i) {
            if (m_text[i] != u'"') {
                inside += m_text[i];
                areNeeded = areNeeded || isEnd(i);
            } else if (isEnd(i + 1)) {
                if (!areNeeded) return false;
                field = inside;
                m_place = i + 1;
                return true;
            } else if (m_dialect == Own) {
                // A quote closes a field of our own only right before a comma, a line end or the
                // end of the text. In "5" pipe","x" the one after 5 is therefore text.
                inside += u'"';
            } else if (m_text[i + 1] == u'"') {
                inside += m_text[i++];
                areNeeded = true;
            } else {
                return false;
            }
        }
        // This holds for our own files alone. In the other dialects quotes pair up from where the
        // field begins, so a later field may still find its end.
        m_unclosed = m_dialect == Own; // nor will any later one be: don't look through the whole text again
        return false;
    }

    const QString& m_text;
    const Dialect m_dialect;
    const QChar m_separator;
    qsizetype m_place = 0;
    bool m_unclosed = false;
};

} // namespace

QString QuotedRecords::line(const QStringList& fields, Dialect dialect) {
    QStringList parts;
    for (QString field : fields) {
        if (needsQuotes(field, dialect)) {
            if (dialect != Own) field.replace(u'"', QStringLiteral("\"\""));
            field = u'"' + field + u'"';
        }
        parts << field;
    }
    return parts.join(separatorOf(dialect));
}

QuotedRecords::Rows QuotedRecords::read(const QString& text, Dialect dialect) {
    return Reader(text, dialect).rows();
}

QByteArray QuotedRecords::toFile(const Rows& rows, Dialect dialect, Encoding encoding,
                                 QStringList* unencodable) {
    QString text;
    for (const QStringList& row : rows)
        text += line(row, dialect) + QStringLiteral("\r\n");
    // Only this encoding can lack characters, so the list is left untouched for the others.
    if (encoding == ShiftJis) return Text::toCp932(text, unencodable);
    QStringEncoder encoder(encoding == Utf8 ? QStringConverter::Utf8 : QStringConverter::Utf16LE,
                           QStringConverter::Flag::WriteBom); // spreadsheets take them for Shift_JIS without
    return encoder(text);
}

QString QuotedRecords::decoded(const QByteArray& content, bool* isShiftJis) {
    const auto marked = QStringConverter::encodingForData(content);
    QStringDecoder decoder(marked.value_or(QStringConverter::Utf8));
    const QString text = decoder(content);
    // Any character beyond ASCII takes more bytes in UTF-8 than units in a QString: あ has three
    // bytes and one unit. Equal sizes thus mean plain ASCII, which is reported as Shift_JIS.
    const bool isOther = marked || (!decoder.hasError() && text.size() != content.size()); // more than ASCII
    if (isShiftJis) *isShiftJis = !isOther;
    return isOther ? text : Text::fromCp932(content);
}

QuotedRecords::Rows QuotedRecords::fromFile(const QByteArray& content, Dialect dialect) {
    return read(dialect == Own ? Text::fromCp932(content) : decoded(content), dialect);
}
