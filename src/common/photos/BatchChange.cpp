/*
 * Applies one set of changes to many photos of a job in a single transaction, with progress that
 * the user can break off. Dates are read from the photo files before the transaction, and the
 * files' own dates follow only after the commit. Giving up in between skips the commit, and the
 * whole set is tried again if the user decides to go on. The counting functions let a caller learn
 * beforehand how many photos a change would reach.
 */
#include "BatchChange.h"

#include "Dates.h"
#include "Failure.h"
#include "JsonList.h"
#include "Paths.h"
#include "PhotoInput.h"
#include "Progress.h"
#include "ProjectDatabase.h"
#include "RichText.h"
#include "ShootingDay.h"
#include "mdlKanriGridMain.h"
#include "mdlLXCommon.h"
#include "mdlLXDBPicInfoData.h"

using namespace BatchChange;

namespace {

// A photo that has only the form that is to be made of the other one keeps it.
bool takes(const PicInfo3& photo, const Values& change) {
    const bool hasText = !photo.KanriText.isEmpty();
    const bool hasTable = mdlKanriGridMain::HasGridText(photo.KanriRows);
    // onlyEmpty looks at the form that is to be written: the table here, the text in the two other
    // cases.
    if (change.how == Values::TextToTable)
        return mdlKanriGridMain::HasRichText(photo.KanriText) && !(change.onlyEmpty && hasTable);
    // A new text needs no source, but a text made from the table needs a table with something in
    // it.
    return !(change.onlyEmpty && hasText) && (change.how == Values::NewText || hasTable);
}

bool takes(const QString& date, const ShootDate& change) {
    // With Nothing as the source, onlyEmpty doesn't count and photos that have a date are taken as
    // well. With another source and onlyEmpty set, a photo with a stored date is left out.
    return !change.onlyEmpty || change.from == ShootDate::Nothing || date.isEmpty();
}

// The numbers travel as one bound JSON text that SQLite unpacks, so the statement stays the same
// for any number of photos and the limit on bound values doesn't matter.
constexpr const char* itsPhotos = "PicInfoID IN (SELECT value FROM json_each(?))";
// As SQL; flags are texts, and "0" in jobs that were read from a medium.
constexpr const char* isRepresentative = "ifnull(CAST(KeyFlags AS INTEGER), 0) = 1";
// An empty text is cast to 0 and a null is turned into 0 by ifnull, so both count as not set.
constexpr const char* isForSubmission = "ifnull(CAST(PresentFlags AS INTEGER), 0) = 1";

// Carries one batch through its stages, in the order readDays, all, bringFilesAlong. readDays
// fills m_days for setDates, and setDates fills m_dated for bringFilesAlong. Job, photos, changes
// and progress are held by reference, so they must outlive the object. m_what is the message that
// goes with each step of the progress and is set before a stage begins.
class Run {
public:
    Run(ProjectDatabase& job, const QList<int>& photos, const Changes& changes, Progress& progress)
        : m_job(job),
          m_database(job.RequireConnection()),
          m_photos(photos),
          m_list(jsonOf(photos)),
          m_changes(changes),
          m_progress(progress) {}

    bool readDays(); // before the changes: files take long, and meanwhile others can save
    bool all();
    void bringFilesAlong(); // once the changes are there for good

private:
    bool setText(PhotoItem item, const QString& text, bool onlyEmpty = false);
    bool setDates(const ShootDate& change);
    bool setValues(const Values& change);
    bool makeTexts(const Values& change);
    bool makeTables(const Values& change);
    // One statement for all photos; its values come before the list of photos.
    void set(const QString& assignments, const QVariantList& values = {}, const QString& condition = "1");
    void setPrinting(const Printing& change);
    void setDelivery(Delivery change);

    // False once the user gave up.
    bool isDone(qsizetype count) {
        // At least 1 as the divisor, so that an empty list of photos doesn't divide by zero.
        return m_progress.step(double(count) / double(std::max(m_photos.size(), qsizetype(1))), m_what);
    }

    ProjectDatabase& m_job;
    const Database& m_database;
    const QList<int>& m_photos;
    const QString m_list;
    const Changes& m_changes;
    Progress& m_progress;
    QString m_what;
    QHash<int, QDate> m_days; // of the photos' files
    QList<int> m_dated;       // photos with another shooting date
};

// False means that the user gave up, perhaps after some of the statements were executed; the
// caller must not commit then. It can be called again after that, and starts from the first
// change.
bool Run::all() {
    const auto begin = [this](PhotoItem item) {
        m_what = PhotoItems::info(item).captionText() + "を変更しています...";
        return isDone(0);
    };
    const Changes& to = m_changes;
    if (to.title && !(begin(PhotoItem::PicFileTitle) && setText(PhotoItem::PicFileTitle, *to.title)))
        return false;
    if (to.place && !(begin(PhotoItem::Place) && setText(PhotoItem::Place, *to.place))) return false;
    if (to.date && !(begin(PhotoItem::ShootDate) && setDates(*to.date))) return false;
    if (to.values && !(begin(PhotoItem::KanriText) && setValues(*to.values))) return false;
    // The two flags have to be written before printing and delivery, whose conditions read them: a
    // photo that becomes representative in this batch is then already treated as such.
    if (to.isRepresentative) set("KeyFlags = ?", {*to.isRepresentative ? "1" : ""});
    if (to.isForSubmission) set("PresentFlags = ?", {*to.isForSubmission ? "1" : ""});
    if (to.printing) setPrinting(*to.printing);
    if (to.delivery) setDelivery(*to.delivery);
    // The last chance to give up before the commit, after the quick statements that don't ask
    // themselves.
    return isDone(m_photos.size());
}

// The condition is joined with AND as it stands, so one that contains OR must bring its own
// brackets, as that of setPrinting does.
void Run::set(const QString& assignments, const QVariantList& values, const QString& condition) {
    m_database.execute(
        QString("UPDATE tPicInfo SET %1 WHERE %2 AND %3").arg(assignments, condition, itsPhotos),
        values + QVariantList{m_list});
}

// --- texts -----------------------------------------------------------------------------------------------

// The new text has the font in which the old one begins. Photos whose rich texts come out the same are
// written together.
bool Run::setText(PhotoItem item, const QString& input, bool onlyEmpty) {
    const PhotoItemInfo& info = PhotoItems::info(item);
    const QString text = PhotoInput::convert(m_job, item, input).text;
    // For photos that have no rich text yet, and so no font to take over.
    const QString usual = mdlLXCommon::MakeRtfText(item, text);
    QHash<QString, QList<int>> photos; // by their new rich text
    qsizetype count = 0;
    Query row(m_database,
              QString("SELECT PicInfoID, %1 FROM tPicInfo WHERE %2 AND (NOT ? OR ifnull(%3, '') = '')")
                  .arg(info.rtfColumn, itsPhotos, info.column),
              {m_list, int(onlyEmpty)});
    while (row.next()) {
        const QString old = row.text(1);
        photos[old.isEmpty() ? usual : RichText::fromPlain(text, RichText::firstFont(old))] << row.number(0);
        if (!isDone(++count)) return false;
    }
    // One statement for each distinct rich text: 500 photos whose old texts begin in two fonts
    // take two updates. The plain text is the same for all.
    for (const auto& [rtf, ids] : photos.asKeyValueRange())
        m_database.execute(QString("UPDATE tPicInfo SET %1 = ?, %2 = ? WHERE %3")
                               .arg(info.column, info.rtfColumn, itsPhotos),
                           {text, rtf, jsonOf(ids)});
    return true;
}

// --- dates -----------------------------------------------------------------------------------------------

bool Run::readDays() {
    // Only the dates taken from a file or camera need the files; for other sources there is
    // nothing to prepare.
    if (!m_changes.date ||
        !(m_changes.date->from == ShootDate::File || m_changes.date->from == ShootDate::Camera))
        return true;
    m_what = "写真ファイルの日付を読み取っています...";
    // The names are collected first, so that the query is finished before the slow work on the
    // files begins.
    QList<std::pair<int, QString>> files;
    for (Query row(m_database,
                   QString("SELECT PicInfoID, PicFileName FROM tPicInfo WHERE %1 AND "
                           "(NOT ? OR ifnull(ShootDate, '') = '')")
                       .arg(itsPhotos),
                   {m_list, int(m_changes.date->onlyEmpty)});
         row.next();)
        files << std::pair(row.number(0), row.text(1));
    qsizetype count = 0;
    for (const auto& [photo, file] : std::as_const(files)) {
        // A photo whose file name gives no path gets no entry, and setDates then finds an invalid
        // date for it.
        if (const auto path = Paths::childFile(m_job.GetPicFolder(), file))
            m_days[photo] = ShootingDay::ofFile(*path, m_changes.date->from == ShootDate::Camera);
        if (!isDone(++count)) return false;
    }
    return true;
}

bool Run::setDates(const ShootDate& change) {
    // Emptied because a batch that was broken off runs through here again.
    m_dated.clear();
    qsizetype found = 0;
    for (Query row(m_database, QString("SELECT PicInfoID, ShootDate FROM tPicInfo WHERE %1").arg(itsPhotos),
                   {m_list});
         row.next(); ++found)
        if (takes(row.text(1), change)) m_dated << row.number(0);
    // found counts every row, taken or not, so a smaller number means that photos are gone. The
    // list must name each photo once: a number given twice yields one row and would look like a
    // missing photo.
    if (found < m_photos.size())
        throw Failure(Failure::DatabaseError,
                      "写真情報が見つかりません。ほかのパソコンで削除された写真があります。");

    qsizetype count = 0;
    for (const int photo : std::as_const(m_dated)) {
        // value gives an invalid date for photos without an entry, and so for all of them when the
        // source is Nothing.
        const QDate day = change.from == ShootDate::User ? change.date : m_days.value(photo);
        mdlLXDBPicInfoData::SetColumns(m_job, photo, {{"ShootDate", Dates::stored(day)}});
        if (!isDone(++count)) return false;
    }
    return true;
}

void Run::bringFilesAlong() {
    // m_dated holds just the photos whose date was written, so batches without a date change end
    // here.
    if (m_dated.isEmpty()) return;
    m_what = "写真ファイルの日付を変更しています...";
    m_progress.mustFinish();
    // Read at once: the files take long, and others may write in the job meanwhile.
    struct FileDate {
        QString file, date;
    };
    // Taken from the database instead of m_days, so that the files get what is stored now,
    // including dates that the user entered.
    QList<FileDate> dates;
    attempt([&] {
        Query row(m_database, QString("SELECT PicFileName, ShootDate FROM tPicInfo WHERE %1").arg(itsPhotos),
                  {jsonOf(m_dated)});
        while (row.next())
            dates.append({row.text(0), row.text(1)});
    });
    qsizetype count = 0;
    for (const FileDate& its : std::as_const(dates)) {
        attempt([&] { mdlLXDBPicInfoData::BringFileDateAlong(m_job, its.file, its.date); });
        // The answer is ignored: the changes are committed, and the files should follow them to
        // the end.
        isDone(++count);
    }
}

// --- management values -----------------------------------------------------------------------------------

bool Run::setValues(const Values& change) {
    // The two conversions have loops of their own, since each photo gets a different result; a new
    // text is the same for all and goes the way of title and place.
    switch (change.how) {
    case Values::TableToText:
        return makeTexts(change);
    case Values::TextToTable:
        return makeTables(change);
    case Values::NewText:
        break;
    }
    return setText(PhotoItem::KanriText, change.text, change.onlyEmpty);
}

bool Run::makeTexts(const Values& change) {
    const mdlKanriGridMain::Style style;
    qsizetype count = 0;
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_job, m_photos)) {
        // Photos that are passed over count as well, so that the progress reaches its end.
        if (!isDone(++count)) return false;
        if (!takes(photo, change)) continue;
        const QString rtf = RichText::fromPieces(mdlKanriGridMain::ConvertGridToPieces(photo, style));
        // The plain text is derived from the rich one, so the two columns can't differ.
        mdlLXDBPicInfoData::SetColumns(m_job, photo.picid,
                                       {{"ManagedVal", RichText::toPlain(rtf)}, {"ManagedValRTF", rtf}});
    }
    return true;
}

bool Run::makeTables(const Values& change) {
    qsizetype count = 0;
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(m_job, m_photos)) {
        if (!isDone(++count)) return false;
        if (!takes(photo, change)) continue;
        KanriTable table = photo; // keeps its fonts
        table.KanriRows = mdlKanriGridMain::ConvertTextToGrid(photo.KanriText);
        // Only blank rows at the end go. Of five rows with text in the first and third, three
        // remain, the blank second among them.
        while (!table.KanriRows.isEmpty() && !mdlKanriGridMain::HasGridText({table.KanriRows.last()}))
            table.KanriRows.removeLast();
        mdlLXDBPicInfoData::SetKanriTable(m_job, photo.picid, table);
    }
    return true;
}

// --- printing and delivery -------------------------------------------------------------------------------

void Run::setPrinting(const Printing& change) {
    // The condition becomes part of the value, not of the selection: with Representative and
    // inAlbums, representative photos get FlagsPrint1 = 1 and the others 0. onlyPrinted narrows
    // the selection instead, so photos with neither flag stay untouched.
    const char* chosen = change.photos == Printing::Representative  ? isRepresentative
                         : change.photos == Printing::ForSubmission ? isForSubmission
                                                                    : "1";
    set(QString("FlagsPrint1 = ? AND %1, FlagsPrint2 = ? AND %1").arg(chosen),
        {int(change.inAlbums), int(change.asThumbnails)},
        change.onlyPrinted ? "(FlagsPrint1 <> 0 OR FlagsPrint2 <> 0)" : "1");
}

// Each photo in the list gets a new value: Representative gives 1 to the representative ones and
// takes the flag from the rest.
void Run::setDelivery(Delivery change) {
    const char* value = change == Delivery::Representative  ? isRepresentative
                        : change == Delivery::ForSubmission ? isForSubmission
                        : change == Delivery::Yes           ? "1"
                                                            : "0";
    set(QString("FlagsXMLExport = (%1)").arg(value));
}

} // namespace

// Uses the same test as setDates, but photos that are gone are simply not counted, where setDates
// throws.
int BatchChange::countDates(const ProjectDatabase& job, const QList<int>& photos, const ShootDate& change) {
    int count = 0;
    for (Query row(job.RequireConnection(), QString("SELECT ShootDate FROM tPicInfo WHERE %1").arg(itsPhotos),
                   {jsonOf(photos)});
         row.next();)
        count += takes(row.text(0), change);
    return count;
}

BatchChange::ValueCounts BatchChange::countValues(const ProjectDatabase& job, const QList<int>& photos,
                                                  const Values& change) {
    ValueCounts counts;
    for (const PicInfo3& photo : mdlLXDBPicInfoData::GetPicInfos(job, photos)) {
        if (!takes(photo, change)) continue;
        ++counts.changed;
        const bool hasTable = mdlKanriGridMain::HasGridText(photo.KanriRows);
        // A text that is blank by IsBlankText isn't a loss, although takes goes by whether the
        // text is empty.
        const bool hasText = !mdlKanriGridMain::IsBlankText(photo.KanriText);
        // A photo counts once. A new text counts either form as lost; a conversion counts only
        // content already in the form it writes, since its source isn't what is replaced.
        counts.lost += change.how == Values::NewText       ? hasText || hasTable
                       : change.how == Values::TableToText ? hasText
                                                           : hasTable;
    }
    return counts;
}

bool BatchChange::run(ProjectDatabase& job, const QList<int>& photos, const Changes& changes,
                      Progress& progress) {
    Run run(job, photos, changes, progress);
    if (!run.readDays()) return false;
    const auto changeAll = [&] {
        // Each attempt has a transaction of its own, which ends with the lambda. So the question
        // below is asked without one open, and going on starts from the unchanged job.
        JobTransaction transaction(job);
        if (!run.all()) return false;
        transaction.commit();
        return true;
    };
    while (!changeAll())
        if (!progress.step(0)) return false; // asked while nobody waits, the user may go on all the same
    // Only after the commit, since dates written to files can't be taken back with the
    // transaction.
    run.bringFilesAlong();
    return true;
}
