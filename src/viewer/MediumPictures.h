// The pictures of the photo lists. A photo is read from its medium once: from then on its small pictures lie
// in the viewer's own folder, and show also when the disc is out. All stand upright.
#pragma once

#include "PictureLoader.h"

class OpenMedium;

namespace MediumPictures {

PictureLoader::Source source(OpenMedium& medium);
// What is there of them already, while large ones are read.
PictureLoader::Source previews(const OpenMedium& medium);

} // namespace MediumPictures
