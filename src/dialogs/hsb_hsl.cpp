#include "dialogs/runner.h"
#include "filters/hsb_hsl/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kInputGroup = RegisterItemId("HSBHSL/InputMode");
const CObjID kInputRGB = RegisterItemId("HSBHSL/Input/RGB");
const CObjID kInputHSB = RegisterItemId("HSBHSL/Input/HSB");
const CObjID kInputHSL = RegisterItemId("HSBHSL/Input/HSL");

const CObjID kOutputGroup = RegisterItemId("HSBHSL/OutputMode");
const CObjID kOutputRGB = RegisterItemId("HSBHSL/Output/RGB");
const CObjID kOutputHSB = RegisterItemId("HSBHSL/Output/HSB");
const CObjID kOutputHSL = RegisterItemId("HSBHSL/Output/HSL");

class PDialogHSBHSL : public PDialog {
public:
    explicit PDialogHSBHSL(CExecutable& plugin)
        : PDialog(plugin, "$$$/TarvikPlugin/HSBHSL/DialogName/Name=HSB/HSL Parameters")
    {
        using Suite = ColorSpaceSuite;
        auto& parameters = hsbhslGlobals->parameters;
        EditRadio(kInputGroup, parameters.input, Suite::kRGB,
                  {{kInputRGB, Suite::kRGB}, {kInputHSB, Suite::kHSB}, {kInputHSL, Suite::kHSL}});
        EditRadio(kOutputGroup, parameters.output, Suite::kHSB,
                  {{kOutputRGB, Suite::kRGB}, {kOutputHSB, Suite::kHSB}, {kOutputHSL, Suite::kHSL}});
    }
};

}  // namespace

ResultCode RunHSBHSLDialog()
{
    return RunFilterDialog(DialogFrom<PDialogHSBHSL>("hsbhsl.ulm")) ? kNoError : kUserCancelled;
}

}  // namespace Project
