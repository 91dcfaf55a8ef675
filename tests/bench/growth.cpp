// Drives the main window on jobs of 1,000, 10,000 and 50,000 photos. Tells for each command how long the user
// waits, until its window stands there or else its work is done, and how many times longer in the largest job
// than in the smallest.
#include "Database.h"
#include "FolderPane.h"
#include "InstallFolder.h"
#include "JobConversion.h"
#include "Messages.h"
#include "PhotoPane.h"
#include "Progress.h"
#include "ProgressWindow.h"
#include "ProjectDatabase.h"
#include "SampleJob.h"
#include "frmMain.h"

#include <QAction>
#include <QApplication>
#include <QDir>
#include <QElapsedTimer>
#include <QProcess>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTimer>

#include <cstdio>
#include <unistd.h>

namespace {

constexpr int sizes[] = {1'000, 10'000, 50'000};

// In their order: each finds what the ones before it have left.
constexpr const char* ids[] = {
    "IDM_VIEW_DETAIL", "PICFILE_ORDER_SORT", "IDM_VIEW_THUMBNAIL", "EDIT_SELALL",     "EDIT_COPY",
    "IDM_PICINFO",     "PICINFO_INIT",       "IDM_MOVE_FOLDER",    "ALBUMLIST_ADDTO", "PICFILE_SEARCH",
    "IDM_MODE_SEARCH", "IDM_MODE_LIST",      "IDM_MODE_ALBUM",     "IDM_KOJIINFO",    "IDM_RENAMEFILES",
    "IDM_THUMBNAILA",  "IDM_JACKET",         "TOOL_DATACHK",       "IDM_EXPORT",      "BACKUP_KOJI",
    "EDIT_DELETE",     "IDM_DBCLOSE"};

// The first photos of the old job, each tenth in one large folder. Their files are links to one picture.
QString makeJob(const QString& folder, const Database& old, int photos) {
    const QString file = folder + "/Photo.lxg", picture = folder + "/picture.jpg";
    QDir(folder).mkpath("PHOTO/PIC");
    SampleJob::writeJpeg(picture, {1280, 960});
    NoProgress nobody;
    JobConversion::copyInto(file, old, nobody, [](const QString&) { return true; });
    const Database job = Database::open(file);
    Transaction transaction(job);
    for (const QString& table : job.tables())
        if (job.hasColumn(table, "PicInfoID"))
            job.execute(QString("DELETE FROM %1 WHERE PicInfoID > ?").arg(Database::quoted(table)), {photos});
    job.execute(
        "UPDATE tPicInfo SET (FolderID, FolderID1, FolderID2) = "
        "(SELECT FolderID, FolderID1, FolderID2 FROM tPicInfo WHERE PicInfoID = 1), ViewNo = PicInfoID "
        "WHERE PicInfoID % 10 = 0");
    job.execute("UPDATE tPicInfo SET FlagsXMLExport = 1"); // all are delivered, and checked
    for (Query photo(job, "SELECT PicFileName FROM tPicInfo"); photo.next();)
        if (link(qPrintable(picture), qPrintable(folder + "/PHOTO/PIC/" + photo.text(0))) != 0)
            qFatal("can't link pictures");
    transaction.commit();
    return file;
}

// In milliseconds. Closes the windows that the command opens, as a user who gives up.
double waitOf(const QWidget& main, const std::function<void()>& command) {
    QElapsedTimer timer;
    double waited = 0;
    const auto stop = [&] {
        if (waited == 0) waited = double(timer.nsecsElapsed()) / 1e6;
    };
    const QWidget* seen = nullptr;
    QTimer user;
    QObject::connect(&user, &QTimer::timeout, &user, [&] {
        QWidget* window = QApplication::activeModalWidget();
        if (!window || qobject_cast<ProgressWindow*>(window)) return;
        if (std::exchange(seen, window) != window) return; // drawn by the next turn of the loop
        stop();
        window->close();
    });
    user.start(0);
    timer.start();
    command();
    for (int turn = 0; turn < 5; ++turn) // what it has left for the next turns of the loop
        QApplication::processEvents();
    stop();
    for (QWidget* window : QApplication::topLevelWidgets())
        if (window != &main && window->isVisible()) window->close();
    QApplication::processEvents();
    return waited;
}

using Waits = QList<std::pair<QString, double>>;

Waits drive(const QString& file) {
    frmMain window;
    window.show();
    Waits waits;
    const auto measure = [&](const QString& name, const std::function<void()>& command) {
        waits << std::pair(name, waitOf(window, command));
    };
    measure("(工事を開く)", [&] { window.session.open(file); });
    const int folder = window.session.database().RequireConnection().number(
        "SELECT FolderID FROM tPicInfo GROUP BY FolderID ORDER BY COUNT(*) DESC");
    measure("(フォルダを選ぶ)", [&] { window.folders->select(folder); });
    for (const QString id : ids) {
        PhotoPane& photos = *window.photos;
        if (photos.selection().isEmpty() && !photos.photos().isEmpty()) photos.select({photos.photos()[0]});
        photos.view()->setFocus(); // not the tree's: copying means photos
        window.commands.UpdateToolStates();
        const QAction* action = window.atbMain->action(id);
        if (!action->isEnabled()) qFatal("%s is greyed", qPrintable(id));
        measure(action->text().remove(QRegularExpression(R"(\(&.\)|\.)")), [&] { window.commands.run(id); });
    }
    window.close();
    return waits;
}

} // namespace

int main(int argc, char** argv) {
    const QApplication application(argc, argv);
    const Messages::Answers yes([](const Messages::Message&) { return QMessageBox::Yes; });
    InstallFolder::update();
    const QTemporaryDir place;
    QProcess unpack;
    unpack.setStandardOutputFile(place.filePath("old.lxg"));
    unpack.start("xz", {"-dc", QFile::decodeName(BENCH_SOURCES "/Photo-50000.lxg.xz")});
    if (!unpack.waitForFinished(-1) || unpack.exitCode() != 0) qFatal("can't unpack the job");
    const Database old = Database::open(place.filePath("old.lxg"));

    drive(makeJob(place.filePath("first"), old, sizes[0])); // windows and fonts are made once
    QList<Waits> jobs;
    for (const int size : sizes)
        jobs << drive(makeJob(place.filePath(QString::number(size)), old, size));

    std::printf("%9d %9d %9d photos, ms\n", sizes[0], sizes[1], sizes[2]);
    for (qsizetype i = 0; i < jobs[0].size(); ++i) {
        const double small = jobs[0][i].second, large = jobs[2][i].second;
        std::printf("%9.0f %9.0f %9.0f  %5.1f times  %s\n", small, jobs[1][i].second, large, large / small,
                    qPrintable(jobs[0][i].first));
    }
}
