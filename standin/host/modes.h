#pragma once
// The image modes with their names and planes.

#include "host/records.h"

#include <string_view>

namespace StandIn {

struct ModeInfo {
    ImageMode mode;
    int16_t depth;             // bits a sample
    int16_t planes;            // of colour; 0: any number
    std::string_view name;     // the same for all depths; the property list's "SupportedModes" has it as key
    std::string_view enabled;  // the name in the property list's "EnableInfo"
};

const ModeInfo& InfoOf(ImageMode mode);
// The mode of that name (or its beginning, in any case of letters) and depth; null when there is none.
const ModeInfo* FindMode(std::string_view name, int32_t depth);
// What so many planes are where nobody says: one or two grey, three or four RGB, five CMYK.
ImageMode UsualMode(int32_t planes, int32_t depth);

}  // namespace StandIn
