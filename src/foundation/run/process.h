#pragma once
// The application object: the root of the run-time tree. It pumps the messages for every modal loop, keeps
// the events that wait for it, and answers what the framework wants to know about the application. The
// plug-ins' own objects are application objects; the one whose call is running is current.
//
// What belongs to a run is each thread's own, as the host may save a document on one thread while a dialog is
// open on another: the current application object, the current target, the running loop, timers and idle
// tasks, what the pointer and the keys are doing, and the services. Each is a CThreadVariable.

#include "foundation/base/four_char.h"
#include "foundation/run/critical_section.h"
#include "foundation/run/event.h"
#include "foundation/run/executable.h"
#include "foundation/run/task.h"
#include "foundation/run/timer.h"

#include <list>
#include <memory>
#include <utility>

namespace Velmar {

class CDirectory;
class CFile;
class CFont;
class CMagnifyGesture;
class CMemoryContainer;
class CPointerTrack;
class CRotateGesture;
class CString;
class CSwipeGesture;
struct CEventRecord;

// The application's menu bar, as far as the application object deals with it.
class CProcessMenuBar {
public:
    virtual ~CProcessMenuBar() = default;
    virtual void Update() = 0;  // the state of every item
    virtual bool HandleKey(CKeyboardMessage& message) = 0;
};

class CProcess : public CExecutable {
public:
    CProcess();
    ~CProcess() override;

    // The one that was made, or made current, last on this thread. Null when there is none.
    static CProcess* Current() { return s_current; }
    CProcess* GetPrevious() const { return m_previous; }  // current before this one
    void MakeCurrent();
    // Back to the one that was current before, or to none. Whichever were since may go on on other threads.
    static void ReturnTo(CProcess* previous);

    // ---- the message loop ----

    enum StepFlag : uint32_t { kStep_DontWait = 1, kStep_NoIdleWork = 2, kStep_NoEventRecords = 4 };

    // Handles one event or message and answers true; without one it does idle work and answers false. No
    // exception leaves the step.
    virtual bool RunEventStep(uint32_t flags);
    // The same for a drag that has no other loop: stops it when its button is up, else gives it the pointer.
    bool RunTrackingStep(CPointerTrack& track);
    bool HasPendingEvent();

    // Any thread may post. The answer is the queued event.
    virtual CProcessEvent* PostEvent(std::unique_ptr<CProcessEvent> event);
    // For threads that have no application object: into the queue of the one that was entered last. Null when
    // there is none.
    static CProcessEvent* PostToInterface(std::unique_ptr<CProcessEvent> event);
    virtual CProcessEvent* PeekEvent();
    virtual void RunNextEvent();
    // Makes every waiting event forget the messenger and drops those that are left without work.
    virtual void CancelEvents(const CMessenger& messenger);

    // For applications that hear of gestures: gives one to the window under it. The windows define these.
    static void ForwardGesture(const CMagnifyGesture& gesture);
    static void ForwardGesture(const CRotateGesture& gesture);
    static void ForwardGesture(const CSwipeGesture& gesture);

    // The window message that the loop has seen last, and its time in seconds.
    const MSG& GetLastMessage() const { return m_lastMessage; }
    double GetLastMessageTime() const;

    // How hard the pen presses: above 0 to 1, -1 when it doesn't touch, -2 before any pen has come.
    float GetPenPressure() const { return m_penPressure; }
    void SetPenPressure(float pressure) { m_penPressure = pressure; }

    // How the program was asked to show its first window, such as SW_SHOWMINIMIZED; 0 is as always.
    virtual int GetStartupShowCommand() const { return 0; }
    int TakeStartupShowCommand() { return std::exchange(m_hasWindow, true) ? 0 : GetStartupShowCommand(); }

    // ---- the application comes to the front and goes ----

    bool IsOpen() const { return m_isOpen; }
    void Open(bool enable);
    void Close();
    void CloseTree() override { Close(); }
    void SetEnabledTree(bool enabled) override { Open(enabled); }
    void ActivateOwnerWindow();

    // ---- what belongs to the application: made when first asked for, null where it has none ----

    CTaskStack* GetTaskStack();
    CProcessMenuBar* GetMenuBar();
    virtual void UpdateMenuBar();

    // ---- questions of the framework ----

    virtual void GetProcessName(CString& name) const;
    virtual const wchar_t* GetWindowClassName(uint32_t windowKind) const;
    virtual FourCharCode GetWindowKindCode(uint32_t viewKind) const;
    // Puts the host's translation in the place of a localisation key. False when there is none.
    virtual bool LocalizeString(CString& /*text*/) { return false; }
    virtual CString GetUiLanguage() const;

    // The theme has made one of its fonts. The number is the one that layouts give it.
    virtual void NoteUiFont(int32_t /*number*/, const CFont& /*font*/) {}

    // Of the library or program that this code is in, not of its host.
    CFile GetModuleFile() const;
    CDirectory GetModuleFolder() const;

    virtual bool IsHostPlugin() const { return false; }
    virtual bool IsSilent() const { return false; }  // nobody is there to answer an alert
    // How bright the application's ground is, from 0 to 1: on dark ones, controls show their icon_dbg. Every
    // application object of this module answers 1, so those icons never show.
    virtual float GetBaseScaleFactor() const { return 1; }

    // How the host's interface looks.
    virtual float GetUiScaleFactor() const { return 1; }
    virtual int32_t GetUiBrightness() const { return 2; }  // from 0, the lightest, to 3
    virtual int32_t GetHlcrSetting() const { return 0; }   // 1: highlights are bluish, not grey
    virtual bool GetLgtbSetting() const { return false; }  // tab bars are tall
    virtual bool GetHostUmuuFlag() { return false; }
    virtual bool ZoomsWithScrollWheel() { return false; }  // it scrolls, except with Alt

    // ---- commands, keys and menu items that nobody below has taken ----

    bool HandleCommand(CCommandMessage& message) override;
    bool HandleKey(CKeyboardMessage& message) override;
    bool HandleMenuMessage(CMenuMessage& message) override;

    // ---- preferences ----

    enum PreferencePlace { kPreferences_File, kPreferences_Registry };

    // A whole blob under a name: a file in the preferences folder, or a value below the current user's key.
    // Names may be localisation keys. False when there is nothing, and on every failure; the blob read is
    // empty then.
    bool ReadPreferences(const CString& registryPath, const CString& valueName, const CString& fileName,
                         CMemoryContainer& blob, PreferencePlace place);
    bool WritePreferences(const CString& registryPath, const CString& valueName, const CString& fileName,
                          const CMemoryContainer& blob, PreferencePlace place);

    virtual CDirectory GetPreferencesFolder() const;  // made when missing

protected:
    void EnterHook() override;
    void LeaveHook() override;

    virtual std::unique_ptr<CTaskStack> MakeTaskStack() { return nullptr; }
    virtual std::unique_ptr<CProcessMenuBar> MakeMenuBar() { return nullptr; }

    // The window with the application's document windows: keys such as Ctrl+F6 and Ctrl+F4 are for them.
    virtual HWND GetMdiClient() const { return nullptr; }
    // The shortcuts that hold now. Their commands go to the window, which is at first the message's own.
    virtual HACCEL GetAccelerators(HWND& /*window*/) const { return nullptr; }

    void DeleteTaskStack() { m_taskStack = nullptr; }

    // Sets the item of an undo or redo command after the task stack. False when it is another one, or there
    // is nothing to undo or redo.
    bool UpdateUndoItem(CMenuMessage& message);

private:
    bool RunStep(uint32_t flags);
    bool RunDragStep(CPointerTrack& track);
    void Hover(const CEventRecord& record);
    bool IsEventDue(bool messageWaits);
    bool TakeMessage(uint32_t flags);
    bool DispatchLastMessage();
    bool OfferToDocuments(MSG message) const;
    bool OfferToAccelerators(MSG message) const;
    bool OfferToMenuBar(const MSG& message);
    void StopForQuit();
    void StopRunning();

    void Unlink();
    void RegainTarget();
    void LeaveInterface();

    static inline CThreadVariable<CProcess*> s_current;

    CProcess* m_previous = nullptr;
    bool m_isOpen = true;
    bool m_hasWindow = false;  // or had one
    CCriticalSection m_eventLock;
    DWORD m_thread = 0;                                  // where it was made current last
    std::list<std::unique_ptr<CProcessEvent>> m_events;  // the highest priority last
    std::unique_ptr<CProcessMenuBar> m_menuBar;
    std::unique_ptr<CTaskStack> m_taskStack;
    MSG m_lastMessage = {};
    CTimer m_idleTimer{0.1};  // wakes a waiting loop for idle work
    float m_penPressure = -2;
};

}  // namespace Velmar
