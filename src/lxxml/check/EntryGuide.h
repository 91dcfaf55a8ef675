// How the standards want a photo of construction works classified: which classes there are, and which of the
// three lower levels each asks for.
#pragma once

#include <QStringList>

namespace EntryGuide {

enum class Mark { Free, Required, Empty }; // △ ○ ×

struct Marks {
    Mark levels[3] = {Mark::Free, Mark::Free, Mark::Free}; // 工種, 種別, 細別
};

// The kind of works that the user chose for the sewage works agency.
enum class Works { Civil, Machinery, Electrical };

QStringList majorClasses(int photoCode);         // 写真-大分類
QStringList classes(int photoCode, Works works); // 写真区分 of 工事
// All are free for a class that the standard lacks.
Marks marks(int photoCode, Works works, const QString& photoClass);

} // namespace EntryGuide
