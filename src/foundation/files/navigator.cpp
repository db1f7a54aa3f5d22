#include "foundation/files/navigator.h"

#include "foundation/error/reporter.h"
#include "foundation/files/path_block.h"
#include "foundation/run/executable.h"
#include "foundation/run/modality.h"
#include "foundation/start/activation_context.h"
#include "foundation/start/library_entry.h"

#include <commdlg.h>
#include <cwchar>

namespace Velmar {

namespace {

constexpr DWORD kPathRoom = 4096;

// What the dialog shows of a file type; empty when it leaves the type out.
std::wstring BuildFilterItem(const CFileTypeList& types)
{
    const std::wstring description = CString(types.GetDescription()).Localize().GetWString();
    if (description.empty() || types.GetExtensions().empty())
        return {};
    std::wstring item = description + L'\0';
    const wchar_t* separator = L"*.";
    for (const FourCharCode extension : types.GetExtensions()) {
        item += separator + CodeToText(extension).GetWString();
        separator = L";*.";
    }
    return item + L'\0';
}

const wchar_t* OrNull(const std::wstring& text)
{
    return text.empty() ? nullptr : text.c_str();
}

}  // namespace

void CNavigator::SetTitle(const CString& title)
{
    m_title = title;
    m_title.Localize();
}

std::wstring CNavigator::BuildFilterW() const
{
    std::wstring filter;
    for (const CFileTypeList& types : m_fileTypes)
        filter += BuildFilterItem(types);
    return filter + (filter.empty() ? std::wstring(2, L'\0') : std::wstring(1, L'\0'));
}

bool CNavigator::ShowDialog(int(WINAPI* show)(OPENFILENAMEW*), OPENFILENAMEW& request,
                            std::wstring& path) const
{
    const std::wstring filter = BuildFilterW();
    const std::wstring title = m_title.GetWString();
    path.resize(std::min<size_t>(path.size(), kPathRoom - 1));
    path.resize(kPathRoom);
    request.lStructSize = sizeof(request);
    request.hwndOwner = m_owner ? m_owner->GetNativeOwner() : nullptr;
    request.lpstrFilter = filter.c_str();
    request.lpstrFile = path.data();
    request.nMaxFile = kPathRoom;
    request.lpstrInitialDir = OrNull(m_defaultFolder.GetPathBlock());
    request.lpstrTitle = OrNull(title);
    const CActivationContext manifest;
    if (!show(&request))
        return false;
    path.resize(std::wcslen(path.c_str()));
    ToBackslashes(path);
    return true;
}

bool COpenFile::Run(CFile& file)
{
    OPENFILENAMEW request = {};
    request.Flags = OFN_EXPLORER | OFN_FILEMUSTEXIST | OFN_PATHMUSTEXIST | OFN_HIDEREADONLY;
    std::wstring path;
    if (!ShowDialog(GetOpenFileNameW, request, path))
        return false;
    file.SetPathBlock(path);
    return true;
}

void CSaveFile::SetNoReplacePrompt(bool noPrompt)
{
    m_flags = noPrompt ? m_flags | kNoReplacePrompt : m_flags & ~kNoReplacePrompt;
}

// Counted from 1, among those that the dialog shows; 0 for none.
uint32_t CSaveFile::FindFilter(const CFileTypeList& types) const
{
    uint32_t index = 0;
    for (const CFileTypeList& shown : m_fileTypes) {
        if (BuildFilterItem(shown).empty())
            continue;
        ++index;
        if (types.MatchesType(shown.GetFirstType()) && types.MatchesExtension(shown.GetFirstExtension()))
            return index;
    }
    return 0;
}

// The system adds it to a name that is typed without one.
CString CSaveFile::FindDefaultExtension(const CString& name) const
{
    const CString extension = name.GetExtension();
    return CodeToText(extension.IsNotEmpty() ? TextToCode(extension, false)
                                             : m_fileTypes.front().GetFirstExtension());
}

bool CSaveFile::Run(const CFileTypeList& types, CDirectory& folder, CString& name, Callback callback)
{
    if (m_fileTypes.empty())
        AddFileType(types);
    m_callback = std::move(callback);

    OPENFILENAMEW request = {};
    request.Flags = OFN_ENABLESIZING | OFN_NOREADONLYRETURN | OFN_PATHMUSTEXIST | OFN_HIDEREADONLY;
    if (!(m_flags & kNoReplacePrompt))
        request.Flags |= OFN_OVERWRITEPROMPT;
    request.nFilterIndex = FindFilter(types);
    const std::wstring extension = FindDefaultExtension(name).GetWString();
    request.lpstrDefExt = OrNull(extension);
    if (m_callback && m_template != 0 && !AddTemplate(request))
        return false;

    std::wstring path = name.GetWString();
    if (!ShowDialog(GetSaveFileNameW, request, path) || request.nFileOffset == 0)
        return false;
    name = path.substr(request.nFileOffset);
    path.resize(request.nFileOffset);
    EnsureTrailingBackslash(path);
    folder.SetPathBlock(path);
    return true;
}

// False when there is no such template.
bool CSaveFile::AddTemplate(OPENFILENAMEW& request)
{
    const HINSTANCE module = GetModuleInstance();
    const HRSRC resource = FindResourceW(module, MAKEINTRESOURCEW(m_template), RT_DIALOG);
    if (!resource)
        return false;
    request.hInstance = static_cast<HINSTANCE>(LoadResource(module, resource));
    request.lpfnHook = HandleDialogMessage;
    request.lCustData = reinterpret_cast<LPARAM>(this);
    request.Flags |= OFN_EXPLORER | OFN_ENABLETEMPLATEHANDLE | OFN_ENABLEHOOK;
    return true;
}

UINT_PTR CSaveFile::HandleDialogMessage(HWND dialog, UINT message, WPARAM wParam, LPARAM lParam)
{
    if (message == WM_INITDIALOG)
        SetWindowLongPtrW(dialog, DWLP_USER, reinterpret_cast<OPENFILENAMEW*>(lParam)->lCustData);
    if (const auto chooser = reinterpret_cast<CSaveFile*>(GetWindowLongPtrW(dialog, DWLP_USER)))
        ReportExceptions([&] { chooser->HandleDialogNotify(dialog, message, wParam, lParam); });
    return 0;
}

void CSaveFile::HandleDialogNotify(HWND dialog, UINT message, WPARAM, LPARAM lParam)
{
    if (message == WM_NOTIFY && reinterpret_cast<const NMHDR*>(lParam)->code == CDN_INITDONE)
        m_callback(dialog, *this);
}

bool CExternalNavigator::s_isOpen;

CExternalNavigator::CExternalNavigator()
    : CNavigator(CExecutable::GetCurrent())
{
    BeginModal();
    s_isOpen = true;
}

CExternalNavigator::~CExternalNavigator()
{
    s_isOpen = false;
    EndModal();
}

}  // namespace Velmar
