// Photos as cameras write them.
#pragma once

#include <QString>

// Gives a JPEG file the small picture that cameras put into it, 160 by 120 with black bars where the photo
// has another shape, and the photo's size.
void addCameraPreview(const QString& path);

// Says that the camera was held upright: the photo is to be turned once, clockwise.
void setHeldUpright(const QString& path);
