#pragma once
// While one of these exists, a device context draws at another scale; 1 makes its units device pixels. The
// form for ports also moves the port's origin. Later ones must end first.

#include "foundation/base/platform.h"
#include "foundation/math/geometry.h"

namespace Velmar {

class CSystemPort;

class stSetTemporaryGDIMatrix {
public:
    explicit stSetTemporaryGDIMatrix(HDC dc, double scale = 1);
    explicit stSetTemporaryGDIMatrix(CSystemPort& port, double scale = 1, const CPointD& origin = {});
    ~stSetTemporaryGDIMatrix();
    stSetTemporaryGDIMatrix(const stSetTemporaryGDIMatrix&) = delete;
    stSetTemporaryGDIMatrix& operator=(const stSetTemporaryGDIMatrix&) = delete;

    float GetFormerScale() const { return m_matrix.eM11; }

private:
    void SetScale(double scale);

    HDC m_dc;
    CSystemPort* m_port = nullptr;
    CPointD m_origin;
    XFORM m_matrix{1, 0, 0, 1, 0, 0};
    int m_graphicsMode = 0;
    bool m_isChanged = false;
};

}  // namespace Velmar
