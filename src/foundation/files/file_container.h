#pragma once

#include "foundation/files/file_port.h"
#include "foundation/stream/container.h"

#include <memory>

namespace Velmar {

// A file as a container: typed values in either byte order.
class CFileContainer : public CContainer {
public:
    CFileContainer(const CVolEntry& entry, OpenMode mode);
    explicit CFileContainer(CFilePort& port);  // it stays the caller's, and has to outlive the container

    void Flush() override { m_port.Flush(); }

protected:
    void DoSetSize(uint64_t size) override { m_port.SetSize(size); }
    void DoSetPosition(uint64_t position) override { m_port.SetReadPosition(position); }
    void DoRead(void* destination, uint64_t count) override;
    void DoWrite(const void* source, uint64_t count) override;

private:
    explicit CFileContainer(std::unique_ptr<CFilePort> port);

    std::unique_ptr<CFilePort> m_owned;
    CFilePort& m_port;
};

}  // namespace Velmar
