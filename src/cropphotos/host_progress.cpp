#include "cropphotos/host_progress.h"

#include <algorithm>

namespace CropPhotos {

GsProgress::GsProgress(const FilterRecord& record)
    : m_abort(record.abortProc)
    , m_progress(record.progressProc)
{
}

bool GsProgress::IsCancelled()
{
    return m_abort && m_abort();
}

void GsProgress::SetValue(double value)
{
    constexpr double kMost = INT32_MAX;
    m_value = std::min(value, m_maximum);
    if (!m_progress)
        return;
    if (m_maximum <= kMost)
        m_progress(static_cast<int32_t>(m_value), static_cast<int32_t>(m_maximum));
    else
        m_progress(static_cast<int32_t>(m_value * kMost / m_maximum), INT32_MAX);
}

void GsProgress::Advance(double units)
{
    SetValue(m_value + units * m_span);
}

}  // namespace CropPhotos
