#pragma once
// The memory that the host lends to a plug-in: buffers, which are locked before use, and handles.

#include "host/suites.h"
#include "standin/host/guarded_block.h"

#include <list>

struct HostBuffer {
    StandIn::GuardedBlock block;
    int32_t locks = 0;
};

namespace StandIn {

class Memory {
public:
    // Buffers are lent up to the limit; handles come on top.
    void Start(int64_t limit)
    {
        m_limit = limit;
        m_mostLent = m_lent;
    }
    int64_t Space() const { return m_limit - m_lent; }
    int64_t MostLent() const { return m_mostLent; }  // at one time since the start

    BufferId NewBuffer(int64_t size);  // null when there is no space
    bool FreeBuffer(BufferId buffer);  // false when there is no such buffer
    HostBuffer* FindBuffer(const char* data);
    bool IsBuffer(BufferId buffer) const;

    Handle NewHandle(int64_t size);  // null when there is no memory
    Handle NewHandle(const void* data, size_t size);
    bool FreeHandle(Handle handle);  // false when there is no such handle
    bool IsHandle(Handle handle) const;
    void Keep(Handle handle);              // the host does, so it isn't left open
    GuardedBlock& BlockOf(Handle handle);  // of a handle that there is

    bool IsIntact() const;
    int32_t BufferCount() const { return static_cast<int32_t>(m_buffers.size()); }
    int32_t HandleCount() const;  // without those that the host keeps

private:
    // The master pointer stands first, so that a handle is the record's address.
    struct HandleRecord {
        char* data;
        GuardedBlock block;
        bool isKept = false;
    };

    std::list<HostBuffer> m_buffers;
    std::list<HandleRecord> m_handles;
    int64_t m_limit = 0;
    int64_t m_lent = 0;
    int64_t m_mostLent = 0;
};

BufferProcs* TheBufferProcs();
HandleProcs* TheHandleProcs();
const BufferSuite* TheBufferSuite();

}  // namespace StandIn
