#pragma once
// What an application implements to have panels in docks: a client for each panel, and an owner who knows
// them all. Panels lie in docks, docks one under another in an enclosure, of which a window may have several.

#include "foundation/math/geometry.h"
#include "foundation/text/string.h"
#include "layout/build/layout_context.h"

#include <memory>

namespace Velmar {

class CMenu;
class CTabDock;
class CTabPane;

struct TabPanelPlace {
    uint32_t enclosure = 0;
    uint32_t dock = 0;
    uint32_t index = 0;  // in the dock
};

// Of a panel without its tab, or of a dock with all that belongs to it.
struct TabPanelSizes {
    CPointD size = {};
    CPointD minimum = {};
    CPointD maximum = {};
};

class CTabPanelClient : public CLayoutClient {
public:
    CTabPanelClient();
    ~CTabPanelClient() override;

    virtual CString GetTitle() const = 0;
    virtual CMenu* GetMenu() const { return nullptr; }  // the dock has a button for it
    // Builds the panel's views into the dock; usually from a layout text whose root is a CTabPane:
    //     return dynamic_cast<CTabPane*>(BuildLayoutIntoView(text, dock, this));
    // Docks call it when the panel has no spare pane.
    virtual CTabPane* CreatePane(CTabDock& dock) = 0;

    // ---- what the docks tell the panel. Who overrides one calls it here, too, where it is written down ----

    virtual void SetPane(CTabPane* newPane) { pane = newPane; }         // null when it goes
    virtual void SetSelected(bool selected) { isSelected = selected; }  // its dock shows it, or another
    virtual void SizeChanged(const CPointD& newSize) { sizes.size = newSize; }  // without its tab

    // ---- what is written down. The application may store it and give it back the next time. A pane that a
    // layout text makes begins with the sizes in that text ----

    TabPanelPlace place;
    TabPanelSizes sizes;
    bool isSelected = false;
    CTabPane* pane = nullptr;             // while it is in a dock
    std::unique_ptr<CTabPane> sparePane;  // while it isn't, to be used again
};

class CTabOwner {
public:
    virtual ~CTabOwner() = default;

    virtual uint32_t CountDocks(uint32_t enclosure) = 0;                // that it begins with
    virtual CTabPanelClient* GetPanel(const TabPanelPlace& place) = 0;  // null behind the last one

    // Panels dropped outside of all docks get a window of their own.
    virtual bool CanFloat() const { return false; }
    virtual uint32_t NewEnclosureIndex() { return 0; }
    // The panels of that enclosure are there already. The point is the screen's.
    virtual void OpenFloating(uint32_t /*enclosure*/, const CPointD& /*topLeft*/) {}
};

}  // namespace Velmar
