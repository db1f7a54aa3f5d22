#include "formats/common/palette.h"

#include <algorithm>

namespace Project {

namespace {

// 0 when there is none.
int32_t FindGrayLevel(const FormatRecord& record, uint8_t level)
{
    for (int32_t index = 0; index < 256; ++index) {
        if (IsGrayLevel(record, index, level))
            return index;
    }
    return 0;
}

}  // namespace

void SetColor(FormatRecord& record, int32_t index, uint8_t red, uint8_t green, uint8_t blue)
{
    record.redTable[index] = red;
    record.greenTable[index] = green;
    record.blueTable[index] = blue;
}

bool IsGrayLevel(const FormatRecord& record, int32_t index, uint8_t level)
{
    return record.redTable[index] == level && record.greenTable[index] == level &&
           record.blueTable[index] == level;
}

void FillColorsFrom(FormatRecord& record, int32_t count)
{
    const uint8_t level = IsGrayLevel(record, count - 1, 0) ? 0 : 255;
    for (int32_t index = count; index < 256; ++index)
        SetColor(record, index, level, level, level);
}

ColorCount CountColors(const FormatRecord& record)
{
    if (record.imageMode != kMode_IndexedColor)
        return {};
    const uint8_t level = record.redTable[255];
    int32_t last = 255;
    while (last > 0 && (level == 0 || level == 255) && IsGrayLevel(record, last, level))
        --last;
    const int32_t black = FindGrayLevel(record, 0);
    const int32_t white = FindGrayLevel(record, 255);
    return {std::max({last, black, white}) + 1, black, level ? white : black};
}

void FitIndexes(const ColorCount& colors, int32_t entries, uint8_t* row, int32_t width)
{
    if (entries == 256)
        return;
    const int32_t black = colors.firstBlack < entries ? colors.firstBlack : 0;
    const int32_t dropped = colors.firstDropped < entries ? colors.firstDropped : black;
    for (int32_t column = 0; column < width; ++column) {
        if (row[column] >= entries)
            row[column] = static_cast<uint8_t>(row[column] < colors.count ? black : dropped);
    }
}

}  // namespace Project
