#include "controls/text/edit_number.h"
#include "controls/text/static_text.h"
#include "dialogs/runner.h"
#include "formats/electricimage/globals.h"

namespace Project {

namespace {

using Velmar::CString;

const Velmar::CObjID kNumberOfImages = Velmar::RegisterItemId("ElectricImage/NumberOfImages");
const Velmar::CObjID kFrameNumber = Velmar::RegisterItemId("ElectricImage/FrameNumber");

}  // namespace

class PDialogElectricImage : public PDialog {
public:
    PDialogElectricImage(Velmar::CExecutable& plugin, uint32_t frameCount, int32_t& frame)
        : PDialog(plugin, "$$$/TarvikPlugin/ElectricImage/DialogName/Name=ElectricImage")
        , m_frameCount(frameCount)
    {
        EditRecord(frame, 1);
        EditNumber(kFrameNumber, frame);
        SetInitialFocus(kFrameNumber);
    }

protected:
    void Initialize() override
    {
        if (auto* field = FindView<Velmar::CEditNumber>(kFrameNumber))
            field->SetValues(1, 1, m_frameCount);
        if (auto* label = FindView<Velmar::CStaticText>(kNumberOfImages)) {
            CString text("$$$/TarvikPlugin/ElectricImage/NumFrames=This file contains ^0 frames.");
            label->SetText(text.Localize().ReplaceArgument(0, CString::FromInteger(m_frameCount)));
        }
        PDialog::Initialize();
    }

private:
    uint32_t m_frameCount;
};

ResultCode RunElectricImageFormatDialog(ElectricImageGlobals&, uint32_t frameCount, int32_t& frame)
{
    return RunFormatDialog(DialogFrom<PDialogElectricImage>("ElectricImage.ulm", frameCount, frame));
}

}  // namespace Project
