#include "DesignScene.h"

#include <QClipboard>
#include <QGuiApplication>
#include <QMimeData>

#include <algorithm>
#include <cmath>
#include <limits>

static constexpr int Rounding = 1; // twips, between the sides of a sheet and of what fills another like it
static constexpr int MostOfAKind = std::numeric_limits<qint16>::max(); // as many as the files hold

namespace {

// Objects on the clipboard, for windows of this program.
class CopiedObjects : public QMimeData {
    Q_OBJECT

public:
    QList<DesignScene::Object> objects;

    QStringList formats() const override { return {QStringLiteral("application/x-lumidex-objects")}; }

    static const CopiedObjects* onClipboard() {
        return qobject_cast<const CopiedObjects*>(QGuiApplication::clipboard()->mimeData());
    }
};

QRectF boundsOf(const QList<DesignScene::Object>& objects) {
    QRectF bounds;
    for (const auto& object : objects)
        bounds |= object->bounds();
    return bounds;
}

// Places are whole twips; all objects of a step go the same way.
QPointF whole(const QPointF& from, const QPointF& offset) {
    return QPointF(std::nearbyint(from.x() + offset.x()), std::nearbyint(from.y() + offset.y())) - from;
}

bool mayMove(double before, double behind, double offset, double least, double most, bool mindsOneEdge) {
    const bool hasRoomBefore = before + offset >= least, hasRoomBehind = behind + offset <= most;
    if (offset == 0) return true;
    if (mindsOneEdge) return offset < 0 ? hasRoomBefore : hasRoomBehind;
    return hasRoomBefore && hasRoomBehind;
}

// Also a line, which has no area.
bool holds(const QSizeF& sheet, const QRectF& place) {
    return place.left() >= 0 && place.top() >= 0 && place.right() <= sheet.width() &&
           place.bottom() <= sheet.height();
}

} // namespace

void DesignScene::setObjects(const QSizeF& sheet, const QList<Object>& objects) {
    m_sheet = sheet;
    m_objects = objects;
    m_step = {};
    m_current.reset();
    emit selectionChanged();
}

QList<DesignScene::Object> DesignScene::stack() const {
    QList<Object> stack = m_objects;
    std::ranges::stable_sort(stack, {},
                             [](const Object& object) { return std::pair(object->rank(), object->layer); });
    return stack;
}

int DesignScene::numberOf(const DesignObject& object) const {
    int number = 1;
    for (const Object& other : m_objects) {
        if (other.get() == &object) break;
        if (other->kind() == object.kind()) ++number;
    }
    return number;
}

int DesignScene::count(int kind) const {
    return int(std::ranges::count(m_objects, kind, [](const Object& object) { return object->kind(); }));
}

int DesignScene::topLayer() const {
    int top = 0;
    for (const Object& object : m_objects)
        top = std::max(top, object->layer);
    return top;
}

bool DesignScene::setSheet(const QSizeF& sheet) {
    const bool smaller = sheet.width() < m_sheet.width() || sheet.height() < m_sheet.height();
    if (smaller &&
        !std::ranges::all_of(m_objects, [&](const Object& object) { return holds(sheet, object->bounds()); }))
        return false;
    m_sheet = sheet;
    finish({});
    return true;
}

void DesignScene::keepOne(int kind, const QString& message) {
    m_keptKind = kind;
    m_keptMessage = message;
}

// --- selection ---------------------------------------------------------------------------------------------

QList<DesignScene::Object> DesignScene::selection() const {
    QList<Object> selected;
    std::ranges::copy_if(m_objects, std::back_inserter(selected), &DesignObject::selected,
                         &Object::operator*);
    return selected;
}

QRectF DesignScene::selectionBounds() const {
    return boundsOf(selection());
}

DesignScene::Object DesignScene::objectAt(const QPointF& point) const {
    const QList<Object> stack = this->stack();
    const auto found = std::find_if(stack.rbegin(), stack.rend(),
                                    [&](const Object& object) { return object->contains(point); });
    return found == stack.rend() ? nullptr : *found;
}

void DesignScene::setCurrent(const Object& object) {
    m_current = object;
    emit selectionChanged();
}

void DesignScene::select(const Object& object, bool selected) {
    object->selected = selected;
    const QList<Object> rest = selection();
    setCurrent(selected ? object : rest.value(0));
}

void DesignScene::selectInside(const QRectF& area, bool add) {
    Object first = add ? m_current : nullptr;
    for (const Object& object : m_objects) {
        const bool inside = area.left() <= object->bounds().left() && area.top() <= object->bounds().top() &&
                            area.right() >= object->bounds().right() &&
                            area.bottom() >= object->bounds().bottom();
        object->selected = inside || (add && object->selected);
        if (inside && !first) first = object;
    }
    setCurrent(first);
}

void DesignScene::selectAll() {
    for (const Object& object : m_objects)
        object->selected = true;
    setCurrent(m_objects.value(0));
}

void DesignScene::clearSelection() {
    for (const Object& object : m_objects)
        object->selected = false;
    setCurrent(nullptr);
}

// --- changes -----------------------------------------------------------------------------------------------

void DesignScene::finish(const Step& step) {
    m_step = step;
    emit changed();
}

void DesignScene::touch() {
    finish({});
}

bool DesignScene::insert(const Object& object) {
    if (count(object->kind()) >= MostOfAKind) {
        emit refused(QStringLiteral("これ以上追加できません。"));
        return false;
    }
    object->layer = topLayer() + 1;
    m_objects.append(object);
    object->numbered(numberOf(*object));
    select(object);
    finish({});
    return true;
}

void DesignScene::pull(const Object& object, int grip, const QPointF& offset,
                       Qt::KeyboardModifiers modifiers) {
    object->pull(grip, offset, m_sheet, modifiers);
    finish({});
}

bool DesignScene::moveSelection(const QPointF& offset, By by) {
    const QList<Object> objects = selection();
    if (objects.isEmpty()) return false;
    const QRectF bounds = boundsOf(objects);
    const QPointF way = whole(bounds.topLeft(), offset);
    const int least = m_distances.keys;
    const int free = by == By::Keys ? m_distances.keysFar : least;
    const bool mindsOneEdge = by == By::Keys && m_distances.keysMindOneEdge;
    if (!mayMove(bounds.left(), bounds.right(), way.x(), least, m_sheet.width() - free, mindsOneEdge) ||
        !mayMove(bounds.top(), bounds.bottom(), way.y(), least, m_sheet.height() - free, mindsOneEdge))
        return false;

    Step step;
    for (const Object& object : objects) {
        step.moved.append({object, way});
        object->moveBy(way);
    }
    finish(by == By::Typing ? Step() : step);
    return true;
}

bool DesignScene::setMeasure(DesignObject::Measure which, double value, std::optional<int> kind) {
    QList<Object> objects = selection();
    objects.removeIf([&](const Object& object) {
        return object->measureName(which) != m_current->measureName(which) ||
               object->kind() != kind.value_or(object->kind());
    });
    const auto set = [&](const Object& object) {
        return object->setMeasure(which, std::nearbyint(value), m_sheet, m_distances.typed);
    };
    // All or none.
    if (!std::ranges::all_of(objects, [&](const Object& object) { return set(object->clone()); }))
        return false;
    std::ranges::for_each(objects, set);
    finish({});
    return true;
}

void DesignScene::align(Edge edge) {
    const QList<Object> objects = selection();
    const QRectF all = boundsOf(objects);
    Step step;
    for (const Object& object : objects) {
        const QRectF own = object->bounds();
        QPointF way;
        switch (edge) {
        case Edge::Left:
            way.setX(all.left() - own.left());
            break;
        case Edge::Right:
            way.setX(all.right() - own.right());
            break;
        case Edge::Top:
            way.setY(all.top() - own.top());
            break;
        case Edge::Bottom:
            way.setY(all.bottom() - own.bottom());
            break;
        }
        object->moveBy(way);
        step.moved.append({object, way});
    }
    finish(step);
}

void DesignScene::raise(bool toFront) {
    if (!m_current) return;
    const auto lowest =
        std::ranges::min_element(m_objects, {}, [](const Object& object) { return object->layer; });
    m_current->layer = toFront ? topLayer() + 1 : (*lowest)->layer - 1;
    finish({});
}

// An object that leaves the page first becomes the last of its kind, and one that comes back is that until it
// has its old number. What is deleted or comes back with it keeps the numbers that it had.
void DesignScene::renumber(int kind, int from, int to) {
    for (const Object& object : m_objects)
        if (!object->selected) object->renumbered(kind, from, to);
}

void DesignScene::deleteSelection() {
    Step step;
    QString message;
    for (const Object& object : selection()) {
        if (object->kind() == m_keptKind && count(m_keptKind) == 1) {
            message = m_keptMessage;
            continue;
        }
        renumber(object->kind(), numberOf(*object), count(object->kind()));
        const qsizetype index = m_objects.indexOf(object);
        step.removed.prepend({object, index}); // the last one comes back first
        m_objects.removeAt(index);
    }
    if (!step.removed.isEmpty()) finish(step);
    const QList<Object> rest = selection();
    setCurrent(rest.value(0));
    if (!message.isEmpty()) emit refused(message);
}

// --- copies ------------------------------------------------------------------------------------------------

void DesignScene::copy() const {
    const QList<Object> objects = selection();
    if (objects.isEmpty()) return;
    auto* copies = new CopiedObjects;
    for (const Object& object : objects)
        copies->objects.append(object->clone());
    QGuiApplication::clipboard()->setMimeData(copies);
}

void DesignScene::cut() {
    copy();
    deleteSelection();
}

bool DesignScene::canPaste() {
    return CopiedObjects::onClipboard();
}

void DesignScene::paste(const QPointF& corner) {
    if (const CopiedObjects* copies = CopiedObjects::onClipboard()) addCopies(copies->objects, corner);
}

void DesignScene::duplicate(const QPointF& offset) {
    const QList<Object> objects = selection();
    if (!objects.isEmpty() && !offset.isNull()) addCopies(objects, boundsOf(objects).topLeft() + offset);
}

// Copies whose upper left corner comes to the point, or as near to it as the sheet allows.
void DesignScene::addCopies(const QList<Object>& originals, const QPointF& corner) {
    const QRectF bounds = boundsOf(originals);
    if (bounds.width() > m_sheet.width() + Rounding || bounds.height() > m_sheet.height() + Rounding) {
        emit refused(QStringLiteral(
            "貼り付けるコントロールの選択範囲が、シートのサイズよりも大きいので貼り付けを実行できません。"));
        return;
    }
    const auto place = [free = m_distances.keys](double wanted, double now, double length, double sheet) {
        const double most = sheet - free - length;
        if (most < free) return std::clamp(now, 0.0, std::max(0.0, sheet - length));
        return std::clamp(wanted, double(free), most);
    };
    const QPointF target(place(corner.x(), bounds.left(), bounds.width(), m_sheet.width()),
                         place(corner.y(), bounds.top(), bounds.height(), m_sheet.height()));
    const QPointF way = whole(bounds.topLeft(), target - bounds.topLeft());

    QList<Object> copies;
    for (const Object& original : originals)
        copies.append(original->clone());
    clearSelection();
    Step step;
    for (const Object& copy : copies) {
        if (!insert(copy)) break;
        copy->moveBy(way);
        step.added.append(copy);
    }
    setCurrent(step.added.value(0));
    finish(step);
}

// --- undo --------------------------------------------------------------------------------------------------

bool DesignScene::canUndo() const {
    return !m_step.added.isEmpty() || !m_step.removed.isEmpty() || !m_step.moved.isEmpty();
}

void DesignScene::undo() {
    if (!canUndo()) return;
    const Step step = m_step;
    clearSelection();
    for (const Object& object : step.added) {
        renumber(object->kind(), numberOf(*object), count(object->kind()));
        m_objects.removeOne(object);
    }
    for (const auto& [object, index] : step.removed) {
        m_objects.insert(index, object);
        object->selected = true;
        renumber(object->kind(), count(object->kind()), numberOf(*object));
    }
    for (const auto& [object, offset] : step.moved) {
        object->moveBy(-offset);
        object->selected = true;
    }
    setCurrent(selection().value(0));
    finish({});
}

#include "DesignScene.moc"
