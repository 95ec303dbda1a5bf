// Eight great kites on long tethers show where the passes are: five of cloth with fluttering tails, and three
// that glow, one of them with a lantern as tall as a house.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "moving/outdoor_palette.h"
#include "moving/world_objects.h"
#include "world/layout/kites.h"
#include "world/layout/low_pass.h"
#include "world/surface/surface.h"

namespace {

// A line between points that are given from the eye: a strip that faces it. It is nowhere thinner than a
// pixel, or it would break into dashes.
void addLine(const MovingFrameContext& context, Vec3 p, Vec3 q, double halfWidth, Finish finish) {
    // The picture is 2 tan(fov / 2) high at depth 1, so this is half a row there; times a point's
    // depth it is half a pixel at that point. With a fov of 90 degrees and 1000 rows, a point at
    // depth 500 gets at least 0.5 to either side.
    const double halfPixel = std::tan(context.camera.fov / 2) / context.pictureRows;
    // The cross product of two points seen from the eye is square to the plane through the eye and
    // the line, which turns the strip's broad side to the camera. World positions here would tilt
    // it.
    const Vec3 side = normalize3(cross(p, q));
    const auto half = [&](Vec3 at) {
        return std::max(halfWidth, halfPixel * dot(at, context.camera.dir)) * side;
    };
    forEachPiece(p, q, 30, [&](Vec3 a, Vec3 b) {
        addQuad(context.mesh, a - half(a), b - half(b), b + half(b), a + half(a), finish);
    });
}

struct TailPoint {
    Vec3 middle;
    double halfWidth;
};

// Offsets grow with u, the share of the tail's length, so the root stays fixed to the kite while
// the end swings widest. The phase that lags further along makes the waves run down the tail, and
// the half width shrinks from 2.9 to about 1.39.
void addTail(MeshBuilder& mesh, Vec3 start, Vec3 forward, Vec3 wing, double side, double time,
             std::uint32_t body, std::uint32_t glow) {
    constexpr int Pieces = 7;
    const auto at = [&](int i) -> TailPoint {
        const double u = static_cast<double>(i) / Pieces;
        const double wave = 0.42 * sinExact(3.6 * time - 15.3 * u) + sinExact(2.1 * time - 7.1 * u);
        return {start + 36 * u * forward + (4.3 * wave - 31) * u * WorldUp +
                    (1.48 * wave + 3.3 * side) * u * wing,
                2.9 * (1 - 0.52 * u)};
    };
    for (int i = 0; i < Pieces; ++i) {
        const TailPoint a = at(i), b = at(i + 1);
        // Even pieces glow, the middle one of the seven takes the body colour, and pieces 1 and 5
        // are cream.
        const std::uint32_t colour = i % 2 == 0 ? glow : i == 3 ? body : Cream;
        addQuad(mesh, a.middle - a.halfWidth * wing, a.middle + a.halfWidth * wing,
                b.middle + b.halfWidth * wing, b.middle - b.halfWidth * wing,
                {colour, i % 2 ? Canvas : BoatLamp});
    }
}

void buildTetheredKite(const MovingFrameContext& context, Vec3 anchor, double heading, bool twoTails,
                       double phase) {
    MeshBuilder& mesh = context.mesh;
    const double distance = vectorLength(context.fromEye(anchor));
    if (distance > 2350) return;

    // Phase shifts the kite's clock, so kites given different phases do not sway in unison though
    // they share one watch.
    const double time = context.watch + 0.57 * phase;
    const double yaw = heading + 0.102 * sinExact(0.73 * time) + 0.044 * sinExact(1.784 * time);
    const double roll = 0.197 * sinExact(0.93 * time);
    const Vec3 forward = directionFromYaw(yaw);
    const Vec3 wing = cosExact(roll) * rightOf(forward) + sinExact(roll) * WorldUp;
    // The anchor's y is the flying height, not the ground. The kite hangs about 21 ahead of the
    // anchor and drifts and bobs around that place.
    const Vec3 middle = context.fromEye(anchor) + (21 + 3.3 * sinExact(0.51 * time)) * forward +
                        (1.4 * sinExact(1.02 * time) + 5.9 * sinExact(0.377 * time)) * WorldUp;
    const Vec3 nose = middle + 15 * WorldUp + 4.2 * forward, foot = middle - 19 * WorldUp + 5.7 * forward;

    const std::uint32_t body = twoTails ? 0x0B9990 : 0xCC4917, shade = twoTails ? 0x11595E : 0xA23C28;
    const std::uint32_t glow = twoTails ? 0x51F4DC : 0xFFB139;
    for (const double s : {-1.0, 1.0}) {
        // inner lies 83 percent of the way to the tip: the main sail fills the part inside it, the
        // cream and glowing strips the part beyond.
        const Vec3 tip = middle + 15.6 * s * wing + 7.83 * forward, inner = middle + 0.83 * (tip - middle);
        addFlatTriangle(mesh, nose, middle, inner, {body, Canvas});
        addFlatTriangle(mesh, foot, middle, inner, {s > 0 ? body : shade, Canvas});
        addFlatTriangle(mesh, nose, inner, tip, {Cream, Canvas});
        addFlatTriangle(mesh, tip, inner, foot, {glow, BoatLamp});
        const Vec3 spar = middle - 0.23 * forward;
        addFlatTriangle(mesh, spar + 5.6 * WorldUp, spar - 5.9 * WorldUp, spar + 4 * s * wing + 1.8 * forward,
                        {Brass, BoatLamp});
        // A single tail hangs from the foot, and the test on s lets just one of the two passes add
        // it. With two, each starts 39.6 percent of the way up its own lower edge.
        if (twoTails || s > 0)
            addTail(mesh, twoTails ? foot + 0.396 * (tip - foot) : foot, forward, wing, s, time, body, glow);
    }

    if (distance > 1080) return;
    const Vec3 bridle = middle - 9 * forward - 4 * WorldUp;
    addLine(context, bridle, nose, 0.081, {Brass, BoatMetal});
    addLine(context, bridle, foot, 0.081, {Brass, BoatMetal});
    // The end is sunk 1 below the surface, so that the tether does not seem to stop short of the
    // ground.
    const Vec3 ground = context.fromEye({anchor.x, topSurfaceHeightAt(anchor) - 1, anchor.z});
    addLine(context, ground, bridle, 0.132, {DarkWood, BoatPaint});
    if (vectorLength(ground) <= 450)
        addSmoothFrustum(mesh, ground, 1.914, 0.804, 4.88, 7, {DarkWood, BoatPaint});
}

void buildLanternKite(const MovingFrameContext& context, Vec3 anchor, bool lantern, double phase) {
    MeshBuilder& mesh = context.mesh;
    const double distance = vectorLength(context.fromEye(anchor));
    const double size = ramp(distance, 2580, -710);  // far away it shrinks and is gone
    if (size < 0.006) return;

    const double roll = 0.119 * sinExact(0.627 * context.watch + 0.94 * phase);
    const Vec3 keel = directionFromYaw(-1.53);
    const Vec3 wing = cosExact(roll) * rightOf(keel) + sinExact(roll) * WorldUp;
    const Vec3 middle = context.fromEye(anchor) + 1.53 * sinExact(0.26 * context.watch) * wing +
                        1.61 * sinExact(0.836 * context.watch + phase) * WorldUp;
    // Points are scaled about the middle, so the whole kite shrinks evenly: full size up to 1870,
    // nothing at 2580. Thicknesses, radii and heights do not pass through here and must be
    // multiplied by size where they are used.
    const auto at = [&](double side, double up, double ahead) {
        return middle + size * (side * wing + up * WorldUp + ahead * keel);
    };
    const Vec3 top = at(0, 26, 0), front = at(0, 0, 7);
    for (const double s : {-1.0, 1.0}) {
        const Vec3 tip = at(19 * s, 12, 0), inner = top + 0.73 * (tip - top), low = at(11 * s, -14, 0);
        addFlatTriangle(mesh, top, inner, front, {lantern ? WarmWood : Cream, Canvas});
        addFlatTriangle(mesh, inner, tip, front, {lantern ? Slate : Teal, Canvas});
        addFlatTriangle(mesh, front, tip, low, {lantern ? DarkWood : Cream, Canvas});
        addBeam(mesh, at(7.8 * s, -14, 0), at(7.8 * s, 19, 0), 0.831 * size, {Slate, BoatPaint});
        if (!lantern)
            addQuad(mesh, low, at(11 * s + 3.2, -14, 0), at(11 * s + 2.3, -31, 11), at(11 * s, -31, 11),
                    {0xDFF9E2, BoatLamp});
    }
    addBeam(mesh, at(21, 11, 0), at(-21, 11, 0), 0.673 * size, {Slate, BoatPaint});
    if (lantern) {
        addBeam(mesh, at(0, 11, 0), at(0, 1, 0), 0.56 * size, {Slate, BoatMetal});
        addFacetedFrustum(mesh, at(0, -5.26 - 5.664, 0), 5.173 * size, 4.81 * size, 11.328 * size, 10,
                          {0xFFAD28, SoftFlame});
        // The lantern's body is 11.328 high around -5.26, so it runs from -10.924 to 0.404. The
        // lower rim starts at -11.44 and overlaps its foot; the upper one starts at its top and,
        // reaching 1.167, also hides the end of the hanger at 1.
        for (const double rim : {-5.26 - 6.18, -5.26 + 5.664})
            addFacetedFrustum(mesh, at(0, rim, 0), 5.879 * size, 5.413 * size, 0.763 * size, 10,
                              {DarkWood, BoatMetal});
    }

    if (distance > 1430) return;
    const Vec3 ground = context.fromEye({anchor.x, topSurfaceHeightAt(anchor), anchor.z});
    addLine(context, ground, front, 0.127, {DarkWood, BoatPaint});
    addLine(context, front, top, 0.14, {Brass, BoatPaint});
}

}  // namespace

void buildKites(const MovingFrameContext& context) {
    buildLanternKite(context, LampKite, true, 0);
    for (const double a : {-1.0, 1.0}) buildLanternKite(context, NorthShelf + Vec3{0, 0, 126 * a}, false, a);
    // The sign a sets the two kites of a pair on opposite sides of their middle and gives them
    // different phases. The factors 4 and 8 keep the two pairs out of step with each other, and
    // the one-tailed kite has 11.
    for (const double a : {-1.0, 1.0}) {
        buildTetheredKite(context, {LowPass.x - 104 * a, 789, 142 * a + LowPass.z}, -2.32, true, 4 * a);
        buildTetheredKite(context, {18 * a + LastTealPair.x, 805, 152 * a + LastTealPair.z}, -1.58, true,
                          8 * a);
    }
    buildTetheredKite(context, {-2922, 1281, -398}, -1.934, false, 11);
}
