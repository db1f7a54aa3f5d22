/*
 * Supplies documents for trying out plug-ins. SampleDocument opens the caller's picture or draws
 * one. DocumentFor then finds a variant of it for a given format, by writing with that format
 * until a write succeeds.
 */
#include "standin/program/sample.h"

#include "standin/host/format.h"
#include "standin/program/setup.h"

namespace StandIn {

namespace {

// Soft colours, edges and some noise, as photographs have them.
Picture DrawPicture(const Point32& size)
{
    Picture picture(size.h, size.v, 3);
    // A fixed start makes the same picture each time, so the files of two runs can be compared.
    // The unsigned product below wraps around by design.
    uint32_t noise = 1;
    for (int32_t row = 0; row < size.v; ++row) {
        uint8_t* sample = picture.Row(row);
        const float down = static_cast<float>(row) / static_cast<float>(size.v);
        for (int32_t column = 0; column < size.h; ++column) {
            const float across = static_cast<float>(column) / static_cast<float>(size.h);
            noise = noise * 1664525 + 1013904223;
            // Squares of 250 pixels are raised by 0 and 40 in turn. The noise adds its top four
            // bits, 0 to 15. With at most 200 from the colours, the sum reaches 200 + 40 + 15 =
            // 255 and still fits a byte.
            const int32_t edge = (row / 250 + column / 250) % 2 * 40;
            const int32_t grain = static_cast<int32_t>(noise >> 28);
            *sample++ = static_cast<uint8_t>(200 * across + edge + grain);
            *sample++ = static_cast<uint8_t>(200 * down + edge + grain);
            *sample++ = static_cast<uint8_t>(200 * (1 - across * down) + edge + grain);
        }
    }
    return picture;
}

Document MakeIndexed(const Document& document)
{
    Picture picture(document.picture.width, document.picture.height, 1);
    // The first byte of each pixel becomes its index: with three bytes per pixel, pixel 2 takes
    // byte 6. The grey palette below maps each index to the same level.
    for (size_t i = 0; i < picture.samples.size(); ++i)
        picture.samples[i] = document.picture.samples[i * document.picture.PixelBytes()];
    for (int32_t index = 0; index < 256; ++index) {
        const auto level = static_cast<uint8_t>(index);
        picture.palette.push_back({level, level, level});
    }
    return Document(std::move(picture), kMode_IndexedColor);
}

}  // namespace

Document SampleDocument(const CommandLine& line, const Point32& usualSize)
{
    if (!line.picture.empty())
        return OpenDocument(line, line.picture);
    Document document(DrawPicture(line.size.value_or(usualSize)));
    document.maximumSpace = line.maximumSpace;
    return document;
}

Document DocumentFor(const PlugIn& format, const Document& original, const std::filesystem::path& file,
                     const RunOptions& options)
{
    Document document = original;
    if (Format(format).Write(document, file, options).Succeeded())
        return document;
    document = Document(ConvertDepth(original.picture, 32));
    if (Format(format).Write(document, file, options).Succeeded())
        return document;
    // The last resort isn't tried here. The caller learns from his own write whether the format
    // takes it.
    return MakeIndexed(original);
}

}  // namespace StandIn
