#pragma once
// The frame that every filter fills in with its description (description.h).

#include "host/bridge/lumeno_filter.h"
#include "host/frame/factories.h"
#include "host/frame/plugin_frame.h"

namespace Project {

class PFilter : public PPluginFrame<Velmar::CLumenoFilter> {
public:
    ~PFilter() override { DeleteTaskStack(); }  // a task may hold on to the settings

    // What the about box shows beside its own texts.
    virtual void GetAboutTexts(CString& title, CString& first, CString& second, CString& third,
                               CString& version) const;

    // Whether the preview needs the whole filter area, not only the part that is in view.
    virtual bool UsesWholePreview() const { return false; }
    // Set by the preview while it computes a reduced image: the out rectangle then is the whole area.
    virtual bool IsPreviewMode() const { return false; }
    virtual void SetPreviewMode(bool /*isPreview*/) {}

    // They are stored with the preferences. A filter that has any overrides MakeSettings.
    PSettings& GetSettings() { return *GetPreferences().settings; }

    const wchar_t* GetWindowClassName(uint32_t windowKind) const override;

    // The open dialog is where the framework's questions and the user's commands belong.
    Velmar::CExecutable* GetExecutableFromMessenger() override;
    bool HandleCommand(Velmar::CCommandMessage& message) override;
    bool HandleKey(Velmar::CKeyboardMessage& message) override;
    bool HandleMenuMessage(Velmar::CMenuMessage& message) override;

    void ShowAboutBox();  // defined beside it, in the dialogs

protected:
    void CallSelector(int16_t selector) override;
    bool SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& filter) const override;
    std::unique_ptr<Velmar::CTaskStack> MakeTaskStack() override;
    std::unique_ptr<Velmar::CProcessMenuBar> MakeMenuBar() override;  // likewise

private:
    void Zoom(void (PFramePreview::*operation)(), bool isStep);
};

}  // namespace Project
