/*
 * Holds the label style of a job between reading and writing its file. open() settles the path,
 * and reopen() reads the file, or the default style in its place, and fills in the job's data.
 * style is what is being edited, m_saved the state it is compared with, m_content the bytes last
 * read or written, and m_declined the data whose changes the user chose not to save. save() uses
 * m_content to notice that someone else has changed the file.
 */
#include "JobLabels.h"

#include "Failure.h"
#include "FileAccess.h"
#include "Paths.h"
#include "basDesignFileIO.h"
#include "basErrTrap.h"
#include "basGetData.h"
#include "mdlLX6App.h"

#include <QDir>
#include <QFile>

#include <cerrno>
#include <functional>

static QString shippedFile(const char* name) {
    return Paths::resolve(mdlLX6App::GetAppPath() + QStringLiteral("/style/") + QLatin1String(name));
}

QString JobLabels::defaultFile() const {
    return shippedFile(m_showType == basGetData::Engagement ? "GDefault.ztd" : "KDefault.ztd");
}

QList<LabelSheet> JobLabels::templates() {
    const QString file = shippedFile("Tempstl.ztd");
    if (!basDesignFileIO::CheckStyleFile(file)) return {};
    return basDesignFileIO::ReadStyleFile(file).sheets;
}

// --- opening -----------------------------------------------------------------------------------------------

// A job from a stranger can have links to anywhere. A file that the user chose himself has no such limits.
void JobLabels::requireInside() const {
    if (!m_folder.isEmpty()) Paths::requireInside(Paths::resolve(m_folder), m_file);
}

// A file that isn't there reads as empty, and save() sees no conflict in either case.
QByteArray JobLabels::storedNow() const {
    return QFile::exists(m_file) ? Paths::readFile(m_file) : QByteArray();
}

// Where a position has a name, it tells where its sheets begin.
QList<LabelSheet> JobLabels::placed(QList<LabelSheet> sheets) const {
    // write() does the reverse: it puts the margin back from the position.
    for (LabelSheet& sheet : sheets)
        if (positions.placeOf(sheet) >= 0) sheet.Margin = {};
    return sheets;
}

// False means that there is no valid style file, which isn't an error; a real failure leaves as an
// exception.
bool JobLabels::read() {
    requireInside();
    m_content = storedNow(); // first: what is saved from now on counts as newer
    if (!basDesignFileIO::CheckStyleFile(m_file)) return false;
    style = basDesignFileIO::ReadStyleFile(m_file);
    return true;
}

QStringList JobLabels::open(const QString& file) {
    const QString own = m_showType == basGetData::Engagement ? QStringLiteral("/style/Glblstl.ztd")
                                                             : QStringLiteral("/style/Klblstl.ztd");
    m_file = Paths::resolve(file.isEmpty() ? m_folder + own : file);
    return reopen();
}

// Turns an exception into an entry in problems, followed by what it means for the user. A step
// that merely returns false adds none.
static bool attempted(QStringList& problems, const char* consequence, const std::function<bool()>& step) {
    try {
        return step();
    } catch (...) {
        problems << basErrTrap::CurrentFailure().description() + "\n\n" + consequence;
        return false;
    }
}

void JobLabels::readJob(QStringList& problems) {
    attempted(problems, "工事データを読み込めないため、ラベルには保存されている値が表示されます。", [this] {
        // Assigned only after a successful read, so a failure leaves the job that was read before.
        m_job = basDataFileIO::ReadJob(m_folder);
        return true;
    });
}

QStringList JobLabels::reopen() {
    QStringList problems;
    const bool isOpen = attempted(problems, "標準のスタイルを開きます。このファイルは変更しません。",
                                  [this] { return read(); });
    // Taken before other steps can add problems, so it is set only when reading the file itself
    // failed. save() then refuses to overwrite that file, whereas one that was simply absent can
    // be written.
    m_damage = problems.value(0);
    if (!isOpen) {
        attempted(problems, "レイアウトがありません。", [this] {
            if (basDesignFileIO::CheckStyleFile(defaultFile()))
                style = basDesignFileIO::ReadStyleFile(defaultFile());
            return true;
        });
        style.data = basDataFileIO::SetDefaultLabelData();
    }
    readJob(problems);
    basDataFileIO::LoadToday(style.data);
    if (m_job) basDataFileIO::LoadLabelData(style.data, *m_job);
    // Copied after the data of the day and the job are in, so these don't count as the user's
    // changes. m_saved keeps the stored margins; only style gets the cleared ones.
    m_saved = style;
    m_declined.reset();
    style.sheets = placed(m_saved.sheets);
    return problems;
}

QStringList JobLabels::followJob() {
    QStringList problems;
    readJob(problems);
    // The saved state moves on with the job, and the step from before to now is passed on to the
    // edited and the declined data. Otherwise unsaved() would report the job's changes as the
    // user's.
    const LabelData before = m_saved.data;
    basDataFileIO::LoadToday(m_saved.data);
    if (m_job) basDataFileIO::LoadLabelData(m_saved.data, *m_job);
    for (LabelData* data : {&style.data, m_declined ? &*m_declined : nullptr})
        if (data) basDataFileIO::TakeChanges(*data, before, m_saved.data);
    return problems;
}

LabelData JobLabels::record() const {
    return m_job && m_job->hasRecord ? m_job->data : LabelData();
}

basDataFileIO::OrdererCodes JobLabels::ordererCodes() const {
    return m_job ? m_job->ordererCodes : basDataFileIO::OrdererCodes::Corins;
}

// --- saving ------------------------------------------------------------------------------------------------

QStringList JobLabels::lacking() const {
    // A copy, as the flags and the emptied values are only for this check. The encoded bytes are
    // dropped too; just the list of characters counts.
    LabelStyle own = style;
    if (m_job) { // what follows the job comes from its record again, whatever the file keeps of it
        basDataFileIO::UpdateFollowFlags(own.data, *m_job);
        basDataFileIO::LoadLabelData(own.data, {.hasRecord = true});
    }
    QStringList lacking;
    basDesignFileIO::encode(own, &lacking);
    return lacking;
}

QStringList JobLabels::unsaved() const {
    // Margins are cleared as in style.sheets, or a sheet at a named position would look changed.
    const QList<LabelSheet> saved = placed(m_saved.sheets);
    QStringList names;
    // Called in both directions: a new sheet is found by the first call and a deleted one by the
    // second. A changed sheet is found by both, but its name is listed once.
    const auto addMissing = [&](const QList<LabelSheet>& from, const QList<LabelSheet>& in) {
        for (const LabelSheet& sheet : from)
            if (!in.contains(sheet) && !names.contains(sheet.Name)) names << sheet.Name;
    };
    addMissing(style.sheets, saved);
    addMissing(saved, style.sheets); // also one that was deleted
    // Declined data isn't reported again until it is changed once more.
    if (style.data != m_saved.data && style.data != m_declined)
        names << QStringLiteral("ラベル・ウィルス定義情報");
    return names;
}

// The sheets go back to the saved state, but the data stays in use and is only remembered as
// declined.
void JobLabels::decline() {
    style.sheets = placed(m_saved.sheets);
    m_declined = style.data;
}

// Returns false, with nothing written, when the file no longer has the content last read or
// written here. The caller can then ask and call again with replacesOthers.
bool JobLabels::save(bool replacesOthers) {
    if (!m_damage.isEmpty()) throw Failure(Failure::InternalError, m_damage);
    requireInside();
    const QByteArray stored = storedNow();
    if (!replacesOthers && !stored.isEmpty() && stored != m_content) return false;
    style.LabelKind = m_showType;
    if (m_job) basDataFileIO::UpdateFollowFlags(style.data, *m_job);
    write();
    basDataFileIO::RememberVirusSoft(style.data);
    return true;
}

void JobLabels::write() {
    // Never the job's own folder: a drive that is gone would seem to be there.
    const QString folder = QFileInfo(m_file).path();
    if (!QFileInfo::exists(folder)) {
        // mkdir() creates a single level and fails if the folder above isn't there, where mkpath()
        // would create that as well.
        if (!QDir().mkdir(folder)) throw Failure::fromErrno(errno, folder);
        FileAccess::shareNew(folder);
    }
    // Other editions print where the sheet itself says, whatever its position has become.
    LabelStyle stored = style;
    for (LabelSheet& sheet : stored.sheets)
        sheet.Margin = positions.marginOf(sheet);
    const QByteArray content = basDesignFileIO::encode(stored);
    Paths::writeFile(m_file, content);
    // Only after the write has succeeded, so that after a failure the changes still count as
    // unsaved.
    m_content = content;
    m_saved = stored;
    m_declined.reset();
}
