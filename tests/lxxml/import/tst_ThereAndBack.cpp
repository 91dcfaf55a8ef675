// A job becomes a medium, and the medium a job again, through the wizard as a user goes through it: the next
// medium is the same. For every standard that the system writes.
//
// KEEP_MEDIA=FOLDER leaves the media there, two folders for each standard; KEEP_PICTURES=FOLDER pictures of
// the wizard.
#include "CreateUnit.h"
#include "DeliveryDocuments.h"
#include "DeliveryStandards.h"
#include "DiscPrompts.h"
#include "Messages.h"
#include "Progress.h"
#include "SampleDelivery.h"
#include "Text.h"
#include "WindowLook.h"
#include "WizardUser.h"
#include "frmImportXML.h"
#include "mdlStringConv.h"

#include <QDirIterator>
#include <QLineEdit>
#include <QRegularExpression>
#include <QTest>

// Each data row runs one chain in its own folder: a filled sample job is exported to "before",
// that medium is imported into "job", and the imported database is exported to "after". Two
// comparisons follow, one of the texts in both databases by table and column, one of both media
// file by file. Every step needs what the step before it left behind, so the path of the imported
// job is checked before anything is exported from it. A few differences that the import is
// expected to make are filtered out at the end.
class ThereAndBackTest : public QObject {
    Q_OBJECT

private slots:
    // Qt Test finds this by the suffix _data and runs everyStandard once for each row; the row's
    // tag also names its folder.
    void everyStandard_data() { addDeliveryStandards(true); }
    void everyStandard();

private:
    static void fill(SampleJob& job);
    static void exportJob(const QString& databaseFile, const QString& folder);
    QString importMedium(const QString& medium, const QString& folder);

    // Deleted along with the test object, so the media vanish unless KEEP_MEDIA points elsewhere.
    QTemporaryDir m_place;
};

// What the delivery of a small job doesn't have.
void ThereAndBackTest::fill(SampleJob& job) {
    const Database& database = job.database();
    database.insert("tManageKosyu", {{"ID", 2}, {"Kosyu", "土工"}, {"vno", 2}});
    database.insert("tManageKosyu", {{"ID", 3}, {"Koho", "機械掘削"}, {"vno", 3}});
    database.insert("tManageAddr", {{"ID", 2}, {"AddrCode", "13102"}, {"Addr", "東京都中央区"}, {"vno", 2}});
    // Quotes, ampersand and angle brackets have to be escaped in XML and come back unescaped.
    database.insert("tManageReserve", {{"ID", 2}, {"Reserve", "それは 'a' & \"b\" <c>、①"}, {"vno", 2}});
    database.insert("tManageRosen", {{"ID", 2}, {"RoadDivision", "1"}, {"vno", 2}}); // without a name
    database.insert("tManageRosen", {{"ID", 3}, {"RosenCode", "00003"}, {"Rosen", "△△川"}, {"vno", 3}});
    // RosenID 1 and 3 get two codes each and 2 gets none, so repeated rows must find their own
    // route again across a gap.
    for (const int route : {1, 3}) {
        database.insert("tManageKasenCode", {{"RosenID", route}, {"KasenCode", "8606040001"}, {"vno", 1}});
        database.insert("tManageKasenCode", {{"RosenID", route}, {"KasenCode", "8606040002"}, {"vno", 2}});
        database.insert("tManageLRCode", {{"RosenID", route}, {"LRCode", "10"}, {"vno", 1}});
    }
    database.insert("tManageSokuten",
                    {{"RosenID", 2}, {"PlacePSn", "0012"}, {"PlacePEm", "003"}, {"vno", 1}});
    database.insert("tManageSokuten", {{"RosenID", 3}, {"PlacePSm", "005"}, {"vno", 1}});
    database.insert("tManageKyorihyo",
                    {{"RosenID", 3}, {"PlaceMSn", "012"}, {"PlaceMEn", "013"}, {"vno", 1}});
    // A long text of 299 characters, two leading blanks and a real line break, each of which could
    // be cut or trimmed on the way.
    database.execute("UPDATE tManageInfo SET KojiRosen = '○○川', PlacePSn = '0012', PlaceMEm = '5', "
                     "CompNote = '備考', GyomuGaiyo = ?, KojiNaiyo = '  護岸の\r\n施工'",
                     {QString(299, u'あ')});

    // The inner call runs first and gives the parent, so earth is the ID of the lower folder.
    const int earth = job.addFolder("土工", job.addFolder("工事2"));
    job.addFolder("空のフォルダ", earth);
    const int photo = job.addPhoto(earth, "床掘 ～ 完了①",
                                   {{"Folder1", "工事2"},
                                    {"Folder2", "土工"},
                                    {"PicFileNameJP", "日本語.JPG"},
                                    {"Place", "No.10 の\r\n左岸"},
                                    {"ContractorNote", "幅 1,200mm\r\n\r\n高さ\t500"},
                                    {"StateNote", "状況"},
                                    {"PicFileNote", "予備"},
                                    {"PresentFlags", "1"},
                                    {"ManagedVal", "幅 1000 / 1002"}});
    job.addDrawing(photo, "平面図");
    job.addDrawing(photo, "断面図 & 詳細");
    for (const char* table :
         {"tPicInfoFolderNote", "tPicInfoShootNote", "tPicInfoManageNote", "tPicInfoNote"})
        for (const char* text : {"一行目", "二行目"})
            job.addNote(table, photo, text);
    // Both lines belong to drawing 1; the second drawing has no notes, which shows whether they
    // move to the wrong one.
    for (const int line : {1, 2})
        database.insert("tPicInfoDraNote", {{"PicInfoID", photo},
                                            {"DraViewNo", 1},
                                            {"ViewNo", line},
                                            {"Note", QString("図の予備%1").arg(line)}});
    job.addPhoto(earth, "床掘", {{"Folder1", "工事2"}, {"Folder2", "土工"}, {"ShootDate", ""}});
}

// Both exports run with these same options, so a difference between the media can only stem from
// the databases. Any logged error counts as a failure.
void ThereAndBackTest::exportJob(const QString& databaseFile, const QString& folder) {
    CreateUnit unit;
    unit.DatabaseFile = databaseFile;
    unit.SaveFolder = folder;
    unit.ExportStyleSheet = unit.CreateAllFolder = unit.AppendPicTitle = true;
    unit.MediaInfo = "予備";
    NoProgress nobody;
    DiscPrompts nothing;
    QVERIFY(unit.Export(nobody, nothing));
    QCOMPARE(unit.ErrorLogs().Count(), 0);
}

// Gives the path of the imported job, or else a text telling what went wrong. The caller compares
// the result with the expected path, so that text shows up in the failure message.
QString ThereAndBackTest::importMedium(const QString& medium, const QString& folder) {
    const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
    QStringList faults;
    WizardUser user;
    for (const char* page : {"introduction", "selectdata", "saveto", "confirm", "progress", "finish"})
        user.onPage[page] = [&](WizardFrame& wizard) {
            // findChild searches all pages of the wizard, so visibility decides whether the field
            // is on the page now shown. One handler can therefore serve every page.
            if (auto* source = wizard.findChild<QLineEdit*>("txtKoji"); source->isVisible())
                source->setText(medium);
            if (auto* target = wizard.findChild<QLineEdit*>("txtFolder"); target->isVisible())
                target->setText(folder);
            faults << WindowLook::faults(wizard, "import, " + wizard.currentPage());
        };
    frmImportXML wizard(true, nullptr);
    wizard.exec();
    // Pages without a fault may have added empty strings, which would make the list look filled.
    faults.removeAll(QString());
    if (!faults.isEmpty()) return faults.join(u'\n');
    // Without success, the visited pages and the last message tell how far the wizard got.
    return user.outcome.text == u"提出データの読み込みは正常に終了しました。" && wizard.OpenThisFile()
               ? wizard.ThisFile()
               : user.pages.join(u' ') + ' ' + user.outcome.text;
}

static QStringList filesOf(const QString& folder) {
    QStringList files;
    // Folders are listed too, so an empty one that gets lost is noticed. The folder must come
    // without a trailing slash: with "/x/before", 10 characters are cut and "/x/before/A/b"
    // becomes "A/b".
    for (QDirIterator file(folder, QDir::AllEntries | QDir::NoDotAndDotDot, QDirIterator::Subdirectories);
         file.hasNext();)
        files << file.next().sliced(folder.size() + 1);
    // QDirIterator promises no order.
    files.sort();
    return files;
}

static QByteArray contentOf(const QString& path) {
    QFile file(path);
    // A folder can't be opened as a file and gives an empty array, so folders present on both
    // sides count as equal.
    return file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
}

// The lines or files that aren't the same.
static QStringList differences(const QString& before, const QString& after) {
    QStringList found;
    const QStringList files = filesOf(before), others = filesOf(after);
    for (const QString& file : files)
        if (!others.contains(file)) found << "- " + file;
    for (const QString& file : others)
        if (!files.contains(file)) found << "+ " + file;
    for (const QString& file : files) {
        const QByteArray first = contentOf(before + '/' + file), second = contentOf(after + '/' + file);
        // A file missing on the other side is already listed with "- ".
        if (first == second || !others.contains(file)) continue;
        const QStringList lines = Text::fromCp932(first).split(u'\n'),
                          now = Text::fromCp932(second).split(u'\n');
        // Lines are compared by position, and value() gives an empty string past the end. An
        // inserted line thus shifts the rest: a, b against a, x, b gives "b -> x" and " -> b".
        if (!file.endsWith(u".XML") && !file.endsWith(u".TXT"))
            found << "! " + file;
        else
            for (qsizetype i = 0; i < std::max(lines.size(), now.size()); ++i)
                if (lines.value(i) != now.value(i))
                    found << lines.value(i).trimmed() + " -> " + now.value(i).trimmed();
    }
    return found;
}

// What the files of a standard carry, by table and column.
using Texts = QMap<QString, QStringList>;

static void addTexts(const DocumentElement& element, const char* table, const Database& job, Texts& texts) {
    const ElementSource& source = element.source;
    // This leaves out the whole branch, children included.
    if (source.kind == ElementSource::None || source.presence == ElementSource::WithoutIndex) return;
    // An element without a table of its own inherits that of its parent, and passes it on to its
    // children.
    if (*source.table) table = source.table;
    for (const DocumentElement& child : element.children)
        addTexts(child, table, job, texts);
    // A job has the texts of the supplement from the index file; joined ones lose their lines, and the others
    // tell of the medium.
    const char* column = source.kind == ElementSource::OrdererCode ? "NNOrderCode" : source.column;
    // The children are done by now, so returning here skips this one column only.
    if (!*column || *source.viewerColumn || source.kind == ElementSource::MediaNumber ||
        source.kind == ElementSource::Joined || source.kind == ElementSource::LedgerFolder ||
        source.kind == ElementSource::Software || source.kind == ElementSource::SoftwareName)
        return;
    QStringList& list = texts[QString("%1.%2").arg(table, column)];
    // Several elements or documents can name the same column; without clearing, its texts would be
    // listed twice.
    list.clear();
    for (Query row(job, QString("SELECT %1 FROM %2").arg(column, table)); row.next();)
        if (const QString text = row.text(0); !text.isEmpty())
            list << (source.converted ? mdlStringConv::ConvertStringForXml(text) : text);
    // Only the values count, not the order of the rows.
    list.sort();
}

static Texts textsOf(const QString& databaseFile, const StandardSettings& codes) {
    const Database job = Database::open(databaseFile, Database::Mode::ReadOnly);
    const DeliveryDocuments documents = DeliveryDocuments::of(codes);
    Texts texts;
    for (const DocumentFile& file : {documents.index, documents.supplement, documents.photo})
        if (const DocumentElement* root = DocumentTable::root(file))
            addTexts(*root, "tManageInfo", job, texts);
    for (const char* column : {"tPicInfoDra.DraFileName",                         // they are numbered anew
                               "tPicInfo.PicFileMIME", "tPicInfoDra.DraFileMIME", // media always tell it
                               "tPicInfo.KeyFlags", "tPicInfo.PresentFlags"})     // 0 stands for nothing
        texts.remove(column);
    return texts;
}

void ThereAndBackTest::everyStandard() {
    QFETCH(int, setting);
    const Standards::Setting& choice = *Standards::setting(setting);
    SampleDelivery sample;
    SampleJob& job = sample.job;
    fill(job);
    sample.useStandard(codesOf(choice));
    if (choice.indexC == 19 || choice.indexD == 14) // later ones are of the next edition
        job.database().execute("UPDATE tManageInfo SET KojiBegin = '20070401', GyomuBegin = '20070401'");
    // From here on the database is used by its path alone, so all changes to the job have to come
    // before this.
    job.close();

    const QString folder =
        QDir(qEnvironmentVariable("KEEP_MEDIA", m_place.path())).filePath(QTest::currentDataTag());
    // A kept folder still holds the media of an earlier run, whose files would turn up as
    // differences.
    QDir(folder).removeRecursively();
    exportJob(job.databaseFile(), folder + "/before");
    const QString back = importMedium(folder + "/before", folder + "/job");
    QCOMPARE(back, folder + "/job/Photo.lxg");
    exportJob(back, folder + "/after");
    // Both databases are read with the codes of the chosen standard, even if the import changed
    // it. The keys depend on these codes alone, so going through one map covers both.
    const Texts texts = textsOf(job.databaseFile(), codesOf(choice)), read = textsOf(back, codesOf(choice));
    for (auto text = texts.begin(); text != texts.end(); ++text)
        QVERIFY2(read[text.key()] == *text,
                 qPrintable(text.key() + ": " + read[text.key()].join(u'|') + " isn't " + text->join(u'|')));

    const bool isBuildings = choice.photo == 7 || choice.photo == 8;
    QStringList found = differences(folder + "/before", folder + "/after");
    // Entries for whole files end with the file name, so "- a.BMP" and "! a.BMP" are both dropped.
    if (isBuildings)
        found.removeIf([](const QString& line) { return line.endsWith(u".BMP"); }); // JPEGs meanwhile
    if (choice.photo == 5 || choice.photo == 6) // read back as their successors
        found.removeIf([](const QString& line) {
            // Matches names such as PHOTO.XSL or PHOTO05.DTD in file entries, and also the changed
            // XML lines that name the DTD or the standard.
            static const QRegularExpression standard("PHOTO\\w*\\.(DTD|XSL)|DTD_version|適用要領基準");
            return line.contains(standard);
        });
    QVERIFY2(found.isEmpty(), qPrintable(found.join(u'\n')));
}

// The wizard consists of widgets and needs the QApplication that this macro sets up. The moc file
// has to follow because the Q_OBJECT class is declared in a source file.
QTEST_MAIN(ThereAndBackTest)
#include "tst_ThereAndBack.moc"
