/*
 * Turns a requested size and position into a window's frame on the screen, and keeps a window's
 * state as a versioned binary record. Write and Read must agree on the order and width of the
 * fields. Read fills a separate object and checks it before it replaces the current state, so a
 * refused record leaves everything as it was.
 */
#include "windows/state/window_state.h"

#include "foundation/math/rectangles.h"
#include "foundation/stream/stream.h"

#include <algorithm>
#include <cmath>

namespace Velmar {

namespace {

constexpr uint32_t kRecordVersion = 2;
// Counts what follows the two leading words: 8 bytes for state and monitor, 96 for 12 doubles and
// 4 for 2 shorts make 108. Read skips by the stored length when the version differs, so this has
// to change along with Write.
constexpr uint32_t kRecordLength = 108;
constexpr double kFarthest = 1 << 20;  // no screen reaches there

// One axis of a frame: the outer frame is placed, the contents are what is asked for.
Span PlaceContents(const Span& room, double size, double position, const Span& insets)
{
    // With room 0 to 1000, insets -10 to 10, size -50 and position -50, the content is 500 - 20 =
    // 480, 500 stay free, the outer edge is at 250 and the contents span 260 to 740.
    const double border = insets.GetLength();
    const double content = size < 0 ? room.GetLength() * (-size / 100) - border : std::max(size, 1.0);
    const double free = room.GetLength() - (content + border);
    const double outer = position < 0 ? room.low - free * (position / 100) : room.low + position;
    return {outer - insets.low, outer - insets.low + content};
}

}  // namespace

void CWindowState::Set(int32_t state, const CRectD& last, const CRectD& user)
{
    m_state = state;
    m_lastRect = last;
    m_userRect = user;
}

void CWindowState::SetDefaultSize(const CPointD& size)
{
    if (m_size.x == 0)
        m_size.x = size.x;
    if (m_size.y == 0)
        m_size.y = size.y;
}

CRectD CWindowState::ComputeFrame(const CRectD& available, const CRectD& insets, double scale) const
{
    // The corner is in pixels and the sizes are in units, so only the corner is divided by the
    // scale here and multiplied again at the end. At scale 2, left 200 and slop 2 give 102.
    const CPointD corner = {available.left / scale + m_slop.x, available.top / scale + m_slop.y};
    const Span columns = {corner.x, corner.x + RectWidth(available) - 2 * m_slop.x};
    const Span rows = {corner.y, corner.y + RectHeight(available) - 2 * m_slop.y};
    const Span x = PlaceContents(columns, m_size.x, m_position.x, HorizontalSpan(insets));
    const Span y = PlaceContents(rows, m_size.y, m_position.y, VerticalSpan(insets));
    return {x.low * scale, y.low * scale, x.low * scale + x.GetLength(), y.low * scale + y.GetLength()};
}

void CWindowState::Write(CStream& stream) const
{
    stream.WriteUInt32(kRecordVersion);
    stream.WriteUInt32(kRecordLength);
    stream.WriteSInt32(m_state);
    stream.WriteSInt32(m_monitor);
    for (const CRectD& rect : {m_lastRect, m_userRect}) {
        for (double edge : {rect.left, rect.top, rect.right, rect.bottom})
            stream.WriteDouble(edge);
    }
    for (double value : {m_size.x, m_size.y, m_position.x, m_position.y})
        stream.WriteDouble(value);
    stream.WriteSInt16(m_slop.x);
    stream.WriteSInt16(m_slop.y);
}

void CWindowState::Read(CStream& stream)
{
    const uint32_t version = stream.ReadUInt32();
    const uint32_t length = stream.ReadUInt32();
    if (version != kRecordVersion)
        return stream.SkipRead(length);
    CWindowState stored;
    stored.m_state = stream.ReadSInt32();
    stored.m_monitor = stream.ReadSInt32();
    bool isPossible = true;
    const auto read = [&](double& number) {
        stream.ReadTo(number);
        isPossible = isPossible && std::abs(number) < kFarthest;  // no if it isn't a number
    };
    for (CRectD* rect : {&stored.m_lastRect, &stored.m_userRect}) {
        for (double* edge : {&rect->left, &rect->top, &rect->right, &rect->bottom})
            read(*edge);
    }
    for (double* value : {&stored.m_size.x, &stored.m_size.y, &stored.m_position.x, &stored.m_position.y})
        read(*value);
    stream.ReadTo(stored.m_slop.x);
    stream.ReadTo(stored.m_slop.y);

    // The whole record has been read by now, so the stream stands behind it even when it is
    // refused. A default state needs no rectangles.
    const bool isRecorded = stored.m_state != kWinState_Default;
    const bool hasPlace = !IsEmptyRect(stored.m_lastRect) && !IsEmptyRect(stored.m_userRect);
    if (!isPossible || (isRecorded && !hasPlace))
        return;
    // Who opens a window wants to see it.
    if (stored.m_state == kWinState_Minimized)
        stored.m_state = kWinState_Normal;
    *this = stored;
}

}  // namespace Velmar
