#include "controls/menu/menu_bar.h"
#include "foundation/ident/framework_ids.h"
#include "host/frame/dialog_commands.h"
#include "host/frame/filter.h"

namespace Project {

using namespace Velmar;

namespace {

struct Item {
    const char* text = nullptr;  // none is a separator
    CObjID command = {};
    CKeyCommand key = {};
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
                {"$$$/VelmarFilter/EditMenu/UndoRedo=Undo", kCommand_UndoRedo, Shortcuts::kUndoRedo},
                {"$$$/VelmarFilter/EditMenu/StepForward=Step Forward", kCommand_StepForward,
                 Shortcuts::kStepForward},
                {"$$$/VelmarFilter/EditMenu/StepBackward=Step Backward", kCommand_StepBackward,
                 Shortcuts::kStepBackward},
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
        AddMenu(
            "$$$/VelmarFilter/ViewMenu/Title=View", kMenu_View,
            {
                {"$$$/VelmarFilter/ViewMenu/ZoomIn=Zoom In", kItem_ZoomIn, Shortcuts::kZoomIn},
                {"$$$/VelmarFilter/ViewMenu/ZoomOut=Zoom Out", kItem_ZoomOut, Shortcuts::kZoomOut},
                {},
                {"$$$/VelmarFilter/ViewMenu/FitOnScreen=Fit on Screen", kItem_FitOnScreen,
                 Shortcuts::kFitOnScreen},
                {"$$$/VelmarFilter/ViewMenu/FitInView=Fit in View", kItem_FitInView, Shortcuts::kFitInView},
                {"$$$/VelmarFilter/ViewMenu/ActualPixels=Actual Pixels", kItem_ActualPixels,
                 Shortcuts::kActualPixels},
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
