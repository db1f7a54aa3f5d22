/*
 * Checks by the colour of single pixels that pictures made at run time appear in controls. A plain
 * coloured document is scaled down to a thumbnail, which goes into one CStateIcon that a list
 * item, a button and a menu command share. GetColour redraws the window before it reads, so a
 * check sees the state after the last change.
 */
#include "controls/buttons/icon_button.h"
#include "controls/control_window.h"
#include "controls/menu/menu.h"
#include "drawing/paint/icon_holder.h"
#include "drawing/port/memory_port.h"
#include "imaging/kernels/copy.h"
#include "imaging/scale/pixmap_scaler.h"
#include "sheets/list/list_box.h"

using namespace Velmar;

namespace {

constexpr uint32_t kRed = 0xFF0000, kBlue = 0x0000FF;

// What a document browser would load in its idle time.
CMemoryPixmap MakeDocument(uint8_t red, uint8_t green, uint8_t blue)
{
    CMemoryPixmap document(8, 300, 200, 3);
    const uint8_t colour[] = {red, green, blue};
    PixFillPixmap(document, colour);
    return document;
}

std::unique_ptr<CMemoryPixmap> ScaleDown(const CMemoryPixmap& document, int32_t width, int32_t height)
{
    auto thumbnail = std::make_unique<CMemoryPixmap>(8, width, height, document.GetPlaneCount());
    PixScalePixmap(*thumbnail, document, kSample_UInt8);
    return thumbnail;
}

CPicture MakeThumbnail(const CMemoryPixmap& document)
{
    // Both sizes keep the 3 : 2 of the 300 x 200 document, and the second has twice the pixels
    // each way.
    return CPicture(ScaleDown(document, 24, 16), ScaleDown(document, 48, 32));
}

// The sign of the system beside what is to be said about a document.
class CNotice : public CPane {
public:
    using CPane::CPane;

    void DrawContent(const CViewRegion& request) override
    {
        request.port.DrawIconAt(m_icon, {0, 0}, 0, 0);
        request.port.DrawBitmapAt(m_stamp, {40, 0}, 0, 0);
    }

private:
    static CBitmapHandle MakeStamp()
    {
        const std::vector<uint32_t> pixels(8 * 8, kBlue);
        return CBitmapHandle(CGdiBitmap(CreateBitmap(8, 8, 1, 32, pixels.data())));
    }

    // LoadIconW returns an icon that the system shares and nobody may destroy; the copy is the
    // holder's own.
    const CIconHolder m_icon{CopyIcon(LoadIconW(nullptr, IDI_WARNING))};
    const CBitmapHandle m_stamp = MakeStamp();
};

class ThumbnailsDisplay : public Controls {
protected:
    uint32_t GetColour(double x, double y)
    {
        window.Redraw(true);
        const double scale = window.GetScaleFactor();
        const HDC dc = GetDC(window.GetHWND());
        // GetPixel counts device pixels, so the position in the window is multiplied by the scale
        // factor first.
        const COLORREF pixel = GetPixel(dc, static_cast<int>(x * scale), static_cast<int>(y * scale));
        ReleaseDC(window.GetHWND(), dc);
        return ColorRefToArgb(pixel) & 0xFFFFFF;
    }
};

}  // namespace

TEST_F(ThumbnailsDisplay, StandInButtonsListsAndMenus)
{
    CStateIcon thumbnail;
    const ViewPlacement listPlace{
        .frame = {0, 0, 100, 60}, .binding = kBind_YScrollable | kBind_LimitTop, .id = 9};
    auto& list = MakePane<CListBox>(window, listPlace, kListBox_NoOptions, font);
    list.InitializeTree();
    auto item = std::make_unique<CListBoxItem>(list, "Balloon");
    item->SetIcon(thumbnail, 24);
    list.AppendItem(std::move(item));
    MakePane<CIconButton>(window, At({0, 100, 40, 130}, 10), std::make_unique<CButtonGraphic>(), thumbnail);
    CMenu menu(1);
    auto& command = menu.Add<CIconCommandItem>(thumbnail, "Balloon", 11);

    const CPointD inList{12, 8}, inButton{20, 115};
    EXPECT_NE(GetColour(inList.x, inList.y), kRed);
    // The controls were made while the icon had no pictures yet, and have to pick them up from it
    // now.
    thumbnail.SetPictures({MakeThumbnail(MakeDocument(255, 0, 0))});
    EXPECT_EQ(GetColour(inList.x, inList.y), kRed);
    EXPECT_EQ(GetColour(inButton.x, inButton.y), kRed);

    MemoryPort port;
    command.SetEnabled(true);
    const CPointD size = command.Measure(port);
    command.DrawItem(port, {0, 0, size.x, size.y}, 0);
    // The command is drawn into memory, without opening the menu; 12 is the middle of a picture 24
    // wide.
    EXPECT_EQ(port.GetPixel(12, static_cast<int>(size.y / 2)), kRed);
}

TEST_F(ThumbnailsDisplay, StandBesideSignsOfTheSystem)
{
    MakePane<CNotice>(window, At({10, 10, 100, 50}, 9));
    window.InitializeTree();
    // The pane starts at 10, 10 and the stamp 40 further right, so this is 3 pixels inside the
    // stamp.
    EXPECT_EQ(GetColour(53, 13), kBlue);
    EXPECT_NE(GetColour(26, 30), GetColour(80, 30)) << "the middle of the warning";
}
