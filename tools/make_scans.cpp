// Writes made-up scans as PNG files, or searches many of them for photographs.

#include "cropphotos/scan.h"
#include "make_scans_kinds.h"
#include "standin/host/filter.h"
#include "standin/host/picture_file.h"
#include "standin/program/outlines.h"

#include <algorithm>
#include <cmath>
#include <iomanip>
#include <iostream>

using namespace StandIn;

namespace {

void WriteScans(const std::filesystem::path& folder)
{
    // Writes one picture for each recipe, named after it. The folder has to exist by now, and main
    // sees to that.
    for (const ScanRecipe& recipe : ScanRecipes()) {
        WritePicture(folder / (std::string(recipe.name) + ".png"), MakeScan(recipe).picture);
        std::cout << recipe.name << ".png: " << recipe.photos.size() << " photographs" << std::endl;
    }
}

// How far the farthest corner is off. The search may take any side for the base, and sees nothing beyond the
// scan.
double DistanceBetween(const ScanOutline& photo, const Outline& found, const Picture& scan)
{
    // Moves corners beyond the scan to its edge, for the truth and the find alike. A photograph
    // that sticks out is thus judged by the part that can be seen.
    const auto toScan = [&](double x, double y) {
        return Corner{std::clamp(x, 0.0, 1.0 * scan.width), std::clamp(y, 0.0, 1.0 * scan.height)};
    };
    double nearest = HUGE_VAL;
    // Tries each corner of the find as the first. A start counts as much as its worst corner, and
    // the best start wins. The direction around the outline must be the same in both.
    for (int32_t first = 0; first < 4; ++first) {
        double farthest = 0;
        for (int32_t i = 0; i < 4; ++i) {
            const Corner& corner = found[(first + i) % 4];
            const Corner a = toScan(photo[i].x, photo[i].y);
            const Corner b = toScan(corner.x + 0.5, corner.y + 0.5);
            farthest = std::max(farthest, std::hypot(a.x - b.x, a.y - b.y));
        }
        nearest = std::min(nearest, farthest);
    }
    return nearest;
}

// With or without its white border.
bool IsFound(const Scan& scan, size_t photo, const Outline& outline)
{
    // Multiplied by the resolution this gives pixels: at 300 per inch, each corner may be up to 30
    // pixels off.
    constexpr double kInches = 0.1;
    const auto isNear = [&](const ScanOutline& truth) {
        return DistanceBetween(truth, outline, scan.picture) <= kInches * scan.picture.resolution;
    };
    return isNear(scan.photos[photo]) || isNear(scan.pictures[photo]);
}

std::vector<Outline> Search(const Picture& scan)
{
    Document document(scan);
    const FilterOutcome outcome = Filter("CropPhotos").Run(document);
    // A filter that fails ends the whole run through the handler in main and isn't counted as
    // missed photographs.
    if (!outcome.Succeeded())
        throw std::runtime_error(Describe(outcome));
    // The outlines are read from what the filter recorded, with an empty script in its place if it
    // recorded nothing.
    return OutlinesIn(outcome.recorded.value_or(Script()));
}

struct Tally {
    int32_t rightScans = 0;
    int32_t photos = 0;
    int32_t missed = 0;
    int32_t extra = 0;  // outlines of nothing, or of what has one already
};

// False when the outlines aren't those of the photographs.
bool Judge(const Scan& scan, std::vector<Outline> outlines, Tally& tally)
{
    int32_t missed = 0;
    for (size_t photo = 0; photo < scan.photos.size(); ++photo) {
        // The outlines are a copy, so each one can be struck off once it has its photograph. With
        // two photographs and three outlines, two of them around the first, one is left over:
        // nothing missed, one extra, and the scan isn't right.
        const auto found = std::ranges::find_if(
            outlines, [&](const Outline& outline) { return IsFound(scan, photo, outline); });
        if (found == outlines.end())
            ++missed;
        else
            outlines.erase(found);
    }
    const bool isRight = !missed && outlines.empty();
    tally.rightScans += isRight;
    tally.photos += static_cast<int32_t>(scan.photos.size());
    tally.missed += missed;
    tally.extra += static_cast<int32_t>(outlines.size());
    return isRight;
}

void PrintRow(const std::string& name, std::initializer_list<std::string> columns)
{
    // A width holds for one output only and is set anew for each column. Longer text isn't cut and
    // pushes the rest to the right.
    std::cout << std::left << std::setw(32) << name << std::right;
    for (const std::string& column : columns)
        std::cout << std::setw(13) << column;
    std::cout << std::endl;
}

// Scans that don't come out right are written to the folder, with the outlines drawn onto them.
void SearchScans(const std::filesystem::path& folder, int32_t count)
{
    PrintRow(std::to_string(count) + " scans of each kind",
             {"right scans", "photographs", "missed", "extra"});
    for (const ScanKind& kind : ScanKinds()) {
        Tally tally;
        // The seed goes into the roll and into the file name, so a written picture tells which
        // scan to make again.
        for (int32_t seed = 1; seed <= count; ++seed) {
            Scan scan = MakeScan(RollScan(kind, seed));
            const std::vector<Outline> outlines = Search(scan.picture);
            if (Judge(scan, outlines, tally))
                continue;
            // Draws into the scan itself, so this has to come after the search and the judging.
            DrawOutlines(outlines, scan.picture);
            WritePicture(folder / (std::string(kind.name) + " " + std::to_string(seed) + ".png"),
                         scan.picture);
        }
        PrintRow(kind.name, {std::to_string(tally.rightScans), std::to_string(tally.photos),
                             std::to_string(tally.missed), std::to_string(tally.extra)});
    }
}

}  // namespace

// Returns 2 for a wrong number of arguments, 1 for a failure and 0 when the run got to its end,
// even if some scans didn't come out right. With COUNT it searches, and without it the fixed scans
// are written.
int main(int argc, char** argv)
{
    if (argc != 2 && argc != 3) {
        std::cerr << "usage: make_scans FOLDER [COUNT]\n";
        return 2;
    }
    try {
        // Takes the argument for UTF-8. Creating the folder is no error if it is there already.
        const std::filesystem::path folder = std::filesystem::u8path(argv[1]);
        std::filesystem::create_directories(folder);
        if (argc == 3)
            SearchScans(folder, std::stoi(argv[2]));
        else
            WriteScans(folder);
        return 0;
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
        return 1;
    }
}
