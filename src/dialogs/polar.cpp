#include "dialogs/runner.h"
#include "filters/polar/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kGroup = RegisterItemId("Project/Dialog/Group");
const CObjID kRectangularToPolar = RegisterItemId("Project/Dialog/RectangularToPolar");
const CObjID kPolarToRectangular = RegisterItemId("Project/Dialog/PolarToRectangular");

class PDialogPolar : public PDialog {
public:
    explicit PDialogPolar(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Polar/DialogName/Name=Polar Coordinates")
    {
        EditRadio(
            kGroup, polarGlobals->conversion, kPolar_FromRectangular,
            {{kRectangularToPolar, kPolar_FromRectangular}, {kPolarToRectangular, kPolar_ToRectangular}});
    }

    PreviewNeeds GetPreviewNeeds() const override
    {
        PreviewNeeds needs = kDistortionNeeds;
        needs.maskFollowsOutput = true;
        return needs;
    }
    ResultCode ComputePreviewBand() override { return PolarProcessTile(*polarGlobals); }
};

}  // namespace

ResultCode RunPolarDialog()
{
    return RunFilterDialog(DialogFrom<PDialogPolar>("Polar.ulm"), PolarStoreParameters);
}

}  // namespace Project
