#pragma once
// The pixels that the host and a format exchange at a time. They lie in the format's buffer, in steps of its
// choice, and the record says where.

#include "host/records.h"
#include "standin/host/picture.h"

namespace StandIn {

// What of the picture the record's data stands for. Empty without data.
struct Band {
    explicit Band(const FormatRecord& record);

    // Takes the samples over into the picture, or fills the buffer with the picture's. What lies beyond the
    // picture or the buffer is refused and blamed.
    ResultCode CopyTo(Picture& picture) const;
    ResultCode FillFrom(const Picture& picture) const;

    char* data;
    Rect32 area;
    int32_t firstPlane;
    int32_t lastPlane;
    int32_t depth;  // 1, 8, 16 or 32
    int64_t columnBytes;
    int64_t rowBytes;
    int64_t planeBytes;
    const int16_t* planeMap;

private:
    enum class Order { Same, Reversed, Other };

    bool IsEmpty() const;
    Order OrderIn(const Picture& picture) const;
    void CopyRow(Order order, const char* from, char* to) const;
    ResultCode Check(const Picture& picture) const;
    bool LiesInItsBuffer() const;
    char* Row(int32_t row) const { return data + (row - area.top) * rowBytes; }
    template <typename Work>
    void ForRows(const Picture& picture, const Work& work) const;
};

}  // namespace StandIn
