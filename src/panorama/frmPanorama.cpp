#include "frmPanorama.h"

#include "Exif.h"
#include "Images.h"
#include "Messages.h"
#include "PointerHourglass.h"
#include "basErrTrap.h"
#include "basMoveForm.h"

#include <QFileInfo>
#include <QLabel>
#include <QListWidget>
#include <QProgressBar>
#include <QPushButton>
#include <QTemporaryDir>
#include <QThread>
#include <QVBoxLayout>

static const QString title = QStringLiteral("パノラマ写真作成");
static constexpr QSize thumbnailSize(120, 90);

frmPanorama::frmPanorama(LXPANO8::CreatePanorama& maker, QWidget* owner) : QDialog(owner), m_maker(maker) {
    setObjectName("frmPanorama");
    setWindowTitle(title);
    const auto button = [](const char* name, const QString& caption) {
        auto* result = new QPushButton(caption);
        result->setObjectName(name);
        result->setAutoDefault(false);
        return result;
    };
    lstPhotos = new QListWidget;
    lstPhotos->setObjectName("lstPhotos");
    lstPhotos->setViewMode(QListView::IconMode);
    lstPhotos->setFlow(QListView::LeftToRight);
    lstPhotos->setWrapping(false);
    lstPhotos->setMovement(QListView::Static);
    lstPhotos->setIconSize(thumbnailSize);
    lstPhotos->setSelectionMode(QAbstractItemView::ExtendedSelection);
    lstPhotos->setFixedHeight(thumbnailSize.height() + 50);
    cmdAdd = button("cmdAdd", "選択中の写真を追加(&A)");
    cmdAdd->setToolTip("写真一覧で選択している写真を追加します");
    cmdRemove = button("cmdRemove", "外す(&R)");
    cmdMake = button("cmdMake", "作成(&M)");
    lblPanorama = new QLabel;
    lblPanorama->setObjectName("lblPanorama");
    lblPanorama->setFrameShape(QFrame::StyledPanel);
    lblPanorama->setAlignment(Qt::AlignCenter);
    lblPanorama->setMinimumSize(640, 240);
    lblPanorama->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Ignored);
    pbrStatus = new QProgressBar;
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
    layout->addWidget(new QLabel("重なりのある写真を 2 枚以上選び、[作成] をクリックして下さい。"));
    layout->addWidget(lstPhotos);
    layout->addLayout(tools);
    layout->addWidget(lblPanorama, 1);
    layout->addWidget(new QLabel("パノラマ写真を提出するには、監督職員の承諾が必要です。"));
    layout->addLayout(buttons);

    connect(cmdAdd, &QPushButton::clicked, this, [this] {
        QList<LXPANO8::Photo> selected;
        emit m_maker.AbsorbPasteFileName(selected);
        selected.isEmpty() ? Messages::warn(this, "写真が選択されていません", title) : add(selected);
    });
    connect(cmdRemove, &QPushButton::clicked, this, [this] {
        qDeleteAll(lstPhotos->selectedItems());
        enable();
    });
    connect(lstPhotos, &QListWidget::itemSelectionChanged, this, &frmPanorama::enable);
    connect(cmdMake, &QPushButton::clicked, this, &frmPanorama::make);
    connect(cmdSave, &QPushButton::clicked, this, &frmPanorama::save);
    connect(cmdClose, &QPushButton::clicked, this, &QDialog::reject);
    enable();
    basMoveForm::CenterForm(this);
}

frmPanorama::~frmPanorama() {
    if (m_work) m_work->wait(); // it can't be stopped
}

void frmPanorama::add(const QList<LXPANO8::Photo>& photos) {
    const PointerHourglass hourglass;
    for (const LXPANO8::Photo& photo : photos) {
        const QImage small = Images::load(photo.file, thumbnailSize * 2, photo.quarterTurns);
        auto* item = new QListWidgetItem(QIcon(QPixmap::fromImage(small)), QFileInfo(photo.file).fileName(),
                                         lstPhotos);
        item->setData(Qt::UserRole, photo.file);
        item->setData(Qt::UserRole + 1, photo.quarterTurns);
    }
    enable();
}

QList<LXPANO8::Photo> frmPanorama::photos() const {
    QList<LXPANO8::Photo> result;
    for (int i = 0; i < lstPhotos->count(); ++i)
        result << LXPANO8::Photo{lstPhotos->item(i)->data(Qt::UserRole).toString(),
                                 lstPhotos->item(i)->data(Qt::UserRole + 1).toInt()};
    return result;
}

void frmPanorama::enable() {
    const bool isWorking = m_work != nullptr;
    lstPhotos->setEnabled(!isWorking);
    cmdAdd->setEnabled(!isWorking);
    cmdRemove->setEnabled(!isWorking && !lstPhotos->selectedItems().isEmpty());
    cmdMake->setEnabled(!isWorking && lstPhotos->count() >= 2);
    cmdSave->setEnabled(!isWorking && !m_made.picture.isNull());
    pbrStatus->setVisible(isWorking);
}

void frmPanorama::make() {
    const QList<LXPANO8::Photo> chosen = photos();
    m_first = chosen.first().file;
    m_made = {};
    showPanorama({});
    m_work.reset(QThread::create([this, chosen] { m_made = Stitching::of(chosen); }));
    connect(m_work.get(), &QThread::finished, this, &frmPanorama::finish);
    m_work->start();
    enable();
}

void frmPanorama::finish() {
    m_work->wait();
    m_work.release()->deleteLater();
    showPanorama(m_made.picture);
    enable();
    if (!m_made.obstacle.isEmpty() && isVisible()) Messages::warn(this, m_made.obstacle, title);
}

void frmPanorama::showPanorama(const QImage& panorama) {
    lblPanorama->setPixmap(
        panorama.isNull() ? QPixmap()
                          : QPixmap::fromImage(Images::fitted(panorama, lblPanorama->contentsRect().size())));
}

void frmPanorama::resizeEvent(QResizeEvent* event) {
    QDialog::resizeEvent(event);
    if (!m_work) showPanorama(m_made.picture);
}

void frmPanorama::save() {
    bool taken = false;
    basErrTrap::reported([&] {
        const QTemporaryDir place;
        const QString file = place.filePath("パノラマ写真.JPG"); // perhaps the title of the photo
        {
            const PointerHourglass hourglass;
            constexpr int quality = 95;
            Images::saveJpeg(m_made.picture, file, quality);
            Exif::inherit(m_first, file);
        }
        emit m_maker.AddPicture(file, m_first, taken);
    });
    if (taken) accept();
}
