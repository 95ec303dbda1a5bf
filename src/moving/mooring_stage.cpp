/*
 * Dresses a mooring stage with hull, posts, panels, deck inlay and lanterns, set round a point
 * given from the eye. buildMooringDressing makes a Stage, which works out its distance once, and
 * then adds parts in steps: two plain boxes up to 780 m, the shape and inlay within 240, finer
 * work at 108 and less. Nothing here turns the stage, so x runs along it and z across it. Lamps,
 * lanterns and signal board depend on whether a boat is in, and time moves the last two.
 */
#include "moving/mooring_stage.h"

#include <cmath>

#include "foundation/maths.h"
#include "moving/outdoor_palette.h"

namespace {

// Built from five values in buildMooringDressing; `distance` then fills itself in from `point`, so
// it has to stay declared after it.
struct Stage {
    MeshBuilder& mesh;
    Vec3 point;
    std::uint32_t colour;
    double time;
    bool near;  // a boat is here
    double distance = vectorLength(point);

    void box(Vec3 centre, Vec3 half, Finish finish) const {
        addOrientedBox(mesh, point + centre, half, finish);
    }
    void beam(Vec3 from, Vec3 to, double halfWidth, Finish finish) const {
        addBeam(mesh, point + from, point + to, halfWidth, finish);
    }

    // ---- Along the sides

    static double sheer(double x) { return 0.224 * std::pow(std::abs(x) / 5.31, 6); }

    struct Row {
        double z, height;
    };
    void addStageBand(int side, double x0, double x1, Row from, Row to, Finish finish) const {
        // The corners are mirrored in z for the other side, so the two ends swap to keep the quad
        // facing outwards.
        if (side < 0) std::swap(x0, x1);
        const auto at = [&](double x, Row row) {
            return point + Vec3{x, row.height + sheer(x), row.z * side};
        };
        addQuad(mesh, at(x0, from), at(x0, to), at(x1, to), at(x1, from), finish);
    }

    void addStageSideHull(int side) const {
        constexpr Row Top{2.179, -0.387}, Edge{2.565, -0.758}, Rim{2.575, -0.824}, Lip{2.487, -0.953},
            Under{2.144, -0.741};
        for (int i = 0; i < 8; ++i) {
            // Eight sections of 1.327 cover -5.308 to 5.308, which fits the 5.31 in `sheer`: there
            // the edge is lifted by 0.224, while half way out it rises less than 0.004.
            const double x0 = (i - 4) * 1.327, x1 = x0 + 1.327, middle = x0 + 0.6635;
            addStageBand(side, x0, x1, Top, Edge, {colour, BoatPaint});
            addStageBand(side, x0, x1, Edge, Rim, {Brass, BoatMetal});
            addStageBand(side, x0, x1, Rim, Lip, {Slate, BoatPaint});
            if (distance >= 108) continue;
            addStageBand(side, x0, x1, Lip, Under, {DarkWood, BoatPaint});
            const auto rope = [&](double x) { return Vec3{x, -0.801 + sheer(x), 2.488 * side}; };
            const Vec3 fender{middle, -1.18 + sheer(middle), 2.256 * side};
            // The rope comes in two straight pieces that meet at the fender, and stops 0.194 short
            // of the section's ends, which leaves a gap of 0.388 between neighbours.
            beam(rope(x0 + 0.194), fender, 0.071, {DarkWood, BoatPaint});
            beam(fender, rope(x1 - 0.194), 0.071, {DarkWood, BoatPaint});
            addFacetedFrustum(mesh, point + fender - 0.157 * WorldUp, 0.084, 0.163, 0.201, 6,
                              {Brass, BoatMetal});
        }
    }

    void addPosts(int side) const {
        const double z = 2.258 * side;
        for (int j = -2; j <= 2; ++j) {
            const double x = 2.448 * j;
            box({x, -3.309, z}, {0.181, 3.962, 0.185}, {WarmWood, BoatPaint});
            box({x, 0.273, z}, {0.212, 0.046, 0.21}, {Brass, BoatMetal});
            box({x, 0.613, z}, {0.213, 0.032, 0.212}, {colour, BoatPaint});
            // The outermost and middle posts, j = -2, 0 and 2, carry lamps; -1 % 2 is -1 in C++,
            // not 0, so the test works for negative j too.
            if (j % 2 == 0)
                addFacetedFrustum(mesh, point + Vec3{x, 0.674, z}, 0.156, 0.04, 0.309, 5,
                                  {near ? 0xFFC054u : 0xA45723u, near ? BoatLamp : BoatMetal});
        }
    }

    void addPanels(int side) const {
        const double z = 2.216 * side;
        for (int j = -2; j <= 1; ++j) {
            // Four panels fill the gaps between five posts, each centred half a spacing, 1.224,
            // past post j.
            const double x = 2.448 * j + 1.224;
            box({x, -2.482, 2.113 * side}, {0.95, 1.44, 0.084}, {colour, BoatPaint});
            for (const double y : {-1.248, -2.447, -3.628})
                box({x, y, z}, {0.96, 0.076, 0.047}, {Brass, BoatPaint});
            for (int l = 1; l <= 4; ++l)
                box({2.448 * j + 0.041 + 0.459 * l, -2.44, z}, {0.046, 1.418, 0.049}, {DarkWood, BoatPaint});
        }
        addSignalBoard(2.301 * side);
    }

    // It rises and falls while a boat is in.
    void addSignalBoard(double z) const {
        // With a boat in, the lower edge swings between -1.948 and -1.088; otherwise it rests at
        // -1.918.
        const double y = -2.078 + (near ? 0.56 + 0.43 * sinExact(1.49 * time) : 0.16), x0 = 0.841, x1 = 1.607;
        const double x = 0.5 * (x0 + x1);
        addQuad(mesh, point + Vec3{x0, y, z}, point + Vec3{x1, y, z}, point + Vec3{x1, y + 0.623, z},
                point + Vec3{x0, y + 0.623, z}, {Cream, Canvas});
        beam({x, y, z}, {x, y + 0.623, z}, 0.028, {Brass, BoatMetal});
    }

    // ---- On the deck

    Vec3 onDeck(double radius, Vec3 direction) const { return point + radius * direction - 0.015 * WorldUp; }

    // The pieces lie at one height, 0.009 above the planking, whose top is at -0.116 + 0.092 =
    // -0.024. Being level with each other they must not overlap, or they would flicker: the bands
    // meet at shared radii, the star ends at 0.826, and the outer strips and triangles keep beyond
    // 1.772.
    void addStageInlay() const {
        const bool fine = distance < 90;
        const int sectors = fine ? 40 : 20;
        const auto band = [&](double inner, double outer, std::uint32_t paint) {
            addAnnulus(mesh, point - 0.015 * WorldUp, inner, outer - inner, sectors, {paint, Canvas});
        };
        band(1.666, 1.772, Cream);
        band(1.474, 1.666, colour);
        band(1.338, 1.474, Brass);
        band(0.895, 1.338, colour);
        if (fine) band(0.839, 0.895, Cream);
        for (int k = 0; k < 10; ++k) {
            const Vec3 out = ringDirection(k, 10), aside = 0.127 * rightOf(out), wide = onDeck(0.432, out);
            addQuad(mesh, onDeck(0, out), wide + aside, onDeck(0.826, out), wide - aside, {Cream, Canvas});
        }
        for (const int end : {-1, 1}) {
            for (const int side : {-1, 1}) {
                const auto at = [&](double x, double z) { return point + Vec3{x * end, -0.015, z}; };
                // z1 steps away from z0 by the sign of `end` alone, so that with x mirrored too
                // the corners keep one turning direction in all four strips.
                const double z0 = -2.008 * end * side, z1 = z0 - 0.092 * end;
                addQuad(mesh, at(0.027, z0), at(4.534, z0), at(4.534, z1), at(0.027, z1), {Brass, Canvas});
                addFlatTriangle(mesh, at(1.917, 0), at(3.339, 0), at(3.011, -0.723 * end * side),
                                {Cream, Canvas});
            }
        }
    }

    // ---- At the ends

    void addStageEnd(int end) const {
        // Flipping x and z together makes the second end a half turn of the first; `beside` then
        // mirrors z again for the two halves of an end.
        const auto at = [&](double x, double y, double z) { return Vec3{x * end, y, z * end}; };
        box(at(4.868, -2.239, 0), {0.035, 1.884, 1.998}, {Slate, BoatPaint});
        for (const int k : {-1, 1}) {
            const auto beside = [&](double x, double y, double z) { return at(x, y, z * k); };
            box(beside(4.916, -2.352, 0.77), {0.047, 1.444, 0.733}, {colour, BoatPaint});
            box(beside(4.922, -2.69, 1.804), {0.187, 2.661, 0.169}, {WarmWood, BoatPaint});
            box(beside(4.98, -2.081, 1.758), {0.174, 0.11, 0.231}, {Brass, BoatMetal});
            beam(beside(5.254, -0.832, 0.641), beside(5.042, -2.014, 1.773), 0.104, {DarkWood, BoatPaint});
            beam(beside(5.31, -0.861, 0.714), beside(5.178, -1.964, 1.776), 0.043, {Brass, BoatMetal});
            for (int j = 0; j < 4; ++j)
                box(beside(4.97, -2.356, 0.163 + 0.389 * j), {0.023, 1.442, 0.054}, {0x693621, BoatPaint});
            for (const double y : {-1.713, -2.408, -3.252})
                box(beside(5.001, y, 0.755), {0.035, 0.041, 0.745}, {Brass, BoatMetal});
            box(beside(5.128, -3.188, 1.773), {0.069, 1.012, 0.113}, {colour, BoatPaint});
            box(beside(5.04, -2.146, 1.786), {0.11, 0.07, 0.221}, {Slate, BoatPaint});
        }
        box(at(5.093, -0.837, 0), {0.23, 0.081, 2.123}, {Brass, BoatMetal});
        box(at(5.074, -0.712, 0), {0.288, 0.157, 2.278}, {colour, BoatPaint});
        box(at(4.977, -3.782, 0), {0.21, 0.139, 2.217}, {0x654537, Matte});
        box(at(5.018, -2.266, 0), {0.049, 1.486, 0.081}, {WarmWood, BoatPaint});
        addLantern(at(5.198, -0.859, 0), end);
    }

    // Hoisted while a boat is in.
    void addLantern(Vec3 hook, int end) const {
        // A boat raises the lantern by about a quarter of a metre: it hangs round -1.389 instead
        // of -1.643. Height and sway run at different speeds, so the motion does not repeat with
        // each swing.
        const double lift = near ? 0.254 + 0.053 * sinExact(2.18 * time) : 0.042 * sinExact(1.726 * time);
        const Vec3 hang{hook.x, lift - 1.643, 0.069 * sinExact(1.332 * time) * end};
        beam(hang, hook, 0.027, {Brass, BoatMetal});
        const auto part = [&](double below, double bottom, double top, double height, int sides,
                              Finish finish) {
            addFacetedFrustum(mesh, point + hang - below * WorldUp, bottom, top, height, sides, finish);
        };
        part(0.312, 0.137, 0.143, 0.32, 8, {near ? 0xFFE9AFu : 0xE98F30u, BoatLamp});
        part(0.027, 0.184, 0.076, 0.163, 8, {colour, BoatPaint});
        part(0.421, 0.058, 0.179, 0.131, 8, {Brass, BoatMetal});
        part(0.631, 0.061, 0.03, 0.214, 5, {Red, Canvas});
    }

    void addBollards(int end) const {
        for (const double x : {4.437, 4.993}) {
            box({x * end, 0.307, 1.222 * end}, {0.233, 0.29, 0.329}, {Clay, BoatPaint});
            box({x * end, 0.303, 1.222 * end}, {0.238, 0.037, 0.333}, {Brass, BoatMetal});
        }
    }
};

}  // namespace

void buildMooringDressing(MeshBuilder& mesh, Vec3 point, std::uint32_t colour, double time, bool near) {
    const Stage stage{mesh, point, colour, time, near};
    if (stage.distance > 780) return;
    stage.box({0, -0.237, 0}, {5.38, 0.191, 2.577}, {WarmWood, BoatPaint});
    stage.box({0, -3.66, 0}, {4.854, 3.272, 2.041}, {DarkWood, BoatPaint});
    if (stage.distance > 240) return;
    stage.box({0, -0.116, 0}, {5.24, 0.092, 2.469}, {0xA36035, BoatPaint});
    stage.addStageInlay();
    // -1 and 1 stand for the two long sides and also for the two ends, so one loop serves both.
    for (const int side : {-1, 1}) {
        stage.addStageSideHull(side);
        stage.box({0, -0.495, 2.291 * side}, {5.154, 0.173, 0.105}, {stage.colour, BoatPaint});
        stage.box({0, -0.816, 2.067 * side}, {4.89, 0.106, 0.091}, {Brass, BoatMetal});
        stage.addPosts(side);
        // Farther off, one box takes over from the four panels. Its half length of 4.622 is the
        // outer panel's centre, 3.672, plus 0.95, so the outline does not jump when they change
        // over.
        if (stage.distance <= 79)
            stage.addPanels(side);
        else
            stage.box({0, -2.482, 2.113 * side}, {4.622, 1.44, 0.084}, {stage.colour, BoatPaint});
        if (stage.distance < 108)
            stage.addStageEnd(side);
        else
            stage.box({5.037 * side, -1.486, 0}, {0.194, 0.787, 2.194}, {stage.colour, BoatPaint});
        if (stage.distance < 83) stage.addBollards(side);
    }
}
