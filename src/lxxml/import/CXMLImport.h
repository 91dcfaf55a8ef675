// The viewer's way to a medium: a wizard lets the user choose one, and reads it into a work database.
#pragma once

#include "StandardVersion.h"

class QWidget;

class CXMLImport {
public:
    // The database to make, a new file in a folder of the caller's. What stands in it: ImportUnit.h.
    QString FileName;

    // True when a medium was read to its end: it can be shown. With a path, a folder or file of the medium,
    // nothing is asked, but progress and failures show all the same. Else whatever was read is gone.
    bool StartWizard(QWidget* owner, const QString& path = {});

    const StandardVersion& Medium() const { return m_medium; }
    QString MediaDir() const; // the folder that was read

private:
    StandardVersion m_medium;
};
