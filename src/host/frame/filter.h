#pragma once
// The frame that every filter fills in. A filter's plugin.cpp holds its class and enters it at load:
//
//     class PFilterTwirl : public PFilter {
//         void GetProcessName(CString& name) const override { name = "$$$/TwirlFilter/..."; }
//         void GetPreferenceNames(CString& registryPath, CString& fileName) const override { ... }
//         void CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result) override
//         {
//             TwirlMain(selector, record, data, result);
//         }
//     };
//     const FilterEntry<PFilterTwirl> entry(kPlugin_Twirl);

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

    // Made when first asked for.
    PSettings& GetSettings();
    // With their defaults. A filter whose dialog records its changes has a class of its own for them.
    virtual std::unique_ptr<PSettings> MakeSettings() const { return std::make_unique<PSettings>(); }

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

    std::unique_ptr<PSettings> m_settings;
};

}  // namespace Project
