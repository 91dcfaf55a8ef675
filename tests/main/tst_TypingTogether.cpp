// Two people work on one job at random. One types titles into the list, each in two halves, and ends them in
// every way; the other one does what he likes meanwhile, or the drive is away for a moment. Each text is
// found whole, and at its photo.
#include "DeletePhotos.h"
#include "FileAccess.h"
#include "FolderPane.h"
#include "JobFolders.h"
#include "Messages.h"
#include "PhotoFolders.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "ProgramTest.h"
#include "Progress.h"
#include "TwoPeople.h"
#include "mdlLXDBPicInfoData.h"

#include <QRandomGenerator>

// Plays two users of one job file: m_main is the window in which the titles are typed, m_other a
// second connection that changes the same rows behind its back. m_titles holds what the file must
// contain. Each helper of the other person that changes a title, or takes a photo in or out for
// good, updates it, so one comparison at the end of a round covers the whole table.
class tst_TypingTogether : public QObject, TwoPeople {
    Q_OBJECT

private:
    QStringList m_told;
    // Answers Yes where the message offers it and Ok otherwise, so no question stops a round. The
    // texts are kept because a title whose photo is gone must turn up in a message.
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        return message.buttons & QMessageBox::Yes ? QMessageBox::Yes : QMessageBox::Ok;
    }};
    std::unique_ptr<SampleJob> m_sample;
    QList<int> m_folders;
    // The photo number would not do as the key: after deletesForGood a new photo has the number of
    // the old one.
    QHash<QString, QString> m_titles; // by the place, which each photo has for itself
    // Every choice after seeding is drawn from here, the shuffle of the order included, so a seed
    // repeats the same sequence of actions.
    QRandomGenerator m_dice;
    QStringList m_story; // of the round, for whoever looks for a fault
    int m_count = 0;

    // Gives 0 to count - 1.
    int any(int count) { return int(m_dice.bounded(count)); }
    // An empty list gives 0: the bound is raised to 1, the index is 0, and value() returns the
    // default for a missing entry.
    int anyOf(const QList<int>& numbers) { return numbers.value(any(std::max<int>(1, int(numbers.size())))); }
    // Counts on through the whole run, so no two texts are equal and a title found at the wrong
    // photo can be told from the right one.
    QString nextText() { return QString("No.%1").arg(++m_count); }
    const Database& rows() { return m_other->RequireConnection(); }
    QString placeOf(int photo) {
        return rows().text("SELECT Place FROM tPicInfo WHERE PicInfoID = ?", {photo});
    }

    // --- the other one

    void typesElsewhere(int photo) {
        // The expectation changes together with the row, under the place the photo has now.
        m_titles[placeOf(photo)] = nextText();
        mdlLXDBPicInfoData::SetItem(*m_other, photo, PhotoItem::PicFileTitle, m_titles[placeOf(photo)]);
    }
    // The imported photo is given its own place and title by a plain UPDATE afterwards, for the
    // comparison needs a place no other photo has. The JPEG can go once the import has returned.
    void takesPhotoIn() {
        const QString place = "p" + nextText(), file = m_sample->folder() + '/' + place + ".JPG";
        SampleJob::writeJpeg(file, {96, 64}, 5);
        NoProgress progress;
        const auto taken =
            PhotoImport::run(*m_other, {file}, m_folders[0], PhotoImport::Kind::Photo, progress);
        m_titles[place] = nextText();
        QVERIFY(QFile::remove(file));
        rows().execute("UPDATE tPicInfo SET Place = ?, PicFileTitle = ? WHERE PicInfoID = ?",
                       {place, m_titles[place], taken.photos.value(0)});
    }
    // The place has to be read while the row still exists. Removing it from m_titles also tells
    // the test that a text typed for this photo can no longer be stored. The import that follows
    // puts a photo with another place under the freed number, where a text saved by number alone
    // would show up.
    void deletesForGood(int photo) {
        m_titles.remove(placeOf(photo));
        DeletePhotos(*m_other, {photo}, false);
        takesPhotoIn(); // it gets the number
    }
    void changesTheOrder() {
        QList<int> photos = JobFolders::GetFolderPhotoIDs(rows(), m_folders[0]);
        // Shuffled with m_dice rather than a generator of its own, so that the order too follows
        // from the seed.
        std::shuffle(photos.begin(), photos.end(), m_dice);
        PhotoFolders::OrderPhotos(rows(), m_folders[0], photos);
    }
    void deletesTheFolder() {
        NoProgress progress;
        // The numbers are collected before the folder goes; afterwards the photos are moved to the
        // new folder. Their titles stay as m_titles has them, and m_folders[0] is changed so that
        // later actions and the next round find the new folder.
        const QList<int> photos = JobFolders::GetFolderPhotoIDs(rows(), m_folders[0]);
        PhotoFolders::DeleteFolder(*m_other, m_folders[0], progress);
        m_folders[0] = JobFolders::Add(rows(), 0, nextText());
        PhotoFolders::MovePhotos(*m_other, photos, m_folders[0]);
    }
    // Closes the second connection, puts a copy in the place of the job file and opens it again.
    // The path and the content are the same, but the window is not told that another file now lies
    // there.
    void pullsTheDriveOut() {
        const QString file = m_other->GetDatabaseFile(), back = file + "-back";
        m_other->CloseProjectDatabase(false);
        Database::copyFile(file, back);
        QVERIFY(FileAccess::rename(back, file));
        QVERIFY(m_other->OpenProjectFile(file));
    }
    void doesSomething(int typedInto) {
        // The second connection first takes note of what the window has written, so that it does
        // not act on an old state.
        m_other->ChangesOfOthers();
        m_other->ChangesOfOthersSeen();
        const QList<int> photos = JobFolders::GetFolderPhotoIDs(rows(), m_folders[0]);
        const int photo = anyOf(photos);
        // Nine outcomes: 0 and 1 both type a title, 2 to 7 have one action each, and 8 falls to
        // the default. The photo being typed into is spared only a second title; it may be moved
        // or deleted like the others.
        const int what = any(9);
        m_story << QString("%1 with %2").arg(what).arg(placeOf(photo));
        switch (what) {
        case 0:
        case 1:
            if (photo != typedInto) typesElsewhere(photo);
            break;
        case 2:
            // With five photos one may go and four stay, so moving never empties the folder from
            // which the next round takes its photo. Below that the turn passes without a change.
            if (photos.size() > 4) PhotoFolders::MovePhotos(*m_other, {photo}, m_folders[1]);
            break;
        case 3:
            // Folder -1 takes deleted photos whose rows are kept, so m_titles still expects their
            // titles.
            if (photos.size() > 4) PhotoFolders::MovePhotos(*m_other, {photo}, -1);
            break;
        case 4:
            deletesForGood(photo);
            break;
        case 5:
            takesPhotoIn();
            break;
        case 6:
            changesTheOrder();
            break;
        case 7:
            deletesTheFolder();
            break;
        default:
            pullsTheDriveOut();
        }
        // The window learns of it, or only later.
        if (any(2)) {
            m_story << "seen";
            m_main->session.followOthers();
        }
        // Waits 0, 5 or 10 ms with the event loop running, so that pending work of the window can
        // fall between two actions.
        QTest::qWait(any(3) * 5);
    }

    // --- who types

    void keys(const QString& text) {
        // The keys go to the window and not to the table, so they reach whatever has the focus. If
        // an action of the other person took the focus from the open cell, the rest of the text
        // would be missing. Only Latin-1 letters can be sent this way.
        for (const QChar letter : text)
            QTest::keyClick(m_main->windowHandle(), letter.toLatin1());
    }
    // Leaves the cell by Return, Tab, a click on another row, a command or a change of folder; the
    // caller expects the text to be stored by each of them.
    void endsIt(const PhotoTable* table, int title) {
        const int how = any(5);
        m_story << QString("ends by %1").arg(how);
        switch (how) {
        case 0:
            return QTest::keyClick(m_main->windowHandle(), Qt::Key_Return);
        case 1:
            return QTest::keyClick(m_main->windowHandle(), Qt::Key_Tab);
        case 2: {
            const int count = table->rowCount() - table->fixedRows(), before = table->currentRow();
            // Picks any photo row but the current one. With one fixed row, 8 photos and row 3
            // current, the bracket gives 3 to 9, the remainder 3 to 7, 0 or 1, and the row 4 to 8,
            // 1 or 2.
            const int row = table->fixedRows() + (before - table->fixedRows() + 1 + any(count - 1)) % count;
            const QPoint place = table->cellRect(row, title).center();
            // The cell lies in coordinates of the viewport, while the click is sent to the window,
            // hence the mapping.
            return QTest::mouseClick(m_main->windowHandle(), Qt::LeftButton, {},
                                     table->viewport()->mapTo(m_main.get(), place));
        }
        case 3:
            return m_main->commands.run("EDIT_COPY");
        default:
            m_main->folders->select(m_folders[1]);
        }
    }

private slots:
    // Eight photos p0 to p7 with the titles t0 to t7 lie in the first folder; the second one
    // starts empty. The Details view is needed because the typing is done in its table.
    void init() {
        m_sample = std::make_unique<SampleJob>();
        m_folders = {m_sample->addFolder("土工"), m_sample->addFolder("舗装工")};
        for (int i = 0; i < 8; ++i) {
            const QString place = QString("p%1").arg(i);
            m_titles[place] = QString("t%1").arg(i);
            m_sample->addPhoto(m_folders[0], m_titles[place], {{"Place", place}});
        }
        open(*m_sample);
        m_main->photos->setViewMode(PhotoPane::Details);
    }
    void cleanup() {
        // Only a failed run prints the steps and messages of its last round; the seed stands at
        // the head of the story.
        if (QTest::currentTestFailed()) qWarning() << m_story << m_told;
        leave();
    }

    void eachTextIsFoundWholeAtItsPhoto() {
        // SEED repeats a run. Unset or 0, it gives way to a random seed from 1 to 999999, so 0
        // never stands for a seed. ROUNDS can only raise the number above 60.
        const int wanted = qEnvironmentVariableIntValue("SEED");
        const quint32 seed = wanted ? quint32(wanted) : QRandomGenerator::global()->bounded(1, 1000000);
        m_dice.seed(seed);
        const int rounds = std::max(60, qEnvironmentVariableIntValue("ROUNDS"));
        PhotoTable* table = m_main->photos->table();
        for (int round = 0; round < rounds; ++round) {
            m_main->session.followOthers();
            m_main->folders->select(m_folders[0]);
            // The photo is chosen from what the window shows, after it has followed the others and
            // the folder was selected again, which may have a new number by now.
            const int photo = anyOf(m_main->photos->photos()), title = table->columnOf(11);
            const QString place = placeOf(photo), text = nextText() + "+55";
            m_told.clear();
            m_story = {QString("seed %1, round %2, %3 gets %4").arg(seed).arg(round).arg(place, text)};
            table->setFocus();
            table->setCurrentCell(table->rowOf(photo), title);
            // The first four characters open the cell, the rest follows after the interruptions:
            // "No.12+55" is typed as "No.1" and "2+55". A half that is lost or stored alone shows
            // in the comparison.
            keys(text.first(4));
            for (int i = any(3); i > 0; --i)
                doesSomething(photo);
            keys(text.sliced(4));
            endsIt(table, title);
            QTest::qWait(1);
            QVERIFY(!table->isEditing());
            // If the place is still expected, the photo exists, wherever it lies now, and must
            // have the text. If not, it was deleted for good, and the first message has to end
            // with the text so that the user does not lose it.
            if (m_titles.contains(place))
                m_titles[place] = text;
            else
                QVERIFY(m_told.value(0).endsWith(text));

            QHash<QString, QString> stored;
            // Reads the whole table, deleted and moved photos included, so a text that landed at a
            // second photo is found as well.
            for (Query row(rows(), "SELECT Place, PicFileTitle FROM tPicInfo"); row.next();)
                stored[row.text(0)] = row.text(1);
            QCOMPARE(stored, m_titles);
        }
    }

    // Who writes one title after the other looks at his notes: the one for a photo that has just been deleted
    // goes with it, and the next one to the next photo.
    void theRowOfADeletedPhotoIsPassed() {
        m_main->folders->select(m_folders[0]);
        PhotoTable* table = m_main->photos->table();
        const QList<int> photos = m_main->photos->photos();
        // Opens the title at index from with an "x", lets the other person delete the photo at
        // index deleted, then types the text, with a tab or line feed standing for its key. Both
        // are indexes into the list taken at the start, which does not shrink.
        const auto writeOn = [&](int from, int deleted, const QString& text) {
            table->setFocus();
            table->setCurrentCell(table->rowOf(photos[from]), table->columnOf(11));
            keys("x");
            PhotoFolders::MovePhotos(*m_other, {photos[deleted]}, -1);
            for (const QChar letter : text) {
                if (letter == '\t' || letter == '\n')
                    QTest::keyClick(m_main->windowHandle(), letter == '\t' ? Qt::Key_Tab : Qt::Key_Return);
                else
                    keys(letter);
                // The window follows after each key, so the deleted row may disappear while the
                // cell is open.
                m_main->session.followOthers();
                QTest::qWait(1);
            }
        };
        const auto stored = [&](PhotoItem item) {
            QStringList all;
            for (const int photo : photos)
                all << mdlLXDBPicInfoData::GetItem(*m_other, photo, item);
            return all.join(' ');
        };
        // "xa" ends up at t1. The next row was t2, whose photo is gone, so "b" is dropped with it,
        // and "c" and "d" go to t3 and t4.
        writeOn(1, 2, "a\nb\nc\nd\n");
        QCOMPARE(stored(PhotoItem::PicFileTitle), "t0 xa t2 c d t5 t6 t7");
        // Return stores "x" at t3. "b" is for the deleted photo, Tab goes to its place, and "c" is
        // dropped too. After Return the column stays, so "d" becomes the place of the next photo,
        // p5.
        writeOn(3, 4, "\nb\tc\nd\n"); // beside the title is the place
        QCOMPARE(stored(PhotoItem::PicFileTitle), "t0 xa t2 x d t5 t6 t7");
        QCOMPARE(stored(PhotoItem::Place), "p0 p1 p2 p3 p4 d p6 p7");
    }
};

int main(int count, char** arguments) {
    return runProgramTest<tst_TypingTogether>(count, arguments);
}
#include "tst_TypingTogether.moc"
