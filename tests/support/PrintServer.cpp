/*
 * Runs a private cupsd out of a temporary folder, with a shell script as the device behind its
 * queue. The constructor picks a port, writes the configuration, the script and the PPD, starts
 * the server and repeats lpadmin until the queue exists; otherwise m_fault keeps the reason. The
 * other methods steer the server with CUPS command line tools, which find it through the
 * environment. The script drops finished jobs into "jobs"; takeJobs moves them to "taken", where
 * optionsOf reads what was stored beside them.
 */
#include "PrintServer.h"

#include <QDeadlineTimer>
#include <QDir>
#include <QFile>
#include <QTcpServer>
#include <QThread>

namespace {

// One choice of a PPD option: key is what a job asks for, name is what a dialog shows. Trays and
// sides have no size and leave it 0.
struct Choice {
    const char* key;
    const char* name;
    int width, height; // points, of papers
};
// The first entry of each of these arrays becomes the default of its option, so their order
// matters.
constexpr Choice papers[] = {{"A4", "A4", 595, 842},
                             {"A4.Borderless", "A4 (Borderless)", 595, 842},
                             {"A3", "A3", 842, 1191},
                             {"B4", "B4 (JIS)", 729, 1032},
                             {"B5", "B5 (JIS)", 516, 729},
                             {"Disc", "CD - 5 inch", 329, 329},
                             {"Label", "Label 90 x 29", 255, 82}};
constexpr Choice trays[] = {{"Auto", "Automatic", 0, 0},
                            {"Upper", "Upper Tray", 0, 0},
                            {"Lower", "Lower Tray", 0, 0},
                            {"DiscTray", "Print to CD", 0, 0}};
constexpr Choice sides[] = {
    {"None", "Off", 0, 0}, {"DuplexNoTumble", "Long Edge", 0, 0}, {"DuplexTumble", "Short Edge", 0, 0}};

template <size_t Count>
QString option(const QString& name, const Choice (&choices)[Count]) {
    QString text =
        QStringLiteral("*OpenUI *%1/%1: PickOne\n*OrderDependency: 10 AnySetup *%1\n*Default%1: %2\n")
            .arg(name, choices[0].key);
    // The second paper, for example, becomes: *PageSize A4.Borderless/A4 (Borderless): "".
    for (const Choice& choice : choices)
        text += QStringLiteral("*%1 %2/%3: \"\"\n").arg(name, choice.key, choice.name);
    return text + QStringLiteral("*CloseUI: *%1\n").arg(name);
}

// The printer's description.
QString description() {
    QString text = QStringLiteral(
        "*PPD-Adobe: \"4.3\"\n*FormatVersion: \"4.3\"\n*FileVersion: \"1.0\"\n*LanguageVersion: English\n"
        "*LanguageEncoding: ISOLatin1\n*PCFileName: \"OFFICE.PPD\"\n*Manufacturer: \"Test\"\n"
        "*Product: \"(Office)\"\n*ModelName: \"Office\"\n*ShortNickName: \"Office\"\n*NickName: \"Office\"\n"
        "*PSVersion: \"(3010.000) 0\"\n*LanguageLevel: \"3\"\n*ColorDevice: True\n*DefaultColorSpace: RGB\n"
        "*FileSystem: False\n*cupsFilter2: \"application/vnd.cups-pdf application/pdf 0 -\"\n");
    text += option(QStringLiteral("PageSize"), papers) + option(QStringLiteral("PageRegion"), papers);
    text += QStringLiteral("*DefaultImageableArea: A4\n*DefaultPaperDimension: A4\n");
    // Every paper gets a margin of 12 points on each side, the borderless one too: A4 has the area
    // "12 12 583 830" within "595 842".
    for (const Choice& paper : papers)
        text += QStringLiteral("*ImageableArea %1/: \"12 12 %2 %3\"\n*PaperDimension %1/: \"%4 %5\"\n")
                    .arg(paper.key)
                    .arg(paper.width - 12)
                    .arg(paper.height - 12)
                    .arg(paper.width)
                    .arg(paper.height);
    // The limits are in points: 72 is one inch, 842 by 1191 is the A3 of the table above.
    text += QStringLiteral(
        "*VariablePaperSize: True\n*HWMargins: 12 12 12 12\n*CustomPageSize True: \"\"\n"
        "*ParamCustomPageSize Width: 1 points 72 842\n*ParamCustomPageSize Height: 2 points 72 1191\n"
        "*ParamCustomPageSize WidthOffset: 3 points 0 0\n*ParamCustomPageSize HeightOffset: 4 points 0 0\n"
        "*ParamCustomPageSize Orientation: 5 int 0 0\n");
    return text + option(QStringLiteral("InputSlot"), trays) + option(QStringLiteral("Duplex"), sides);
}

int freePort() {
    // Listening without a port number lets the system choose a free one. The probe closes on
    // return, which it must before cupsd can listen there. 0 means that no port was found.
    QTcpServer probe;
    return probe.listen(QHostAddress::LocalHost) ? probe.serverPort() : 0;
}

} // namespace

PrintServer::PrintServer() : m_port(freePort()) {
    const QString place = m_place.path();
    // Started by an administrator the server works as another user.
    QFile::setPermissions(place, QFile::Permissions(0x7755));
    QDir folder(place);
    for (const char* name : {"spool/tmp", "cache", "state", "root/ppd", "bin/backend", "jobs"})
        folder.mkpath(QLatin1String(name));
    // The device script may run as another user than the test, and still has to create its files
    // here.
    QFile::setPermissions(folder.filePath(QStringLiteral("jobs")), QFile::Permissions(0x7777));
    // ServerBin points to our own "bin", so the installed filters and daemons are linked into it.
    // The backend folder is not: it holds just "keep", and the server knows no other kind of
    // device.
    for (const QString& part : {QStringLiteral("filter"), QStringLiteral("daemon")})
        QFile::link(QStringLiteral("/usr/lib/cups/") + part, folder.filePath(QStringLiteral("bin/") + part));

    // Every request is allowed without a password, which lets lpadmin set up queues as an ordinary
    // user. The server listens on this machine only.
    write(QStringLiteral("cupsd.conf"),
          QStringLiteral(
              "Listen localhost:%1\nLogLevel info\nDefaultAuthType None\nWebInterface No\nBrowsing No\n"
              "<Location />\nAllow all\n</Location>\n<Policy default>\n<Limit All>\nAllow all\n</Limit>\n"
              "</Policy>\n")
              .arg(m_port));
    // Each path that cupsd writes to lies in the temporary folder; the system's own folders would
    // need an administrator.
    write(QStringLiteral("cups-files.conf"),
          QStringLiteral(
              "ServerRoot %1/root\nServerBin %1/bin\nRequestRoot %1/spool\nTempDir %1/spool/tmp\n"
              "CacheDir %1/cache\nStateDir %1/state\nAccessLog %1/access.log\nErrorLog %1/error.log\n"
              "PageLog %1/page.log\nPrintcap %1/printcap\n")
              .arg(place));
    // The device: keeps what the printer would get. Written beside, so that no half job is seen.
    write(
        QStringLiteral("bin/backend/keep"),
        QStringLiteral("#!/bin/sh\n[ $# = 0 ] && exit 0\nout=\"${DEVICE_URI#keep:}/$(printf %05d \"$1\")\"\n"
                       "printf %s \"$5\" > \"$out.options\"\ncat ${6:+\"$6\"} > \"$out.part\" && mv "
                       "\"$out.part\" \"$out.pdf\"\n"),
        true);
    // Has to be there before lpadmin runs below, which reads it for "-P".
    write(QStringLiteral("office.ppd"), description());

    // Holds for the whole process and the programs it starts, so both the tools in run() and
    // printing from the test itself reach this server. It must be set before the first of them.
    qputenv("CUPS_SERVER", "localhost:" + QByteArray::number(m_port));
    // Errors of cupsd then come with its normal output, and one readAll below gets both.
    m_server.setProcessChannelMode(QProcess::MergedChannels);
    // "-f" keeps cupsd in the foreground. Otherwise it would detach itself, and m_server would
    // hold a process that has already ended.
    m_server.start(QStringLiteral("/usr/sbin/cupsd"),
                   {QStringLiteral("-f"), QStringLiteral("-c"), folder.filePath(QStringLiteral("cupsd.conf")),
                    QStringLiteral("-s"), folder.filePath(QStringLiteral("cups-files.conf"))});
    // The place of "-E" counts: after "-p" it enables the queue and lets it accept jobs, before it
    // would ask for encryption.
    const QStringList add{QStringLiteral("-p"),
                          printer(),
                          QStringLiteral("-E"),
                          QStringLiteral("-D"),
                          QStringLiteral("事務所のプリンタ"),
                          QStringLiteral("-v"),
                          QStringLiteral("keep:%1/jobs").arg(place),
                          QStringLiteral("-P"),
                          folder.filePath(QStringLiteral("office.ppd"))};
    // A server just started doesn't answer yet, so lpadmin is tried every 50 ms for up to 20 s. It
    // ends sooner with success, or when cupsd itself has ended and no try can succeed.
    for (const QDeadlineTimer deadline(20000); !deadline.hasExpired(); QThread::msleep(50)) {
        m_fault = run(QStringLiteral("/usr/sbin/lpadmin"), add);
        if (m_fault.isEmpty() || m_server.state() == QProcess::NotRunning) break;
    }
    if (!m_fault.isEmpty()) m_fault += QString::fromUtf8(m_server.readAll());
}

PrintServer::~PrintServer() {
    stop();
}

// Asks cupsd to end, and forces it after 5 s. When it has already ended nothing happens, so the
// destructor may follow a stop() by the test.
void PrintServer::stop() {
    m_server.terminate();
    if (!m_server.waitForFinished(5000)) m_server.kill();
    m_server.waitForFinished();
}

void PrintServer::write(const QString& name, const QString& text, bool isProgram) {
    QFile file(m_place.filePath(name));
    if (file.open(QIODevice::WriteOnly)) file.write(text.toUtf8());
    // Qt has a hex digit each for owner, user, group and others, where chmod has three octal ones:
    // 0x7755 is rwxr-xr-x, 0x6644 is rw-r--r--. cupsd runs a backend only if it is executable.
    file.setPermissions(QFile::Permissions(isProgram ? 0x7755 : 0x6644));
}

// What went wrong.
QString PrintServer::run(const QString& program, const QStringList& arguments) {
    QProcess process;
    process.start(program, arguments);
    // Fails when the program can't be started or takes longer than Qt's default of 30 s.
    if (!process.waitForFinished()) return process.errorString();
    return process.exitCode() == 0 ? QString() : QString::fromUtf8(process.readAllStandardError());
}

// Concerns new jobs only; those already in the queue are still printed.
void PrintServer::refuse(bool refuses) {
    run(refuses ? QStringLiteral("/usr/sbin/cupsreject") : QStringLiteral("/usr/sbin/cupsaccept"),
        {printer()});
}

void PrintServer::printBothSides() {
    // Changes the default of the queue on the server. The value must be one of the keys in
    // "sides".
    run(QStringLiteral("/usr/sbin/lpadmin"),
        {QStringLiteral("-p"), printer(), QStringLiteral("-o"), QStringLiteral("Duplex=DuplexNoTumble")});
}

void PrintServer::find(const QString& name) {
    const QString program = QStringLiteral("/usr/sbin/lpadmin");
    // Removes what an earlier call left under this name, its description included. For a new name
    // this fails, which doesn't matter.
    run(program, {QStringLiteral("-x"), name});
    run(program, {QStringLiteral("-p"), name, QStringLiteral("-E"), QStringLiteral("-v"),
                  QStringLiteral("keep:") + m_place.filePath(QStringLiteral("jobs"))});
}

void PrintServer::describe(const QString& name) {
    // For a queue that exists "-p" changes it instead of adding one. It gets the same PPD as the
    // first printer.
    run(QStringLiteral("/usr/sbin/lpadmin"),
        {QStringLiteral("-p"), name, QStringLiteral("-P"), m_place.filePath(QStringLiteral("office.ppd"))});
}

QString PrintServer::optionsOf(const QString& job) {
    // The script stores job 7 as "00007.pdf" and "00007.options", so the last four letters make
    // way for the other ending.
    QFile file(job.chopped(4) + QStringLiteral(".options"));
    return file.open(QFile::ReadOnly) ? QString::fromUtf8(file.readAll()) : QString();
}

QStringList PrintServer::takeJobs() {
    // lpstat lists the jobs not yet completed, in all queues. Only an empty list from a successful
    // call counts as done; after 30 s the jobs that have arrived are taken anyway.
    for (const QDeadlineTimer deadline(30000); !deadline.hasExpired(); QThread::msleep(50)) {
        QProcess list;
        list.start(QStringLiteral("lpstat"), {QStringLiteral("-o")});
        list.waitForFinished();
        if (list.exitCode() == 0 && list.readAllStandardOutput().isEmpty()) break;
    }
    QDir jobs(m_place.filePath(QStringLiteral("jobs")));
    QDir taken(m_place.path());
    taken.mkpath(QStringLiteral("taken"));
    QStringList files;
    // Job numbers are padded to five digits, so the order of names is that of the jobs: 00009
    // before 00010. A job still being written ends in ".part" and doesn't match.
    for (const QString& name : jobs.entryList({QStringLiteral("*.pdf")}, QDir::Files, QDir::Name)) {
        files.append(taken.filePath(QStringLiteral("taken/") + name));
        // Moving them makes the next call return new jobs only. The files last as long as this
        // object, whose temporary folder holds them.
        QFile::rename(jobs.filePath(name), files.back());
        const QString options = QFileInfo(name).completeBaseName() + QStringLiteral(".options");
        QFile::rename(jobs.filePath(options), taken.filePath(QStringLiteral("taken/") + options));
    }
    return files;
}
