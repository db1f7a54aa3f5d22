#include "cropphotos/scan.h"

#include "standin/host/picture_file.h"

#include <algorithm>
#include <cmath>
#include <random>

using StandIn::Picture;

namespace {

constexpr const char* kPictureFolder = TEST_DATA_FOLDER "/photos";
constexpr double kPi = 3.14159265358979323846;
constexpr double kShadowWidth = 0.06;  // inches

struct Color {
    float planes[3];
};

// A photograph in its place: its picture, and the way from the scan's pixels to it.
class PlacedPhoto {
public:
    PlacedPhoto(const ScannedPhoto& photo, int32_t resolution)
        : m_x(photo.x * resolution)
        , m_y(photo.y * resolution)
        , m_width(photo.width * resolution)
        , m_height(photo.height * resolution)
        , m_border(photo.border * resolution)
        , m_paper(static_cast<float>(photo.paper))
        , m_cos(std::cos(photo.angle * kPi / 180))
        , m_sin(std::sin(photo.angle * kPi / 180))
    {
        if (!photo.picture.empty())
            m_picture = StandIn::ReadPicture(std::filesystem::path(kPictureFolder) / photo.picture);
    }

    // From the photograph's top left corner, in pixels of the scan.
    ScanCorner ToPhoto(double x, double y) const
    {
        const double dx = x - m_x;
        const double dy = y - m_y;
        return {m_cos * dx + m_sin * dy + m_width / 2, m_cos * dy - m_sin * dx + m_height / 2};
    }

    // Of the photograph, or of what lies that far inside of its edges.
    ScanOutline Corners(double inset = 0) const
    {
        const auto corner = [&](double dx, double dy) {
            return ScanCorner{m_x + m_cos * dx - m_sin * dy, m_y + m_sin * dx + m_cos * dy};
        };
        const double w = m_width / 2 - inset;
        const double h = m_height / 2 - inset;
        return {corner(-w, -h), corner(w, -h), corner(w, h), corner(-w, h)};
    }

    // How far a place lies inside of the nearest edge; negative outside.
    double Depth(const ScanCorner& place) const
    {
        return std::min({place.x, place.y, m_width - place.x, m_height - place.y});
    }

    Color Sample(const ScanCorner& place) const
    {
        if (m_picture.samples.empty() || (m_border > 0 && Depth(place) < m_border))
            return {{m_paper, m_paper, m_paper}};
        const auto toPicture = [&](double position, double size, int32_t pixels) {
            return std::clamp((position - m_border) / (size - 2 * m_border) * pixels - 0.5, 0.0,
                              pixels - 1.0);
        };
        const double x = toPicture(place.x, m_width, m_picture.width);
        const double y = toPicture(place.y, m_height, m_picture.height);
        const int32_t left = std::min(static_cast<int32_t>(x), m_picture.width - 2);
        const int32_t top = std::min(static_cast<int32_t>(y), m_picture.height - 2);
        const float fx = static_cast<float>(x - left);
        const float fy = static_cast<float>(y - top);
        Color color;
        for (int32_t plane = 0; plane < 3; ++plane) {
            const auto at = [&](int32_t row, int32_t column) -> float {
                return m_picture.Row(row)[column * m_picture.planes + std::min(plane, m_picture.planes - 1)];
            };
            const float above = at(top, left) * (1 - fx) + at(top, left + 1) * fx;
            const float below = at(top + 1, left) * (1 - fx) + at(top + 1, left + 1) * fx;
            color.planes[plane] = above * (1 - fy) + below * fy;
        }
        return color;
    }

private:
    Picture m_picture;
    double m_x, m_y, m_width, m_height;
    double m_border;
    float m_paper;
    double m_cos, m_sin;
};

// Planes of floats from 0 to 255; the last one is the transparency.
struct Canvas {
    explicit Canvas(const ScanRecipe& recipe)
        : width(static_cast<int32_t>(recipe.width * recipe.resolution))
        , height(static_cast<int32_t>(recipe.height * recipe.resolution))
        , opacity(static_cast<size_t>(width) * height, 0.0f)
    {
        pixels.reserve(opacity.size());
        for (int32_t y = 0; y < height; ++y) {
            for (int32_t x = 0; x < width; ++x) {
                const double darker = recipe.darkerRight * x / width + recipe.darkerDown * y / height;
                const float grey = static_cast<float>(recipe.background - darker);
                pixels.push_back({{grey, grey, grey}});
            }
        }
    }

    int32_t width, height;
    std::vector<Color> pixels;
    std::vector<float> opacity;
};

void Paint(Canvas& canvas, const PlacedPhoto& photo, const ScanRecipe& recipe)
{
    const double shadowWidth = kShadowWidth * recipe.resolution;
    for (int32_t y = 0; y < canvas.height; ++y) {
        for (int32_t x = 0; x < canvas.width; ++x) {
            const ScanCorner place = photo.ToPhoto(x + 0.5, y + 0.5);
            const double depth = photo.Depth(place);
            if (depth < -shadowWidth)
                continue;
            const size_t index = static_cast<size_t>(y) * canvas.width + x;
            const float cover = static_cast<float>(std::clamp(depth + 0.5, 0.0, 1.0));
            const float shade =
                static_cast<float>(1 - recipe.shadow * std::clamp(1 + depth / shadowWidth, 0.0, 1.0));
            const Color color = photo.Sample(place);
            for (int32_t plane = 0; plane < 3; ++plane) {
                float& value = canvas.pixels[index].planes[plane];
                value = value * shade * (1 - cover) + color.planes[plane] * cover;
            }
            canvas.opacity[index] = std::max(canvas.opacity[index], cover);
        }
    }
}

void PaintDust(Canvas& canvas, const ScanRecipe& recipe, std::minstd_rand& random)
{
    for (int32_t i = 0; i < recipe.dust; ++i) {
        const int32_t size = 1 + static_cast<int32_t>(random() % 4) * recipe.resolution / 300;
        const int32_t left = static_cast<int32_t>(random() % canvas.width);
        const int32_t top = static_cast<int32_t>(random() % canvas.height);
        for (int32_t y = top; y < std::min(top + size, canvas.height); ++y) {
            for (int32_t x = left; x < std::min(left + size, canvas.width); ++x)
                canvas.pixels[static_cast<size_t>(y) * canvas.width + x] = {{90, 85, 80}};
        }
    }
}

void AddNoise(Canvas& canvas, double deviation, std::minstd_rand& random)
{
    // The sum of two even distributions is near enough to a normal one.
    const float scale = static_cast<float>(deviation * std::sqrt(6.0) / 65536);
    for (Color& color : canvas.pixels) {
        for (float& value : color.planes) {
            const uint32_t bits = static_cast<uint32_t>(random()) ^ static_cast<uint32_t>(random()) << 16;
            value += (static_cast<float>(bits & 0xFFFF) + static_cast<float>(bits >> 16) - 65536) * scale;
        }
    }
}

template <typename Sample>
void Store(const Canvas& canvas, const ScanRecipe& recipe, float white, Picture& picture)
{
    Sample* out = picture.Row<Sample>(0);
    for (size_t i = 0; i < canvas.pixels.size(); ++i) {
        const float* color = canvas.pixels[i].planes;
        const auto store = [&](float value) {
            *out++ = static_cast<Sample>(std::clamp(value, 0.0f, 255.0f) * white / 255 + 0.5f);
        };
        if (recipe.planes == 1)
            store((color[0] + 2 * color[1] + color[2]) / 4);
        else
            std::for_each(color, color + 3, store);
        if (recipe.isTransparent)
            store(canvas.opacity[i] * 255);
    }
}

}  // namespace

const std::vector<std::string>& PicturesOfPhotos()
{
    static const std::vector<std::string> names = [] {
        std::vector<std::string> found;
        for (const auto& entry : std::filesystem::directory_iterator(kPictureFolder)) {
            if (entry.path().extension() == ".png")
                found.push_back(entry.path().filename().string());
        }
        std::ranges::sort(found);
        return found;
    }();
    return names;
}

Scan MakeScan(const ScanRecipe& recipe)
{
    Canvas canvas(recipe);
    std::minstd_rand random(recipe.resolution + 1);
    Scan scan;
    for (const ScannedPhoto& photo : recipe.photos) {
        const PlacedPhoto placed(photo, recipe.resolution);
        Paint(canvas, placed, recipe);
        if (photo.picture.empty())
            continue;
        scan.photos.push_back(placed.Corners());
        scan.pictures.push_back(placed.Corners(photo.border * recipe.resolution));
    }
    PaintDust(canvas, recipe, random);
    AddNoise(canvas, recipe.noise, random);
    scan.picture =
        Picture(canvas.width, canvas.height, recipe.planes + (recipe.isTransparent ? 1 : 0), recipe.depth);
    scan.picture.resolution = recipe.resolution;
    if (recipe.depth == 16)
        Store<uint16_t>(canvas, recipe, 32768, scan.picture);
    else
        Store<uint8_t>(canvas, recipe, 255, scan.picture);
    return scan;
}

const std::vector<ScanRecipe>& ScanRecipes()
{
    static const std::vector<ScanRecipe> recipes = {
        {.name = "two-white-150",
         .width = 8.27,
         .height = 11.69,
         .resolution = 150,
         .photos = {{"chelsea.png", 3.2, 3, 5, 3.5, -7}, {"coffee.png", 4.6, 8, 6, 4, 12}}},
        {.name = "four-white-300",
         .width = 8.27,
         .height = 11.69,
         .resolution = 300,
         .photos = {{"chelsea.png", 2.1, 1.9, 3.3, 2.4, 4},
                    {"coffee.png", 6, 2.4, 3.3, 2.2, -20},
                    {"camera.png", 2.3, 7, 2.9, 2.9, 30},
                    {"coffee.png", 6.3, 8.5, 3, 4.5, -2}},
         .dust = 60,
         .shadow = 0.15},
        {.name = "six-grey-200",
         .width = 8.27,
         .height = 11.69,
         .resolution = 200,
         .photos = {{"chelsea.png", 2, 1.8, 3, 2.2, 3},
                    {"coffee.png", 6, 1.9, 3.2, 2.2, -5},
                    {"camera.png", 2.1, 5.5, 2.4, 2.4, 15},
                    {"chelsea.png", 6, 5.6, 3, 2.1, -30},
                    {"coffee.png", 2.2, 9.4, 3.3, 2.4, 1},
                    {"camera.png", 6.1, 9.3, 2.6, 2.6, -11}},
         .background = 120,
         .dust = 40},
        {.name = "three-noisy-100",
         .width = 8.27,
         .height = 11.69,
         .resolution = 100,
         .photos = {{"chelsea.png", 2.9, 2.4, 4, 2.8, -15},
                    {"coffee.png", 5.4, 6, 4.2, 3, 8},
                    {"camera.png", 2.6, 9.2, 3, 3, 22}},
         .background = 225,
         .noise = 7},
        {.name = "border-150",
         .width = 8.27,
         .height = 11.69,
         .resolution = 150,
         .photos = {{"chelsea.png", 2.5, 1.9, 5, 3.8, 0}, {"coffee.png", 5.5, 9.4, 5.54, 4.58, 0}}},
        {.name = "two-grey-scale-72",
         .width = 8.27,
         .height = 11.69,
         .resolution = 72,
         .photos = {{"camera.png", 3, 3, 4, 4, 10}, {"coffee.png", 4.5, 8.5, 6, 4, -3}},
         .planes = 1},
        {.name = "two-deep-150",
         .width = 6,
         .height = 8,
         .resolution = 150,
         .photos = {{"coffee.png", 2.9, 2, 4.5, 3, 6}, {"chelsea.png", 3.1, 5.9, 4.5, 3, -9}},
         .depth = 16},
        {.name = "two-transparent-300",
         .width = 5,
         .height = 6,
         .resolution = 300,
         .photos = {{"coffee.png", 2.5, 1.6, 3.2, 2.1, -12}, {"chelsea.png", 2.5, 4.5, 3.2, 2.1, 5}},
         .isTransparent = true},
        {.name = "two-white-600",
         .width = 5,
         .height = 4,
         .resolution = 600,
         .photos = {{"coffee.png", 1.3, 2, 1.7, 2.5, 9}, {"chelsea.png", 3.7, 1.9, 1.9, 1.4, -25}},
         .shadow = 0.2},
        {.name = "corners-150",
         .width = 5,
         .height = 4,
         .resolution = 150,
         .photos = {{"coffee.png", 0.9, 0.7, 1.8, 1.4},
                    {"chelsea.png", 4.1, 0.7, 1.8, 1.4},
                    {"camera.png", 0.9, 3.3, 1.8, 1.4},
                    {"coffee.png", 4.1, 3.3, 1.8, 1.4}}},
        {.name = "uneven-lid-100",
         .width = 5,
         .height = 4,
         .resolution = 100,
         .photos = {{"coffee.png", 1.3, 1.2, 1.8, 1.4, 5}, {"chelsea.png", 3.5, 2.8, 1.8, 1.4, -12}},
         .darkerRight = 30,
         .darkerDown = 30},
        {.name = "white-border-72",
         .width = 4,
         .height = 3,
         .resolution = 72,
         .photos = {{"coffee.png", 1, 0.85, 2, 1.7, 0, 0.15}},
         .shadow = 0.15},
    };
    return recipes;
}
