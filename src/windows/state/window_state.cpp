#include "windows/state/window_state.h"

#include "foundation/stream/stream.h"

#include <algorithm>

namespace Velmar {

namespace {

constexpr uint32_t kRecordVersion = 2;
constexpr uint32_t kRecordLength = 108;

struct Span {
    double start;
    double length;
};

// One axis of a frame: the outer frame is placed, the contents are what is asked for.
Span PlaceContents(Span room, double size, double position, double insetBefore, double insetAfter)
{
    const double border = insetAfter - insetBefore;
    const double content = size < 0 ? room.length * (-size / 100) - border : std::max(size, 1.0);
    const double free = room.length - (content + border);
    const double start = position < 0 ? room.start - free * (position / 100) : room.start + position;
    return {start - insetBefore, content};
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
    const Span columns = {available.left / scale + m_slop.x, available.right - available.left - 2 * m_slop.x};
    const Span rows = {available.top / scale + m_slop.y, available.bottom - available.top - 2 * m_slop.y};
    const Span x = PlaceContents(columns, m_size.x, m_position.x, insets.left, insets.right);
    const Span y = PlaceContents(rows, m_size.y, m_position.y, insets.top, insets.bottom);
    const CPointD corner = {x.start * scale, y.start * scale};
    return {corner.x, corner.y, corner.x + x.length, corner.y + y.length};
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
    m_state = stream.ReadSInt32();
    m_monitor = stream.ReadSInt32();
    for (CRectD* rect : {&m_lastRect, &m_userRect}) {
        for (double* edge : {&rect->left, &rect->top, &rect->right, &rect->bottom})
            stream.ReadTo(*edge);
    }
    for (double* value : {&m_size.x, &m_size.y, &m_position.x, &m_position.y})
        stream.ReadTo(*value);
    stream.ReadTo(m_slop.x);
    stream.ReadTo(m_slop.y);
}

}  // namespace Velmar
