/*
 * Notes, when it is made, the album captions that stand on their own, and the lines that captions
 * following their photos would have. When it is destroyed it works out these lines again and looks
 * for captions that still hold a line which has changed since. The albums of such captions are
 * named to the user. So an object has to be made before the write and destroyed after it.
 */
#include "OwnCaptions.h"

#include "Captions.h"
#include "Failure.h"
#include "JsonList.h"
#include "Notices.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "mdlAlbumMain.h"
#include "mdlLXDBPicInfoData.h"

#include <algorithm>

OwnCaptions::OwnCaptions(const ProjectDatabase& job, const QList<int>& photos) : m_job(job) {
    attempt([&] {
        // The photos go in as one JSON array, so a single bound value serves for any number of
        // them.
        Query row(job.RequireConnection(),
                  "SELECT AlbumID, PicInfoID, CommentRTF FROM tAlbumPics JOIN tPicInfo USING (PicInfoID) "
                  "WHERE CommentMode = 0 AND ifnull(SubID, 0) = 0 AND FlagsPrint1 <> 0 "
                  "AND PicInfoID IN (SELECT value FROM json_each(?))",
                  {jsonOf(photos)});
        while (row.next())
            m_captions << Caption{row.number(0), row.number(1), RichText::toPlain(row.text(2))};
        m_before = usualLines();
    });
}

OwnCaptions::~OwnCaptions() {
    // No exception may leave a destructor.
    attempt([this] {
        const QStringList albums = outdated();
        if (albums.isEmpty()) return;
        Notices::tell({"次のアルバムのコメントに、変更する前の文字が残っています。\n"
                       "自由に入力したコメントは、写真情報と一緒には変わりません。",
                       "写真情報", albums});
    });
}

OwnCaptions::Lines OwnCaptions::usualLines() const {
    Lines lines;
    QList<int> photos;
    for (const Caption& caption : m_captions)
        if (!photos.contains(caption.photo)) photos << caption.photo;
    if (photos.isEmpty()) return lines;
    Captions captions(Captions::Album);
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_job, photos))
        lines[photo.picid] = RichText::toPlain(captions.of(photo)).split("\r\n", Qt::SkipEmptyParts);
    return lines;
}

// Old words also stand within new ones, as "No.10" in "No.10+5".
static bool hasOldLine(QString caption, const QString& old, const QStringList& now) {
    // With "No.10" changed to "No.10+5", the caption "No.10+5 north" is cut to " north" and isn't
    // outdated, while "No.10 north" still is.
    for (const QString& line : now)
        if (line.contains(old)) caption.remove(line);
    return caption.contains(old);
}

QStringList OwnCaptions::outdated() const {
    QHash<int, QList<int>> photos; // by album
    const Lines now = usualLines();
    for (const Caption& caption : m_captions) {
        const QStringList lines = now[caption.photo];
        // A line that is still among the usual ones hasn't changed and isn't looked for.
        const bool hasOld = std::ranges::any_of(m_before[caption.photo], [&](const QString& line) {
            return !lines.contains(line) && hasOldLine(caption.text, line, lines);
        });
        if (hasOld) photos[caption.album] << caption.photo;
    }
    QStringList albums;
    for (const auto& [album, outdated] : photos.asKeyValueRange()) {
        const QList<int> shown = mdlAlbumMain::ShownPhotos(m_job, album); // not those that left its folder
        if (std::ranges::any_of(outdated, [&](int photo) { return shown.contains(photo); }))
            albums << mdlAlbumMain::NameOf(m_job, mdlAlbumMain::GetAlbumInfo(m_job, album).value());
    }
    return albums;
}
