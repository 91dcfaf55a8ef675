// The layouts that albums use: the four that ship with the programs, and those that the user has drawn. Each
// caller reads and holds its own.
#pragma once

#include "CDesignSheets.h"

class PageLayouts {
public:
    // In place of the number of a built-in layout, 1 to 4: one of the user's own, told by its key.
    static constexpr int UserLayout = -1;

    static QString builtInFile();
    static QString userFile();
    // The built-in ones are always there; a file of the user's that can't be read counts as empty, and
    // "damage" tells why.
    static PageLayouts load();

    CDesignSheets builtIn;
    CDesignSheets user;
    QString damage;

    // The layout of an album's page. One that is gone is replaced by the built-in one for three photos.
    CDesignSheet GetLayoutSheet(int id, const QString& key) const;
    // As the page is shown and printed. Built-in layouts have their captions at the right: they are mirrored
    // when the user wants them at the left. "mirrorEven" turns every layout round on even pages.
    CDesignSheet GetPageSheet(int id, const QString& key, int pageNumber, bool captionsLeft,
                              bool mirrorEven) const;
    // How many photos a page holds. Without such a layout, id and key become those for new albums.
    int GetLayoutCapacity(int& id, QString& key) const;

    // Left and right exchanged: captions change sides. Photos of one size that stand side by side keep their
    // order.
    static CDesignSheet mirrored(CDesignSheet sheet);

private:
    const CDesignSheet* find(int id, const QString& key) const;
};
