// How large pictures are: PNG, GIF, BMP and JPEG files say it near their beginning.
#pragma once

#include <string_view>

#include "standin/framemaker/objects/contents.h"

namespace framemaker {

// Gives an inset, and the anchored frame around it, the size of the picture in the file, of which
// the begin is enough. With 0 dots per inch a dot is a point. Of other files nothing is known.
void TakeSizeOfPicture(Contents& contents, Object& inset, std::string_view file, int32_t dpi);

}  // namespace framemaker
