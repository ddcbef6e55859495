// Imported graphics. Beside its properties an inset has facets: named values that filters keep with
// it, such as a picture in another format.
#pragma once

#include <map>

#include "standin/framemaker/layout/graphics.h"

namespace framemaker {

struct Inset : Graphic {
    using Graphic::Graphic;

    std::map<std::string, Value, std::less<>> facets;
};

}  // namespace framemaker
