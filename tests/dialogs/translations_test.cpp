#include "controls/text/static_text.h"
#include "dialogs/common/dialog.h"
#include "foundation/error/service.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/process.h"

#include <gtest/gtest.h>

#include <string>

using namespace Velmar;

namespace {

// Its language takes half as much again as English, for all texts or for those that contain a word.
class LongWindedHost : public CProcess {
public:
    explicit LongWindedHost(std::string word = "")
        : m_word(std::move(word))
    {
        CService::DestroyAll();  // translations are kept for as long as a run lasts
    }
    ~LongWindedHost() override { CService::DestroyAll(); }

    bool LocalizeString(CString& text) override
    {
        const std::string key(text.GetBytes());
        if (!key.starts_with("$$$/TarvikPlugin/") || key.find(m_word) == key.npos)
            return false;
        const std::string english = key.substr(key.find('=') + 1);
        text = (english + std::string(english.size() / 2, 'n')).c_str();
        return true;
    }

private:
    std::string m_word;
};

void CheckTexts(CView& view)
{
    if (const auto* text = dynamic_cast<const CStaticText*>(&view)) {
        EXPECT_GE(RectWidth(text->GetFrame()), text->GetMinimumSize().x) << text->GetText().GetBytes();
    }
    for (size_t i = 0; i < view.CountSubviews(); ++i)
        CheckTexts(*view.GetSubview(i));
}

}  // namespace

TEST(TranslatedDialogs, ShowTheirTextsWhole)
{
    LongWindedHost host;
    for (const char* layout : {"ColorHalftone.ulm", "Deinterlace.ulm", "Displace.ulm", "DraftelExport.ulm",
                               "Extrude.ulm", "hsbhsl.ulm", "Tiles.ulm", "BMP.ulm", "BMPAdvanced.ulm"}) {
        SCOPED_TRACE(layout);
        Project::PDialog dialog(host, "");
        dialog.LoadLayout(layout);
        CheckTexts(dialog);
    }
}

TEST(TranslatedDialogs, SlidersGrowWithTheirLabels)
{
    LongWindedHost host("Amount");
    Project::PDialog dialog(host, "");
    dialog.LoadLayout("RadialBlur.ulm");
    CheckTexts(dialog);
}
