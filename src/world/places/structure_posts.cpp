// Turned posts, lamp standards with their banners, and the markings of the berths.
#include "foundation/maths.h"
#include "world/layout/sites.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/structures.h"

using namespace places;

namespace {

// `girth` scales the capital sideways while its heights are fixed, so slender and stout posts have
// capitals of equal height. The three blocks overlap, spanning -0.081 to 0.081, 0.073 to 0.119 and
// 0.11 to 0.314 about `centre`.
void addCapital(MeshBuilder& mesh, Vec3 centre, double girth) {
    addOrientedBox(mesh, centre, {1.42 * girth, 0.081, 1.42 * girth}, {Soot, Timber});
    addOrientedBox(mesh, centre + 0.096 * WorldUp, {1.61 * girth, 0.023, 1.61 * girth}, BrassTrim);
    addOrientedBox(mesh, centre + 0.212 * WorldUp, {1.87 * girth, 0.102, 1.87 * girth}, {RedWood, Timber});
    for (const double side : {-1.0, 1.0}) {
        // Two directions for each sign make the four arms, along x and z.
        for (const Vec3 out : {Vec3{side, 0, 0}, Vec3{0, 0, side}}) {
            addTimber(mesh, centre + 0.41 * girth * out - 0.311 * WorldUp,
                      centre + 2.63 * girth * out + 0.217 * WorldUp, 0.061, {DarkWood, Timber}, Ends::Far);
            addBeam(mesh, centre + girth * out, centre + 3.81 * girth * out + 0.231 * WorldUp, 0.071,
                    {0x783D2E, Timber});
            // The sleeve is thicker than the arm, 0.077 against 0.071, and reaches 3.91 girths
            // where the arm stops at 3.81, so it covers the arm's tip. Its inner end lies around
            // the arm; the outer one is closed.
            addTimber(mesh, centre + 2.88 * girth * out + 0.167 * WorldUp,
                      centre + 3.91 * girth * out + 0.192 * WorldUp, 0.077, BrassTrim, Ends::Far);
        }
    }
}

// The cloth hangs from a bar through `anchor` and blows out to one side.
struct Banner {
    Vec3 anchor;
    int site;
    double halfWidth, length;

    // `across` goes from -1 to 1 over the cloth and `down` from 0 at the bar to 1 at the hem. At
    // `down` 0 the sway and the drop both vanish, so the upper edge lies straight on the bar, even
    // beyond the cloth. The edges hang shorter than the middle: with a length of 1.073 the middle
    // of the hem drops 1.073 and its corners about 0.96 and 0.93, while the middle blows out by
    // 0.364.
    Vec3 point(double across, double down) const {
        constexpr Vec3 bar{0.668, 0, 0.744}, out = cross(bar, WorldUp);
        const double drop =
            down * length * (1 - 0.119 * across * across) - 0.053 * across * sinExact(6 * down);
        return anchor + across * halfWidth * bar +
               down * (0.534 + 0.17 * sinExact(11 * down + across)) * out - drop * WorldUp;
    }
};

// A `column` here is a step down the cloth, and a `row` is one of three strips across it: border,
// field, border. Neighbouring quads ask `point` for the same places, so the cloth has no cracks.
void addBanner(MeshBuilder& mesh, const Banner& banner, bool near) {
    constexpr double seams[] = {-1, -0.819, 0.819, 1};
    const int columns = near ? 14 : 4;
    for (int column = 0; column < columns; ++column) {
        const double t0 = static_cast<double>(column) / columns,
                     t1 = static_cast<double>(column + 1) / columns;
        // At the near detail this takes steps 11 and 12 of 14, which start at 0.786 and 0.857. The
        // four far steps start at 0, 0.25, 0.5 and 0.75, so the distant banner has no stripe.
        const bool stripe = 0.77 < t0 && t0 < 0.91;
        for (int row = 0; row < 3; ++row) {
            const double w0 = seams[row], w1 = seams[row + 1];
            const std::uint32_t field = stripe ? Straw : SiteAnchorTable[banner.site].colour;
            addQuad(mesh, banner.point(w0, t0), banner.point(w1, t0), banner.point(w1, t1),
                    banner.point(w0, t1), {row == 1 ? field : Amber, Cloth});
        }
    }
    // The bar reaches past the cloth: for a half width of 0.47 it ends 0.569 from the anchor on
    // either side.
    addBeam(mesh, banner.point(-1.21, 0), banner.point(1.21, 0), 0.042, BrassTrim);
}

}  // namespace

// `girth` is a half width that the parts multiply. The far detail swaps the turned shaft and the
// capital for two plain boxes on the same footing.
void addTurnedPost(MeshBuilder& mesh, Vec3 foot, double height, bool slender, int site, bool near) {
    const double girth = slender ? 0.149 : 0.239;
    const std::uint32_t footing = site == WindSteps ? 0x57545A : 0x7D5641;
    const auto at = [&](double up) { return foot + up * WorldUp; };
    addOrientedBox(mesh, at(0.127), {1.47 * girth, 0.128, 1.47 * girth}, {footing, Paint});
    if (!near) {
        // This spans 0.217 to height + 0.005, so its lower end is hidden in the footing, which
        // reaches 0.255.
        addOrientedBox(mesh, at((height + 0.222) / 2), {0.726 * girth, (height - 0.212) / 2, 0.726 * girth},
                       {DarkWood, Timber});
        addOrientedBox(mesh, at(height - 0.19), {1.44 * girth, 0.19, 1.44 * girth}, {RedWood, Timber});
        return;
    }
    addChamferedBox(mesh,
                    {at(0.249), 1.41 * girth, 1.41 * girth, 0.041, 0.116, -0.039, {PaleStone, RoughStone}},
                    Caps::None);
    addChamferedBox(mesh, {at(0.365), 1.22 * girth, 1.22 * girth, 0.031, 0.047, 0.016, BrassTrim});
    // The lower rings are measured from the foot and the upper ones from here, so the plain taper
    // between them takes up the difference: at a height of 3.81 it runs from 0.698 to 3.166. Below
    // a height of about 1.34 the rings would run backwards. The last ring, at height - 0.32, ends
    // inside the lowest block of the capital, which hides the open end.
    const double top = height - 0.49;
    const LatheRing shaft[] = {
        {0.408, 1.029 * girth, Soot, Timber},        {0.527, 1.027 * girth, footing, Paint},
        {0.553, 0.872 * girth, Brass, Metal},        {0.599, 0.741 * girth, Soot, Timber},
        {0.698, 0.817 * girth, 0x743B27, Timber},    {top - 0.154, 0.638 * girth, DarkWood, Timber},
        {top - 0.094, 0.694 * girth, Bronze, Metal}, {top - 0.043, 0.886 * girth, RedWood, Timber},
        {top, 0.815 * girth, Brass, Metal},          {top + 0.17, 1.21 * girth, Brass, Metal},
    };
    buildLathe(mesh, foot, shaft, slender ? 8 : 12);
    addCapital(mesh, at(height - 0.274), girth);
}

// The parts above the post stand at fixed heights that assume its 3.81; a taller or shorter post
// needs them moved too.
void addLanternStandard(MeshBuilder& mesh, Vec3 foot, int site, bool near) {
    const auto at = [&](double up) { return foot + up * WorldUp; };
    addTurnedPost(mesh, foot, 3.81, false, site, near);
    addChamferedBox(mesh, {at(3.776), 0.441, 0.441, 0.071, 0.144, 0.041, BrassTrim});
    addOrientedBox(mesh, at(4.274), {0.294, 0.364, 0.294}, {SiteAnchorTable[site].colour, siteGlass(site)});
    // Bars centred at 0.303 with half width 0.036 enclose the corners of the glass, which end at
    // 0.294, and they reach past it above and below.
    for (const double x : {-0.303, 0.303})
        for (const double z : {-0.303, 0.303})
            addOrientedBox(mesh, foot + Vec3{x, 4.267, z}, {0.036, 0.403, 0.036}, {Soot, Metal});
    addChamferedBox(mesh, {at(4.629), 0.501, 0.501, 0.056, 0.341, -0.282, {Jade, Metal}});
    // The mast is 1.141 high and ends at 6.109, just under the finial at 6.11; the banner's bar
    // crosses it at 5.964.
    addFacetedFrustum(mesh, at(4.968), 0.096, 0.051, 1.141, 9, BrassTrim);
    addBanner(mesh, {at(5.964), site, 0.47, 1.073}, near);
    addFinial(mesh, at(6.11), 0.34, near);
}

// The markings are laid about the origin of the frame and turned by the site's yaw; the anchor's
// place does not enter. `at` takes distances ahead and aside, so the rails and arrows below are
// written as if the berth faced straight on.
void addMooringPad(MeshBuilder& mesh, int site, bool near) {
    constexpr Vec3 centre{0, 0.016, 0};
    const double yaw = SiteAnchorTable[site].yaw;
    const Vec3 ahead = directionFromYaw(yaw), aside = rightOf(ahead);
    const auto at = [&](double forward, double sideways) {
        return centre + forward * ahead + sideways * aside;
    };
    const int sides = near ? 80 : 34;
    addAnnulus(mesh, centre, 7.83, 0.228, sides, {Basalt, Paint});
    addAnnulus(mesh, centre, 7.71, 0.091, sides, AmberTrim);
    addAnnulus(mesh, centre, 8.1, 0.042, sides, BrassTrim);
    for (int i = 0; i < 16; ++i) {
        // Sixteen marks an eighth of Pi apart, offset from the yaw by 0.058; numbers 0, 4, 8 and
        // 12 are the wide brass ones.
        const Vec3 out = directionFromYaw(i * Pi / 8 + yaw + 0.058);
        const bool quarter = i % 4 == 0;
        addFlatStrip(mesh, centre + 7.27 * out, centre + 7.677 * out, quarter ? 0.184 : 0.076,
                     quarter ? BrassTrim : BronzeTrim);
    }
    for (const double side : {-1.0, 1.0}) {
        const double rail = 2.34 * side;
        addFlatStrip(mesh, at(-6.5, rail), at(6.5, rail), 0.217, {Soot, Paint});
        // `k` serves twice: it picks one of the two lines beside the rail, and one of the rail's
        // two ends for the rings, which are raised by 0.001 above the strips.
        for (const double k : {-1.0, 1.0}) {
            const double line = rail + 0.172 * k;
            addFlatStrip(mesh, at(-6.44, line), at(6.44, line), 0.047, AmberTrim);
            const Vec3 end = at(6.983 * k, rail) + 0.001 * WorldUp;
            addAnnulus(mesh, end, 0.281, 0.064, 16, BronzeTrim);
            addAnnulus(mesh, end, 0.127, 0.092, 14, BrassTrim);
        }
        // The two sides together draw an arrowhead with its tip at 9.18 ahead, while two parallel
        // bars mark the rear.
        addFlatStrip(mesh, at(9.18, 0), at(8.441, 1.41 * side), 0.216, {SiteAnchorTable[site].colour, Paint});
        addFlatStrip(mesh, at(-9.63, 0.56 * side), at(-8.66, 0.56 * side), 0.169, AmberTrim);
        if (!near) continue;
        // Seventeen ticks reach 5.856 either way, inside the rail's 6.5. They point away from the
        // berth's middle because both the start and the length carry the sign of `side`; those at
        // -8, -4, 0, 4 and 8 are the long ones.
        for (int k = -8; k <= 8; ++k) {
            const double from = rail + 0.457 * side, length = k % 4 == 0 ? 0.31 : 0.139;
            addFlatStrip(mesh, at(0.732 * k, from), at(0.732 * k, from + length * side), 0.052,
                         {Basalt, Paint});
        }
    }
    addFloorMedallion(mesh, centre, site, near);
}
