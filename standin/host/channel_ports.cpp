/*
 * Lets a plug-in read and write channels of pixels through ports, by way of a table of callbacks.
 * A port is the address of its entry in ChannelPorts, so an entry must not move while its port is
 * in use. Ports on a document's planes borrow the picture's samples and can only be read; those
 * that the plug-in creates own their memory and can be written. DocumentDescription adds the
 * borrowed ports, links them into a description for the plug-in and removes them at its end.
 */
#include "standin/host/channel_ports.h"

#include "foundation/base/vector_kernel.h"
#include "standin/host/host.h"

#include <algorithm>

namespace StandIn {

namespace {

bool Contains(const Rect32& outer, const Rect32& inner)
{
    return inner.top >= outer.top && inner.left >= outer.left && inner.bottom <= outer.bottom &&
           inner.right <= outer.right;
}

bool IsEmpty(const Rect32& rect)
{
    return rect.top >= rect.bottom || rect.left >= rect.right;
}

// Compares addresses only, so a port that was disposed of or made up is found out without being
// read. Callers must ask this before they look into the port.
bool IsKnown(ChannelPort port, const char* call)
{
    const bool known = TheHost().ports.Has(port);
    if (!known)
        TheHost().calls.Blame(std::string(call) + ": the host has no such port");
    return known;
}

// A port and the plug-in's memory hold the same kind of samples, and the memory is large enough where the
// host knows its size.
bool IsFit(const HostChannelPort& port, const Rect32& rect, const PixelMemory& memory, const char* call)
{
    // Counts the bits up to the end of the last sample. For 10 columns and 4 rows of packed 16-bit
    // samples that is 160 * 3 + 16 * 9 + 16 = 640 bits, or 80 bytes.
    const int64_t last = memory.bitOffset + int64_t{memory.rowBits} * (rect.bottom - rect.top - 1) +
                         int64_t{memory.columnBits} * (rect.right - rect.left - 1) + memory.depth;
    const HostBuffer* buffer = TheHost().memory.FindBuffer(static_cast<char*>(memory.data));
    // The offset must be whole bytes because the transfer adds it to a byte pointer.
    const bool fits = memory.depth == port.depth && memory.bitOffset >= 0 && memory.bitOffset % 8 == 0 &&
                      (!buffer || last <= static_cast<int64_t>(buffer->block.Size()) * 8);
    if (!fits)
        TheHost().calls.Blame(std::string(call) + ": the pixels don't fit into the memory");
    return fits;
}

// Where speed matters, the step between samples is known to the compiler.
template <int32_t step, typename Sample>
void CopyEvery(const Sample* from, Sample* to, int32_t count)
{
    RunVectorKernel([=]() VECTOR_KERNEL {
        for (int32_t i = 0; i < count; ++i)
            to[i] = from[i * step];
    });
}

template <typename Sample>
void CopyRow(const Sample* from, ptrdiff_t fromStep, Sample* to, ptrdiff_t toStep, int32_t count)
{
    // Steps of 3 and 4 occur when one channel of an interleaved picture is read into packed
    // memory.
    if (toStep == 1 && fromStep == 1)
        std::copy_n(from, count, to);
    else if (toStep == 1 && fromStep == 3)
        CopyEvery<3>(from, to, count);
    else if (toStep == 1 && fromStep == 4)
        CopyEvery<4>(from, to, count);
    else
        for (int32_t i = 0; i < count; ++i)
            to[i * toStep] = from[i * fromStep];
}

template <typename Sample>
void Transfer(const HostChannelPort& port, const Rect32& rect, const PixelMemory& memory, bool isReading)
{
    const int32_t columns = rect.right - rect.left;
    // The step is in samples, so columnBits has to be a multiple of the depth: 48 bits at a depth
    // of 16 make a step of 3.
    const ptrdiff_t columnStep = memory.columnBits / memory.depth;
    // A port's rows follow each other without padding. In a port of 3 planes, 100 columns wide
    // with its origin at 0, a row is 300 samples, and row 2, column 5 begins 2 * 300 + 3 * 5 = 615
    // samples in.
    const ptrdiff_t rowStep = static_cast<ptrdiff_t>(port.planes) * (port.bounds.right - port.bounds.left);
    Sample* pixels = reinterpret_cast<Sample*>(port.data) + (rect.top - port.bounds.top) * rowStep +
                     static_cast<ptrdiff_t>(port.planes) * (rect.left - port.bounds.left);
    char* bytes = static_cast<char*>(memory.data) + memory.bitOffset / 8;
    for (int32_t row = rect.top; row < rect.bottom; ++row) {
        Sample* const samples = reinterpret_cast<Sample*>(bytes);
        if (isReading)
            CopyRow(pixels, port.planes, samples, columnStep, columns);
        else
            CopyRow(samples, columnStep, pixels, port.planes, columns);
        pixels += rowStep;
        bytes += memory.rowBits / 8;
    }
}

int32_t Transfer(const char* call, ChannelPort port, const Rect32& rect, const PixelMemory& memory,
                 bool isReading)
{
    // The order counts: Enter comes first so that bad calls are counted too, and the port is
    // looked up before its bounds are read. An empty rectangle, or one beyond the bounds, is an
    // error but isn't blamed.
    if (TheHost().calls.Enter(call) || !IsKnown(port, call) || IsEmpty(rect) ||
        !Contains(port->bounds, rect) || !IsFit(*port, rect, memory, call))
        return kParameterError;
    if (port->depth == 8)
        Transfer<uint8_t>(*port, rect, memory, isReading);
    else if (port->depth == 16)
        Transfer<uint16_t>(*port, rect, memory, isReading);
    else
        Transfer<float>(*port, rect, memory, isReading);
    return kNoError;
}

int32_t GetDepth(ChannelPort port, int32_t, int32_t* depth)
{
    if (TheHost().calls.Enter("ChannelPortsSuite.getDepth") || !IsKnown(port, "getDepth"))
        return kParameterError;
    *depth = port->depth;
    return kNoError;
}

int32_t GetPixelBounds(ChannelPort port, int32_t, Rect32* bounds)
{
    if (TheHost().calls.Enter("ChannelPortsSuite.getPixelBounds") || !IsKnown(port, "getPixelBounds"))
        return kParameterError;
    *bounds = port->bounds;
    return kNoError;
}

// A port that borrows its samples reports an empty rectangle, as nothing in it may be written.
int32_t GetWriteLimits(ChannelPort port, int32_t, Rect32* limits)
{
    if (TheHost().calls.Enter("ChannelPortsSuite.getWriteLimits") || !IsKnown(port, "getWriteLimits"))
        return kParameterError;
    *limits = port->own ? port->bounds : Rect32{};
    return kNoError;
}

int32_t Read(ChannelPort port, int32_t level, Rect32* rect, const PixelMemory* memory)
{
    return level == 0 ? Transfer("ChannelPortsSuite.read", port, *rect, *memory, true) : kParameterError;
}

int32_t WriteBaseLevel(ChannelPort port, const Rect32* rect, const PixelMemory* memory)
{
    // An unknown port isn't looked into here; it goes on to Transfer, which counts the call and
    // refuses it.
    if (IsKnown(port, "writeBaseLevel") && !port->own) {
        TheHost().calls.Blame("writeBaseLevel: the port can only be read");
        return kParameterError;
    }
    return Transfer("ChannelPortsSuite.writeBaseLevel", port, *rect, *memory, false);
}

// A planned failure, an empty rectangle and a lack of memory all look the same to the plug-in: a
// null port and kOutOfMemory.
int32_t Create(ChannelPort* port, const Rect32* rect, int32_t depth, uint8_t)
{
    *port = TheHost().calls.Enter("ChannelPortsSuite.create") || IsEmpty(*rect)
                ? nullptr
                : TheHost().ports.Create(*rect, depth);
    return *port ? kNoError : kOutOfMemory;
}

int32_t Dispose(ChannelPort* port)
{
    if (!IsKnown(*port, "dispose"))
        return kParameterError;
    // The plug-in's variable is cleared afterwards, so disposing of it again is blamed as an
    // unknown port.
    TheHost().ports.Remove(*port);
    *port = nullptr;
    return kNoError;
}

}  // namespace

// The port begins at the plane's first sample, 4 bytes in for plane 2 at 16 bits, and steps over
// the other planes. It points into the picture's samples, which must not be reallocated while it
// exists. The null owner marks it as read-only.
ChannelPort ChannelPorts::Add(Picture& picture, int32_t plane)
{
    char* const data = reinterpret_cast<char*>(picture.samples.data()) + plane * picture.depth / 8;
    return &m_ports.emplace_back(HostChannelPort{
        data, picture.depth, picture.planes, {0, 0, picture.height, picture.width}, {nullptr, std::free}});
}

ChannelPort ChannelPorts::Create(const Rect32& bounds, int32_t depth)
{
    // Bounds must not be empty or inverted, which the callback checks. The samples start as zeros,
    // and the entry frees them when it is removed.
    const size_t count = static_cast<size_t>(bounds.right - bounds.left) * (bounds.bottom - bounds.top);
    char* const data = static_cast<char*>(std::calloc(count, depth / 8));
    if (!data)
        return nullptr;
    return &m_ports.emplace_back(HostChannelPort{data, depth, 1, bounds, {data, std::free}});
}

bool ChannelPorts::Remove(ChannelPort port)
{
    return std::erase_if(m_ports, [=](const HostChannelPort& each) { return &each == port; }) > 0;
}

bool ChannelPorts::Has(ChannelPort port) const
{
    return std::ranges::any_of(m_ports, [=](const HostChannelPort& each) { return &each == port; });
}

// Counts the ports that were created and not yet disposed of; borrowed ones have no memory of
// their own and are left out.
int32_t ChannelPorts::Made() const
{
    return static_cast<int32_t>(
        std::ranges::count_if(m_ports, [](const HostChannelPort& each) { return each.own != nullptr; }));
}

template <int32_t version>
const ChannelPortsSuite<version>* TheChannelPortsSuite()
{
    static const ChannelPortsSuite<version> suite = {
        .getDepth = GetDepth,
        .getPixelBounds = GetPixelBounds,
        .getWriteLimits = GetWriteLimits,
        .read = Read,
        .writeBaseLevel = WriteBaseLevel,
        .create = Create,
        .dispose = Dispose,
    };
    return &suite;
}

// The template's body is in this source file, so the versions that others link to have to be
// instantiated here.
template const ChannelPortsSuite<2>* TheChannelPortsSuite<2>();
template const ChannelPortsSuite<3>* TheChannelPortsSuite<3>();

// The channels get their full number at once, because they point to each other and a growing
// vector would move them. With 4 planes of which 3 are colours, 0 leads to 1, 1 to 2, and 2 ends
// the chain; plane 3 stays outside it and serves as the transparency if the document has one.
DocumentDescription::DocumentDescription(Document& document)
    : m_channels(document.picture.planes)
{
    const int32_t colors = document.ColorPlanes();
    for (int32_t plane = 0; plane < document.picture.planes; ++plane) {
        const ChannelPort port = TheHost().ports.Add(document.picture, plane);
        const ChannelDescription* next = plane + 1 < colors ? &m_channels[plane + 1] : nullptr;
        m_channels[plane] = {next, port, port->bounds};
    }
    m_info.version = 2;
    m_info.imageMode = document.mode;
    m_info.targetCompositeCount = m_info.mergedCompositeCount = colors;
    m_info.targetComposite = m_info.mergedComposite = m_channels.data();
    if (document.HasTransparency())
        m_info.targetTransparency = &m_channels[colors];
}

// The ports end here, so the plug-in can't use those of this description any longer.
DocumentDescription::~DocumentDescription()
{
    for (const ChannelDescription& channel : m_channels)
        TheHost().ports.Remove(channel.port);
}

}  // namespace StandIn
