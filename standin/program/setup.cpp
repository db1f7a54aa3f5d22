/*
 * Turns the command line into what a run needs: the module and its plug-in, the document, the
 * options and the name of the result. OpenDocument is the centre: it reads the picture, brings it
 * to the wanted depth and mode, and adds paths, properties, colours, selection and area. What
 * doesn't fit together ends as an ArgumentError or a FileError, before a plug-in is called.
 */
#include "standin/program/setup.h"

#include "standin/direct/formats.h"
#include "standin/host/export.h"
#include "standin/host/files.h"
#include "standin/host/modes.h"
#include "standin/host/picture_file.h"
#include "standin/host/script_json.h"
#include "standin/program/parameters.h"

#include <algorithm>
#include <iostream>

namespace StandIn {

namespace {

ImageMode ChosenMode(const CommandLine& line, const Picture& picture)
{
    if (line.mode.empty())
        return UsualMode(picture.planes, picture.depth);
    const ModeInfo* info = FindMode(line.mode, picture.depth);
    // A bitmap's samples are held in 8 bits here, so a mode that isn't found for 8 bits is looked
    // up with 1 as well. FitToMode then makes the samples black and white.
    if (!info && picture.depth == 8)
        info = FindMode(line.mode, 1);
    if (!info)
        throw ArgumentError(
            "there is no mode " + line.mode + " with " + std::to_string(picture.depth) +
            " bits; modes are GrayScale, RGBColor, CMYKColor, LABColor, IndexedColor, HSLColor, " +
            "HSBColor, Multichannel, Duotone and Bitmap");
    // A mode with 0 planes takes any number. For one with three planes, a picture of three or four
    // passes; two or five are refused.
    if (info->planes && picture.planes != info->planes && picture.planes != info->planes + 1)
        throw ArgumentError("--mode: " + std::string(info->name) + " has " + std::to_string(info->planes) +
                            (info->planes == 1 ? " plane" : " planes") +
                            " and perhaps one for transparency; the picture has " +
                            std::to_string(picture.planes));
    return info->mode;
}

// One number stands for all planes.
std::array<uint8_t, 4> ChosenColor(const std::vector<uint8_t>& samples)
{
    // The single number 10 gives 10, 10, 10, 10, while 10, 20, 30 gives 10, 20, 30, 0. Numbers
    // after the fourth are ignored.
    std::array<uint8_t, 4> color = {};
    for (size_t plane = 0; plane < color.size(); ++plane)
        color[plane] = samples.size() == 1 ? samples[0] : plane < samples.size() ? samples[plane] : 0;
    return color;
}

// Bitmaps are black and white. Without a palette, indexes are levels of grey.
void FitToMode(Picture& picture, ImageMode mode)
{
    // The limit lies in the middle: 127 becomes 0 and 128 becomes 255.
    if (mode == kMode_Bitmap) {
        for (uint8_t& sample : picture.samples)
            sample = sample < 128 ? 0 : 255;
    } else if (mode == kMode_IndexedColor && picture.palette.empty()) {
        for (int32_t i = 0; i < 256; ++i) {
            const auto level = static_cast<uint8_t>(i);
            picture.palette.push_back({level, level, level});
        }
    }
}

Picture OpenSelection(const std::filesystem::path& path, const Picture& picture)
{
    // Converted before the checks, so a grey picture of another depth serves as well.
    Picture selection = ConvertDepth(ExpandPalette(ReadPicture(path)), 8);
    if (selection.planes != 1)
        throw FileError(path, "a selection is a grey picture without transparency");
    if (selection.width != picture.width || selection.height != picture.height)
        throw FileError(path, "a selection is as large as the picture");
    return selection;
}

// The text is tried as JSON first: 12 becomes a number, true becomes 1, and an object has to hold
// data. Quotes keep a number a text: "12" with them is the text 12.
Property PropertyFrom(const std::string& key, const std::string& text)
{
    Json value;
    try {
        value = ParseJson(text);
    } catch (const JsonError&) {
        // What isn't JSON, such as a plain word, is the text itself, so the caller needn't quote
        // it.
        value = text;
    }
    if (value.IsInteger() || value.IsFlag())
        return value.IsFlag() ? intptr_t{value.Flag()} : static_cast<intptr_t>(value.Integer());
    if (value.IsObject()) {
        const Value bytes = ValueFromJson(value);
        if (!bytes.As<Data>())
            throw ArgumentError("--property: a value is a number, a text or {\"data\": \"00ff\"}");
        return bytes.As<Data>()->bytes;
    }
    // These are UTF-16 with a zero at the end.
    static constexpr std::string_view kWideTexts[] = {"unnm", "unmp", "neun", "svlp"};
    // JSON of another kind, such as 3.5 or a list, stays as the caller typed it.
    const std::string& content = value.IsText() ? value.Text() : text;
    if (std::ranges::find(kWideTexts, key) == std::end(kWideTexts))
        return content;
    // The path serves only to get from the caller's text to UTF-16. The zero is added by hand, as
    // it has to count in the length of the view.
    return std::u16string_view(PathOf(content).u16string() + u'\0');
}

std::vector<Path> OpenPaths(const std::filesystem::path& file)
{
    const std::string content = ReadFile(file);
    // An empty file means no paths and isn't parsed.
    if (content.empty())
        return {};
    std::vector<Path> paths;
    try {
        const Json list = ParseJson(content);
        for (const Json& path : list.Items())
            paths.push_back({path["name"].Text(), path["text"].Text(), path["target"].Flag()});
        // Thrown inside the try, so that this error too becomes a FileError that names the file.
        if (!list.IsList())
            throw JsonError("the paths aren't a list");
    } catch (const JsonError& error) {
        throw FileError(file, error.what());
    }
    return paths;
}

}  // namespace

// A named module is loaded at the first call and kept until the program ends, so references to its
// plug-ins stay valid. Later calls get the same one, whatever name they bring: a process works
// with one module.
const Module& ChosenModule(const CommandLine& line)
{
    if (line.module.empty())
        return Module::Built();
    static const Module module(line.module);
    return module;
}

// A plug-in without properties counts as a format.
std::string KindOf(const PlugIn& plugIn)
{
    return plugIn.properties.IsNull() ? "Format" : plugIn.properties["Kind"].Text();
}

// The name alone isn't enough: a plug-in of another kind is refused, and the message lists those
// of the right kind.
const PlugIn& FindPlugIn(const CommandLine& line, const std::string& name, std::string_view kind)
{
    const PlugIn& plugIn = ChosenModule(line).Find(name);
    if (KindOf(plugIn) == kind)
        return plugIn;
    std::string names;
    for (const PlugIn& each : ChosenModule(line).PlugIns()) {
        if (KindOf(each) == kind)
            names += (names.empty() ? "" : ", ") + each.name;
    }
    throw ArgumentError(plugIn.name + " is no " + std::string(kind) + "; these are: " + names);
}

const PlugIn& FindFormat(const CommandLine& line, const std::string& name)
{
    // FindPlugIn goes first, for its check of the kind. The lookup among the formats then uses the
    // plug-in's own name instead of the one that the caller typed.
    const PlugIn& format = FindFormat(ChosenModule(line), FindPlugIn(line, name, "Format").name);
    if (IsDrivenDirectly(format))
        std::cout << format.name << " isn't offered to the host; its plug-in class is called directly.\n";
    return format;
}

// Sets what doesn't depend on the picture, so opened and new documents share it. A resolution that
// isn't given leaves the document's own.
void DescribeDocument(const CommandLine& line, Document& document)
{
    document.resolution = line.resolution.value_or(document.resolution);
    document.maximumSpace = line.maximumSpace;
    SetPaths(document, line.paths.empty() ? std::vector<Path>() : OpenPaths(line.paths));
    for (const auto& [key, value] : line.properties)
        document.properties.Set(std::string_view(key), PropertyFrom(key, value));
}

// The order counts. The mode is chosen after the palette and the depth have been dealt with, as it
// is checked against the planes and bits that result, and the samples are fitted to it last.
Document OpenDocument(const CommandLine& line, const std::filesystem::path& path)
{
    Picture picture = ReadPicture(path);
    // The palette is kept only if the caller asks for indexed colour. The comparison is one of
    // addresses, so FindMode and InfoOf have to answer the same entry for a mode.
    if (line.mode.empty() || FindMode(line.mode, 8) != &InfoOf(kMode_IndexedColor))
        picture = ExpandPalette(picture);
    if (line.depth)
        picture = ConvertDepth(picture, *line.depth);
    const ImageMode mode = ChosenMode(line, picture);
    FitToMode(picture, mode);
    Document document(std::move(picture), mode);
    DescribeDocument(line, document);
    if (!line.foreground.empty())
        document.foreground = ChosenColor(line.foreground);
    if (!line.background.empty())
        document.background = ChosenColor(line.background);
    if (!line.selection.empty())
        document.selection = OpenSelection(line.selection, document.picture);
    document.area = line.area;
    // The right and bottom edges are exclusive: in a picture 300 wide, a right edge of 300 is
    // allowed and 301 isn't.
    if (line.area &&
        (line.area->right > document.picture.width || line.area->bottom > document.picture.height))
        throw ArgumentError("--area: it reaches beyond the picture, which has " +
                            std::to_string(document.picture.width) + " x " +
                            std::to_string(document.picture.height) + " pixels");
    return document;
}

Document NewDocument(const CommandLine& line)
{
    const Point32 size = line.size.value_or(Point32{480, 640});
    Document document(Picture(size.h, size.v, 3));
    DescribeDocument(line, document);
    return document;
}

// Meant to be called before the run, so that a wrong ending shows before the plug-in has done its
// work.
std::filesystem::path ResultPath(const std::string& name)
{
    std::filesystem::path path = PathOfNewFile(name);
    if (!IsPictureName(path))
        throw FileError(path, "the name of a picture ends in .png, .pam or .pfm");
    return path;
}

// Passes the script on unchecked. The overload with a plug-in replaces it with the fitted one, and
// throws if it doesn't suit that plug-in.
RunOptions ChosenRunOptions(const CommandLine& line)
{
    return {
        .script = line.script,
        .playInfo = line.dialog ? kPlay_ShowDialog : kPlay_Silent,
        .failure = line.failure,
        .cancel = line.cancel,
    };
}

RunOptions ChosenRunOptions(const CommandLine& line, const PlugIn& plugIn)
{
    RunOptions options = ChosenRunOptions(line);
    options.script = FitScript(plugIn, line.script);
    return options;
}

}  // namespace StandIn
