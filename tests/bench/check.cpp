// Checks a photo management file of many photos, with a look at each picture, and times xmllint on the same
// file. Usage: bench_check [number of photos] [2002: by that year's standard]
#include "CheckPHOTO03.h"
#include "Text.h"

#include <QApplication>
#include <QBuffer>
#include <QDir>
#include <QImage>
#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <sys/resource.h>

namespace {

// Writes a photo management file with its pictures, then runs CheckPHOTO03 and xmllint on it and
// compares their processor times. The texts here are templates: a head, one block for each photo
// and a closing tag, in two forms for two editions of the standard. write() puts them together,
// and best() takes the least time of five runs, from this process for the check and from its
// children for xmllint. In a block, %1 is the plain number and %2 the one padded for the file
// name.
const QString photo = R"( <写真情報>
  <写真ファイル情報>
   <シリアル番号>%1</シリアル番号>
   <写真ファイル名>P%2.JPG</写真ファイル名>
   <メディア番号>1</メディア番号>
  </写真ファイル情報>
  <撮影工種区分>
   <写真-大分類>工事</写真-大分類>
   <写真区分>出来形管理写真</写真区分>
   <工種>護岸工</工種>
   <種別>法覆護岸工</種別>
   <細別>コンクリートブロック張</細別>
   <写真タイトル>法覆護岸工　張ブロック出来形測定　No.%1</写真タイトル>
   <工種区分予備>右岸下流側</工種区分予備>
  </撮影工種区分>
  <撮影情報>
   <撮影箇所>○○川右岸 No.%1+20.0</撮影箇所>
   <撮影年月日>2008-06-01</撮影年月日>
  </撮影情報>
  <代表写真>0</代表写真>
  <提出頻度写真>1</提出頻度写真>
  <施工管理値>幅 設計 1000 実測 1005、高さ 設計 500 実測 502</施工管理値>
 </写真情報>
)";

const QString head = R"(<?xml version="1.0" encoding="shift_jis" ?>
<!DOCTYPE photodata SYSTEM "PHOTO05.DTD" >
<photodata DTD_version="05">
 <基礎情報>
  <写真フォルダ名>PHOTO/PIC</写真フォルダ名>
  <適用要領基準>土木200805-01</適用要領基準>
 </基礎情報>
)";

// The older form names the MIME type, wraps the control values in an element of their own and has
// neither of the two flags that end the newer block. Each form has to go with its own head, or
// validation fails.
const QString photo2002 = R"( <写真情報>
  <写真ファイル情報>
   <シリアル番号>%1</シリアル番号>
   <写真ファイル名>P%2.JPG</写真ファイル名>
   <メディア番号>1</メディア番号>
   <写真MIME>image/jpeg</写真MIME>
  </写真ファイル情報>
  <撮影工種区分>
   <写真-大分類>工事</写真-大分類>
   <写真区分>出来形管理写真</写真区分>
   <工種>護岸工</工種>
   <種別>法覆護岸工</種別>
   <細別>コンクリートブロック張</細別>
   <写真タイトル>法覆護岸工　張ブロック出来形測定　No.%1</写真タイトル>
   <工種区分予備>右岸下流側</工種区分予備>
  </撮影工種区分>
  <撮影情報>
   <撮影箇所>○○川右岸 No.%1+20.0</撮影箇所>
   <撮影年月日>2008-06-01</撮影年月日>
  </撮影情報>
  <施工管理値情報>
   <施工管理値>幅 設計 1000 実測 1005、高さ 設計 500 実測 502</施工管理値>
  </施工管理値情報>
 </写真情報>
)";

const QString head2002 = R"(<?xml version="1.0" encoding="shift_jis" ?>
<!DOCTYPE photodata SYSTEM "PHOTO02.DTD" >
<photodata DTD_version="02">
 <基礎情報>
  <写真フォルダ名>PHOTO/PIC</写真フォルダ名>
  <参考図フォルダ名>PHOTO/DRA</参考図フォルダ名>
 </基礎情報>
 <ソフトウェア情報>
  <ソフトウェア名>Lumidex</ソフトウェア名>
 </ソフトウェア情報>
)";

// Makes the folder PIC beside the file and puts the same small JPEG there under each name, so that
// every file name in the XML has its picture.
void write(const QString& path, int count, bool isOlder) {
    const QDir folder(QFileInfo(path).path());
    folder.mkdir("PIC");
    QBuffer jpeg;
    QImage(320, 240, QImage::Format_RGB32).save(&jpeg, "jpg");
    for (int i = 1; i <= count; ++i) {
        QFile picture(folder.filePath(QString("PIC/P%1.JPG").arg(i, 7, 10, QChar('0'))));
        if (!picture.open(QIODevice::WriteOnly) || picture.write(jpeg.data()) < 0)
            qFatal("can't write pictures");
    }
    QFile file(path);
    if (!file.open(QIODevice::WriteOnly)) qFatal("can't write %s", qPrintable(path));
    // The head declares shift_jis, so the text must be in that encoding and not in UTF-8.
    file.write(Text::toCp932(isOlder ? head2002 : head));
    // The first arg() fills every %1, the second fills %2: photo 12 gets the serial number 12 and
    // the file P0000012.JPG.
    for (int i = 1; i <= count; ++i)
        file.write(Text::toCp932((isOlder ? photo2002 : photo).arg(i).arg(i, 7, 10, QChar('0'))));
    file.write("</photodata>\n");
}

// The best of a few runs, in milliseconds of the processor: what other programs take doesn't count.
template <typename Step>
double best(int who, Step step) {
    // User and system time together. For RUSAGE_CHILDREN the system counts only children that have
    // ended and been waited for, as QProcess::execute does.
    const auto used = [who] {
        rusage usage;
        getrusage(who, &usage);
        const auto milliseconds = [](const timeval& time) {
            return double(time.tv_sec) * 1e3 + double(time.tv_usec) / 1e3;
        };
        return milliseconds(usage.ru_utime) + milliseconds(usage.ru_stime);
    };
    double result = 1e9;
    for (int run = 0; run < 5; ++run) {
        const double before = used();
        step();
        result = std::min(result, used() - before);
    }
    return result;
}

} // namespace

int main(int argc, char** argv) {
    const QApplication application(argc, argv);
    // At least one photo: atoi gives 0 for text that isn't a number.
    const int count = argc > 1 ? qMax(1, atoi(argv[1])) : 10'000;
    // Any second argument chooses the older form, whatever it says.
    const bool isOlder = argc > 2;
    const QTemporaryDir folder;
    const QString file = folder.filePath("PHOTO.XML"), dtd = isOlder ? "PHOTO02.DTD" : "PHOTO05.DTD";
    write(file, count, isOlder);
    // The DOCTYPE names the DTD without a path, so it has to lie in the folder of the XML file.
    if (!QFile::copy(QApplication::applicationDirPath() + "/../install-data/DEFINE/KK/" + dtd,
                     folder.filePath(dtd)))
        qFatal("build the install folder's files first");
    std::printf("%d photos, %.1f MB\n", count, double(QFileInfo(file).size()) / 1e6);

    int findings = 0;
    const double ours = best(RUSAGE_SELF, [&] {
        // A new CheckRun for each run, so findings don't add up over the five; the number printed
        // is that of the last run.
        CheckRun run;
        run.CheckWizard = true;
        CheckPHOTO03(isOlder ? 2 : 14, file, run).Check();
        findings = run.ErrorLogs->Count();
    });
    rusage usage;
    // Linux gives the peak in kilobytes. It covers the whole process up to here, the writing of
    // the test file included.
    getrusage(RUSAGE_SELF, &usage);
    std::printf("check    %8.0f ms, %ld MB at most, %d findings\n", ours, usage.ru_maxrss / 1024, findings);

    const double theirs = best(RUSAGE_CHILDREN, [&] {
        // A file that xmllint finds invalid ends the program, as its time would say nothing.
        if (QProcess::execute("xmllint", {"--valid", "--noout", "--nonet", file}) != 0) qFatal("not valid");
    });
    std::printf("xmllint  %8.0f ms; the check takes %.2f times as long\n", theirs, ours / theirs);
}
