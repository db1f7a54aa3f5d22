#include "dialogs/common/grid_figure.h"
#include "dialogs/runner.h"
#include "filters/twirl/globals.h"

namespace Project {

namespace {

const Velmar::CObjID kDialog_Angle = Velmar::RegisterItemId("Project/Dialog/Angle");

class PDialogTwirl : public PDialog {
public:
    explicit PDialogTwirl(Velmar::CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Twirl/DialogName/Name=Twirl")
    {
        EditNumber(kDialog_Angle, m_globals.angle, TwirlParameters().angle);
        SetInitialFocus(kDialog_Angle);
    }

    PreviewNeeds GetPreviewNeeds() const override { return kDistortionNeeds; }
    ResultCode PreviewParametersChanged() override { return TwirlBuildTables(m_globals); }
    ResultCode ComputePreviewBand() override { return TwirlProcessTile(m_globals); }

    void DrawFigureLines(LineCanvas& canvas) override
    {
        TwirlBuildGridTable(m_globals);
        DrawArms(canvas, m_globals.grid);
    }

private:
    TwirlGlobals& m_globals = *twirlGlobals;
};

}  // namespace

ResultCode RunTwirlDialog()
{
    return RunFilterDialog(DialogFrom<PDialogTwirl>("Twirl.ulm"), TwirlStoreParameters);
}

}  // namespace Project
