/*
 * Decodes XML from bytes, reads it whole or in pieces, and prepares text to be written into XML.
 * decoderFor chooses the encoding from the byte order mark, the declaration and the first 4096
 * bytes; parse and FileReader share that choice, so both read a document alike. An empty decoder
 * stands for CP932, which Text decodes. parse builds the whole document, while FileReader feeds
 * its parser another piece whenever next runs out of text.
 */
#include "Xml.h"

#include "FileAccess.h"
#include "Text.h"

#include <QRegularExpression>

#include <algorithm>

namespace Xml {

namespace {

struct Decoded {
    QString text;
    bool damaged = false; // bytes that aren't of the encoding
};

QString declaredEncoding(const QByteArray& content) {
    // Latin-1 takes any bytes, and the declaration itself is ASCII.
    static const QRegularExpression declaration(R"(^\s*<\?xml[^>]*\bencoding\s*=\s*["']([^"']+)["'])");
    return declaration.match(QString::fromLatin1(content.first(qMin<qsizetype>(content.size(), 200))))
        .captured(1);
}

bool isDeclaredShiftJis(const QByteArray& content) {
    static const QStringList names{"shift_jis",   "shift-jis", "x-sjis", "sjis",
                                   "windows-31j", "cp932",     "ms932"};
    return names.contains(declaredEncoding(content), Qt::CaseInsensitive);
}

QStringDecoder declaredDecoder(const QByteArray& content) {
    QStringDecoder decoder(declaredEncoding(content).toLatin1().constData());
    return decoder.isValid() ? std::move(decoder) : QStringDecoder(QStringDecoder::Utf8);
}

// The beginning of a document, which may end within a character.
constexpr qint64 headSize = 4096;

bool isUtf8(const QByteArray& head) {
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = decoder(head);
    // あ takes three bytes but one QChar, so characters beyond ASCII make the text shorter than its
    // bytes. Plain ASCII is no evidence and gives false.
    return !decoder.hasError() && text.size() < head.size(); // more than ASCII
}

bool isCp932(const QByteArray& head) {
    const QString text = Text::fromCp932(head);
    const qsizetype damaged = text.indexOf(QChar::ReplacementCharacter);
    // A fault in the very last character may only come from the cut at headSize.
    return damaged < 0 || damaged == text.size() - 1;
}

// Nothing for CP932, which Text decodes. Editors save a document in another encoding than it goes on to
// declare: Japanese in one of the two is never right in the other.
std::optional<QStringDecoder> decoderFor(const QByteArray& content) {
    if (const auto marked = QStringConverter::encodingForData(content)) return QStringDecoder(*marked);

    const QByteArray head = content.first(qMin(content.size(), headSize));
    if (isDeclaredShiftJis(head)) {
        if (isUtf8(head)) return QStringDecoder(QStringDecoder::Utf8);
        return {};
    }
    QStringDecoder trial = declaredDecoder(head);
    [[maybe_unused]] const QString text = trial(head);
    // When both fail, the declared encoding stays, and decodeContent marks the text as damaged.
    if (trial.hasError() && isCp932(head)) return {};
    // A new decoder, because the trial remembers its error and perhaps half a character.
    return declaredDecoder(head);
}

Decoded decodeContent(const QByteArray& content) {
    if (auto decoder = decoderFor(content)) {
        Decoded result{(*decoder)(content)};
        result.damaged = decoder->hasError();
        return result;
    }
    Decoded result{Text::fromCp932(content)};
    // There is no decoder to ask here, so U+FFFD in the text tells of the damage.
    result.damaged = result.text.contains(QChar::ReplacementCharacter);
    return result;
}

// The parser's own messages are English.
QString explained(const QString& error) {
    static constexpr std::pair<const char*, const char*> messages[] = {
        {"Opening and ending tag mismatch", "開始タグと終了タグが対応していません。"},
        {"Premature end of document", "文書が途中で終わっています。"},
        {"Extra content at end of document", "文書の終わりの後に余分な内容があります。"},
        {"Start tag expected", "ルート要素がありません。"},
        {"Entity", "宣言されていない実体参照があります。"},
        {"Invalid XML name", "タグの名前に使用できない文字があります。"},
        {"Invalid XML character", "XMLで使用できない文字があります。"},
        {"XML declaration", "XML宣言(<?xml … ?>)は、ファイルの先頭に記入してください。"},
        {"Attribute", "属性が重複しています。"},
        {"Expected", "タグの書き方が正しくないか、使用できない文字([&] [<] など)があります。"},
        {"Unexpected", "タグの書き方が正しくないか、使用できない文字([&] [<] など)があります。"},
    };
    for (const auto& [beginning, message] : messages)
        if (error.startsWith(QLatin1String(beginning))) return message;
    // Also for an empty message: the result is never empty, and so a failed document never passes
    // for a good one.
    return "XMLの構文が正しくありません。(" + error + ')';
}

} // namespace

QString decode(const QByteArray& content) {
    return decodeContent(content).text;
}

Loaded parse(const QByteArray& content) {
    const Decoded decoded = decodeContent(content);
    Loaded result;
    // Refused before parsing, because XML allows U+FFFD and the parser would accept it.
    if (decoded.damaged) {
        const QString before =
            decoded.text.first(qMax<qsizetype>(decoded.text.indexOf(QChar::ReplacementCharacter), 0));
        result.error = "文字コードの正しくない文字があります。";
        result.line = int(before.count('\n')) + 1;
        result.column = int(before.size() - before.lastIndexOf('\n'));
        return result;
    }
    // Entities that lie outside are never fetched: the parser has no resolver.
    if (result.document.setContent(decoded.text)) return result;
    QXmlStreamReader reader(decoded.text); // which says the same of a fault in every version of Qt
    // setContent doesn't look at namespaces either; otherwise an undeclared prefix could be
    // reported in place of the real fault.
    reader.setNamespaceProcessing(false);
    while (!reader.atEnd())
        reader.readNext();
    result.error = explained(reader.errorString());
    result.line = int(reader.lineNumber());
    result.column = int(reader.columnNumber());
    return result;
}

Loaded load(const QString& path) {
    QFile file(path);
    if (FileAccess::openPlain(file)) return parse(file.readAll());
    Loaded result;
    result.error = "ファイルを開くことができません。";
    return result;
}

FileReader::FileReader(const QString& path) : m_file(path) {
    m_reader.setNamespaceProcessing(false);
    if (!FileAccess::openPlain(m_file)) return;
    // peek leaves the position at the start, so readPiece delivers these bytes again.
    const QByteArray head = m_file.peek(headSize);
    m_decoder = decoderFor(head);
    m_isShiftJis = !m_decoder && isDeclaredShiftJis(head);
}

// Whether CP932 text ends with the first of two bytes: what stands before a run of such bytes is whole.
static bool endsInHalf(const QByteArray& text) {
    const auto isLead = [](char c) {
        const uchar byte = uchar(c);
        return (byte > 0x80 && byte < 0xa0) || (byte >= 0xe0 && byte < 0xfd);
    };
    // An odd run leaves its last byte without a partner: 0x82 0xa0 0x83 ends in a run of one, thus
    // in half; 0x82 0xa0 0x83 0x83 in a run of two, thus whole.
    return (std::find_if_not(text.rbegin(), text.rend(), isLead) - text.rbegin()) % 2 != 0;
}

bool FileReader::readPiece() {
    constexpr qint64 pieceSize = 1 << 16;
    QByteArray piece = m_rest + m_file.read(pieceSize);
    if (piece.isEmpty()) return false;
    m_rest.clear();
    // A decoder keeps half characters itself; CP932 needs m_rest. At the end of the file nothing
    // can complete the half, so it stays in the piece.
    if (!m_decoder && !m_file.atEnd() && endsInHalf(piece)) {
        m_rest = piece.last(1);
        piece.chop(1);
    }
    m_reader.addData(m_decoder ? QString((*m_decoder)(piece)) : Text::fromCp932(piece));
    return true;
}

// The parser compares each attribute of an element with all others, and keeps a text until it is whole. So
// no single thing may take more than a few pieces.
QXmlStreamReader::TokenType FileReader::next() {
    constexpr int longest = 4;
    for (int pieces = 0;; ++pieces) {
        m_reader.readNext();
        // After a premature end the parser can go on once it gets more data. Five pieces of 64 KiB
        // in one call are the limit, unless the file is at its end.
        if (m_reader.error() != QXmlStreamReader::PrematureEndOfDocumentError) break;
        m_isTooLong = pieces > longest && !m_file.atEnd();
        if (m_isTooLong || !readPiece()) break;
    }
    return m_reader.tokenType();
}

QString FileReader::error() const {
    if (!m_file.isOpen()) return "ファイルを開くことができません。";
    // Comes before the parser's own error, which is then a premature end and would mislead.
    if (m_isTooLong) return "タグまたは文字列が長すぎます。";
    return m_reader.hasError() ? explained(m_reader.errorString()) : QString();
}

double FileReader::share() const {
    // Measures what is read, not what is parsed, so it moves by whole pieces. An empty file counts
    // as done.
    return m_file.size() > 0 ? double(m_file.pos()) / double(m_file.size()) : 1;
}

QString escaped(const QString& text) {
    QString result;
    result.reserve(text.size());
    // Both halves of a surrogate pair go over together, and i++ skips the second; a half alone is
    // dropped.
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (c == u'&')
            result += "&amp;";
        else if (c == u'<')
            result += "&lt;";
        else if (c == u'>')
            result += "&gt;";
        else if (c == u'"')
            result += "&quot;";
        else if (c.isHighSurrogate() && i + 1 < text.size() && text[i + 1].isLowSurrogate())
            result += QStringView(text).sliced(i++, 2);
        else if (!c.isSurrogate() && c < QChar(0xfffe) &&
                 (c >= u' ' || c == u'\t' || c == u'\n' || c == u'\r'))
            result += c;
    }
    return result;
}

// The rows of the code table that only Windows has.
static bool isVendorLead(uchar lead) {
    return lead == 0x87 || lead >= 0xed;
}

static bool hasVendorCharacter(const QByteArray& bytes) {
    for (qsizetype i = 0; i < bytes.size(); ++i) {
        const uchar byte = uchar(bytes[i]);
        if (isVendorLead(byte)) return true;
        // The second byte must be skipped: 0x83 0x87 is one ordinary character, though 0x87 alone
        // would look like a vendor lead.
        if ((byte > 0x80 && byte < 0xa0) || byte >= 0xe0) ++i;
    }
    return false;
}

QByteArray toShiftJis(const QString& text) {
    // Escaped first, so that the ampersands of the references added below stay as they are. No
    // half surrogate pair is left either, on which the length of 2 relies.
    const QString content = escaped(text);
    QByteArray bytes;
    if (Text::isCp932(content)) {
        bytes = Text::toCp932(content);
        if (!hasVendorCharacter(bytes)) return bytes;
        bytes.clear();
    }
    for (qsizetype i = 0; i < content.size();) {
        const qsizetype length = content[i].isHighSurrogate() ? 2 : 1;
        const QStringView character = QStringView(content).sliced(i, length);
        i += length;
        // ① is 0x87 0x40 in CP932, a vendor lead, so it becomes a reference with the number 9312
        // (U+2460).
        const QByteArray code = Text::toCp932(character);
        if (!code.isEmpty() && !isVendorLead(uchar(code[0])))
            bytes += code;
        else
            bytes += "&#" + QByteArray::number(uint(character.toUcs4().value(0))) + ';';
    }
    return bytes;
}

} // namespace Xml
