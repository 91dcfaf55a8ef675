// The standards that a medium's document types stand for.
#pragma once

#include "StandardVersion.h"

class StandardRules {
public:
    // Sets the codes by what was read.
    static void apply(StandardVersion& medium);

private:
    static void completeIndex(StandardVersion& medium);
    static void completePhotos(StandardVersion& medium);
    static int photoCode(const StandardVersion& medium, int otherwise);
    static int drawingCode(const StandardVersion& medium, StandardVersion::DrawingKind kind, int otherwise);
};
