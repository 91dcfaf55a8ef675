// The quick search: which photos have a text in one of the chosen items.
#pragma once

#include <QList>
#include <QString>

#include <span>

class Database;

struct QuickSearch {
    enum Target { AllFolders, FolderAndBelow, OneFolder };

    struct Item {
        const char* caption;
        enum Where { Photo, ValueTable, FolderNote, Drawing } where;
        const char* column;
        enum Kind { Text, Date, Flag } kind = Text;
        bool isUsual = false; // sought in unless the user chooses others
    };
    static std::span<const Item> items();

    QString text;
    Target target = OneFolder;
    QList<int> chosen; // positions in items()
    bool operator==(const QuickSearch&) const = default;

    // Each photo once: by folder, then by what it was found in, then by its place in the folder. Throws.
    QList<int> find(const Database& job, int folder) const;
};
