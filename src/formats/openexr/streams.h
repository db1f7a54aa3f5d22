#pragma once
// The open document's file as the OpenEXR library reads and writes it.

#include "formats/common/file.h"

#include <ImfIO.h>

namespace OpenEXR {

class QXInputStream : public Imf::IStream {
public:
    QXInputStream()
        : IStream("none")
    {
    }
    bool Open(FormatRecord& record) { return m_file.OpenForReading(record); }
    int64_t Size() const { return m_file.Size(); }
    // Up to the file's end; answers how many bytes there were, -1 after an error.
    int64_t ReadAt(uint64_t position, void* bytes, uint64_t count);

    // All bytes, or an exception. False after the file's last byte.
    bool read(char* bytes, int count) override;
    uint64_t tellg() override { return m_file.Position(); }
    void seekg(uint64_t position) override;

private:
    Project::HostFile m_file;
};

class QXOutputStream : public Imf::OStream {
public:
    QXOutputStream()
        : OStream("none")
    {
    }
    bool Open(FormatRecord& record) { return m_file.OpenForWriting(record); }
    // The first error of all that has been written, also of what the library has kept to itself.
    ResultCode Close() { return m_file.Close(); }
    // At last the library writes where each block starts, and 0 for one that it couldn't compress.
    bool HasLastBlock() const { return m_lastNumber != 0; }

    void write(const char* bytes, int count) override;
    uint64_t tellp() override { return m_file.Position(); }
    void seekp(uint64_t position) override { m_file.Seek(static_cast<int64_t>(position)); }

private:
    Project::HostFile m_file;
    uint64_t m_lastNumber = 0;
};

}  // namespace OpenEXR
