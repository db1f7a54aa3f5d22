/*
 * Carries calls to the plug-in's main and runs its dialog together with the preferences. RunDialog
 * loads the preferences first and gives the last window state to the maker; RunOpenDialog then
 * shows the dialog, runs it and saves. They share the record in m_preferences, which starts with
 * defaults, is filled from the stored blob and is written back after a dialog that ends without an
 * exception.
 */
#include "host/frame/plugin_frame.h"

#include "foundation/files/entries.h"
#include "host/bridge/lumeno_error.h"
#include "host/bridge/lumeno_export.h"
#include "host/bridge/lumeno_filter.h"
#include "host/bridge/lumeno_format.h"

namespace Project {

using Velmar::CDirectory;
using Velmar::CLumenoError;
using Velmar::CMemoryContainer;
using Velmar::CProcess;

namespace {
constexpr uint64_t kBlobGranularity = 4096;
constexpr const char* kPreferenceValueName = "$$$/VelmarFilter/Prefs/RegName=Preferences";
}  // namespace

template <typename Bridge>
void PPluginFrame<Bridge>::CallSelector(int16_t selector)
{
    // A main that writes no result counts as successful.
    ResultCode result = kNoError;
    CallMain(selector, this->GetRecord(), this->GetDataWord(), &result);
    if (const ResultCode answer = AnswerFor(selector, result))
        throw CLumenoError(answer);
}

template <typename Bridge>
bool PPluginFrame<Bridge>::RunDialog(const DialogMaker& makeDialog)
{
    // Refers into m_preferences, which RunOpenDialog also uses without loading it. The record
    // therefore has to stay until the dialog is closed.
    const Velmar::CWindowState& lastState = GetPreferences().windowState;
    this->Enter();
    bool isAccepted = false;
    try {
        m_dialog = makeDialog(*this, lastState);
        isAccepted = RunOpenDialog();
    } catch (...) {
        // The dialog goes before Leave on this path, too, and the exception then travels on.
        m_dialog.reset();
        this->Leave();
        throw;
    }
    m_dialog.reset();
    this->Leave();
    return isAccepted;
}

template <typename Bridge>
HWND PPluginFrame<Bridge>::GetNativeOwner()
{
    const HWND window = m_dialog ? m_dialog->GetExecutable().GetNativeWindow() : nullptr;
    // A dialog whose window is null falls back to the bridge's owner, as when no dialog is open.
    return window ? window : Bridge::GetNativeOwner();
}

template <typename Bridge>
bool PPluginFrame<Bridge>::RunOpenDialog()
{
    m_dialog->PlaceAndShow();
    auto& executable = m_dialog->GetExecutable();
    if (executable.IsTargetable() && !executable.IsTarget())
        executable.BecomeTarget(false);
    executable.Run();
    // The window state and the answer have to be taken while the dialog still exists.
    m_dialog->CopyWindowState(m_preferences->windowState);
    const bool isAccepted = m_dialog->IsAccepted();
    m_dialog.reset();  // puts back what the user hasn't accepted, before a format stores its last choice
    // Also done when the dialog wasn't accepted, so the window's place is remembered.
    SavePreferences();
    return isAccepted;
}

template <typename Bridge>
PreferenceRecord& PPluginFrame<Bridge>::GetPreferences()
{
    if (m_preferences)
        return *m_preferences;
    // LoadPreferences fills this record in place, so the defaults must stand first. They remain
    // for whatever the blob doesn't hold.
    m_preferences = MakePreferences();
    if (AreDefaultPreferencesAskedFor())
        return *m_preferences;
    try {
        LoadPreferences();
    } catch (...) {
        // What can't be read counts as never written.
        m_preferences = MakePreferences();
    }
    return *m_preferences;
}

template <typename Bridge>
std::unique_ptr<PreferenceRecord> PPluginFrame<Bridge>::MakePreferences() const
{
    auto preferences = std::make_unique<PreferenceRecord>();
    preferences->settings = MakeSettings();
    return preferences;
}

// All plug-ins of a release of the host share a folder.
template <typename Bridge>
CDirectory PPluginFrame<Bridge>::GetPreferencesFolder() const
{
    CDirectory folder = CProcess::GetPreferencesFolder();
    // Each folder is the parent of the next, so the order of the list is the nesting.
    for (const char* name : {"$$$/private/Prefs/Directory/Tarvik=Tarvik",
                             "$$$/private/Prefs/Directory/SubDir=Tarvik Lumeno 2024",
                             "$$$/private/Prefs/Directory/Lumeno=Tarvik Lumeno 2024 Settings"})
        folder = CDirectory(folder, name, true);
    return folder;
}

template <typename Bridge>
void PPluginFrame<Bridge>::LoadPreferences()
{
    CString registryPath;
    CString fileName;
    GetPreferenceNames(registryPath, fileName);
    CMemoryContainer blob(kBlobGranularity);
    if (!this->ReadPreferences(registryPath, kPreferenceValueName, fileName, blob,
                               CProcess::kPreferences_File))
        return;
    // Ends behind the blob's closing zero, where the plug-in's own chunk starts.
    ReadPreferenceBlob(*m_preferences, blob);
    ReadExtraPreferences(blob);
}

template <typename Bridge>
void PPluginFrame<Bridge>::SavePreferences()
{
    CString registryPath;
    CString fileName;
    GetPreferenceNames(registryPath, fileName);
    CMemoryContainer blob(kBlobGranularity);
    WritePreferenceBlob(*m_preferences, blob);
    // Has to follow the blob, whose writing leaves the position at its end.
    WriteExtraPreferences(blob);
    this->WritePreferences(registryPath, kPreferenceValueName, fileName, blob, CProcess::kPreferences_File);
}

template class PPluginFrame<Velmar::CLumenoFilter>;
template class PPluginFrame<Velmar::CLumenoFormat>;
template class PPluginFrame<Velmar::CLumenoExport>;

}  // namespace Project
