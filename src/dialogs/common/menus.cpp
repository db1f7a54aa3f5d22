#include "controls/menu/menu_bar.h"
#include "foundation/ident/framework_ids.h"
#include "host/frame/filter.h"
#include "host/frame/zoom_commands.h"

namespace Project {

using namespace Velmar;

namespace {

struct Item {
    const char* text = nullptr;  // none is a separator
    CObjID command = {};
    CKeyCommand key = {};
};

// The framework's codes of the keys.
enum Key : uint32_t {
    kKey_Backspace = 2,
    kKey_A = 10,
    kKey_C = 12,
    kKey_V = 31,
    kKey_X = 33,
    kKey_Z = 35,
    kKey_1 = 40,
    kKey_0 = 49,
    kKey_Minus = 61,
    kKey_Plus = 82,
};

// The commands are carried out by the view that has the keys, by the application object, and by the filter.
class PMenuBar : public CMenuBar {
public:
    PMenuBar()
    {
        AddMenu("$$$/VelmarFilter/FileMenu/Title=File", kMenu_File);
        AddMenu(
            "$$$/VelmarFilter/EditMenu/Title=Edit", kMenu_Edit,
            {
                {"$$$/VelmarFilter/EditMenu/UndoRedo=Undo", kCommand_UndoRedo, {kKey_Z, kCommand}},
                {"$$$/VelmarFilter/EditMenu/StepForward=Step Forward",
                 kCommand_StepForward,
                 {kKey_Z, kCommand | kModifier_Shift}},
                {"$$$/VelmarFilter/EditMenu/StepBackward=Step Backward",
                 kCommand_StepBackward,
                 {kKey_Z, kCommand | kModifier_Alt}},
                {},
                {"$$$/VelmarFilter/EditMenu/Cut=Cut", kCommand_Cut, {kKey_X, kCommand}},
                {"$$$/VelmarFilter/EditMenu/Copy=Copy", kCommand_Copy, {kKey_C, kCommand}},
                {"$$$/VelmarFilter/EditMenu/Paste=Paste", kCommand_Paste, {kKey_V, kCommand}},
                {"$$$/VelmarFilter/EditMenu/Clear=Clear", kCommand_Clear, {kKey_Backspace, 0}},
                {},
                {"$$$/VelmarFilter/EditMenu/SelectAll=Select All", kCommand_SelectAll, {kKey_A, kCommand}},
            });
        AddMenu("$$$/VelmarFilter/ImageMenu/Title=Image", RegisterMenuId("Project/Menu/Image"));
        AddMenu("$$$/VelmarFilter/LayerMenu/Title=Layer", RegisterMenuId("Project/Menu/Layer"));
        AddMenu("$$$/VelmarFilter/TypeMenu/Title=Type", RegisterMenuId("Project/Menu/Type"));
        AddMenu("$$$/VelmarFilter/SelectMenu/Title=Select", RegisterMenuId("Project/Menu/Select"));
        AddMenu("$$$/VelmarFilter/FilterMenu/Title=Filter", RegisterMenuId("Project/Menu/Filter"));
        AddMenu("$$$/VelmarFilter/3DMenus/Title=3D", RegisterMenuId("Project/Menu/3D"));
        AddMenu("$$$/VelmarFilter/ViewMenu/Title=View", kMenu_View,
                {
                    {"$$$/VelmarFilter/ViewMenu/ZoomIn=Zoom In", kItem_ZoomIn, {kKey_Plus, kCommand}},
                    {"$$$/VelmarFilter/ViewMenu/ZoomOut=Zoom Out", kItem_ZoomOut, {kKey_Minus, kCommand}},
                    {},
                    {"$$$/VelmarFilter/ViewMenu/FitOnScreen=Fit on Screen",
                     kItem_FitOnScreen,
                     {kKey_0, kCommand}},
                    {"$$$/VelmarFilter/ViewMenu/FitInView=Fit in View",
                     kItem_FitInView,
                     {kKey_0, kCommand | kModifier_Shift}},
                    {"$$$/VelmarFilter/ViewMenu/ActualPixels=Actual Pixels",
                     kItem_ActualPixels,
                     {kKey_1, kCommand}},
                });
        AddMenu("$$$/VelmarFilter/WindowMenu/Title=Window", kMenu_Window);
        AddMenu("$$$/VelmarFilter/HelpMenu/Title=Help", kMenu_Help,
                {{"$$$/VelmarFilter/HelpMenu/About=About Velmar Filter...", kCommand_About}});
    }

private:
    static constexpr uint32_t kCommand = kModifier_Command;

    void AddMenu(const char* title, CObjID id, std::initializer_list<Item> items = {})
    {
        CMenu& menu = Add(title, id);
        for (const Item& item : items) {
            if (item.text)
                menu.Add<CCommandItem>(item.text, item.command, item.key);
            else
                menu.Add<CSeparatorItem>();
        }
    }
};

}  // namespace

std::unique_ptr<CProcessMenuBar> PFilter::MakeMenuBar()
{
    return std::make_unique<PMenuBar>();
}

}  // namespace Project
