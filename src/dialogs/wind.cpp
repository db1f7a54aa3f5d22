#include "dialogs/runner.h"
#include "filters/wind/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kMethodGroup = RegisterItemId("Wind/MethodGroup");
const CObjID kWind = RegisterItemId("WindBlur/Dialog/Wind");
const CObjID kBlast = RegisterItemId("WindBlur/Dialog/Blast");
const CObjID kStagger = RegisterItemId("WindBlur/Dialog/Stagger");

const CObjID kDirectionGroup = RegisterItemId("Wind/DirectionGroup");
const CObjID kFromRight = RegisterItemId("Wind/Dialog/FromRight");
const CObjID kFromLeft = RegisterItemId("Wind/Dialog/FromLeft");

class PDialogWind : public PDialog {
public:
    explicit PDialogWind(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Wind/DialogName/Name=Wind")
    {
        EditRadio(kMethodGroup, windGlobals->method, kWind_Wind,
                  {{kWind, kWind_Wind}, {kBlast, kWind_Blast}, {kStagger, kWind_Stagger}});
        // The wind that comes from the right blows to the left.
        EditRadio(kDirectionGroup, windGlobals->direction, kWind_Left,
                  {{kFromRight, kWind_Left}, {kFromLeft, kWind_Right}});
    }

    PreviewNeeds GetPreviewNeeds() const override { return {.inputIsTile = true}; }
    ResultCode ComputePreviewBand() override { return WindRunWorkers(*windGlobals); }
};

}  // namespace

ResultCode RunWindDialog()
{
    return RunFilterDialog(DialogFrom<PDialogWind>("Wind.ulm"), WindStoreParameters);
}

}  // namespace Project
