// Albums as a job keeps them. All throw, and what changes several rows is one transaction: a job holds an
// album as it was or as it became.
#pragma once

#include "CLayouts2.h"

#include <QDateTime>
#include <QSet>

class PageLayouts;
class Captions;
class ProjectDatabase;
struct PicInfo3;

enum class AlbumMode { HandPicked, Folder, FolderTree };

struct AlbumInfo {
    int AlbumID = 0;
    QString AlbumName;
    QDateTime CreateDate;
    QDateTime AccessDate;
    QDateTime WriteDate;
    int PicCount = 0; // blank slots and drawings included
    int FolderID = 0; // whose photos the album gathers; 0: they are picked by hand
    AlbumMode Mode = AlbumMode::HandPicked;
    bool ExtractFlag = false; // only the representative photos
};

// What became of photos that were to go into an album.
struct AddedPhotos {
    int added = 0, known = 0, notPrinted = 0;
};

namespace mdlAlbumMain {

// --- the job's albums --------------------------------------------------------------------------------------

// By name, folder, mode and flag; fills in the rest. Returns the new id.
int AddAlbum(ProjectDatabase& job, AlbumInfo& album);
// The same four, of an album that exists.
void UpdateAlbumInfo(ProjectDatabase& job, AlbumInfo& album);
void DeleteAlbum(ProjectDatabase& job, int album);
std::optional<AlbumInfo> GetAlbumInfo(const ProjectDatabase& job, int album);
// What the user knows an album by: its name, or that of the folder whose photos it gathers.
QString NameOf(const ProjectDatabase& job, const AlbumInfo& album);
QList<int> GetHandPickedAlbumIDs(const ProjectDatabase& job); // in their order
// The names of those that print any of the photos, wherever these lie.
QStringList HandPickedAlbumsWith(const ProjectDatabase& job, const QList<int>& photos);
int FindFolderAlbum(const ProjectDatabase& job, int folder, AlbumMode mode); // 0: there is none
// At the end of a stored album. Photos that stand there already and those that albums don't print stay out.
AddedPhotos AddPhotosToAlbum(ProjectDatabase& job, int album, const QList<int>& photos);

// --- the pages of an album --------------------------------------------------------------------------------

// What is stored, brought up to date: without photos that are no longer printed or have left the album's
// folder, with those that came into it, and with all drawings that are printed. Writes nothing.
CLayouts2 LoadAlbumData(const ProjectDatabase& job, int album, const PageLayouts& layouts);
void SaveAlbumData(ProjectDatabase& job, int album, const CLayouts2& pages);
// With slots that stand on no page now: their photos aren't printed for a while, or lie in the dustbin or
// elsewhere, and find their places again.
void SaveAlbumData(ProjectDatabase& job, int album, const CLayouts2& pages, const QList<CLayoutPic>& all);
QList<CLayoutPic> StoredSlots(const ProjectDatabase& job, int album); // those, too
// Which of the photos that have left an album's pages may come back: all that the job still has.
QSet<int> WaitingPhotos(const ProjectDatabase& job, const QList<int>& photos);
// The photos of a stored album that don't wait, in its order.
QList<int> ShownPhotos(const ProjectDatabase& job, int album);
// For all slots of all albums.
void SetStyles(ProjectDatabase& job, Looks looks, const SlotStyles& styles);
// The same for the slots of an album that is open: as the photos are now, all of them or only some. What is
// new in the album's folder comes at the end.
QList<CLayoutPic> UpToDate(const ProjectDatabase& job, const AlbumInfo& album, const QList<CLayoutPic>& all,
                           const std::optional<QSet<int>>& photos = {});

// Deals the slots out to the pages again, each page as its layout says, and drops empty ones at the end.
// Pages that must be added get the layout, or that of the settings. Throws, and changes nothing, when no
// layout has room for a photo.
void Repaginate(CLayouts2& pages, const PageLayouts& layouts, const std::optional<LayoutChoice>& added = {});
// The same with other slots than those that stand there.
void FillPages(CLayouts2& pages, const QList<CLayoutPic>& all, const PageLayouts& layouts,
               const std::optional<LayoutChoice>& added = {});

// The slots of a photo: its own, and one for each of its drawings that albums print. The first takes looks
// and caption from a slot, but a caption that follows the photo's information is made anew. A drawing takes
// them from its slot among those given, else its looks from the photo's.
QList<CLayoutPic> SlotsOf(const PicInfo3& photo, const CLayoutPic& like, const QList<CLayoutPic>& drawings,
                          Captions& captions);
// Those of all photos in folders, in their order, but for some.
QList<CLayoutPic> SlotsOfFolders(const ProjectDatabase& job, const QList<int>& folders,
                                 bool representativeOnly, Captions& captions, const QList<int>& without = {});
// The folders whose photos the album gathers; none for one picked by hand.
QList<int> FoldersOf(const ProjectDatabase& job, const AlbumInfo& album);

// --- the order of the photo list --------------------------------------------------------------------------

// Whether the photos of a one-folder album stand in another order in their folder.
bool AlbumOrderDiffers(const ProjectDatabase& job, int album);
// Brings the folder into the album's order; false for any other album.
bool SortPhotosByAlbum(ProjectDatabase& job, int album);

// The drawing that stands beside a JPEG file under its name and can be read; else the file itself.
QString GetFigurePrintFile(const QString& path);

} // namespace mdlAlbumMain
