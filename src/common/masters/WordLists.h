// The lists of words that are offered for the fields of a job's record and of photos. They lie in two
// masters, KojiInfo and PicInfo; the user edits them in LXMSTED8.
#pragma once

#include "LXMSTED8.h"
#include "PhotoItems.h"
#include "basIMEMode.h"

#include <QStringList>

#include <span>

class Database;

using LXMSTED8::WordList;

struct WordListInfo {
    WordList list;
    const char* table;
    const char16_t* caption;
    TextRule rule; // for words that the user adds
    basIMEMode::Mode input;
    const char16_t* builtIn = nullptr; // words apart by blanks, to which the list can be reset

    QString captionText() const { return QString::fromUtf16(caption); }
    QStringList builtInWords() const;
    bool isOfJob() const { return int(list) / 100 == LXMSTED8::JobWords; } // else of photos
};

namespace WordLists {

std::span<const WordListInfo> all();
const WordListInfo& info(WordList list);

// In their order. Throws.
QStringList read(const Database& master, WordList list);

} // namespace WordLists
