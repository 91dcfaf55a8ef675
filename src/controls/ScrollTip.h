// The text beside the scroll box while the user drags it.
#pragma once

#include <QAbstractScrollArea>

#include <functional>

namespace ScrollTip {

// "text" is asked at every move; none for an empty one.
void install(QAbstractScrollArea* view, std::function<QString()> text);

} // namespace ScrollTip
