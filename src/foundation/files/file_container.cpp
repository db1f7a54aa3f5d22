#include "foundation/files/file_container.h"

namespace Velmar {

CFileContainer::CFileContainer(const CVolEntry& entry, OpenMode mode)
    : CFileContainer(std::make_unique<CFilePort>(entry, mode))
{
}

CFileContainer::CFileContainer(std::unique_ptr<CFilePort> port)
    : CFileContainer(*port)
{
    m_owned = std::move(port);
}

CFileContainer::CFileContainer(CFilePort& port)
    : CContainer(port.GetSize())
    , m_port(port)
{
    m_port.SetReadPosition(0);
}

void CFileContainer::DoRead(void* destination, uint64_t count)
{
    m_port.SetReadPosition(GetPosition());
    // Somebody may have cut the file since.
    if (m_port.ReadUpTo(destination, count) != count)
        ThrowEndOfData();
}

void CFileContainer::DoWrite(const void* source, uint64_t count)
{
    m_port.WriteAt(source, count, GetPosition());
}

}  // namespace Velmar
