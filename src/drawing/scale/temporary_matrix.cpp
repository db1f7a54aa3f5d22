/*
 * Replaces the two scale entries of a device context's world transform for the lifetime of an
 * object, then puts the former matrix back, and leaves a matrix that already fits alone.
 */
#include "drawing/scale/temporary_matrix.h"

#include "drawing/port/system_port.h"

namespace Velmar {

stSetTemporaryGDIMatrix::stSetTemporaryGDIMatrix(HDC dc, double scale)
    : m_dc(dc)
{
    SetScale(scale);
}

stSetTemporaryGDIMatrix::stSetTemporaryGDIMatrix(CSystemPort& port, double scale, const CPointD& origin)
    : m_dc(port.GetDC())
    , m_port(&port)
    , m_origin(port.GetOrigin())
{
    SetScale(scale);
    port.SetOrigin(origin);
}

void stSetTemporaryGDIMatrix::SetScale(double scale)
{
    m_graphicsMode = SetGraphicsMode(m_dc, GM_ADVANCED);
    GetWorldTransform(m_dc, &m_matrix);
    if (IsWithinTolerance(m_matrix.eM11, scale, 5e-5) && IsWithinTolerance(m_matrix.eM22, scale, 5e-5))
        return;
    // Starts from the former matrix, so its offsets stay in force.
    XFORM changed = m_matrix;
    changed.eM11 = changed.eM22 = static_cast<float>(scale);
    m_isChanged = SetWorldTransform(m_dc, &changed);
}

stSetTemporaryGDIMatrix::~stSetTemporaryGDIMatrix()
{
    if (m_isChanged) {
        // The transform goes back first, since a context can't leave the advanced mode while its
        // matrix isn't the identity.
        SetWorldTransform(m_dc, &m_matrix);
        SetGraphicsMode(m_dc, m_graphicsMode);
    }
    if (m_port)
        m_port->SetOrigin(m_origin);
}

}  // namespace Velmar
