/*
 * Reads a TECRIS file, in which the line number alone tells what a value means. The first 54 lines
 * are decoded from code page 932 and trimmed, then copied into a Karte, with CodeTexts turning
 * codes into names where needed. Nothing is returned when the file can't be opened or a date in it
 * can't be read.
 */
#include "TecrisFile.h"

#include "Text.h"

#include <QFile>

// "0300" is 3.0.0.
static QString versionOf(const QString& line) {
    if (line.isEmpty()) return line;
    // The number conversion drops the leading zero of the first two digits; the rest stays text,
    // so "0412" gives 4.1.2.
    return QString("%1.%2.%3").arg(line.left(2).toInt()).arg(line.mid(2, 1), line.mid(3));
}

std::optional<Karte> TecrisFile::ReadFile(const QString& path, const CodeTexts& codes) {
    QFile file(path);
    if (!file.open(QFile::ReadOnly)) return {};
    // One value a line; they count from 1.
    constexpr int lastLine = 54;
    QStringList lines;
    while (lines.size() < lastLine && !file.atEnd())
        lines << Text::fromCp932(file.readLine()).trimmed();
    // Takes numbers from 1. Beyond the end of a short file it gives an empty string, so missing
    // lines count as empty values.
    const auto line = [&lines](int number) { return lines.value(number - 1); };

    static constexpr std::pair<int, KarteText Karte::*> items[] = {
        {8, &Karte::Ji_entryno},      {14, &Karte::Ji_name},        {15, &Karte::Ji_code},
        {18, &Karte::Ji_haname},      {42, &Karte::Ji_gyomubunya1}, {43, &Karte::Ji_gyomubunya2},
        {44, &Karte::Ji_gyomubunya3}, {50, &Karte::Ji_gyomugaiyo},
    };
    Karte karte;
    for (const auto& [number, item] : items)
        (karte.*item).text = line(number);
    karte.SystemVersion.text = versionOf(line(10));
    if (!line(17).isEmpty()) codes.setTecrisOrderer(karte, line(17));
    for (const auto& [number, item] : {std::pair(30, &Karte::Ji_koki_s), std::pair(31, &Karte::Ji_koki_e)}) {
        if (line(number).isEmpty()) continue;
        (karte.*item).text = shownDate(line(number));
        // An empty date is fine and was skipped above, but one that is filled in and yields no
        // text rejects the whole file.
        if ((karte.*item).isEmpty()) return {};
    }

    // A name in the file says more than the one that its code has in our tables.
    const auto named = [&](int codeLine, KarteText (CodeTexts::*find)(const QString&) const) {
        // The name stands on the line after its code, so 32 means code 32 and name 33. The tables
        // are asked only when there is a code without a name.
        const QString code = line(codeLine), name = line(codeLine + 1);
        return !name.isEmpty() || code.isEmpty() ? KarteText{.text = name, .code = code}
                                                 : (codes.*find)(code);
    };
    karte.Ji_basho_s = named(32, &CodeTexts::place);
    karte.Ji_basho_name.text = karte.Ji_basho_s.text;
    karte.Ji_rosen1 = named(34, &CodeTexts::route);
    karte.Ji_rosen2 = named(36, &CodeTexts::route);
    QStringList routes{karte.Ji_rosen1.text, karte.Ji_rosen2.text};
    // Without this a single route would be joined with a stray comma, as "A," instead of "A".
    routes.removeAll(QString());
    // The joined text is as doubtful as its parts: one route found by its code is enough.
    karte.Ji_rosen = {.text = routes.join(','),
                      .isDoubtful = karte.Ji_rosen1.isDoubtful || karte.Ji_rosen2.isDoubtful};

    KarteText Karte::*const keywords[] = {&Karte::Ji_gyomukeyword1, &Karte::Ji_gyomukeyword2,
                                          &Karte::Ji_gyomukeyword3, &Karte::Ji_gyomukeyword4,
                                          &Karte::Ji_gyomukeyword5};
    for (int i = 0; i < 5; ++i)
        karte.*keywords[i] = codes.keyword(line(45 + i));
    karte.Ji_gyomunaiyo = codes.mainContent(line(54));
    return karte;
}
