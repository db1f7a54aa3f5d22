#pragma once
// A place for native windows that aren't the framework's. They go into an empty native window, which follows
// the pane. By the callbacks, what stands in it takes part in activation, Tab and the keyboard target; keys
// and editing commands are its own affair.

#include "controls/native/system_control.h"

#include <functional>

namespace Velmar {

struct NativeContent {
    std::function<void(bool active)> activate = [](bool) {};  // with the window that the pane lies in
    std::function<bool()> isTabStop = [] { return false; };
    // The pane has become the target. Tab came from the controls before it, or back from those behind.
    std::function<bool(bool forward)> takeFocus = [](bool) { return false; };
    std::function<void()> loseFocus = [] {};  // not when it gives the focus on itself
};

class CSystemPane : public CSystemControl {
public:
    CSystemPane(CView& enclosingView, const ViewPlacement& placement);

    void SetContent(const NativeContent& content) { m_content = content; }

    bool CanTabTo() const override;
    bool TakeFocus() override;
    // For the content, when Tab leads out of it. Without another tab stop it gets the focus again.
    bool FocusFirstTabStop(bool forward) override;
    HWND GetOwnNativeWindow() override { return nullptr; }  // the content sets the focus

    bool HandleCommand(CCommandMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;

protected:
    void Draw(const CViewRegion& request) override;
    void Activated() override;
    void Deactivated() override;
    void TargetUnfocused() override;

private:
    NativeContent m_content;
    bool m_givesFocusOn = false;
};

}  // namespace Velmar
