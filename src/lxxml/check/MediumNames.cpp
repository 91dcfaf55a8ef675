/*
 * Tells whether a medium's file names can be trusted to show their real letter case, by searching
 * for one capital letter, and words the finding for a name that differs in case alone.
 */
#include "MediumNames.h"

#include <QDirIterator>

#include <algorithm>

static bool hasCapitals(const QString& name) {
    return std::ranges::any_of(name, [](QChar c) { return c >= u'A' && c <= u'Z'; });
}

MediumNames::MediumNames(const QString& folder)
    : m_haveCapitals(QFileInfo(folder).fileName() == u"PHOTO") { // a medium's own name isn't on it
    QDirIterator entry(folder, QDir::AllEntries | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
    // Stops at the first capital found, so a large medium is seldom walked to its end.
    while (!m_haveCapitals && entry.hasNext()) {
        entry.next();
        m_haveCapitals = hasCapitals(entry.fileName());
    }
}

QString MediumNames::fault(const QString& found, const QString& right) const {
    if (!m_haveCapitals || found == right || found.compare(right, Qt::CaseInsensitive) != 0) return {};
    return QString("'%1' の大文字・小文字が正しくありません。正しい名前は '%2' です。").arg(found, right);
}
