#include "dialogs/runner.h"
#include "filters/ripple/globals.h"

namespace Project {

namespace {

class PDialogRipple : public PDialog {
public:
    explicit PDialogRipple(Velmar::CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Ripple/DialogName/Name=Ripple")
    {
        const RippleSettings standard;
        EditNumber(kDialog_Amount, m_globals.settings.amount, standard.amount);
        EditChoice(kDialog_SizePopup, m_globals.settings.size, standard.size,
                   {"$$$/TarvikPlugin/Ripple/Small=Small", "$$$/TarvikPlugin/Ripple/Medium=Medium",
                    "$$$/TarvikPlugin/Ripple/Large=Large"},
                   kRipple_Small);
        SetInitialFocus(kDialog_Amount);
    }

    PreviewNeeds GetPreviewNeeds() const override { return kDistortionNeeds; }
    ResultCode PreviewParametersChanged() override
    {
        RippleBuildTable(m_globals);
        return kNoError;
    }
    ResultCode ComputePreviewBand() override { return RippleProcessTile(m_globals); }

private:
    RippleGlobals& m_globals = *rippleGlobals;
};

}  // namespace

ResultCode RunRippleDialog()
{
    return RunFilterDialog(DialogFrom<PDialogRipple>("Ripple.ulm"), RippleStoreParameters);
}

}  // namespace Project
