#pragma once
// The help tip of a view: a text that comes up when the pointer rests over a part of the view. The view owns
// its tips and activates the one under the pointer. At most one tip in the whole process is active; only that
// one has a window.

#include "foundation/math/geometry.h"
#include "foundation/run/thread_variable.h"
#include "foundation/text/string.h"

struct tagNMTTDISPINFOW;  // of the system's tips

namespace Velmar {

class CView;

class CTip {
public:
    // The text may be a localisation key. An empty text or rectangle is asked from the view when it is
    // needed.
    CTip(CView& view, const CString& text, uint32_t kind, const CRectD& rect = {})
        : m_view(view)
        , m_text(text)
        , m_rect(rect)
        , m_kind(kind)
    {
    }
    ~CTip();
    CTip(const CTip&) = delete;
    CTip& operator=(const CTip&) = delete;

    uint32_t GetKind() const { return m_kind; }

    // Hides the active tip and shows this one with the next movement of the pointer. Null shows none.
    static void Activate(const CTip* tip);
    static void HideActive() { Activate(nullptr); }
    static const CTip* GetActive() { return s_active; }

    // For all tips. The host decides whether its user sees any.
    static void EnableTips(bool enable);
    static bool AreTipsEnabled() { return s_areEnabled; }

    // Sees every message before its window does: keys and clicks hide the tip.
    static void RelayEvent(const MSG& message);
    // The tip's window asks for the text of a tip that has none.
    static void HandleTextRequest(tagNMTTDISPINFOW& request);

    // The view's window shows a line of help about what lies under the pointer.
    static void ShowHelpText(const CTip& tip);
    static void ClearHelpText();
    static void ClearHelpTextOf(const CView& view);

private:
    void Show() const;

    static inline CThreadVariable<const CTip*> s_active;
    static inline CThreadVariable<const CTip*> s_helping;
    static inline bool s_areEnabled = true;

    CView& m_view;
    CString m_text;
    CRectD m_rect;
    uint32_t m_kind;
};

}  // namespace Velmar
