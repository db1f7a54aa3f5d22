#include "controls/text/static_text.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/run/message.h"
#include "host/frame/filter.h"
#include "imaging/picture/picture.h"
#include "windows/window/dialog.h"

namespace Project {

using namespace Velmar;

namespace {

// A picture with what the filter tells about itself. A click anywhere closes it, as Enter and Escape do.
class PAboutBox : public CDialog {
public:
    explicit PAboutBox(PFilter& filter)
        : CDialog(&filter, {.features = kWin_CanTabStop,
                            .state = CWindowState(0, CPointD{400, 350}, CPointD{-50, -33})})
        , m_filter(filter)
    {
    }
    ~PAboutBox() override { Close(); }

    bool HandleKey(CKeyboardMessage& message) override
    {
        if (!IsVisible() || !IsActive() || !IsEnabled() || !(message.IsEnter() || message.IsEscape()))
            return CDialog::HandleKey(message);
        Stop(true);
        return true;
    }

protected:
    void DidCreateNativeWindow() override
    {
        CString title = "$$$/VelmarFilter/AboutBox/Title=Velmar Filter";
        CString version = "$$$/TarvikPlugin/VersionString/Version=Version 1.0.0";
        CString more[3];
        m_filter.GetAboutTexts(title, more[0], more[1], more[2], version);

        auto& tools = CDrawTools::Get();
        const CFont small = tools.GetFont(kFont_UISmall);
        const CRectD& box = GetBounds();
        AddText(title, {box.left + 13, box.bottom - 130, box.right - 13, box.bottom - 110},
                kBind_XSizeable | kBind_Top, tools.GetFont(kFont_UILargeBold),
                {.alignX = TextAlign::Centre, .alignY = TextLine::Centre});
        AddText(more[0].Localize() + more[1].Localize() + more[2].Localize(),
                {box.left + 13, box.bottom - 100, box.right - 13, box.bottom - 8}, kBind_Sizeable, small,
                {.alignX = TextAlign::Centre, .options = kStatic_Wrap});
        AddText(version, {box.right - 300, box.top + 190, box.right - 13, box.top + 210},
                kBind_Top | kBind_Right, small, {.alignX = TextAlign::Right});
    }

    void Draw(const CViewRegion& request) override
    {
        CDialog::Draw(request);
        request.port.DrawPictureAt(m_picture, {GetBounds().left, GetBounds().top}, 0, 0);
    }

    void PrimaryMouseDown(const CMouseEvent&) override { Stop(true); }
    void ContextMouseDown(const CMouseEvent&) override { Stop(true); }

private:
    void AddText(CString text, const CRectD& frame, uint32_t binding, const CFont& font,
                 const StaticTextStyle& style)
    {
        MakePane<CStaticText>(
            *this, ViewPlacement{.frame = frame, .options = kView_IgnoreMouseEvents, .binding = binding},
            text.ConvertLineEnds(), font, style);
    }

    const PFilter& m_filter;
    const CPicture m_picture{"About.png"};
};

}  // namespace

void PFilter::ShowAboutBox()
{
    PAboutBox(*this).Run();
}

}  // namespace Project
