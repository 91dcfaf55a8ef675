// Photos get other numbers by the commands of the main window, and its windows go on with them.
#include "FolderPane.h"
#include "Messages.h"
#include "OpenAlbum.h"
#include "PhotoPane.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "Told.h"
#include "frmAlbumEdit.h"
#include "frmMain.h"
#include "frmPicInfo.h"
#include "mdlAlbumMain.h"
#include "mdlLXDBPicInfoData.h"

#include <QApplication>
#include <QDialog>
#include <QFile>
#include <QLineEdit>
#include <QTest>
#include <QTimer>

// Gives photos new numbers, singly or all at once, and checks that the photo list, the information
// window and an open album still refer to the same photos. Before each test init() builds a job
// with two folders and opens it in a new main window, which cleanup() closes again. A test calls
// answer() first and runs the command afterwards, since the dialog blocks until it is closed.
// Messages are answered automatically and their texts gathered in m_told.
class tst_Renumber : public QObject {
    Q_OBJECT

    QStringList m_told;
    // Declared after m_told, which its initializer uses; members are constructed in order of
    // declaration.
    Messages::Answers m_answers{agreeing(m_told)};
    std::unique_ptr<SampleJob> m_sample;
    // Declared after the sample, so the window is destroyed before the job it has open.
    std::unique_ptr<frmMain> m_main;

    ProjectDatabase& job() { return m_main->session.database(); }

    // Types numbers into the dialog until one is taken.
    void answer(const QStringList& numbers) {
        // Captures by value, because answer() has returned and its argument may be gone when the
        // timer fires.
        QTimer::singleShot(0, this, [=] {
            auto* dialog = qobject_cast<QDialog*>(QApplication::activeModalWidget());
            QVERIFY(dialog);
            for (const QString& number : numbers) {
                // A refused number leaves the dialog open for the next one; an accepted number
                // closes it and ends the loop.
                if (!dialog->isVisible()) return;
                if (auto* box = dialog->findChild<QLineEdit*>("txtName")) box->setText(number);
                dialog->accept();
            }
            // If no number was taken, the dialog is closed here; otherwise the command would never
            // return.
            if (dialog->isVisible()) dialog->reject();
        });
    }

private slots:
    void init() {
        m_told.clear();
        m_sample = std::make_unique<SampleJob>();
        const int first = m_sample->addFolder("土工");
        const int second = m_sample->addFolder("橋梁");
        // Photos are numbered from 1, so the first folder gets 2, 4 and 6 and the second 1, 3 and
        // 5.
        for (int i = 0; i < 6; ++i)
            m_sample->addPhoto(i % 2 ? first : second);
        m_sample->close();
        m_main = std::make_unique<frmMain>();
        m_main->show();
        QVERIFY(m_main->session.open(m_sample->databaseFile()));
        m_main->folders->select(first); // photos 2, 4, 6
    }

    void cleanup() {
        m_main->close();
        m_main.reset();
    }

    void onePhoto() {
        m_main->photos->select({4});
        // Here 0 is treated as 1, as the second message shows. Photos 1 and 3 are in the other
        // folder, so a number must be free in the whole job.
        answer({"3", "0", "345"}); // two are taken
        m_main->commands.run("IDM_RENAMEFILE");
        QCOMPARE(m_told, (QStringList{"ファイル名 'P0000003.JPG' は既に使用されているため変更できません。",
                                      "ファイル名 'P0000001.JPG' は既に使用されているため変更できません。"}));
        // The photo keeps its place between 2 and 6 and isn't sorted by its new number.
        QCOMPARE(m_main->photos->photos(), (QList{2, 345, 6}));
        QCOMPARE(m_main->photos->selection(), QList{345});
        const PicInfo3 photo = mdlLXDBPicInfoData::GetPicInfo(job(), 345);
        QCOMPARE(photo.PicFileName, "P0000345.JPG");
        QCOMPARE(photo.PicFileTitle, "写真4");
        QVERIFY(QFile::exists(photo.PicFullFileName));

        // From the photo information window it is the photo shown there.
        m_main->commands.run("IDM_PICINFO");
        auto* info = m_main->findChild<frmPicInfo*>();
        QTRY_COMPARE(info->photo(), 345);
        // Leading zeros don't count: this is photo 12.
        answer({"0000012"});
        emit info->renameWanted();
        QTRY_COMPARE(info->photo(), 12);
        QCOMPARE(m_main->photos->selection(), QList{12});
    }

    // The open album and the selection go on with the same photos.
    void allPhotos() {
        frmAlbumEdit editor(m_main->session, m_main.get());
        AlbumInfo info;
        info.AlbumName = "台帳";
        const int id = mdlAlbumMain::AddAlbum(job(), info);
        // Numbering goes folder by folder: 2, 4, 6 become 1, 2, 3, and 1, 3, 5 become 4, 5, 6. The
        // album's 6, 1, 3 therefore turn into 3, 4, 5.
        mdlAlbumMain::AddPhotosToAlbum(job(), id, {6, 1, 3});
        QVERIFY(editor.ShowAlbum(id));
        // This is a place in the album and not a photo number: it is still 1 afterwards, while
        // photo 1 has become 4.
        editor.album->select({1});
        m_main->photos->select({4});
        answer({""});
        m_main->commands.run("IDM_RENAMEFILES");
        QVERIFY(m_main->session.isOpen());
        QTRY_COMPARE(m_main->photos->photos(), (QList{1, 2, 3}));
        QCOMPARE(m_main->photos->selection(), QList{2});
        // Brings the album up to the new numbers before its pages are read.
        editor.album->follow();
        QList<int> photos;
        for (const CLayoutPic& slot : editor.album->pages().allSlots()) {
            photos << slot.PicInfoID;
            QVERIFY(slot.PhotoFile.endsWith(QString("%1.JPG").arg(slot.PicInfoID)));
        }
        QCOMPARE(photos, (QList{3, 4, 5}));
        QCOMPARE(editor.album->selection(), QList{1});
        QVERIFY(editor.album->save());
        // What was saved must equal what is shown, so no old number is left in the database.
        QCOMPARE(mdlAlbumMain::LoadAlbumData(job(), id, editor.album->layouts()), editor.album->pages());
        QCOMPARE(m_told.size(), 1); // whether to begin
        editor.close();
    }

    void notWhileAColleagueWorks() {
        // A second connection, held open until the test ends, plays the colleague.
        const Database colleague = Database::open(m_sample->databaseFile());
        answer({""});
        m_main->commands.run("IDM_RENAMEFILES");
        // The first message is the question whether to begin. value() gives an empty text if there
        // is no second one, so the check fails without a crash.
        QVERIFY2(m_told.value(1).startsWith("この工事は、ほかで開かれています。"),
                 qPrintable(m_told.value(1)));
        QCOMPARE(m_told.size(), 2);
        QVERIFY(m_main->session.isOpen());
        QCOMPARE(m_main->photos->photos(), (QList{2, 4, 6}));
    }
};

QTEST_MAIN(tst_Renumber)
#include "tst_Renumber.moc"
