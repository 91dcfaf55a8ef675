// The album that is open in the editor, as the job holds it: loads and writes it, and knows whether it is
// still there, whose version is stored, and what others have done since. Without it an open album is only
// pages in memory (OpenAlbum). Functions throw.
#pragma once

#include "AlbumEdits.h"
#include "Captions.h"
#include "mdlAlbumMain.h"

#include <QSet>

#include <functional>
#include <optional>

class StoredAlbum {
public:
    using Slots = AlbumEdits::Slots;

    explicit StoredAlbum(ProjectDatabase& job) : m_job(job) {}

    const AlbumInfo& info() const { return m_info; } // without a number when none is open
    void readInfo();
    void close();

    // "isStored" tells whether the job holds the album just as the pages show it: photos may have come or
    // gone since it was written.
    CLayouts2 load(int album, const PageLayouts& layouts, bool& isStored);

    bool isThere() const;
    // Whether nobody else has stored it since it was loaded or written here.
    bool isNewest() const;

    enum class Outcome {
        Written,
        Gone,
        Replaced, // by another program: its version stays
        Behind    // others have written what the pages don't show yet: see upToDate
    };
    Outcome write(const CLayouts2& pages, const PageLayouts& layouts);
    // The next "write" takes the place of the version that the last one has found.
    void replaceTheirs() { m_version = m_found; }

    // Photos that aren't printed now, or lie elsewhere, leave the pages. Their slots wait, with captions and
    // looks: "before" are all slots as they stood until then, "now" those that stay.
    Slots withWaiting(const Slots& all) const;
    void setWaiting(const Slots& before, const Slots& now);
    void changeWaiting(const std::function<void(SlotStyles&)>& change);
    // Slots as their photos are now: all of them, or only some.
    Slots upToDate(const Slots& all, const std::optional<QSet<int>>& photos);
    void followNumbers(const QHash<int, int>& numbers);

    // A print changes nothing, and a large album takes long to load: whether the job came back from a library
    // just as it was when the album was last in line with it.
    void lend();
    bool isBackUnchanged();

    // Whether they show the same photos and drawings.
    static bool areSame(const Slots& a, const Slots& b);

private:
    // What an album is made of, besides its layouts.
    struct Sources {
        quint32 changes; // of the job's file
        Captions captions;
        bool operator==(const Sources&) const = default;
    };
    int writesOfOthers() const;
    std::optional<Sources> sources() const;

    ProjectDatabase& m_job;
    AlbumInfo m_info;
    int m_version = 0; // of the stored album that stands on the pages, or did before they were edited
    int m_found = 0;   // the one that was stored at the last attempt to write
    QSet<int> m_waiting;
    Slots m_withWaiting;           // all slots, as they stood when the last one left
    int m_knownWrites = 0;         // of others, which the pages follow
    std::optional<Sources> m_lent; // as the job was when a library got it
};
