#pragma once
// File choosers: the system's dialogs in which the user picks a file to open or a place to save one. Build
// one, give it its file types, run it. Texts may be localisation keys.

#include "foundation/base/platform.h"
#include "foundation/files/entries.h"
#include "foundation/files/file_types.h"

#include <functional>
#include <string>
#include <vector>

struct tagOFNW;  // OPENFILENAMEW; its header brings more macros

namespace Velmar {

class CMessenger;

class CNavigator {
public:
    enum Flag : uint32_t { kNoReplacePrompt = 0x20 };

    // The dialog belongs to the owner's window. Null: to none.
    explicit CNavigator(CMessenger* owner, uint32_t flags = 0)
        : m_owner(owner)
        , m_flags(flags)
    {
    }
    virtual ~CNavigator() = default;

    void AddFileType(const CFileTypeList& types) { m_fileTypes.push_back(types); }
    const CFileTypeList& GetFileTypeList(size_t index) const { return m_fileTypes[index]; }
    void ClearFileTypes() { m_fileTypes.clear(); }

    void SetTitle(const CString& title);  // an empty one gives the system's
    void SetDefaultFolder(const CVolEntry& folder) { m_defaultFolder = CDirectory(folder); }
    void ClearDefaultFolder() { m_defaultFolder = CDirectory(); }

    // The file types as the system's dialog takes them: pairs of a description and its patterns, each
    // terminated. A type without a description or an extension isn't among them.
    std::wstring BuildFilterW() const;

protected:
    // Shows the dialog with what all choosers have in common. The path is the proposal and then the answer.
    // False when the user gives up, or when the system refuses.
    bool ShowDialog(int(WINAPI* show)(tagOFNW*), tagOFNW& request, std::wstring& path) const;

    std::vector<CFileTypeList> m_fileTypes;
    CMessenger* m_owner;
    uint32_t m_flags;

private:
    CString m_title;
    CDirectory m_defaultFolder;
};

class COpenFile : public CNavigator {
public:
    using CNavigator::CNavigator;

    // True, and the file, when the user has chosen one.
    bool Run(CFile& file);
};

class CSaveFile : public CNavigator {
public:
    using CNavigator::CNavigator;

    // Called when the dialog is ready, with the window that holds the additional controls.
    using Callback = std::function<void(HWND dialog, CSaveFile& chooser)>;

    void SetNoReplacePrompt(bool noPrompt);
    // A dialog template in the module's resources whose controls are added to the dialog of a run with a
    // callback.
    void SetTemplate(uint16_t resource) { m_template = resource; }

    // Proposes the name. True when the user has chosen a folder and a name, which need not be there yet. The
    // types tell which of the chooser's file types is preselected; without any, they are the chooser's.
    bool Run(const CFileTypeList& types, CDirectory& folder, CString& name, Callback callback = {});

protected:
    // Every message of the window that holds the additional controls, from WM_INITDIALOG on. The dialog
    // handles them, too. An override passes them on to this, which calls the callback when all is ready.
    virtual void HandleDialogNotify(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

private:
    static UINT_PTR CALLBACK HandleDialogMessage(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam);

    uint32_t FindFilter(const CFileTypeList& types) const;
    CString FindDefaultExtension(const CString& name) const;
    bool AddTemplate(tagOFNW& request);

    Callback m_callback;
    uint16_t m_template = 0;
};

// While one of these exists, a file chooser of somebody else's is up.
class CExternalNavigator : public CNavigator {
public:
    CExternalNavigator();
    ~CExternalNavigator() override;

    static bool IsOpen() { return s_isOpen; }

private:
    static bool s_isOpen;
};

}  // namespace Velmar
