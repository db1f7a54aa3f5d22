#pragma once
// What the docks lie in: an area of a window, or all of it. Its stack shares the height out among them, or,
// when the enclosure is sized by the stack, tells it how large it has to be.

#include "sheets/tabs/tab_panel.h"
#include "windows/pane/pane.h"

namespace Velmar {

class CTabStack;

class CTabEnclosure {
public:
    virtual ~CTabEnclosure() = default;

    virtual CTabOwner* GetOwner() const = 0;
    virtual CTabStack* GetStack() const = 0;
    virtual CView& GetView() = 0;
    virtual uint32_t GetIndex() const = 0;

    virtual bool IsSizedByStack() const { return false; }
    virtual void StackChanged() {}  // docks or panels have come, gone or changed their size
    virtual void Invalidate() {}
    virtual void ResizeBy(const CPointD& /*change*/) {}
    virtual void BecameEmpty() {}                       // its last panel has gone elsewhere
    virtual void MoveTo(const CPointD& /*topLeft*/) {}  // on the screen
};

// An enclosure that is a part of a window.
class CTabEnclosurePane : public CPane, public CTabEnclosure {
public:
    // Without an owner there are no docks.
    CTabEnclosurePane(CView& enclosingView, const ViewPlacement& placement, uint32_t index,
                      CTabOwner* owner = nullptr);

    CTabOwner* GetOwner() const override { return m_owner; }
    CTabStack* GetStack() const override { return m_stack; }
    CView& GetView() override { return *this; }
    uint32_t GetIndex() const override { return m_index; }
    void Invalidate() override { CPane::Invalidate(); }

protected:
    void FrameChanged(const CRectD& delta) override;
    void Draw(const CViewRegion& request) override;

private:
    CTabOwner* m_owner;
    uint32_t m_index;
    CTabStack* m_stack = nullptr;  // a subview
};

}  // namespace Velmar
