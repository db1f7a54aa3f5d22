#pragma once
// What the frames of filters, formats and exports have in common: the way to the plug-in's main, its dialog
// and its preferences.

#include "host/frame/dialog.h"
#include "host/frame/preferences.h"
#include "host/records.h"

#include <memory>

namespace Velmar {
class CDirectory;
class CString;
}  // namespace Velmar

namespace Project {

using Velmar::CString;

template <typename Bridge>
class PPluginFrame : public Bridge {
public:
    // Shows a dialog until the user closes it. True when he has accepted it. The preferences are written in
    // any case.
    bool RunDialog(const DialogMaker& makeDialog);
    PFrameDialog* GetDialog() const { return m_dialog.get(); }  // the open one, or null

    // The dialog's, so that nobody can use the dialog behind an alert.
    HWND GetNativeOwner() override;

    // Loaded when first asked for, and the same until the object dies.
    PreferenceRecord& GetPreferences();
    // With their defaults.
    virtual std::unique_ptr<PSettings> MakeSettings() const { return std::make_unique<PSettings>(); }

    // Localisation keys: where in the registry, and in which file, the preferences are.
    virtual void GetPreferenceNames(CString& registryPath, CString& fileName) const = 0;
    // Hands the call on to the plug-in's main, unchanged.
    virtual void CallMain(int16_t selector, typename Bridge::RecordType* record, intptr_t* data,
                          ResultCode* result) = 0;

protected:
    void CallSelector(int16_t selector) override;
    // What the host gets to hear when the main has answered so.
    virtual ResultCode AnswerFor(int16_t /*selector*/, ResultCode result) const { return result; }

    bool UsesHostUiScale() const override { return true; }
    bool AlwaysAskHostUiScale() const override { return true; }

    Velmar::CDirectory GetPreferencesFolder() const override;
    // The next use loads them again, perhaps under other names.
    void ForgetPreferences() { m_preferences.reset(); }
    // The plug-in's own chunk behind the blob.
    virtual void ReadExtraPreferences(Velmar::CMemoryContainer& /*blob*/) {}
    virtual void WriteExtraPreferences(Velmar::CMemoryContainer& /*blob*/) {}

private:
    std::unique_ptr<PreferenceRecord> MakePreferences() const;
    void LoadPreferences();
    void SavePreferences();
    bool RunOpenDialog();

    std::unique_ptr<PreferenceRecord> m_preferences;
    std::unique_ptr<PFrameDialog> m_dialog;
};

}  // namespace Project
