// A colleague changes the job while it is shown here: a click hits what the user sees, or nothing, and then
// he is told.
#include "AlbumTable.h"
#include "DeletePhotos.h"
#include "FolderPane.h"
#include "FolderTree.h"
#include "JobFolders.h"
#include "JobRecord.h"
#include "Messages.h"
#include "Notices.h"
#include "PhotoDrag.h"
#include "PhotoFiles.h"
#include "PhotoFolders.h"
#include "PhotoImport.h"
#include "PhotoPane.h"
#include "PhotoTable.h"
#include "PictureLoader.h"
#include "Progress.h"
#include "ThumbnailGrid.h"
#include "TwoPeople.h"
#include "basRegCtrlEx.h"
#include "frmAlbumList.h"
#include "mdlAlbumMain.h"
#include "mdlLXConst.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QMimeData>
#include <QTest>
#include <QTimer>

class tst_Colleague : public QObject, TwoPeople {
    Q_OBJECT

private:
    QStringList m_told;
    std::function<void()> m_during; // while the first question is open
    Messages::Answers m_answers{[this](const Messages::Message& message) {
        m_told << message.text;
        if (m_during) std::exchange(m_during, nullptr)();
        return message.buttons & QMessageBox::Yes ? QMessageBox::Yes : QMessageBox::Ok;
    }};
    std::unique_ptr<SampleJob> m_sample;
    int m_folder = 0, m_second = 0;

    const Database& rows() { return m_other->RequireConnection(); }
    QList<int> photosIn(int folder) { return JobFolders::GetFolderPhotoIDs(rows(), folder); }
    QString titleOf(int photo) {
        return rows().text("SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = ?", {photo});
    }
    void run(const char* command) {
        m_main->photos->view()->setFocus();
        m_main->commands.run(command);
        QTest::qWait(50);
    }
    void showDustbinWith(const QList<int>& photos) {
        PhotoFolders::MovePhotos(*m_other, photos, mdlLXConst::Dustbin);
        m_main->session.followOthers();
        m_main->folders->select(mdlLXConst::Dustbin);
        QCOMPARE(m_main->photos->photos(), photos);
    }

    // The last photo goes for good, and a new one gets its number.
    void replacePhoto6() {
        DeletePhotos(*m_other, {6}, false);
        const QString file = m_sample->folder() + "/new.JPG";
        SampleJob::writeJpeg(file, {96, 64}, 5);
        NoProgress progress;
        QCOMPARE(PhotoImport::run(*m_other, {file}, m_folder, PhotoImport::Kind::Photo, progress).photos,
                 QList<int>{6});
        rows().execute("UPDATE tPicInfo SET PicFileTitle = '同僚の写真' WHERE PicInfoID = 6");
    }

private slots:
    void init() {
        m_told.clear();
        basRegCtrlEx::SaveAppSetting("Options", "PicDustBin", 1);
        m_sample = std::make_unique<SampleJob>();
        m_folder = m_sample->addFolder("土工");
        m_second = m_sample->addFolder("舗装工");
        for (int i = 0; i < 6; ++i)
            m_sample->addPhoto(m_folder);
        for (const char* title : {"平面図", "断面図", "縦断図"})
            m_sample->addDrawing(2, title);
        open(*m_sample);
        m_main->folders->select(m_folder);
    }
    void cleanup() {
        m_during = nullptr;
        leave();
    }

    // Pictures from a slow drive, and the list behind a dialog that works on the job.
    void whatIsSeenStaysWhileHeWritesTitles() {
        PhotoPane* photos = m_main->photos;
        const auto writes = [&](const char* title) {
            mdlLXDBPicInfoData::SetItem(*m_other, 2, PhotoItem::PicFileTitle, title);
            m_main->session.followOthers();
            QCOMPARE(photos->photos().size(), 6);
        };
        const PictureLoader* pictures = photos->thumbnails()->pictures();
        QTRY_VERIFY(!pictures->picture(1).isNull() && !pictures->picture(2).isNull());
        writes("着手前");
        QVERIFY(!pictures->picture(1).isNull() && !pictures->picture(2).isNull());
        const qint64 before = pictures->picture(1).cacheKey(), other = pictures->picture(2).cacheKey();
        SampleJob::writeJpeg(m_other->GetPicFolder() + "/P0000002.JPG", {96, 64}, 5);
        mdlLXDBPicInfoData::TurnPhotos(*m_other, {1}, 1);
        writes("施工中");
        QTRY_VERIFY(!pictures->picture(1).isNull() && pictures->picture(1).cacheKey() != before);
        QTRY_VERIFY(pictures->picture(2).cacheKey() != other);

        photos->setViewMode(PhotoPane::Details);
        writes("完成");
        const JobSession::HandOver lent(m_main->session);
        const PhotoTable* table = photos->table();
        QTest::qWait(10);
        QCOMPARE(table->text(table->rowOf(2), table->columnOf(11)), "完成");
    }

    void destroysOnlyWhatLiesInTheDustbin() {
        showDustbinWith({2, 3});
        m_during = [this] { PhotoFolders::RestorePhotos(*m_other, {2}); };
        run("IDM_EMPTY_DUSTBIN");
        QVERIFY(photosIn(m_folder).contains(2));
        QVERIFY(!rows().value("SELECT 1 FROM tPicInfo WHERE PicInfoID = 3").isValid());
    }

    // A wizard or a preview has the job: what is read again afterwards must not be taken for what was
    // selected.
    void forgetsWhatHeReplacesWhileTheJobIsLent() {
        m_main->photos->select({5, 6});
        {
            const JobSession::HandOver lent(m_main->session);
            replacePhoto6();
        }
        QVERIFY(m_main->photos->photos().contains(6));
        QCOMPARE(m_main->photos->selection(), QList{5});
    }

    void leavesAnotherPhotoUnderTheNumberAlone_data() {
        QTest::addColumn<QString>("command");
        for (const char* command : {"PICFILE_ROTATE_R", "EDIT_DELETE", "EDIT_COPY"})
            QTest::newRow(command) << command;
    }
    void leavesAnotherPhotoUnderTheNumberAlone() {
        QFETCH(QString, command);
        m_main->photos->select({6});
        replacePhoto6();
        run(qPrintable(command));
        QCOMPARE(m_told.size(), 1);
        QCOMPARE(rows().number("SELECT PicFileRotate FROM tPicInfo WHERE PicInfoID = 6"), 0);
        QVERIFY(photosIn(m_folder).contains(6));
    }

    // It still shows, and another folder may have its number.
    void nothingGoesIntoAFolderThatHeHasDeleted_data() {
        QTest::addColumn<bool>("hasNewOne");
        QTest::newRow("deleted") << false;
        QTest::newRow("another one has its number") << true;
    }
    void nothingGoesIntoAFolderThatHeHasDeleted() {
        QFETCH(bool, hasNewOne);
        m_main->photos->select({2, 3});
        ThumbnailGrid* grid = m_main->photos->thumbnails();
        QMimeData dragged;
        Qt::DropActions actions = Qt::MoveAction;
        emit grid->dragStarting(&dragged, actions);
        NoProgress progress;
        PhotoFolders::DeleteFolder(*m_other, m_second, progress);
        if (hasNewOne) QCOMPARE(JobFolders::Add(rows(), 0, "出来形"), m_second);
        m_main->session.followOthers(); // the desktop has given the window the keyboard
        QTest::qWait(10);
        emit m_main->folders->photosDropped(PhotoDrag::photosOf(dragged), m_second);
        QCOMPARE(m_told.size(), 1);
        const QString file = m_sample->folder() + "/new.JPG";
        SampleJob::writeJpeg(file, {96, 64}, 5);
        emit m_main->folders->filesDropped({file}, m_second);
        emit grid->dragEnded(Qt::MoveAction);
        bool isNamed = false; // as not taken in
        QTimer reader;
        connect(&reader, &QTimer::timeout, this, [&] {
            QWidget* window = QApplication::activeModalWidget();
            if (window && window->objectName() == u"MissingFiles") isNamed = window->close();
        });
        reader.start(10);
        QTRY_VERIFY(isNamed);
        QTest::qWait(50);
        QCOMPARE(photosIn(m_folder).size(), 6);
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfo"), 6);
        QCOMPARE(m_main->folders->tvwFolder->folderNode(m_second) != nullptr, hasNewOne);
    }

    // Who types in one of its photos finds the text where the photo is now.
    void tellsThatTheFolderIsGone() {
        const Notices::Reader notices;
        m_main->photos->setViewMode(PhotoPane::Details);
        PhotoTable* table = m_main->photos->table();
        table->select(GridRange::cell(table->rowOf(2), table->columnOf(11)));
        QVERIFY(table->startEdit());
        QTest::keyClicks(QApplication::focusWidget(), "road");
        NoProgress progress;
        PhotoFolders::DeleteFolder(*m_other, m_second, progress); // nobody looks at that one
        PhotoFolders::DeleteFolder(*m_other, m_folder, progress);
        QTest::keyClick(QApplication::focusWidget(), Qt::Key_Return);
        QTRY_COMPARE(notices.told.size(), 1);
        QVERIFY(notices.told[0].text.startsWith("フォルダ '土工' は、ほかのパソコンで削除されました。"));
        QCOMPARE(titleOf(2), "road");
        QCOMPARE(photosIn(mdlLXConst::Dustbin).size(), 6);
    }

    void keepsTheOrderThatHeHasSorted() {
        m_main->photos->setViewMode(PhotoPane::Details);
        m_main->photos->select({2});
        PhotoFolders::OrderPhotos(rows(), m_folder, {6, 5, 4, 3, 2, 1});
        run("PICFILE_ORDER_FORWARD");
        QCOMPARE(photosIn(m_folder), (QList{6, 5, 4, 2, 3, 1}));
    }

    void leavesAnotherAlbumUnderTheNumberAlone() {
        AlbumInfo album;
        album.AlbumName = "古い台帳";
        const int id = mdlAlbumMain::AddAlbum(*m_other, album);
        frmAlbumList dialog(m_main->session.database(), m_main.get());
        dialog.show();
        mdlAlbumMain::DeleteAlbum(*m_other, id);
        AlbumInfo his;
        his.AlbumName = "同僚の台帳";
        QCOMPARE(mdlAlbumMain::AddAlbum(*m_other, his), id);
        dialog.findChild<AlbumTable*>()->commands->click("DELETE");
        QTest::qWait(50);
        QCOMPARE(rows().text("SELECT AlbumName FROM tAlbumInfo"), "同僚の台帳");
        QVERIFY(m_told.size() >= 2); // the question, and why nothing was deleted
    }

    void leavesAnotherDrawingInTheSamePlaceAlone() {
        PhotoFiles::remove(*m_other, {2, PhotoFiles::Part::Drawing, 1}, false);
        ProjectDatabase& job = m_main->session.database(); // it showed 断面図 in the second place
        QVERIFY_THROWS_EXCEPTION(Failure, PhotoFiles::remove(job, {2, PhotoFiles::Part::Drawing, 2}, false));
        QCOMPARE(rows().number("SELECT count(*) FROM tPicInfoDra WHERE PicInfoID = 2"), 2);
        m_main->session.followOthers();
        PhotoFiles::remove(job, {2, PhotoFiles::Part::Drawing, 2}, false);
        QCOMPARE(rows().text("SELECT DraFileTitle FROM tPicInfoDra WHERE PicInfoID = 2"), "断面図");
    }

    void keepsTheRowsThatHeHasAdded() {
        JobRecord first;
        first.lists["tManageAddr"] = {{"13101", "千代田区"}, {"13102", "中央区"}};
        first.write(rows());
        std::exception_ptr failure;
        const JobRecord read = JobRecord::read(rows(), failure);
        JobRecord his = read, mine = read;
        his.lists["tManageAddr"] << QStringList{"13104", "新宿区"};
        mine.lists["tManageAddr"][0] = {"13103", "港区"};
        his.write(rows(), read, read);
        mine.write(m_main->session.database().RequireConnection(), read, read);
        const QList<QStringList> merged{{"13103", "港区"}, {"13102", "中央区"}, {"13104", "新宿区"}};
        QCOMPARE(JobRecord::read(rows(), failure).lists["tManageAddr"], merged);
    }
};

QTEST_MAIN(tst_Colleague)
#include "tst_Colleague.moc"
