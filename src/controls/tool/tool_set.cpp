/*
 * Keeps the tools of a palette, the current choice and the buttons that show it. Sets are linked
 * in a list, where buttons find them by identifier. A choice passes from SelectItem to the tool,
 * then to the buttons, and last to SelectionChanged.
 */
#include "controls/tool/tool_set.h"

#include "controls/tool/tool_button.h"

#include <algorithm>

namespace Velmar {

CToolSet::CToolSet(CObjID id)
    : m_id(id)
{
    LinkBefore(nullptr);
}

CToolSet::~CToolSet()
{
    for (auto* tool : m_tools)
        tool->ToolSetDestroyed(*this);
    // Buttons may outlive the set; with null they neither ask it for items nor leave its list.
    for (auto* button : m_buttons)
        button->m_toolSet = nullptr;
}

CToolSet* CToolSet::Find(CObjID id)
{
    CToolSet* set = First();
    while (set && set->m_id != id)
        set = Next(set);
    return set;
}

void CToolSet::AddTool(CTool& tool)
{
    m_tools.push_back(&tool);
    UpdateButtons();
}

void CToolSet::RemoveTool(CTool& tool)
{
    // With null, GetCurrentTool falls back to the first tool that is left.
    if (m_currentTool == &tool)
        m_currentTool = nullptr;
    std::erase(m_tools, &tool);
    UpdateButtons();
}

CTool* CToolSet::FindTool(CObjID id) const
{
    const auto found = std::ranges::find(m_tools, id, &CTool::GetId);
    return found != m_tools.end() ? *found : nullptr;
}

CToolItem* CToolSet::FindItem(CObjID id) const
{
    for (const auto* tool : m_tools) {
        if (auto* item = tool->FindItem(id))
            return item;
    }
    return nullptr;
}

CTool* CToolSet::GetCurrentTool() const
{
    return m_currentTool || m_tools.empty() ? m_currentTool : m_tools.front();
}

CToolItem* CToolSet::GetCurrentItem() const
{
    const auto* tool = GetCurrentTool();
    return tool ? tool->GetCurrentItem() : nullptr;
}

void CToolSet::SelectItem(CToolItem* item)
{
    // Has to be read before the change. As the first tool counts as current from the start,
    // choosing its current item then reports nothing.
    const ToolChoice previous = {GetCurrentTool(), GetCurrentItem()};
    const ToolChoice current = {item ? item->GetTool() : nullptr, item};
    if (!current.tool || current == previous)
        return;
    m_currentTool = current.tool;
    current.tool->SetCurrentItem(*item);
    UpdateButtons();
    SelectionChanged(current, previous);
}

void CToolSet::UpdateButtons() const
{
    for (auto* button : m_buttons)
        button->ShowChoice();
}

}  // namespace Velmar
