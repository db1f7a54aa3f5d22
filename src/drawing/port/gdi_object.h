#pragma once
// The system's drawing objects, each deleted with its owner.

#include "foundation/base/platform.h"

#include <memory>
#include <type_traits>

namespace Velmar {

struct GdiObjectDeleter {
    void operator()(void* object) const { DeleteObject(object); }
};

template <class Handle>
using CGdiObject = std::unique_ptr<std::remove_pointer_t<Handle>, GdiObjectDeleter>;

using CGdiRegion = CGdiObject<HRGN>;
using CGdiBrush = CGdiObject<HBRUSH>;
using CGdiPen = CGdiObject<HPEN>;
using CGdiFont = CGdiObject<HFONT>;
using CGdiBitmap = CGdiObject<HBITMAP>;

// A device context that was made, not one that was only lent.
struct DeviceContextDeleter {
    void operator()(HDC dc) const { DeleteDC(dc); }
};
using CGdiDeviceContext = std::unique_ptr<std::remove_pointer_t<HDC>, DeviceContextDeleter>;

}  // namespace Velmar
