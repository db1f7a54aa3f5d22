/*
 * Answers a plug-in's questions for properties and takes the values it sets. A question goes to
 * the document's properties first and then to the host's own. A set value lands in the document
 * alone, where it hides the host's value of the same key and index. A value is either a number or
 * bytes that travel in a handle, and both routines tell the two apart.
 */
#include "standin/host/properties.h"

#include "standin/host/host.h"

namespace StandIn {

void Properties::Set(Code key, Property value, int32_t index)
{
    // A value already there under the key and index is replaced.
    m_values[{key.value, index}] = std::move(value);
}

const Property* Properties::Find(Code key, int32_t index) const
{
    const auto entry = m_values.find({key.value, index});
    // The pointer leads into the map, so a later Set of the same key and index changes what it
    // shows.
    return entry == m_values.end() ? nullptr : &entry->second;
}

namespace {

Properties MakeHostProperties()
{
    // The zero at the end counts as part of the text, so it is among the bytes stored for the
    // plug-in.
    const std::u16string scratchFolder = std::filesystem::temp_directory_path().u16string() + u'\0';
    const struct {
        const char* key;
        Property value;
    } settings[] = {
        {"vers", 0x00190007},
        {"intp", 2},     // sampling: 1 the nearest pixel, 2 bilinear, 3 bicubic
        {"TSiz", 1024},  // the edge of a tile
        {"nusv", 1},     // scratch folders
        {"svlp", std::u16string_view(scratchFolder)},
        // The interface: its scale in percent, its brightness from 0 to 3, highlights, tab bars, tool tips.
        {"HDPI", 1},
        {"SUFZ", 100},
        {"UIBR", 2},
        {"HLCR", 0},
        {"LGTB", 0},
        {"tltp", 1},
        // Switches that are off.
        {"WcSz", 0},
        {"umuu", 0},
        {"wtch", 0},
        {"liss", 0},
        {"exra", 0},
    };
    Properties properties;
    for (const auto& setting : settings)
        properties.Set(setting.key, setting.value);
    return properties;
}

ResultCode GetProperty(FourCharCode signature, FourCharCode key, int32_t index, intptr_t* simple,
                       Handle* complex)
{
    Host& host = TheHost();
    if (host.calls.Enter("getProperty"))
        return kIoError;
    const Property* property =
        signature == kHostSignature ? host.document->properties.Find(key, index) : nullptr;
    if (!property && signature == kHostSignature)
        property = HostProperties().Find(key, index);
    // The caller must offer a place for the kind of value found: "svlp" without complex is
    // refused. The place for the other kind is optional and gets 0 or null.
    if (!property || (property->isHandle ? !complex : !simple))
        return kParameterError;
    if (simple)
        *simple = property->number;
    if (complex)
        *complex = nullptr;
    if (!property->isHandle)
        return kNoError;
    *complex = host.memory.NewHandle(property->content.data(), property->content.size());
    return *complex ? kNoError : kOutOfMemory;
}

// A handle is copied; it stays the plug-in's.
ResultCode SetProperty(FourCharCode signature, FourCharCode key, int32_t index, intptr_t simple,
                       Handle complex)
{
    Host& host = TheHost();
    if (host.calls.Enter("setProperty"))
        return kIoError;
    if (signature != kHostSignature)
        return kParameterError;
    if (!complex) {
        host.document->properties.Set(key, simple, index);
        return kNoError;
    }
    // Checked before the handle is followed, as the size comes from the host's own block.
    if (!host.memory.IsHandle(complex)) {
        host.calls.Blame("setProperty: the host has no such handle");
        return kParameterError;
    }
    host.document->properties.Set(key, std::string(*complex, host.memory.BlockOf(complex).Size()), index);
    return kNoError;
}

}  // namespace

const Properties& HostProperties()
{
    static const Properties properties = MakeHostProperties();
    return properties;
}

PropertyProcs* ThePropertyProcs()
{
    static PropertyProcs procs = {.version = 1, .routineCount = 2, .get = GetProperty, .set = SetProperty};
    return &procs;
}

}  // namespace StandIn
