#pragma once
// What a plug-in works on: the picture with all that the host knows about it.

#include "host/records.h"
#include "standin/host/picture.h"
#include "standin/host/properties.h"
#include "standin/host/resources.h"

#include <array>
#include <optional>

namespace StandIn {

struct Document {
    explicit Document(Picture picture);
    Document(Picture picture, ImageMode mode);

    int32_t ColorPlanes() const;
    // A plane more than the mode has is the layer's transparency.
    bool HasTransparency() const { return picture.planes > ColorPlanes(); }
    // What a filter works on: the given area, else the selection's bounds, else everything.
    Rect32 FilterArea() const;

    Picture picture;
    ImageMode mode;
    double resolution = 72;
    std::array<uint8_t, 4> foreground = {0, 0, 0, 0};  // in the picture's mode
    std::array<uint8_t, 4> background = {255, 255, 255, 255};
    Picture selection;  // one 8-bit plane, as large as the picture; empty: everything is selected
    std::optional<Rect32> area;
    std::optional<Point32> floatsAt;  // the picture is a floating selection over a larger image
    int32_t maximumSpace = 1'000'000'000;
    Properties properties;
    Resources resources;
};

}  // namespace StandIn
