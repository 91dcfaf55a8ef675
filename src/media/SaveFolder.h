// The folder that receives media: it must be empty, and its name must suit every reader of them.
#pragma once

#include <QString>

class QWidget;

namespace SaveFolder {

// Where the user saved before, when that can still be written, or among the documents.
QString usualPlace(const QString& before);
// The name that is still free in the place: 提出データ, 提出データ1 ... with nothing or a separator before
// the number. Where an empty folder will do, its name counts as free.
enum class Free { Unused, UnusedOrEmpty };
QString freeName(const QString& place, const QString& name, const QString& separator = {},
                 Free kind = Free::Unused);

// Without blanks and separators around it.
QString cleaned(const QString& text);
// Why the folder can't be taken, for the user; empty when it can. It may not exist yet. When a part is named,
// only that folder in it must be empty; where nothing has to be, its part is "nothing".
inline const QString nothing = QStringLiteral("*");
QString faultOf(const QString& folder, const QString& part = {});
// The same, and makes the folder when the user agrees. What is wrong has been told.
bool prepare(const QString& folder, QWidget* owner, const QString& part = {});

// For a wizard: a folder that it made itself goes again when nothing came into it.
class Own {
public:
    Own() = default;
    ~Own() { leave(); }
    Own(const Own&) = delete;
    Own& operator=(const Own&) = delete;

    bool prepare(const QString& folder, QWidget* owner);

private:
    void leave();

    QString m_made;
};

} // namespace SaveFolder
