// Windows as an engineer would build them of sheets, each from a layout text, used with the mouse and the
// keys.

#include "controls/control_window.h"
#include "controls/scroll/scroller.h"
#include "controls/sheet/cell_band_selector.h"
#include "controls/text/static_text.h"
#include "controls/window_user.h"
#include "drawing/theme/draw_tools.h"
#include "foundation/ident/identifiers.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/timer.h"
#include "layout/build/layout_generator.h"
#include "layout/build/layout_properties.h"
#include "sheets/list/list_box.h"
#include "sheets/tabs/tab_dock.h"
#include "sheets/tabs/tab_stack.h"
#include "support/held_keys.h"

using namespace Velmar;

namespace {

class SheetWindowsDisplay : public Controls {
protected:
    SheetWindowsDisplay()
    {
        SetForegroundWindow(window.GetHWND());
        window.InitializeTree();
    }

    CWindowUser user{process};
};

// ---- thumbnails ------------------------------------------------------------------------------------------

class CThumbnail : public CCellSheetItem {
public:
    CThumbnail(CCellSheet& sheet, uint32_t colour)
        : CCellSheetItem(sheet)
        , m_colour(colour)
    {
    }
    void Draw(const CellDrawing& drawing) override
    {
        CCellSheetItem::Draw(drawing);
        if (IsSelected())
            drawing.port.DrawRect(drawing.cell, &CDrawTools::Get().GetBrush(kBrush_Selection));
        const CBrush picture(m_colour);
        drawing.port.DrawRect(GrowRect(drawing.cell, -3), &picture);
    }

private:
    uint32_t m_colour;
};

class CThumbnailSheet : public CCellSheet {
public:
    using CCellSheet::CCellSheet;

protected:
    int32_t MakeCells() override
    {
        for (uint32_t i = 0; i < 14; ++i)
            GetItems().push_back(std::make_unique<CThumbnail>(*this, 0x205080 + i * 0x0A0805));
        return 14;
    }
    void FillGaps(const CViewRegion& request) override { FillBackground(request); }
    void ClickOutside(const CMouseEvent& event) override
    {
        CTracker::Start(std::make_shared<CCellBandSelector>(*this, event));
    }
};

// ---- a clock ---------------------------------------------------------------------------------------------

class CPanel : public CTabPanelClient {
public:
    CPanel(const char* title, const char* layout)
        : m_title(title)
        , m_layout(layout)
    {
    }
    CString GetTitle() const override { return m_title; }
    CTabPane* CreatePane(CTabDock& dock) override
    {
        return dynamic_cast<CTabPane*>(BuildLayoutIntoView(m_layout, dock, this));
    }

private:
    CString m_title;
    CString m_layout;
};

// Counts tenths of a second while somebody can see it, and shows them where there is room.
class CClockPanel : public CPanel {
public:
    CClockPanel()
        : CPanel("Clock", "CTabPane(width: 200, height: 60, panel_min_y: 30, panel_max_y: 300, margin: 10) {"
                          "    CStaticText(view_id: 'Test/Time', text: '0', width: 100, height: 20, "
                          "                text_font: kFont_UILarge);"
                          "}")
    {
    }

    void SetPane(CTabPane* newPane) override
    {
        CPanel::SetPane(newPane);
        m_face = newPane ? newPane->FindView<CStaticText>(RegisterItemId("Test/Time")) : nullptr;
        if (!newPane)
            m_timer.Stop();
    }
    void SetSelected(bool selected) override
    {
        CPanel::SetSelected(selected);
        m_timer.SetRunning(selected);
    }
    void SizeChanged(const CPointD& newSize) override
    {
        CPanel::SizeChanged(newSize);
        m_showsTenths = newSize.x >= 150;
    }

    int tenths = 0;

private:
    void Tick()
    {
        if (!m_face->IsVisible())  // the dock is folded away
            return;
        ++tenths;
        const auto seconds = std::to_string(tenths / 10);
        m_face->SetText(
            CString::FromUtf8(m_showsTenths ? seconds + "." + std::to_string(tenths % 10) : seconds));
    }

    CStaticText* m_face = nullptr;
    bool m_showsTenths = false;
    CTimer m_timer{0.1, [this](CTimer&, double, double) { Tick(); }};
};

class CClockOwner : public CTabOwner {
public:
    uint32_t CountDocks(uint32_t) override { return 1; }
    CTabPanelClient* GetPanel(const TabPanelPlace& place) override
    {
        CTabPanelClient* panels[] = {&clock, &notes, nullptr};
        return panels[place.index];
    }

    CClockPanel clock;
    CPanel notes{"Notes",
                 "CTabPane(width: 200, height: 60, margin: 10) { CStaticText(text: 'Nothing yet.'); }"};
};

}  // namespace

template <>
class Velmar::CPaneBuilder<CThumbnailSheet> : public CPaneBuilder<CPane> {
public:
    CPaneBuilder()
        : CPaneBuilder<CPane>("CThumbnailSheet")
    {
    }
    CPane* Build(CView& parent, const CLayoutContext& context) override
    {
        return &MakePane<CThumbnailSheet>(parent, GetLayoutSheetPlacement(context, parent),
                                          GetLayoutCells(context));
    }
};
static CPaneBuilder<CThumbnailSheet> s_thumbnailSheetBuilder;

TEST_F(SheetWindowsDisplay, AListOfOptions)
{
    BuildLayoutIntoView("CFramePane(margin: 10) {"
                        "    control_font = kFont_UIMedium;"
                        "    CListBox(view_id: 'Test/Options', width: 200, height: 120,"
                        "             view_options: kView_Target + kView_Bullseye + kView_TabStop);"
                        "}",
                        window);
    const CObjID id = RegisterItemId("Test/Options");
    auto& list = *window.FindView<CListBox>(id);
    const struct {
        const char* text;
        CListBoxItem::Kind kind;
        std::optional<bool> isChecked;
    } rows[] = {
        {"Smooth edges", CListBoxItem::kOrdinary, true},
        {"Keep transparency", CListBoxItem::kOrdinary, false},
        {"", CListBoxItem::kSeparator, {}},
        {"Wrap around", CListBoxItem::kDisabled, true},
        {"Repeat edge pixels", CListBoxItem::kOrdinary, false},
    };
    for (const auto& row : rows) {
        auto item = std::make_unique<CListBoxItem>(list, row.text, row.kind);
        item->SetCheckBox(row.isChecked);
        list.AppendItem(std::move(item), false);
    }
    list.Refresh();
    const auto getChecked = [&] {
        std::string checked;
        for (int32_t position = 1; position <= list.GetItemCount(); ++position)
            checked += list.GetItemAtPosition(position)->IsChecked() ? '+' : '-';
        return checked;
    };
    const auto getPoint = [&](int32_t position, double x) {
        const CRectD row = list.GetCellRect(position - 1);
        return CPointD{row.left + x, GetCentre(row).y};
    };

    user.Click(list, getPoint(2, 5));
    EXPECT_EQ(getChecked(), "++-+-");
    EXPECT_EQ(window.Take(), (Reports{{id, kValue_Committed}, {id, kValue_Committed, kOn, kOff, kOff}}));
    user.Click(list, getPoint(4, 5));
    user.Click(list, getPoint(3, 60));
    EXPECT_EQ(getChecked(), "++-+-");
    EXPECT_EQ(list.GetSelectedPosition(), 2);
    user.Press(VK_DOWN);
    EXPECT_EQ(list.GetSelectedPosition(), 5) << "over the separator and the disabled row";
    user.Press(VK_SPACE);
    EXPECT_EQ(getChecked(), "++-++");
}

TEST_F(SheetWindowsDisplay, ThumbnailsChosenWithABand)
{
    BuildLayoutIntoView(
        "CFramePane(margin: 10) {"
        "    CScroller(width: 240, height: 160, placement: place_offscreen,"
        "              scroller_attributes: kScroller_YBar + kScroller_WellFrame) {"
        "        CThumbnailSheet(view_id: 'Test/Thumbnails', frame_interior: 0,"
        "                        view_options: kView_Target + kView_Bullseye + kView_TabStop,"
        "                        cell_size: 40, cell_spacing: 8, frame_size: 10, cell_multi_select: true);"
        "    }"
        "}",
        window);
    const CObjID id = RegisterItemId("Test/Thumbnails");
    auto& sheet = *window.FindView<CThumbnailSheet>(id);
    ASSERT_EQ(sheet.GetColumnCount(), 4);
    const auto getSelected = [&] {
        std::string text;
        for (const bool isSelected : sheet.GetSelection())
            text += isSelected ? '+' : '-';
        return text;
    };
    const auto release = [&] { user.Move(sheet, {5, 5}, MOUSEEVENTF_LEFTUP); };

    user.Drag(sheet, {1, 1}, {90, 90});
    EXPECT_EQ(getSelected(), "++--++--------");
    user.Move(sheet, {30, 90});
    EXPECT_EQ(getSelected(), "+---+---------");
    user.Move(sheet, {30, 90}, MOUSEEVENTF_LEFTUP);
    EXPECT_EQ(window.Take(), (Reports{{id, kValue_TrackBegin},
                                      {id, kValue_TrackLive},
                                      {id, kValue_TrackLive},
                                      {id, kValue_TrackEnd},
                                      {id, kValue_Committed}}));

    // The screen takes a key that no keyboard holds for released as soon as the pointer moves.
    user.Move(sheet, {1, 1});
    {
        const HeldKeys control = {VK_CONTROL};
        user.Move(sheet, {1, 1}, MOUSEEVENTF_LEFTDOWN);
        user.Move(sheet, {90, 30});
    }
    user.Move(sheet, {90, 30}, MOUSEEVENTF_LEFTUP);
    EXPECT_EQ(getSelected(), "++--+---------") << "Control adds";

    user.Drag(sheet, {1, 1}, {190, 140});
    EXPECT_EQ(getSelected(), "++++++++++++--");
    user.Press(VK_ESCAPE);
    EXPECT_EQ(getSelected(), "++--+---------") << "as it was";
    release();
    EXPECT_TRUE(window.IsVisible());
}

TEST_F(SheetWindowsDisplay, AClockThatStopsWhileItIsHidden)
{
    CClockOwner owner;
    owner.clock.isSelected = true;
    auto& enclosure = MakePane<CTabEnclosurePane>(window, At({10, 10, 210, 130}, 50), 0u, &owner);
    enclosure.InitializeTree();
    CTabDock& dock = enclosure.GetStack()->GetDock(0);
    const auto isRunning = [&] {
        const int before = owner.clock.tenths;
        const DWORD start = GetTickCount();
        user.WaitUntil([&] { return owner.clock.tenths > before + 1 || GetTickCount() - start > 500; });
        return owner.clock.tenths > before + 1;
    };
    const auto clickTab = [&](uint32_t index) {
        const CRectD tab = dock.GetTabRect(dock.GetPane(index));
        user.Click(dock, {tab.left + 8, tab.top + 8});
    };

    EXPECT_TRUE(isRunning());
    clickTab(1);
    EXPECT_FALSE(isRunning());
    clickTab(0);
    EXPECT_TRUE(isRunning());
    dock.Collapse();
    EXPECT_FALSE(isRunning());
    dock.Expand();
    EXPECT_TRUE(isRunning());
    delete &enclosure;
    EXPECT_FALSE(isRunning());
}
