#include "dialogs/runner.h"
#include "filters/extrude/globals.h"

namespace Project {

using namespace Velmar;

namespace {

const CObjID kSize = RegisterItemId("ExtrudeFilter/Dialog/SizeEdit");
const CObjID kSolidFrontFaces = RegisterItemId("ExtrudeFilter/Dialog/SolidFrontFaces");

class PDialogExtrude : public PDialog {
public:
    explicit PDialogExtrude(CExecutable& plugin)
        : PDialog(plugin, "$$$/ExtrudeFilter/Dialog/Title=Extrude")
    {
        const ExtrudeParameters standard;
        EditRadio(RegisterItemId("ExtrudeFilter/TypeGroup"), m_parameters.type, standard.type,
                  {{RegisterItemId("ExtrudeFilter/Dialog/Blocks"), kExtrude_Blocks},
                   {RegisterItemId("ExtrudeFilter/Dialog/Pyramids"), kExtrude_Pyramids}});
        EditNumber(kSize, m_parameters.size, standard.size);
        EditNumber(RegisterItemId("ExtrudeFilter/Dialog/DepthEdit"), m_parameters.depth, standard.depth);
        EditRadio(RegisterItemId("ExtrudeFilter/DepthGroup"), m_parameters.isRandom, standard.isRandom,
                  {{RegisterItemId("ExtrudeFilter/Dialog/Random"), 1},
                   {RegisterItemId("ExtrudeFilter/Dialog/Level-based"), 0}});
        EditCheck(kSolidFrontFaces, m_parameters.hasSolidFaces, standard.hasSolidFaces);
        EditCheck(RegisterItemId("ExtrudeFilter/Dialog/MaskImcompleteBlocks"),
                  m_parameters.leavesIncompleteBlocks, standard.leavesIncompleteBlocks);
        SetInitialFocus(kSize);
    }

    bool Ok() override
    {
        StoredParameters() = m_parameters;
        return PDialog::Ok();
    }

    void UpdateControls() override
    {
        PDialog::UpdateControls();
        EnableSolidFrontFaces();
    }

    // There is no preview, but the type may have changed.
    void RefreshPreview() override { EnableSolidFrontFaces(); }

private:
    static ExtrudeParameters& StoredParameters()
    {
        return ParametersOf<ExtrudeParameters>(*extrudeGlobals->record);
    }

    // Pyramids have no front faces.
    void EnableSolidFrontFaces()
    {
        if (auto* button = FindViewById(kSolidFrontFaces))
            button->SetEnabled(m_parameters.type == kExtrude_Blocks);
    }

    ExtrudeParameters m_parameters = StoredParameters();
};

}  // namespace

ResultCode RunExtrudeDialog()
{
    return RunFilterDialog(DialogFrom<PDialogExtrude>("Extrude.ulm")) ? kNoError : kUserCancelled;
}

}  // namespace Project
