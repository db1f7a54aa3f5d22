/*
 * Makes recipes for artificial scans from a table of kinds and a seed. RollScan rolls a page of
 * prints with a light background, noise, dust and shadow, then hands the recipe to the kind's
 * function, which overwrites single fields or replaces the whole list of prints. Sizes and
 * positions are in inches, and a print's x and y are its centre. All draws come from one Dice, so
 * their order and number are part of the result: an added or swapped draw changes what a seed
 * gives.
 */
#include "make_scans_kinds.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

const std::string& RollPicture(Dice& dice)
{
    // The list must not be empty, since Whole(0, -1) would divide by zero.
    const std::vector<std::string>& pictures = PicturesOfPhotos();
    return pictures[dice.Whole(0, static_cast<int32_t>(pictures.size()) - 1)];
}

// A print of any shape that fits into a cell of the page, somewhere in it. Most lie nearly straight.
ScannedPhoto RollPhotoIn(Dice& dice, double left, double top, double width, double height)
{
    constexpr double kGap = 0.12;
    // Three in four prints turn by at most 8 degrees, the rest by up to 45.
    const double angle = dice.Whole(0, 3) ? dice.Between(-8, 8) : dice.Between(-45, 45);
    const double radians = std::fabs(angle) * std::numbers::pi / 180;
    const double aspect = dice.Between(0.65, 1.5);
    // Width of the upright box around the turned print. With aspect 1.5 at 45 degrees, box width
    // and height are both 2.5 * 0.707 = 1.77.
    const double boxWidth = aspect * std::cos(radians) + std::sin(radians);  // of a print that is 1 high
    const double boxHeight = aspect * std::sin(radians) + std::cos(radians);
    // The tighter direction limits the print. For a cell of 8.27 by 11.69 and a box of 1.77 each
    // way, that is min(4.54, 6.47) = 4.54.
    const double highest = std::min((width - 2 * kGap) / boxWidth, (height - 2 * kGap) / boxHeight);
    const double photoHeight = highest * dice.Between(0.7, 1);
    // How far the centre may move either way with kGap still free at the cell's edge. As
    // photoHeight is at most highest, this does not fall below zero except by rounding.
    const double roomX = (width - boxWidth * photoHeight) / 2 - kGap;
    const double roomY = (height - boxHeight * photoHeight) / 2 - kGap;
    // Braced initialisers run from left to right, so the picture is drawn before x and y. As plain
    // function arguments the draws would have no fixed order.
    return {.picture = RollPicture(dice),
            .x = left + width / 2 + dice.Between(-roomX, roomX),
            .y = top + height / 2 + dice.Between(-roomY, roomY),
            .width = photoHeight * aspect,
            .height = photoHeight,
            .angle = angle};
}

std::vector<ScannedPhoto> RollPhotos(Dice& dice, double width, double height)
{
    constexpr std::pair<int32_t, int32_t> kGrids[] = {{1, 1}, {1, 2}, {1, 3}, {2, 2}, {2, 3}, {2, 4}};
    // The upper bound must follow the size of kGrids.
    const auto [columns, rows] = kGrids[dice.Whole(0, 5)];
    std::vector<ScannedPhoto> photos;
    // Cells go row by row. In a grid of 2 by 3, i = 3 is column 1, row 1, so left is 8.27 / 2 and
    // top is 11.69 / 3. The division i / columns must stay a whole one.
    for (int32_t i = 0; i < columns * rows; ++i)
        photos.push_back(RollPhotoIn(dice, i % columns * width / columns, i / columns * height / rows,
                                     width / columns, height / rows));
    return photos;
}

// Bit 0 of the corner means right and bit 1 means bottom, so 3 is the lower right. The angle is
// ignored: a turned print sticks out a little.
void PushIntoCorner(int32_t corner, const ScanRecipe& scan, ScannedPhoto& photo)
{
    photo.x = corner & 1 ? scan.width - photo.width / 2 : photo.width / 2;
    photo.y = corner & 2 ? scan.height - photo.height / 2 : photo.height / 2;
}

void LayIntoAllCorners(Dice& dice, ScanRecipe& scan)
{
    scan.photos.clear();
    for (int32_t corner = 0; corner < 4; ++corner) {
        scan.photos.push_back({.picture = RollPicture(dice), .width = 3.5, .height = 3.5});
        PushIntoCorner(corner, scan, scan.photos.back());
    }
}

// As hands do it: by a millimetre and half a degree it is never exact.
void LayIntoSomeCorners(Dice& dice, ScanRecipe& scan)
{
    scan.photos.clear();
    // A mask with one bit per corner. Starting at 1 guarantees at least one print; 5, for example,
    // takes corners 0 and 2, both on the left.
    const int32_t corners = dice.Whole(1, 15);
    for (int32_t corner = 0; corner < 4; ++corner) {
        if (!(corners & 1 << corner))
            continue;
        // Two prints of the greatest size still fit beside each other: 2 * 3.9 = 7.8 of 8.27
        // across, 2 * 5.5 = 11 of 11.69 down.
        ScannedPhoto photo = {.picture = RollPicture(dice),
                              .width = dice.Between(2, 3.9),
                              .height = dice.Between(2, 5.5),
                              .angle = dice.Between(-0.5, 0.5)};
        PushIntoCorner(corner, scan, photo);
        // Must follow PushIntoCorner, which overwrites x and y. The shift may carry the print
        // slightly past the scan's edge.
        photo.x += dice.Between(-0.04, 0.04);
        photo.y += dice.Between(-0.04, 0.04);
        scan.photos.push_back(photo);
    }
}

void LayCloseTogether(Dice& dice, ScanRecipe& scan)
{
    const int32_t columns = dice.Whole(1, 2);
    const int32_t rows = dice.Whole(2, 4);
    const double gap = dice.Between(0.1, 0.4);
    // Distance from one print to the next, gap included. With a gap of 0.27 and two columns it is
    // 4, so prints are 3.73 wide with centres at 2.135 and 6.135, and 0.27 stays free between them
    // and at both sides.
    const double width = (scan.width - gap) / columns;
    const double height = (scan.height - gap) / rows;
    scan.photos.clear();
    for (int32_t i = 0; i < columns * rows; ++i)
        scan.photos.push_back({.picture = RollPicture(dice),
                               .x = gap / 2 + (i % columns + 0.5) * width,
                               .y = gap / 2 + (i / columns + 0.5) * height,
                               .width = width - gap,
                               .height = height - gap,
                               .angle = dice.Between(-0.3, 0.3)});
}

struct PrintRow {
    int32_t count;
    double width, height;  // of each print
};

// Prints of the usual sizes nearly fill the glass, so hands leave little between them.
void LayRows(Dice& dice, std::initializer_list<PrintRow> rows, ScanRecipe& scan)
{
    // Even the widest gap fits two prints of 4 across: 8.25 of 8.27.
    const double gap = dice.Between(0.04, 0.25);
    double top = dice.Between(0, 0.5);
    scan.photos.clear();
    for (const PrintRow& row : rows) {
        // Each row is centred: two prints lie half a step left and right of the middle, a single
        // one exactly on it. Dividing by 2.0 keeps that half.
        for (int32_t i = 0; i < row.count; ++i)
            scan.photos.push_back({.picture = RollPicture(dice),
                                   .x = scan.width / 2 + (i - (row.count - 1) / 2.0) * (row.width + gap),
                                   .y = top + row.height / 2,
                                   .width = row.width,
                                   .height = row.height,
                                   .angle = dice.Between(-0.2, 0.2)});
        top += row.height + gap;
    }
}

void FillWithOne(Dice& dice, ScanRecipe& scan)
{
    // Half of this sticks out on each side, so no background shows along the edges.
    constexpr double kOverhang = 0.04;
    scan.width = dice.Between(4, 9);
    scan.height = dice.Between(4, 9);
    scan.photos = {{.picture = RollPicture(dice),
                    .x = scan.width / 2,
                    .y = scan.height / 2,
                    .width = scan.width + kOverhang,
                    .height = scan.height + kOverhang}};
}

// Changes the prints already in the list, so it has to run after any layout, which would replace
// them and lose the borders.
void AddWhiteBorders(Dice& dice, ScanRecipe& scan)
{
    const int32_t paper = dice.Whole(236, 255);
    const double border = dice.Between(0.1, 0.3);
    for (ScannedPhoto& photo : scan.photos) {
        // Small prints get a thinner border: at most 0.12 for a shorter side of 1, even if 0.3 was
        // rolled.
        photo.border = std::min(border, 0.12 * std::min(photo.width, photo.height));
        photo.paper = paper;
    }
}

// Of black, brown, grey or white card.
int32_t RollCard(Dice& dice)
{
    constexpr int32_t kCards[] = {25, 110, 190, 235};
    return kCards[dice.Whole(0, 3)];
}

void LayAlbumPage(Dice& dice, ScanRecipe& scan)
{
    ScannedPhoto page = {
        .width = dice.Between(6, 7.8), .height = dice.Between(8, 11.2), .paper = RollCard(dice)};
    // RollPhotos measures from the upper left, so its positions fit the page only in corner 0.
    PushIntoCorner(0, scan, page);
    scan.photos = RollPhotos(dice, page.width, page.height);
    // The card goes in front of its prints in the list; the insertion must wait until RollPhotos
    // has filled it.
    scan.photos.insert(scan.photos.begin(), page);
}

}  // namespace

std::span<const ScanKind> ScanKinds()
{
    // Static, because the returned span only points at the table.
    static constexpr ScanKind kinds[] = {
        {"white lid", [](Dice&, ScanRecipe&) {}},
        {"grey lid", [](Dice& dice, ScanRecipe& scan) { scan.background = dice.Whole(60, 200); }},
        {"much noise, 100 ppi",
         [](Dice&, ScanRecipe& scan) {
             scan.resolution = 100;
             scan.noise = 7;
         }},
        {"grey scale, 72 ppi",
         [](Dice&, ScanRecipe& scan) {
             scan.resolution = 72;
             scan.planes = 1;
         }},
        {"300 ppi", [](Dice&, ScanRecipe& scan) { scan.resolution = 300; }},
        {"transparent beside them", [](Dice&, ScanRecipe& scan) { scan.isTransparent = true; }},
        {"close together", LayCloseTogether},
        {"two 4 x 6",
         [](Dice& dice, ScanRecipe& scan) {
             LayRows(dice, {{2, 4, 6}}, scan);
         }},
        {"six 3 x 4",
         [](Dice& dice, ScanRecipe& scan) {
             LayRows(dice, {{2, 4, 3}, {2, 4, 3}, {2, 4, 3}}, scan);
         }},
        {"three 4 x 6",
         [](Dice& dice, ScanRecipe& scan) {
             LayRows(dice, {{2, 4, 6}, {1, 6, 4}}, scan);
         }},
        {"three 4 x 6, white borders",
         [](Dice& dice, ScanRecipe& scan) {
             LayRows(dice, {{2, 4, 6}, {1, 6, 4}}, scan);
             AddWhiteBorders(dice, scan);
         }},
        {"one that fills the scan", FillWithOne},
        {"four in the corners", LayIntoAllCorners},
        {"some in corners", LayIntoSomeCorners},
        {"lid 50 darker at one end",
         [](Dice& dice, ScanRecipe& scan) { (dice.Whole(0, 1) ? scan.darkerRight : scan.darkerDown) = 50; }},
        {"lid 30 darker both ways", [](Dice&, ScanRecipe& scan) { scan.darkerRight = scan.darkerDown = 30; }},
        {"the same, some in corners",
         [](Dice& dice, ScanRecipe& scan) {
             LayIntoSomeCorners(dice, scan);
             scan.darkerRight = scan.darkerDown = 30;
         }},
        {"open lid",
         [](Dice& dice, ScanRecipe& scan) {
             scan.background = dice.Whole(5, 25);
             scan.darkerRight = dice.Between(-40, 0);
             scan.darkerDown = dice.Between(-40, 0);
             // Overrides the shadow RollScan has already rolled.
             scan.shadow = 0;
         }},
        {"white borders, white lid", AddWhiteBorders},
        {"white borders, grey lid",
         [](Dice& dice, ScanRecipe& scan) {
             AddWhiteBorders(dice, scan);
             scan.background = dice.Whole(60, 200);
         }},
        {"white borders, uneven lid",
         [](Dice& dice, ScanRecipe& scan) {
             AddWhiteBorders(dice, scan);
             scan.darkerRight = scan.darkerDown = 25;
         }},
        {"white borders, in corners",
         [](Dice& dice, ScanRecipe& scan) {
             LayIntoSomeCorners(dice, scan);
             AddWhiteBorders(dice, scan);
         }},
        {"album's page, fills the scan",
         [](Dice& dice, ScanRecipe& scan) { scan.background = RollCard(dice); }},
        {"album's page, smaller", LayAlbumPage},
    };
    return kinds;
}

ScanRecipe RollScan(const ScanKind& kind, uint32_t seed)
{
    Dice dice(seed);
    ScanRecipe scan = {.name = kind.name, .width = 8.27, .height = 11.69, .resolution = 150};
    // Rolled for every kind before its change, so kinds that alter only other fields show the same
    // prints for the same seed.
    scan.photos = RollPhotos(dice, scan.width, scan.height);
    scan.background = dice.Whole(232, 252);
    scan.noise = dice.Between(0.5, 2.5);
    scan.dust = dice.Whole(0, 40);
    // About a third of the rolls fall below zero and give no shadow.
    scan.shadow = std::max(0.0, dice.Between(-0.1, 0.2));
    // Has to come last, or the defaults above would overwrite what the kind sets.
    kind.change(dice, scan);
    return scan;
}
