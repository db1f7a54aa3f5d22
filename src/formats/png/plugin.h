#pragma once

#include "formats/common/plugin.h"
#include "formats/png/globals.h"

namespace Project {

// Not entered for the host, which isn't offered this format yet.
class PFormatPNG : public PDescribedFormat<PNGGlobals> {
public:
    PFormatPNG();
};

}  // namespace Project
