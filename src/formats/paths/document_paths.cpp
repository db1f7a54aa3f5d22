#include "formats/paths/globals.h"
#include "host/memory/lent_memory.h"

#include <cstring>

namespace Project {

namespace {

constexpr FourCharCode kPathCount = "nupa"_4cc;
constexpr FourCharCode kTargetPath = "tgpa"_4cc;
constexpr FourCharCode kPathName = "unmp"_4cc;
constexpr FourCharCode kPathText = "paQZ"_4cc;
constexpr FourCharCode kDocumentName = "neun"_4cc;

ResultCode GetNumber(const ExportRecord& record, FourCharCode key, int32_t& number)
{
    intptr_t value = 0;
    Handle none = nullptr;
    const ResultCode error = record.propertyProcs->get(kHostSignature, key, 0, &value, &none);
    number = static_cast<int32_t>(value);
    return error;
}

ResultCode GetBytes(const ExportRecord& record, FourCharCode key, int32_t index, std::string& bytes)
{
    intptr_t number = 0;
    Handle handle = nullptr;
    const ResultCode error = record.propertyProcs->get(kHostSignature, key, index, &number, &handle);
    const LentHandle content(record.handleProcs, handle);
    if (error)
        return error;
    if (!content)
        return kHostLacksCapability;
    bytes.assign(content.Data(), content.Size());
    return kNoError;
}

// Some texts end with a zero, others don't.
ResultCode GetText(const ExportRecord& record, FourCharCode key, int32_t index, Velmar::CString& text)
{
    std::string bytes;
    if (const ResultCode error = GetBytes(record, key, index, bytes))
        return error;
    std::wstring units(bytes.size() / sizeof(wchar_t), L'\0');
    std::memcpy(units.data(), bytes.data(), units.size() * sizeof(wchar_t));
    text.AssignWString(units).TrimTrailingNuls();
    return kNoError;
}

bool Note(PathsExportGlobals& globals, ResultCode error)
{
    if (!globals.result)
        globals.result = error;
    return !error;
}

}  // namespace

int32_t PathsExportCountPaths(PathsExportGlobals& globals)
{
    int32_t count = 0;
    return Note(globals, GetNumber(*globals.record, kPathCount, count)) ? count : 0;
}

int32_t PathsExportGetTargetPath(const PathsExportGlobals& globals)
{
    int32_t index = 0;
    return GetNumber(*globals.record, kTargetPath, index) ? -1 : index;
}

bool PathsExportGetPathName(PathsExportGlobals& globals, int32_t index, Velmar::CString& name)
{
    return Note(globals, GetText(*globals.record, kPathName, index, name));
}

bool PathsExportGetPathText(PathsExportGlobals& globals, int32_t index, std::string& text)
{
    return Note(globals, GetBytes(*globals.record, kPathText, index, text));
}

Velmar::CString PathsExportGetDocumentName(const PathsExportGlobals& globals)
{
    Velmar::CString name;
    GetText(*globals.record, kDocumentName, 0, name);
    return name;
}

}  // namespace Project
