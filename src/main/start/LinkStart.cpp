/*
 * Turns the switches of the command line into a link, which says where the product's data, the
 * photo job, the plan and the master files are, and opens that job. Open() has prepareJob() create
 * or update the job file and import the data in one transaction, and only then opens it in the
 * session. The master files, the plan's path and the default folders follow once the session has
 * the job, so a start that fails earlier leaves them alone.
 */
#include "LinkStart.h"

#include "AddDefaultFolders.h"
#include "Failure.h"
#include "FileAccess.h"
#include "JobFiles.h"
#include "JobSchema.h"
#include "JobSettings.h"
#include "LinkImports.h"
#include "Messages.h"
#include "OlderJobs.h"
#include "Paths.h"
#include "PointerHourglass.h"
#include "ReadableCopy.h"
#include "Standards.h"
#include "Text.h"
#include "basErrTrap.h"
#include "basFileIO.h"
#include "basRegCtrl2.h"
#include "basRegCtrlEx.h"
#include "mdlLX6App.h"
#include "mdlPortal.h"

#include <QFileInfo>
#include <QRegularExpression>
#include <QScopeGuard>

using LinkStart::Link;

// --- what the command line asks for ----------------------------------------------------------------------

// What stands behind a switch, up to the end of the line. A switch is a whole argument: folders may be named
// alike.
static QString behind(const QStringList& arguments, const char* name) {
    // The rest of the line is joined with blanks, so a path that was split comes together again:
    // "/SK", "C:\My", "Plan" gives "C:\My Plan". The first match counts, and a switch with nothing
    // behind it gives an empty text like a missing one.
    for (qsizetype i = 0; i < arguments.size(); ++i)
        if (arguments[i].compare(QLatin1String(name), Qt::CaseInsensitive) == 0)
            return basFileIO::RemoveQuotes(arguments.mid(i + 1).join(u' ').trimmed());
    return {};
}

// "/P 12" or "/P12".
static std::optional<int> portalNumber(const QStringList& arguments) {
    static const QRegularExpression together("^/P(\\d+)$", QRegularExpression::CaseInsensitiveOption);
    // The joined form is looked for in all arguments before the separate one. Only digits may
    // follow the letter, so another switch that begins with /P doesn't match.
    for (const QString& argument : arguments)
        if (const auto match = together.match(argument); match.hasMatch()) return match.captured(1).toInt();
    const QString number = behind(arguments, "/P");
    if (number.isEmpty()) return {};
    return attemptOr(0, [&] { return Text::roundToLong(Text::leadingNumber(number)); });
}

static Link portalLink(int number) {
    const QString data = mdlPortal::GetPortalMdbFolder();
    const QString jobs = mdlPortal::GetPortalDefaultPath();
    // An empty link isn't an error: ParseCommandLine() goes on to the other switches.
    if (!QFileInfo(data).isDir() || jobs.isEmpty()) return {};
    // The number is padded to five digits: 12 gives the folder "00012".
    const QString job = jobs + QString("/データ保存/%1/サブシステム/").arg(number, 5, 10, QLatin1Char('0'));
    return {LinkMode::Portal,
            data + u'/' + mdlPortal::transactions,
            number,
            job + "Lumidex/Photo.lxg",
            job + "ザノメル/ZTPlan.ztp",
            {{Master::Folder, data + "/工種.mdb"},
             {Master::PicInfo, data + "/Lumidex/PicInfo.dat"},
             {Master::Taikei, data + "/Lumidex/Taikei.dat"}}};
}

// The plan is both the source of the record and the file from which folders can be imported later.
// The photo job lies beside it in the same folder.
static Link planLink(const QString& folder) {
    const QString names = basRegCtrl2::GetRegSetting("Velquin Corporation", "ザノメル", "KosyuPath", {},
                                                     basRegCtrl2::HKEY_LOCAL_MACHINE, "Software\\")
                              .toString();
    const QString plan = folder + "/ZTPlan.ztp";
    return {LinkMode::Sekou,       plan, 0,
            folder + "/Photo.lxg", plan, {{Master::Folder, Paths::toNative(basFileIO::RemoveQuotes(names))}}};
}

// Here the switch names the job itself, and the product's data is looked for in the same folder.
// There is no plan, so planFile stays empty.
static Link hestrelLink(LinkMode mode, const QString& job) {
    const char* index = mode == LinkMode::HestrelKoji ? "/index.dt" : "/design.dt";
    return {mode, QFileInfo(job).path() + index, 0, job, {}};
}

// When several switches are given, the first that yields a link wins, in the order /P, /SK, /CLC,
// /CLD.
Link LinkStart::ParseCommandLine(const QStringList& arguments) {
    if (const auto number = portalNumber(arguments))
        if (const Link link = portalLink(*number); link.mode != LinkMode::None) return link;
    const auto path = [&](const char* name) {
        const QString native = Paths::toNative(behind(arguments, name));
        // Empty stays empty, which is how the callers tell that the switch is missing. A relative
        // path is taken from the current folder.
        return native.isEmpty() ? native : QFileInfo(basFileIO::RemoveBackslash(native)).absoluteFilePath();
    };
    if (const QString folder = path("/SK"); !folder.isEmpty()) return planLink(folder);
    if (const QString job = path("/CLC"); !job.isEmpty()) return hestrelLink(LinkMode::HestrelKoji, job);
    if (const QString job = path("/CLD"); !job.isEmpty()) return hestrelLink(LinkMode::HestrelGyomu, job);
    return {};
}

void LinkStart::TellToClose(const QStringList& arguments) {
    // An ordinary second start gets no message from here.
    if (ParseCommandLine(arguments).mode == LinkMode::None) return;
    Messages::inform(nullptr,
                     mdlLX6App::GetAppTitle() +
                         " はすでに起動しています。\n連携しているソフトウェアの工事を開くには、起動中の "
                         "Lumidex を終了してから、もう一度起動してください。");
}

// --- the job ---------------------------------------------------------------------------------------------

// Tells what the product's file doesn't have.
static QStringList import(const Link& link, const Database& source, const Database& job, bool isNew) {
    switch (link.mode) {
    case LinkMode::Portal:
        LinkImports::ImportPortalData(source, link.number, job);
        break;
    case LinkMode::Sekou:
        return LinkImports::ImportSekouPlanData(source, job, isNew);
    case LinkMode::HestrelKoji:
    case LinkMode::HestrelGyomu:
        return LinkImports::ImportHestrelData(source, job, link.mode == LinkMode::HestrelGyomu);
    case LinkMode::None:
        break;
    }
    return {};
}

// Products don't tell the standard, and most linked jobs can't have it chosen: one without any gets the
// user's usual one, or the newest, for works or engagements as it is.
static void fillInStandard(const Database& job, bool isEngagement) {
    const StandardSettings record = ReadStandardSettings(job);
    if (!Standards::isMissing(record)) return;
    // The usual setting counts only if it is of the job's kind: an engagement whose user has a
    // setting for works gets the newest for engagements.
    const auto* setting = Standards::setting(basRegCtrlEx::GetAppSettingLong("Common", "DefRulePhoto", 0));
    if (!setting || setting->isEngagement() != isEngagement)
        setting =
            Standards::setting(isEngagement ? Standards::NewestOfEngagements : Standards::NewestOfWorks);
    WriteStandardSettings(job, Standards::changed(record, *setting));
}

// The job with the product's record; empty when the user doesn't want it to be converted. Also tells what the
// product's file doesn't have.
static QString prepareJob(const Link& link, QWidget* owner, QStringList& missing) {
    const ReadableCopy source(Paths::resolve(link.data)); // whole, before anything is touched
    QString file = Paths::resolve(link.job);
    // New only if the file isn't there and can't be brought back either. This also decides below
    // whether a failure may delete it.
    const bool isNew = !QFileInfo::exists(file) && !FileAccess::bringBack(file);
    // The path returned here replaces the linked one; an empty path ends the import before the job
    // is opened.
    if (!isNew) file = OlderJobs::BringUpToDate(file, owner);
    if (file.isEmpty()) return {};

    const PointerHourglass hourglass;
    if (isNew) basFileIO::CreateFolderPath(QFileInfo(file).path());
    Database job = isNew ? Database::create(file) : Database::open(file, Database::Mode::Exclusive);
    // Runs when anything below throws. The transaction is declared later and so ends first; then
    // the database is closed, and only after that is the file deleted, since Windows won't remove
    // one that is open. A job that existed before is never deleted.
    auto remove = qScopeGuard([&] {
        job.close();
        if (isNew) QFile::remove(file);
    });
    if (isNew)
        JobSchema::create(job);
    else
        JobSchema::upgrade(job);
    Transaction transaction(job);
    missing = import(link, source.database(), job, isNew);
    fillInStandard(job, link.mode == LinkMode::HestrelGyomu);
    transaction.commit();
    // Only after the commit, so a new file whose import failed doesn't stay behind half filled.
    remove.dismiss();
    return file;
}

// Gives true only when the linked job is open in the session. False covers a command line without
// a link, a failed or declined preparation, and a job that wouldn't open.
bool LinkStart::Open(CommandContext& context, const QStringList& arguments) {
    const Link link = ParseCommandLine(arguments);
    if (link.mode == LinkMode::None) return false;
    QString job;
    QStringList missing;
    if (!basErrTrap::reported([&] { job = prepareJob(link, context.window, missing); }) || job.isEmpty())
        return false;
    context.state.linkMode = link.mode; // the window's title tells of it
    if (!JobFiles::Open(context.session, job, context.window)) {
        // Taken back, or the window would go on showing a link that it doesn't have.
        context.state.linkMode = LinkMode::None;
        return false;
    }
    if (!missing.isEmpty())
        Messages::warn(context.window,
                       "連携しているソフトウェアのデータに次の情報がないため、取り込めませんでした。\n\n" +
                           missing.join(u'\n') + "\n\n" + Paths::resolve(link.data));

    // Set before the captions and default folders are made, so that these steps run with the
    // product's files in place.
    for (const auto& [master, path] : link.masters)
        Masters::setOverride(master, path);
    context.SetTaikeiCaptions(Masters::GetTaikeiTitle());
    // Must be set before the tool states are updated, since the state of the plan import depends
    // on whether this file exists.
    context.planFile = link.planFile;
    context.linkedJob = context.session.file();
    context.UpdateToolStates();
    AddDefaultFolders(context.session, context.window, link.mode);
    return true;
}
