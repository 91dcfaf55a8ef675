// LXSTITCH joins photos that overlap into one picture. It takes seconds and much memory, and OpenCV 4 can't
// be stopped: so it is a process of its own, which LXPANO8 ends when nobody waits for the picture any more.
// In comes a list of quarter turns and files; out go the places of those that found room, from 0, and the
// picture; or, with the exit code 1, the reason why there is none, in words for the user.
#include "Images.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QFile>

#include <algorithm>
#include <cmath>
#include <opencv2/imgproc.hpp>
#include <opencv2/stitching.hpp>
#include <vector>

namespace {

using Photos = QList<std::pair<int, QString>>;

// Two photos of 12 million pixels keep all of them; of more photos each gives less, so that memory suffices.
constexpr double mostPixels = 26e6;

QSize boxFor(const Photos& photos) {
    double pixels = 0;
    int longest = 1;
    for (const auto& [turns, file] : photos) {
        const QSize size = Images::info(file).size;
        pixels += double(size.width()) * size.height();
        longest = std::max({longest, size.width(), size.height()});
    }
    const int side = int(longest * std::min(1.0, std::sqrt(mostPixels / std::max(1.0, pixels))));
    return {side, side};
}

// The largest rectangle of a mask that has no gap, found line by line: above each pixel stands a column of so
// many, and a rectangle ends where a lower column begins.
cv::Rect largestFull(const cv::Mat& mask) {
    cv::Rect best;
    std::vector<int> heights(size_t(mask.cols) + 1);
    struct Step {
        int left, height;
    };
    std::vector<Step> steps;
    for (int y = 0; y < mask.rows; ++y) {
        const uchar* line = mask.ptr<uchar>(y);
        for (int x = 0; x < mask.cols; ++x)
            heights[size_t(x)] = line[x] ? heights[size_t(x)] + 1 : 0;
        steps.clear();
        for (int x = 0; x <= mask.cols; ++x) {
            int left = x;
            while (!steps.empty() && steps.back().height >= heights[size_t(x)]) {
                const Step step = steps.back();
                steps.pop_back();
                left = step.left;
                if (step.height * (x - left) > best.area())
                    best = {left, y - step.height + 1, x - left, step.height};
            }
            steps.push_back({left, heights[size_t(x)]});
        }
    }
    return best;
}

// Without the black edges that the bent photos leave. The mask tells where there is a picture; a small one of
// it will do.
cv::Mat withoutEdges(const cv::Mat& panorama, const cv::Mat& filled) {
    const double scale = std::min(1.0, 1000.0 / std::max(panorama.cols, panorama.rows));
    cv::Mat mask;
    cv::resize(filled, mask, {}, scale, scale, cv::INTER_AREA);
    cv::threshold(mask, mask, 254, 255, cv::THRESH_BINARY);
    const cv::Rect full = largestFull(mask);
    const cv::Rect part(int(std::ceil((full.x + 1) / scale)), int(std::ceil((full.y + 1) / scale)),
                        int((full.width - 2) / scale), int((full.height - 2) / scale));
    const cv::Rect inside = part & cv::Rect(0, 0, panorama.cols, panorama.rows);
    return inside.area() > 0 ? panorama(inside) : panorama;
}

QString obstacleOf(cv::Stitcher::Status status) {
    return status == cv::Stitcher::ERR_NEED_MORE_IMGS || status == cv::Stitcher::ERR_HOMOGRAPHY_EST_FAIL
               ? "写真の重なっている部分が見つからないため、パノラマ写真を作成できませんでした。\n"
                 "となりの写真と 3 分の 1 ほど重なるように撮影した写真を選んでください。"
               : "パノラマ写真を作成できませんでした。別の写真の組み合わせを試してください。";
}

// Returns the obstacle, if there is one.
QString join(const Photos& photos, QImage& joined, QList<int>& used) {
    std::vector<cv::Mat> parts;
    const QSize box = boxFor(photos);
    for (const auto& [turns, file] : photos) {
        const QImage image = Images::load(file, box, turns).convertToFormat(QImage::Format_BGR888);
        if (image.isNull()) return "画像を読み込めません。\n" + file;
        parts.push_back(cv::Mat(image.height(), image.width(), CV_8UC3, const_cast<uchar*>(image.bits()),
                                size_t(image.bytesPerLine()))
                            .clone());
    }
    cv::Mat panorama;
    const auto stitcher = cv::Stitcher::create(cv::Stitcher::PANORAMA);
    const auto status = stitcher->stitch(parts, panorama);
    if (status != cv::Stitcher::OK || panorama.empty()) return obstacleOf(status);
    const std::vector<int> component = stitcher->component();
    used = QList<int>(component.begin(), component.end());
    const cv::Mat whole = withoutEdges(panorama, stitcher->resultMask().getMat(cv::ACCESS_READ));
    joined = QImage(whole.data, whole.cols, whole.rows, qsizetype(whole.step), QImage::Format_BGR888)
                 .convertToFormat(QImage::Format_RGB32);
    return {};
}

} // namespace

int main(int argc, char** argv) {
    const QCoreApplication application(argc, argv); // knows where the plugins for images are
    QFile in, out;
    if (!in.open(stdin, QFile::ReadOnly) || !out.open(stdout, QFile::WriteOnly)) return 2;
    Photos photos;
    QDataStream stream(in.readAll());
    stream >> photos;
    try {
        QImage joined;
        QList<int> used;
        const QString obstacle = join(photos, joined, used);
        if (obstacle.isEmpty()) {
            QDataStream answer(&out);
            answer << used;
            return joined.save(&out, "BMP") ? 0 : 2;
        }
        out.write(obstacle.toUtf8());
        return 1;
    } catch (const std::exception&) { // memory too, when the photos are many
        return 2;
    }
}
