/*
 * Fills a sample job and writes it out as a delivery for whatever codes a test asks for. The
 * constructor sets up the masters, the database and two photos; deliver() stores the codes with
 * useStandard(), has write() make the index, the supplement and the photo file, and copies the
 * pictures for a medium. All deliveries of one object come from the same job, so photos added with
 * addPhotos() are in the later ones, and what useStandard() changes in the database stays changed.
 */
#include "SampleDelivery.h"

#include "CreatePHOTO03.h"
#include "DeliveryDocuments.h"
#include "InstallFolder.h"
#include "Paths.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"

#include <QCoreApplication>
#include <QDir>

// What each sample photo starts with. useStandard() replaces Folder2, or empties Folder2 to
// Folder5, for some photo codes.
static const QList<std::pair<QString, QVariant>> photoClass{
    {"Folder1", "工事"},       {"Folder2", "出来形管理写真"}, {"Folder3", "護岸工"},
    {"Folder4", "法覆護岸工"}, {"Folder5", "張工"},           {"KeyFlags", "1"}};

SampleDelivery::SampleDelivery() {
    const QString masters = mdlLX6App::GetUserPath(); // where programs may write
    InstallFolder::update(InstallFolder::shippedFolder(), masters);
    basRegCtrlEx::SaveAppSetting("Common", "Path", masters);
    // Comes after the copy and the setting, so that the application finds the masters in place and
    // the path that leads to them.
    mdlLX6App::Reload();

    const Database& database = job.database();
    // One row has the columns of works and of engagements, so the same job serves codes of both
    // kinds.
    database.insert("tManageInfo", {{"ID", 1},
                                    {"KojiNendo", "2008"},
                                    {"KojiNo", "0812345678"},
                                    {"KojiName", "○○川護岸工事"},
                                    {"KojiPlace", "○○市○○町"},
                                    {"KojiBunya", "河川、砂防、海岸"},
                                    {"KojiGyoshu", "土木一式工事"},
                                    {"KojiBegin", "20080401"},
                                    {"KojiEnd", "20250331"},
                                    {"KojiNaiyo", "護岸の施工"},
                                    {"CorinsVersion", "7.0"},
                                    {"TecrisVersion", "5.0"},
                                    {"GyomuNo", "12345678901"},
                                    {"GyomuCode", "0812345678"},
                                    {"GyomuName", "○○川護岸設計"},
                                    {"GyomuBegin", "20080401"},
                                    {"GyomuEnd", "20250331"},
                                    {"GyomuNaiyo", "1"},
                                    {"GyomuGaiyo", "護岸の設計"},
                                    {"Land", "01"},
                                    {"PlaceDW", "1394500"},
                                    {"PlaceDE", "1394600"},
                                    {"PlaceDN", "0354200"},
                                    {"PlaceDS", "0354100"},
                                    {"ShisetsuName", "○○処理場"},
                                    {"OrderCode", "10301000"},
                                    {"OrderName1", "国土交通省"},
                                    {"OrderName2", "関東地方整備局"},
                                    {"OrderName3", "○○事務所"},
                                    {"GyomuOrderCode", "50301000"},
                                    {"GyomuOrderName", "関東地方整備局　○○事務所"},
                                    {"CompCode", "1234567890"},
                                    {"CompName", "○○建設"},
                                    {"NNOrderCode", "01Z99999"},
                                    {"ContractPrice", "100000000"},
                                    {"KKMLDR", "1"},
                                    {"KojiTypeJS", "土木"},
                                    {"RsvGroupJS", "○○市"},
                                    {"RsvProCodeJS", "123456789"},
                                    {"DocFlagJS", "実施設計"},
                                    {"CountDrawingJS", "10"},
                                    {"CountReportJS", "5"}});
    // Each list gets a single entry, so the places for a second one are empty in the files.
    database.insert("tManageAddr",
                    {{"ID", 1}, {"AddrCode", "13101"}, {"Addr", "東京都千代田区"}, {"vno", 1}});
    database.insert("tManageKosyu", {{"ID", 1}, {"Kosyu", "護岸工"}, {"Koho", "張ブロック"}, {"vno", 1}});
    database.insert("tManageBunyaCode", {{"ID", 1}, {"BunyaCode", "1010101"}, {"vno", 1}});
    database.insert("tManageKeyword", {{"ID", 1}, {"Keyword", "護岸"}, {"vno", 1}});
    database.insert("tManageReserve", {{"ID", 1}, {"Reserve", "なし"}, {"vno", 1}});
    database.insert("tManageRosen", {{"ID", 1}, {"Rosen", "○○川"}, {"vno", 1}});

    m_folder = job.addFolder("工事");
    // The braces make both photos, in this order, before the first drawing is added.
    for (const int photo :
         {job.addPhoto(m_folder, "着手前", photoClass), job.addPhoto(m_folder, "完成", photoClass)})
        job.addDrawing(photo);
    // One day before KojiBegin, 20080401. Only the first photo is dated back.
    database.execute("UPDATE tPicInfo SET ShootDate = '20080331' WHERE PicInfoID = 1"); // before the works
    for (const char* name : {"PIC/P0000001.JPG", "PIC/P0000002.JPG"}) { // as big as the agency wants them
        const QString path = job.folder() + "/PHOTO/" + name;
        SampleJob::writeJpeg(path, {1200, 900});
        // Sets the length to exactly 400,000 bytes, whatever the encoder made of the 1200 by 900
        // pixels.
        QFile::resize(path, 400'000);
    }
}

// Nothing is put back afterwards: a delivery with Photo 7 empties the classes, and a later one
// with Photo 14 from the same object still has them empty. A test that needs the first values
// takes a new SampleDelivery.
void SampleDelivery::useStandard(const StandardSettings& codes) {
    const Database& database = job.database();
    WriteStandardSettings(database, codes);
    // These codes get shorter numbers: GyomuNo goes from 11 digits to 10, CompCode from 10 to 8.
    if (codes.IndexD == 1 || codes.IndexD == 2)
        database.execute("UPDATE tManageInfo SET GyomuNo = '1234567890', CompCode = '12345678'");
    if (codes.Photo == 3 || codes.Photo == 4 || codes.Photo == 10)
        database.execute("UPDATE tPicInfo SET Folder2 = '施工状況写真'");
    // Folder1 is the only class that keeps its text.
    if (codes.Photo == 7 || codes.Photo == 8)
        database.execute("UPDATE tPicInfo SET Folder2 = '', Folder3 = '', Folder4 = '', Folder5 = ''");
}

void SampleDelivery::addPhotos(int count, const QString& file) {
    const Database& database = job.database();
    for (int i = 0; i < count; ++i) {
        const int photo = job.addPhoto(m_folder, "施工状況", photoClass);
        // addPhoto() returns the photo's ID and not its file name, so the name is read back. The
        // given file then goes where the database expects the picture; all the added photos have
        // the same content.
        const QString name =
            database.text("SELECT PicFileName FROM tPicInfo WHERE PicInfoID = " + QString::number(photo));
        Paths::copyFile(file, job.folder() + "/PHOTO/PIC/" + name, Paths::Durability::Cached);
    }
}

void SampleDelivery::write(DocumentWriter& writer, const DocumentFile& file, const QString& folder,
                           bool isMedium) {
    // The writer has to know its database and code before CreateXMLDoc() builds the document, and
    // the folder has to exist before SaveXMLDoc() writes into it.
    writer.DatabaseFile = job.databaseFile();
    writer.StandardType = file.code;
    writer.DataCheck = !isMedium;
    QDir().mkpath(folder);
    writer.CreateXMLDoc();
    NoProgress nobody;
    writer.SaveXMLDoc(folder + '/' + file.name, nobody);
    // Found relative to the test program, so install-data has to lie beside the folder it runs
    // from.
    const QString dtd = QCoreApplication::applicationDirPath() + "/../install-data/DEFINE/" + file.dtdFolder;
    if (isMedium) QFile::copy(dtd + '/' + file.dtd, folder + '/' + file.dtd);
}

// Returns the folder.
QString SampleDelivery::deliver(const StandardSettings& codes, bool isMedium) {
    useStandard(codes);
    // Counted up first, so the folders are 1, 2, 3 and so on, and an earlier delivery stays as it
    // was.
    const QString folder = m_place.filePath(QString::number(++m_count));
    const DeliveryDocuments documents = DeliveryDocuments::of(codes);
    for (const DocumentFile& file : {documents.index, documents.supplement}) {
        // Not every choice of codes has a supplement; a file that isn't there counts as false.
        if (!file) continue;
        DocumentWriter writer(file.kind);
        write(writer, file, folder, isMedium);
        if (!isMedium) continue;
        // The root's first group names the medium's folders. Elements without a fixed text are
        // passed over, and mkpath() makes the folders above as well: DRAWINGS/SPEC gives both.
        for (const DocumentElement& element : DocumentTable::root(file)->children.front().children)
            if (element.name.endsWith(u"フォルダ名") && *element.source.text)
                QDir().mkpath(folder + '/' + QString::fromUtf16(element.source.text));
    }
    CreatePHOTO03 photo;
    // Without a name from the documents the writer keeps the one it starts with.
    if (!documents.upperStandardName.isEmpty()) photo.UpperStandardName = documents.upperStandardName;
    photo.Portal = !documents.photoTellsWorks;
    write(photo, documents.photo, folder + "/PHOTO", isMedium);
    if (isMedium)
        for (const char* kind : {"PIC", "DRA"}) {
            // PIC and DRA are made even when the job has nothing in them. The folder is new, so
            // QFile::copy(), which doesn't overwrite, finds no file in its way.
            const QDir source(job.folder() + "/PHOTO/" + kind);
            QDir().mkpath(folder + "/PHOTO/" + kind);
            for (const QString& name : source.entryList(QDir::Files))
                QFile::copy(source.filePath(name), folder + "/PHOTO/" + kind + '/' + name);
        }
    return folder;
}
