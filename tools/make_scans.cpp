// Writes the made-up scans as PNG files: make_scans FOLDER

#include "cropphotos/scan.h"
#include "standin/host/picture_file.h"

#include <iostream>

int main(int argc, char** argv)
{
    if (argc != 2) {
        std::cerr << "usage: make_scans FOLDER\n";
        return 2;
    }
    try {
        const std::filesystem::path folder = std::filesystem::u8path(argv[1]);
        std::filesystem::create_directories(folder);
        for (const ScanRecipe& recipe : ScanRecipes()) {
            StandIn::WritePicture(folder / (std::string(recipe.name) + ".png"), MakeScan(recipe).picture);
            std::cout << recipe.name << ".png: " << recipe.photos.size() << " photographs" << std::endl;
        }
        return 0;
    } catch (const std::exception& problem) {
        std::cerr << problem.what() << "\n";
        return 1;
    }
}
