/*
 * Keeps a menu's entry in the system's menus up to date, asks a target about its state, and pops
 * the menu up. Popup and PopupFrom both go through Track, which updates the menu, shows it until
 * the user is done and returns the chosen item. Only then do they invoke that item, since a
 * command may delete the menu. Update and SetEnabled work together through m_isAnswered, which
 * tells whether somebody has decided on the state.
 */
#include "controls/menu/menu.h"

#include "controls/menu/menu_bar.h"
#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/math/rectangles.h"
#include "foundation/run/messenger.h"
#include "foundation/run/messenger_watch.h"
#include "layout/build/layout_context.h"
#include "windows/window/window.h"

#include <utility>

namespace Velmar {

CMenuHandle::CMenuHandle(HMENU menu)
    : m_menu(menu)
{
    // When this throws, the destructor doesn't run, so DestroyMenu isn't called on null.
    OSThrowNull(menu);
}

CMenu::CMenu(CObjID id, uint32_t options)
    : CMenu({}, id, options)
{
}

CMenu::CMenu(const CString& title, CObjID id, uint32_t options)
    : CGroupItem(id, options)
    , m_menu(CreatePopupMenu())
    , m_title(CString(title).Localize())
{
}

// The system would destroy the menus in it along with its own one, but they have owners.
CMenu::~CMenu()
{
    // Has to be done in the body, as m_menu is destroyed right after it.
    DeleteAllItems();
}

// In another menu, its own target comes before the given one, and the parent is asked when it has
// none. A menu without a parent goes the other way: the given target, then its own, then the
// current one.
CMessenger* CMenu::GetTarget(CMessenger* given)
{
    CMessenger* own = m_target.Get();
    if (GetParent())
        return own ? own : GetParent()->GetTarget(given);
    if (given)
        return given;
    return own ? own : CMessenger::GetCurrentTarget();
}

CMenu* CMenu::FindMenu(CObjID id)
{
    return id && id == GetId() ? this : CGroupItem::FindMenu(id);
}

// ---- its entry -------------------------------------------------------------------------------------------

MENUITEMINFOW CMenu::DescribeEntry(std::wstring& title) const
{
    // The entry points into this string, so the caller has to keep it until the system has read
    // the entry.
    title = m_title.GetWString();
    MENUITEMINFOW entry = {};
    entry.cbSize = sizeof(entry);
    entry.fMask = MIIM_STATE | MIIM_ID | MIIM_SUBMENU | MIIM_STRING;
    entry.fState = IsEnabled() ? MFS_ENABLED : MFS_GRAYED;
    entry.wID = GetId();
    entry.hSubMenu = m_menu;
    entry.dwTypeData = title.data();
    return entry;
}

void CMenu::InsertEntries(HMENU menu, uint32_t position)
{
    std::wstring title;
    const MENUITEMINFOW entry = DescribeEntry(title);
    InsertMenuItemW(menu, position, TRUE, &entry);
}

void CMenu::UpdateEntryIn(HMENU menu, uint32_t position) const
{
    std::wstring title;
    const MENUITEMINFOW entry = DescribeEntry(title);
    SetMenuItemInfoW(menu, position, TRUE, &entry);
}

void CMenu::UpdateEntry()
{
    // A menu that just pops up has neither bar nor parent, thus no entry to update.
    if (m_menuBar)
        m_menuBar->UpdateEntry(*this);
    else if (auto* around = GetParent() ? GetParent()->GetMenu() : nullptr)
        UpdateEntryIn(around->GetHandle(), GetPosition());
}

void CMenu::SetEnabled(bool enabled)
{
    // Set before the early return: an answer that changes nothing is still one, and Update would
    // otherwise put the default in its place.
    m_isAnswered = true;
    if (IsEnabled() == enabled)
        return;
    SetOption(kMenuItem_Enabled, enabled);
    UpdateEntry();
}

void CMenu::SetText(const CString& title)
{
    // m_title holds localised text, so only a localised one can be compared with it.
    CString localized = CString(title).Localize();
    if (localized == m_title)
        return;
    m_title = std::move(localized);
    UpdateEntry();
}

// ---- use -------------------------------------------------------------------------------------------------

void CMenu::Update(CMessenger* target)
{
    if (GetParent() && m_target.Get())
        target = m_target.Get();
    const bool mayAsk = !Has(kMenuItem_DontAsk);
    // A menu that doesn't ask keeps an earlier answer as long as there is a target. Without a
    // target the answer is dropped, and the default applies below unless kMenuItem_KeepState is
    // set.
    if (mayAsk || !target)
        m_isAnswered = false;
    if (mayAsk && target) {
        CMenuMessage message(GetId(), this);
        target->DispatchMenuMessage(message);
    }
    if (!m_isAnswered && !Has(kMenuItem_KeepState))
        SetEnabled(Has(kMenuItem_DefaultEnabled));
    CGroupItem::Update(target);
}

static UINT GetAlignFlags(const CPointD& alignment)
{
    UINT flags = 0;
    // The system has three alignments for each direction, so fractions go by thirds: 0.2 is left,
    // 0.5 the centre and 0.9 right. No flag means left and top.
    if (alignment.x > 1 / 3.0)
        flags |= alignment.x > 2 / 3.0 ? TPM_RIGHTALIGN : TPM_CENTERALIGN;
    if (alignment.y > 1 / 3.0)
        flags |= alignment.y > 2 / 3.0 ? TPM_BOTTOMALIGN : TPM_VCENTERALIGN;
    return flags;
}

CMenuItem* CMenu::Track(CMessenger& target, const CMouseEvent& event, const CPointD& alignment)
{
    // The window draws the items that have icons; a native control in it wouldn't.
    const HWND window = GetAncestor(target.GetNativeWindow(), GA_ROOT);
    if (!window)
        return nullptr;
    Update(&target);
    // The system returns the chosen command instead of posting it to the window, so that the
    // callers can invoke the item themselves.
    UINT flags = TPM_RETURNCMD | TPM_NONOTIFY | GetAlignFlags(alignment);
    if (event.button == kMouseButton_Context)
        flags |= TPM_RIGHTBUTTON;
    CWindow::DropTakenCharacter();
    // Messages are handled while the menu is up, and one of them may delete the target.
    const CMessengerWatch watch(target);
    const int command = TrackPopupMenuEx(m_menu, flags, static_cast<int>(event.position.x),
                                         static_cast<int>(event.position.y), window, nullptr);
    // The menu may have gone along with the target, so no member is touched from here.
    if (!watch.IsThere())
        return nullptr;
    // Noted even when nothing was chosen. If a press at 10.0 closes the menu at 10.1,
    // ClosedSince(10.0) holds and that press doesn't open it again; one at 12.0 does.
    m_closeTime = GetTimeSeconds();
    return FindItem(command);
}

void CMenu::Popup(CMessenger* target, const CMouseEvent& event, const CPointD& alignment)
{
    if (!target)
        target = CMessenger::GetCurrentTarget();
    auto* item = target ? Track(*target, event, alignment) : nullptr;
    if (item)
        item->Invoke(item->GetTarget(target), event.modifiers, event.time);
}

void CMenu::PopupFrom(CView& control, const CRectD& rect, const MenuAnchor& anchor, const CMouseEvent& press,
                      const std::function<void(bool pressed)>& showPressed, CMessenger* target)
{
    if (!control.IsActive() || !control.IsEnabled() || ClosedSince(press.time))
        return;
    if (!target)
        target = &control;
    // Only the position changes in the copy; Track needs the button, and the command the modifiers
    // and the time.
    CMouseEvent event = press;
    // With the default anchor, a rectangle from (10, 20) to (60, 40) gives (10, 40), then turned
    // into a point on the screen.
    event.position = control.ViewToPortPoint(
        {rect.left + RectWidth(rect) * anchor.ofControl.x, rect.top + RectHeight(rect) * anchor.ofControl.y});
    CMenuItem* item = nullptr;
    {
        // Ends the pressed look when the block is left, also by an exception, and before the
        // command runs.
        struct PressedLook {
            PressedLook(const CView& control, const std::function<void(bool)>& show)
                : control(control)
                , show(show)
            {
                show(true);
            }
            ~PressedLook()
            {
                // The control may have been deleted while the menu was up. Exceptions are caught
                // here because one that left a destructor would end the program.
                if (control.IsThere())
                    ReportExceptions([this] { show(false); });
            }
            const CMessengerWatch control;
            const std::function<void(bool)>& show;
        } const look(control, showPressed);
        item = Track(*target, event, anchor.ofMenu);
    }
    // At last, as it may delete the control and the menu.
    if (item)
        item->Invoke(item->GetTarget(target), event.modifiers, event.time);
}

MenuAnchor GetLayoutMenuAnchor(const CLayoutContext& context)
{
    // The 1 repeats the default of MenuAnchor::ofControl, so the two should change together.
    return {.ofControl = {context.GetDouble("popup_pos_x"), context.GetDouble("popup_pos_y", 1)},
            .ofMenu = {context.GetDouble("menu_pos_x"), context.GetDouble("menu_pos_y")}};
}

}  // namespace Velmar
