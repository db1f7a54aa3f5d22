/*
 * Lets a run reach the host's memory, resources, properties and suites without testing every
 * pointer itself. Virtual getters supply the tables of the current record; the wrappers look
 * routines up with FindRoutine and turn a missing one into null, zero, no action or a
 * CLumenoError. Questions about the host's signature, version, window and document are answered
 * through properties and suites, and some answers are cached in the object. RunAbout must store
 * its record before Enter, because suites are acquired through it. EnterHook and LeaveHook bracket
 * the other runs with tooltips, hidden palettes and plug-in state.
 */
#include "host/bridge/lumeno_plugin.h"

#include "drawing/scale/scale_factor.h"
#include "foundation/math/geometry.h"
#include "foundation/memory/memory.h"
#include "host/bridge/host_texts.h"
#include "host/bridge/lumeno_error.h"
#include "host/bridge/window_names.h"
#include "imaging/heap/virtual_heap.h"
#include "windows/tips/tip.h"

#include <algorithm>
#include <cstring>

namespace Velmar {

namespace {

// A table's routine, or null where the table is missing or too short for it.
template <typename Table, typename Routine>
Routine FindRoutine(const Table* table, Routine Table::*routine)
{
    if (!table)
        return nullptr;
    // The member's address inside the table gives its position, so callers name a routine and
    // never a number. Eight bytes precede the first routine and each routine takes eight: offset 8
    // is index 0, and offset 40 is index 4, which needs a routineCount of at least 5. A new member
    // must keep this layout.
    const auto* address = reinterpret_cast<const char*>(&(table->*routine));
    const auto index = (address - reinterpret_cast<const char*>(table)) / 8 - 1;
    // The count is tested before the member is read, since a shorter table ends before it. A
    // routine within the count can still be null and is returned as such.
    return index < table->routineCount ? table->*routine : nullptr;
}

template <typename Table, typename... Routines>
bool HasRoutines(const Table* table, Routines Table::*... routines)
{
    // Stops at the first routine that is missing, beyond the count or null.
    return (FindRoutine(table, routines) && ...);
}

void ThrowIfFailed(ResultCode result)
{
    if (result)
        throw CLumenoError(result);
}

// Takes the table as an argument instead of asking GetPropertyProcs, so it works with a table
// handed over by the caller. No table, no routine or a nonzero result all give no value.
std::optional<intptr_t> AskHost(const PropertyProcs* procs, FourCharCode key)
{
    intptr_t value = 0;
    Handle complex = nullptr;
    if (!procs || !procs->get || procs->get(kHostSignature, key, 0, &value, &complex))
        return std::nullopt;
    return value;
}

// UTF-16, up to its zero.
CString WideTextIn(const std::string& content)
{
    // The bytes are copied into wide characters because the string's buffer needn't be aligned for
    // them. The division drops an incomplete last character: with two-byte characters, 9 bytes
    // give 4. Returning through c_str is what cuts the text at its first zero.
    std::wstring text(content.size() / sizeof(wchar_t), L'\0');
    std::memcpy(text.data(), content.data(), text.size() * sizeof(wchar_t));
    return text.c_str();
}

}  // namespace

CLumenoPlugin* CLumenoPlugin::Current()
{
    // The cast gives null both when no process is current and when the current one is of another
    // kind.
    return dynamic_cast<CLumenoPlugin*>(CProcess::Current());
}

// ---- the record ----------------------------------------------------------------------------------------

PlatformData* CLumenoPlugin::GetPlatformData() const
{
    // This base version knows just the about record, which RunAbout sets and ForgetHost clears.
    // Kinds with a record of their own have to override it, as with the next two getters.
    return m_aboutRecord ? m_aboutRecord->platformData : nullptr;
}

BasicSuite* CLumenoPlugin::GetBasicSuite() const
{
    return m_aboutRecord ? m_aboutRecord->basicSuite : nullptr;
}

PluginRef CLumenoPlugin::GetPluginRef() const
{
    return m_aboutRecord ? m_aboutRecord->pluginRef : nullptr;
}

bool CLumenoPlugin::HasBufferProcs() const
{
    return HasRoutines(GetBufferProcs(), &BufferProcs::allocate, &BufferProcs::lock, &BufferProcs::unlock,
                       &BufferProcs::free, &BufferProcs::space);
}

bool CLumenoPlugin::HasHandleProcs() const
{
    // The routine disposeRegular isn't demanded, because DisposeRegularHandle can do without it.
    return HasRoutines(GetHandleProcs(), &HandleProcs::create, &HandleProcs::dispose, &HandleProcs::getSize,
                       &HandleProcs::setSize, &HandleProcs::lock, &HandleProcs::unlock,
                       &HandleProcs::recoverSpace);
}

bool CLumenoPlugin::HasResourceProcs() const
{
    // Resources travel as handles, so their table is of no use without the handle routines. The
    // same holds for properties below.
    return HasHandleProcs() && HasRoutines(GetResourceProcs(), &ResourceProcs::count, &ResourceProcs::get,
                                           &ResourceProcs::remove, &ResourceProcs::add);
}

bool CLumenoPlugin::HasPropertyProcs() const
{
    return HasHandleProcs() && HasRoutines(GetPropertyProcs(), &PropertyProcs::get, &PropertyProcs::set);
}

bool CLumenoPlugin::HasChannelPorts()
{
    // Either the record's table or the suite will do, but the document's description is required
    // with both. Asking may acquire the suite, so the method isn't const.
    return GetDocumentInfo() && (GetChannelPortProcs() || GetChannelPortsSuite());
}

// ---- scripting -----------------------------------------------------------------------------------------

bool CLumenoPlugin::PlayInfoIsSilent() const
{
    const auto* parameters = GetDescriptorParameters();
    return parameters && parameters->playInfo == kPlay_Silent;
}

bool CLumenoPlugin::PlayInfoShowsDialog() const
{
    const auto* parameters = GetDescriptorParameters();
    // Without parameters the dialog is shown, while PlayInfoIsSilent answers false. The two aren't
    // opposites: any third value of playInfo makes both false.
    return !parameters || parameters->playInfo == kPlay_ShowDialog;
}

bool CLumenoPlugin::HasReadDescriptorProcs() const
{
    const auto* parameters = GetDescriptorParameters();
    // The routines are vouched for by the count alone; their pointers aren't tested one by one.
    // Reading also needs a descriptor from the host, which writing doesn't.
    return parameters && parameters->descriptor && HasHandleProcs() && parameters->read &&
           parameters->read->routineCount >= 18;
}

bool CLumenoPlugin::HasWriteDescriptorProcs() const
{
    const auto* parameters = GetDescriptorParameters();
    return parameters && HasHandleProcs() && parameters->write && parameters->write->routineCount >= 14;
}

// ---- the host's routines -------------------------------------------------------------------------------

Handle CLumenoPlugin::NewHandle(int32_t size) const
{
    const auto create = FindRoutine(GetHandleProcs(), &HandleProcs::create);
    const Handle handle = create ? create(size) : nullptr;
    // A missing routine and a refused request end alike, so a caller never receives null.
    if (!handle)
        throw CLumenoError(kOutOfMemory);
    return handle;
}

void CLumenoPlugin::DisposeHandle(Handle handle) const
{
    const auto dispose = FindRoutine(GetHandleProcs(), &HandleProcs::dispose);
    if (handle && dispose)
        dispose(handle);
}

void CLumenoPlugin::DisposeRegularHandle(Handle handle) const
{
    const auto dispose = FindRoutine(GetHandleProcs(), &HandleProcs::disposeRegular);
    // A null handle also takes the second branch, where DisposeHandle ignores it.
    if (handle && dispose)
        dispose(handle);
    else
        DisposeHandle(handle);
}

int32_t CLumenoPlugin::GetHandleSize(Handle handle) const
{
    const auto getSize = FindRoutine(GetHandleProcs(), &HandleProcs::getSize);
    return getSize ? getSize(handle) : 0;
}

void CLumenoPlugin::SetHandleSize(Handle handle, int32_t size) const
{
    // Without the routine the size silently stays as it was; a refusal by the host throws. A
    // caller that must be sure checks HasHandleProcs first.
    if (const auto setSize = FindRoutine(GetHandleProcs(), &HandleProcs::setSize))
        ThrowIfFailed(setSize(handle, size));
}

char* CLumenoPlugin::LockHandle(Handle handle, bool moveHigh) const
{
    const auto lock = FindRoutine(GetHandleProcs(), &HandleProcs::lock);
    // Null means that there is no routine or that the routine itself gave null, so callers test
    // the result before reading.
    return lock ? lock(handle, moveHigh) : nullptr;
}

void CLumenoPlugin::UnlockHandle(Handle handle) const
{
    if (const auto unlock = FindRoutine(GetHandleProcs(), &HandleProcs::unlock))
        unlock(handle);
}

void CLumenoPlugin::RecoverHandleSpace(int32_t size) const
{
    if (const auto recover = FindRoutine(GetHandleProcs(), &HandleProcs::recoverSpace))
        recover(size);
}

BufferId CLumenoPlugin::AllocateBuffer(int32_t size) const
{
    const auto allocate = FindRoutine(GetBufferProcs(), &BufferProcs::allocate);
    BufferId buffer = nullptr;
    // The host's own code is thrown if it reports one. The test below covers the other two cases,
    // no routine and success without a buffer, so the result is never null.
    if (allocate)
        ThrowIfFailed(allocate(size, &buffer));
    if (!buffer)
        throw CLumenoError(kOutOfMemory);
    return buffer;
}

char* CLumenoPlugin::LockBuffer(BufferId buffer, bool moveHigh) const
{
    const auto lock = FindRoutine(GetBufferProcs(), &BufferProcs::lock);
    return lock ? lock(buffer, moveHigh) : nullptr;
}

void CLumenoPlugin::UnlockBuffer(BufferId buffer) const
{
    if (const auto unlock = FindRoutine(GetBufferProcs(), &BufferProcs::unlock))
        unlock(buffer);
}

void CLumenoPlugin::FreeBuffer(BufferId buffer) const
{
    const auto free = FindRoutine(GetBufferProcs(), &BufferProcs::free);
    if (buffer && free)
        free(buffer);
}

int32_t CLumenoPlugin::GetBufferSpace() const
{
    const auto space = FindRoutine(GetBufferProcs(), &BufferProcs::space);
    return space ? space() : 0;
}

int16_t CLumenoPlugin::CountResources(FourCharCode type) const
{
    const auto count = FindRoutine(GetResourceProcs(), &ResourceProcs::count);
    return count ? count(type) : 0;
}

Handle CLumenoPlugin::GetResource(FourCharCode type, int16_t index) const
{
    const auto get = FindRoutine(GetResourceProcs(), &ResourceProcs::get);
    return get ? get(type, index) : nullptr;
}

void CLumenoPlugin::DeleteResource(FourCharCode type, int16_t index) const
{
    if (const auto remove = FindRoutine(GetResourceProcs(), &ResourceProcs::remove))
        remove(type, index);
}

void CLumenoPlugin::AddResource(FourCharCode type, Handle data) const
{
    if (const auto add = FindRoutine(GetResourceProcs(), &ResourceProcs::add))
        ThrowIfFailed(add(type, data));
}

std::optional<intptr_t> CLumenoPlugin::GetProperty(FourCharCode signature, FourCharCode key,
                                                   int32_t index) const
{
    const auto get = FindRoutine(GetPropertyProcs(), &PropertyProcs::get);
    intptr_t value = 0;
    Handle complex = nullptr;
    const bool isKnown = get && get(signature, key, index, &value, &complex) == kNoError;
    // The host may fill in a handle even when a plain number was wanted. Nobody else would see it,
    // so it is disposed of here, whether or not the call succeeded.
    DisposeHandle(complex);
    return isKnown ? std::optional(value) : std::nullopt;
}

Handle CLumenoPlugin::GetComplexProperty(FourCharCode signature, FourCharCode key, int32_t index) const
{
    const auto get = FindRoutine(GetPropertyProcs(), &PropertyProcs::get);
    intptr_t simple = 0;
    Handle value = nullptr;
    // A property that holds a plain number succeeds with a null handle, so to the caller it looks
    // like an unknown one.
    if (get && get(signature, key, index, &simple, &value) == kNoError)
        return value;
    // A handle left behind by a failed call isn't passed on and would otherwise be lost.
    DisposeHandle(value);
    return nullptr;
}

void CLumenoPlugin::SetProperty(FourCharCode signature, FourCharCode key, int32_t index, intptr_t value) const
{
    // The host's result is dropped here and in SetComplexProperty, so a refused value goes
    // unnoticed, unlike a failure in AddResource.
    if (const auto set = FindRoutine(GetPropertyProcs(), &PropertyProcs::set))
        set(signature, key, index, value, nullptr);
}

void CLumenoPlugin::SetComplexProperty(FourCharCode signature, FourCharCode key, int32_t index,
                                       Handle value) const
{
    if (const auto set = FindRoutine(GetPropertyProcs(), &PropertyProcs::set))
        set(signature, key, index, 0, value);
}

// ---- the host ------------------------------------------------------------------------------------------

bool CLumenoPlugin::IsSecondEdition()
{
    const auto* help = GetHelpSuite2();
    return help && help->isSecondEdition && help->isSecondEdition();
}

FourCharCode CLumenoPlugin::FindHostSignature()
{
    const FourCharCode signature = GetHostSignatureField();
    // This signature leads to a second question, whose answer replaces it. FindHostVersion
    // therefore looks at the record's field again to recognise the case.
    if (signature == "ZRWg"_4cc)
        return static_cast<FourCharCode>(GetProperty("ZRWg"_4cc, "ZRWk"_4cc).value_or(signature));
    // The second edition can't be told by these three values, so the help suite decides. For any
    // other signature the suite isn't asked.
    const bool mayBeSecond = signature == kHostSignature || signature == 0 || signature == "????"_4cc;
    return mayBeSecond && IsSecondEdition() ? "QVNR"_4cc : signature;
}

FourCharCode CLumenoPlugin::GetHostSignature()
{
    // Zero stands for not asked yet, so a host whose signature really is zero is asked again on
    // every call.
    if (!m_hostSignature)
        m_hostSignature = FindHostSignature();
    return m_hostSignature;
}

int32_t CLumenoPlugin::FindHostVersion()
{
    const FourCharCode signature = GetHostSignature();
    if (signature == "ZRWf"_4cc)
        return static_cast<int32_t>(GetProperty("ZRWf"_4cc, "vers"_4cc).value_or(0x10000));
    // The field is tested instead of the signature, which FindHostSignature may have replaced by
    // the answer to "ZRWk".
    if (GetHostSignatureField() == "ZRWg"_4cc)
        return static_cast<int32_t>(GetProperty("ZRWg"_4cc, "ZRWv"_4cc).value_or(0x100));
    const bool isSecond = signature == "QVNR"_4cc;
    if (signature != kHostSignature && !isSecond)
        return 0x100;
    if (const auto packed = GetProperty(kHostSignature, "vers"_4cc)) {
        const auto version = static_cast<uint32_t>(*packed);
        // Packs major, minor and fix into one number, with four bits each for the last two.
        // 0x000D0102 becomes 0xD00, 0x10 and 2, together 0xD12. Only the low four bits of minor
        // and fix survive, so a minor of 0x12 would count as 2.
        return static_cast<int32_t>((version >> 16) << 8 | (version >> 8 & 15) << 4 | (version & 15));
    }
    // A host that doesn't tell its version is judged by its record: 32-bit sizes point to the
    // later of two versions.
    if (isSecond)
        return HasBigDocument() ? 0x300 : 0x200;
    return HasBigDocument() ? 0x800 : 0x700;
}

int32_t CLumenoPlugin::GetHostVersion()
{
    if (!m_hostVersion)
        m_hostVersion = FindHostVersion();
    return m_hostVersion;
}

int32_t CLumenoPlugin::GetTileSize() const
{
    return static_cast<int32_t>(GetProperty(kHostSignature, "TSiz"_4cc).value_or(16384));
}

void* CLumenoPlugin::GetHostWindow() noexcept
{
    // The method is noexcept, so an exception from acquiring the suite would end the program. It
    // counts as having no window instead.
    try {
        const auto* platform = GetPlatformData();
        if (platform && platform->window)
            return platform->window;
        const auto* hooks = GetUIHooksSuite4();
        return hooks && hooks->getMainWindow ? hooks->getMainWindow() : nullptr;
    } catch (...) {
        return nullptr;
    }
}

std::optional<std::string> CLumenoPlugin::GetPropertyContent(FourCharCode key, int32_t index) const
{
    const Handle handle = GetComplexProperty(kHostSignature, key, index);
    if (!handle)
        return std::nullopt;
    // Releases the handle on every way out, also when copying the content throws. The members must
    // stay in the order of the braces below. The destructor runs after the returned string is
    // built, so the content is still locked while it is copied.
    struct Disposer {
        ~Disposer()
        {
            plugin.UnlockHandle(handle);
            plugin.DisposeHandle(handle);
        }
        const CLumenoPlugin& plugin;
        Handle handle;
    } disposer{*this, handle};
    const char* content = LockHandle(handle, false);
    // The size comes from the handle, so zeros inside the content are kept. Empty content gives an
    // empty string, which differs from no value.
    return content ? std::optional(std::string(content, GetHandleSize(handle))) : std::nullopt;
}

bool CLumenoPlugin::GetHostScratchVolumes(std::vector<CString>& folders) const
{
    const size_t countBefore = folders.size();
    const intptr_t count = GetProperty(kHostSignature, "nusv"_4cc).value_or(0);
    for (int32_t index = 0; index < count; ++index) {
        // A volume whose path can't be read is skipped, so fewer folders than the count may be
        // added. Folders already in the list stay and don't affect the answer.
        if (const auto path = GetPropertyContent("svlp"_4cc, index))
            folders.push_back(WideTextIn(*path));
    }
    return folders.size() > countBefore;
}

CString CLumenoPlugin::GetDocumentTitle() const
{
    // Both names arrive in handles, so the handle routines are checked along with the property
    // routines.
    if (!HasPropertyProcs())
        return {};
    if (const auto name = GetPropertyContent("unnm"_4cc))
        return WideTextIn(*name);
    // The fallback is in the system's ANSI code page, so characters outside it can't appear; hence
    // the wide name is asked for first.
    const auto name = GetPropertyContent("titl"_4cc);
    return name ? CString().AssignMultiByteCString(name->c_str(), CP_ACP) : CString();
}

CString CLumenoPlugin::GetDocumentBaseName() const
{
    CString name;
    CString extension;
    GetDocumentTitle().SplitExtension(name, extension, true);
    return name;
}

void CLumenoPlugin::SetHostWatch(bool on) const
{
    const auto* procs = GetPropertyProcs();
    if (procs && procs->set)
        procs->set(kHostSignature, "wtch"_4cc, 0, on, nullptr);
}

void CLumenoPlugin::QueryHostDpiMode(const PropertyProcs* procs)
{
    // Nothing is fixed on these early returns, so a later call with a usable table can still
    // settle the mode.
    if (m_isDpiModeFixed || !UsesHostUiScale() || !procs || !procs->get)
        return;
    if (!AlwaysAskHostUiScale() && !IsTallestMonitorOver1080())
        return;
    const auto answer = AskHost(procs, "HDPI"_4cc);
    // No answer counts like 1. Values other than 1 and 2 leave the scale to the system.
    const DpiMode mode = !answer || *answer == 1 ? DpiMode::Unscaled
                         : *answer == 2          ? DpiMode::Double
                                                 : DpiMode::System;
    // Set before the call below, so an object passes on a mode at most once, even if that call
    // throws.
    m_isDpiModeFixed = true;
    VelmarSDKWrapper::Get(mode);
}

void CLumenoPlugin::ReadHostUiProperties(const PropertyProcs* procs)
{
    // Each setting changes only if the host answers; otherwise the field keeps its value. Any
    // brightness other than 0, 1 or 3 is stored as 2, which is also the field's initial value.
    if (const auto brightness = AskHost(procs, "UIBR"_4cc)) {
        const bool isKnown = *brightness == 0 || *brightness == 1 || *brightness == 3;
        m_uiBrightness = isKnown ? static_cast<int32_t>(*brightness) : 2;
    }
    if (const auto setting = AskHost(procs, "HLCR"_4cc))
        m_hlcrSetting = *setting == 2;
    if (const auto setting = AskHost(procs, "LGTB"_4cc))
        m_lgtbSetting = *setting == 1;
    // The answer is in percent: 150 gives 1.5. Zero would make everything vanish, so it gives 1.
    if (const auto percent = AskHost(procs, "SUFZ"_4cc))
        m_uiScale = *percent ? static_cast<float>(*percent) / 100 : 1;
}

// ---- what the framework asks ---------------------------------------------------------------------------

void CLumenoPlugin::GetProcessName(CString& name) const
{
    name = "$$$/Velmar/Lumeno/Plugin/Process/Name=Lumeno Plugin";
}

const wchar_t* CLumenoPlugin::GetWindowClassName(uint32_t windowKind) const
{
    // Built on the first call and shared by all objects, since just a pointer is handed out and
    // the names must outlive the call.
    static const WindowClassNames names(L"QXPlugin");
    return names[windowKind];
}

FourCharCode CLumenoPlugin::GetWindowKindCode(uint32_t viewKind) const
{
    return KindCodeOf({"PiWi"_4cc, "PiVw"_4cc, "PiCo"_4cc, "PiRp"_4cc, "PiCb"_4cc}, viewKind);
}

bool CLumenoPlugin::LocalizeString(CString& text)
{
    const auto* strings = GetZStringSuite();
    const auto* dictionary = GetZStringDictionarySuite();
    // The dictionary needs both suites and the plug-in's reference. Once it is chosen its answer
    // is final, and the routines below aren't tried even if it fails.
    if (strings && dictionary)
        return LocalizeFromDictionary(*dictionary, *strings, GetPluginRef(), text);
    const auto* quorvane = GetQuorvaneSuite();
    const auto* utilities = GetUtilitiesSuite();
    if (utilities && utilities->localize)
        return LocalizeWith(utilities->localize, text);
    return quorvane && quorvane->localize && LocalizeWith(quorvane->localize, text);
}

HWND CLumenoPlugin::GetNativeOwner()
{
    const auto window = static_cast<HWND>(GetHostWindow());
    return window ? window : CProcess::GetNativeOwner();
}

bool CLumenoPlugin::GetHostUmuuFlag()
{
    // The optional tells a remembered false from a question not asked yet, so the host is asked
    // once in either case.
    if (!m_umuuFlag)
        m_umuuFlag = GetProperty(kHostSignature, "umuu"_4cc).value_or(0) != 0;
    return *m_umuuFlag;
}

bool CLumenoPlugin::ZoomsWithScrollWheel()
{
    return GetProperty(kHostSignature, "zScW"_4cc).value_or(0) != 0;
}

// ---- runs ----------------------------------------------------------------------------------------------

void CLumenoPlugin::RunAbout(AboutRecord* record)
{
    // Marks the about call for both hooks, which then do nothing. It is destroyed after Leave has
    // run, and also when Enter or DoAbout throws, so the mark can't outlast the call.
    struct AboutCall {
        explicit AboutCall(CLumenoPlugin& plugin)
            : plugin(plugin)
        {
            plugin.m_isAboutRunning = true;
        }
        ~AboutCall() { plugin.m_isAboutRunning = false; }
        CLumenoPlugin& plugin;
    } call(*this);

    m_aboutRecord = record;
    // Stands outside the try: if Enter itself throws, there is nothing for Leave to undo here.
    Enter();
    try {
        DoAbout();
    } catch (...) {
        Leave();
        throw;
    }
    Leave();
}

void CLumenoPlugin::ForgetHost()
{
    m_aboutRecord = nullptr;
    m_hostSignature = 0;
}

bool CLumenoPlugin::SplitMemoryBudget(uint32_t total, uint32_t& framework, uint32_t& plugin) const
{
    framework = total / 2;
    // The remainder, not a second half, so that nothing is lost: 101 is split into 50 and 51.
    plugin = total - framework;
    return true;
}

CLumenoPlugin::MemoryShares CLumenoPlugin::DivideMemory(uint32_t total) const
{
    MemoryShares shares;
    if (!SplitMemoryBudget(total, shares.framework, shares.plugin)) {
        throw CError(
            "$$$/Velmar/LumenoPlugin/Error/NotEnoughMemory=This plugin requires more memory than the "
            "host can currently supply.");
    }
    return shares;
}

void CLumenoPlugin::SetUpMemoryCache()
{
    constexpr uint64_t mega = 1024 * 1024;
    // Half of the physical memory, rounded up, but at least 32 and at most 512 megabytes. A
    // machine with 600 megabytes gives 300, one with 16 gigabytes gives 512.
    SetUpVirtualHeap(std::clamp((GetPhysicalMemory() + 1) / 2, 32 * mega, 512 * mega));
}

void CLumenoPlugin::SetUpVirtualHeap(uint64_t limit)
{
    auto* heap = CVirtualHeap::Instance();
    // The limit is renewed on every call, while the folders count just for the first
    // initialisation. If the host names no volumes, Init gets an empty list.
    heap->SetLimit(limit);
    if (heap->IsInitialised())
        return;
    std::vector<CString> folders;
    GetHostScratchVolumes(folders);
    heap->Init(folders);
}

void CLumenoPlugin::EnterHook()
{
    if (m_isAboutRunning)
        return;
    CProcess::EnterHook();
    // Tooltips stay on unless the host explicitly answers zero.
    CTip::EnableTips(GetProperty(kHostSignature, "tltp"_4cc).value_or(1) != 0);
    if (HidesHostPalettes()) {
        try {
            m_palettes.Hide(GetPaletteSuite(), GetHostWindow());
        } catch (...) {
            // Hiding may have failed halfway, so the palettes are shown again. Then the base
            // class's part is undone directly; this class's LeaveHook would also leave a plug-in
            // state that hasn't been entered yet.
            m_palettes.Show(GetPaletteSuite());
            CProcess::LeaveHook();
            throw;
        }
    }
    const auto [kind, index, callback] = GetViewInfoCallback();
    if (callback && GetPluginStateSuite())
        GetPluginStateSuite()->enter(GetPluginRef(), 1, kind, index, callback);
}

void CLumenoPlugin::LeaveHook()
{
    if (m_isAboutRunning)
        return;
    // Asks what was really hidden, not HidesHostPalettes, whose answer could have changed during
    // the run.
    if (m_palettes.AreHidden())
        m_palettes.Show(GetPaletteSuite());
    // The same condition as on entering. An override of GetViewInfoCallback has to give a callback
    // in both hooks or in neither, or the host's enter and leave don't pair up.
    if (GetViewInfoCallback().callback && GetPluginStateSuite())
        GetPluginStateSuite()->leave(GetPluginRef());
    // Last, because the base class was entered first.
    CProcess::LeaveHook();
}

}  // namespace Velmar
