#pragma once
// The pixels that a live preview shows. The host delivers the part of the image that is in view, the filter's
// own code runs on it, and both results are kept: the source serves as long as nothing moves, whatever the
// user does to the filter's values.

#include "dialogs/preview/host_rows.h"
#include "host/memory/work_buffer.h"
#include "host/records.h"

namespace Velmar {
class CSystemPort;
struct CPointD;
}  // namespace Velmar

namespace Project {

class PDialog;

// A part of the image at a zoom that is a whole number or the reciprocal of one.
struct PreviewArea {
    Rect32 pixels = {};         // what is in view, in pixels of the reduced image
    int32_t reduction = 1;      // so many pixels of the image become one
    int32_t magnification = 1;  // and one becomes so many on the screen

    friend bool operator==(const PreviewArea& a, const PreviewArea& b)
    {
        return a.pixels.top == b.pixels.top && a.pixels.left == b.pixels.left &&
               a.pixels.bottom == b.pixels.bottom && a.pixels.right == b.pixels.right &&
               a.reduction == b.reduction && a.magnification == b.magnification;
    }
};

class PreviewImage {
public:
    PreviewImage(PDialog& dialog, FilterRecord& record)
        : m_dialog(dialog)
        , m_record(record)
    {
    }

    // The filter's values have changed.
    void Invalidate() { m_isPrepared = m_isFiltered = false; }

    // Brings the pixels up to date. Those of the source are enough while the user moves the image.
    ResultCode Update(const PreviewArea& area, bool onlySource);
    // Whether they are those of the area. An update that the user has stopped leaves the old ones.
    bool Shows(const PreviewArea& area) const { return m_shown && m_shownArea == area; }
    // Paints them with their corner at the point.
    void Draw(Velmar::CSystemPort& port, const Velmar::CPointD& corner);

private:
    using Samples = WorkBuffer<char>;

    ResultCode FetchSource(const PreviewArea& area);
    ResultCode Filter();
    ResultCode AskForInput();
    // What the host has delivered; every so many pixels of it are taken.
    ResultCode FilterPart(int32_t step);
    template <typename Sample>
    void TakeOutput(int32_t step);
    ResultCode Magnify(const Samples& samples);

    PDialog& m_dialog;
    FilterRecord& m_record;
    PreviewArea m_area;
    Rect16 m_input = {};  // what the host has delivered to the filter for this area,
    HostRows m_rows;      // or row by row
    int32_t m_pixelBytes = 0;
    Samples m_source;
    Samples m_filtered;
    Samples m_shown;  // one of them, magnified
    PreviewArea m_shownArea;
    bool m_isPrepared = false;  // the filter, for its values and the zoom
    bool m_isFiltered = false;
};

}  // namespace Project
