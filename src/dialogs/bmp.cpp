#include "controls/buttons/native_button.h"
#include "dialogs/runner.h"
#include "formats/bmp/globals.h"

namespace Project {

namespace {

using Velmar::CObjID;
using Velmar::RegisterItemId;

const CObjID kFileFormatGroup = RegisterItemId("BmpFormat/FileFormatGroup");
const CObjID kWindows = RegisterItemId("BmpFormat/Windows");
const CObjID kOS2 = RegisterItemId("BmpFormat/OS2");
const CObjID kCompressRLE = RegisterItemId("BmpFormat/CompressRLE");
const CObjID kFlipRowOrder = RegisterItemId("BmpFormat/FlipRowOrder");
const CObjID kAdvancedModes = RegisterItemId("BmpFormat/AdvancedModes");
const CObjID kBasicModes = RegisterItemId("BmpFormat/BasicModes");

// The dialog has two layouts. One offers depths, the other one all ways to share out the bits of a colour.
struct Page {
    const char* title;
    const char* layout;
    CObjID group;
    std::vector<RadioValue> buttons;  // and the codes of their pixel layouts
};

const Page kBasicPage = {
    .title = "$$$/TarvikPlugin/BMP/DialogName/Name=BMP Options",
    .layout = "BMP.ulm",
    .group = RegisterItemId("BmpFormat/DepthGroup"),
    .buttons = {{RegisterItemId("BmpFormat/1bit"), kBMP_1Bit},
                {RegisterItemId("BmpFormat/4bit"), kBMP_4Bits},
                {RegisterItemId("BmpFormat/8bit"), kBMP_8Bits},
                {RegisterItemId("BmpFormat/16bit"), kBMP_X1R5G5B5},
                {RegisterItemId("BmpFormat/24bit"), kBMP_R8G8B8},
                {RegisterItemId("BmpFormat/32bit"), kBMP_A8R8G8B8}},
};
const Page kAdvancedPage = {
    .title = "$$$/TarvikPlugin/BMP/BMPAdvancedModes=BMP Advanced Modes",
    .layout = "BMPAdvanced.ulm",
    .group = RegisterItemId("BmpFormat/BitGroup"),
    .buttons = {{RegisterItemId("BmpFormat/X1R5G5B5"), kBMP_X1R5G5B5},
                {RegisterItemId("BmpFormat/A1R5G5B5"), kBMP_A1R5G5B5},
                {RegisterItemId("BmpFormat/R5G6B5"), kBMP_R5G6B5},
                {RegisterItemId("BmpFormat/X4R4G4B4"), kBMP_X4R4G4B4},
                {RegisterItemId("BmpFormat/A4R4G4B4"), kBMP_A4R4G4B4},
                {RegisterItemId("BmpFormat/R8G8B8"), kBMP_R8G8B8},
                {RegisterItemId("BmpFormat/X8R8G8B8"), kBMP_X8R8G8B8},
                {RegisterItemId("BmpFormat/A8R8G8B8"), kBMP_A8R8G8B8}},
};

}  // namespace

class PDialogBMP : public PDialog {
public:
    PDialogBMP(Velmar::CExecutable& plugin, BMPGlobals& globals, const Page& page, bool& wantsOtherPage)
        : PDialog(plugin, page.title)
        , m_globals(globals)
        , m_page(page)
        , m_wantsOtherPage(wantsOtherPage)
    {
        m_choice.layout = ProposeLayout();
        EditRecord(m_choice, {.layout = m_choice.layout});
        EditRadio(page.group, m_choice.layout, page.buttons);
        EditRadio(kFileFormatGroup, m_choice.isOS2, {{kWindows, false}, {kOS2, true}});
        EditCheck(kCompressRLE, m_choice.isRunLength);
        EditCheck(kFlipRowOrder, m_choice.isTopDown);
    }

    bool Ok() override
    {
        m_choice.isRunLength &= CanCompress();
        m_choice.isTopDown &= CanFlip();
        return PDialog::Ok();
    }

    void UpdateControls() override
    {
        if (!IsOffered(m_choice.layout))
            m_choice.layout = ProposeLayout();
        PDialog::UpdateControls();
        for (const RadioValue& radio : m_page.buttons)
            EnableControl(radio.button, IsOffered(static_cast<int32_t>(radio.value)));
        OfferCheck(kCompressRLE, CanCompress());
        OfferCheck(kFlipRowOrder, CanFlip());
        EnableControl(kAdvancedModes, m_record.imageMode == kMode_RGBColor && !m_choice.isOS2);
    }

    // One choice limits the others.
    bool HandleValueMessage(Velmar::CValueMessage& message) override
    {
        const bool isHandled = PDialog::HandleValueMessage(message);
        UpdateControls();
        return isHandled;
    }

    bool HandleCommand(Velmar::CCommandMessage& message) override
    {
        if (message.GetWhat() != kAdvancedModes && message.GetWhat() != kBasicModes)
            return PDialog::HandleCommand(message);
        m_wantsOtherPage = true;
        return PDialog::Ok();  // the other page goes on with the choice
    }

private:
    bool IsAdvanced() const { return &m_page == &kAdvancedPage; }
    bool HasAlpha() const { return m_record.planes > 3; }

    int32_t ProposeLayout() const
    {
        if (IsAdvanced())
            return HasAlpha() ? kBMP_A1R5G5B5 : kBMP_X1R5G5B5;
        if (m_record.imageMode == kMode_Bitmap)
            return kBMP_1Bit;
        if (m_record.imageMode == kMode_RGBColor)
            return HasAlpha() && !m_choice.isOS2 ? kBMP_A8R8G8B8 : kBMP_R8G8B8;
        return m_choice.layout == kBMP_4Bits && IsOffered(kBMP_4Bits) ? kBMP_4Bits : kBMP_8Bits;
    }

    bool IsOffered(int32_t layout) const
    {
        constexpr int32_t kMostColors = 16;
        if (layout == kBMP_4Bits && m_globals.colors.count > kMostColors)
            return false;
        if (IsAdvanced() && !HasAlpha() && FindBMPLayout(layout)->masks[kBMP_Alpha])
            return false;
        return BMPFits(m_globals, {.layout = layout, .isOS2 = m_choice.isOS2});
    }

    bool CanCompress() const
    {
        return BMPFits(m_globals, {.layout = m_choice.layout, .isRunLength = true, .isOS2 = m_choice.isOS2});
    }

    bool CanFlip() const { return !m_choice.isOS2 && !(m_choice.isRunLength && CanCompress()); }

    // The mark comes back with the offer.
    void OfferCheck(CObjID check, bool isOffered)
    {
        EnableControl(check, isOffered);
        if (auto* button = isOffered ? nullptr : FindView<Velmar::CCheckButton>(check))
            button->SetOn(false);
    }

    BMPGlobals& m_globals;
    const Page& m_page;
    bool& m_wantsOtherPage;
    BMPChoice& m_choice = m_globals.choice;
    const FormatRecord& m_record = *m_globals.record;
};

ResultCode RunBMPFormatDialog(BMPGlobals& globals)
{
    for (const Page* page = &kBasicPage;;) {
        bool wantsOtherPage = false;
        const ResultCode result =
            RunFormatDialog(DialogFrom<PDialogBMP>(page->layout, globals, *page, wantsOtherPage));
        if (!wantsOtherPage)
            return result;
        page = page == &kBasicPage ? &kAdvancedPage : &kBasicPage;
    }
}

}  // namespace Project
