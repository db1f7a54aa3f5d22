#pragma once
// Restores the origin and the clip region of a window's port when input has been handled there, unless that has
// taken the window away.

#include "foundation/run/messenger_watch.h"
#include "windows/view/context.h"

namespace Velmar {

class CContextState {
public:
    explicit CContextState(CContext& context)
        : m_context(context)
        , m_watch(context)
        , m_origin(context.GetOrigin())
        , m_clip(context.GetClipRegion())
    {
    }
    ~CContextState()
    {
        if (m_watch.IsThere())
            m_context.ApplyState(m_origin, m_clip);
    }
    CContextState(const CContextState&) = delete;
    CContextState& operator=(const CContextState&) = delete;

    const CPointD& GetOrigin() const { return m_origin; }
    const CBRVRegion& GetClipRegion() const { return m_clip; }

private:
    CContext& m_context;
    const CMessengerWatch m_watch;
    CPointD m_origin;
    CBRVRegion m_clip;
};

}  // namespace Velmar
