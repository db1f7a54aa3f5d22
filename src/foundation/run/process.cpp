#include "foundation/run/process.h"

#include "foundation/error/exception.h"
#include "foundation/error/reporter.h"
#include "foundation/files/entries.h"
#include "foundation/ident/framework_ids.h"
#include "foundation/ident/window_names.h"
#include "foundation/run/event_record.h"
#include "foundation/run/idler.h"
#include "foundation/run/message.h"
#include "foundation/run/modality.h"
#include "foundation/run/window_services.h"
#include "foundation/start/library_entry.h"
#include "foundation/text/locale.h"

#include <algorithm>

namespace Velmar {

namespace {

CCriticalSection s_interfaceLock;
CProcess* s_interfaceProcess;  // works for the threads that have no application object

}  // namespace

CProcess::CProcess()
    : CExecutable(nullptr, {}, true, true, false, false)
{
    MakeCurrent();
}

CProcess::~CProcess()
{
    LeaveInterface();
    const bool wasCurrent = s_current == this;
    Unlink();
    if (wasCurrent && s_current)
        s_current->RegainTarget();
}

void CProcess::MakeCurrent()
{
    if (s_current == this)
        return;
    Unlink();
    m_previous = s_current;
    s_current = this;
    {
        const CCriticalSectionLock lock(m_eventLock);
        m_thread = GetCurrentThreadId();
    }
    RegainTarget();
}

void CProcess::ReturnTo(CProcess* previous)
{
    if (s_current == previous)
        return;
    s_current->SetTargetState(false);
    s_current = previous;
    if (previous)
        previous->RegainTarget();
}

// The keys go where they went when this application was current last.
void CProcess::RegainTarget()
{
    ReportExceptions([this] {
        if (auto* target = GetTarget())
            target->SetTargetState(true);
    });
}

void CProcess::Unlink()
{
    for (CProcess** link = &*s_current; *link; link = &(*link)->m_previous) {
        if (*link == this) {
            *link = m_previous;
            return;
        }
    }
}

// ---- events --------------------------------------------------------------------------------------------

CProcessEvent* CProcess::PostEvent(std::unique_ptr<CProcessEvent> event)
{
    if (!event)
        return nullptr;
    const CCriticalSectionLock lock(m_eventLock);
    // The loop may be waiting for a message.
    if (GetCurrentThreadId() != m_thread)
        PostThreadMessageW(m_thread, WM_NULL, 0, 0);
    const auto place = std::ranges::find_if(
        m_events, [&](const auto& waiting) { return waiting->GetPriority() >= event->GetPriority(); });
    return m_events.insert(place, std::move(event))->get();
}

CProcessEvent* CProcess::PostToInterface(std::unique_ptr<CProcessEvent> event)
{
    const CCriticalSectionLock lock(s_interfaceLock);
    return s_interfaceProcess ? s_interfaceProcess->PostEvent(std::move(event)) : nullptr;
}

CProcessEvent* CProcess::PeekEvent()
{
    const CCriticalSectionLock lock(m_eventLock);
    return m_events.empty() ? nullptr : m_events.back().get();
}

void CProcess::RunNextEvent()
{
    std::unique_ptr<CProcessEvent> event;
    {
        const CCriticalSectionLock lock(m_eventLock);
        if (m_events.empty())
            return;
        event = std::move(m_events.back());
        m_events.pop_back();
    }
    event->Process();
}

// Takes no memory: the messenger is being destroyed.
void CProcess::CancelEvents(const CMessenger& messenger)
{
    std::list<std::unique_ptr<CProcessEvent>> dropped;  // destroyed when the lock is free again
    const CCriticalSectionLock lock(m_eventLock);
    for (auto next = m_events.begin(); next != m_events.end();) {
        const auto event = next++;
        (*event)->Forget(messenger);
        if (!(*event)->IsValid())
            dropped.splice(dropped.end(), m_events, event);
    }
}

bool CProcess::HasPendingEvent()
{
    MSG message;
    return PeekEvent() || PeekMessageW(&message, nullptr, 0, 0, PM_NOREMOVE);
}

// ---- the message loop ----------------------------------------------------------------------------------

bool CProcess::RunEventStep(uint32_t flags)
{
    bool handled = true;
    ReportExceptions(SettleKeys);
    ReportExceptions([&] { handled = RunStep(flags); });
    return handled;
}

bool CProcess::RunStep(uint32_t flags)
{
    const bool messageWaits = PeekMessageW(&m_lastMessage, nullptr, 0, 0, PM_NOREMOVE);
    if (flags & kStep_NoEventRecords)
        ClearMouseOver();
    else
        Hover(messageWaits ? CEventRecord::FromMessage(m_lastMessage) : CEventRecord::FromCursor(true));
    if (IsEventDue(messageWaits)) {
        RunNextEvent();
        return true;
    }
    if (TakeMessage(flags)) {
        if (m_lastMessage.message == WM_QUIT) {
            StopForQuit();
            return true;
        }
        if (!(flags & kStep_NoEventRecords))
            Hover(CEventRecord::FromMessage(m_lastMessage));
        if (DispatchLastMessage())
            return true;
    }
    if (!(flags & kStep_NoIdleWork))
        CIdler::RunNext();
    CTimer::FireDue(GetTimeSeconds());
    return false;
}

void CProcess::Hover(const CEventRecord& record)
{
    if (m_isOpen)
        TrackHover(record);
    else
        ClearMouseOver();
}

bool CProcess::IsEventDue(bool messageWaits)
{
    const auto* event = PeekEvent();
    if (!event)
        return false;
    return event->GetPriority() > 0 || !messageWaits ||
           (event->GetPriority() == 0 && event->GetTime() <= GetLastMessageTime());
}

bool CProcess::TakeMessage(uint32_t flags)
{
    const bool hasIdleWork = !(flags & kStep_NoIdleWork) && CIdler::HasTasks();
    if ((flags & kStep_DontWait) || hasIdleWork)
        return PeekMessageW(&m_lastMessage, nullptr, 0, 0, PM_REMOVE);
    return GetMessageW(&m_lastMessage, nullptr, 0, 0) >= 0;
}

// Answers whether it was all the work of the step: timers and painting never keep idle work waiting.
bool CProcess::DispatchLastMessage()
{
    const MSG message = m_lastMessage;  // a loop inside the window's procedure goes on with others
    if (!OfferToTipsAndPopups(message) || OfferToDocuments(message) || OfferToAccelerators(message) ||
        OfferToMenuBar(message))
        return true;
    TranslateMessage(&message);
    DispatchMessageW(&message);
    return message.message != WM_TIMER && message.message != WM_PAINT;
}

bool CProcess::OfferToDocuments(MSG message) const
{
    const HWND client = GetMdiClient();
    return client && TranslateMDISysAccel(client, &message);
}

bool CProcess::OfferToAccelerators(MSG message) const
{
    HWND window = message.hwnd;
    const HACCEL table = GetAccelerators(window);
    return table && TranslateAcceleratorW(window, table, &message);
}

// The menus of the window that has the keys come before those of the application.
bool CProcess::OfferToMenuBar(const MSG& message)
{
    if (message.message != WM_KEYDOWN && message.message != WM_SYSKEYDOWN)
        return false;
    for (auto* menuBar : {GetActiveMenuBar(), GetMenuBar()}) {
        if (!menuBar)
            continue;
        menuBar->Update();
        CKeyboardMessage key(message, false);
        if (menuBar->HandleKey(key))
            return true;
    }
    return false;
}

// The quit message is meant for the host's own loop: ours ends and hands it on.
void CProcess::StopForQuit()
{
    StopRunning();
    PostQuitMessage(static_cast<int>(m_lastMessage.wParam));
}

void CProcess::StopRunning()
{
    if (auto* running = CExecutable::GetCurrent())
        running->StopWithParents(true);
    else
        Stop(true);
}

double CProcess::GetLastMessageTime() const
{
    return MessageTimeSeconds(m_lastMessage);
}

// The host's own loop needs no waking, so the timer runs only while ours may.
void CProcess::EnterHook()
{
    m_idleTimer.Start();
    const CCriticalSectionLock lock(s_interfaceLock);
    s_interfaceProcess = this;
}

void CProcess::LeaveHook()
{
    LeaveInterface();
    m_idleTimer.Stop();
}

void CProcess::LeaveInterface()
{
    const CCriticalSectionLock lock(s_interfaceLock);
    if (s_interfaceProcess == this)
        s_interfaceProcess = m_previous;
}

// ---- the application comes to the front and goes -------------------------------------------------------

void CProcess::Open(bool enable)
{
    if (m_isOpen)
        return;
    m_isOpen = true;
    CExecutable::SetEnabledTree(enable);
    if (auto* target = GetCurrentTarget())
        target->FocusNativeWindow();
    SetApplicationActive(true);
    UpdateMenuBar();
}

void CProcess::Close()
{
    if (m_isOpen) {
        CExecutable::CloseTree();
        m_isOpen = false;
        SetApplicationActive(false);
    }
    ClearMouseOver();
}

void CProcess::ActivateOwnerWindow()
{
    const HWND window = GetNativeWindow();
    if (!window)
        return;
    if (IsIconic(window))
        ShowWindow(window, SW_RESTORE);
    if (GetForegroundWindow() != window)
        SetForegroundWindow(window);
}

// ---- what belongs to the application -------------------------------------------------------------------

CTaskStack* CProcess::GetTaskStack()
{
    if (!m_taskStack)
        m_taskStack = MakeTaskStack();
    return m_taskStack.get();
}

CProcessMenuBar* CProcess::GetMenuBar()
{
    if (!m_menuBar)
        m_menuBar = MakeMenuBar();
    return m_menuBar.get();
}

void CProcess::UpdateMenuBar()
{
    if (m_menuBar)
        m_menuBar->Update();
}

// ---- questions of the framework ------------------------------------------------------------------------

void CProcess::GetProcessName(CString& name) const
{
    name.Empty();
}

CString CProcess::GetUiLanguage() const
{
    return Velmar::GetUiLanguage();
}

CFile CProcess::GetModuleFile() const
{
    constexpr DWORD kPathRoom = 32768;  // of the system's longest paths
    std::wstring path(kPathRoom, L'\0');
    path.resize(GetModuleFileNameW(GetModuleInstance(), path.data(), kPathRoom));
    OSThrowLastFalse(!path.empty());
    CFile file;
    file.SetPathBlock(std::move(path));
    return file;
}

CDirectory CProcess::GetModuleFolder() const
{
    return CDirectory(GetModuleFile(), 1);
}

const wchar_t* CProcess::GetWindowClassName(uint32_t windowKind) const
{
    return GetDefaultWindowClassName(windowKind);
}

FourCharCode CProcess::GetWindowKindCode(uint32_t viewKind) const
{
    return GetDefaultWindowKindCode(viewKind);
}

// ---- commands, keys and menu items ---------------------------------------------------------------------

bool CProcess::HandleCommand(CCommandMessage& message)
{
    const CObjID command = message.GetWhat();
    if (command == kCommand_Quit) {
        StopRunning();
        return true;
    }
    auto* tasks = GetTaskStack();
    if (!tasks)
        return false;
    const bool steps = command == kCommand_UndoRedo && (tasks->CanUndo() || tasks->CanRedo());
    if (steps)
        tasks->Toggle();
    else if ((command == kCommand_Undo || command == kCommand_StepBackward) && tasks->CanUndo())
        tasks->Undo();
    else if ((command == kCommand_Redo || command == kCommand_StepForward) && tasks->CanRedo())
        tasks->Redo();
    else
        return false;
    return true;
}

bool CProcess::HandleKey(CKeyboardMessage& message)
{
    return OfferKeyToWindows(message);
}

bool CProcess::HandleMenuMessage(CMenuMessage& message)
{
    return m_isOpen && !IsModal() && UpdateUndoItem(message);
}

bool CProcess::UpdateUndoItem(CMenuMessage& message)
{
    const auto* tasks = GetTaskStack();
    if (!tasks)
        return false;
    const CObjID command = message.GetWhat();
    const bool toggles = command == kCommand_UndoRedo;
    CString title;
    bool isPossible = false;
    if (command == kCommand_Undo || (toggles && tasks->ToggleWillUndo()))
        isPossible = tasks->GetUndoTitle(title);
    else if (command == kCommand_Redo || toggles)
        isPossible = tasks->GetRedoTitle(title);
    else if (command == kCommand_StepBackward)
        isPossible = tasks->CanUndo();
    else if (command == kCommand_StepForward)
        isPossible = tasks->CanRedo();
    if (!isPossible)
        return false;
    message.SetItemState(true);
    if (title.IsNotEmpty())
        message.SetItemText(title);
    return true;
}

}  // namespace Velmar
