#include "formats/openexr/streams.h"

#include <Iex.h>

#include <algorithm>
#include <cstring>

namespace OpenEXR {

// The library looks for the rows of an incomplete file beyond its end. That is no error of the file's, which
// would stay.
bool QXInputStream::read(char* bytes, int count)
{
    if (count < 0 || count > m_file.Left() || m_file.Read(bytes, count))
        throw Iex::IoExc("the file can't be read");
    return m_file.Left() > 0;
}

void QXInputStream::seekg(uint64_t position)
{
    m_file.Seek(static_cast<int64_t>(std::min<uint64_t>(position, m_file.Size())));
}

int64_t QXInputStream::ReadAt(uint64_t position, void* bytes, uint64_t count)
{
    seekg(position);
    const auto available = static_cast<int64_t>(std::min<uint64_t>(count, m_file.Left()));
    return m_file.Read(bytes, available) ? -1 : available;
}

void QXOutputStream::write(const char* bytes, int count)
{
    if (m_file.Write(bytes, count))
        throw Iex::IoExc("the file can't be written");
    if (count == sizeof(m_lastNumber))
        std::memcpy(&m_lastNumber, bytes, sizeof(m_lastNumber));
}

}  // namespace OpenEXR
