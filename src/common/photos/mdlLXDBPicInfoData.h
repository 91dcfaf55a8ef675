// The records of a job's photos. Changes are one transaction each, and false when there is no such photo.
// Without an open job questions answer nothing; any failure is thrown.
#pragma once

#include "PhotoItems.h"
#include "PicInfo3.h"

#include <QVariant>

class ProjectDatabase;

namespace mdlLXDBPicInfoData {

// The whole record. Its picid is 0 when there is no such photo.
PicInfo3 GetPicInfo(const ProjectDatabase& job, int id);
// Many in one pass, in the order of the ids, each once; those that don't exist are left out.
QList<PicInfo3> GetPicInfos(const ProjectDatabase& job, const QList<int>& ids);

bool ExistsPicInfo(const ProjectDatabase& job, int id);
int GetDraCount(const ProjectDatabase& job, int id);

// An item as text, a note with its lines. Items of drawings are those of the given one, from 1.
QString GetItem(const ProjectDatabase& job, int id, PhotoItem item, int drawing = 1);
QString GetItemRTF(const ProjectDatabase& job, int id, PhotoItem item, int drawing = 1);
// Without rich text a new one is made, in the font in which albums print the item. The shooting date goes the
// way of SetShootDate.
bool SetItem(ProjectDatabase& job, int id, PhotoItem item, const QString& text, const QString& rtf = {},
             int drawing = 1);

// Any other columns of the photo's row, or of that of one of its drawings.
QVariant GetColumn(const ProjectDatabase& job, int id, const QString& column);
bool SetColumns(ProjectDatabase& job, int id, const QList<std::pair<QString, QVariant>>& columns,
                int drawing = 0);
// The table of management values; a photo without one gets one.
bool SetKanriTable(ProjectDatabase& job, int id, const KanriTable& table);

// Brings the dates of the photo's file along, as the settings say.
bool SetShootDate(ProjectDatabase& job, int id, const QString& date);
// Does only that, for a date that was written with SetColumns. A file can't be rolled back: commit first.
void BringFileDateAlong(const ProjectDatabase& job, const QString& file, const QString& date);

// Clockwise for a positive number of quarter turns. Files stay as they are.
void TurnPhotos(ProjectDatabase& job, const QList<int>& ids, int quarterTurns);

} // namespace mdlLXDBPicInfoData
