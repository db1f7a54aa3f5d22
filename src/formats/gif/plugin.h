#pragma once

#include "formats/common/plugin.h"
#include "formats/gif/globals.h"

namespace Project {

// Not entered for the host, which isn't offered this format yet.
class PFormatGIF : public PDescribedFormat<GIFGlobals> {
public:
    PFormatGIF();
};

}  // namespace Project
