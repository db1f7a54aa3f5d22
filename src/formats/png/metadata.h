#pragma once

#include "formats/common/file.h"

namespace Project {

// What stands before the XMP packet in an "iTXt" chunk: the keyword, and that neither compression nor a
// language follows.
constexpr char kPNGXMPKeyword[18] = "XML:com.adobe.xmp";
constexpr int64_t kPNGXMPHeaderBytes = sizeof(kPNGXMPKeyword) + 4;

constexpr double kPNGInchesPerMetre = 39.37007874;

}  // namespace Project
