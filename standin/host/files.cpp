/*
 * Turns UTF-8 names into paths and back and moves whole files between disk and strings, throwing a
 * FileError with the file's name when one can't be opened, read or written.
 */
#include "standin/host/files.h"

#include <fstream>

namespace StandIn {

FileError::FileError(const std::filesystem::path& path, const std::string& what)
    : std::runtime_error(NameOf(path) + ": " + what)
{
}

std::filesystem::path PathOf(std::string_view name)
{
    return std::u8string(name.begin(), name.end());
}

std::filesystem::path PathOfNewFile(std::string_view name)
{
    // Made absolute first, since a bare "a.png" has an empty parent_path, which is no directory.
    const std::filesystem::path path = std::filesystem::absolute(PathOf(name));
    if (!std::filesystem::is_directory(path.parent_path()))
        throw FileError(PathOf(name), "there is no such folder");
    return path;
}

std::string NameOf(const std::filesystem::path& path)
{
    const std::u8string name = path.generic_u8string();
    // Wine shows the machine's files on this drive.
    const size_t start = name.starts_with(u8"Z:/") ? 2 : 0;
    // "Z:/home/a.png" becomes "/home/a.png", as only the drive's two characters go.
    return std::string(name.begin() + start, name.end());
}

std::string ReadFile(const std::filesystem::path& path)
{
    // Opened at its end, so that tellg gives the size for the buffer.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file)
        throw FileError(path, std::filesystem::exists(path) ? "can't be opened" : "there is no such file");
    std::string content(static_cast<size_t>(file.tellg()), '\0');
    file.seekg(0);
    if (!file.read(content.data(), static_cast<std::streamsize>(content.size())))
        throw FileError(path, "can't be read");
    return content;
}

void WriteFile(const std::filesystem::path& path, std::string_view content)
{
    std::ofstream file(path, std::ios::binary | std::ios::trunc);
    if (!file)
        throw FileError(path, "can't be created");
    file.write(content.data(), static_cast<std::streamsize>(content.size()));
    file.close();
    // Checked after close, as buffered bytes may reach the disk only then and fail there.
    if (!file)
        throw FileError(path, "can't be written");
}

}  // namespace StandIn
