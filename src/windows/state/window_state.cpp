#include "windows/state/window_state.h"

#include "foundation/stream/stream.h"

namespace Velmar {

namespace {
constexpr uint32_t kRecordVersion = 2;
constexpr uint32_t kRecordLength = 108;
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
