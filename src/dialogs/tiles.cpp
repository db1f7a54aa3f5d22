#include "dialogs/runner.h"
#include "filters/tiles/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kNumberOfTiles = RegisterItemId("Tiles/NumberOfTiles");
const CObjID kMaximumOffset = RegisterItemId("Tiles/MaximumOffset");

const CObjID kFillGroup = RegisterItemId("Project/Tiles/FillEmptyAreaWith");
const CObjID kBackgroundColor = RegisterItemId("Project/Tiles/BackgroundColor");
const CObjID kForegroundColor = RegisterItemId("Project/Tiles/ForegroundColor");
const CObjID kInverseImage = RegisterItemId("Project/Tiles/InverseImage");
const CObjID kUnalteredImage = RegisterItemId("Project/Tiles/UnalteredImage");

class PDialogTiles : public PDialog {
public:
    explicit PDialogTiles(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Tiles/DialogName/Name=Tiles")
    {
        constexpr TilesParameters standard;
        auto& parameters = ParametersOf<TilesParameters>(*tilesGlobals->record);
        EditNumber(kNumberOfTiles, parameters.count, standard.count);
        EditNumber(kMaximumOffset, parameters.maximumOffset, standard.maximumOffset);
        EditRadio(kFillGroup, parameters.fill, standard.fill,
                  {{kBackgroundColor, kTilesFill_Background},
                   {kForegroundColor, kTilesFill_Foreground},
                   {kInverseImage, kTilesFill_InverseImage},
                   {kUnalteredImage, kTilesFill_UnalteredImage}});
        SetInitialFocus(kNumberOfTiles);
    }
};

}  // namespace

ResultCode RunTilesDialog()
{
    return RunFilterDialog(DialogFrom<PDialogTiles>("Tiles.ulm")) ? kNoError : kUserCancelled;
}

}  // namespace Project
