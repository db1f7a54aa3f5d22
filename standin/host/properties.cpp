#include "standin/host/properties.h"

#include "standin/host/host.h"

namespace StandIn {

void Properties::Set(Code key, Property value, int32_t index)
{
    m_values[{key.value, index}] = std::move(value);
}

const Property* Properties::Find(Code key, int32_t index) const
{
    const auto entry = m_values.find({key.value, index});
    return entry == m_values.end() ? nullptr : &entry->second;
}

namespace {

Properties MakeHostProperties()
{
    // Paths end with a zero.
    const std::u16string scratch = std::filesystem::temp_directory_path().u16string() + u'\0';
    const struct {
        const char* key;
        Property value;
    } settings[] = {
        {"TSiz", 1024},                          // the edge of a tile
        {"WcSz", 0},                             //
        {"umuu", 0},                             //
        {"tltp", 1},                             // tool tips
        {"HDPI", 1},                             // the screen's scale
        {"UIBR", 2},                             // the interface's brightness, 0 to 3
        {"HLCR", 0},                             //
        {"LGTB", 0},                             //
        {"SUFZ", 100},                           // the interface's size in percent
        {"nusv", 1},                             // scratch folders
        {"svlp", std::u16string_view(scratch)},  //
        {"vers", 0x00190007},                    //
        {"intp", 2},                             // 1 nearest pixel, 2 bilinear, 3 bicubic
        {"wtch", 0},                             //
        {"liss", 0},                             //
        {"exra", 0},                             //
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
