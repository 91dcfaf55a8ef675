// Several programs may have one job open. Each tells the others which photos, folders, albums and drawings it
// removes, since their numbers are soon given to new ones; and each looks, before it changes anything, what
// the others have done since its windows loaded. Until they load again nothing can be changed in the place of
// what is gone.
#pragma once

#include "Database.h"

#include <QList>

#include <functional>
#include <optional>

class JobChanges {
public:
    std::function<void()> whenFound; // others have written

    void start(const Database& job);
    void stop() { m_job = Database(); }

    // Begins a transaction that knows of all that others have written.
    void begin();
    void rollback();

    // Numbers that no longer mean what they meant.
    struct Gone {
        QList<int> photos;
        QList<int> folders;
    };
    // What others have done since it was last asked; nothing when they wrote nothing.
    std::optional<Gone> news();
    // The windows have loaded again since the last news.
    void seen();
    // For whoever gives the job away for a while: the last change until then, and what it took since.
    static int last(const Database& job);
    static Gone since(const Database& job, int change);
    // Whether others have deleted the photo, or given it another number, and the windows don't know yet.
    static bool isPhotoGone(const Database& job, int photo);

    // A mark that a transaction leaves for whoever must know, after a sudden death of the program, whether it
    // was committed, or the server after a lost answer.
    static void leaveMark(const Database& job, int mark);
    static bool hasMark(const Database& job, int mark);

    // Whoever stores the pages of an album says so. By the version others see that theirs is an older one.
    static void albumStored(const Database& job, int album);
    static int albumVersion(const Database& job, int album);

private:
    void look();

    Database m_job;
    int m_writer = 0; // this connection, in the eyes of others
    struct Seen {
        int version = 0; // of the file, when somebody else wrote last
        int change = 0;  // the last record of a change that was read
    };
    Seen m_seen, m_seenBefore; // now, and before the open transaction
    bool m_hasNews = false;
};
