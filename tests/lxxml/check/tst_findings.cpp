// Checks media from anywhere by the rules of their standards and leaves what it finds as a table.
//
// CHECK_MEDIA=FOLDER checks every medium that lies in the folder; its findings.tsv has a line for each
// finding: the medium's folder, the file, the line, the text.
#include "CheckUnit.h"
#include "MediaPrompts.h"
#include "Paths.h"
#include "SampleDelivery.h"
#include "StandardVersion.h"
#include "basRegCtrlEx.h"

#include <QDir>
#include <QTest>

namespace {

// The further discs lie beside the first, as the export leaves them.
struct Neighbours : MediaPrompts {
    QString place;

    Disc insertDisc(int number, QString& folder) override {
        const QString disc = Paths::resolve(QString("%1/DISK%2").arg(place).arg(number));
        if (folder == disc || !QFileInfo(disc).isDir()) return Disc::Ignored;
        folder = disc;
        return Disc::Inserted;
    }
};

// The folders of media, as paths below the given one. Any folder with pictures may be one of building works:
// those that lie in the given folder are, when nothing else lies in them.
QStringList mediaIn(const QString& folder, const QString& path = ".", int depth = 0) {
    constexpr int deepest = 3;
    StandardVersion medium;
    const bool isMedium = medium.GetVersion(folder + '/' + path);
    if (isMedium && QFileInfo(medium.RootFile).isFile()) return {path};
    QStringList media;
    if (depth == deepest) return media;
    for (const QString& name :
         QDir(folder + '/' + path).entryList(QDir::Dirs | QDir::NoDotAndDotDot, QDir::Name))
        media << mediaIn(folder, depth == 0 ? name : path + '/' + name, depth + 1);
    return media.isEmpty() && isMedium && depth == 1 ? QStringList{path} : media;
}

QStringList check(const QString& folder, const QString& path) {
    StandardVersion medium;
    medium.GetVersion(folder + '/' + path);
    Neighbours neighbours;
    neighbours.place = QFileInfo(QDir::cleanPath(folder + '/' + path)).path();
    CheckUnit unit;
    unit.CheckWizard = true;
    unit.Rules = CheckSettings::Rules::Standard;
    unit.Prompts = &neighbours;
    unit.StandardTypeIndexC = medium.Codes.IndexC;
    unit.StandardTypeIndexD = medium.Codes.IndexD;
    unit.StandardTypePhoto = medium.Codes.Photo;
    unit.PathIndex = medium.RootFile;
    unit.PathPhoto = medium.PhotoFile;
    NoProgress nobody;
    unit.CheckStart(nobody);
    QStringList lines;
    for (const auto& finding : *unit.ErrorLogs)
        lines << QStringList{path, finding->SrcName, QString::number(finding->SrcID4),
                             finding->ErrMessage.simplified()}
                     .join('\t');
    return lines;
}

// Returns the number of media.
qsizetype checkAll(const QString& folder) {
    const QStringList media = mediaIn(folder);
    QFile table(folder + "/findings.tsv");
    if (!table.open(QIODevice::WriteOnly)) qFatal("can't write %s", qPrintable(table.fileName()));
    for (const QString& path : media)
        for (const QString& line : check(folder, path))
            table.write(line.toUtf8() + '\n');
    return media.size();
}

} // namespace

class FindingsTest : public QObject {
    Q_OBJECT

private slots:
    void writesTheTable() {
        SampleDelivery sample;
        const QString good = sample.deliver({.IndexC = 20, .Photo = 14}),
                      broken = sample.deliver({.IndexD = 15, .Photo = 14});
        QVERIFY(QFile::resize(broken + "/PHOTO/PIC/P0000002.JPG", 0));
        const QString place = QFileInfo(good).path();
        QCOMPARE(checkAll(place), 2);
        QFile table(place + "/findings.tsv");
        QVERIFY(table.open(QIODevice::ReadOnly));
        const QStringList lines = QString::fromUtf8(table.readAll()).split('\n', Qt::SkipEmptyParts);
        QCOMPARE(lines.size(), 1);
        const QStringList cells = lines[0].split('\t');
        QCOMPARE(cells.size(), 4);
        QCOMPARE(cells[0] + ' ' + cells[1], QFileInfo(broken).fileName() + " PHOTO.XML");
        QCOMPARE(cells[3], "写真ファイル 'P0000002.JPG' は空です。");
    }

    // Only equipment has photos of its making.
    void theJobTellsTheKindOfWorks_data() {
        QTest::addColumn<QString>("kinds");
        QTest::addColumn<int>("choice");
        QTest::addColumn<bool>("isEquipment");
        QTest::newRow("equipment") << "機械,電気" << 0 << true;
        QTest::newRow("equipment of a building") << "建築機械" << 1 << false;
        QTest::newRow("civil works") << "土木,建築" << 1 << false;
        for (const int choice : {0, 1}) {
            QTest::addRow("both, choice %d", choice) << "土木,機械" << choice << (choice == 1);
            QTest::addRow("untold, choice %d", choice) << "" << choice << (choice == 1);
        }
    }
    void theJobTellsTheKindOfWorks() {
        QFETCH(QString, kinds);
        SampleDelivery sample;
        sample.job.database().execute("UPDATE tManageInfo SET KojiTypeJS = ?", {kinds});
        sample.job.database().execute("UPDATE tPicInfo SET Folder2 = '機器製作写真'");
        const QString folder = sample.deliver({.IndexC = 22, .Photo = 16});
        QFETCH(int, choice);
        basRegCtrlEx::SaveAppSetting("Common", "RulePhotoJSType", choice);
        const QStringList refused = check(folder, ".").filter("のいずれかを記入して下さい。");
        basRegCtrlEx::SaveAppSetting("Common", "RulePhotoJSType", 0);
        QTEST(refused.isEmpty(), "isEquipment");
    }

    void checksTheGivenMedia() {
        const QString folder = qEnvironmentVariable("CHECK_MEDIA");
        if (folder.isEmpty()) QSKIP("CHECK_MEDIA names no folder");
        const qsizetype media = checkAll(folder);
        qInfo("%lld media, findings in %s/findings.tsv", qlonglong(media), qPrintable(folder));
        QVERIFY2(media > 0, "no medium lies there");
    }
};

QTEST_MAIN(FindingsTest)
#include "tst_findings.moc"
