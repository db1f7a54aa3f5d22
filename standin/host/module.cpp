#include "standin/host/module.h"

#include "foundation/base/platform.h"

#include "standin/host/module_memory.h"
#include "standin/host/screens.h"

#include <algorithm>

namespace StandIn {

namespace {

constexpr std::string_view kPrefix = "Entry";

std::string_view PropertyListOf(HMODULE library)
{
    const HRSRC resource = FindResourceW(library, L"JSON_PIPL", L"JSON");
    const HGLOBAL data = resource ? LoadResource(library, resource) : nullptr;
    if (!data)
        throw ModuleError("the module has no property list");
    return {static_cast<const char*>(LockResource(data)), SizeofResource(library, resource)};
}

std::vector<std::string> ExportedNames(HMODULE library)
{
    const auto* base = reinterpret_cast<const char*>(library);
    const auto* header = reinterpret_cast<const IMAGE_DOS_HEADER*>(base);
    const auto* image = reinterpret_cast<const IMAGE_NT_HEADERS*>(base + header->e_lfanew);
    const auto& directory = image->OptionalHeader.DataDirectory[IMAGE_DIRECTORY_ENTRY_EXPORT];
    if (!directory.Size)
        return {};
    const auto* exports = reinterpret_cast<const IMAGE_EXPORT_DIRECTORY*>(base + directory.VirtualAddress);
    const auto* names = reinterpret_cast<const DWORD*>(base + exports->AddressOfNames);
    std::vector<std::string> result;
    for (DWORD i = 0; i < exports->NumberOfNames; ++i)
        result.emplace_back(base + names[i]);
    return result;
}

std::string Lower(std::string_view text)
{
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), [](unsigned char letter) { return std::tolower(letter); });
    return lower;
}

}  // namespace

Module::Module(const std::filesystem::path& path)
{
    const HMODULE library = LoadLibraryW(path.c_str());
    if (!library)
        throw ModuleError(path.string() + " can't be loaded (error " + std::to_string(GetLastError()) + ")");
    WatchMemoryOf(library);
    ShowScreensTo(library);
    const auto entryOf = [=](const std::string& name) {
        return reinterpret_cast<EntryPoint>(reinterpret_cast<void*>(GetProcAddress(library, name.c_str())));
    };
    std::vector<std::string> exported = ExportedNames(library);
    std::erase_if(exported, [](const std::string& name) { return !name.starts_with(kPrefix); });

    const Json list = ParseJson(PropertyListOf(library));
    for (const Json& properties : list["PiPLs"].Items()) {
        const std::string& name = properties["CodeEntryPointWin64"].Text();
        if (std::erase(exported, name) == 0)
            throw ModuleError("the property list names " + name + ", which the module doesn't export");
        m_plugIns.push_back({name.substr(kPrefix.size()), entryOf(name), properties});
    }
    for (const std::string& name : exported)
        m_plugIns.push_back({name.substr(kPrefix.size()), entryOf(name), {}});
}

const Module& Module::Built()
{
    wchar_t program[MAX_PATH] = {};
    GetModuleFileNameW(nullptr, program, MAX_PATH);
    static const Module module(std::filesystem::path(program).replace_filename("LumenoPlugins.dll"));
    return module;
}

const PlugIn& Module::Find(std::string_view name) const
{
    const std::string wanted = Lower(name);
    const auto plugIn = std::ranges::find_if(m_plugIns, [&](const PlugIn& each) {
        return wanted == Lower(each.name) || wanted == Lower(std::string(kPrefix) + each.name);
    });
    if (plugIn != m_plugIns.end())
        return *plugIn;
    std::string message = "there is no plug-in " + std::string(name) + "; there are";
    for (const PlugIn& each : m_plugIns)
        message += (&each == &m_plugIns.front() ? " " : ", ") + each.name;
    throw ModuleError(message);
}

}  // namespace StandIn
