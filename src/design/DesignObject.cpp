#include "DesignObject.h"

#include <algorithm>

static constexpr int Reach = 25; // so near to a box is on it

static constexpr struct {
    QPoint outward;
    Qt::CursorShape cursor;
} boxGrips[] = {
    {{-1, -1}, Qt::SizeFDiagCursor}, {{-1, 0}, Qt::SizeHorCursor},  {{-1, 1}, Qt::SizeBDiagCursor},
    {{0, -1}, Qt::SizeVerCursor},    {{0, 1}, Qt::SizeVerCursor},   {{1, -1}, Qt::SizeBDiagCursor},
    {{1, 0}, Qt::SizeHorCursor},     {{1, 1}, Qt::SizeFDiagCursor},
};

bool DesignObject::contains(const QPointF& point) const {
    return bounds().adjusted(-Reach, -Reach, Reach, Reach).contains(point);
}

QList<DesignGrip> DesignObject::grips() const {
    QList<DesignGrip> grips;
    const QRectF box = bounds();
    for (const auto& [outward, cursor] : boxGrips) {
        const QPointF half(box.width() / 2 * outward.x(), box.height() / 2 * outward.y());
        grips.append({box.center() + half, outward, cursor});
    }
    return grips;
}

// One direction of a box: the side before or behind follows the mouse.
static void pullSide(double& before, double& behind, int side, double offset, double sheet) {
    constexpr int distance = DesignObject::EdgeDistance, smallest = DesignObject::SmallestSide;
    if (side < 0) {
        before = std::min(std::max(before + offset, double(distance)), behind - smallest);
    } else if (side > 0) {
        behind += offset;
        if (behind > sheet - 2 * distance) behind = sheet - distance;
        behind = std::max(behind, before + smallest);
    }
}

void DesignObject::pull(int grip, const QPointF& offset, const QSizeF& sheet, Qt::KeyboardModifiers) {
    const QPoint side = boxGrips[grip].outward;
    const QRectF box = bounds();
    double left = box.left(), right = box.right(), top = box.top(), bottom = box.bottom();
    pullSide(left, right, side.x(), offset.x(), sheet.width());
    pullSide(top, bottom, side.y(), offset.y(), sheet.height());
    setBounds(QRectF(QPointF(left, top), QPointF(right, bottom)));
}

void DesignObject::span(const QPointF& from, const QPointF& to, const QSizeF& sheet, Qt::KeyboardModifiers) {
    QRectF box = QRectF(from, to).normalized();
    box.setSize(box.size().expandedTo({SmallestSide, SmallestSide}));
    box.moveRight(std::min(box.right(), sheet.width() - EdgeDistance));
    box.moveBottom(std::min(box.bottom(), sheet.height() - EdgeDistance));
    setBounds(box);
}

QString DesignObject::usualMeasureName(Measure which) {
    constexpr const char* names[] = {"X", "Y", "幅", "高さ"};
    return QString::fromUtf8(names[which]);
}

QString DesignObject::refusal(Measure) const {
    return QStringLiteral("シートをはみ出すコントロールがあるので変更できません");
}

double DesignObject::measure(Measure which) const {
    const QRectF box = bounds();
    switch (which) {
    case Left:
        return box.left();
    case Top:
        return box.top();
    case Width:
        return box.width();
    case Height:
        break;
    }
    return box.height();
}

bool DesignObject::setMeasure(Measure which, double value, const QSizeF& sheet, double distance) {
    QRectF box = bounds();
    const bool across = which == Left || which == Width;
    switch (which) {
    case Left:
        box.moveLeft(value);
        break;
    case Top:
        box.moveTop(value);
        break;
    case Width:
        box.setWidth(value);
        break;
    case Height:
        box.setHeight(value);
        break;
    }
    const double end = across ? box.right() : box.bottom();
    if (value < distance || end > (across ? sheet.width() : sheet.height()) - distance) return false;
    setBounds(box);
    return true;
}
