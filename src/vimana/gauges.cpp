/*
 * Builds a helm gauge out of a turned housing, a flat face, numerals made of strokes, a scale, a
 * needle and a hub. The parts are laid out from one centre along the axes of GaugePlane, and the
 * sign of side picks limits, unit, colours and needle material. Numerals and ticks turn the same
 * fractions of GaugeArc into directions, which keeps them in line. Parts are stacked along the
 * normal at growing lifts, 0.004 for the face, 0.006 for text, 0.007 for ticks, 0.011 for the
 * needle and 0.012 for the hub, so that no two share a plane.
 */
#include "vimana/gauges.h"

#include <string>
#include <string_view>

#include "foundation/maths.h"
#include "vimana/parts.h"

namespace hall {

Vec3 gaugeDirection(double angle) {
    return sinExact(angle) * GaugePlane::Right + cosExact(angle) * GaugePlane::Up;
}

namespace {

// The two ends of a line, u to the right and v up from the middle of the character's cell, in
// units that addSegmentText multiplies by the text's size.
struct Stroke {
    double u0, v0, u1, v1;
};

// Bit k of a digit's mask draws segment k.
constexpr Stroke SegmentGlyphs[] = {
    {-0.446, 0.904, 0.446, 0.904},   {0.5, 0.846, 0.5, 0.053},     {0.5, -0.053, 0.5, -0.846},
    {-0.446, -0.904, 0.446, -0.904}, {-0.5, -0.846, -0.5, -0.053}, {-0.5, 0.053, -0.5, 0.846},
    {-0.446, 0, 0.446, 0},
};
// The index is the digit itself. For 1 the mask 0x06 has bits 1 and 2 set, which draws the two
// strokes on the right; 0x7F for 8 draws all seven.
constexpr int DigitMasks[] = {0x3F, 0x06, 0x5B, 0x4F, 0x66, 0x6D, 0x7D, 0x07, 0x7F, 0x6F};

constexpr Stroke LetterM[] = {
    {-0.51, -0.81, -0.51, 0.79}, {-0.51, 0.79, 0, 0}, {0, 0, 0.51, 0.79}, {0.51, 0.79, 0.51, -0.81}};
constexpr Stroke LetterS[] = {{0.494, 0.82, -0.38, 0.82},     {-0.38, 0.82, -0.498, 0.673},
                              {-0.498, 0.673, -0.498, 0.174}, {-0.498, 0.174, 0.498, -0.174},
                              {0.498, -0.174, 0.498, -0.673}, {0.498, -0.673, 0.38, -0.82},
                              {0.38, -0.82, -0.494, -0.82}};
constexpr Stroke Slash[] = {{-0.41, -0.89, 0.41, 0.89}};

std::vector<Stroke> glyph(char character) {
    const auto copy = [](std::span<const Stroke> strokes) {
        return std::vector<Stroke>(strokes.begin(), strokes.end());
    };
    if (character == 'm') return copy(LetterM);
    if (character == 's') return copy(LetterS);
    if (character == '/') return copy(Slash);
    std::vector<Stroke> digit;
    // The test for a digit is part of the loop's condition, so the mask table is never read out of
    // range. Any other character gives no strokes and leaves its cell blank.
    for (int k = 0; k < 7 && character >= '0' && character <= '9'; ++k)
        if (DigitMasks[character - '0'] >> k & 1) digit.push_back(SegmentGlyphs[k]);
    return digit;
}

void addSegmentText(MeshBuilder& mesh, Vec3 centre, std::string_view text, double size,
                    std::uint32_t colour) {
    for (std::size_t i = 0; i < text.size(); ++i) {
        // This centres the text: three characters get cells at -1.414, 0 and 1.414, a single one
        // gets 0. An empty text never reaches this line, so size() - 1 can't wrap around.
        const double cell = (i - (text.size() - 1) * 0.5) * 1.414;
        const auto at = [&](double u, double v) {
            return centre + size * ((cell + u) * GaugePlane::Right + v * GaugePlane::Up);
        };
        for (const Stroke& stroke : glyph(text[i]))
            addStrip(mesh, at(stroke.u0, stroke.v0), at(stroke.u1, stroke.v1), 0.226 * size, {colour, Paint},
                     GaugePlane::Normal);
    }
}

void addFace(MeshBuilder& mesh, Vec3 centre, Finish finish) {
    // The bezel's own floor is at 0.003 and ends at radius 0.14, so the face covers it exactly, 1
    // mm higher.
    const Vec3 middle = centre + 0.004 * GaugePlane::Normal;
    const auto rim = [&](int i) { return middle + 0.14 * gaugeDirection(i * (2 * Pi) / 48); };
    for (int i = 0; i < 48; ++i)
        addOrientedTriangle(mesh, middle, rim(i), rim(i + 1), GaugePlane::Normal, finish);
}

// 33 ticks, every fourth one long; each gauge marks its perilous end in red.
void addScale(MeshBuilder& mesh, Vec3 centre, double side, std::uint32_t ink) {
    const Vec3 middle = centre + 0.007 * GaugePlane::Normal;
    for (int j = 0; j <= 32; ++j) {
        // Here 0.03125 is 1 / 32, so j = 0 is half the arc to the left, 16 straight up and 32 half
        // the arc to the right. The numerals, at quarters of the arc, fall on j = 0, 8, 16, 24 and
        // 32.
        const Vec3 radial = gaugeDirection((j * 0.03125 - 0.5) * GaugeArc);
        const bool major = j % 4 == 0;
        // The order matters: the warning colour comes before the test for long ticks, so those in
        // the marked range take it too. That range is j = 0 to 3 to starboard and 29 to 32 to
        // port.
        const std::uint32_t colour = side > 0 && j < 4    ? 0xE58441
                                     : side < 0 && j > 28 ? 0xB77753
                                     : major              ? ink
                                                          : 0xB3A183;
        addStrip(mesh, middle + (major ? 0.103 : 0.125) * radial, middle + 0.138 * radial,
                 major ? 0.009 : 0.0036, {colour, Polished}, GaugePlane::Normal);
    }
}

// The shaders turn the needle by its material.
void addNeedle(MeshBuilder& mesh, Vec3 centre, double side) {
    // The needle is modelled pointing straight up, which is the middle of the scale and not its
    // zero. Tip and tail carry the same material so that they turn as one, and the two gauges have
    // different ones so that each follows its own reading.
    const Vec3 middle = centre + 0.011 * GaugePlane::Normal, half = 0.0071 * GaugePlane::Right;
    const double material = side > 0 ? HeightNeedle : SpeedNeedle;
    addOrientedTriangle(mesh, middle + half, middle - half, middle + 0.116 * GaugePlane::Up,
                        GaugePlane::Normal, {0xFFEED2, material});
    addStrip(mesh, middle - 0.041 * GaugePlane::Up, middle, 0.012, {0xCC9249, material}, GaugePlane::Normal);
}

}  // namespace

void addHelmGauge(MeshBuilder& mesh, double side) {
    constexpr LatheRing GaugeBezelProfile[] = {{-0.087, 0, Wood},
                                               {-0.087, 0.151, Wood},
                                               {-0.069, 0.163, Verdigris},
                                               {-0.036, 0.166, Brass},
                                               {-0.026, 0.159, BrightBrass},
                                               {-0.018, 0.156, Slate},
                                               {-0.018, 0.163, Bronze},
                                               {0.005, 0.161, Brass},
                                               {0.019, 0.15, BrightBrass},
                                               {0.019, 0.146, BrightBrass},
                                               {0.009, 0.141, Slate},
                                               {0.003, 0.14, {0x172D34, Paint}},
                                               {0.003, 0, Slate}};
    constexpr LatheRing GaugeHubProfile[] = {
        {0.012, 0.022, Brass}, {0.019, 0.022, BrightBrass}, {0.026, 0.014, Verdigris}, {0.026, 0, Verdigris}};
    // Only x is mirrored, and side is used as a factor here, so it has to be exactly 1 or -1.
    const Vec3 centre{side * GaugeHub.x, GaugeHub.y, GaugeHub.z}, lift = 0.006 * GaugePlane::Normal;
    const std::uint32_t ink = side > 0 ? 0xE9F6DC : 0xFFDF9E;

    buildLathe(mesh, centre, GaugeBezelProfile, 48, GaugePlane::Normal, GaugePlane::Up);
    addFace(mesh, centre, {side > 0 ? 0x104846u : 0x172738u, Paint});
    // Multiplying before dividing matters if the limits are whole numbers: a limit of 200 gives 0,
    // 50, 100, 150 and 200, and one that 4 doesn't divide would have its labels cut short.
    for (int k = 0; k <= 4; ++k)
        addSegmentText(mesh, centre + 0.081 * gaugeDirection((k * 0.25 - 0.5) * GaugeArc) + lift,
                       std::to_string(k * (side > 0 ? HighestOnGauge : FastestOnGauge) / 4), 0.0124, ink);
    // At 0.059 below the centre the unit stays clear of the needle's tail, which reaches 0.041.
    addSegmentText(mesh, centre - 0.059 * GaugePlane::Up + lift, side > 0 ? "m" : "m/s", 0.01, ink);
    addScale(mesh, centre, side, ink);
    addNeedle(mesh, centre, side);
    buildLathe(mesh, centre, GaugeHubProfile, 16, GaugePlane::Normal, GaugePlane::Up);
}

}  // namespace hall
