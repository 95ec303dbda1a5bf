/*
 * Builds one sapling for the current frame: a bent stem, six twigs with leaves and, when detailed,
 * blossoms. addSapling works out size, bend, sway and bloom from the growth, the weather and the
 * time, and hands them to a Sapling whose methods append to the shared mesh. The beams of the
 * stem, the twigs and the top blossom all take their places from the one curve in stem(), so they
 * move together. Leaves and petals are both made by addLeafBlade. Nothing is kept between frames:
 * irregularities come from hashes of the pot's and the parts' numbers and so hold still.
 */
#include "moving/sapling.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/layout/errand_spots.h"

namespace {

// The shader draws veins by the material, which runs across a blade, and by the colour's A byte, which runs
// from its base to its tip.
struct BladeKind {
    // Steps from base to tip; there is one row of vertices more.
    int sections;
    double material;
    // `cup` moves the two edges along the normal, as a share of the breadth: leaves bend theirs
    // away from the front, petals towards it. `normalSpread` tilts the normals at the edges, so
    // that three vertices across shade as a curve.
    double cup, normalSpread;
    double (*halfWidth)(double);
};
// Nearly pointed at both ends, where only 0.025 is left. The max is needed because a sine that
// rounds to just below 0 would turn the fractional power into NaN.
constexpr BladeKind LeafBlade{
    4, SaplingLeaf, -0.247, 0.379,
    [](double w) { return powExact(std::max(sinExact(Pi * w), 0.0), 0.705) * (1.115 - 0.241 * w) + 0.025; }};
// Unlike the leaf it ends bluntly: 0.272 at the base, about 1.13 in the middle and 0.519 at the
// tip.
constexpr BladeKind PetalBlade{3, SaplingPetal, 0.329, -0.46,
                               [](double w) { return 0.737 * sinExact(Pi * w) + 0.272 + 0.247 * w; }};

// `length` leads from base to tip, `width` is scaled by the kind's halfWidth, and `bend` is how
// far the middle bulges. `curl` bends the tip by its own multiple of `bend`; the values used here
// are negative, so the tip turns back.
struct Blade {
    Vec3 start, length, width, bend;
    double curl;
    std::uint32_t colour;
};

void addLeafBlade(MeshBuilder& mesh, const Blade& blade, const BladeKind& kind) {
    const auto facing = [](Vec3 normal, Vec3 side) { return dot(normal, side) < 0 ? -normal : normal; };
    // The sign of a cross product depends on the order of its vectors, so the front is taken to be
    // the side the blade bulges to. The normals of the rows are then held to that same side.
    const Vec3 front = facing(normalize3(cross(blade.width, blade.length)), blade.bend);
    const Vec3 across = normalize3(blade.width);
    const double breadth = vectorLength(blade.width);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int e = 0; e <= kind.sections; ++e) {
        const double w = static_cast<double>(e) / kind.sections, arch = sinExact(Pi * w);
        // With curl -0.47 the middle is raised by 0.88 of `bend`, and the tip ends 0.47 of it
        // below the straight line.
        const Vec3 midrib = blade.start + w * blade.length + (blade.curl * w * w + arch) * blade.bend;
        // The derivative of the midrib by w, so it must be changed together with the line above.
        const Vec3 along = blade.length + (Pi * cosExact(Pi * w) + 2 * blade.curl * w) * blade.bend;
        const Vec3 normal = facing(normalize3(cross(blade.width, along)), front);
        // Needs a blade colour whose top byte is 0. At w 0.25 the byte is 64.
        const std::uint32_t colour = blade.colour | static_cast<std::uint32_t>(std::lround(255 * w)) << 24;
        for (const int c : {-1, 0, 1})
            addVertex(mesh,
                      midrib + c * kind.halfWidth(w) * blade.width +
                          breadth * std::abs(c) * kind.cup * arch * normal,
                      normalize3(normal + kind.normalSpread * c * arch * across),
                      {colour, kind.material + AcrossBlade * c});
    }
    joinRows(mesh, first, kind.sections + 1, 3, false);
}

void addBlossom(MeshBuilder& mesh, Vec3 point, Vec3 direction, int key, double bloom) {
    const Vec3 axis = normalize3(0.31 * direction + 0.74 * WorldUp);
    // `direction` must not be vertical: the axis would be parallel to it and the cross product
    // zero.
    const Vec3 u = normalize3(cross(axis, direction)), v = cross(axis, u);
    const int petals = 6 + key % 2;
    for (int p = 0; p < petals; ++p) {
        const double angle = 2 * Pi * p / petals + 0.763 * key;
        const Vec3 radial = cosExact(angle) * u + sinExact(angle) * v;
        const Vec3 tangent = cosExact(angle) * v - sinExact(angle) * u;
        const double length = 0.107 * (0.659 + 0.341 * hashToUnit(69 * key + p));
        // Bloom opens the petals by trading height for spread: at 0.091 they go 0.21 outwards and
        // 0.85 along the axis, at 1 they go 1.02 outwards and 0.28 along it.
        addLeafBlade(
            mesh,
            {point,
             length * ((0.132 + 0.89 * bloom) * radial + (0.911 - 0.63 * bloom) * axis + 0.198 * tangent),
             (0.86 + 0.14 * sinExact(3 * angle)) * (0.013 + 0.024 * bloom) * tangent, 0.018 * bloom * axis,
             -0.47, p % 2 ? 0xFFE8C3u : 0xFFF5E0u},
            PetalBlade);
    }
    addSmoothFrustum(mesh, point - 0.013 * WorldUp, 0.023, 0.019, 0.037, 6, {0xFC8A27, SmallFitting});
}

// addSapling fills this by position, so the order of the fields must match its list.
struct Sapling {
    MeshBuilder& mesh;
    int pot;
    double time, growth, bloom;
    bool detailed;
    Vec3 root;
    double height, azimuth;
    Vec3 lean, aside, sway;

    // The point at share t of the height. The squares leave the foot upright and unmoved by the
    // wind; the sine bends the stem to one side up to about t 0.555 and to the other above it.
    Vec3 stem(double t) const {
        return root + t * height * WorldUp + t * t * ((0.136 + 0.064 * growth) * lean + sway) +
               t * sinExact(5.66 * t) * (0.066 + 0.081 * growth) * aside;
    }
    void addStem() const;
    void addTwig(int j) const;
    void addTwigLeaf(int j, int k, int key, Vec3 start, double angle) const;
};

void Sapling::addStem() const {
    // Five beams thin from 0.021 to 0.011; the upper two are greener.
    for (int i = 1; i <= 5; ++i)
        addBeam(mesh, stem(0.2 * (i - 1)), stem(0.2 * i), 0.024 - 0.00263 * i,
                {i < 4 ? 0x794929u : 0x757132u, BoatPaint});
}

void Sapling::addTwig(int j) const {
    const int key = 41 * pot + 7 * j;
    // 2.399963 is the golden angle in radians, which keeps successive twigs from standing above
    // each other.
    const double angle = azimuth + 2.399963 * j + 0.482 * hashToUnit(key + 121);
    // From 0.173 for the lowest twig to at most 0.846 for the sixth, so none starts above the
    // stem's end.
    const double from = 0.173 + 0.1305 * (j + 0.16 * hashToUnit(key + 27));
    const Vec3 start = stem(from), out = directionFromYaw(angle);
    const double length = (1 - 0.241 * from) * (0.124 + 0.109 * hashToUnit(key + 3) + 0.051 * growth);
    const double rise = 0.083 + 0.119 * hashToUnit(key + 4) + 0.078 * growth;
    const Vec3 tip = start + length * out + rise * WorldUp + 0.411 * sway;
    addBeam(mesh, start, tip, 0.009, {0x826836, BoatPaint});
    // The first leaf sits at the tip, the next ones at 0.751 and 0.502 of the twig.
    for (int k = 0; k < (detailed ? 3 : 2); ++k)
        addTwigLeaf(j, k, key + k, start + (1 - 0.249 * k) * (tip - start), angle);
    // Two of the six twigs bear a blossom, and which two depends on the pot.
    if (!detailed || j % 3 != pot % 3) return;
    const Vec3 flower = tip + 0.086 * WorldUp + 0.046 * out;
    addBeam(mesh, tip, flower, 0.0057, {0x92733D, BoatPaint});
    addBlossom(mesh, flower, out, key + 2, bloom);
}

void Sapling::addTwigLeaf(int j, int k, int key, Vec3 start, double angle) const {
    // One entry for each leaf of a twig: straight on, then to either side. More than three leaves
    // would read past the end.
    constexpr double Turns[] = {0, 1.226, -1.165};
    const double wobble = 0.104 * sinExact(3 * time + angle + 2.11 * k);
    const Vec3 out = directionFromYaw(angle + Turns[k] + wobble);
    const double length = 0.169 + 0.069 * hashToUnit(key + 262) + 0.031 * growth;
    const double rise = 0.01 + 0.156 * hashToUnit(key + 152) + 0.034 * wobble;
    const std::uint32_t colour = (k + j + pot) % 3 == 0 ? 0x7EA940 : k == 0 ? 0x659240 : 0x38682D;
    addLeafBlade(mesh,
                 {start, length * out + rise * WorldUp,
                  4.2 * 0.081 * length * rightOf(out) + (0.156 * wobble + 0.021 * out.x) * WorldUp,
                  (0.04 + 0.021 * hashToUnit(key + 156)) * WorldUp + 0.009 * rightOf(directionFromYaw(angle)),
                  -0.343 - 0.834 * hashToUnit(key + 51), colour},
                 LeafBlade);
}

}  // namespace

void addSapling(const MovingFrameContext& context, Vec3 root, int pot, double growth, bool detailed) {
    const WeatherSample& weather = context.weather;
    const double time = context.watch;
    // Blossoms open as afterRain grows from 0.06 to 0.69, and at full night only to 0.43 of that.
    const double open = ramp(weather.afterRain, 0.06, 0.69) * (0.43 + 0.57 * (1 - weather.night));
    const double azimuth = 2.431 * pot + 0.821;
    const Vec3 lean = directionFromYaw(azimuth);
    // Two waves of unlike speed, shifted by the pot's number so that neighbours do not swing in
    // step. The swing stays within 0.033 m in calm weather and 0.078 m with storm at 1.
    const double swing = (0.44 * sinExact(3.584 * time - 0.617 * pot) + sinExact(1.77 * time + 0.78 * pot)) *
                         (0.023 + 0.031 * weather.storm);
    // The wind is taken at one fixed spot, not at the root, so it pushes all saplings alike.
    const Vec3 sway = 0.006 * windAt(weather, stageSpotB3) + swing * Vec3{1, 0, 0.361};
    const Sapling sapling{context.mesh,
                          pot,
                          time,
                          growth,
                          0.091 + 0.909 * open,
                          detailed,
                          root,
                          0.65 + 0.64 * growth + 0.204 * hashToUnit(81 * pot + 367),
                          azimuth,
                          lean,
                          rightOf(lean),
                          sway};
    sapling.addStem();
    for (int j = 0; j < 6; ++j) sapling.addTwig(j);
    if (detailed) addBlossom(context.mesh, sapling.stem(1), lean, 17 * pot + 3, sapling.bloom);
}
