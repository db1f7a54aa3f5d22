#include "formats/paths/globals.h"
#include "host/bridge/host_texts.h"
#include "host/callbacks/descriptor_files.h"
#include "host/callbacks/tables.h"

namespace Project {

namespace {

using Velmar::CString;

constexpr FourCharCode kKey_File = "In  "_4cc;
constexpr FourCharCode kKey_Paths = "PthS"_4cc;
constexpr FourCharCode kKey_WhichPath = "WhcP"_4cc;

constexpr FourCharCode kType_Paths = "PtSl"_4cc;
constexpr FourCharCode kChoice_DocumentBounds = "DcBn"_4cc;
constexpr FourCharCode kChoice_AllPaths = "AllP"_4cc;
constexpr FourCharCode kChoice_SinglePath = "SngP"_4cc;
constexpr FourCharCode kClass_Path = "Path"_4cc;

struct ScriptSuites {
    explicit ScriptSuites(const BasicSuite* broker)
        : descriptors(broker)
        , references(broker)
        , utilities(broker)
        , texts(broker)
    {
    }
    explicit operator bool() const { return descriptors && references && utilities && texts; }

    AcquiredSuite<DescriptorSuite> descriptors;
    AcquiredSuite<DescriptorReferenceSuite> references;
    AcquiredSuite<UtilitiesSuite> utilities;
    AcquiredSuite<ZStringSuite2> texts;
};

bool Has(const HeldDescriptor& descriptor, FourCharCode key)
{
    uint8_t has = false;
    return !descriptor.suite->hasKey(descriptor.object, key, &has) && has;
}

// The folder must be there.
int32_t ReadFile(PathsExportGlobals& globals, const ScriptSuites& suites, const HeldDescriptor& descriptor)
{
    CString path;
    if (!Has(descriptor, kKey_File))
        return 0;
    if (const int32_t error = GetDescriptorFile(globals.record->handleProcs, *suites.utilities.Get(),
                                                descriptor, kKey_File, path))
        return error;
    Velmar::CDirectory folder;
    CString name;
    if (!Velmar::SplitPathAtSeparator(path, folder, name, false) || name.IsEmpty())
        return kIoError;
    globals.outputFile.SetPathBlock(folder.GetChildPathBlock(name));
    return 0;
}

int32_t ReadPathName(const ScriptSuites& suites, const HeldDescriptor& descriptor, CString& name)
{
    HeldDescriptorReference reference(suites.references.Get());
    Velmar::HeldText text(*suites.texts.Get());
    if (!Has(descriptor, kKey_WhichPath))
        return 0;
    if (const int32_t error =
            descriptor.suite->getReference(descriptor.object, kKey_WhichPath, &reference.object))
        return error;
    if (const int32_t error = reference.suite->getName(reference.object, &text.string))
        return error;
    return text.CopyTo(name) ? 0 : kParameterError;
}

// Of several paths with the name it is the first.
void ChoosePath(PathsExportGlobals& globals, const CString& name)
{
    const int32_t count = PathsExportCountPaths(globals);
    for (int32_t index = 0; index < count; ++index) {
        CString each;
        if (!PathsExportGetPathName(globals, index, each) || each != name)
            continue;
        globals.pathChoice = static_cast<int16_t>(kPaths_First + index);
        return;
    }
}

int32_t ReadPaths(PathsExportGlobals& globals, const ScriptSuites& suites, const HeldDescriptor& descriptor)
{
    FourCharCode type = 0;
    FourCharCode choice = kChoice_DocumentBounds;
    if (!Has(descriptor, kKey_Paths))
        return 0;
    if (const int32_t error = descriptor.suite->getEnumeration(descriptor.object, kKey_Paths, &type, &choice))
        return error;
    if (choice == kChoice_AllPaths)
        globals.pathChoice = kPaths_All;
    if (choice != kChoice_SinglePath)
        return 0;
    CString name;
    const int32_t error = ReadPathName(suites, descriptor, name);
    if (!error && name.IsNotEmpty())
        ChoosePath(globals, name);
    return error;
}

// The name is left out when the host doesn't tell it.
int32_t PutPathName(PathsExportGlobals& globals, const ScriptSuites& suites, const HeldDescriptor& descriptor)
{
    CString name;
    if (!PathsExportGetPathName(globals, globals.pathChoice - kPaths_First, name))
        return 0;
    const std::wstring units = name.GetWString();
    HeldDescriptorReference reference(suites.references.Get());
    Velmar::HeldText text(*suites.texts.Get());
    if (const int32_t error = text.suite.makeFromUnicode(reinterpret_cast<const char16_t*>(units.data()),
                                                         static_cast<uint32_t>(units.size()), &text.string))
        return error;
    if (const int32_t error = reference.suite->make(&reference.object))
        return error;
    if (const int32_t error = reference.suite->putName(reference.object, kClass_Path, text.string))
        return error;
    return descriptor.suite->putReference(descriptor.object, kKey_WhichPath, reference.object);
}

int32_t PutAll(PathsExportGlobals& globals, const ScriptSuites& suites, const HeldDescriptor& descriptor)
{
    const bool isSingle = globals.pathChoice >= kPaths_First;
    const FourCharCode choice = isSingle                           ? kChoice_SinglePath
                                : globals.pathChoice == kPaths_All ? kChoice_AllPaths
                                                                   : kChoice_DocumentBounds;
    if (const int32_t error = PutDescriptorFile(globals.record->handleProcs, *suites.utilities.Get(),
                                                descriptor, kKey_File, globals.outputFile.GetPathBlock()))
        return error;
    if (const int32_t error =
            descriptor.suite->putEnumeration(descriptor.object, kKey_Paths, kType_Paths, choice))
        return error;
    return isSingle ? PutPathName(globals, suites, descriptor) : 0;
}

}  // namespace

bool PathsExportReadScriptParameters(PathsExportGlobals& globals)
{
    const ExportRecord& record = *globals.record;
    const DescriptorParameters* parameters = record.descriptorParameters;
    const ScriptSuites suites(record.basicSuite);
    if (!parameters || !parameters->descriptor || !suites || !record.handleProcs)
        return false;
    HeldDescriptor descriptor(suites.descriptors.Get());
    return !descriptor.suite->makeFromHandle(parameters->descriptor, &descriptor.object) &&
           !ReadFile(globals, suites, descriptor) && !ReadPaths(globals, suites, descriptor);
}

void PathsExportWriteScriptParameters(PathsExportGlobals& globals)
{
    const ExportRecord& record = *globals.record;
    DescriptorParameters* parameters = record.descriptorParameters;
    const ScriptSuites suites(record.basicSuite);
    if (!parameters || !suites || !record.handleProcs)
        return;
    parameters->recordInfo = 0;
    HeldDescriptor descriptor(suites.descriptors.Get());
    const bool isComplete =
        !descriptor.suite->make(&descriptor.object) && !PutAll(globals, suites, descriptor);
    if (parameters->descriptor)
        HostDisposeHandle(record.handleProcs, parameters->descriptor);
    parameters->descriptor = nullptr;
    if (isComplete)
        descriptor.suite->makeHandle(descriptor.object, &parameters->descriptor);
}

}  // namespace Project
