#pragma once
// PNG in memory. A problem is a std::runtime_error that says what is wrong with the picture.

#include "standin/host/picture.h"

#include <string>
#include <string_view>

namespace StandIn {

bool IsPng(std::string_view content);
Picture DecodePng(std::string_view content);    // 8 or 16 bits; a palette stays one
std::string EncodePng(const Picture& picture);  // 1 to 4 planes; floats become 16 bits

}  // namespace StandIn
