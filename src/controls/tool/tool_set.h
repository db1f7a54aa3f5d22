#pragma once
// The tools of a palette, and which one is current. Its buttons show the choice. A tool may have several
// items, such as a rectangle and an ellipse that select; one of them is the tool's current one.
//
// The application supplies the tools and their items. They have to outlive the set, or leave it before.

#include "foundation/ident/object_id.h"
#include "foundation/run/event_record.h"
#include "foundation/run/link.h"
#include "imaging/picture/state_icon.h"

#include <vector>

namespace Velmar {

class CTool;
class CToolButton;
class CToolSet;

class CToolItem {
public:
    virtual ~CToolItem() = default;

    virtual CTool* GetTool() const = 0;
    virtual CStateIcon GetIcon() const = 0;

    // The user presses a button that stands for the item; one that handles further clicks answers true.
    virtual void ButtonPressed(CToolButton&, const CMouseEvent&) {}
    virtual bool ButtonMultiClicked(uint32_t /*count*/) { return false; }
};

class CTool {
public:
    virtual ~CTool() = default;

    virtual CObjID GetId() const = 0;
    virtual CToolItem* FindItem(CObjID id) const = 0;
    virtual CToolItem* GetCurrentItem() const = 0;
    virtual void SetCurrentItem(CToolItem& item) = 0;
    virtual void ToolSetDestroyed(CToolSet&) {}
};

struct ToolChoice {
    CTool* tool = nullptr;
    CToolItem* item = nullptr;

    friend bool operator==(const ToolChoice&, const ToolChoice&) = default;
};

class CToolSet : public CLink<CToolSet> {
public:
    // Buttons find it by the identifier.
    explicit CToolSet(CObjID id);
    virtual ~CToolSet();
    static CToolSet* Find(CObjID id);

    void AddTool(CTool& tool);
    void RemoveTool(CTool& tool);

    // Null when there is none.
    CTool* FindTool(CObjID id) const;
    CToolItem* FindItem(CObjID id) const;

    CTool* GetCurrentTool() const;  // the first one until another is chosen
    CToolItem* GetCurrentItem() const;
    void SelectItem(CToolItem* item);  // null changes nothing
    // For tools that have changed their current item themselves.
    void UpdateButtons() const;

protected:
    virtual void SelectionChanged(const ToolChoice& /*current*/, const ToolChoice& /*previous*/) {}

private:
    friend class CToolButton;

    CObjID m_id;
    std::vector<CTool*> m_tools;
    std::vector<CToolButton*> m_buttons;
    CTool* m_currentTool = nullptr;
};

}  // namespace Velmar
