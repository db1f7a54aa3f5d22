#pragma once
// Restores the origin and the clip region of a window's port when input has been handled there, unless that
// has taken the window away.

#include "foundation/run/messenger_watch.h"
#include "windows/view/context.h"

namespace Velmar {

class CContextState {
public:
    explicit CContextState(CContext& context)
        : m_watch(context)
        , m_state(context)
    {
    }
    ~CContextState()
    {
        if (!m_watch.IsThere())
            m_state.ForgetPort();
    }
    CContextState(const CContextState&) = delete;
    CContextState& operator=(const CContextState&) = delete;

    const CPointD& GetOrigin() const { return m_state.GetOrigin(); }
    const CBRVRegion& GetClipRegion() const { return m_state.GetClipRegion(); }

private:
    const CMessengerWatch m_watch;
    CPortState m_state;
};

}  // namespace Velmar
