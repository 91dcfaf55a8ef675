// A job through three months in fast motion. Two people take photos in, describe, exchange, move and delete
// them, and number them anew; the album, its captions and the labels are made early. What was meant is kept
// apart, and must stand on three media, in the album and on the label, word for word.
#include "AlbumCanvas.h"
#include "BatchChange.h"
#include "CreateUnit.h"
#include "DeletePhotos.h"
#include "DiscPrompts.h"
#include "Exif.h"
#include "FlexGrid.h"
#include "FolderPane.h"
#include "InstallFolder.h"
#include "ItemBox.h"
#include "JobFolders.h"
#include "JobSettings.h"
#include "Messages.h"
#include "OpenAlbum.h"
#include "PageLayouts.h"
#include "PhotoFiles.h"
#include "PhotoFolders.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "Progress.h"
#include "RichText.h"
#include "Told.h"
#include "TwoPeople.h"
#include "basDataFileIO.h"
#include "basDesignFileIO.h"
#include "basRegCtrlEx.h"
#include "frmAlbumEdit.h"
#include "frmCommentEditTools.h"
#include "frmPicInfo.h"
#include "mdlAlbumMain.h"
#include "mdlLX6App.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"
#include "mdlRenameFiles.h"

#include <QCryptographicHash>
#include <QDir>
#include <QDomDocument>
#include <QInputMethodEvent>
#include <QRandomGenerator>
#include <QTabBar>
#include <QTest>

#include <algorithm>

namespace {

// Every word is written once, so a word in the wrong place tells where it came from: 題12 is a title, 所13 a
// place, 値14 an item of measured values, 区15 a folder.
struct Meant {
    // Only the number is kept; the folder's word is looked up in m_folderNames when needed, so
    // renameFolder() has no photo to change.
    int folder = 0;
    QString title, place, value;
    QDate day;
    // While a flag is true, exchange() lets the new file's title or day replace the one here.
    // Typing or correcting one clears its flag, and only an undo in describeInList() can set the
    // title's flag again.
    bool hasFilesTitle = true, hasFilesDay = true; // nobody has written another one
    bool isDelivered = true, isInAlbum = false;
    // Empty as long as the caption follows the photo's data; printAlbum() then expects the words
    // of meantOn() instead.
    QString caption{}; // of the user's own, as he left it
};

using Picture = QByteArray; // by which a photo is known, whatever its number

// Reduces a text to its distinct words and dates in sorted order, so layout, order and repetition
// do not count when two texts are compared. "所13 題12 2026-04-05 題12" becomes "2026-04-05 所13 題12".
// A date without hyphens is not found.
QString wordsIn(const QString& text) {
    static const QRegularExpression word("[題所値区説][0-9]+|[0-9]{4}-[0-9]{2}-[0-9]{2}");
    QStringList words;
    for (const auto& found : word.globalMatch(text))
        if (!words.contains(found.captured())) words << found.captured();
    words.sort();
    return words.join(' ');
}

// The hash covers the whole file, so a photo is found again only as long as its file is kept byte
// for byte. A file that cannot be opened gives an empty key, which belongs to no photo that was
// taken in.
Picture pictureIn(const QString& path) {
    QFile file(path);
    return file.open(QFile::ReadOnly) ? QCryptographicHash::hash(file.readAll(), QCryptographicHash::Sha1)
                                      : Picture();
}

} // namespace

// Each step changes the job, through her window (m_main) or his connection (m_other), and enters
// the same change in m_meant. After each month printAlbum() and deliver() read the job back and
// compare it with m_meant. A new step must therefore keep both sides equal, or the comparison
// fails far from its cause; m_steps then tells what was done before.
class tst_ThreeMonths : public QObject, TwoPeople { // she has the main window
    Q_OBJECT

    QStringList m_told;
    // Has to stand below m_told: members are initialised in the order of their declaration, and
    // agreeing() is handed that list.
    Messages::Answers m_answers{agreeing(m_told)};
    std::unique_ptr<SampleJob> m_sample;
    QTemporaryDir m_files;
    QRandomGenerator m_random;
    int m_album = 0;
    int m_count = 0; // of words and pictures
    QList<int> m_folders;
    QHash<int, QString> m_folderNames;
    // A picture is in m_meant or, once thrown away, in m_dustbin; deleted for good, it is in
    // neither. The key changes only when exchange() gives the photo another file.
    QHash<Picture, Meant> m_meant, m_dustbin;
    QStringList m_steps;

    ProjectDatabase& job() { return m_main->session.database(); }
    // All kinds share one count, and pictures use it up as well. The four folders are 区1 to 区4,
    // the first photo is 題5, its picture takes 6, and the next title is 題7.
    QString newWord(const char* kind) { return kind + QString::number(++m_count); }
    template <typename List>
    auto anyOf(const List& list) {
        // The list must not be empty, since an element is taken in any case.
        return list[m_random.bounded(int(list.size()))];
    }
    // From 1 April to 29 June 2026. Unlike the words, a day can come up for several photos.
    QDate newDay() { return QDate(2026, 4, 1).addDays(m_random.bounded(90)); }
    Picture anyPicture() {
        QList<Picture> pictures = m_meant.keys();
        // The order of keys in a QHash differs from one run to the next. Without sorting, the same
        // seed would pick other photos and a failure could not be repeated.
        std::ranges::sort(pictures);
        return anyOf(pictures);
    }
    // The number is looked up afresh by hashing the files, because renumbering and deleting can
    // give a number to another photo. The result is 0 if no photo has this picture.
    int photoOf(const Picture& picture) {
        for (Query row(m_other->RequireConnection(), "SELECT PicInfoID, PicFileName FROM tPicInfo");
             row.next();)
            if (pictureIn(m_other->GetPicFolder() + '/' + row.text(1)) == picture) return row.number(0);
        return 0;
    }
    void note(const QString& step) { m_steps << step; }

    // As a camera leaves it, named by somebody who is tidy.
    QString newFile(const QString& title, const QDate& day) {
        // After the import the photo is expected to have the file's base name as its title and the
        // Exif date as its day; takeIn() and exchange() enter both as meant.
        const QString path = m_files.filePath(title + ".JPG");
        // The count goes into the size, so no two pictures have the same bytes: with count 6 it is
        // 70 by 48. Two equal files would share one entry in m_meant.
        SampleJob::writeJpeg(path, {64 + ++m_count, 48});
        if (!Exif::writeDates(path, {.DateTimeOriginal = QDateTime(day, {10, 0})})) qFatal("no day");
        return path;
    }

    // --- what they do -----------------------------------------------------------------------------------

    void takeIn() {
        Meant photo{.folder = anyOf(m_folders), .title = newWord("題"), .day = newDay()};
        const QString file = newFile(photo.title, photo.day);
        m_meant[pictureIn(file)] = photo;
        NoProgress progress;
        const auto outcome =
            PhotoImport::run(*m_other, {file}, photo.folder, PhotoImport::Kind::Photo, progress);
        QCOMPARE(outcome.photos.size(), 1);
        note(QString("%1 comes as %2").arg(photo.title).arg(outcome.photos[0]));
    }

    // In its folder, in the main window.
    int show(const Picture& picture) {
        // She catches up with his changes before the folder is chosen, as he may have moved or
        // renumbered the photo since. The picture must be in m_meant already, because operator[]
        // would quietly add an empty entry for an unknown one.
        m_main->session.followOthers();
        m_main->folders->select(m_meant[picture].folder);
        return photoOf(picture);
    }

    // Sends the text as an input method commits it, in one piece, to whatever has the focus. The
    // caller has to set the focus first, and to select the old text if it is to be replaced.
    static void type(const QString& text) {
        QInputMethodEvent event;
        event.setCommitString(text);
        QApplication::sendEvent(QApplication::focusWidget(), &event);
    }

    // In 写真情報, then on to another photo or out of the window.
    void describe() {
        const Picture picture = anyPicture();
        Meant& photo = m_meant[picture];
        const int id = show(picture);
        m_main->photos->select({id});
        auto* window = m_main->findChild<frmPicInfo*>();
        window->show();
        window->activateWindow();
        QVERIFY(QTest::qWaitForWindowActive(window));
        window->follow(m_main->photos->photos(), {id}, true);
        QCoreApplication::processEvents(); // nobody types faster than the window shows it
        // Typing before the window has arrived at this photo would put the word into another one.
        QTRY_COMPARE(window->photo(), id);

        // Gives the text back, so that the same word is typed and entered as meant in one
        // statement.
        const auto write = [&](const char* field, const QString& text) {
            auto* box = window->findChild<ItemBox*>(field);
            box->setFocus();
            box->selectAll();
            type(text);
            return text;
        };
        // One time in four the title, one in four the place, otherwise the table.
        switch (m_random.bounded(4)) {
        case 0:
            photo.title = write("rtfPicFileTitle", newWord("題"));
            photo.hasFilesTitle = false;
            break;
        case 1:
            photo.place = write("rtfPlace", newWord("所"));
            break;
        default: { // the table; at times a look at the text that is made of it
            auto* tabs = window->findChild<QTabBar*>("tabKanriTabs");
            auto* grid = window->findChild<FlexGrid*>("vfaGrid");
            grid->setFocus();
            grid->setCurrentCell(1, 1);
            grid->startEdit(photo.value = newWord("値"));
            grid->endEdit();
            // Going to the other tab and back must leave the new value as it was typed.
            if (m_random.bounded(2)) {
                tabs->setCurrentIndex(1);
                tabs->setCurrentIndex(0);
            }
        }
        }
        note(QString("%1 is %2 %3 %4").arg(id).arg(photo.title, photo.place, photo.value));
        // What was typed must be kept on both ways out: when the window goes on to another photo,
        // and when it is closed straight away.
        if (m_random.bounded(2))
            QTest::keyClick(QApplication::focusWidget(), Qt::Key_PageDown, Qt::ControlModifier);
        window->close();
    }

    // In the list. She may take it back; what he has corrected by then stays.
    void describeInList() {
        const Picture picture = anyPicture();
        Meant& photo = m_meant[picture];
        const int id = show(picture);
        m_main->photos->setViewMode(PhotoPane::Details);
        m_main->activateWindow();
        QTRY_COMPARE(QApplication::activeWindow(), m_main.get());
        PhotoTable* table = m_main->photos->table();
        const bool isTitle = m_random.bounded(2);
        int column = 0;
        // The column is found by its item, not by a fixed position. Columns without an item are
        // passed over; title and place must both be among the columns, for nothing else ends the
        // search.
        while (!table->itemOf(column) ||
               table->itemOf(column)->item != (isTitle ? PhotoItem::PicFileTitle : PhotoItem::Place))
            ++column;
        // Refers into m_meant, so the typed word, the undone one and his correction all arrive
        // there. Nothing may be added to m_meant while the reference is in use, as that can move
        // the entries.
        QString& text = isTitle ? photo.title : photo.place;
        const QString before = text;
        table->setFocus();
        table->setCurrentCell(table->rowOf(id), column);
        table->startEdit(text = newWord(isTitle ? "題" : "所"));
        table->endEdit();
        note(QString("%1 in the list: %2").arg(id).arg(text));
        // Typing a title clears the flag, typing a place leaves it as it was. The former value is
        // kept for the undo: a photo that still had its file's title gets true back.
        const bool wasFiles = std::exchange(photo.hasFilesTitle, photo.hasFilesTitle && !isTitle);
        const int next = m_random.bounded(4);
        if (next == 0) {
            m_main->commands.run("EDIT_UNDO");
            text = before;
            photo.hasFilesTitle = wasFiles;
            note("she takes it back");
        } else if (next == 1) {
            // He changes the same item after her, so her undo must not bring the older word back.
            // If 題5 became 題20 by her and 題21 by him, 題21 stays, which is why text is not set to
            // before here.
            correct(picture, isTitle ? PhotoItem::PicFileTitle : PhotoItem::Place);
            m_main->commands.run("EDIT_UNDO");
            note("she wants hers back");
        }
    }

    // An item other than title and place is taken to be the day. The entry in m_meant is changed
    // first, then the same text is stored under the photo's present number.
    void correct(const Picture& picture, PhotoItem item) {
        Meant& photo = m_meant[picture];
        QString text;
        if (item == PhotoItem::PicFileTitle) {
            text = photo.title = newWord("題");
            photo.hasFilesTitle = false;
        } else if (item == PhotoItem::Place) {
            text = photo.place = newWord("所");
        } else {
            photo.day = newDay();
            photo.hasFilesDay = false;
            // The day is stored without hyphens, as 20260405, but expected on the medium as
            // 2026-04-05.
            text = photo.day.toString("yyyyMMdd");
        }
        const int id = photoOf(picture);
        QVERIFY(mdlLXDBPicInfoData::SetItem(*m_other, id, item, text));
        note(QString("%1 corrected by him: %2").arg(id).arg(text));
    }

    void exchange() {
        const Picture old = anyPicture();
        const int id = photoOf(old);
        // The entry is taken out under the old picture and put back under the new one, since the
        // photo is known by its content. The number stays, and so do folder, place, value, caption
        // and the album mark.
        Meant photo = m_meant.take(old);
        const QString title = newWord("題");
        const QDate day = newDay();
        const QString file = newFile(title, day);
        PhotoFiles::store(*m_other, {id}, {.file = file});
        // Only what still came from the old file gives way to the new one. A title somebody typed
        // stays, even though the new file has another name.
        if (photo.hasFilesTitle) photo.title = title;
        if (photo.hasFilesDay) photo.day = day;
        m_meant[pictureIn(file)] = photo;
        note(QString("%1 exchanged by %2 of %3").arg(id).arg(title, day.toString(Qt::ISODate)));
    }

    void move() {
        const Picture picture = anyPicture();
        Meant& photo = m_meant[picture];
        // This can be the folder the photo is in already; such a move must change nothing.
        photo.folder = anyOf(m_folders);
        PhotoFolders::MovePhotos(*m_other, {photoOf(picture)}, photo.folder);
        note(photo.title + " moved");
    }

    void toDustbin() {
        const Picture picture = anyPicture();
        PhotoFolders::MovePhotos(*m_other, {photoOf(picture)}, mdlLXConst::Dustbin);
        // All that was meant is kept, folder included: the album still shows the photo, and
        // fromDustbin() may need it back unchanged.
        m_dustbin[picture] = m_meant.take(picture);
        note(m_dustbin[picture].title + " thrown away");
    }

    void fromDustbin() {
        QList<Picture> pictures = m_dustbin.keys();
        std::ranges::sort(pictures);
        for (const Picture& picture : std::as_const(pictures)) {
            const int id = photoOf(picture);
            note(QString("%1 comes back or goes").arg(id));
            if (m_random.bounded(2)) {
                // No folder is passed. The photo has to return to the one it was thrown away from,
                // and deliver() finds out by the folder's word, which may have been renamed
                // meanwhile.
                PhotoFolders::RestorePhotos(*m_other, {id});
                m_meant[picture] = m_dustbin[picture];
            } else {
                DeletePhotos(*m_other, {id}, false); // its number is soon another photo's
            }
        }
        m_dustbin.clear();
    }

    void leaveOut() {
        const Picture picture = anyPicture();
        Meant& photo = m_meant[picture];
        // Turns the choice round each time, so a photo left out can be delivered again later. The
        // album takes no notice of this.
        photo.isDelivered = !photo.isDelivered;
        mdlLXDBPicInfoData::SetColumns(*m_other, photoOf(picture), {{"FlagsXMLExport", photo.isDelivered}});
        note(QString("%1 delivered: %2").arg(photo.title).arg(photo.isDelivered));
    }

    void describeFolder() {
        const int folder = anyOf(m_folders);
        const QString place = newWord("所");
        NoProgress progress;
        const QList<int> photos = JobFolders::GetFolderPhotoIDs(m_other->RequireConnection(), folder);
        // The photos come from the database, while the loop below goes by m_meant, so both must
        // agree on who is in the folder. In an empty folder there is nothing to change on either
        // side. Photos in the dustbin keep their place.
        if (!photos.isEmpty()) QVERIFY(BatchChange::run(*m_other, photos, {.place = place}, progress));
        for (Meant& photo : m_meant)
            if (photo.folder == folder) photo.place = place;
        note(QString("all in %1 are at %2").arg(m_folderNames[folder], place));
    }

    void renameFolder() {
        const int folder = anyOf(m_folders);
        // The new word is entered in m_folderNames within the call, and holds at once for all
        // photos that carry this folder's number.
        JobFolders::Rename(*m_other, folder, m_folderNames[folder] = newWord("区"));
        note("a folder is now " + m_folderNames[folder]);
    }

    void renumber() {
        const int id = photoOf(anyPicture());
        // The highest number counts photos in the dustbin too, so the new one is free. With 40 as
        // the highest it is 41, 42 or 43, which can leave gaps. Nothing in m_meant changes, as no
        // number is kept there.
        const int last = m_other->RequireConnection().number("SELECT max(PicInfoID) FROM tPicInfo");
        mdlRenameFiles::RenumberPhoto(*m_other, {id, last + 1 + int(m_random.bounded(3))});
        note(QString("%1 gets another number").arg(id));
    }

    void work(int steps) {
        while (steps-- > 0) {
            // The number of cases is the weight of a step: describe() has three chances in
            // fifteen, takeIn() and describeInList() two each, the others one.
            switch (m_random.bounded(15)) {
            case 0:
            case 1:
                takeIn();
                break;
            case 2:
            case 3:
            case 4:
                describe();
                break;
            case 5:
            case 6:
                describeInList();
                break;
            case 7:
                correct(anyPicture(), anyOf(QList{PhotoItem::PicFileTitle, PhotoItem::ShootDate}));
                break;
            case 8:
                exchange();
                break;
            case 9:
                move();
                break;
            case 10:
                // The dustbin fills up to three photos; the next time this step comes, all of them
                // are restored or deleted.
                m_dustbin.size() < 3 ? toDustbin() : fromDustbin();
                break;
            case 11:
                leaveOut();
                break;
            case 12:
                describeFolder();
                break;
            case 13:
                renameFolder();
                break;
            case 14:
                renumber();
                break;
            }
            // A failed check leaves only the method it stands in. Without this look the work would
            // go on with a job and an m_meant that no longer agree.
            if (QTest::currentTestFailed()) return;
        }
    }

    // One caption is only looked at as if to change it, the next one gets a word of her own.
    void makeAlbum() {
        AlbumInfo info;
        info.AlbumName = "検査用";
        m_album = mdlAlbumMain::AddAlbum(job(), info);
        QList<int> photos;
        for (const int folder : std::as_const(m_folders))
            photos += JobFolders::GetFolderPhotoIDs(job().RequireConnection(), folder);
        mdlAlbumMain::AddPhotosToAlbum(job(), m_album, photos);
        // Only the photos of this moment are marked. Those taken in later stay unmarked and must
        // not be found in the album.
        for (Meant& photo : m_meant)
            photo.isInAlbum = true;
        frmAlbumEdit editor(m_main->session, m_main.get());
        QVERIFY(editor.ShowAlbum(m_album));
        editor.activateWindow();
        QTRY_COMPARE(QApplication::activeWindow(), &editor);
        auto* tools = editor.findChild<frmCommentEditTools*>();
        // Slot 1 is opened for a caption of her own and left without a word typed, so its photo
        // gets no caption in m_meant and must go on following the data. Slot 2 gets a new word.
        for (const int slot : {1, 2}) {
            emit editor.canvas->captionWanted(slot);
            emit tools->ownChosen(true);
            if (slot == 2) type(newWord("説"));
            emit editor.canvas->pressed();
        }
        const CLayoutPic& own = *editor.album->slot(2);
        QCOMPARE(own.CommentMode, 0);
        const QString file = mdlLXDBPicInfoData::GetPicInfo(job(), own.PicInfoID).PicFullFileName;
        // Keeps all words the caption has now, not just the typed one. They must stay as they are
        // in the album, however the photo is changed or exchanged afterwards.
        m_meant[pictureIn(file)].caption = wordsIn(RichText::toPlain(own.CommentRTF));
        editor.close();
    }

    // --- what goes out ----------------------------------------------------------------------------------

    QString meantOn(const Meant& photo, bool withFolder) {
        // Has to have the very form wordsIn() gives: empty items dropped, the rest sorted and
        // joined by spaces. A photo in 区3 with title 題5, no place or value, of 5 April 2026 gives
        // "2026-04-05 区3 題5". Album captions are compared without the folder.
        QStringList words{withFolder ? m_folderNames[photo.folder] : QString(), photo.title, photo.place,
                          photo.value, photo.day.toString(Qt::ISODate)};
        words.removeAll({});
        words.sort();
        return words.join(' ');
    }

    void deliver() {
        const QTemporaryDir place;
        CreateUnit unit;
        unit.DatabaseFile = m_sample->databaseFile();
        unit.SaveFolder = place.filePath("medium");
        NoProgress progress;
        DiscPrompts nobody;
        const bool isWhole = unit.Export(progress, nobody);
        // The errors are written out before the check, because a failed QVERIFY leaves the method
        // at once.
        for (const auto& error : unit.ErrorLogs())
            qWarning("%s", qPrintable(error->ErrMessage));
        QVERIFY(isWhole);
        QFile file(unit.SaveFolder + '/' + unit.PathPhoto());
        QVERIFY(file.open(QFile::ReadOnly));
        QDomDocument document;
        QVERIFY(document.setContent(file.readAll()));
        // Each photo found on the medium is taken out of this copy. One that comes twice, or was
        // to be left out, is missing at contains(); one that was forgotten remains at the end.
        QHash<Picture, Meant> wanted = m_meant;
        wanted.removeIf([](auto photo) { return !photo->isDelivered; });
        const QDomNodeList photos = document.elementsByTagName("写真情報");
        for (int i = 0; i < photos.size(); ++i) {
            const QDomElement element = photos.at(i).toElement();
            const QString name = element.elementsByTagName("写真ファイル名").at(0).toElement().text();
            const Picture picture = pictureIn(unit.SaveFolder + "/PHOTO/PIC/" + name);
            QVERIFY2(wanted.contains(picture), qPrintable(name));
            // The whole element is searched, not single fields, so an outdated word left anywhere
            // in it shows up as well.
            QString text;
            QTextStream stream(&text);
            element.save(stream, 1);
            QCOMPARE(wordsIn(text), meantOn(wanted.take(picture), true));
        }
        QVERIFY(wanted.isEmpty());
    }

    void printAlbum() {
        int printed = 0;
        for (const CLayout2& page : mdlAlbumMain::LoadAlbumData(*m_other, m_album, PageLayouts::load()))
            for (const CLayoutPic& slot : page.LayoutPics) {
                const Picture picture = pictureIn(slot.PhotoFile);
                const bool isThrownAway = m_dustbin.contains(picture); // an album goes on showing it
                QVERIFY(isThrownAway || m_meant.contains(picture));
                // For a photo in the dustbin the words it had when it was thrown away are
                // expected.
                const Meant photo = (isThrownAway ? m_dustbin : m_meant)[picture];
                QCOMPARE(wordsIn(RichText::toPlain(slot.CommentRTF)),
                         photo.caption.isEmpty() ? meantOn(photo, false) : photo.caption);
                ++printed;
            }
        // The loop above cannot notice a photo that has dropped out, so the slots are counted too.
        // Photos deleted for good are in neither list and must have left the album.
        const auto count = [](const auto& photos) {
            return std::ranges::count_if(photos, &Meant::isInAlbum);
        };
        QCOMPARE(printed, count(m_meant) + count(m_dustbin));
    }

    // Opens the label as it was saved at the start and loads the job into it anew; the name now in
    // the job must win over the one saved with the label.
    QString worksNameOnLabel(const QByteArray& saved) {
        LabelStyle labels = basDesignFileIO::decode(saved);
        basDataFileIO::LoadLabelData(labels.data, *basDataFileIO::ReadJob(m_sample->folder()));
        return labels.data.KojiName.Value;
    }

private slots:
    void init() {
        InstallFolder::update(InstallFolder::shippedFolder(), mdlLX6App::GetUserPath());
        mdlLX6App::Reload();
        basRegCtrlEx::SaveAppSetting("Options", "AutoConvertNoMessage", 1);
        basRegCtrlEx::SaveAppSetting("Options", "GridToRtf", 1);
        m_sample = std::make_unique<SampleJob>();
        const int kind = m_sample->addFolder("施工状況写真");
        for (int i = 0; i < 4; ++i) {
            const QString name = newWord("区");
            m_folders << m_sample->addFolder(name, kind);
            m_folderNames[m_folders.last()] = name;
        }
        WriteStandardSettings(m_sample->database(), {.IndexC = 20, .Photo = 14});
        // The row has to exist, since the name is later changed by an UPDATE. This first name is
        // the one the label is saved with.
        m_sample->database().insert("tManageInfo", {{"KojiName", "古い工事名称"}});
        // Comes last, so that both find the folders and the standard in place when they open the
        // job.
        open(*m_sample);
    }
    void cleanup() {
        // The steps are written out only after a failure; they are the way to see what led to it.
        if (QTest::currentTestFailed())
            for (const QString& step : std::as_const(m_steps))
                qInfo("%s", qPrintable(step));
        leave();
    }

    void goesOutAsItWasMeant() {
        // Without SEED in the environment the seed is 0 and the run is the same each time; another
        // number gives another course of events.
        m_random.seed(qEnvironmentVariableIntValue("SEED"));
        for (int i = 0; i < 8; ++i)
            takeIn();
        LabelStyle labels;
        labels.data = basDataFileIO::SetDefaultLabelData();
        const auto record = basDataFileIO::ReadJob(m_sample->folder());
        basDataFileIO::LoadLabelData(labels.data, *record);
        basDataFileIO::UpdateFollowFlags(labels.data, *record);
        // Saved once, before any change of name, and used in all three months.
        const QByteArray saved = basDesignFileIO::encode(labels);
        makeAlbum();
        for (int month = 1; month <= 3 && !QTest::currentTestFailed(); ++month) {
            work(30);
            // Album and medium would only repeat a failure that has already happened in work().
            if (QTest::currentTestFailed()) return;
            const QString name = QString("護岸工事（%1 回変更）").arg(month);
            m_other->RequireConnection().execute("UPDATE tManageInfo SET KojiName = ?", {name});
            QCOMPARE(worksNameOnLabel(saved), name);
            printAlbum();
            deliver();
        }
    }
};

QTEST_MAIN(tst_ThreeMonths)
#include "tst_ThreeMonths.moc"
