/*
 * Turns a code into a title by way of the rows in Standards; the template serves all three kinds
 * of row, since each has a title.
 */
#include "mdlStandardVersion.h"

#include "Standards.h"

namespace {

template <typename Standard>
QString titleOf(const Standard* standard) {
    // The lookups give null for a code without a standard, which becomes an empty title here.
    return standard ? QString::fromUtf16(standard->title) : QString();
}

} // namespace

QString mdlStandardVersion::GetDeliveryStandardName(int indexC) {
    return titleOf(Standards::works(indexC));
}

QString mdlStandardVersion::GetPhotoStandardName(int photo) {
    return titleOf(Standards::photo(photo));
}

QString mdlStandardVersion::GetCADStandardName(int drawing) {
    return titleOf(Standards::drawing(drawing));
}
