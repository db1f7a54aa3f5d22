#pragma once
// The rows of a list sheet: slots, and nodes that have slots below them. A derived class says how large its
// rows are, draws them and takes their clicks; a node makes its children when they are needed first.

#include "controls/sheet/sheet.h"

#include <memory>
#include <optional>
#include <vector>

namespace Velmar {

class CListSheet;
class CListSheetNode;
class CMenu;

// A row being drawn, in the sheet's coordinates. Rows of the top level have the depth 0.
struct SlotDrawing {
    CSystemPort& port;
    CRectD row;
    int32_t depth;
};

class CListSheetSlot {
public:
    // It is to be inserted into this parent.
    explicit CListSheetSlot(CListSheetNode* parent)
        : m_parent(parent)
    {
    }
    CListSheetSlot(const CListSheetSlot&) = delete;
    CListSheetSlot& operator=(const CListSheetSlot&) = delete;
    virtual ~CListSheetSlot() = default;

    CListSheetNode* GetParent() const { return m_parent; }
    virtual CListSheetNode* AsNode() { return nullptr; }
    virtual CListSheet* GetSheet() const;
    int32_t GetDepth() const;
    bool IsDescendantOf(const CListSheetNode& node) const;

    // The row that follows or precedes. Only children that are there already count.
    CListSheetSlot* GetNext(bool intoChildren, bool climb);
    CListSheetSlot* GetPrevious(bool deep, bool toParent);

    bool IsSelected() const { return m_isSelected; }
    virtual void SetSelected(bool selected) { m_isSelected = selected; }

    void InvalidateSize();
    CPointD GetSize();                                    // of the row, in whole units
    virtual CPointD GetTotalSize() { return GetSize(); }  // with the rows below it

    // Nothing while a node around the row is collapsed.
    std::optional<CRectD> GetRowRect();
    std::optional<CRectD> GetSubtreeRect();
    virtual bool IsExposed() const;
    void Expose();  // expands the nodes around it
    void InvalidateRow();

    virtual void Draw(const SlotDrawing& drawing);
    // Whether the row may become the hot one, and which part of it is under the pointer. Points are relative
    // to the row.
    virtual std::optional<uint32_t> GetHotPart(const CPointD& /*point*/) { return 0; }
    // Null when the row has none. The other answer is whether the menu selects the row first.
    virtual CMenu* GetContextMenu(bool& selectsFirst);
    // For a click at this point of the sheet.
    virtual MenuPlacement GetMenuPlacement(const CPointD& click);
    virtual void AdjustCursor();
    virtual void MouseDown(const CMouseEvent& event, const CPointD& point);
    virtual void RightMouseDown(const CMouseEvent& event, const CPointD& point);
    virtual bool DoubleClick(const CMouseEvent& event, uint32_t count, const CPointD& point);

    // The row whose context menu is up gets these first, then the selected one.
    virtual bool HandleMenuMessage(CMenuMessage&) { return false; }
    virtual bool HandleCommand(CCommandMessage&) { return false; }
    virtual bool HandleValueMessage(CValueMessage&) { return false; }
    virtual bool HandleKey(CKeyboardMessage&) { return false; }

protected:
    virtual CPointD ComputeSize() = 0;

private:
    friend class CListSheetNode;

    // Where the row begins.
    virtual std::optional<double> GetTop();
    // Draws the rows between top and bottom, the first of which lies at y.
    virtual void DrawRows(CViewRegion& request, double top, double bottom, double y, int32_t depth);
    // The row at that height, of those that begin at y, which becomes the row's own top.
    virtual CListSheetSlot* FindAt(double height, double& y);

    CListSheetNode* m_parent;
    std::optional<CPointD> m_size;
    bool m_isSelected = false;
};

class CListSheetNode : public CListSheetSlot {
public:
    using CListSheetSlot::CListSheetSlot;
    ~CListSheetNode() override { DeleteChildren(); }

    CListSheetNode* AsNode() override { return this; }

    bool IsExpanded() const { return m_isExpanded; }
    void SetExpanded(bool expanded);  // unless the node refuses: one without children stays collapsed

    // Each makes the children when they aren't there yet. Beyond the end, inserting appends and moving does
    // nothing.
    bool EnsureChildren();  // answers whether they have been made now
    bool RefreshChildren();
    void DiscardChildren();  // until they are needed again
    bool HasChildren() { return GetChildCount() != 0; }
    size_t GetChildCount();
    CListSheetSlot& GetChild(size_t index) const { return *m_children[index]; }
    size_t IndexOfChild(const CListSheetSlot& child) const;
    void InsertChild(std::unique_ptr<CListSheetSlot> child, size_t index);
    void AppendChild(std::unique_ptr<CListSheetSlot> child)
    {
        InsertChild(std::move(child), GetChildCount());
    }
    void MoveChild(const CListSheetSlot& child, size_t index);
    void RemoveChild(const CListSheetSlot& child);
    void RemoveAllChildren();  // for good: they aren't made again

    void SetSelected(bool selected) override;
    CPointD GetTotalSize() override;
    CPointD GetChildrenSize();

protected:
    using Slots = std::vector<std::unique_ptr<CListSheetSlot>>;

    virtual void Populate(Slots& /*children*/) {}
    virtual bool SelectsChildren() const { return false; }  // along with itself
    virtual bool CanExpand() { return HasChildren(); }
    virtual bool CanCollapse() { return true; }
    virtual void DidExpand() {}
    virtual void DidCollapse() {}

private:
    friend class CListSheetSlot;
    friend class CListSheet;

    void ChildChanged();
    virtual void NotifyParent();
    void DeleteChildren();
    virtual std::optional<double> GetChildrenTop();
    std::optional<double> GetChildTop(const CListSheetSlot& child);

    void DrawRows(CViewRegion& request, double top, double bottom, double y, int32_t depth) override;
    void DrawChildren(CViewRegion& request, double top, double bottom, double y, int32_t depth);
    CListSheetSlot* FindAt(double height, double& y) override;
    CListSheetSlot* FindChildAt(double height, double& y);

    Slots m_children;
    std::optional<CPointD> m_childrenSize;
    bool m_isPopulated = false;
    bool m_isExpanded = false;
};

}  // namespace Velmar
