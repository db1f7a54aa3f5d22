#pragma once
// A part of a picture in a buffer of its own, as it travels between the host and a filter.

#include "host/records.h"
#include "standin/host/guarded_block.h"
#include "standin/host/picture.h"

namespace StandIn {

struct Request {
    Rect32 rect;  // in pixels of the reduced picture
    int32_t firstPlane = 0;
    int32_t lastPlane = 0;
    Fixed rate = kFixedOne;  // one pixel of the buffer for so many of the picture
    int16_t padding = kPadding_None;

    int32_t Planes() const { return lastPlane - firstPlane + 1; }
    bool operator==(const Request& other) const;
};

bool IsEmpty(const Rect32& rect);

class Delivery {
public:
    Delivery() = default;  // nothing
    // kFilterBadParameters where the picture can't give what is asked, kOutOfMemory without memory.
    ResultCode Fill(const Picture& picture, const Request& request);
    // Writes the part within the area back into the picture it came from.
    void WriteBack(Picture& picture, const Rect32& area) const;
    void Clear() { *this = {}; }
    // Whether this is the answer to the request already, and so large that another copy would take long.
    bool IsWorthKeepingFor(const Request& request) const;

    char* Data() const { return m_block.Data(); }
    int32_t RowBytes() const { return m_rowBytes; }
    int32_t ColumnBytes() const { return m_columnBytes; }
    bool IsIntact() const { return m_block.IsIntact(); }

private:
    void FillRow(const Picture& picture, int32_t row, char* pixel) const;

    GuardedBlock m_block;
    Request m_request = {};
    int32_t m_rowBytes = 0;
    int32_t m_columnBytes = 0;
};

}  // namespace StandIn
