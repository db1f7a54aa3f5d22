#pragma once

#include "formats/common/plugin.h"

namespace Project {

// Not entered for the host, which isn't offered this format yet.
class PFormatPNG : public PDescribedFormat {
public:
    PFormatPNG();
};

}  // namespace Project
