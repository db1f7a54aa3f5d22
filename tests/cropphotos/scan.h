#pragma once
// Makes scans as a flatbed scanner delivers them: crooked photographs on a background, with all that disturbs
// a search for them. It knows where every photograph lies, so a search can be held against it.

#include "standin/host/picture.h"

#include <array>
#include <string>
#include <vector>

struct ScannedPhoto {
    const char* picture;  // a file of tests/data/photos
    double x, y;          // its middle, in inches from the top left of the scan
    double width, height;
    double angle = 0;  // degrees, clockwise
};

struct ScanRecipe {
    const char* name;
    double width, height;  // inches
    int32_t resolution;    // pixels per inch
    std::vector<ScannedPhoto> photos;
    int32_t background = 245;    // grey
    double noise = 1.5;          // standard deviation of the background and the photographs
    int32_t dust = 0;            // specks
    double shadow = 0;           // how much darker it is just beside a photograph, from 0 to 1
    int32_t planes = 3;          // 1 or 3
    int32_t depth = 8;           // 8 or 16
    bool isTransparent = false;  // around the photographs
};

struct ScanCorner {
    double x, y;
};

struct Scan {
    StandIn::Picture picture;
    // Top left, top right, bottom right and bottom left of every photograph, in pixels.
    std::vector<std::array<ScanCorner, 4>> photos;
};

Scan MakeScan(const ScanRecipe& recipe);

// One of every kind that people have.
const std::vector<ScanRecipe>& ScanRecipes();
