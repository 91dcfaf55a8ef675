// The objects on a sheet, and what can be done with them. The last change can be taken back when it was
// moving, aligning, copying or deleting.
#pragma once

#include "DesignObject.h"

#include <QObject>

#include <optional>

class DesignScene : public QObject {
    Q_OBJECT

public:
    using Object = std::shared_ptr<DesignObject>;

    // How near to the sheet's edges objects may come. The keys can have another distance at right and bottom,
    // and mind only the edge that they lead to.
    struct Distances {
        int mouse = DesignObject::EdgeDistance;
        int keys = 50, keysFar = 50;
        bool keysMindOneEdge = false;
        int typed = 50;
    };

    explicit DesignScene(QObject* parent = nullptr) : QObject(parent) {}

    // Another page, with nothing selected and nothing to take back.
    void setObjects(const QSizeF& sheet, const QList<Object>& objects);
    const QList<Object>& objects() const { return m_objects; } // in the order of the page
    QList<Object> stack() const;                               // as they are drawn, the topmost last
    int numberOf(const DesignObject& object) const;
    int count(int kind) const;

    const QSizeF& sheet() const { return m_sheet; }
    // False when an object wouldn't fit on it; nothing changes then.
    bool setSheet(const QSizeF& sheet);
    void setDistances(const Distances& distances) { m_distances = distances; }
    const Distances& distances() const { return m_distances; }
    // Of such a kind one always stays; the message says so.
    void keepOne(int kind, const QString& message);

    // Selection. The current object is the one whose values are shown.
    const Object& current() const { return m_current; }
    QList<Object> selection() const;
    QRectF selectionBounds() const;
    Object objectAt(const QPointF& point) const;
    void select(const Object& object, bool selected = true);
    void selectInside(const QRectF& area, bool add = false);
    void selectAll();
    void clearSelection();

    // Changes
    bool insert(const Object& object); // false when the page has no room for more of its kind
    void pull(const Object& object, int grip, const QPointF& offset, Qt::KeyboardModifiers modifiers);
    // Refused when it leads too near to an edge. Only what the mouse and the keys do can be taken back.
    enum class By { Mouse, Keys, Typing };
    bool moveSelection(const QPointF& offset, By by);
    // Of everything selected that has the current object's measure (lines have ends in place of sides), or
    // only of one kind.
    bool setMeasure(DesignObject::Measure which, double value, std::optional<int> kind = {});
    enum class Edge { Left, Right, Top, Bottom };
    void align(Edge edge);
    void raise(bool toFront); // the current object
    void deleteSelection();
    void touch(); // something else was changed

    // Copies go through the program's clipboard, but only between windows of one designer.
    void copy() const;
    void cut();
    static bool canPaste();
    void paste(const QPointF& corner);
    void duplicate(const QPointF& offset); // of the selection

    bool canUndo() const;
    void undo();

signals:
    void changed();
    void selectionChanged();
    void refused(const QString& message);

private:
    // The last change, by the objects that it touched. Empty when it can't be taken back: an older one then
    // can't be either.
    struct Step {
        struct Place {
            Object object;
            qsizetype index;
        };
        struct Way {
            Object object;
            QPointF offset;
        };
        QList<Object> added;
        QList<Place> removed;
        QList<Way> moved;
    };

    void finish(const Step& step); // of each change
    void setCurrent(const Object& object);
    void renumber(int kind, int from, int to);
    void addCopies(const QList<Object>& originals, const QPointF& corner);
    int topLayer() const;

    QSizeF m_sheet;
    QList<Object> m_objects;
    Object m_current;
    Distances m_distances;
    int m_keptKind = -1;
    QString m_keptMessage;
    Step m_step;
};
