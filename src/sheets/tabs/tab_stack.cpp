/*
 * Shares out the height of an enclosure among docks that lie one under another, and decides which
 * of them stretches when that height changes. FitToDocks is the entry after a change: if the
 * enclosure follows the stack, the docks keep their heights and the stack takes the sum; otherwise
 * UpdateWeights turns the present heights into weights and Layout divides the enclosure's height
 * by them. PlaceDocks fixes the bindings of the docks, so ChooseStretchDock has to follow it. The
 * weights are kept in the docks, so Layout can run again without new ones.
 */
#include "sheets/tabs/tab_stack.h"

#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"

#include <algorithm>
#include <limits>

namespace Velmar {

namespace {

constexpr double kUnlimited = std::numeric_limits<double>::max();
constexpr double kDefaultWidth = 206;
constexpr double kRounding = 0.001;  // weights are quotients, and whole heights come out a hair too small

// What a dock's panel may get.
struct Share {
    double low;
    double high;
    double height;

    // How far the height can still move in the given direction before it meets its limit.
    double GetRoom(bool grows) const { return grows ? high - height : height - low; }
};

// Gives what is left over to those that have room, in equal parts and in their order.
void ShareOut(std::vector<Share>& shares, double rest)
{
    const bool grows = rest > 0;
    rest = std::abs(rest);
    size_t takers = shares.size();
    // Goes round until nothing is left or no share has room. A rest of 10 for three shares with
    // room gives 3 to each, then the last 1 to the first: 4, 3, 3. The part is at least 1, as the
    // floor of a small rest would be 0 and the loop wouldn't end.
    while (rest > 0 && takers > 0) {
        const double part = std::max(1.0, Floor(rest / static_cast<double>(takers)));
        takers = 0;
        for (Share& share : shares) {
            const double taken = std::min({part, share.GetRoom(grows), rest});
            share.height += grows ? taken : -taken;
            rest -= taken;
            takers += share.GetRoom(grows) > 0;
        }
    }
}

}  // namespace

// If the enclosure takes its size from the stack, the stack is bound in both directions; otherwise
// only its width follows, and Layout sets the height.
CTabStack::CTabStack(CView& enclosingView, CTabEnclosure& enclosure, const CRectD& frame)
    : CPane(enclosingView,
            {.frame = frame,
             .options = kView_Target,
             .binding = enclosure.IsSizedByStack() ? kBind_Sizeable : kBind_XSizeable | kBind_Top,
             .id = kTab_StackBase + enclosure.GetIndex()})
    , m_enclosure(enclosure)
{
}

// ---- the docks -------------------------------------------------------------------------------------------

CTabDock& CTabStack::InsertDock(uint32_t index)
{
    CTabDock& dock = *new CTabDock(*this, std::min(index, CountDocks()));  // which belongs to the stack
    // The docks behind the new one have moved up by one index, which their clients must learn.
    PanelsChanged();
    if (IsInitialized())
        dock.InitializeTree();
    return dock;
}

void CTabStack::RemoveDock(CTabDock& dock)
{
    delete &dock;
    PanelsChanged();
}

void CTabStack::PanelsChanged()
{
    for (uint32_t index = 0; index < CountDocks(); ++index)
        GetDock(index).SetPlace({m_enclosure.GetIndex(), index, 0});
}

// Looks at the docks from first up to, but not including, end. In an enclosure with a height of
// its own, the only expanded dock doesn't count, however flexible it is.
bool CTabStack::CanResize(uint32_t first, uint32_t end) const
{
    for (uint32_t index = first; index < end; ++index) {
        const CTabDock& dock = GetDock(index);
        if (dock.IsFlexible() && (m_enclosure.IsSizedByStack() || !dock.IsOnlyExpandedDock()))
            return true;
    }
    return false;
}

CTabStack::KeptSize::KeptSize(CTabStack& stack)
    : m_stack(stack)
    , m_watch(stack)
    , m_binding(stack.GetBinding())
{
    stack.SetBinding(kBind_FixedTopLeft);
}

CTabStack::KeptSize::~KeptSize()
{
    // The stack may have been deleted in the meantime; then there is no binding to restore.
    if (m_watch.IsThere())
        m_stack.SetBinding(m_binding);
}

// ---- heights ---------------------------------------------------------------------------------------------

TabPanelSizes CTabStack::GetSizes() const
{
    TabPanelSizes sizes = {.maximum = {kUnlimited, 0}};
    double fixedHeight = 0;
    double stretchHeight = 0;
    for (uint32_t index = 0; index < CountDocks(); ++index) {
        const CTabDock& dock = GetDock(index);
        const TabPanelSizes one = dock.GetSizes();
        sizes.size = {std::max(sizes.size.x, one.size.x), sizes.size.y + one.size.y};
        sizes.minimum.x = std::max(sizes.minimum.x, one.minimum.x);
        sizes.maximum.x = std::min(sizes.maximum.x, one.maximum.x);
        // SetStretchDock lets at most one dock stretch, so its maximum is assigned, not added up.
        // The others count with their present height: fixed docks of 100 and 150 beside one that
        // may take 80 to 300 give 330 to 550, less the grip.
        if (dock.GetBinding() & kBind_YSizeable) {
            sizes.minimum.y += one.minimum.y;
            stretchHeight = one.maximum.y;
        } else {
            sizes.minimum.y += one.size.y;
            fixedHeight += one.size.y;
        }
    }
    // The grip of the last dock lies outside of the stack.
    const auto withoutGrip = [](double height) {
        return height >= CTabDock::kGripHeight ? height - CTabDock::kGripHeight : height;
    };
    sizes.minimum.y = withoutGrip(sizes.minimum.y);
    const double height = withoutGrip(fixedHeight + stretchHeight);
    sizes.maximum.y = height > 0 && stretchHeight < kUnlimited ? height : kUnlimited;

    // The docks' limits may contradict each other, and std::clamp needs a lower bound that isn't
    // above the upper one. The minimum wins.
    sizes.maximum = {std::max(sizes.maximum.x, sizes.minimum.x), std::max(sizes.maximum.y, sizes.minimum.y)};
    sizes.size = {std::clamp(sizes.size.x, sizes.minimum.x, sizes.maximum.x),
                  std::clamp(sizes.size.y, sizes.minimum.y, sizes.maximum.y)};
    if (sizes.size.x == 0)
        sizes.size.x = kDefaultWidth;
    return sizes;
}

void CTabStack::UpdateWeights()
{
    double sum = 0;
    for (uint32_t index = 0; index < CountDocks(); ++index) {
        CTabDock& dock = GetDock(index);
        // At least 1, so that an open dock without height still gets a share. Contents of 300 and
        // 100 become weights of 0.75 and 0.25; if all docks are collapsed, the sum is 0 and
        // nothing is divided.
        dock.weight = dock.IsCollapsed() ? 0 : std::max(1.0, dock.GetContentSize().y);
        sum += dock.weight;
    }
    for (uint32_t index = 0; sum > 0 && index < CountDocks(); ++index)
        GetDock(index).weight /= sum;
}

// Needs a height for every dock, chrome included. The docks are fixed first, or the SetSize at the
// end would stretch one of them again.
void CTabStack::PlaceDocks(double width, const std::vector<double>& heights)
{
    const CRectD& area = GetLayoutRect();
    double top = area.top;
    for (uint32_t index = 0; index < CountDocks(); ++index) {
        CTabDock& dock = GetDock(index);
        dock.SetBinding(kBind_FixedTopLeft);
        dock.SetFrame({area.left, top, area.left + width, top + heights[index]});
        top += heights[index];
    }
    SetSize(width, top - area.top - CTabDock::kGripHeight);
}

void CTabStack::Layout()
{
    if (CountDocks() == 0)
        return SetSize(0, 0);

    const CPointD enclosure = RectSize(m_enclosure.GetView().GetLayoutRect());
    const TabPanelSizes limits = GetSizes();
    const double width = std::max(0.0, std::clamp(enclosure.x, limits.minimum.x, limits.maximum.x));

    // From here on only the heights of the contents are shared out: each dock's chrome is taken
    // off, and one grip is added because the last lies outside.
    double budget = enclosure.y + CTabDock::kGripHeight - CTabDock::kChrome * CountDocks();
    std::vector<Share> shares;
    double lowest = 0;
    const CTabDock* expanding = nullptr;
    for (uint32_t index = 0; index < CountDocks(); ++index) {
        const CTabDock& dock = GetDock(index);
        const TabPanelSizes sizes = dock.GetSizes();
        const double low = sizes.minimum.y - CTabDock::kChrome;
        // Starts at the minimum, and stays there if the budget doesn't exceed the sum of the
        // minimums.
        shares.push_back({low, sizes.maximum.y - CTabDock::kChrome, low});
        lowest += low;
        if (dock.IsExpanding())
            expanding = &dock;
    }

    // The panel that comes back is as high as it was, the others make room in proportion.
    const double wanted = expanding ? std::max(1.0, expanding->GetContentSize().y) : budget;
    // Without an expanding dock wanted equals the budget, so the null pointer isn't touched. With
    // a budget of 400, a wanted height of 100 and weights of 0, 0.75 and 0.25, the first becomes
    // 0.25 and the others shrink by 0.75 to 0.5625 and 0.1875: the sum stays 1. A weight of 1
    // would mean a division by zero.
    if (wanted < budget && expanding->weight < 1) {
        const double factor = (1 - wanted / budget) / (1 - expanding->weight);
        for (uint32_t index = 0; index < CountDocks(); ++index) {
            CTabDock& dock = GetDock(index);
            dock.weight = &dock == expanding ? wanted / budget : dock.weight * factor;
        }
    }

    if (budget > lowest) {
        double rest = budget;
        for (uint32_t index = 0; index < CountDocks(); ++index) {
            Share& share = shares[index];
            const double height = Floor(budget * GetDock(index).weight + kRounding);
            share.height = std::clamp(height, share.low, share.high);
            rest -= share.height;
        }
        // The rest is positive after rounding down or where maximums cut heights, negative where
        // minimums raised them.
        ShareOut(shares, rest);
    }

    std::vector<double> heights;
    for (const Share& share : shares)
        heights.push_back(share.height + CTabDock::kChrome);
    PlaceDocks(width, heights);
    ChooseStretchDock();
}

void CTabStack::FitToDocks()
{
    if (m_enclosure.IsSizedByStack() && CountDocks() > 0) {
        std::vector<double> heights;
        for (uint32_t index = 0; index < CountDocks(); ++index)
            heights.push_back(RectHeight(GetDock(index).GetFrame()));
        const double width = GetSizes().size.x;
        m_isFitting = true;
        PlaceDocks(width, heights);
        m_isFitting = false;
        ChooseStretchDock();
    } else {
        UpdateWeights();
        Layout();
    }
    // StackChanged may resize the enclosure, and the stack's binding would pass that on to the
    // docks just placed.
    const KeptSize size(*this);
    m_enclosure.StackChanged();
}

// ---- what happens when the enclosure changes its height --------------------------------------------------

void CTabStack::SetStretchDock(uint32_t stretching)
{
    // A single dock without panes stretches whatever index is given.
    const bool isEmpty = CountDocks() == 1 && GetDock(0).CountPanes() == 0;
    for (uint32_t index = 0; index < CountDocks(); ++index) {
        // Docks above the stretching one stay at the top, those below move with the bottom edge.
        // For index 1 of three: top, sizeable, bottom.
        uint32_t binding = kBind_XSizeable | (index < stretching ? kBind_Top : kBind_Bottom);
        if (index == stretching || isEmpty)
            binding = kBind_Sizeable;
        GetDock(index).SetBinding(binding);
    }
}

void CTabStack::ChooseStretchDock()
{
    // Searches from the end. If no dock is flexible, the count is passed on, and all of them stay
    // at the top.
    uint32_t index = CountDocks();
    while (index > 0 && !GetDock(index - 1).IsFlexible())
        --index;
    SetStretchDock(index > 0 ? index - 1 : CountDocks());
}

}  // namespace Velmar
