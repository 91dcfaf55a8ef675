/*
 * Compares, page by page, the counts of captions and figures with that of the photos, and then the
 * photo number of each box. Every text is a complete question, so the editor can show them one by
 * one when it saves.
 */
#include "LayoutCheck.h"

#include <algorithm>

static const QString consequence =
    QStringLiteral("\r\nアルバム上で正しく表示されないことがありますが、保存を続けますか?");

// Each caption must belong to a photo of its own.
static void checkPhotos(const QList<CCOMPrintStyle>& boxes, const QString& kind, qsizetype photos,
                        QStringList& questions) {
    for (qsizetype i = 0; i < boxes.size(); ++i) {
        const int photo = boxes[i].PhotoIndex;
        const QString box = QStringLiteral("配置した%1 %2 の [写真Index] プロパティ").arg(kind).arg(i + 1);
        // Photo numbers start at 1: with three photos, 0 and 4 are reported.
        if (photo <= 0 || photo > photos)
            questions << box + QStringLiteral("が写真枚数内に収まっていません。") + consequence;
        // Only earlier boxes are compared, so of two captions for photo 2 the second alone is
        // reported.
        const bool repeated =
            std::any_of(boxes.begin(), boxes.begin() + i,
                        [photo](const CCOMPrintStyle& other) { return other.PhotoIndex == photo; });
        if (repeated) questions << box + QStringLiteral("に重複しない写真を指定して下さい。") + consequence;
    }
}

QStringList LayoutCheck::questions(const CDesignSheet& sheet) {
    QStringList questions;
    for (const CDesignPage& page : sheet.DPages) {
        const qsizetype photos = page.Photos.size();
        if (page.Coms.size() != photos || page.Beens.size() != photos)
            questions << QStringLiteral("写真、コメント、豆図は同じ数だけ配置して下さい。") + consequence;
        checkPhotos(page.Coms, QStringLiteral("コメント"), photos, questions);
        checkPhotos(page.Beens, QStringLiteral("豆図"), photos, questions);
    }
    return questions;
}
