#pragma once

#include "formats/common/plugin.h"

namespace Project {

// Not entered for the host, which isn't offered this format yet.
class PFormatGIF : public PDescribedFormat {
public:
    PFormatGIF();
};

}  // namespace Project
