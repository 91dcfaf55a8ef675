/*
 * Builds a job as a SQLite database and the JPEG files its rows name, all in one temporary folder.
 * The constructor makes the folders and tables; the add methods then insert rows, and those that
 * create a folder, photo, drawing or album return its number for use in later calls. All of them
 * go through database(), which reopens the connection after close(). fill combines them into one
 * fixed job, and stripToFormat takes the finished database back to an older layout.
 */
#include "SampleJob.h"

#include "JobFolders.h"
#include "JobSchema.h"
#include "TableDefinition.h"

#include <QDateTime>
#include <QDir>
#include <QImage>

static const QStringList noteTables{"tPicInfoFolderNote", "tPicInfoShootNote", "tPicInfoManageNote",
                                    "tPicInfoNote"};

// The letter and seven digits: 'P' and 12 give "P0000012.JPG".
static QString numbered(QChar letter, int number) {
    return QString("%1%2.JPG").arg(letter).arg(number, 7, 10, QChar('0'));
}

SampleJob::SampleJob() {
    for (const char* part : {"PHOTO/PIC", "PHOTO/DRA", "PHOTO/FIG"})
        QDir(m_place.path()).mkpath(part);
    m_database = Database::create(databaseFile());
    m_database.execute("PRAGMA synchronous = OFF"); // no test survives a power cut
    JobSchema::create(m_database);
}

QString SampleJob::folder() const {
    return m_place.path();
}

QString SampleJob::databaseFile() const {
    return m_place.filePath("Photo.lxg");
}

const Database& SampleJob::database() {
    if (!m_database.isOpen()) {
        m_database = Database::open(databaseFile());
        // SQLite keeps this setting per connection, not in the file, so it has to be made again.
        m_database.execute("PRAGMA synchronous = OFF");
    }
    return m_database;
}

void SampleJob::close() {
    m_database.close();
}

int SampleJob::addFolder(const QString& name, int parent) {
    return JobFolders::Add(database(), parent, name);
}

int SampleJob::addPhoto(int folder, const QString& title, const QList<std::pair<QString, QVariant>>& more) {
    const Database& job = database();
    const int id = job.nextId("tPicInfo", "PicInfoID");
    // ViewNo counts from 1 within the folder: with two photos there, the next gets 3. A null title
    // is replaced by a numbered one, while an empty title stays empty.
    QList<std::pair<QString, QVariant>> row{
        {"PicInfoID", id},
        {"SerialNo", QString::number(id)},
        {"PicFileName", numbered('P', id)},
        {"FolderID", folder},
        {"FolderID1", folder},
        {"FolderID2", folder},
        {"ViewNo", job.number("SELECT COUNT(*) FROM tPicInfo WHERE FolderID = ?", {folder}) + 1},
        {"PicFileTitle", title.isNull() ? QString("写真%1").arg(id) : title},
        {"PicFileWidth", 64},
        {"PicFileHeight", 48},
        {"ShootDate", "20240401"}};
    // The columns in "more" are appended, not merged, so they should be ones that the row above
    // doesn't name.
    job.insert("tPicInfo", row + more);
    writeJpeg(m_place.filePath("PHOTO/PIC/" + numbered('P', id)), {64, 48}, id);
    return id;
}

void SampleJob::addPhotos(int folder, int count) {
    // One transaction for all rows spares SQLite a commit after every insert. fill calls this
    // while its own is open, so the two are nested.
    Transaction transaction(database());
    for (int i = 0; i < count; ++i) {
        const int photo = addPhoto(folder);
        addDrawing(photo);
        for (const QString& table : noteTables)
            addNote(table, photo, "予備");
        addManagementValues(photo, {{"幅", "1000", "1002"}, {"高さ", "500", "498"}});
    }
    transaction.commit();
}

int SampleJob::addDrawing(int photo, const QString& title) {
    const Database& job = database();
    const int id = job.nextId("tPicInfoDra", "ID");
    // ViewNo counts the drawings of this photo, while ID runs through all photos and also names
    // the file.
    job.insert("tPicInfoDra",
               {{"ID", id},
                {"PicInfoID", photo},
                {"ViewNo", job.number("SELECT COUNT(*) FROM tPicInfoDra WHERE PicInfoID = ?", {photo}) + 1},
                {"DraFileName", numbered('D', id)},
                {"DraFileTitle", title.isNull() ? QString("参考図%1").arg(id) : title}});
    writeJpeg(m_place.filePath("PHOTO/DRA/" + numbered('D', id)), {64, 48}, id);
    return id;
}

void SampleJob::addNote(const QString& table, int photo, const QString& text) {
    // A table's name can't be bound as a value, so it goes into the SQL as it is and must be one
    // of noteTables.
    const int lines = database().number("SELECT COUNT(*) FROM " + table + " WHERE PicInfoID = ?", {photo});
    database().insert(table, {{"PicInfoID", photo}, {"ViewNo", lines + 1}, {"Note", text}});
}

void SampleJob::addManagementValues(int photo, const QList<QStringList>& rows) {
    const Database& job = database();
    // The photo points to its table, not the other way round, so the number is needed for the rows
    // and for the update at the end. A second call for the same photo makes a new table and points
    // the photo to that.
    const int table = job.nextId("tPicInfoTable", "ID");
    job.insert("tPicInfoTable", {{"ID", table}, {"kmFontName", "IPAGothic"}, {"kmFontSize", 10.5}});
    // A row may be short: value() gives an empty text for what it lacks.
    for (const QStringList& row : rows)
        job.insert("tPicInfoTableRow", {{"KanriID", table},
                                        {"Komoku", row.value(0)},
                                        {"Sekkei", row.value(1)},
                                        {"Jissoku", row.value(2)}});
    job.execute("UPDATE tPicInfo SET ManagedTableID = ? WHERE PicInfoID = ?", {table, photo});
}

int SampleJob::addAlbum(const QString& name, const QList<int>& photos) {
    const Database& job = database();
    const int album = job.nextId("tAlbumInfo", "AlbumID");
    // A fixed date keeps the data the same on every run.
    const QDateTime date(QDate(2024, 4, 1), QTime(9, 0));
    job.insert("tAlbumInfo", {{"AlbumID", album},
                              {"AlbumName", name},
                              {"CreateDate", date},
                              {"AccessDate", date},
                              {"WriteDate", date},
                              {"Enabled", -1},
                              {"vno", album}});
    int order = 0;
    for (int photo : photos) {
        // A page begins at every fourth photo: five photos give page 1 at order 0 and page 2 at
        // order 4. An album without photos has no page.
        if (order % 4 == 0)
            job.insert("tAlbumPage", {{"AlbumID", album}, {"PageNo", order / 4 + 1}, {"LayoutID", 4}});
        job.insert("tAlbumPics",
                   {{"AlbumID", album}, {"PicInfoID", photo}, {"vno", ++order}, {"CommentMode", 1}});
    }
    return album;
}

void SampleJob::fill() {
    Transaction transaction(database());
    const int works = addFolder("工事");
    const int earth = addFolder("土工", works);
    const int concrete = addFolder("コンクリート工", works);
    database().insert("tManageInfo", {{"ID", 1},
                                      {"KojiNendo", "2024"},
                                      {"KojiNo", "0012345"},
                                      {"KojiName", "○○川護岸工事"},
                                      {"KojiBegin", "20240401"},
                                      {"KojiEnd", "20250331"}});
    database().insert("tManageRosen",
                      {{"ID", 1}, {"Rosen", "○○川"}, {"KasenCode", "8606040001"}, {"vno", 1}});
    addPhoto(earth, "着工前", {{"KeyFlags", "1"}, {"Place", "No.10"}});
    addPhoto(earth, "床掘完了", {{"ManagedVal", "幅 1000 / 1002"}});
    addPhotos(earth, 2);
    addPhotos(concrete, 2);
    addPhoto(0, "取り込み");
    // These numbers count on a job that was empty before: photos 1 to 4 are in the first folder of
    // works, 5 and 6 in the second, and 7 is the one in folder 0.
    addAlbum("検査用", {1, 2, 3, 4, 5});
    addAlbum("予備", {6, 7});
    transaction.commit();
}

void SampleJob::dropColumn(const QString& table, const QString& column) {
    // An index on the column would keep it.
    QStringList indexes;
    // The names are collected first, because SQLite refuses to drop an index while a query is
    // still reading. The pattern finds the column's name anywhere in the SQL, so FolderID1 also
    // finds an index on BeforeFolderID1.
    for (Query index(database(),
                     "SELECT name FROM sqlite_master WHERE type = 'index' AND tbl_name = ? AND sql LIKE ?",
                     {table, '%' + column + '%'});
         index.next();)
        indexes << index.text(0);
    for (const QString& index : indexes)
        database().execute(QString("DROP INDEX \"%1\"").arg(index));
    database().execute(QString("ALTER TABLE %1 DROP COLUMN %2").arg(table, column));
}

// Goes back one format at a time and returns at the one asked for: 7 loses only the hashes, 6 also
// what the second part removes, 5 everything below as well.
void SampleJob::stripToFormat(int format) {
    const Database& job = database();
    job.execute("DROP TABLE tPicInfoHash");
    if (format >= 7) return;

    job.execute("DROP TABLE tSysOpenUsers");
    // SQLite can't change the type of a column. So the old one is renamed, a new one takes its
    // name and a copy of its values, and the old one goes.
    job.execute("ALTER TABLE tPicInfo RENAME COLUMN ManagedVal TO ManagedValLong");
    addColumn(job, "tPicInfo", Column::Text("ManagedVal"));
    job.execute("UPDATE tPicInfo SET ManagedVal = ManagedValLong");
    job.execute("ALTER TABLE tPicInfo DROP COLUMN ManagedValLong");
    for (const char* column :
         {"FolderID1", "FolderID2", "BeforeFolderID1", "BeforeFolderID2", "PresentFlags"})
        dropColumn("tPicInfo", column);
    if (format >= 6) return;

    // Albums move before their tables are dropped. Their numbers rise by 10 here and in the next
    // statement alike, so album 1 is 11 both as AlbumID and as Mode, and its photos still find it.
    job.execute("INSERT INTO tSysAlbumInfo (AlbumID, AlbumName, CreateDate, AccessDate, WriteDate, vno) "
                "SELECT AlbumID + 10, AlbumName, CreateDate, AccessDate, WriteDate, vno FROM tAlbumInfo");
    job.execute("INSERT INTO tSysLayout (FolderID, Mode, ViewNo, LayoutID, PicInfoID, SubID) "
                "SELECT 0, AlbumID + 10, vno, 4, PicInfoID, SubID FROM tAlbumPics ORDER BY AlbumID, vno");
    for (const char* table : {"tAlbumInfo", "tAlbumPage", "tAlbumPics", "tManageKasenCode"})
        job.execute(QString("DROP TABLE ") + table);
    for (const char* column : {"NNOrderCode", "UseKKOrderCode", "ContractPrice", "KKMLDR", "KojiTypeJS",
                               "RsvGroupJS", "RsvProCodeJS", "DocFlagJS", "CountDrawingJS", "CountReportJS"})
        dropColumn("tManageInfo", column);
}

void SampleJob::writeJpeg(const QString& path, QSize size, int picture) {
    QImage image(size, QImage::Format_RGB32);
    for (int y = 0; y < size.height(); ++y) {
        // In Format_RGB32 each dot is one 32-bit QRgb, which is what permits this cast.
        auto* line = reinterpret_cast<QRgb*>(image.scanLine(y));
        // Red grows to the right and green downwards, while blue tells the pictures apart: picture
        // 1 has 37, picture 7 has 259 % 256 = 3.
        for (int x = 0; x < size.width(); ++x)
            line[x] = qRgb(x * 255 / size.width(), y * 255 / size.height(), picture * 37 % 256);
    }
    // Ends the whole test program, since a job that lacks a file would only fail later and less
    // clearly.
    if (!image.save(path, "JPG", 90)) qFatal("can't write %s", qPrintable(path));
}
