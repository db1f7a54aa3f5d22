#pragma once
// A layer's own colours, which are what the host paints. A filter that changes the transparency, too, gets
// them mixed with white as far as they are transparent, and gives them back so: its property list says
// "WhiteMat" there.

#include "dialogs/preview/host_pixels.h"
#include "filters/common/samples.h"
#include "host/memory/work_buffer.h"

#include <algorithm>

namespace Project {

template <typename Sample>
class OwnColors {
public:
    // A filter that leaves nothing transparent, and shows nothing so, gets the colours as they are.
    OwnColors(const FilterRecord& record, bool showsTransparency)
        : m_mixedPlanes(showsTransparency && record.outTransparencyMask && !record.isFloating
                            ? record.inLayerPlanes
                            : 0)
        , m_isLab(record.imageMode == kMode_LabColor || record.imageMode == kMode_Lab48)
    {
    }

    Sample Get(const Sample* pixel, int32_t plane) const
    {
        constexpr float full = kFullScale<Sample>;
        if (plane >= m_mixedPlanes || pixel[m_mixedPlanes] <= 0 || pixel[m_mixedPlanes] >= full)
            return pixel[plane];
        const float white = m_isLab && plane ? 0.5f : 1;
        const float color = white + (pixel[plane] / full - white) / (pixel[m_mixedPlanes] / full);
        if constexpr (std::is_floating_point_v<Sample>)
            return color;
        else
            return static_cast<Sample>(std::clamp(color, 0.0f, 1.0f) * full + 0.5f);
    }

private:
    int32_t m_mixedPlanes;
    bool m_isLab;
};

// The pixels are then the copy in the buffer, which has no gaps between the rows.
ResultCode CopyOwnColors(const FilterRecord& record, bool showsTransparency, HostPixels& pixels,
                         WorkBuffer<char>& buffer);

}  // namespace Project
