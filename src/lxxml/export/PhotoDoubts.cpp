#include "PhotoDoubts.h"

#include "Database.h"
#include "Dates.h"
#include "DocumentValues.h"
#include "Standards.h"
#include "Text.h"
#include "basFileIO.h"
#include "mdlXMLDateFormat.h"

#include <QRegularExpression>

namespace {

struct Period {
    QDate begin, end; // invalid: open
    QString name;
};

Period periodOf(const Database& job, bool isEngagement) {
    Query record(job, isEngagement ? "SELECT GyomuBegin, GyomuEnd FROM tManageInfo LIMIT 1"
                                   : "SELECT KojiBegin, KojiEnd FROM tManageInfo LIMIT 1");
    const QString name = isEngagement ? "履行期間" : "工期";
    if (!record.next()) return {{}, {}, name};
    return {Dates::parse(record.text(0)), Dates::parse(record.text(1)), name};
}

// The import takes the file's name for the title: a good one is wanted, one that a camera made isn't.
bool isCameraName(const QString& title, const QString& file) {
    static const QRegularExpression number("[0-9]{4}"), japanese("[\\p{Han}\\p{Hiragana}\\p{Katakana}]");
    const QString name = Text::toNarrow(title);
    return name.contains(number) && !name.contains(japanese) &&
           name.compare(Text::toNarrow(basFileIO::GetFileBaseName(file)), Qt::CaseInsensitive) == 0;
}

} // namespace

QList<PhotoDoubt> doubtsAbout(const Database& job) {
    const StandardSettings codes = ReadStandardSettings(job);
    const Period period = periodOf(job, codes.IndexD != 0);
    QList<PhotoDoubt> doubts;
    QList<int> early, late;
    int count = 0;
    for (Query photo(job, QString("SELECT %1, ShootDate, PicFileTitle, PicFileOrg, FigFileName <> '' AND NOT "
                                  "EXISTS (SELECT 1 FROM tPicInfoDra WHERE PicInfoID = tPicInfo.PicInfoID "
                                  "AND DraFileName <> '') FROM tPicInfo "
                                  "WHERE FlagsXMLExport <> 0 AND FolderID > 0 ORDER BY 1")
                              .arg(Standards::photoNumber(codes.Photo)));
         photo.next(); ++count) {
        const int number = photo.number(0);
        const QString date = DocumentValues::date(photo.text(1), TextForm::HyphenDate);
        const QDate shot = mdlXMLDateFormat::IsHyphenDateFormat(date) ? Dates::parse(date) : QDate();
        if (!date.isEmpty() && !shot.isValid())
            doubts.append({number,
                           QString("撮影年月日 '%1' は日付ではありません。記入し直して下さい。").arg(date),
                           QString("'%1' は撮影年月日の命名規則に従っていません。").arg(date)});
        if (shot.isValid() && period.begin.isValid() && shot < period.begin) early << number;
        if (shot.isValid() && period.end.isValid() && shot > period.end) late << number;
        if (isCameraName(photo.text(2), photo.text(3)))
            doubts.append({number, "写真タイトルが、カメラの付けたファイル名のままです。"
                                   "写真の内容がわかるタイトルに直して下さい。"});
        if (photo.number(4))
            doubts.append({number, "豆図は提出データに含まれません。"
                                   "提出するものは、参考図に入れて下さい。"});
    }

    // Some show the place before the works began.
    const QList<int> outside = early.size() * 2 > count ? early + late : late;
    const auto text = [](const QDate& date) { return Dates::format(date, "yyyy/mm/dd"); };
    for (const int number : outside)
        doubts.append({number,
                       QString("撮影年月日が%1（%2～%3）内に収まっていません。%1か撮影年月日を直して下さい。")
                           .arg(period.name, text(period.begin), text(period.end)),
                       "撮影年月日が工期内に収まっていません。"});
    return doubts;
}
