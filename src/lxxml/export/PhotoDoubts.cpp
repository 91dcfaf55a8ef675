/*
 * Looks for what is probably wrong in the photos that would be delivered, beyond their mere form.
 * doubtsAbout() first asks which texts the standard has no place for, then goes through the photos
 * once and tests dates, titles, folders and measured values. The shooting days are only collected
 * on the way: whether single photos or the period of the works is at fault shows when all have
 * been counted, so their doubts come last. A doubt with photo 0 concerns the job as a whole.
 */
#include "PhotoDoubts.h"

#include "BuildingTexts.h"
#include "Codes.h"
#include "Database.h"
#include "Dates.h"
#include "DefaultFolders.h"
#include "DocumentTable.h"
#include "DocumentValues.h"
#include "KanriTables.h"
#include "NewPhotos.h"
#include "Options.h"
#include "PhotoItems.h"
#include "Standards.h"
#include "Text.h"
#include "basFileIO.h"
#include "mdlKanriGridMain.h"
#include "mdlXMLDateFormat.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

struct Period {
    QDate begin, end; // invalid: open
    QString name;
};

// Without a record both days stay invalid, so no photo can be too early or too late.
Period periodOf(const Database& job, bool isEngagement) {
    Query record(job, isEngagement ? "SELECT GyomuBegin, GyomuEnd FROM tManageInfo LIMIT 1"
                                   : "SELECT KojiBegin, KojiEnd FROM tManageInfo LIMIT 1");
    const QString name = isEngagement ? "履行期間" : "工期";
    if (!record.next()) return {{}, {}, name};
    return {Dates::parseWritten(record.text(0)), Dates::parseWritten(record.text(1)), name};
}

// When the photos were taken, beside the period: a camera's clock may have been wrong.
class ShootingDays {
public:
    explicit ShootingDays(const Period& period) : m_period(period) {}

    // A disaster comes before the works that repair what it did.
    void add(int photo, const QDate& shot, bool isOfDisaster) {
        // Photos without a usable date count too: they are part of the whole against which the
        // outsiders are weighed.
        ++m_count;
        if (!shot.isValid()) return;
        const auto& [begin, end, name] = m_period;
        // Tested before the period, so that a photo from the future isn't also counted as late.
        if (shot > m_today) {
            m_ahead << photo;
        } else if (begin.isValid() && shot < begin) {
            if (isOfDisaster) return;
            m_early << photo;
            // These stay in m_early as well. If the works begin on 2024-04-01, a photo of
            // 2023-04-01 is merely early, one of 2023-03-31 is of another time.
            if (shot < begin.addYears(-1)) m_ofOtherTimes << photo;
        } else if (end.isValid() && shot > end) {
            m_late << photo;
        }
    }

    QList<PhotoDoubt> doubts() const {
        // The check's own finding.
        static const QString outside = "撮影年月日が工期内に収まっていません。";
        QList<PhotoDoubt> doubts;
        const auto tell = [&](const QList<int>& photos, const QString& text) {
            for (const int photo : photos)
                doubts.append({photo, text, outside});
        };
        // Told in any case, since a wrong period can't explain a day that is still to come.
        tell(m_ahead, "撮影年月日が今日より後です。カメラの時計を確認して、撮影年月日を直して下さい。");
        const QString& name = m_period.name;
        const QString days = QString("%1（%2～%3）")
                                 .arg(name, Dates::format(m_period.begin, "yyyy/mm/dd"),
                                      Dates::format(m_period.end, "yyyy/mm/dd"));
        // When most lie outside it's the period that is wrong: that of a new job is one day.
        if (const qsizetype outsiders = m_early.size() + m_late.size(); outsiders * 2 > m_count) {
            // Of 10 photos, 6 outside lead here; with 5 the photos are told one by one.
            doubts.append({0,
                           QString("写真 %1 枚の撮影年月日が%2内に収まっていません。%3を直して下さい。")
                               .arg(QString::number(outsiders), days, name),
                           outside});
            return doubts;
        }
        // Some show the place before the works began.
        tell(m_ofOtherTimes, QString("撮影年月日が%1の開始より 1 年以上前です。"
                                     "カメラの時計を確認して、撮影年月日を直して下さい。")
                                 .arg(name));
        tell(m_late,
             QString("撮影年月日が%1内に収まっていません。%2か撮影年月日を直して下さい。").arg(days, name));
        return doubts;
    }

private:
    const Period m_period;
    // Taken once, so that all photos are compared with the same day even around midnight.
    const QDate m_today = QDate::currentDate();
    int m_count = 0; // of all
    QList<int> m_early, m_late, m_ahead, m_ofOtherTimes;
};

// The import takes the file's name for the title: a good one is wanted, one that a camera made isn't.
bool isCameraName(const QString& title, const QString& file) {
    static const QRegularExpression number("[0-9]{4}"), japanese("[\\p{Han}\\p{Hiragana}\\p{Katakana}]");
    const QString name = Text::toNarrow(title);
    // The title "DSC_0012" of the file DSC_0012.JPG is a camera's, "IMG_12" has too few digits,
    // and a title with Japanese characters never counts. Narrowing lets full-width digits match
    // too.
    return name.contains(number) && !name.contains(japanese) &&
           name.compare(Text::toNarrow(basFileIO::GetFileBaseName(file)), Qt::CaseInsensitive) == 0;
}

// Texts that every job takes, and only some standards have a place for.
struct Extra {
    PhotoItem item;
    int level = 0; // of the folder that has it for its name, unless the photo lies above: then it was typed
};
constexpr Extra extras[] = {
    {PhotoItem::PicFileNameJP}, {PhotoItem::PicFileNote},   {PhotoItem::Folder2, 2},
    {PhotoItem::Folder3, 3},    {PhotoItem::Folder4, 4},    {PhotoItem::Folder5, 5},
    {PhotoItem::FolderNote, 6}, {PhotoItem::DraFileNameJP}, {PhotoItem::DraFileNote},
    {PhotoItem::ShootNote},     {PhotoItem::KanriNote},     {PhotoItem::StateNote},
    {PhotoItem::PicInfoNote},
};

// Searches the whole tree below the element, as a text may be stored by a column or by a table of
// its own.
bool holds(const DocumentElement& element, const QByteArray& source) {
    return source == element.source.column || source == element.source.table ||
           std::ranges::any_of(element.children, [&](const auto& child) { return holds(child, source); });
}

bool hasPlaceFor(const PhotoItemInfo& item, int standard) {
    if (includes(PhotoCodes::buildings, standard)) return BuildingTexts::hasOfPhoto(item.column);
    const DocumentElement* root = DocumentTable::root(DocumentKind::Photo, standard);
    // Without a table of elements for the standard nothing can be said, so the item passes as
    // having a place.
    return !root || holds(*root, *item.noteTable ? item.noteTable : item.column);
}

// Whether a photo has the text, in SQL. Without places for the names of folders, media have the folders.
QString isTyped(const PhotoItemInfo& item, int level) {
    // An empty noteTable means that the text is in a column: of tPicInfoDra for items of drawings,
    // else of tPicInfo.
    const QString table = *item.noteTable ? item.noteTable : item.isDrawingItem() ? "tPicInfoDra" : "";
    QString condition = QString("%1 <> ''").arg(item.column);
    if (!table.isEmpty())
        condition = QString("EXISTS (SELECT 1 FROM %1 AS part WHERE part.PicInfoID = tPicInfo.PicInfoID "
                            "AND part.%2)")
                        .arg(table, condition);
    // With level 3, a photo in a folder of level 2 has a typed text, while one in a folder of
    // level 4 has the name of a folder above it. A photo whose folder isn't found makes the
    // comparison NULL and is passed over.
    if (level > 0)
        condition += QString(" AND (SELECT Level FROM tPicInfoFolder AS folder "
                             "WHERE folder.FolderID = tPicInfo.FolderID) < %1")
                         .arg(level);
    return condition;
}

} // namespace

// `photos` has to end within its WHERE clause, because a condition is appended, and give the
// photo's number as its first column.
static void addExtras(const Database& job, int standard, const QString& photos, QList<PhotoDoubt>& doubts) {
    for (const Extra& extra : extras) {
        const PhotoItemInfo& item = PhotoItems::info(extra.item);
        if (hasPlaceFor(item, standard)) continue;
        for (Query photo(job, photos + " AND " + isTyped(item, extra.level)); photo.next();)
            doubts.append(
                {photo.number(0),
                 QString("%1は、適用している基準では提出データに含まれません。").arg(item.captionText())});
    }
}

static bool losesDigits(const Database& job, const QString& values, int table) {
    const bool isBlank = mdlKanriGridMain::IsBlankText(values);
    // Tested before the rows are read, which would otherwise cost a query for each photo. Blank
    // values matter only with the option on.
    if (table == 0 || (isBlank && !Options::isOn(Option::KanriTableUseXML))) return false;
    return mdlKanriGridMain::LosesDigits(values, KanriTables::readRows(job, table));
}

QList<PhotoDoubt> doubtsAbout(const Database& job) {
    const StandardSettings codes = ReadStandardSettings(job);
    QList<PhotoDoubt> doubts;
    ShootingDays days(periodOf(job, codes.IndexD != 0));
    const QString columns = "SELECT %1%2 FROM tPicInfo WHERE FlagsXMLExport <> 0 AND FolderID > 0";
    const QString numberOf = Standards::photoNumber(codes.Photo);
    addExtras(job, codes.Photo, columns.arg(numberOf, QString()), doubts);
    // The loop reads these columns by position, starting with 0 for the number, so a new one
    // belongs at the end. ORDER BY 1 sorts by that number.
    for (Query photo(job,
                     columns.arg(numberOf, ", ShootDate, PicFileTitle, PicFileOrg, FigFileName <> '' AND NOT "
                                           "EXISTS (SELECT 1 FROM tPicInfoDra WHERE PicInfoID = "
                                           "tPicInfo.PicInfoID AND DraFileName <> ''), Folder2, ManagedVal, "
                                           "ManagedTableID, Folder1") +
                         " ORDER BY 1");
         photo.next();) {
        const int number = photo.number(0);
        const QString date = DocumentValues::date(photo.text(1), TextForm::HyphenDate);
        // The form is tested first, so that text which merely resembles a date isn't parsed into
        // some day.
        const QDate shot = mdlXMLDateFormat::IsHyphenDateFormat(date) ? Dates::parse(date) : QDate();
        // An empty date raises no doubt here, yet the photo is still passed on to `days`.
        if (!date.isEmpty() && !shot.isValid())
            doubts.append({number,
                           QString("撮影年月日 '%1' は日付ではありません。記入し直して下さい。").arg(date),
                           QString("'%1' は撮影年月日の命名規則に従っていません。").arg(date)});
        days.add(number, shot, photo.text(5) == u"災害写真");
        if (photo.text(3) == NewPhotos::placeholderFile)
            doubts.append({number, "仮写真のままです。実際の写真に差し替えて下さい。"});
        if (isCameraName(photo.text(2), photo.text(3)))
            doubts.append({number, "写真タイトルが、カメラの付けたファイル名のままです。"
                                   "写真の内容がわかるタイトルに直して下さい。"});
        // The query yields this only for a photo with a figure and no drawing that has a file.
        if (photo.number(4))
            doubts.append({number, "豆図は提出データに含まれません。"
                                   "提出するものは、参考図に入れて下さい。"});
        if (Text::toNarrow(photo.text(8)) == DefaultFolders::anyBuilding)
            doubts.append({number, QString("フォルダ名が「%1」のままです。建物の名前に変更して下さい。")
                                       .arg(DefaultFolders::anyBuilding)});
        if (losesDigits(job, photo.text(6), photo.number(7)))
            doubts.append({number, mdlKanriGridMain::DigitsNotice()});
    }
    // Only now has every photo been counted, which the comparison with the period needs.
    return doubts + days.doubts();
}
