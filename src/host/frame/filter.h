#pragma once
// The frame that every filter fills in. A filter's plugin.cpp holds its class and enters it at load:
//
//     class PFilterTwirl : public PFilter {
//         void GetProcessName(CString& name) const override { name = CString("$$$/TwirlFilter/..."); }
//         void GetPreferenceNames(CString& registryPath, CString& fileName) const override { ... }
//         void CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result) override
//         {
//             TwirlMain(selector, record, data, result);
//         }
//     };
//     const FilterEntry<PFilterTwirl> entry(kPlugin_Twirl);

#include "host/bridge/lumeno_filter.h"
#include "host/frame/dialog.h"
#include "host/frame/factories.h"

#include <memory>

namespace Velmar {
class CString;
}

namespace Project {

using Velmar::CString;

class PFilter : public Velmar::CLumenoFilter {
public:
    // Shows the filter's dialog until the user closes it. True when the user has accepted it.
    bool RunDialog();

    // The filter's name, a localisation key.
    virtual void GetProcessName(CString& name) const = 0;
    // The dialog, ready to be shown. A filter without one refuses with kDialogUnavailable.
    virtual std::unique_ptr<PFrameDialog> CreateDialog();
    // What the about box shows beside its own texts.
    virtual void GetAboutTexts(CString& title, CString& first, CString& second, CString& third,
                               CString& version) const;
    // Localisation keys: where in the registry, and in which file, the filter's preferences are.
    virtual void GetPreferenceNames(CString& registryPath, CString& fileName) const = 0;
    // Hands the call on to the filter's main, unchanged.
    virtual void CallMain(int16_t selector, FilterRecord* record, intptr_t* data, ResultCode* result) = 0;

    // Whether the preview needs the whole filter area, not only the part that is in view.
    virtual bool UsesWholePreview() const { return false; }
    // Set by the preview while it computes a reduced image: the out rectangle then is the whole area.
    virtual bool IsPreviewMode() const { return false; }
    virtual void SetPreviewMode(bool /*isPreview*/) {}

protected:
    bool DoParameters() override;
    bool DoPrepare() override;
    bool DoStart() override;
    bool DoContinue() override;
    void DoFinish() override;

private:
    bool CallSelector(int16_t selector);
};

} // namespace Project
