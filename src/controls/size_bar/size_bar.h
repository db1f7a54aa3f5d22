#pragma once
// A thin bar between two views, its neighbours: dragging it makes one smaller and the other larger. A double
// click folds one of them away, if the bar may, and the next one brings it back. The neighbours are found by
// their identifiers, anywhere in the window.

#include "foundation/math/rectangles.h"
#include "imaging/picture/state_icon.h"
#include "windows/pane/pane.h"

namespace Velmar {

enum SizeBarSnap : uint32_t {
    kSizeBar_SnapNone = 0,
    kSizeBar_SnapLeft = 1,  // or up: the first neighbour is folded away
    kSizeBar_SnapRight = 2,
};

enum SizeBarLimit : uint32_t {
    kSizeBar_LimitNone = 0,
    kSizeBar_LimitHard = 1,  // no neighbour gets smaller than its minimum; else it may also vanish
    kSizeBar_LimitSoft = 2,
};

struct SizeBarNeighbour {
    CObjID id = {};
    double minimum = 0;
};

struct SizeBarStyle {
    bool isHorizontal = false;  // between an upper and a lower neighbour
    uint32_t snap = kSizeBar_SnapNone;
    uint32_t limit = kSizeBar_LimitNone;
    SizeBarNeighbour first = {};  // the left or upper one
    SizeBarNeighbour second = {};
    bool isAnimated = false;  // when it folds
    CStateIcon icon = {};     // in place of the usual look
    CPointD iconOffset = {};
};

class CSizeBar : public CPane {
public:
    CSizeBar(CView& enclosingView, const ViewPlacement& placement, const SizeBarStyle& style);

    bool IsSnapped() const { return m_isSnapped; }
    void ToggleSnap();
    bool IsAnimated() const { return m_style.isAnimated; }
    void SetAnimated(bool animated) { m_style.isAnimated = animated; }
    // Down or to the right; nothing moves unless there are two neighbours.
    void MoveBy(double distance);

    static CPointD GetDefaultSize(bool isHorizontal);
    CPointD GetMinimumSize() const override { return GetDefaultSize(m_style.isHorizontal); }

protected:
    void Draw(const CViewRegion& request) override;
    void MouseEnter(const CEventRecord& event) override;
    void MouseExit() override;
    void UpdateCursor(const CEventRecord& event) override;
    void PrimaryMouseDown(const CMouseEvent& event) override;
    bool PrimaryMultiClick(const CMouseEvent& event, uint32_t count) override;
    bool TrackBegin(CViewTracker& tracker) override;
    bool TrackStep(CViewTracker& tracker, bool moved, bool modifiersChanged) override;
    void TrackEnd(CViewTracker& tracker, bool cancelled) override;

private:
    // Of the bar and the neighbours, along the way that it moves.
    struct Places {
        Span bar, first, second;
    };

    CView* FindNeighbour(const SizeBarNeighbour& neighbour) const;
    Places GetPlaces() const;
    Places GetClosedPlaces() const;  // with the neighbours reaching up to the bar
    bool HasBothNeighbours() const;
    void MoveFrom(const Places& start, double distance);
    void NoteSnap(const Places& start);
    bool CanSnap() const;
    double GetSnapSize(const Places& places) const;
    double LimitDistance(double distance) const;
    double SnapDistance(double distance) const;
    double SettleDistance(double distance) const;
    void Animate(const Places& start, double distance);

    SizeBarStyle m_style;
    bool m_isSnapped = false;
    double m_savedSize = 0;  // of the neighbour that is folded away
    bool m_isHovered = false;
    Places m_start;  // of the drag
    double m_distance = 0;
};

}  // namespace Velmar
