// A pavilion's roof: faces that curve up to a ridge, on a floor of beams whose underside is the ceiling.
#include <algorithm>
#include <cmath>

#include "world/layout/colliders.h"
#include "world/layout/sites.h"
#include "world/places/palette.h"
#include "world/places/structures.h"

using namespace places;

namespace {

constexpr double Break = 0.37;  // where the roof's faces bend, from the eaves (0) to the ridge (1)
constexpr Finish Vermilion{RedWood, Timber};

// The measures that the roof, beams and ridge share, worked out once from the box. Positions are
// given along and across the longer side, so the functions below need not know which way the
// pavilion lies.
struct Shell {
    Vec3 centre;         // under the floor
    Vec3 along, across;  // unit vectors
    double halfLength, halfWidth;
    double crown;      // size of the ridge's finials
    double rise;       // from the eaves to the ridge
    double ridgeHalf;  // length
    bool tall;
    std::uint32_t roof;

    Shell(const ColliderBox& box, int site) : centre(middleOf(planOf(box), box.y0)) {
        const Vec3 half = halfOf(planOf(box));
        const double height = box.y1 - box.y0;
        along = half.z > half.x ? Vec3{0, 0, 1} : Vec3{1, 0, 0};
        across = cross(along, WorldUp);
        halfWidth = std::min(half.x, half.z);
        halfLength = std::max(half.x, half.z);
        // The height is divided between finials and roof. A box of 8 by 5 and 3 high has a crown
        // of 0.813, a rise of 1.997 and a half ridge of 4 - 0.784 * 2.5 = 2.04. Very low boxes,
        // under about 0.262, would leave no rise at all.
        crown = std::min(0.273 * height, 0.813);
        rise = height - crown - 0.19;
        // The first term matters for plans near a square: with both half sizes 3 the second gives
        // 0.648, and the ridge keeps 1.011.
        ridgeHalf = std::max(0.337 * halfLength, halfLength - 0.784 * halfWidth);
        tall = height > 2.61;
        if (site == WindSteps)
            roof = tall ? 0x2B655F : 0x396260;
        else
            roof = tall ? 0xAB4D29 : 0x9D4932;
    }

    Vec3 at(double alongBy, double acrossBy, double up = 0) const {
        return centre + alongBy * along + acrossBy * across + up * WorldUp;
    }
    // On the roof: a and b choose the corner, t goes from the eaves to the ridge.
    Vec3 roofPoint(double a, double b, double t) const {
        // In plan the point moves evenly from the eaves to the ridge, while the height lags: at t
        // = 0.37 it has made 0.299 of the rise, so the lower band is flatter than the upper. The
        // factors 0.303 and 0.697 must add up to 1 for t = 1 to land at the full rise.
        return at(a * ((ridgeHalf - halfLength) * t + halfLength), b * ((0.164 - halfWidth) * t + halfWidth),
                  (0.303 * t * t + 0.697 * t) * rise + 0.181);
    }
};

void addRoofFace(MeshBuilder& mesh, const Shell& shell, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3) {
    const Finish tiles{shell.roof, RoofTiles};
    // Opposite sides of the roof pass their corners in mirrored order. The sign of the upward part
    // shows which turn this one has, and the reversed order makes it face up as well.
    if (cross(p1 - p0, p2 - p0).y >= 0)
        addQuad(mesh, p0, p1, p2, p3, tiles);
    else
        addQuad(mesh, p3, p2, p1, p0, tiles);
}

// One band of the long face and of the end face on this side.
void addShellRoofBand(MeshBuilder& mesh, const Shell& shell, double side, double t0, double t1) {
    // `side` is the across sign for the long face and the along sign for the end face, so calls
    // with -1 and 1 complete the four faces of a band.
    addRoofFace(mesh, shell, shell.roofPoint(-1, side, t0), shell.roofPoint(1, side, t0),
                shell.roofPoint(1, side, t1), shell.roofPoint(-1, side, t1));
    addRoofFace(mesh, shell, shell.roofPoint(side, -1, t0), shell.roofPoint(side, 1, t0),
                shell.roofPoint(side, 1, t1), shell.roofPoint(side, -1, t1));
}

// A hip follows the roof's corner in two straight pieces that meet at Break, as the bands do; a
// single beam from eaves to ridge would leave the bent edge.
void addHip(MeshBuilder& mesh, const Shell& shell, double a, double b, bool near) {
    const Vec3 eaves = shell.roofPoint(a, b, 0), bend = shell.roofPoint(a, b, Break);
    const Vec3 ridge = shell.roofPoint(a, b, 1);
    addBeam(mesh, eaves, bend, 0.086, {0x855139, Metal});
    addBeam(mesh, bend, ridge, 0.086, {0x855139, Metal});
    if (!near) return;
    addBeam(mesh, eaves + 0.065 * WorldUp, bend + 0.064 * WorldUp, 0.044, BrassTrim);
    addBeam(mesh, bend + 0.064 * WorldUp, ridge + 0.064 * WorldUp, 0.044, BrassTrim);
    // A little past the corner on both axes and 0.119 up, so the brass horn turns upward.
    const Vec3 tip = eaves + 0.112 * a * shell.along + 0.11 * b * shell.across + 0.119 * WorldUp;
    addBeam(mesh, eaves, tip, 0.064, BrassTrim);
    addFacetedFrustum(mesh, tip, 0.081, 0.024, 0.196, 8, BrassTrim);
}

void addEavesDetail(MeshBuilder& mesh, const Shell& shell, double side) {
    // One line in each band, as the bend lies at 0.37 between them.
    for (const double t : {0.133, 0.76}) {
        addBeam(mesh, shell.roofPoint(-1, side, t), shell.roofPoint(1, side, t), 0.036, AmberTrim);
        addBeam(mesh, shell.roofPoint(side, -1, t), shell.roofPoint(side, 1, t), 0.036, AmberTrim);
    }
    // Rounded up to keep the spacing within 0.662: a half length of 4 gives 13 joists 0.615 apart.
    // They are centred in their shares of the length, so the first stands half a spacing in from
    // the end, at -3.692.
    const int joists = static_cast<int>(std::ceil(2 * shell.halfLength / 0.662));
    const Vec3 out = side * shell.across;
    for (int j = 0; j < joists; ++j) {
        const Vec3 joist =
            shell.at(((j + 0.5) * 2 / joists - 1) * shell.halfLength, (shell.halfWidth - 0.18) * side);
        // Starting 0.18 inside the eaves and going 0.27 out, the joist shows 0.09 past the edge;
        // its cap reaches 0.016 further.
        addBeam(mesh, joist - 0.61 * out, joist + 0.27 * out, 0.083, {DarkWood, Timber});
        addTimber(mesh, joist + 0.213 * out, joist + 0.286 * out, 0.091,
                  {j % 3 == 0 ? Brass : RedWood, Metal}, Ends::Far);
    }
    addBeam(mesh, shell.at(-shell.halfLength, shell.halfWidth * side, 0.181),
            shell.at(shell.halfLength, shell.halfWidth * side, 0.181), 0.042, BrassTrim);
}

// The calls for both sides form a rectangle of beams along the underside, set in from the edges by
// 0.32 at the ends and 0.37 along the sides.
void addFloorBeams(MeshBuilder& mesh, const Shell& shell, double side, bool near) {
    const double length = shell.halfLength, width = shell.halfWidth;
    const Ends ends = near ? Ends::Both : Ends::Open;
    addTimber(mesh, shell.at((length - 0.32) * side, 0.31 - width),
              shell.at((length - 0.32) * side, width - 0.31), 0.177, Vermilion, ends);
    addTimber(mesh, shell.at(0.11 - length, (width - 0.37) * side),
              shell.at(length - 0.11, (width - 0.37) * side), 0.137, Vermilion, ends);
}

void addRidge(MeshBuilder& mesh, const Shell& shell, bool near) {
    // Has to equal the height that roofPoint gives at t = 1, so the 0.181 must change in both
    // places. The ridge beam, 0.176 to either side, covers the gap between the long faces, which
    // stop at 0.164.
    const double top = shell.rise + 0.181, half = shell.ridgeHalf;
    const Ends ends = near ? Ends::Both : Ends::Open;
    addTimber(mesh, shell.at(-half - 0.09, 0, top), shell.at(half + 0.09, 0, top), 0.176, Vermilion, ends);
    addTimber(mesh, shell.at(-half - 0.16, 0, top + 0.179), shell.at(half + 0.16, 0, top + 0.179), 0.047,
              BrassTrim, ends);
    const auto addCrown = [&](double place, double size) {
        addFinial(mesh, shell.at(place, 0, top + 0.19), size * shell.crown, near);
    };
    // Low pavilions stop at the two end finials. Tall ones gain a larger one in the middle at both
    // details, and two small ones between when near.
    for (const double side : {-1.0, 1.0}) addCrown(half * side, 0.79);
    if (!shell.tall) return;
    addCrown(0, 0.84);
    if (!near) return;
    for (const double side : {-1.0, 1.0}) addCrown(0.516 * half * side, 0.53);
}

// Beams across the ceiling, each with a brass line and two hangers.
void addCrossFrames(MeshBuilder& mesh, const Shell& shell) {
    for (const double place : {-0.71, 0.0, 0.71}) {
        const double at = place * shell.halfLength, width = shell.halfWidth;
        addBeam(mesh, shell.at(at, -0.914 * width), shell.at(at, 0.914 * width), 0.129, Vermilion);
        // The beam's underside is at -0.129, so the line hangs 0.006 clear of it. The hangers
        // start inside the beam, which is why their lower end alone is closed.
        addFlatStrip(mesh, shell.at(at, -0.844 * width, -0.135), shell.at(at, 0.844 * width, -0.135), 0.0195,
                     BrassTrim);
        for (const double side : {-0.571, 0.571})
            addTimber(mesh, shell.at(at, side * width), shell.at(at, side * width, -0.225), 0.055, BrassTrim,
                      Ends::Far);
    }
}

}  // namespace

void addFinial(MeshBuilder& mesh, Vec3 foot, double size, bool near) {
    if (!near) return addFacetedFrustum(mesh, foot, 0.24 * size, 0.04 * size, 0.92 * size, 6, BrassTrim);
    // The profile is for a size of 1 and is scaled as a whole, heights and radii alike. Its height
    // of 0.957 is close to the 0.92 of the far cone, which keeps the outline steady when the
    // detail changes.
    static constexpr LatheRing rings[] = {
        {0, 0.231, Bronze, Metal},    {0.113, 0.274, Brass, Metal}, {0.186, 0.111, Teal, Paint},
        {0.36, 0.223, Bronze, Metal}, {0.52, 0.209, Brass, Metal},  {0.64, 0.128, Amber, Metal},
        {0.71, 0.134, Bronze, Metal}, {0.795, 0.046, Brass, Metal}, {0.957, 0.027, Brass, Metal},
    };
    buildLathe(mesh, foot, scaledProfile(rings, size), 10);
}

void addStructureShell(MeshBuilder& mesh, const ColliderBox& box, int site, bool near) {
    const Shell shell(box, site);
    // The floor boxes are given in x and z, not along and across, so they use the plan's own half
    // sizes.
    const Vec3 half = halfOf(planOf(box));
    addOrientedBox(mesh, shell.at(0, 0, 0.073), {half.x, 0.073, half.z}, {0x472C27, Timber});
    // Spans 0.103 to 0.189 and thus covers both the floor's upper edge at 0.146 and the start of
    // the roof at 0.181.
    addOrientedBox(mesh, shell.at(0, 0, 0.146), {half.x + 0.064, 0.043, half.z + 0.064}, BronzeTrim);
    // The two bands must meet at the same Break, where the hips bend too. The joists and ceiling
    // frames are small or seen from below, and are added when near.
    for (const double side : {-1.0, 1.0}) {
        addShellRoofBand(mesh, shell, side, 0, Break);
        addShellRoofBand(mesh, shell, side, Break, 1);
        for (const double other : {-1.0, 1.0}) addHip(mesh, shell, side, other, near);
        if (near) addEavesDetail(mesh, shell, side);
        addFloorBeams(mesh, shell, side, near);
    }
    addRidge(mesh, shell, near);
    if (near) addCrossFrames(mesh, shell);
}
