#include "foundation/files/folder_item.h"

#include "foundation/files/path_block.h"

namespace Velmar {

CFolderItem::CFolderItem(const CVolEntry& entry)
    : CFolderItem(entry.GetParent(), entry.GetName())
{
}

CFolderItem::CFolderItem(const CDirectory& folder, const CString& name)
    : m_folder(folder)
    , m_name(name)
{
}

CFolderItem::CFolderItem(const CString& path)
{
    SplitPathAtSeparator(path, m_folder, m_name, false);
}

CString CFolderItem::GetBaseName() const
{
    return SplitFileName(m_name).base;
}

CString CFolderItem::GetExtension() const
{
    return SplitFileName(m_name).extension;
}

CString CFolderItem::GetPath() const
{
    return m_folder.GetChildPathBlock(m_name);
}

CVolEntry CFolderItem::FindEntry() const
{
    return m_folder.IsEmpty() ? CVolEntry() : CVolEntry::Find(m_folder, m_name);
}

bool CFolderItem::IsDirectory() const
{
    const CVolEntry entry = FindEntry();
    return entry.IsEmpty() ? !(m_state & kNoFolder) : entry.IsDirectory();
}

bool CFolderItem::IsFile() const
{
    const CVolEntry entry = FindEntry();
    return entry.IsEmpty() ? !(m_state & kNoFile) : entry.IsFile();
}

}  // namespace Velmar
