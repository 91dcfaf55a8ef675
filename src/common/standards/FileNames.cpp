/*
 * Finds what is wrong with a file or folder name, and makes usable names from free text. faults()
 * collects the messages of five independent checks and changes nothing. made() alters the text
 * instead, madeAmong() also keeps the result apart from names already taken, and both rely on
 * fitting() for the length, counted in UTF-8 bytes.
 */
#include "FileNames.h"

#include "Text.h"
#include "mdlStrConvMain.h"

#include <QRegularExpression>

namespace {

// The run of a character at the beginning or the end of the name.
QString runOf(QChar character, const QString& name, bool atEnd) {
    qsizetype length = 0;
    while (length < name.size() && name[atEnd ? name.size() - 1 - length : length] == character)
        ++length;
    return QString(length, character);
}

QString faultOfMarks(const QString& name, bool isDelivery) {
    static const QRegularExpression marks(R"([<>:"/\\|?*])");
    if (!name.contains(marks)) return {};
    return QString(isDelivery ? "" : "  ") +
           "『 < > : \" / \\ | ? *  』は、フォルダ名(ファイル名)に使用できません。";
}

// Reports one fault at most: dots at the beginning hide those at the end. In the wording of a
// delivery the message quotes as many dots as the whole name has, so two for 『.a.b』, where the
// other wording quotes the one in front.
QString faultOfDots(const QString& name, bool isDelivery) {
    const QString what = isDelivery ? "フォルダ名(ファイル名)" : "フォルダ名";
    const QString all(name.count(u'.'), u'.');
    if (const QString dots = runOf(u'.', name, false); !dots.isEmpty())
        return dots == name
                   ? QString("%1に『%2』は使用できません。").arg(what, name)
                   : QString("%1の先頭には『%2』は使用できません。").arg(what, isDelivery ? all : dots);
    if (!name.endsWith(u'.')) return {};
    return isDelivery ? QString("%1の末尾には%2は使用できません。").arg(what, all)
                      : QString("%1末尾には%2は使用できません。").arg(what, runOf(u'.', name, true));
}

QString faultOfBlanks(const QString& name, bool isDelivery) {
    const QString what = isDelivery ? "フォルダ名(ファイル名)" : "フォルダ名";
    const QString blanks = runOf(u' ', name, false);
    if (!blanks.isEmpty())
        return what + (blanks == name ? "に" : "の先頭には") + "スペース(半角)は使用できません。";
    return name.endsWith(u' ') ? what + "の末尾にはスペース(半角)は使用できません。" : QString();
}

QString faultOfDevices(const QString& name) {
    // Anchored at both ends, so CONTROL passes.
    static const QRegularExpression devices("^(CON|PRN|AUX|NUL|COM[1-9]|LPT[1-9])$");
    return name.contains(devices) ? QString("『%1』はフォルダ名に使用できません。").arg(name) : QString();
}

QString faultOfControls(const QString& name) {
    static const QRegularExpression controls("\\p{Cc}");
    return name.contains(controls) ? "改行やタブは、フォルダ名(ファイル名)に使用できません。" : QString();
}

// Names with one key are one name to some system: old discs tell neither cases nor widths apart.
QString keyOf(const QString& name) {
    // ＡＢＣ and abc both give abc.
    return name.normalized(QString::NormalizationForm_KC).toCaseFolded();
}

} // namespace

QStringList FileNames::faults(const QString& name, Wording wording) {
    const bool isDelivery = wording == Wording::OfDelivery;
    QStringList faults{faultOfMarks(name, isDelivery), faultOfDots(name, isDelivery),
                       faultOfBlanks(name, isDelivery), faultOfDevices(name), faultOfControls(name)};
    // A check without a fault returns an empty string; these go, and the order of the checks
    // remains.
    faults.removeAll(QString());
    return faults;
}

QString FileNames::made(const QString& text) {
    static const QRegularExpression edges("^[. ]+|[. ]+$"),
        devices("^(CON|PRN|AUX|NUL|COM[1-9]|LPT[1-9])(?=\\.|$)", QRegularExpression::CaseInsensitiveOption);
    // A list in Shift_JIS brings 〜 back as ～: the name has that form from the start.
    const QString listed = Text::fromCp932(Text::toCp932(mdlStrConvMain::ConvertFileName(text).text));
    QString name = fitting(listed);
    // Wide letters alone come back from a FAT disc as narrow ones, by some programs.
    static const QRegularExpression plain("^[\\w ().-]+$");
    if (const QString narrow = Text::toNarrow(name); narrow.contains(plain)) name = narrow;
    // The edges go first, since a device name is recognised only at the very beginning. con.txt
    // becomes con_.txt. Nothing is left of a name that has only dots and blanks, for which
    // madeAmong has `otherwise`.
    return name.remove(edges).replace(devices, "\\1_");
}

// `taken` holds keys from keyOf, not names, and gets the new one; names that must differ have to
// share one set.
QString FileNames::madeAmong(QSet<QString>& taken, const QString& text, const QString& otherwise,
                             qsizetype most) {
    QString name = made(text);
    if (name.isEmpty()) name = otherwise;
    // Numbers are added to `first`, so they replace each other and don't pile up.
    const QString first = name = fitting(name, most);
    for (int number = 2; taken.contains(keyOf(name)); ++number) {
        const QString end = QString("(%1)").arg(number);
        // The number is ASCII, so its length is also its bytes. With most 10 and abcdefghij taken,
        // 7 bytes are left and the name is abcdefg(2).
        name = fitting(first, most - end.size()) + end;
    }
    taken << keyOf(name);
    return name;
}

QString FileNames::fitting(QString name, qsizetype most) {
    if (name.toUtf8().size() <= most) return name;
    const auto isTooLong = [&] { return name.toUtf8().size() > most; };
    // Drops whole characters, a surrogate pair as one, then any blanks or dots that the cut has
    // laid bare. 写真写真 has 12 bytes; with most 10 it loses one character and has 9. A name that
    // fits keeps its ending.
    while (!name.isEmpty() && (isTooLong() || name.back().isSpace() || name.back() == u'.'))
        name.chop(name.back().isLowSurrogate() ? 2 : 1);
    return name;
}
