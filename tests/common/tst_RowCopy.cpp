/*
 * Copies rows between two sample jobs, or within one, and checks which ids they get and what
 * becomes of rows that refer to them. CopyTableRows returns a map from old to new ids; handed on
 * as a reference for a dependent table, it makes the rows there follow. So the parent table has to
 * be copied first. A last test covers the rules for folder names on disk.
 */
#include "Failure.h"
#include "RowCopy.h"
#include "SampleJob.h"
#include "basConvWinFileName.h"

#include <QtTest>

class tst_RowCopy : public QObject {
    Q_OBJECT

private slots:
    void followsRenumberedRows() {
        SampleJob from, to;
        from.fill();
        to.fill();
        const int folder = to.addFolder("合成");
        // The target already has photos 1 to 7, so the four from folder 2 become 8 to 11. The
        // value under set replaces the copied one, which puts them all into the new folder.
        const IdMap photos = CopyTableRows(from.database(), to.database(), "tPicInfo",
                                           {.where = "FolderID = ?",
                                            .values = {2},
                                            .order = "ViewNo",
                                            .newIds = true,
                                            .set = {{"FolderID", folder}}});
        QCOMPARE(photos, IdMap({{1, 8}, {2, 9}, {3, 10}, {4, 11}}));
        QCOMPARE(to.database().text("SELECT PicFileTitle FROM tPicInfo WHERE PicInfoID = 8 AND FolderID = ?",
                                    {folder}),
                 QString("着工前"));
        // Six drawings of photos 3 to 6 there, of which two belong to photos that came along.
        CopyTableRows(from.database(), to.database(), "tPicInfoDra",
                      {.newIds = true, .references = {{"PicInfoID", photos}}});
        QCOMPARE(to.database().number("SELECT COUNT(*) FROM tPicInfoDra"), 6);
        // Photo 4 has become 11, so the highest reference shows that PicInfoID was translated by
        // the map and not copied as it stood.
        QCOMPARE(to.database().number("SELECT MAX(PicInfoID) FROM tPicInfoDra"), 11);
    }

    void keepsFreeIdsAndFillsNulls() {
        SampleJob from, to;
        for (int id : {1, 5})
            from.database().insert("tManageAddr", {{"ID", id}, {"AddrCode", QVariant()}, {"Addr", "東京都"}});
        to.database().insert("tManageAddr", {{"ID", 1}});
        to.dropColumn("tManageAddr", "vno");
        // Without newIds an id is kept where it's free: 5 stays, 1 is taken and becomes 2. The
        // column vno, which the target lacks, must not stop the copy.
        QCOMPARE(CopyTableRows(from.database(), to.database(), "tManageAddr"), IdMap({{1, 2}, {5, 5}}));
        // In SQL, NULL = '' isn't true. A count of three therefore shows that both copied rows
        // have an empty text in place of NULL.
        QCOMPARE(to.database().number("SELECT COUNT(*) FROM tManageAddr WHERE AddrCode = ''"), 3);
    }

    void copiesWithinOneTable() {
        SampleJob job;
        job.fill();
        CopyTableRows(job.database(), job.database(), "tPicInfo", {.newIds = true});
        // Seven become fourteen: the rows being added must not be read again as source.
        QCOMPARE(job.database().number("SELECT COUNT(*) FROM tPicInfo"), 14);
    }

    void makesFolderNames() {
        using basConvWinFileName::ConvertWinFileName;
        QCOMPARE(ConvertWinFileName(" 工事:\t第1回? \"A\\B\" "), QString("工事第1回 AB"));
        // The cut after three characters leaves a space at the end, which goes too.
        QCOMPARE(ConvertWinFileName("ab cd", 3), QString("ab"));
        // The second character takes two UTF-16 units and doesn't fit whole into the limit, so
        // it's dropped instead of being split.
        QCOMPARE(ConvertWinFileName("a𠮷", 2), QString("a"));
    }
};

QTEST_GUILESS_MAIN(tst_RowCopy)
#include "tst_RowCopy.moc"
