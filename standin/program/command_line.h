#pragma once
// What the caller wrote. Every form takes every option and ignores those that it has no use for.

#include "host/records.h"
#include "standin/host/calls.h"
#include "standin/host/script.h"

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

namespace StandIn {

// Something is wrong with the arguments; the message says what.
class ArgumentError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// File names are empty where none was given.
struct CommandLine {
    std::vector<std::string> words;  // those of the form, such as the plug-in and the pictures
    Script script;                   // the scripting values of both kinds

    std::optional<int32_t> depth;
    std::string mode;
    std::optional<double> resolution;
    std::vector<uint8_t> foreground;  // one number for each plane, or one for all
    std::vector<uint8_t> background;
    std::filesystem::path selection;
    std::optional<Rect32> area;
    std::vector<std::pair<std::string, std::string>> properties;
    int32_t maximumSpace = 1'000'000'000;

    std::optional<Point32> size;    // of a document without a picture
    std::filesystem::path picture;  // to measure on
    std::filesystem::path paths;

    std::filesystem::path record;
    std::filesystem::path log;
    std::filesystem::path module;
    bool dialog = false;
    std::filesystem::path screenshot;  // of the dialog, which is accepted as it is
    double screenScale = 1;
    Failure failure;
    int32_t cancel = 0;
};

// The form's words come first, then scripting values as KEY=VALUE; options may stand anywhere. With all words
// there are no scripting values.
constexpr size_t kAllWords = SIZE_MAX;
CommandLine ParseCommandLine(const std::vector<std::string>& arguments, size_t wordCount);

int32_t ParseInteger(const std::string& text);   // from 0
int16_t ParseSelector(const std::string& text);  // any, also one that there isn't

}  // namespace StandIn
