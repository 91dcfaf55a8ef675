/*
 * Keeps the photos in order, with a hash from picid to position so that finding one needs no walk
 * through the list; whatever shifts photos has to end in number().
 */
#include "PicFiles.h"

PicFile* PicFiles::Add(int picid, int position) {
    if (m_positions.contains(picid)) return nullptr;
    if (position < 1 || position > Count()) position = Count() + 1;
    PicFile file;
    file.picid = picid;
    m_files.insert(position - 1, file);
    number(position);
    return Item(position);
}

PicFile* PicFiles::Item(int position) {
    return position >= 1 && position <= Count() ? &m_files[position - 1] : nullptr;
}

void PicFiles::Remove(int picid) {
    // Positions start at 1, so the 0 that take() gives for an absent id means not found.
    const int position = m_positions.take(picid);
    if (position == 0) return;
    m_files.removeAt(position - 1);
    number(position);
}

void PicFiles::number(int fromPosition) {
    for (int position = fromPosition; position <= Count(); ++position) {
        PicFile& file = m_files[position - 1];
        file.Index = position;
        m_positions[file.picid] = position;
    }
}
