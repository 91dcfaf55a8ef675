/*
 * Recognises an unpacked program by the font list beside it, and lets fontconfig use that list
 * while a Fonts object lives.
 */
#include "UnpackedProgram.h"

#include <QFileInfo>

static const QString fontList = QStringLiteral("/fonts/fonts.conf"); // which the launcher has written
static constexpr const char* variable = "FONTCONFIG_FILE";

const QString& UnpackedProgram::folder() {
    // Found once, then kept. A program at /tmp/a/bin/x gives /tmp/a.
    static const QString folder = [] {
        // Asked before there is an application object.
        const QString place = QFileInfo(QFileInfo(QStringLiteral("/proc/self/exe")).canonicalPath()).path();
        return QFileInfo(place + fontList).isFile() ? place : QString();
    }();
    return folder;
}

UnpackedProgram::Fonts::Fonts() : m_usual(qgetenv(variable)) {
    if (!folder().isEmpty()) qputenv(variable, (folder() + fontList).toUtf8());
}

UnpackedProgram::Fonts::~Fonts() {
    if (folder().isEmpty()) return;
    // Null means that the variable wasn't set, which differs from empty.
    m_usual.isNull() ? qunsetenv(variable) : qputenv(variable, m_usual);
}
