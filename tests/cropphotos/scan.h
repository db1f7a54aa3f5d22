#pragma once
// Makes scans as a flatbed scanner delivers them: crooked photographs on a background, with all that disturbs
// a search for them. It knows where every photograph lies, so a search can be held against it.

#include "standin/host/picture.h"

#include <array>
#include <string>
#include <vector>

struct ScannedPhoto {
    std::string picture = {};  // a file of tests/data/photos; none: an album's page, which is no photograph
    double x = 0, y = 0;       // its middle, in inches from the top left of the scan
    double width = 0, height = 0;
    double angle = 0;     // degrees, clockwise
    double border = 0;    // inches of white paper on every side, part of its width and height
    int32_t paper = 250;  // its grey
};

struct ScanRecipe {
    const char* name;
    double width, height;  // inches
    int32_t resolution;    // pixels per inch
    std::vector<ScannedPhoto> photos = {};
    int32_t background = 245;    // grey
    double darkerRight = 0;      // levels by which it is darker at the right border than at the left one,
    double darkerDown = 0;       // and at the bottom than at the top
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
// Top left, top right, bottom right and bottom left, in pixels.
using ScanOutline = std::array<ScanCorner, 4>;

struct Scan {
    StandIn::Picture picture;
    std::vector<ScanOutline> photos;
    std::vector<ScanOutline> pictures;  // the same without their white borders
};

// All of tests/data/photos, by name.
const std::vector<std::string>& PicturesOfPhotos();

Scan MakeScan(const ScanRecipe& recipe);

// One of every kind that people have.
const std::vector<ScanRecipe>& ScanRecipes();
