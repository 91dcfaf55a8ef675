// Photos with the small picture that cameras put into them.
#pragma once

#include <QString>

// Gives a JPEG file such a picture, 160 by 120 with black bars where the photo has another shape, and the
// photo's size.
void addCameraPreview(const QString& path);
