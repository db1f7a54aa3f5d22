/*
 * Implements the callbacks with which a plug-in reads and writes scripting parameters through
 * handles. A handle holds just a small token with an index; the scripts themselves stay with
 * Descriptors, where NewHandle adds them and Find looks them up. A reader walks the entries of
 * such a script: NextKey selects a key, then a getter takes its value. A writer gathers values in
 * a script of its own, which CloseWriter turns into a new handle. Counts of open readers and
 * writers in the host rise and fall with open and close.
 */
#include "standin/host/descriptors.h"

#include "standin/host/host.h"

#include <algorithm>
#include <cstring>

// The script belongs to Descriptors, and closing the reader leaves it alone.
struct HostDescriptorReader {
    const StandIn::Script* script;
    // Index of the entry that NextKey delivers next.
    size_t next = 0;
    // Null until the first NextKey, and getters fail as long as it is.
    const StandIn::Value* value = nullptr;  // of the current key
    size_t item = 0;                        // where the value is a list: the one that comes next
};

// The last three members matter from putCount to the last item of the list; the key and the list
// are emptied once it is complete.
struct HostDescriptorWriter {
    StandIn::Script script;
    // Zero while no list is being gathered.
    StandIn::Code listKey = {};
    StandIn::Value::List list = {};
    uint32_t announced = 0;  // items that are still to come
};

namespace StandIn {

namespace {

// What stands in a handle.
struct Token {
    // Tells a token from other content that happens to have the same size.
    FourCharCode mark;
    // Position of the script among those that Descriptors knows.
    uint32_t index;
};
constexpr FourCharCode kTokenMark = "scrp"_4cc;

// Stands between the type and the name of a reference in its handle.
constexpr char kReferenceMark = '\n';

// The limits for getters that take none, so that these can share the code of the pinned ones.
constexpr double kWholeRange[] = {-1e300, 1e300};

// The type codes in the order of the kinds of value.
constexpr FourCharCode kTypes[] = {"long"_4cc, "flot"_4cc, "bool"_4cc, "text"_4cc, "enum"_4cc, "unit"_4cc,
                                   "alis"_4cc, "data"_4cc, "refr"_4cc, "objc"_4cc, "list"_4cc};
// A new kind of value stops the build here until it has a code. Only the number is compared, so
// the order has to be kept by hand.
static_assert(std::size(kTypes) == std::variant_size_v<Value::Variant>);

// The list of keys that a plug-in may pass is ignored: NextKey goes through all entries of the
// script.
DescriptorReader OpenReader(Handle descriptor, const FourCharCode*)
{
    Host& host = TheHost();
    const Script* known = host.descriptors.Find(descriptor);
    if (!known)
        host.calls.Blame("open: the handle holds no scripting parameters");
    // Enter comes first, so that an open with a bad handle is announced as well.
    if (host.calls.Enter("openReader") || !known)
        return nullptr;
    ++host.descriptors.openReaders;
    return new HostDescriptorReader{.script = known};
}

ResultCode CloseReader(DescriptorReader reader)
{
    delete reader;
    --TheHost().descriptors.openReaders;
    return kNoError;
}

// Moves to the next entry and tells its key and type; the type is looked up by the index of the
// value's kind, so index 2 gives "bool". At the end it returns false and leaves the key, the type
// and the reader's current value as they were.
uint8_t NextKey(DescriptorReader reader, FourCharCode* key, FourCharCode* type, int32_t* flags)
{
    const auto& entries = reader->script->Entries();
    if (reader->next == entries.size())
        return false;
    const auto& [code, value] = entries[reader->next++];
    reader->value = &value;
    // Each key starts its list from the first item.
    reader->item = 0;
    *key = code.value;
    *type = kTypes[value.Get().index()];
    *flags = 0;
    return true;
}

// The value at the current key, or the next one of a list there.
const Value* TakeValue(DescriptorReader reader, const char* call)
{
    // Without a call of nextKey before it there is no current value, and the getter fails.
    if (TheHost().calls.Enter(call) || !reader->value)
        return nullptr;
    const auto* list = reader->value->As<Value::List>();
    if (!list)
        return reader->value;
    // Taking an item moves on even if its kind then turns out wrong: in a list of three floats, a
    // getInteger fails on the first, and the next getFloat gives the second. Past the end there is
    // null. A value that isn't a list can be read again and again.
    return reader->item < list->size() ? &(*list)[reader->item++] : nullptr;
}

template <typename Alternative>
const Alternative* Take(DescriptorReader reader, const char* call)
{
    const Value* value = TakeValue(reader, call);
    return value ? value->As<Alternative>() : nullptr;
}

// A null handle here means that it couldn't be made. A missing value or a wrong kind has been
// answered with kIoError by the caller.
ResultCode Answer(Handle handle, Handle* result)
{
    *result = handle;
    return handle ? kNoError : kOutOfMemory;
}

ResultCode GetInteger(DescriptorReader reader, int32_t* result)
{
    const auto* value = Take<int32_t>(reader, "getInteger");
    if (!value)
        return kIoError;
    *result = *value;
    return kNoError;
}

// A whole number is a float too.
ResultCode TakeFloat(DescriptorReader reader, const char* call, const double* minimum, const double* maximum,
                     double* result)
{
    const Value* value = TakeValue(reader, call);
    if (!value || !(value->As<double>() || value->As<int32_t>()))
        return kIoError;
    *result =
        std::clamp(value->As<double>() ? *value->As<double>() : *value->As<int32_t>(), *minimum, *maximum);
    return kNoError;
}

ResultCode GetFloat(DescriptorReader reader, double* result)
{
    return TakeFloat(reader, "getFloat", &kWholeRange[0], &kWholeRange[1], result);
}

// A plain number doesn't do here, as the unit would be missing. Only the number is pinned; the
// unit is passed on as stored.
ResultCode TakeUnitFloat(DescriptorReader reader, const char* call, const double* minimum,
                         const double* maximum, FourCharCode* unit, double* result)
{
    const auto* value = Take<UnitFloat>(reader, call);
    if (!value)
        return kIoError;
    *unit = value->unit.value;
    *result = std::clamp(value->value, *minimum, *maximum);
    return kNoError;
}

ResultCode GetUnitFloat(DescriptorReader reader, FourCharCode* unit, double* result)
{
    return TakeUnitFloat(reader, "getUnitFloat", &kWholeRange[0], &kWholeRange[1], unit, result);
}

ResultCode GetBoolean(DescriptorReader reader, uint8_t* result)
{
    const auto* value = Take<bool>(reader, "getBoolean");
    if (!value)
        return kIoError;
    *result = *value;
    return kNoError;
}

ResultCode GetText(DescriptorReader reader, Handle* result)
{
    const auto* value = Take<std::string>(reader, "getText");
    // The handle holds the bytes without an ending zero; its size is the length of the text.
    return value ? Answer(TheHost().memory.NewHandle(value->data(), value->size()), result) : kIoError;
}

ResultCode GetFile(DescriptorReader reader, Handle* result)
{
    const auto* value = Take<FileName>(reader, "getFile");
    return value ? Answer(NewFileHandle(*value), result) : kIoError;
}

// Gives only the value, not the type of the enumeration. It serves getClass as well, because
// putClass stores a class as an enumeration.
ResultCode GetEnumeration(DescriptorReader reader, FourCharCode* result)
{
    const auto* value = Take<Enumeration>(reader, "getEnumeration");
    if (!value)
        return kIoError;
    *result = value->value.value;
    return kNoError;
}

ResultCode GetReference(DescriptorReader reader, Handle* result)
{
    const auto* value = Take<Reference>(reader, "getReference");
    if (!value)
        return kIoError;
    // The type abcd with the name Top becomes 8 bytes: 4, the mark and 3. PutReference takes the
    // same form apart.
    const std::string content = value->type.Text() + kReferenceMark + value->name;
    return Answer(TheHost().memory.NewHandle(content.data(), content.size()), result);
}

ResultCode GetObjectValue(DescriptorReader reader, FourCharCode* type, Handle* result)
{
    const auto* value = Take<Object>(reader, "getObject");
    if (!value)
        return kIoError;
    // The plug-in may pass null if it doesn't need the type.
    if (type)
        *type = value->type.value;
    // The values of the object are registered as a script of their own, so the plug-in can open
    // the new handle with another reader.
    return Answer(TheHost().descriptors.NewHandle(value->values), result);
}

// Leaves the position in the list alone, so it can be called before or between the getters for the
// items. A value that isn't a list has no count, and fails.
ResultCode GetCount(DescriptorReader reader, uint32_t* result)
{
    const auto* list = reader->value ? reader->value->As<Value::List>() : nullptr;
    if (TheHost().calls.Enter("getCount") || !list)
        return kIoError;
    *result = static_cast<uint32_t>(list->size());
    return kNoError;
}

ResultCode GetData(DescriptorReader reader, Handle* result)
{
    const auto* value = Take<Data>(reader, "getData");
    return value ? Answer(TheHost().memory.NewHandle(value->bytes.data(), value->bytes.size()), result)
                 : kIoError;
}

ResultCode GetPinnedInteger(DescriptorReader reader, int32_t minimum, int32_t maximum, int32_t* result)
{
    const auto* value = Take<int32_t>(reader, "getPinnedInteger");
    if (!value)
        return kIoError;
    *result = std::clamp(*value, minimum, maximum);
    return kNoError;
}

ResultCode GetPinnedFloat(DescriptorReader reader, const double* minimum, const double* maximum,
                          double* result)
{
    return TakeFloat(reader, "getPinnedFloat", minimum, maximum, result);
}

ResultCode GetPinnedUnitFloat(DescriptorReader reader, const double* minimum, const double* maximum,
                              FourCharCode* unit, double* result)
{
    return TakeUnitFloat(reader, "getPinnedUnitFloat", minimum, maximum, unit, result);
}

// Pairs with CloseWriter, which is the only one to free the writer.
DescriptorWriter OpenWriter()
{
    Host& host = TheHost();
    if (host.calls.Enter("openWriter"))
        return nullptr;
    ++host.descriptors.openWriters;
    return new HostDescriptorWriter;
}

ResultCode CloseWriter(DescriptorWriter writer, Handle* result)
{
    Host& host = TheHost();
    // Takes the writer over at once, so that it is freed on each way out, also when the call is
    // refused. The plug-in must not use it after this.
    const std::unique_ptr<HostDescriptorWriter> closed(writer);
    --host.descriptors.openWriters;
    *result = nullptr;
    if (host.calls.Enter("closeWriter"))
        return kIoError;
    // A list that got fewer items than announced is stored as far as it came: with 3 announced and
    // 2 put, it has 2.
    if (writer->listKey.value)
        writer->script.Set(writer->listKey, std::move(writer->list));
    return Answer(host.descriptors.NewHandle(std::move(writer->script)), result);
}

// After a count, so many values under its key are the items of a list.
ResultCode Put(DescriptorWriter writer, FourCharCode key, Value value, const char* call)
{
    if (TheHost().calls.Enter(call))
        return kIoError;
    // Only the announced key feeds the list. A value under another key goes straight into the
    // script and leaves the list waiting.
    if (writer->announced > 0 && writer->listKey.value == key) {
        writer->list.push_back(std::move(value));
        // With a count of 2, the second value brings this to 0 and the list goes into the script.
        // The exchanges leave the key and the list empty, so that CloseWriter doesn't store it
        // again.
        if (--writer->announced == 0)
            writer->script.Set(std::exchange(writer->listKey, {}), std::exchange(writer->list, {}));
    } else {
        writer->script.Set(key, std::move(value));
    }
    return kNoError;
}

ResultCode PutInteger(DescriptorWriter writer, FourCharCode key, int32_t value)
{
    return Put(writer, key, value, "putInteger");
}

ResultCode PutFloat(DescriptorWriter writer, FourCharCode key, const double* value)
{
    return Put(writer, key, *value, "putFloat");
}

ResultCode PutUnitFloat(DescriptorWriter writer, FourCharCode key, FourCharCode unit, const double* value)
{
    return Put(writer, key, UnitFloat{unit, *value}, "putUnitFloat");
}

ResultCode PutBoolean(DescriptorWriter writer, FourCharCode key, uint8_t value)
{
    return Put(writer, key, value != 0, "putBoolean");
}

// Blames the plug-in for a handle that isn't the host's.
std::string ContentOf(Handle handle)
{
    Memory& memory = TheHost().memory;
    // The length is that of the block, so zero bytes don't end the content.
    if (memory.IsHandle(handle))
        return std::string(*handle, memory.BlockOf(handle).Size());
    TheHost().calls.Blame("put: the host has no such handle");
    // The put goes on with empty content after the blame, and so stores an empty text or empty
    // data.
    return {};
}

ResultCode PutText(DescriptorWriter writer, FourCharCode key, Handle text)
{
    return Put(writer, key, ContentOf(text), "putText");
}

ResultCode PutFile(DescriptorWriter writer, FourCharCode key, Handle file)
{
    return Put(writer, key, FileOf(file), "putFile");
}

ResultCode PutEnumeration(DescriptorWriter writer, FourCharCode key, FourCharCode type, FourCharCode value)
{
    return Put(writer, key, Enumeration{value, type}, "putEnumeration");
}

// The name of a class counts as an enumeration's value.
ResultCode PutClass(DescriptorWriter writer, FourCharCode key, FourCharCode value)
{
    return Put(writer, key, Enumeration{value, "type"}, "putClass");
}

ResultCode PutReference(DescriptorWriter writer, FourCharCode key, Handle reference)
{
    const std::string content = ContentOf(reference);
    // The first mark ends the type, so a name may contain line breaks itself.
    const size_t mark = content.find(kReferenceMark);
    // Catches a type that is too long and also a missing mark, since find then returns the largest
    // size_t. It has to come before the two substr calls, which rely on the mark.
    if (mark > 4)
        return kParameterError;
    return Put(writer, key, Reference{Code(content.substr(0, mark)), content.substr(mark + 1)},
               "putReference");
}

// Copies the script behind the handle into the object. A handle without one fails before the put
// is announced.
ResultCode PutObject(DescriptorWriter writer, FourCharCode key, FourCharCode type, Handle descriptor)
{
    const Script* values = TheHost().descriptors.Find(descriptor);
    return values ? Put(writer, key, Object{type, *values}, "putObject") : kParameterError;
}

ResultCode PutCount(DescriptorWriter writer, FourCharCode key, uint32_t count)
{
    if (TheHost().calls.Enter("putCount"))
        return kIoError;
    // No value will follow to complete an empty list, so it is stored right away.
    if (count == 0)
        writer->script.Set(key, Value::List());
    // With a count of zero the key is cleared, so CloseWriter has no list to add.
    writer->listKey = count ? Code(key) : Code();
    writer->announced = count;
    return kNoError;
}

ResultCode PutData(DescriptorWriter writer, FourCharCode key, Handle data)
{
    return Put(writer, key, Data{ContentOf(data)}, "putData");
}

}  // namespace

// The index is the number of scripts known so far: after three of them the token says 3, where
// push_back then puts the new one. Without a handle nothing is added, so the numbering stays in
// step.
Handle Descriptors::NewHandle(Script script)
{
    const Token token = {kTokenMark, static_cast<uint32_t>(m_known.size())};
    const Handle handle = TheHost().memory.NewHandle(&token, sizeof(token));
    if (handle)
        m_known.push_back(std::move(script));
    return handle;
}

// Goes by the bytes in the handle and not by the handle itself, so a copy of the token in another
// handle of the host leads to the same script.
const Script* Descriptors::Find(Handle handle) const
{
    // Starts as zeros, so that a foreign handle or one of another size fails the test of the mark
    // below.
    Token token = {};
    Memory& memory = TheHost().memory;
    if (memory.IsHandle(handle) && memory.BlockOf(handle).Size() == sizeof(token))
        std::memcpy(&token, *handle, sizeof(token));
    // The index is tested as well, because the plug-in can write to the bytes of a handle.
    return token.mark == kTokenMark && token.index < m_known.size() ? &m_known[token.index] : nullptr;
}

// The count of routines must match the functions listed, from open to the last getter. The table
// is shared by all callers and lives as long as the program.
ReadDescriptorProcs* TheReadDescriptorProcs()
{
    static ReadDescriptorProcs procs = {
        .version = 0,
        .routineCount = 18,
        .open = OpenReader,
        .close = CloseReader,
        .nextKey = NextKey,
        .getInteger = GetInteger,
        .getFloat = GetFloat,
        .getUnitFloat = GetUnitFloat,
        .getBoolean = GetBoolean,
        .getText = GetText,
        .getFile = GetFile,
        .getEnumeration = GetEnumeration,
        .getClass = GetEnumeration,
        .getReference = GetReference,
        .getObject = GetObjectValue,
        .getCount = GetCount,
        .getData = GetData,
        .getPinnedInteger = GetPinnedInteger,
        .getPinnedFloat = GetPinnedFloat,
        .getPinnedUnitFloat = GetPinnedUnitFloat,
    };
    return &procs;
}

// Here too the count covers open and close besides the putters, and has to grow with the list.
WriteDescriptorProcs* TheWriteDescriptorProcs()
{
    static WriteDescriptorProcs procs = {
        .version = 0,
        .routineCount = 14,
        .open = OpenWriter,
        .close = CloseWriter,
        .putInteger = PutInteger,
        .putFloat = PutFloat,
        .putUnitFloat = PutUnitFloat,
        .putBoolean = PutBoolean,
        .putText = PutText,
        .putFile = PutFile,
        .putEnumeration = PutEnumeration,
        .putClass = PutClass,
        .putReference = PutReference,
        .putObject = PutObject,
        .putCount = PutCount,
        .putData = PutData,
    };
    return &procs;
}

}  // namespace StandIn
