#include "dialogs/runner.h"
#include "filters/fibers/globals.h"
#include "foundation/run/message.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kDialog_Variance = RegisterItemId("Project/Dialog/Variance");
const CObjID kDialog_Strength = RegisterItemId("Project/Dialog/Strength");

class PDialogFibers : public PDialog {
public:
    explicit PDialogFibers(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Fibers/DialogName/Name=Fibers")
    {
        const FibersParameters standard;
        EditNumber(kDialog_Variance, m_parameters.variance, standard.variance, SliderFollow::AfterDrag);
        EditNumber(kDialog_Strength, m_parameters.strength, standard.strength, SliderFollow::AfterDrag);
        SetInitialFocus(kDialog_Variance);
    }

    void Cancel() override
    {
        m_parameters.seed = m_savedSeed;
        PDialog::Cancel();
    }
    void Reset() override
    {
        m_parameters.seed = m_savedSeed;
        PDialog::Reset();
    }

    PreviewNeeds GetPreviewNeeds() const override
    {
        return {
            .inputIsTile = true, .rowsStandAlone = true, .allInputPlanes = true, .showsTransparency = false};
    }
    ResultCode PreviewParametersChanged() override
    {
        fibersGlobals->run.pattern.Restart();
        return kNoError;
    }
    ResultCode ComputePreviewBand() override { return FibersGeneratePattern(*fibersGlobals); }

    bool HandleCommand(CCommandMessage& message) override
    {
        if (message.GetWhat() != kDialog_Randomize)
            return PDialog::HandleCommand(message);
        m_parameters.seed = TickCount();
        RefreshPreview();
        return true;
    }

private:
    FibersParameters& m_parameters = FibersStoredParameters();
    const int32_t m_savedSeed = m_parameters.seed;
};

}  // namespace

ResultCode RunFibersDialog()
{
    return RunFilterDialog(DialogFrom<PDialogFibers>("Fibers.ulm")) ? kNoError : kUserCancelled;
}

}  // namespace Project
