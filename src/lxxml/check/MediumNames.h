// How the files of a medium are spelt. Linux shows a plain ISO 9660 disc all in lower case, whatever its
// files are called: then nothing can be told.
#pragma once

#include <QString>

class MediumNames {
public:
    // Looks for capital letters in the folder and below it.
    explicit MediumNames(const QString& folder);

    // The finding that the name on the medium differs from the right one in letter case; empty when it
    // doesn't.
    QString fault(const QString& found, const QString& right) const;

private:
    bool m_haveCapitals;
};
