#pragma once

#include "formats/common/plugin.h"
#include "formats/electricimage/globals.h"

namespace Project {

// Not entered for the host, which isn't offered this format yet.
class PFormatElectricImage : public PDescribedFormat<ElectricImageGlobals> {
public:
    PFormatElectricImage();
};

}  // namespace Project
