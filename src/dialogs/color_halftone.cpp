#include "dialogs/runner.h"
#include "filters/color_halftone/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kRadius = RegisterItemId("ColorHalftone/Radius");

class PDialogColorHalftone : public PDialog {
public:
    explicit PDialogColorHalftone(CExecutable& plugin)
        : PDialog(plugin, "$$$/ColorHalftoneFilter/Dialog/Title=Color Halftone")
    {
        const ColorHalftoneParameters standard;
        EditNumber(kRadius, m_parameters.radius, standard.radius);
        EditNumber(RegisterItemId("ColorHalftone/Channel1"), m_parameters.angle1, standard.angle1);
        EditNumber(RegisterItemId("ColorHalftone/Channel2"), m_parameters.angle2, standard.angle2);
        EditNumber(RegisterItemId("ColorHalftone/Channel3"), m_parameters.angle3, standard.angle3);
        EditNumber(RegisterItemId("ColorHalftone/Channel4"), m_parameters.angle4, standard.angle4);
        SetInitialFocus(kRadius);
    }

    bool Ok() override
    {
        StoredParameters() = m_parameters;
        return PDialog::Ok();
    }

private:
    static ColorHalftoneParameters& StoredParameters()
    {
        return ParametersOf<ColorHalftoneParameters>(*colorHalftoneGlobals->record);
    }

    ColorHalftoneParameters m_parameters = StoredParameters();
};

}  // namespace

ResultCode RunColorHalftoneDialog()
{
    return RunFilterDialog(DialogFrom<PDialogColorHalftone>("ColorHalftone.ulm")) ? kNoError : kUserCancelled;
}

}  // namespace Project
