// The fonts in which albums print their captions: of every item, its title and its content.
#pragma once

#include "CFont.h"

#include <QList>
#include <QStringList>

class ProjectDatabase;

struct AlbumFonts {
    // The items of captions, and the columns of the table of management values: in the order in which sets
    // keep them.
    static int count();
    static QStringList itemNames();
    static int fontNumber(int item); // in the settings

    QList<CFont> titles = QList<CFont>(count());
    QList<CFont> contents = QList<CFont>(count());

    static AlbumFonts load();
    void save() const;
    bool operator==(const AlbumFonts&) const = default;

    // A set of them under a name, as files keep it.
    QByteArray toFile(const QString& name) const;
    static AlbumFonts fromFile(const QByteArray& content); // throws when it isn't whole

    // Whether photos hold texts of the item that have fonts of their own.
    static bool isInPhotos(int item);
    // Gives the stored texts of all photos the fonts of these items, all or nothing. Whether letters are
    // struck through stays.
    void applyToPhotos(ProjectDatabase& job, const QList<int>& items) const;
};
