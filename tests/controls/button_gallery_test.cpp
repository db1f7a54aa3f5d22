/*
 * Builds one window from a layout text and works its menus, buttons, scroll bar, size bar and
 * tools with pointer and keys as a person would. The test's own thread runs the events, while a
 * second thread clicks, drags and types at points that were worked out before it started. A flag
 * and an empty message end the event loop, and the second thread is joined before anything is
 * compared. The order of the reports shows what was chosen; the scroll bar, the size bar and the
 * tools are judged by the state they end in.
 */
#include "controls/buttons/icon_button_drop_down.h"
#include "controls/menu/menu_bar_pane.h"
#include "controls/menu/menu_popup.h"
#include "controls/scroll/custom_scroll_bar.h"
#include "controls/size_bar/size_bar.h"
#include "controls/tool/tool_set.h"

#include "control_window.h"
#include "foundation/ident/identifiers.h"
#include "foundation/math/rectangles.h"
#include "layout/build/layout_generator.h"
#include "support/screen.h"

#include <atomic>
#include <thread>

using namespace Velmar;

namespace {

// The ids tie this text to the test: 'Gallery/Tools' must be the id of the tool set, the ids of
// the three tool buttons those of the tools, and the other names those that getView is asked for.
constexpr const char* kLayout = R"(
CFramePane(placement: place_column, margin: 8, spacing: 6)
{
    CMenuBarPane(view_id: 'Gallery/Menus', width: 420, height: 23, view_binding: kBind_XSizeable);
    CFramePane(placement: place_row, spacing: 8)
    {
        CPushButton(view_id: 'Gallery/OK', button_label: '&OK', default_button: true);
        CPushButton(view_id: 'Gallery/Cancel', button_label: 'Cancel', cancel_button: true);
        CPushButton(view_id: 'Gallery/High', button_label: 'High', width: 40, height: 60);
        CCheckButton(view_id: 'Gallery/Check', button_label: 'C&heck', button_value: kOn);
        CRadioButton(view_id: 'Gallery/Radio', button_label: '&Radio', button_value: kOn);
    }
    CFramePane(placement: place_row, spacing: 8)
    {
        view_options = kView_Target + kView_TabStop;
        CCustomButton(view_id: 'Gallery/Custom', button_label: '&Load', width: 60, height: 22);
        CCustomButton(view_id: 'Gallery/Keep', button_label: '&Keep', width: 60, height: 22,
                      button_kind: kCheckButton);
        button_kind = kCheckButton;
        icon = 'ZoomPlus.png';
        CIconButton(view_id: 'Gallery/Plain');
        CIconButton(view_id: 'Gallery/Bevel', button_style: kButtonStyle_Bevel);
        CIconButton(view_id: 'Gallery/Disclosure', button_style: kButtonStyle_Disclosure, icon: '');
        CIconButton(view_id: 'Gallery/Tool', button_style: kButtonStyle_Tool);
        CIconButton(view_id: 'Gallery/None', button_style: kButtonStyle_None);
        CIconButtonDropDown(view_id: 'Gallery/DropDown', button_style: kButtonStyle_Bevel, width: 40,
                            height: 22);
        CFlyoutPopup(view_id: 'Gallery/Flyout');
    }
    CFramePane(placement: place_row, spacing: 8)
    {
        CToolGrid(cell_count_x: 3, tool_frame: kToolFrame_LDiv)
        {
            tool_set = 'Gallery/Tools';
            CToolButton(view_id: 'Gallery/Square', frame_interior: 0);
            CToolButton(view_id: 'Gallery/Circle', frame_interior: 1);
            CToolButton(view_id: 'Gallery/Brush', frame_interior: 2);
        }
        slider_maximum = 5000;
        scroll_page = 100;
        slider_orientation = 2;
        height = 100;
        CScrollBar(view_id: 'Gallery/Native');
        CCustomScrollbar(view_id: 'Gallery/Flat', scrollbar_style: kScrollbarStyle_Flat);
        CCustomScrollbar(view_id: 'Gallery/Mini', scrollbar_style: kScrollbarStyle_FlatMini);
        CFramePane(placement: place_row, spacing: 0)
        {
            CFramePane(view_id: 'Gallery/Left', width: 60, frame_style: kFrameSolidDark);
            CVerticalSizeBar(view_id: 'Gallery/Bar', left_id: 'Gallery/Left', right_id: 'Gallery/Right',
                             snap_direction: kVerticalSizeBar_SnapLeft, animated: true);
            CFramePane(view_id: 'Gallery/Right', width: 60, frame_style: kFrameSolidDark);
        }
    }
}
)";

// A tool that is its own only item.
class CSimpleTool : public CTool, public CToolItem {
public:
    // The name must be the view_id of the tool's button in the layout.
    explicit CSimpleTool(const char* name)
        : m_id(RegisterItemId(name))
    {
    }

    CObjID GetId() const override { return m_id; }
    // Knows no item but itself, and answers null for another id.
    CToolItem* FindItem(CObjID id) const override { return id == m_id ? GetCurrentItem() : nullptr; }
    // The interface hands out a changeable item from a const method, hence the cast.
    CToolItem* GetCurrentItem() const override { return const_cast<CSimpleTool*>(this); }
    // There is nothing to choose between, so the current item stays the tool itself.
    void SetCurrentItem(CToolItem&) override {}
    CTool* GetTool() const override { return const_cast<CSimpleTool*>(this); }
    CStateIcon GetIcon() const override { return CStateIcon("ZoomPlus.png"); }

private:
    CObjID m_id;
};

}  // namespace

TEST(ButtonGalleryDisplay, IsUsedWithMouseAndKeys)
{
    // Declared first and so destroyed last, after the window, the menus and the tools.
    CProcess process;
    // The order counts: the last check expects the second one, Circle, to be current. The array
    // also stands before the set, so the tools outlive it.
    CSimpleTool tools[] = {CSimpleTool("Gallery/Square"), CSimpleTool("Gallery/Circle"),
                           CSimpleTool("Gallery/Brush")};
    CToolSet toolSet(RegisterItemId("Gallery/Tools"));
    for (auto& tool : tools)
        toolSet.AddTool(tool);

    // The items have the command numbers 1 to 5, so that a report tells which one was chosen.
    CMenuBar menus;
    CMenu& file = menus.Add("File", RegisterMenuId("Gallery/File"), kMenuItem_DefaultEnabled);
    file.Add<CCommandItem>("&Open...", 1, CKeyCommand::Parse("ctrl+o"), kMenuItem_DefaultEnabled);
    // This menu is used twice, under File and later as the menu of the drop-down button, so its
    // commands can come by either way.
    CMenu& more = file.Add<CMenu>("&Recent", RegisterMenuId("Gallery/Recent"), kMenuItem_DefaultEnabled);
    more.Add<CCommandItem>("One", 2, CKeyCommand(), kMenuItem_DefaultEnabled);
    more.Add<CIconCommandItem>(CStateIcon("ZoomPlus.png"), "T&wo", 3, CKeyCommand::Parse("ctrl+2"),
                               kMenuItem_DefaultEnabled | kMenuItem_DefaultChecked);
    // LoadIconW gives a shared icon, which must not be destroyed; the copy is one that may be.
    more.Add<CIconCommandItem>(CIconHolder(CopyIcon(LoadIconW(nullptr, IDI_INFORMATION))), "Three", 4,
                               CKeyCommand(), kMenuItem_DefaultEnabled);
    file.Add<CCommandItem>("Close", 5, CKeyCommand::Parse("ctrl+w"),
                           kMenuItem_DefaultEnabled | kMenuItem_DefaultChecked);
    menus.Update();

    CControlWindow window;
    // Without the views nothing below can work, so a failure ends the test here.
    ASSERT_TRUE(BuildLayoutIntoView(kLayout, window));
    window.SetTitle("Gallery");
    const auto getId = [](const char* name) {
        return RegisterItemId((std::string("Gallery/") + name).c_str());
    };
    // A name that the layout lacks would give null here, so each name used must stand in the
    // layout.
    const auto getView = [&](const char* name) -> CView& { return *window.FindViewById(getId(name)); };
    dynamic_cast<CMenuBarPane&>(getView("Menus")).SetMenuBar(&menus);
    dynamic_cast<CIconButtonDropDown&>(getView("DropDown")).SetMenu(&more);
    dynamic_cast<CFlyoutPopup&>(getView("Flyout")).SetMenu(&file);
    // The window has to be on the screen before the points below are taken.
    window.Show();

    // Of each view a point on the screen, from its upper left corner.
    const auto getPoint = [&](const char* name, const CPointD& offset) -> POINT {
        CView& view = getView(name);
        const CPointD point = view.ViewToPortPoint(TopLeft(view.GetBounds()) + offset);
        return {static_cast<LONG>(point.x), static_cast<LONG>(point.y)};
    };
    // Taken on this thread, before the second one starts to move things. The drags follow from the
    // offsets: the thumb goes from 18 to 48, 30 down, and the size bar from 3 to -17, 20 to the
    // left.
    const POINT menuTitle = getPoint("Menus", {40, 10}), keep = getPoint("Keep", {10, 10}),
                bevel = getPoint("Bevel", {10, 10}), dropDown = getPoint("DropDown", {10, 10}),
                thumb = getPoint("Flat", {7, 18}), belowThumb = getPoint("Flat", {7, 48}),
                sizeBar = getPoint("Bar", {3, 50}), besideSizeBar = getPoint("Bar", {-17, 50}),
                circle = getPoint("Circle", {10, 10});
    // Set by one thread and read by the other, hence atomic.
    std::atomic<bool> isDone = false;
    std::thread person([&] {
        // Finds the window by the title set above.
        const HWND native = WaitForWindow(L"Gallery");
        const auto press = [native](std::initializer_list<WORD> keys) {
            for (const WORD key : keys) {
                Sleep(100);
                PressKey(key);
            }
            SendMessageW(native, WM_NULL, 0, 0);  // comes back when the window's thread has its turn
            Sleep(100);
        };
        // The pointer gets to its place before the button goes down, and the pauses keep the steps
        // apart, so that the window sees a drag and not a single jump.
        const auto drag = [](POINT from, POINT to) {
            MovePointer(from);
            MovePointer(from, MOUSEEVENTF_LEFTDOWN);
            Sleep(50);
            MovePointer(to);
            Sleep(50);
            MovePointer(to, MOUSEEVENTF_LEFTUP);
        };
        ClickAt(menuTitle);
        WaitForMenu();
        // Down twice passes Open and reaches Recent; Right opens it on its first item, One.
        press({VK_DOWN, VK_DOWN, VK_RIGHT});
        // Return has a call of its own, since press first waits for the window's thread and the
        // submenu is open by then. It chooses command 2.
        press({VK_RETURN});
        ClickAt(keep);
        Sleep(100);
        // Alt and L is the key of '&Load', the button called Custom.
        PressTogether({VK_MENU, 'L'});
        ClickAt(dropDown);
        WaitForMenu();
        // From no choice, Down twice reaches the second item, Two, which is command 3.
        press({VK_DOWN, VK_DOWN, VK_RETURN});
        drag(thumb, belowThumb);
        drag(sizeBar, besideSizeBar);
        ClickAt(circle);
        ClickAt(bevel);
        // Bevel is clicked last, so once its value has changed, the input before it has been
        // handled as well. A failure here must not leave the function early: without isDone the
        // loop below would go on for ever.
        EXPECT_TRUE(
            WaitFor([&] { return dynamic_cast<CCustomButton&>(getView("Bevel")).GetValue() == kOn; }));
        isDone = true;
        // The loop may have looked at isDone already and be waiting for a message; this one wakes
        // it.
        PostMessageW(native, WM_NULL, 0, 0);
    });
    while (!isDone)
        process.RunEventStep(0);
    // The thread uses locals by reference and adds to the test's results, so it has to end before
    // the checks.
    person.join();

    Reports choices = window.Take();
    // Keeps plain commands, whose kind is 0, and what Keep and Bevel say. The rest, such as values
    // that change during a drag, would depend on timing.
    std::erase_if(choices, [&](const Report& report) {
        return report.kind != 0 && report.id != getId("Keep") && report.id != getId("Bevel");
    });
    // In the order of the input: One from the menu bar, Keep, Custom by its key, Two from the
    // drop-down button, Bevel.
    EXPECT_EQ(choices, (Reports{{2},
                                {getId("Keep"), kValue_Committed, kOn},
                                {getId("Custom")},
                                {3},
                                {getId("Bevel"), kValue_Committed, kOn}}));
    // Only the direction is checked, as the exact value depends on the size of the thumb and its
    // track.
    EXPECT_GT(dynamic_cast<CCustomScrollbar&>(getView("Flat")).GetValue(), 0);
    // The width was 60 and the bar went 20 to the left.
    EXPECT_EQ(RectWidth(getView("Left").GetFrame()), 40);
    EXPECT_EQ(toolSet.GetCurrentTool(), &tools[1]);
}
