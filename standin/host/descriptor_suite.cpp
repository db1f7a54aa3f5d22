/*
 * Implements the suites through which a plug-in builds and reads descriptors, lists and references
 * as objects on the heap. The three kinds wrap the host's script values, and putting one into
 * another copies its content, so each object stays separate and has to be freed by itself. Most
 * calls announce themselves by name through Enter, which can make them fail. The makers raise a
 * count of open objects in the host and the matching free calls lower it, so the counts show what
 * is still open.
 */
#include "standin/host/descriptor_suite.h"

#include "standin/host/host.h"

#include <cstring>

namespace StandIn {

namespace {

// True means that the call has to fail: the callers then skip their work and answer with an error
// or a null.
bool Enter(const char* call)
{
    return TheHost().calls.Enter(call);
}

int32_t Make(const char* call, Descriptor* descriptor, const Script* script)
{
    *descriptor = nullptr;
    // Enter stands first, so the call is announced even when there is no script to copy.
    if (Enter(call) || !script)
        return kParameterError;
    *descriptor = new HostDescriptor{*script};
    // Counted only once the object exists, so a failed call needs no matching free.
    ++TheHost().descriptors.openDescriptors;
    return kNoError;
}

int32_t MakeDescriptor(Descriptor* descriptor)
{
    // One empty script serves every call, as Make copies it.
    static const Script empty;
    return Make("DescriptorSuite.make", descriptor, &empty);
}

// The count falls with each call, so a descriptor must come here exactly once.
int32_t FreeDescriptor(Descriptor descriptor)
{
    delete descriptor;
    --TheHost().descriptors.openDescriptors;
    return kNoError;
}

// A handle that Find doesn't know gives a null script, which Make answers with kParameterError.
int32_t MakeFromHandle(Handle handle, Descriptor* descriptor)
{
    return Make("DescriptorSuite.makeFromHandle", descriptor, TheHost().descriptors.Find(handle));
}

// Registers a copy of the script under a new handle. The descriptor itself stays open and still
// has to be freed. A refusal by Enter looks like a lack of memory to the plug-in.
int32_t MakeHandle(Descriptor descriptor, Handle* handle)
{
    *handle =
        Enter("DescriptorSuite.makeHandle") ? nullptr : TheHost().descriptors.NewHandle(descriptor->script);
    return *handle ? kNoError : kOutOfMemory;
}

// Tells of a value of whatever kind, so a getter for another kind can still fail after a yes. This
// call doesn't pass through Enter.
int32_t HasKey(Descriptor descriptor, FourCharCode key, uint8_t* has)
{
    *has = descriptor->script.Find(key) != nullptr;
    return kNoError;
}

// The value under a key, when it is of that kind.
template <typename Alternative>
const Alternative* Find(const char* call, Descriptor descriptor, FourCharCode key)
{
    // Null covers three cases: the call was refused, the key is missing, or its value is of
    // another kind. The pointer leads into the descriptor's script, so callers copy from it at
    // once.
    const Value* value = Enter(call) ? nullptr : descriptor->script.Find(key);
    return value ? value->As<Alternative>() : nullptr;
}

template <typename Alternative, typename Result>
int32_t Get(const char* call, Descriptor descriptor, FourCharCode key, Result* result)
{
    // On failure the result keeps what the plug-in had in it.
    const auto* value = Find<Alternative>(call, descriptor, key);
    if (!value)
        return kParameterError;
    *result = *value;
    return kNoError;
}

int32_t GetInteger(Descriptor descriptor, FourCharCode key, int32_t* value)
{
    return Get<int32_t>("DescriptorSuite.getInteger", descriptor, key, value);
}

// Stored as bool and handed out as a byte, so the plug-in gets 0 or 1.
int32_t GetBoolean(Descriptor descriptor, FourCharCode key, uint8_t* value)
{
    return Get<bool>("DescriptorSuite.getBoolean", descriptor, key, value);
}

int32_t GetEnumeration(Descriptor descriptor, FourCharCode key, FourCharCode* type, FourCharCode* value)
{
    // Type and value are written together or not at all.
    const auto* found = Find<Enumeration>("DescriptorSuite.getEnumeration", descriptor, key);
    if (!found)
        return kParameterError;
    *type = found->type.value;
    *value = found->value.value;
    return kNoError;
}

// Unlike the number getters this one writes on failure too: the plug-in then gets a null handle.
int32_t GetFile(Descriptor descriptor, FourCharCode key, Handle* file)
{
    const auto* found = Find<FileName>("DescriptorSuite.getFile", descriptor, key);
    *file = found ? NewFileHandle(*found) : nullptr;
    return *file ? kNoError : kParameterError;
}

// To be called before getData, which takes no size and relies on the plug-in having made room for
// this many bytes.
int32_t GetDataSize(Descriptor descriptor, FourCharCode key, int32_t* size)
{
    const auto* found = Find<Data>("DescriptorSuite.getDataSize", descriptor, key);
    *size = found ? static_cast<int32_t>(found->bytes.size()) : 0;
    return found ? kNoError : kParameterError;
}

int32_t GetBytes(Descriptor descriptor, FourCharCode key, void* data)
{
    const auto* found = Find<Data>("DescriptorSuite.getData", descriptor, key);
    if (!found)
        return kParameterError;
    // Copies all the bytes, without an ending zero of its own.
    std::memcpy(data, found->bytes.data(), found->bytes.size());
    return kNoError;
}

// The value arrives as a copy made by the caller and is moved into the script. The arguments are
// built before Enter is asked, so a refused call has made its copy in vain but leaves the script
// unchanged.
int32_t Put(const char* call, Descriptor descriptor, FourCharCode key, Value value)
{
    if (Enter(call))
        return kParameterError;
    descriptor->script.Set(key, std::move(value));
    return kNoError;
}

int32_t PutInteger(Descriptor descriptor, FourCharCode key, int32_t value)
{
    return Put("DescriptorSuite.putInteger", descriptor, key, value);
}

int32_t PutFloat(Descriptor descriptor, FourCharCode key, double value)
{
    return Put("DescriptorSuite.putFloat", descriptor, key, value);
}

// The suite passes the type first, whereas Enumeration starts with the value, hence the swap.
int32_t PutEnumeration(Descriptor descriptor, FourCharCode key, FourCharCode type, FourCharCode value)
{
    return Put("DescriptorSuite.putEnumeration", descriptor, key, Enumeration{value, type});
}

// The text has to end with a zero, which is how its length is found.
int32_t PutString(Descriptor descriptor, FourCharCode key, const char* text)
{
    return Put("DescriptorSuite.putString", descriptor, key, std::string(text));
}

// The comparison makes a real bool, the kind that getBoolean looks for, and turns any byte but 0
// into true.
int32_t PutBoolean(Descriptor descriptor, FourCharCode key, uint8_t value)
{
    return Put("DescriptorSuite.putBoolean", descriptor, key, value != 0);
}

// Copies the items as they are now. Later additions to the list don't show under the key, and the
// list still has to be freed.
int32_t PutList(Descriptor descriptor, FourCharCode key, DescriptorList list)
{
    return Put("DescriptorSuite.putList", descriptor, key, list->items);
}

// The object is copied too, so it must be complete before it is put: a key set in it afterwards
// doesn't reach this descriptor.
int32_t PutObject(Descriptor descriptor, FourCharCode key, FourCharCode type, Descriptor object)
{
    return Put("DescriptorSuite.putObject", descriptor, key, Object{type, object->script});
}

int32_t PutFile(Descriptor descriptor, FourCharCode key, Handle file)
{
    return Put("DescriptorSuite.putFile", descriptor, key, FileOf(file));
}

// The length comes from the size alone, so zero bytes within the data are kept. The size must not
// be negative, as it is turned into an unsigned one.
int32_t PutData(Descriptor descriptor, FourCharCode key, int32_t size, const void* data)
{
    return Put("DescriptorSuite.putData", descriptor, key,
               Data{{static_cast<const char*>(data), static_cast<size_t>(size)}});
}

int32_t PutText(Descriptor descriptor, FourCharCode key, ZString text)
{
    // Scripts keep their text as UTF-8, so the plug-in's string is converted on the way in.
    return Put("DescriptorSuite.putText", descriptor, key, Utf8Of(text->text));
}

// Works as Make does for descriptors: it copies the reference, and counts it only when it was
// made.
int32_t NewReference(const char* call, DescriptorReference* result, const Reference* reference)
{
    *result = Enter(call) || !reference ? nullptr : new HostDescriptorReference{*reference};
    if (!*result)
        return kParameterError;
    ++TheHost().descriptors.openReferences;
    return kNoError;
}

// The plug-in gets a copy of its own, to be freed with the reference suite's free. A missing key
// and a value of another kind both end as null, and so as kParameterError.
int32_t GetReference(Descriptor descriptor, FourCharCode key, DescriptorReference* reference)
{
    const Value* value = descriptor->script.Find(key);
    return NewReference("DescriptorSuite.getReference", reference, value ? value->As<Reference>() : nullptr);
}

int32_t PutReference(Descriptor descriptor, FourCharCode key, DescriptorReference reference)
{
    return Put("DescriptorSuite.putReference", descriptor, key, reference->reference);
}

int32_t MakeReference(DescriptorReference* reference)
{
    static const Reference empty;
    return NewReference("DescriptorReferenceSuite.make", reference, &empty);
}

int32_t FreeReference(DescriptorReference reference)
{
    delete reference;
    --TheHost().descriptors.openReferences;
    return kNoError;
}

// The reverse of putName: the stored UTF-8 becomes UTF-16 in a new string.
int32_t GetName(DescriptorReference reference, ZString* name)
{
    *name =
        Enter("DescriptorReferenceSuite.getName") ? nullptr : NewZString(Utf16Of(reference->reference.name));
    return *name ? kNoError : kParameterError;
}

int32_t PutName(DescriptorReference reference, FourCharCode type, ZString name)
{
    if (Enter("DescriptorReferenceSuite.putName"))
        return kParameterError;
    // Replaces the type and the name together, so a second call overrides the first.
    reference->reference = {type, Utf8Of(name->text)};
    return kNoError;
}

int32_t MakeList(DescriptorList* list)
{
    *list = Enter("DescriptorListSuite.make") ? nullptr : new HostDescriptorList;
    if (!*list)
        return kOutOfMemory;
    ++TheHost().descriptors.openLists;
    return kNoError;
}

int32_t FreeList(DescriptorList list)
{
    delete list;
    --TheHost().descriptors.openLists;
    return kNoError;
}

// Items keep the order of the calls, and numbers and objects may stand in one list.
int32_t Append(const char* call, DescriptorList list, Value value)
{
    if (Enter(call))
        return kParameterError;
    list->items.push_back(std::move(value));
    return kNoError;
}

int32_t AppendFloat(DescriptorList list, double value)
{
    return Append("DescriptorListSuite.putFloat", list, value);
}

int32_t AppendObject(DescriptorList list, FourCharCode type, Descriptor object)
{
    // The list holds a copy, so the plug-in can free or reuse the descriptor afterwards.
    return Append("DescriptorListSuite.putObject", list, Object{type, object->script});
}

}  // namespace

// The table is made at the first call and lives as long as the program, so the pointer may be
// kept. The same holds for the two suites below.
const DescriptorSuite* TheDescriptorSuite()
{
    static const DescriptorSuite suite = {
        .make = MakeDescriptor,
        .free = FreeDescriptor,
        .makeFromHandle = MakeFromHandle,
        .makeHandle = MakeHandle,
        .hasKey = HasKey,
        .getInteger = GetInteger,
        .getBoolean = GetBoolean,
        .getEnumeration = GetEnumeration,
        .getFile = GetFile,
        .putInteger = PutInteger,
        .putFloat = PutFloat,
        .putEnumeration = PutEnumeration,
        .putString = PutString,
        .putBoolean = PutBoolean,
        .putList = PutList,
        .putObject = PutObject,
        .putFile = PutFile,
        .putData = PutData,
        .getDataSize = GetDataSize,
        .getData = GetBytes,
        .getReference = GetReference,
        .putReference = PutReference,
        .blank = {},
        .putText = PutText,
    };
    return &suite;
}

const DescriptorListSuite* TheDescriptorListSuite()
{
    static const DescriptorListSuite suite = {
        .make = MakeList,
        .free = FreeList,
        .blank1 = {},
        .putFloat = AppendFloat,
        .blank2 = {},
        .putObject = AppendObject,
    };
    return &suite;
}

const DescriptorReferenceSuite* TheDescriptorReferenceSuite()
{
    static const DescriptorReferenceSuite suite = {
        .make = MakeReference, .free = FreeReference, .getName = GetName, .putName = PutName};
    return &suite;
}

}  // namespace StandIn
