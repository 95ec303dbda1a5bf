/*
 * Builds flat rosettes, lanterns and floor medallions out of simple mesh pieces. The medallion
 * lays rosettes between rings, while the lantern stacks frusta on a foot point. Lantern and
 * medallion take their main colour from the site's row in SiteAnchorTable, so `site` must be a
 * valid index. With `near` false they use fewer sides and leave out the fine parts.
 */
#include "world/places/ornaments.h"

#include "world/layout/sites.h"
#include "world/places/palette.h"

using namespace places;

void addPetalRosette(MeshBuilder& mesh, Vec3 centre, double scale, int count, std::uint32_t outer,
                     std::uint32_t inner) {
    for (int i = 0; i < count; ++i) {
        // The half width shrinks with the count, so petals keep apart: 12 petals at scale 1.27 are
        // 0.28 wide where their centres stand about 0.41 apart.
        const Vec3 out = ringDirection(i, count), side = 1.31 * scale / count * rightOf(out);
        const Vec3 widest = centre + 0.624 * scale * out;
        const auto corner = [&](Vec3 point, std::uint32_t colour) {
            return addVertex(mesh, point, WorldUp, {colour, Paint});
        };
        const std::uint32_t first = corner(centre + 0.31 * scale * out, inner);
        corner(widest - side, outer);
        corner(centre + scale * out, outer);
        // This flank takes the inner colour and the other the outer one, so the shade also runs
        // across the petal.
        corner(widest + side, inner);
        addTriangleIndices(mesh, first, first + 1, first + 2);
        addTriangleIndices(mesh, first, first + 2, first + 3);
    }
}

void addSiteLantern(MeshBuilder& mesh, Vec3 foot, double height, int site, bool near) {
    struct Tier {  // height and bottom as shares of the lantern's height
        double bottom, bottomRadius, topRadius, height;
        Finish finish;
    };
    // Each bottom is the sum of the heights before it, ending at 0.92 + 0.08 = 1. Radii are in
    // metres and do not grow with the lantern's height.
    const Tier tiers[] = {{0, 0.128, 0.197, 0.123, {Soot, Metal}},
                          {0.123, 0.203, 0.176, 0.134, BrassTrim},
                          {0.257, 0.118, 0.11, 0.471, {SiteAnchorTable[site].colour, siteGlass(site)}},
                          {0.728, 0.213, 0.066, 0.192, BronzeTrim},
                          {0.92, 0.065, 0.031, 0.08, AmberTrim}};
    for (const Tier& tier : tiers)
        addFacetedFrustum(mesh, foot + tier.bottom * height * WorldUp, tier.bottomRadius, tier.topRadius,
                          tier.height * height, near ? 16 : 8, tier.finish);
    if (!near) return;
    for (int bar = 0; bar < 6; ++bar) {
        const Vec3 base = foot + 0.141 * ringDirection(bar, 6);
        addBeam(mesh, base + 0.196 * height * WorldUp, base + 0.757 * height * WorldUp, 0.0128,
                {Soot, Metal});
    }
}

void addFloorMedallion(MeshBuilder& mesh, Vec3 centre, int site, bool near) {
    const int sides = near ? 48 : 20;
    // All pieces lie at one height, so their radii must not overlap: petals end at 1.27, rings
    // start at 1.322, 1.41 and 1.501.
    addAnnulus(mesh, centre, 1.41, 0.057, sides, BrassTrim);
    addAnnulus(mesh, centre, 1.322, 0.053, sides, {Soot, Paint});
    addPetalRosette(mesh, centre, 1.27, 12, SiteAnchorTable[site].colour, Amber);
    if (!near) return;
    addAnnulus(mesh, centre, 1.501, 0.013, sides, BrassTrim);
    addAnnulus(mesh, centre, 0.295, 0.037, 28, BrassTrim);
    addPetalRosette(mesh, centre, 0.292, 8, Brass, Teal);
}
