#pragma once
// Whole files in and out of memory, and their names as the caller writes them: in UTF-8, with slashes. A
// failure is a FileError that names the file.

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

namespace StandIn {

class FileError : public std::runtime_error {
public:
    FileError(const std::filesystem::path& path, const std::string& what);
};

std::filesystem::path PathOf(std::string_view name);
// In a folder that there is. The whole path, as a dialog for files may change the current folder.
std::filesystem::path PathOfNewFile(std::string_view name);
std::string NameOf(const std::filesystem::path& path);

std::string ReadFile(const std::filesystem::path& path);
void WriteFile(const std::filesystem::path& path, std::string_view content);

}  // namespace StandIn
