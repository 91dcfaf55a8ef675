// How long a step of scrolling holds the window: 10,000 items, each with a picture of its own, from top to
// bottom.
#include "CFont.h"
#include "FlexGrid.h"
#include "PictureLoader.h"
#include "ThumbnailGrid.h"

#include <QApplication>
#include <QBuffer>
#include <QElapsedTimer>
#include <QFile>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>
#include <cstdio>

static constexpr int Count = 10000;

// A small JPEG file in memory, another one for every item.
static QByteArray photo(int index) {
    QImage image(350, 262, QImage::Format_RGB32);
    image.fill(QColor::fromHsv(index * 37 % 360, 150, 200));
    QPainter painter(&image);
    painter.setFont(QFont(QString(), 40));
    painter.drawText(image.rect(), Qt::AlignCenter, QString::number(index));
    for (int i = 0; i < 40; ++i)
        painter.drawLine(i * 9, 0, (i * index) % 350, 262);
    painter.end();
    QByteArray file;
    QBuffer buffer(&file);
    image.save(&buffer, "JPEG", 90);
    return file;
}

static PictureLoader::Source source(const QList<QByteArray>& photos) {
    return [&photos](qint64 id, QSize size) -> PictureLoader::Work {
        return [file = photos[id], size] {
            return QImage::fromData(file).scaled(size, Qt::KeepAspectRatio, Qt::SmoothTransformation);
        };
    };
}

static long memory() { // megabytes
    QFile status("/proc/self/statm");
    return status.open(QIODevice::ReadOnly) ? status.readAll().split(' ').value(1).toLong() * 4096 >> 20 : 0;
}

// Each step scrolls, and then lets everything run that waits for the window: painting, pictures that arrive.
// What other programs take away from a step differs from run to run; what the grid itself costs comes back in
// each of them.
static void scroll(const char* name, QAbstractScrollArea& view, int step) {
    view.resize(1600, 1000);
    view.show();
    QCoreApplication::processEvents();
    const long before = memory();
    QScrollBar* bar = view.verticalScrollBar();
    std::vector<double> steps; // the best of three runs
    double worst = 0;
    for (int run = 0; run < 3; ++run) {
        bar->setValue(0);
        QCoreApplication::processEvents();
        for (size_t i = 0; bar->value() < bar->maximum(); ++i) {
            QElapsedTimer timer;
            timer.start();
            bar->setValue(bar->value() + step);
            QCoreApplication::processEvents();
            const double held = double(timer.nsecsElapsed()) / 1e6;
            if (run == 0) steps.push_back(held);
            steps[i] = std::min(steps[i], held);
            worst = std::max(worst, held);
        }
    }
    std::sort(steps.begin(), steps.end());
    std::printf(
        "%-25s %5zu steps: median %4.1f ms, worst %4.1f ms (%5.1f with what others took), memory %+ld MB\n",
        name, steps.size(), steps[steps.size() / 2], steps.back(), worst, memory() - before);
}

int main(int argc, char** argv) {
    QApplication app(argc, argv);
    QApplication::setFont(Fonts::font(QStringLiteral("ＭＳ Ｐゴシック"), 9));
    QList<QByteArray> photos;
    for (int i = 0; i < Count; ++i)
        photos << photo(i);

    for (int step : {132, 1000}) {
        FlexGrid grid;
        grid.setColumnCount(25);
        grid.setRowCount(Count + 1);
        grid.setFixedRows(1);
        grid.setFixedColumns(2);
        grid.setRowHeight(FlexGrid::All, 44);
        grid.pictures()->setSource(source(photos));
        grid.setRowSource([&](int row) {
            grid.setPictureId(row, 0, row - 1);
            grid.setCheck(row, 1, false);
            for (int column = 2; column < 25; ++column) {
                grid.setText(row, column, QStringLiteral("舗装工事 %1 測点 No.%2").arg(row).arg(column));
            }
        });
        scroll(step == 132 ? "details, by the wheel" : "details, by the page", grid, step);
    }
    for (int step : {120, 1000}) {
        ThumbnailGrid grid;
        QList<qint64> ids;
        for (int i = 0; i < Count; ++i)
            ids << i;
        grid.setItems(ids);
        grid.setLabelSource([](int index) {
            return ThumbnailGrid::Label{
                {QStringLiteral("着手前 %1").arg(index), QStringLiteral("No.%1+10").arg(index)}, {}};
        });
        grid.pictures()->setSource(source(photos));
        scroll(step == 120 ? "thumbnails, by the wheel" : "thumbnails, by the page", grid, step);
    }
}
