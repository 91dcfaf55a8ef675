/*
 * Hands out unused file numbers from a table of flags, one per number, and a position that only
 * moves forward. The folder is read on the first call of take or next, whichever comes first;
 * numbers from database columns can be added to the same flags.
 */
#include "FreeFileNumbers.h"

#include "Database.h"
#include "mdlLXCommon.h"

#include <QFile>

#include <algorithm>
#include <charconv>
#include <filesystem>

FreeFileNumbers::FreeFileNumbers(QString folder, QChar letter)
    : m_folder(std::move(folder)), m_letter(letter) {}

void FreeFileNumbers::readFolder() {
    // Number 0 counts as taken, which also makes the list non-empty: that marks the folder as read
    // and keeps take from calling back here.
    m_isTaken.assign(1, true);
    // A folder that can't be opened gives no entries, so it counts as empty.
    std::error_code noFolder;
    for (const auto& entry :
         std::filesystem::directory_iterator(QFile::encodeName(m_folder).toStdString(), noFolder)) {
        const std::string_view name =
            std::string_view(entry.path().native()).substr(entry.path().native().rfind('/') + 1);
        if (name.size() < 8 || (name.size() > 8 && name[8] != '.')) continue;
        if (QChar(name[0]).toUpper() != m_letter) continue;
        int number = 0;
        // All seven characters must be read: 0000012 gives 12, while 00012a4 stops at the letter
        // and is passed over.
        if (std::from_chars(&name[1], &name[8], number).ptr == &name[8]) take(number);
    }
}

void FreeFileNumbers::take(int number) {
    if (m_isTaken.empty()) readFolder();
    if (number < 0) return;
    if (size_t(number) >= m_isTaken.size()) m_isTaken.resize(size_t(number) + 1);
    m_isTaken[size_t(number)] = true;
}

void FreeFileNumbers::takeNamed(const Database& job, const QString& table, const QString& column, int below) {
    // Text that isn't a number becomes 0, which is taken anyway.
    for (Query row(job, QString("SELECT %1 FROM %2 WHERE %1 <> '' AND PicInfoID < ?").arg(column, table),
                   {below});
         row.next();)
        take(row.text(0).mid(1, 7).toInt());
}

void FreeFileNumbers::startAt(int number) {
    m_next = std::max(m_next, size_t(std::max(number, 1)));
}

int FreeFileNumbers::next() {
    if (m_isTaken.empty()) readFolder();
    // Numbers past the end of the list are free. With 1, 2 and 4 taken, the calls give 3, then 5,
    // then 6.
    while (m_next < m_isTaken.size() && m_isTaken[m_next])
        ++m_next;
    return int(m_next++);
}

QString FreeFileNumbers::nextPath(const QString& extension) {
    return m_folder + u'/' + mdlLXCommon::GetNumberedFileName(m_letter, next(), extension);
}
