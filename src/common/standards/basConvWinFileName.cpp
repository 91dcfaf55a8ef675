/*
 * Drops what Windows refuses in a name, then cuts, then trims, so that blanks laid bare by the cut
 * go too.
 */
#include "basConvWinFileName.h"

QString basConvWinFileName::ConvertWinFileName(const QString& text, int maxLength) {
    QString name;
    for (const QChar c : text)
        if (c >= u' ' && !QStringView(u"\\/:*?\"<>|").contains(c)) name += c;
    if (maxLength > 0) {
        // A surrogate pair counts as two here; a cut between its halves would leave half a
        // character, so the whole pair goes.
        if (name.size() > maxLength && name[maxLength - 1].isHighSurrogate()) --maxLength;
        name.truncate(maxLength);
    }
    return name.trimmed();
}
