#include "dialogs/runner.h"
#include "filters/mezzotint/globals.h"

namespace Project {

using namespace Velmar;

namespace {

class PDialogMezzotint : public PDialog {
public:
    explicit PDialogMezzotint(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/Mezzotint/DialogName/Name=Mezzotint")
    {
        // In the order of the types, which leave out numbers where the separators are.
        EditChoice(RegisterItemId("Project/Dialog/Type/Popup"), mezzotintGlobals->type, kMezzotint_FineDots,
                   {"$$$/AETE/Mezzotint/FineDots=Fine Dots", "$$$/AETE/Mezzotint/MediumDots=Medium Dots",
                    "$$$/AETE/Mezzotint/GrainyDots=Grainy Dots", "$$$/AETE/Mezzotint/CoarseDots=Coarse Dots",
                    "", "$$$/AETE/Mezzotint/ShortLines=Short Lines",
                    "$$$/AETE/Mezzotint/MediumLines=Medium Lines", "$$$/AETE/Mezzotint/LongLines=Long Lines",
                    "", "$$$/AETE/Mezzotint/ShortStrokes=Short Strokes",
                    "$$$/AETE/Mezzotint/MediumStrokes=Medium Strokes",
                    "$$$/AETE/Mezzotint/LongStrokes=Long Strokes"},
                   kMezzotint_FineDots);
    }

    PreviewNeeds GetPreviewNeeds() const override { return {.inputIsTile = true, .rowsStandAlone = true}; }

    ResultCode ComputePreviewBand() override
    {
        MezzotintRenderBand(*mezzotintGlobals);
        return kNoError;
    }
};

}  // namespace

ResultCode RunMezzotintDialog()
{
    MezzotintGlobals& globals = *mezzotintGlobals;
    if (!RunFilterDialog(DialogFrom<PDialogMezzotint>("Mezzotint.ulm")))
        return kGeneralFailure;
    ParametersOf<MezzotintParameters>(*globals.record).type = globals.type;
    return kNoError;
}

}  // namespace Project
