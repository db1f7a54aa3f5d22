#pragma once
// An icon of the system, destroyed with its holder.

#include "foundation/math/geometry.h"

#include <memory>

namespace Velmar {

class CIconHolder {
public:
    CIconHolder() = default;  // draws nothing
    explicit CIconHolder(HICON icon)
        : m_icon(icon)
    {
    }

    HICON Get() const { return m_icon.get(); }
    CPointI GetSize() const;  // zeros without an icon

private:
    struct IconDeleter {
        void operator()(HICON icon) const { DestroyIcon(icon); }
    };

    std::unique_ptr<std::remove_pointer_t<HICON>, IconDeleter> m_icon;
};

}  // namespace Velmar
