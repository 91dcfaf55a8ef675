/*
 * Loads pictures on worker threads and keeps them as pixmaps in a cache of limited size. want()
 * names the ids and the size, queue() picks those that are missing or due for a check, and
 * startNext() makes jobs of them, previews first. A worker fills in the job and sends it back to
 * this object's thread, where finish() stores the picture, emits ready and starts more. Queues and
 * cache are touched on that thread alone; a worker shares just its job. Without a source nothing
 * starts.
 */
#include "PictureLoader.h"

#include "Failure.h"
#include "basFileTime.h"

#include <QGuiApplication>
#include <QSemaphore>
#include <QTimer>

#include <sys/resource.h>
#include <unistd.h>

static constexpr qint64 FirstBudget = 64 << 20;

// Painting must not wait for a processor that decodes: Qt fills large areas on threads of its own.
static void stepBack() {
    // The initializer of a thread_local runs once in each thread, so a pool thread lowers its
    // priority at its first job only. On Linux the call with a thread's id affects that thread and
    // not the process.
    thread_local const int done = setpriority(PRIO_PROCESS, id_t(gettid()), 5);
    Q_UNUSED(done)
}

struct PictureLoader::Job {
    qint64 id;
    QSize size;
    bool isPreview;
    int visit;
    Work work;
    QString file;
    QDateTime written;
    std::optional<QDateTime> before; // when the picture that is there was made
    bool isSame = false;
    QImage image;
    // Released when the worker has finished with the job's fields; forget() waits for it.
    QSemaphore done;
};

PictureLoader::PictureLoader(QObject* parent) : QObject(parent) {
    // One processor stays free for the window.
    m_threads.setMaxThreadCount(std::max(1, QThread::idealThreadCount() - 1));
    setBudget(FirstBudget);
    connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this](Qt::ApplicationState state) {
        if (state == Qt::ApplicationActive) checkFiles();
    });
}

PictureLoader::~PictureLoader() {
    forgetAll();
}

void PictureLoader::setSource(Source source) {
    forgetAll();
    m_source = std::move(source);
}

void PictureLoader::setPreviews(Source source) {
    forgetAll();
    m_previewSource = std::move(source);
}

void PictureLoader::setBudget(qint64 bytes) {
    // The cache counts in KiB: 64 << 20 bytes are a budget of 65536.
    m_budget = bytes / 1024;
    m_pictures.setMaxCost(m_budget);
}

QPixmap PictureLoader::picture(qint64 id) const {
    const Kept* kept = m_pictures.object(id);
    return kept ? kept->picture : QPixmap();
}

bool PictureLoader::isUnderWay(qint64 id) const {
    return std::any_of(m_running.begin(), m_running.end(), [&](const auto& job) {
        // A running preview doesn't count, as the picture itself is still to come.
        return job->id == id && job->size == m_size && !job->isPreview;
    });
}

void PictureLoader::want(const QList<qint64>& ids, QSize size, double ratio, const QList<qint64>& next) {
    size *= ratio;
    if (size.isEmpty()) return;
    if (size != m_size) {
        m_size = size;
        m_ratio = ratio;
        // Jobs still running for the old size are dropped in finish(), which compares sizes.
        m_pictures.clear();
        m_previewed.clear();
    }
    m_wanted = m_looksAhead ? ids + next : ids;
    // Room for all of these, else they would push each other out.
    const qint64 each = std::max<qint64>(1, qint64(size.width()) * size.height() * 4 / 1024);
    m_pictures.setMaxCost(std::max(m_budget, each * (m_wanted.size() + 1)));
    m_blank.clear();
    for (const qint64 id : ids)
        if (m_previewSource && !m_pictures.contains(id) && !m_previewed.contains(id)) m_blank << id;
    queue();
}

void PictureLoader::queue() {
    m_waiting.clear();
    for (const qint64 id : std::as_const(m_wanted)) {
        const Kept* kept = m_pictures.object(id); // looking at a picture keeps it longer
        // A picture is done if it was checked in this visit and is more than a preview.
        const bool isDone = kept && kept->visit == m_visit && !m_previewed.contains(id);
        if (!isDone && !isUnderWay(id)) m_waiting << id;
    }
    if (!m_waiting.isEmpty()) QTimer::singleShot(0, this, &PictureLoader::startNext); // not while painting
}

std::shared_ptr<PictureLoader::Job> PictureLoader::nextJob() {
    const bool isPreview = !m_blank.isEmpty();
    auto job = std::make_shared<Job>();
    job->id = (isPreview ? m_blank : m_waiting).takeFirst();
    job->size = m_size;
    job->isPreview = isPreview;
    job->visit = m_visit;
    const Kept* kept = m_pictures.object(job->id);
    // A preview has no date to compare, so the picture itself is then read in any case.
    if (kept && !m_previewed.contains(job->id)) job->before = kept->written;
    if (isPreview) m_previewed << job->id;
    if (!isPreview && m_fileOf) job->file = attemptOr(QString(), [&] { return m_fileOf(job->id); });
    job->work = attemptOr(Work(), [&] { return (isPreview ? m_previewSource : m_source)(job->id, m_size); });
    return job;
}

void PictureLoader::startNext() {
    // "<=" allows one job more than there are threads, so that a worker that gets free finds the
    // next one waiting.
    while (!m_waiting.isEmpty() && m_running.size() <= m_threads.maxThreadCount() && m_source) {
        const std::shared_ptr<Job> job = nextJob();
        m_running << job;
        if (!job->work) {
            // No worker will release this job. finish() then keeps an empty picture and calls
            // startNext() itself, hence the return.
            job->done.release();
            finish(job);
            return;
        }
        m_threads.start([this, job] {
            stepBack();
            if (!job->file.isEmpty()) job->written = basFileTime::LastWrite(job->file);
            // Without a picture from before, "before" is empty and equals no date, so the file is
            // read.
            job->isSame = job->before == job->written;
            if (!job->isSame) job->image = attemptOr(QImage(), job->work);
            job->work = nullptr;
            // This must not wait for finish(): forget() may be blocking the thread on which
            // finish() would run.
            job->done.release();
            QMetaObject::invokeMethod(
                this, [this, job] { finish(job); }, Qt::QueuedConnection);
        });
    }
}

void PictureLoader::finish(const std::shared_ptr<Job>& job) {
    const bool known = m_running.removeOne(job); // else it was forgotten
    // A preview may come behind the picture itself, or there is none.
    const bool isWanted = !job->isPreview || (m_previewed.contains(job->id) && !job->image.isNull());
    if (known && job->size == m_size && isWanted) {
        if (!job->isPreview) m_previewed.remove(job->id);
        keep(*job);
        if (!job->isSame) emit ready(job->id);
    }
    startNext();
}

// "No picture" is kept too, so that a file that can't be read isn't tried at every repaint.
void PictureLoader::keep(const Job& job) {
    Kept* before = m_pictures.object(job.id);
    // The other program may still be writing.
    if (before && job.before && job.image.isNull()) return void(before->visit = job.visit);
    auto kept = std::make_unique<Kept>(QPixmap::fromImage(job.image), job.written, job.visit);
    kept->picture.setDevicePixelRatio(m_ratio);
    // The cache owns the entry from here on. An empty picture costs 1, as it takes up an entry
    // too.
    m_pictures.insert(job.id, kept.release(), std::max<qsizetype>(1, job.image.sizeInBytes() / 1024));
}

void PictureLoader::forget(qint64 id) {
    m_wanted.removeAll(id);
    m_waiting.removeAll(id);
    m_blank.removeAll(id);
    m_previewed.remove(id);
    m_pictures.remove(id);
    m_running.removeIf([id](const auto& job) {
        if (job->id != id) return false;
        // Blocks until the worker is through, even if the job hasn't begun, so nothing reads this
        // picture's file after forget(). The finish() still on its way finds the job gone and
        // stores nothing.
        job->done.acquire();
        return true;
    });
}

void PictureLoader::forgetAll() {
    stopReading();
    m_pictures.clear();
    m_previewed.clear();
}

void PictureLoader::checkFiles() {
    if (!m_fileOf) return;
    // All kept pictures now carry an older number, so queue() has the wanted ones compared with
    // their files. They can still be shown meanwhile.
    ++m_visit;
    queue();
}

void PictureLoader::stopWaiting() {
    m_wanted.clear();
    m_waiting.clear();
    m_blank.clear();
}

void PictureLoader::stopReading() {
    stopWaiting();
    // With the list empty, a finish() that arrives later knows no job, and with nothing waiting it
    // starts none.
    m_running.clear();
    m_threads.clear(); // what hasn't begun
    m_threads.waitForDone();
}
