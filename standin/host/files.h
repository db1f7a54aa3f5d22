#pragma once
// Whole files in and out of memory. A failure is a FileError that names the file as the caller did.

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

namespace StandIn {

class FileError : public std::runtime_error {
public:
    FileError(const std::filesystem::path& path, const std::string& what);
};

std::string ReadFile(const std::filesystem::path& path);
void WriteFile(const std::filesystem::path& path, std::string_view content);

} // namespace StandIn
