#pragma once
// The colour table of an indexed image, on its way between the record and a file.

#include "host/records.h"

namespace Project {

void SetColor(FormatRecord& record, int32_t index, uint8_t red, uint8_t green, uint8_t blue);
bool IsGrayLevel(const FormatRecord& record, int32_t index, uint8_t level);

// After a file's colours, of which there is at least one: black when the last of them is, else white.
void FillColorsFrom(FormatRecord& record, int32_t count);

// The entries in use. A run of black or of white ones at the table's end is left out.
struct ColorCount {
    int32_t count = 0;
    int32_t firstBlack = 0;
    int32_t firstDropped = 0;  // the written entry of the same colour as those that are left out
};
ColorCount CountColors(const FormatRecord& record);  // none unless the image is indexed

// For a file with so many entries. An index left out gets the entry of the same colour, one of a colour that
// finds no room black.
void FitIndexes(const ColorCount& colors, int32_t entries, uint8_t* row, int32_t width);

}  // namespace Project
