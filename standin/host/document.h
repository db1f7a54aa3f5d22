#pragma once
// What a plug-in works on: the picture with all that the host knows about it.

#include "host/records.h"
#include "standin/host/picture.h"
#include "standin/host/properties.h"
#include "standin/host/resources.h"

#include <array>
#include <optional>

namespace StandIn {

// What a format keeps with the document that it has opened or saved, for a later save.
struct FormatOptions {
    std::string format;  // the plug-in's name
    std::string content;
};

struct Document {
    explicit Document(Picture picture);
    Document(Picture picture, ImageMode mode);

    int32_t ColorPlanes() const;
    // A plane more than the mode has is the layer's transparency.
    bool HasTransparency() const { return picture.planes > ColorPlanes(); }
    // What a filter works on: the given area, else the selection's bounds, else everything.
    Rect32 FilterArea() const;

    Picture picture;  // a bitmap's samples are 0 or 255
    ImageMode mode;
    double resolution = 72;
    std::array<uint8_t, 4> foreground = {0, 0, 0, 0};  // in the picture's mode
    std::array<uint8_t, 4> background = {255, 255, 255, 255};
    Picture selection;  // one 8-bit plane, as large as the picture; empty: everything is selected
    std::optional<Rect32> area;
    std::optional<Point32> floatsAt;    // the picture is a floating selection over a larger image
    bool protectsTransparency = false;  // filters may see it, but not change it
    int32_t maximumSpace = 1'000'000'000;
    Properties properties;
    Resources resources;
    std::string colorProfile;
    std::string imageResources;  // all of them as one block, which some formats carry in the file
    FormatOptions formatOptions;
};

}  // namespace StandIn
