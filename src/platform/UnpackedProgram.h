// Programs that were unpacked from a medium to run once. They leave nothing behind but settings: what ships
// with them is read where it lies, and not copied into the user's folder.
#pragma once

#include <QByteArray>
#include <QString>

namespace UnpackedProgram {

// Where it was unpacked; empty for an installed program.
const QString& folder();

// There while the program starts: it finds the fonts that came with it, and what it opens later keeps the
// desktop's own.
class Fonts {
public:
    Fonts();
    ~Fonts();
    Fonts(const Fonts&) = delete;
    Fonts& operator=(const Fonts&) = delete;

private:
    QByteArray m_usual;
};

} // namespace UnpackedProgram
