// The full titles of the public standards, by the codes of a job's standard-type record.
#pragma once

#include <QString>

namespace mdlStandardVersion {

// Empty for codes without a title.
QString GetDeliveryStandardName(int indexC);
QString GetPhotoStandardName(int photo);
QString GetCADStandardName(int drawing);

} // namespace mdlStandardVersion
