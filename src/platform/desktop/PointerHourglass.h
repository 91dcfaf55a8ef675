// The mouse pointer of the whole application for the length of a block: an hourglass, or the usual pointer.
// The pointer that was showing before comes back at its end.
#pragma once

#include <Qt>

#include <optional>

class ScreenPointer {
public:
    using Shape = std::optional<Qt::CursorShape>; // nothing: each window's own pointer

    static Shape current();
    static void set(Shape shape);

    explicit ScreenPointer(Shape shape) : m_previous(current()) { set(shape); }
    ~ScreenPointer() { set(m_previous); }
    ScreenPointer(const ScreenPointer&) = delete;
    ScreenPointer& operator=(const ScreenPointer&) = delete;

private:
    Shape m_previous;
};

class PointerHourglass : public ScreenPointer {
public:
    PointerHourglass() : ScreenPointer(Qt::WaitCursor) {}
};

class PointerDefault : public ScreenPointer {
public:
    PointerDefault() : ScreenPointer(std::nullopt) {}
};
