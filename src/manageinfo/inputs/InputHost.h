// What the inputs of a job's record ask of the form in which they stand. The form implements it and gives
// itself to their constructors.
#pragma once

#include "Masters.h"
#include "PhotoItems.h" // TextRule

class ByteLimit;
class QLineEdit;

class InputHost {
public:
    virtual ~InputHost() = default;

    // The text by a rule of the job's standard. The form tells the user when that changes the text.
    virtual QString convert(const QString& text, int mode, int limit) = 0;

    virtual QString masterPath(Master master) const = 0;
    // Whether the standard takes its codes from the agriculture ministry's master.
    virtual bool usesAgricultureCodes() const = 0;

    // Holds a box to a rule while the user writes. Codes become half-width at once, names take the standard's
    // form when they would be too long. What is cut all the same is told with the other changes.
    void limit(QLineEdit* box, const TextRule& rule);
    void tellCuts(const ByteLimit* limit);
};
