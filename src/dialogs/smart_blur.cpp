#include "dialogs/runner.h"
#include "filters/smart_blur/globals.h"

#include <algorithm>
#include <iterator>

namespace Project {

using namespace Velmar;

namespace {

const CObjID kRadius = RegisterItemId("Project/Dialog/Radius");

// As the popup lists them.
constexpr uint16_t kQualities[] = {kSmartBlur_Low, kSmartBlur_Medium, kSmartBlur_High};

int32_t FindQuality(uint16_t quality)
{
    const uint16_t* best = std::end(kQualities) - 1;
    return static_cast<int32_t>(std::lower_bound(kQualities, best, quality) - kQualities);
}

class PDialogSmartBlur : public PDialog {
public:
    explicit PDialogSmartBlur(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/SmartBlur/DialogName/Name=Smart Blur")
        , m_quality(FindQuality(m_settings.quality))
    {
        const SmartBlurParameters standard;
        EditNumber(kRadius, m_settings.radius, standard.radius, SliderFollow::AfterDrag);
        EditNumber(RegisterItemId("Project/Dialog/Threshold"), m_settings.threshold, standard.threshold,
                   SliderFollow::AfterDrag);
        EditChoice(RegisterItemId("Project/Dialog/Quality/Popup"), m_quality, 0,
                   {"$$$/TarvikPlugin/SmartBlur/Low=Low", "$$$/TarvikPlugin/SmartBlur/Medium=Medium",
                    "$$$/TarvikPlugin/SmartBlur/High=High"});
        EditChoice(kDialog_ModePopup, m_settings.mode, kSmartBlur_Normal,
                   {"$$$/TarvikPlugin/SmartBlur/Normal=Normal",
                    "$$$/TarvikPlugin/SmartBlur/EdgeOnly=Edge Only",
                    "$$$/TarvikPlugin/SmartBlur/OverlayEdge=Overlay Edge"});
        SetInitialFocus(kRadius);
    }

    void RefreshPreview() override
    {
        m_settings.quality = kQualities[m_quality];
        PDialog::RefreshPreview();
    }

    PreviewNeeds GetPreviewNeeds() const override { return {.inputIsTile = true, .allInputPlanes = true}; }

    ResultCode ComputePreviewBand() override { return SmartBlurPaintPreview(*smartBlurGlobals); }

private:
    SmartBlurParameters& m_settings = smartBlurGlobals->settings;
    int32_t m_quality;  // an index
};

}  // namespace

ResultCode RunSmartBlurDialog()
{
    return RunFilterDialog(DialogFrom<PDialogSmartBlur>("SmartBlur.ulm"), SmartBlurStoreParameters);
}

}  // namespace Project
