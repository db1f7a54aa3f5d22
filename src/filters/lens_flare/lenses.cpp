// The four lenses: which streaks, glows, discs and rings each of them shows. All numbers are in parts of the
// picture's width, so a flare looks alike at every size.

#include "filters/common/tiles.h"
#include "filters/lens_flare/canvas.h"

#include <algorithm>
#include <cmath>
#include <span>

namespace Project {

namespace {

// One round part of a flare. Without layers it looks like the part before it.
struct FlareElement {
    float place;  // 0 lies in the light, 1 in the middle of the picture, 2 as far behind it
    float radius;
    std::array<FlareLayer, 8> layers = {};
    bool addsToLast = false;  // the layers come onto those of the part before
    bool hasRays = false;
};

FlareLayer Glow(float size, const FlareTint& tint)
{
    return {FlareShape::Glow, size, tint};
}

FlareLayer HollowDisc(float size, const FlareTint& tint)
{
    return {FlareShape::HollowDisc, size, tint};
}

FlareLayer Ring(float size, const FlareTint& tint, int32_t width)
{
    return {FlareShape::Ring, size, tint, width};
}

FlareLayer SoftDisc(float size, const FlareTint& tint, int32_t width)
{
    return {FlareShape::SoftDisc, size, tint, width};
}

FlareLayer Disc(float size, const FlareTint& tint)
{
    return {FlareShape::Disc, size, tint};
}

// Always the same numbers between -1 and 1.
float Noise(uint32_t index)
{
    const uint32_t mixed = index ^ index << 13;
    const uint32_t number = mixed * (mixed * mixed * 15731 + 789221) - 771171059;
    return static_cast<float>(1 - (number & 0x7FFFFFFF) / 1073741824.0);
}

// In whole pixels. FracMul can't hold the longest ones.
float ArmExtent(int32_t length, Fraction share)
{
    return static_cast<float>((int64_t{length} * 65536 * share + (1 << 29)) >> 30 >> 16);
}

FlarePoint Arm(int32_t length, Fixed direction)
{
    return {ArmExtent(length, FracSin(direction)), ArmExtent(length, FracCos(direction))};
}

FlarePoint StreakEnd(FlarePoint from, int32_t length, Fixed direction)
{
    const FlarePoint arm = Arm(length, direction);
    return {from.x - arm.x, from.y + arm.y};
}

std::array<float, 3> Grey(float light)
{
    return {light, light, light};
}

std::array<float, 3> Blue(float light)
{
    return {0.3f * light, 0.6f * light, light};
}

// A light far beyond the picture would be more pixels away than can be counted.
float PlaceOfLight(float fraction, int32_t size)
{
    constexpr float farAway = 1000;
    return static_cast<float>(size) * std::fmax(std::fmin(fraction, farAway), -farAway);
}

int32_t ProfileLength(const LensFlareScene& scene)
{
    const auto width = static_cast<float>(scene.width);
    return static_cast<int32_t>(scene.brightness > 1 ? width * scene.brightness * 10 : width * 16);
}

class FlarePainter {
public:
    FlarePainter(const LensFlareGlobals& globals, const LensFlareScene& scene)
        : m_globals(globals)
        , m_scene(scene)
        , m_canvas(scene, globals.run.pool)
        , m_light{PlaceOfLight(scene.centreX, scene.width), PlaceOfLight(scene.centreY, scene.height)}
    {
    }

    ResultCode Paint()
    {
        if (const ResultCode error = m_profile.Allocate(ProfileLength(m_scene)))
            return error;
        switch (m_scene.lens) {
        case kLensFlare_Zoom:
            return RenderZoomLens();
        case kLensFlare_MoviePrime:
            return RenderMoviePrime();
        case kLensFlare_35mmPrime:
            return RenderPrime35();
        default:
            return RenderPrime105();
        }
    }

private:
    ResultCode RenderZoomLens();
    ResultCode RenderMoviePrime();
    ResultCode RenderPrime35();
    ResultCode RenderPrime105();

    // While the dialog is open, nobody has to wait and nobody is asked.
    ResultCode Report(int32_t done, int32_t total) const
    {
        return m_globals.showDialog ? kNoError : ReportProgress(*m_globals.record, done, total);
    }
    ResultCode AskWhetherToStop() const
    {
        return m_globals.showDialog ? kNoError : AskAbort(*m_globals.record);
    }

    // Of the picture's width, in whole pixels.
    float Percent(int32_t percent) const { return static_cast<float>(m_scene.width * percent / 100); }
    float Thousandths(int32_t parts) const { return static_cast<float>(m_scene.width * parts / 1000); }
    float Part(int32_t divisor) const { return static_cast<float>(m_scene.width / divisor); }

    FlarePoint WholeMiddle() const
    {
        return {static_cast<float>(m_scene.width / 2), static_cast<float>(m_scene.height / 2)};
    }
    // Of the streaks that start in the light, in all directions.
    int32_t BurstLength(int32_t index) const
    {
        const float usual = Percent(20);
        return static_cast<int32_t>(Noise(index + 54) * 2 * usual * m_scene.brightness + usual);
    }
    // Fans of streaks that stand close together.
    void DrawFan(int32_t streaks, Fixed direction, Fixed step, int32_t length, float light, StreakPeak peak);
    void DrawCross(FlarePoint centre, float light);
    void PlaceElement(const FlareElement& element, FlarePoint middle);
    // Reports the progress from `done` on, one for each element.
    ResultCode PlaceElements(std::span<const FlareElement> elements, int32_t done, int32_t total);

    const LensFlareGlobals& m_globals;
    const LensFlareScene& m_scene;
    FlareCanvas m_canvas;
    FlareProfile m_profile;
    FlarePoint m_light;
};

void FlarePainter::DrawFan(int32_t streaks, Fixed direction, Fixed step, int32_t length, float light,
                           StreakPeak peak)
{
    for (int32_t streak = 0; streak < streaks; ++streak)
        m_canvas.DrawStreak(
            {m_light, StreakEnd(m_light, length, direction + streak * step), Grey(light), peak});
}

void FlarePainter::PlaceElement(const FlareElement& element, FlarePoint middle)
{
    if (element.layers[0].shape != FlareShape::None && !element.addsToLast)
        m_profile.Clear();
    for (const FlareLayer& layer : element.layers)
        m_profile.Add(layer);
    const FlarePoint centre = {m_light.x + element.place * (middle.x - m_light.x),
                               m_light.y + element.place * (middle.y - m_light.y)};
    m_canvas.PlaceProfile(m_profile, centre, element.radius, element.hasRays);
}

ResultCode FlarePainter::PlaceElements(std::span<const FlareElement> elements, int32_t done, int32_t total)
{
    for (const FlareElement& element : elements) {
        PlaceElement(element, WholeMiddle());
        ++done;
        if (const ResultCode error = Report(std::min(done, total), total))
            return error;
    }
    return kNoError;
}

ResultCode FlarePainter::RenderZoomLens()
{
    const float b = m_scene.brightness;
    for (int32_t i = 0; i < 190; ++i) {
        if (const ResultCode error = Report(i, 760))
            return error;
        const float light = std::abs((Noise(i) / 25 + 0.01f) * b);
        m_canvas.DrawStreak({m_light, StreakEnd(m_light, BurstLength(i), i * 8192), Grey(light)});
    }

    const auto w = static_cast<float>(m_scene.width);
    const int32_t thin = m_scene.width / 42;
    const FlareElement elements[] = {
        {0,
         0.5f * w * b,
         {Glow(0.08f * w * (b + 0.05f), {280, 280, 280}), Glow(0.04f * w, {250 * b, 250 * b, 250 * b}),
          Ring(Percent(9), {80 * b * b, 15 * b * b, 4 * b * b}, thin),
          Glow(0.14f * w * (b + 0.35f), {100 * b + 100, 15 * b + 15, 17 * b + 17}),
          Glow(0.5f * w * b, {70 * b * b * b, 60 * b * b * b, 65 * b * b * b})}},
        {-0.5f,
         Percent(35),
         {SoftDisc(Percent(15), {5 * b, 3 * b, 0}, m_scene.width * 15 / 100 / 8),
          SoftDisc(Percent(35), {10 * b, 5 * b, 0}, m_scene.width * 35 / 100 / 8)}},
        {0.8f,
         Thousandths(21),
         {Disc(Percent(2), {42 * b, 20 * b, 2 * b}), Ring(Thousandths(21), {7 * b, 3 * b, 2 * b}, thin)}},
        {1.45f,
         Percent(7),
         {HollowDisc(Percent(7), {25 * b, 15 * b, 0}), Disc(Percent(7), {12 * b, 6 * b, 0})}},
        {1.41f, Percent(4), {Disc(Percent(4), {25 * b, 15 * b, 0})}},
        {1.47f, Percent(2), {Disc(Percent(2), {25 * b, 15 * b, 0})}},
        {1.65f, Percent(3), {Disc(Percent(3), {10 * b, 30 * b, 20 * b})}},
        {1.67f, Percent(3), {Glow(Percent(3), {0, 15 * b, 120 * b})}},
        {-0.3f,
         Thousandths(41),
         {HollowDisc(Percent(4), {10 * b, 25 * b, 14 * b}), Ring(Thousandths(41), {22 * b, 5 * b, 0}, thin)}},
        {1.27f,
         Part(70),
         {Glow(Part(200), {100 * b, 230 * b, 150 * b}), Glow(Part(70), {50 * b, 120 * b, 100 * b})}},
        {0.99f, Part(200), {Glow(Part(200), {100 * b, 250 * b, 190 * b})}},
        {0.55f, Percent(6), {Disc(Percent(6), {0, 5 * b, 11 * b})}},
        {0.59f, Percent(3), {Disc(Percent(3), {0, 10 * b, 18 * b})}},
        {0.49f, Percent(2), {Disc(Percent(2), {6 * b, 6 * b, 15 * b})}},
        {2.31f,
         Percent(20),
         {Ring(Percent(19), {11 * b, 0, 20 * b}, thin),
          Ring(Thousandths(195), {10 * b, 18 * b, 10 * b}, thin),
          Ring(Percent(20), {20 * b, 10 * b, 0}, thin)}},
        {2.0f,
         Thousandths(103),
         {HollowDisc(Percent(10), {10 * b, 22 * b, 0}), Ring(Thousandths(103), {22 * b, 5 * b, 0}, thin)}},
    };
    return PlaceElements(elements, 4, 20);
}

// Two short streaks that meet in the centre, four times side by side.
void FlarePainter::DrawCross(FlarePoint centre, float light)
{
    const auto arm = static_cast<float>(m_scene.width / 4);
    for (int32_t offset = -2; offset <= 1; ++offset) {
        const float x = centre.x;
        const float y = centre.y + static_cast<float>(offset);
        const auto colour = Blue(std::min(static_cast<float>(offset + 2) * light, 1.0f));
        m_canvas.DrawStreak({{x - arm + 2, y - arm}, {x, y}, colour, StreakPeak::Middle});
        m_canvas.DrawStreak({{x + arm - 1, y + arm}, {x, y}, colour, StreakPeak::Middle});
    }
}

ResultCode FlarePainter::RenderMoviePrime()
{
    const float b = m_scene.brightness;
    const auto w = static_cast<float>(m_scene.width);
    const FlarePoint middle = {0.5f * w, 0.5f * static_cast<float>(m_scene.height)};
    const FlarePoint way = {middle.x - m_light.x, middle.y - m_light.y};

    const auto fanLength = static_cast<int32_t>(Percent(7) * b + Percent(7));
    for (int32_t fan = 0; fan < 24; ++fan)
        DrawFan(8, 8447 + 34314 * fan, 1279, fanLength, std::min(b / 52, 1.0f), StreakPeak::Start);

    const float towardsMiddle = way.x < 0 ? -w : w;
    for (int32_t offset = -2; offset <= 1; ++offset) {
        const float y = m_light.y + static_cast<float>(offset);
        const float mirroredY = middle.y + way.y + static_cast<float>(offset);
        const auto colour = Blue(std::min(static_cast<float>(offset + 2) * 0.125f * b, 1.0f));
        m_canvas.DrawStreak({{m_light.x, y}, {middle.x + towardsMiddle, y}, colour, StreakPeak::Middle});
        m_canvas.DrawStreak({{m_light.x, y}, {middle.x - towardsMiddle, y}, colour, StreakPeak::Middle});
        m_canvas.DrawStreak({{middle.x + way.x - Part(5), mirroredY},
                             {middle.x + way.x + Part(5), mirroredY},
                             colour,
                             StreakPeak::Middle});
    }
    DrawCross({m_light.x + 0.125f * way.x, m_light.y + 0.125f * way.y}, 0.25f * b);
    DrawCross({middle.x + 0.8f * way.x, middle.y + 0.8f * way.y}, 0.125f * b);

    const FlareElement elements[] = {
        {0,
         0.3f * w * b,
         {Glow(0.05f * w * (b + 0.05f), {280, 280, 280}), Glow(0.08f * w, {250 * b, 200 * b, 150 * b}),
          Glow(0.12f * w * (b + 0.35f), {100 * b + 100, 15 * b + 15, 17 * b + 17}),
          Glow(0.3f * w * b, {70 * b * b, 60 * b * b, 65 * b * b})}},
        {0.75f, Percent(3), {SoftDisc(Percent(3), {0, 10 * b, 12 * b}, m_scene.width * 5 / 100)}},
        {0.7f, Percent(3)},
        {0.65f, Percent(3)},
        {0.8f, Percent(3)},
    };
    for (const FlareElement& element : elements) {
        if (const ResultCode error = AskWhetherToStop())
            return error;
        PlaceElement(element, middle);
    }
    return kNoError;
}

ResultCode FlarePainter::RenderPrime35()
{
    const float b = m_scene.brightness;
    for (int32_t i = 0; i < 30; ++i) {
        if (const ResultCode error = Report(i, 510))
            return error;
        const float light = std::abs((Noise(i) / 15 + 0.01f) * b);
        m_canvas.DrawStreak({m_light, StreakEnd(m_light, BurstLength(i), i * 8192), Grey(light)});
    }
    const auto fanLength = static_cast<int32_t>(Percent(7) * b + Percent(7));
    for (int32_t fan = 0; fan < 24; ++fan) {
        if (const ResultCode error = Report(fan + 24, 408))
            return error;
        DrawFan(5, 8447 + 34314 * fan, 1279, fanLength, std::min(b / 32, 1.0f), StreakPeak::Start);
    }

    const auto w = static_cast<float>(m_scene.width);
    const int32_t wide = m_scene.width * 5 / 100;
    const FlareElement elements[] = {
        {0,
         0.5f * w * b,
         {Glow(0.08f * w * (b + 0.05f), {280, 280, 280}), Glow(0.04f * w, {250 * b, 550 * b, 250 * b}),
          Ring(Percent(9), {80 * b * b, 15 * b * b, 4 * b * b}, m_scene.width / 42),
          Glow(0.14f * w * (b + 0.35f), {100 * b + 100, 15 * b + 15, 17 * b + 17}),
          Glow(0.5f * w * b, {70 * b * b * b, 60 * b * b * b, 65 * b * b * b})}},
        {1.57f,
         Part(70),
         {Glow(Part(200), {100 * b, 230 * b, 150 * b}), Glow(Part(70), {50 * b, 120 * b, 100 * b})}},
        {1.7f, Percent(2), {Glow(Percent(2), {75 * b, 45 * b, 50 * b})}},
        {1.9f,
         Percent(20),
         {Ring(Percent(16), {12 * b, 3 * b, 2 * b}, m_scene.width * 4 / 100),
          Glow(Percent(14), {20 * b, 10 * b, 0}), SoftDisc(Percent(20), {9 * b, 27 * b, 20 * b}, 64)}},
        {1.98f, Percent(10), {Glow(Percent(10), {10 * b, 5 * b, 0})}},
        {2.05f, Percent(7), {Glow(Percent(7), {10 * b, 5 * b, 0})}},
        {2.1f, Percent(7), {Glow(Percent(7), {15 * b, 7 * b, 0})}},
        {0.7f, Percent(5), {SoftDisc(Percent(5), {5 * b, 5 * b, 20 * b}, wide)}},
        {0.66f, Percent(3), {Disc(Percent(3), {5 * b, 5 * b, 20 * b})}},
        {-0.74f, Percent(2), {SoftDisc(Percent(2), {0, 35 * b, 40 * b}, wide)}},
        {-0.8f, Percent(2)},
        {-1.05f, Percent(4), {SoftDisc(Percent(4), {0, 10 * b, 12 * b}, wide)}},
        {-1.1f, Percent(4)},
        {-1.15f, Percent(4)},
        {-1.0f, Percent(4)},
    };
    return PlaceElements(elements, 2, 17);
}

ResultCode FlarePainter::RenderPrime105()
{
    const float b = m_scene.brightness;
    const FlarePoint light = m_light;
    for (int32_t i = 0; i < 30; ++i) {
        if (const ResultCode error = Report(i, 780))
            return error;
        const FlarePoint arm = Arm(-BurstLength(i), i * 8192);
        const auto colour = Grey(std::abs((Noise(i) / 25 + 0.01f) * b));
        m_canvas.DrawStreak({light, {light.x - arm.x, light.y - arm.y}, colour});
        m_canvas.DrawStreak({light, {light.x + arm.x, light.y + arm.y}, colour});
    }
    const float usual = Percent(7);
    const int32_t fanLength = 2 * static_cast<int32_t>(usual * b + usual);
    for (int32_t fan = 0; fan < 2; ++fan) {
        if (const ResultCode error = Report(fan + 2, 52))
            return error;
        DrawFan(5, 6655 + 205322 * fan, 511, fanLength, std::min(b / 25, 1.0f), StreakPeak::Middle);
    }

    // A reddish brush, brightest at both sides.
    const auto brushLength = static_cast<int32_t>(0.5f * usual + usual * b + usual);
    for (int32_t i = 0; i < 20; ++i) {
        if (const ResultCode error = Report(62, 520))
            return error;
        const FlarePoint arm = Arm(brushLength, 93193 + 511 * i);
        const float grey = std::min(static_cast<float>(std::abs(10 - i)) / 355 * b + b / 355, 1.0f);
        m_canvas.DrawStreak(
            {light, {light.x + arm.x, light.y + arm.y}, {b / 355 + grey, grey, grey}, StreakPeak::Middle});
    }

    const auto half = static_cast<float>(brushLength / 2);
    const struct {
        float from;
        float to;
        std::array<float, 3> colour;
    } upright[] = {
        {0, half, {b / 9, b / 8, std::min(b / 15, 1.0f)}},
        {0, -half, {b / 9, b / 8, std::min(b / 15, 1.0f)}},
        {-2 * half, -half, {b / 8, b / 8, 0}},
        {-1.5f * half, -0.75f * half, {0, b / 8, b / 8}},
    };
    for (const auto& [from, to, colour] : upright)
        m_canvas.DrawStreak({{light.x, light.y + from}, {light.x, light.y + to}, colour, StreakPeak::Middle});

    if (const ResultCode error = Report(5, 27))
        return error;
    const auto w = static_cast<float>(m_scene.width);
    const int32_t thin = m_scene.width / 42;
    const FlareTint core = {60 * b + 20, 80 * b + 10, 60 * b + 10};
    const FlareTint halo = {2 * b + 2, 6 * b + 6, 10 * b + 10};
    const FlareTint corona = {10 * b, 15 * b, 35 * b};
    const FlareTint spark = {30 * b, 25 * b, 5 * b};
    const FlareTint haze = {7 * b, 5 * b, 0};
    const float larger = b + 0.35f;
    const auto softCorona = [&](float size) {
        return SoftDisc(size, corona, static_cast<int32_t>(1.8 * size));
    };
    const auto wideHaze = [&](float size) {
        return SoftDisc(size, haze, static_cast<int32_t>(size * 0.015625f));
    };
    const FlareElement elements[] = {
        {0,
         Part(6),
         {Glow(0.04f * w, {290 * b, 320 * b, 250 * b}), Glow(0.08f * w, {290 * b, 320 * b, 250 * b}),
          Glow(0.1f * w * larger, core), Glow(0.07f * w * larger, core), Glow(0.05f * w * larger, core),
          Glow(0.0075f * w, {280, 280, 280}), Glow(Part(40), {25 * b + 25, b, b}),
          Ring(Part(10), {25 * b, 3 * b, b}, m_scene.width / 100)}},
        {.place = 0,
         .radius = 0.65f * w * b,
         .layers = {Glow(0.2f * w * larger * b * b, halo), Glow(0.25f * w * larger * b * b, halo),
                    Glow(0.3f * w * larger * b * b, halo), softCorona(0.09f * w * larger),
                    softCorona(0.11f * w * larger), Glow(0.45f * w * b, {50 * b, 35 * b, 25 * b}),
                    Glow(0.65f * w * b, {80 * b * b * b, 82 * b * b * b,
                                         std::trunc(85 * b * b * b) + std::trunc(5 * b * b * b * b)})},
         .hasRays = true},
        {0.282f,
         0.029f * w,
         {Disc(0.027f * w, {2 * b, 10 * b, 6 * b}), Ring(0.029f * w, {b, 6 * b, 4 * b}, thin)}},
        {0.782f,
         0.039f * w,
         {Disc(0.032f * w, {2 * b, 8 * b, 4 * b}), Ring(0.039f * w, {b, 6 * b, 4 * b}, thin)}},
        {1.48f,
         0.022f * w,
         {SoftDisc(0.015f * w, {b, 8 * b, 2 * b}, m_scene.width / 4), Disc(0.022f * w, {b, 8 * b, 2 * b}),
          Ring(0.022f * w, {b, 2 * b, 5 * b}, m_scene.width * 2 / 100)}},
        {.place = 1.58f,
         .radius = 0.022f * w,
         .layers = {Disc(0.022f * w, {2 * b, 2 * b, 0})},
         .addsToLast = true},
        {1.51f, 0.03f * w, {Glow(0.03f * w, {30 * b, 25 * b, 6 * b})}},
        {2.18f, 0.04f * w, {Disc(0.04f * w, {8 * b, 8 * b, 5 * b})}},
        {2.88f, 0.083f * w, {Disc(0.083f * w, {8 * b, 13 * b, 5 * b})}},
        {3.0f, 0.04f * w, {HollowDisc(0.04f * w, {5 * b, 13 * b, 13 * b})}},
        {2.9f, 0.06f * w, {Disc(0.06f * w, {20 * b, 13 * b, 13 * b})}},
        {-0.5f, 0.08f * w, {Disc(0.08f * w, {0, 10 * b, 10 * b})}},
        {2.15f, 0.013f * w, {Disc(0.013f * w, {120 * b, 100 * b, 50 * b})}},
        {2.35f, 0.01f * w, {Disc(0.01f * w, {20 * b, 45 * b, 30 * b})}},
        {2.41f, 0.01f * w},
        {2.38f, 0.01f * w},
        {2.38f, 0.018f * w, {SoftDisc(0.018f * w, {0, 0, 90 * b}, 32)}},
        {2.38f, 0.005f * w, {Glow(0.005f * w, {140 * b, 140 * b, 140 * b})}},
        {2.18f, 0.01f * w, {Glow(0.01f * w, {240 * b, 240 * b, 240 * b})}},
        {0.65f,
         0.015f * w,
         {Glow(0.007f * w, spark), Glow(0.006f * w, spark), Glow(0.003f * w, spark), Glow(0.01f * w, spark),
          Glow(0.015f * w, spark)}},
        {.place = 1.55f,
         .radius = 0.015f * w,
         .layers = {Glow(0.0025f * w, {150 * b, 120 * b, 40 * b})},
         .addsToLast = true},
        {-1.5f, 0.015f * w},
        {-1.46f, 0.008f * w, {Disc(0.008f * w, {4 * b, 45 * b, 25 * b})}},
        {-1.475f, 0.008f * w},
        {0.94f, 0.004f * w, {Glow(0.004f * w, {10 * b, 90 * b, 100 * b})}},
        {-1.525f, 0.004f * w},
        {0.925f, 0.007f * w, {Disc(0.007f * w, {4 * b, 24 * b, 30 * b})}},
        {-0.8f, Percent(39), {wideHaze(Percent(39))}},
        {1.5f, Percent(20), {wideHaze(Percent(10)), wideHaze(Percent(20))}},
    };
    return PlaceElements(elements, 5, 27);
}

}  // namespace

ResultCode LensFlareRender(const LensFlareGlobals& globals, const LensFlareScene& scene)
{
    return FlarePainter(globals, scene).Paint();
}

}  // namespace Project
