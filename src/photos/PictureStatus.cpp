/*
 * Fills a status bar with the kind, pixel count and size of a picture file and the day from its
 * Exif data. showFile() is the way in: it has the file read in the background through m_reading,
 * and show() puts the two texts into the labels. read() is static and touches no widget, so it can
 * run outside the window's thread. A click on the button or a double click on the date opens the
 * Exif dialog for the path kept in m_path.
 */
#include "PictureStatus.h"

#include "Exif.h"
#include "Failure.h"
#include "Icons.h"
#include "Images.h"
#include "basFileIO.h"
#include "frmPicInfoExif.h"

#include <QEvent>
#include <QFileInfo>
#include <QLabel>
#include <QToolButton>

#include <cmath>

using Images::Kind;

static QString kindOf(const Images::Info& info) {
    static constexpr struct {
        Kind kind;
        int compression; // -1: any
        const char* name;
    } names[] = {
        {Kind::Bmp, 2, "ビットマップ 形式 (RLE4)"},
        {Kind::Bmp, 1, "ビットマップ 形式 (RLE8)"},
        {Kind::Bmp, -1, "ビットマップ 形式"},
        {Kind::Jpeg, -1, "JPEG 形式"},
        {Kind::Gif, 87, "GIF 形式 (87a)"},
        {Kind::Gif, -1, "GIF 形式 (89a)"},
        {Kind::Tiff, 1, "TIFF 形式 (圧縮なし)"},
        {Kind::Tiff, 2, "TIFF 形式 (CCITT 圧縮)"},
        {Kind::Tiff, 3, "TIFF (G3) 形式"},
        {Kind::Tiff, 4, "TIFF (G4) 形式"},
        {Kind::Tiff, 5, "TIFF 形式 (LZW 圧縮)"},
        {Kind::Tiff, 32773, "TIFF 形式 (PackBits 圧縮)"},
        {Kind::Tiff, -1, "TIFF 形式"},
        {Kind::Png, -1, "PNG 形式"},
        {Kind::Wmf, -1, "Windows メタファイル 形式"},
        {Kind::Emf, -1, "拡張メタファイル 形式"},
        {Kind::Dxf, -1, "DXF 形式"},
    };
    // The first fitting row wins, so a kind's row with -1 has to come after its special ones: TIFF
    // with compression 5 is named LZW, one with a value not listed is plain TIFF.
    for (const auto& [kind, compression, name] : names)
        if (info.kind == kind && (compression < 0 || compression == info.compression)) return name;
    return "(不明なファイル形式)";
}

static QString pixelsOf(QSize size) {
    // A double, since the product of two ints can overflow. 1600 x 1200 gives 192 万画素, 320 x 240
    // gives 7.7 万画素, 100 x 100 stays 10000 画素.
    const double pixels = double(size.width()) * size.height();
    if (pixels > 100000) return QString::number(std::floor(pixels / 10000 + 0.5), 'f', 0) + " 万画素";
    if (pixels > 10000) return QString::number(pixels / 10000, 'f', 1) + " 万画素";
    return QString::number(pixels, 'f', 0) + " 画素";
}

static QString describe(const QString& path) {
    const Images::Info info = Images::info(path);
    QStringList parts{"種類:  " + kindOf(info)};
    if (info.kind != Kind::Unknown) parts << "画素数:  " + pixelsOf(info.size);
    parts << "ファイルサイズ:  " + basFileIO::FormatFileSize(QFileInfo(path).size());
    return parts.join("　　");
}

static QString shootingDate(const QString& path) {
    const auto data = Exif::read(path);
    const QDate date = data ? Exif::dayOf(data->DateTimeOriginal) : QDate();
    return "撮影日(Exif):  " + (date.isValid() ? date.toString(Qt::ISODate) : QString("(不明)"));
}

PictureStatus::PictureStatus() : m_file(new QLabel), m_date(new QLabel) {
    setObjectName("sbrMain");
    auto* exif = new QToolButton;
    exif->setObjectName("exif");
    exif->setText("Exif情報");
    exif->setIcon(Icons::get("exif"));
    exif->setToolButtonStyle(Qt::ToolButtonTextBesideIcon);
    exif->setAutoRaise(true);
    connect(exif, &QToolButton::clicked, this, &PictureStatus::showExif);
    m_date->installEventFilter(this);
    m_file->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Preferred); // no text makes the window wider
    addWidget(m_file, 1);
    addPermanentWidget(exif);
    addPermanentWidget(m_date);
}

PictureStatus::Texts PictureStatus::read(const QString& path) {
    if (!QFileInfo(path).isFile()) return {};
    return {describe(path), shootingDate(path)};
}

void PictureStatus::show(const Texts& texts) {
    m_file->setText(texts.file);
    m_file->setToolTip(texts.file);
    m_date->setText(texts.date);
}

// On a slow line the picture doesn't wait for these texts: they come a moment later.
void PictureStatus::showFile(const QString& path, const QString& problem) {
    m_path = path;
    // Texts of the file before must not arrive over those of the new one.
    m_reading.forget();
    // The problem takes the place of the description; the date is still read, at once.
    if (path.isEmpty() || !problem.isEmpty()) return show({problem, read(path).date});

    m_reading.start(
        [path](QPromise<Texts>& texts) { texts.addResult(attemptOr(Texts(), [&] { return read(path); })); });
    constexpr std::chrono::milliseconds atOnce(50);
    // A file read within 50 ms shows its texts directly; otherwise the labels are emptied until
    // the result comes.
    show(m_reading.endsWithin(atOnce) ? m_reading.take().value_or(Texts()) : Texts());
}

void PictureStatus::showExif() {
    emit exifWanted();
    // Made at the first use and kept; the window owns it.
    if (!m_exif) m_exif = new frmPicInfoExif(window());
    m_exif->setPicFileName(m_path);
    m_exif->exec();
}

bool PictureStatus::eventFilter(QObject* watched, QEvent* event) {
    if (watched == m_date && event->type() == QEvent::MouseButtonDblClick) showExif();
    return QStatusBar::eventFilter(watched, event);
}
