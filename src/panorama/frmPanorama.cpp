/*
 * Collects photos, has a separate program join them, and offers the result to the host. Each added
 * photo gets a number, under which m_photos holds it and the list shows it. make() sends files and
 * turns to the program, finish() reads its answer and keep() stores the panorama as a file, which
 * save() hands over through a signal of m_maker. m_work is set just while the program runs, and
 * enable() derives the state of the controls from it, so it must be called after each change.
 */
#include "frmPanorama.h"

#include "Exif.h"
#include "Failure.h"
#include "Images.h"
#include "Messages.h"
#include "PictureLoader.h"
#include "PointerHourglass.h"
#include "ThumbnailGrid.h"
#include "basErrTrap.h"
#include "basMoveForm.h"
#include "mdlLXCommon.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QFileInfo>
#include <QLabel>
#include <QProcess>
#include <QProgressBar>
#include <QPushButton>
#include <QVBoxLayout>

static const QString title = QStringLiteral("パノラマ写真作成");

frmPanorama::frmPanorama(LXPANO8::CreatePanorama& maker, QWidget* owner) : QDialog(owner), m_maker(maker) {
    setObjectName("frmPanorama");
    setWindowTitle(title);
    const auto button = [](const char* name, const QString& caption) {
        auto* result = new QPushButton(caption);
        result->setObjectName(name);
        result->setAutoDefault(false);
        return result;
    };
    lstPhotos = new ThumbnailGrid;
    lstPhotos->setObjectName("lstPhotos");
    lstPhotos->setCellSize({128, 120});
    lstPhotos->setCaptionLines(1);
    // Just high enough for one row of photos and the frame.
    lstPhotos->setFixedHeight(lstPhotos->cellSize().height() + 2 * lstPhotos->frameWidth());
    lstPhotos->setLabelSource([this](int index) {
        return ThumbnailGrid::Label{{QFileInfo(m_photos[lstPhotos->items()[index]].file).fileName()}, {}};
    });
    const auto pictures = [this](QImage (*load)(const QString&, QSize, int)) {
        return [this, load](qint64 number, QSize size) -> PictureLoader::Work {
            return
                [load, size, photo = m_photos[number]] { return load(photo.file, size, photo.quarterTurns); };
        };
    };
    lstPhotos->pictures()->setSource(pictures(mdlLXCommon::LoadPicture));
    lstPhotos->pictures()->setPreviews(pictures(mdlLXCommon::LoadPreview));
    cmdAdd = button("cmdAdd", "選択中の写真を追加(&A)");
    cmdAdd->setToolTip("写真一覧で選択している写真を追加します");
    cmdRemove = button("cmdRemove", "外す(&R)");
    cmdMake = button("cmdMake", "作成(&M)");
    lblPanorama = new QLabel;
    lblPanorama->setObjectName("lblPanorama");
    lblPanorama->setFrameShape(QFrame::StyledPanel);
    lblPanorama->setAlignment(Qt::AlignCenter);
    lblPanorama->setMinimumSize(640, 240);
    // The label takes what room the layout gives. Otherwise a large picture would set its size and
    // keep the window from being made smaller.
    lblPanorama->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    pbrStatus = new QProgressBar;
    // An empty range makes the bar move without a figure, as no progress is reported.
    pbrStatus->setRange(0, 0);
    pbrStatus->setTextVisible(false);
    cmdSave = button("cmdSave", "写真一覧に追加(&S)");
    auto* cmdClose = button("cmdClose", "閉じる");

    auto* tools = new QHBoxLayout;
    tools->addWidget(cmdAdd);
    tools->addWidget(cmdRemove);
    tools->addStretch();
    tools->addWidget(cmdMake);
    auto* buttons = new QHBoxLayout;
    buttons->addWidget(pbrStatus);
    buttons->addStretch();
    buttons->addWidget(cmdSave);
    buttons->addWidget(cmdClose);
    auto* layout = new QVBoxLayout(this);
    layout->addWidget(new QLabel("重なりのある写真を 2 枚以上選び、[作成] をクリックしてください。"));
    layout->addWidget(lstPhotos);
    layout->addLayout(tools);
    layout->addWidget(lblPanorama, 1);
    layout->addWidget(new QLabel("パノラマ写真を提出するには、監督職員の承諾が必要です。"));
    layout->addLayout(buttons);

    connect(cmdAdd, &QPushButton::clicked, this, [this] {
        QList<LXPANO8::Photo> selected;
        // The receiver fills the list by reference, so it must be connected directly: the next
        // line already reads it.
        emit m_maker.AbsorbPasteFileName(selected);
        selected.isEmpty() ? Messages::warn(this, "写真が選択されていません", title) : add(selected);
    });
    connect(cmdRemove, &QPushButton::clicked, this, [this] {
        QList<qint64> left = lstPhotos->items();
        // Only the list loses the photo. Its entry in m_photos stays, and its number isn't given
        // out again.
        left.removeIf([this](qint64 number) { return lstPhotos->isSelected(number); });
        lstPhotos->setItems(left);
        enable();
    });
    connect(lstPhotos, &ThumbnailGrid::selectionChanged, this, &frmPanorama::enable);
    connect(cmdMake, &QPushButton::clicked, this, &frmPanorama::make);
    connect(cmdSave, &QPushButton::clicked, this, &frmPanorama::save);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    // Closing only hides the window, so the work must be ended here and not just in the
    // destructor.
    connect(this, &QDialog::finished, this, &frmPanorama::stop);
    enable();
    basMoveForm::CenterForm(this);
}

frmPanorama::~frmPanorama() {
    stop();
}

void frmPanorama::add(const QList<LXPANO8::Photo>& photos) {
    QList<qint64> all = lstPhotos->items();
    for (const LXPANO8::Photo& photo : photos) {
        // A photo that is added twice gets two numbers and stands in the list twice.
        all << ++m_lastNumber;
        m_photos.insert(m_lastNumber, photo);
    }
    lstPhotos->setItems(all);
    enable();
}

void frmPanorama::enable() {
    const bool isWorking = m_work != nullptr;
    lstPhotos->setEnabled(!isWorking);
    cmdAdd->setEnabled(!isWorking);
    cmdRemove->setEnabled(!isWorking && !lstPhotos->selection().isEmpty());
    cmdMake->setEnabled(!isWorking && lstPhotos->items().size() >= 2);
    cmdSave->setEnabled(!isWorking && !m_panorama.isNull());
    pbrStatus->setVisible(isWorking);
}

void frmPanorama::make() {
    QList<std::pair<int, QString>> chosen;
    m_chosen.clear();
    for (const qint64 number : lstPhotos->items()) {
        chosen << std::pair(m_photos[number].quarterTurns, m_photos[number].file);
        // The program names photos by their position in this list, so it must keep the order of
        // what is sent.
        m_chosen << m_photos[number].file;
    }
    m_panorama = {};
    showPanorama({});
    QProcess* work = new QProcess;
    m_work.reset(work);
    connect(work, &QProcess::finished, this, &frmPanorama::finish);
    connect(work, &QProcess::errorOccurred, this, [this](QProcess::ProcessError error) {
        // A program that doesn't start gives no finished signal. Other errors, such as a crash,
        // do, and finish() would then run a second time with m_work already empty.
        if (error == QProcess::FailedToStart) finish();
    });
    work->start(QCoreApplication::applicationDirPath() + "/LXSTITCH", QStringList());
    QDataStream stream(work);
    // The program must read the same types in the same order: the turns, then the file.
    stream << chosen;
    // Tells the program that its input is complete, once everything has been written.
    work->closeWriteChannel();
    enable();
}

void frmPanorama::finish() {
    // Releasing it first makes enable() see that the work is over. The process is deleted later
    // because this runs within its own signal.
    QProcess* work = m_work.release();
    work->deleteLater();
    const QByteArray made = work->readAllStandardOutput();
    // Exit code 1 means that the program gives a reason, and its output is then the UTF-8 text for
    // the user.
    const bool isRefused = work->exitStatus() == QProcess::NormalExit && work->exitCode() == 1;
    QList<int> used;
    if (!isRefused) {
        QDataStream stream(made);
        stream >> used;
        // The BMP begins right behind the list. For three photos used, that is 4 bytes for the
        // count and 3 x 4 for the numbers, so at byte 16. A crash without output leaves a null
        // picture.
        m_panorama = QImage::fromData(QByteArrayView(made).sliced(stream.device()->pos()), "BMP");
    }
    const bool isMade = !m_panorama.isNull();
    const bool isKept = isMade && basErrTrap::reported([&] { keep(used); });
    // A panorama that couldn't be stored can't be handed over, so it is dropped and the save
    // button stays off.
    if (!isKept) m_panorama = {};
    showPanorama(m_panorama);
    enable();
    if (!isMade)
        return Messages::warn(this,
                              isRefused ? QString::fromUtf8(made)
                                        : "メモリが不足しているか、写真を合成できないため、"
                                          "パノラマ写真を作成できませんでした。",
                              title);
    if (!isKept) return;
    QStringList missing;
    for (int i = 0; i < m_chosen.size(); ++i)
        if (!used.contains(i)) missing << QFileInfo(m_chosen[i]).fileName();
    if (!missing.isEmpty())
        Messages::warn(this,
                       "次の写真は、重なっている部分が見つからないため、パノラマ写真に入っていません。\n\n" +
                           Messages::listOf(missing),
                       title);
}

// At once: its photos may be gone when the user has looked at it.
void frmPanorama::keep(const QList<int>& used) {
    const PointerHourglass hourglass;
    constexpr int quality = 95;
    // The first photo used lends its Exif data and goes along in save(). With an empty list,
    // value(0) is 0, the first one chosen.
    m_first = m_chosen.value(used.value(0));
    m_file = m_place.filePath("パノラマ写真.JPG"); // perhaps the title of the photo
    Images::saveJpeg(m_panorama, m_file, quality);
    attempt([this] { Exif::inherit(m_first, m_file); });
}

// Nobody waits for the panorama any more.
void frmPanorama::stop() {
    // Empties m_work, so a second call, as from the destructor after closing, finds nothing to do.
    const std::unique_ptr<QProcess> work = std::move(m_work);
    if (!work) return;
    // Before the kill: its finished signal would otherwise call finish(), which needs m_work.
    work->disconnect(this);
    work->kill();
    work->waitForFinished();
}

void frmPanorama::showPanorama(const QImage& panorama) {
    lblPanorama->setPixmap(
        panorama.isNull() ? QPixmap()
                          : QPixmap::fromImage(Images::fitted(panorama, lblPanorama->contentsRect().size())));
}

void frmPanorama::resizeEvent(QResizeEvent* event) {
    QDialog::resizeEvent(event);
    // Fits the full panorama anew, so repeated resizing doesn't blur it.
    if (!m_work) showPanorama(m_panorama);
}

void frmPanorama::save() {
    bool taken = false;
    // The receiver sets taken before the signal returns, so this connection must be direct, too.
    // If it isn't set, the window stays open with the panorama.
    basErrTrap::reported([&] { emit m_maker.AddPicture(m_file, m_first, taken); });
    if (taken) accept();
}
