#pragma once

#include "foundation/files/entries.h"

namespace Velmar {

// A name in a folder. Nothing need be there; what it could become then stands in the state.
class CFolderItem {
public:
    enum State : uint32_t { kMayBeBoth = 0, kNoFile = 1, kNoFolder = 2 };

    CFolderItem() = default;
    explicit CFolderItem(const CVolEntry& entry);
    CFolderItem(const CDirectory& folder, const CString& name);
    explicit CFolderItem(const CString& path);  // empty unless the folder is there

    const CDirectory& GetFolder() const { return m_folder; }
    const CString& GetName() const { return m_name; }
    CString GetBaseName() const;
    CString GetExtension() const;  // without the period
    CString GetPath() const;

    void SetState(uint32_t state) { m_state = state; }
    bool IsDirectory() const;
    bool IsFile() const;

private:
    CVolEntry FindEntry() const;

    CDirectory m_folder;
    CString m_name;
    uint32_t m_state = kMayBeBoth;
};

}  // namespace Velmar
