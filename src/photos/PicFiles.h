// The photos that the main window shows: a folder or a page of search results, in order, each photo once.
#pragma once

#include <QHash>
#include <QList>
#include <QStringList>

struct PicFile {
    int picid = 0;
    int Index = 0; // its place in the list, from 1
    QString FileName;
    QStringList Caption;
    int Rotate = 0;           // quarter turns, clockwise
    bool TmkLinkData = false; // linked with an as-built system
    bool DraEnabled = false;  // has reference drawings
    bool KeyFlags = false;
    bool PresentFlags = false;
    int Viewflag = 0; // in the viewer: 1 checked, 2 failed
};

// What it returns stays valid until a photo is added or removed.
class PicFiles {
public:
    // Before the photo at the position; at the end for any position that isn't taken. Nothing when the photo
    // is in the list already.
    PicFile* Add(int picid, int position = 0);
    // Nothing when there is no such photo.
    PicFile* Item(int position);
    PicFile* Find(int picid) { return Item(m_positions.value(picid)); }
    void Remove(int picid);
    void Clear() { *this = {}; }
    int Count() const { return int(m_files.size()); }

    auto begin() const { return m_files.begin(); }
    auto end() const { return m_files.end(); }

private:
    void number(int fromPosition);

    QList<PicFile> m_files;
    QHash<int, int> m_positions; // by id
};
