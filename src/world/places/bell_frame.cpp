// The frame over each site's bell spot, with its bell, clapper, rope and lantern.
#include "foundation/maths.h"
#include "world/layout/lamps.h"
#include "world/layout/sites.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

struct BellFrame {
    double height;    // of the crossbeam above the site
    double halfSpan;  // along x
    bool capped;      // hangs from a turned cap
};
// Indexed by site, so the rows follow MooringPlace: Rain House, Wind Steps, Fold Camp.
constexpr BellFrame BellFrames[] = {{3.966, 1.61, false}, {4.436, 2.63, false}, {5.165, 2.89, true}};
// The lantern hangs at the site's first lamp, so the first row of each lamp table must remain the
// one at the bell.
constexpr Vec3 BellLanterns[] = {RainHouseLamps[0], WindStepsLamps[0], FoldCampLamps[0]};

// Heights from the point that the bell hangs from.
constexpr LatheRing BellProfile[] = {
    {-0.072, 0.09, Soot, Metal},      {-0.198, 0.315, 0x4B2D24, Metal},  // inside
    {-0.487, 0.39, 0x795031, Metal},  {-0.593, 0.497, Soot, Metal},      //
    {-0.597, 0.552, 0xDD973C, Metal}, {-0.574, 0.556, Bronze, Metal},    // lip
    {-0.545, 0.528, Brass, Metal},    {-0.455, 0.417, Bronze, Metal},    // outside, up to the crown
    {-0.381, 0.381, 0x9A6535, Metal}, {-0.241, 0.362, Brass, Metal},     //
    {-0.182, 0.352, 0x997142, Metal}, {-0.048, 0.248, Brass, Metal},     //
    {0, 0.163, Bronze, Metal},        {0.061, 0.16, Brass, Metal},       //
    {0.084, 0.093, Soot, Metal},
};
// Runs from the tip, closed by radius 0, up past the hook. The widest ring, 0.132 at -0.594, is
// level with the bell's lip, and the tip hangs 0.195 below that lip.
constexpr LatheRing ClapperProfile[] = {
    {-0.792, 0, Soot, Metal},      {-0.773, 0.037, DarkWood, Metal}, {-0.746, 0.043, Bronze, Metal},
    {-0.71, 0.049, Amber, Metal},  {-0.651, 0.117, Bronze, Metal},   {-0.594, 0.132, Brass, Metal},
    {-0.547, 0.114, Brass, Metal}, {-0.498, 0.067, Soot, Metal},     {-0.472, 0.032, Soot, Metal},
    {-0.43, 0.031, Brass, Metal},  {-0.388, 0.034, DarkWood, Metal}, {0.014, 0.036, DarkWood, Metal},
};
// Both ends are sunk into the bell and the middle stands proud: at -0.548 the bell's outer radius
// is about 0.531 and this band's is 0.539, so no gap shows. Change it together with BellProfile.
constexpr LatheRing RimProfile[] = {{-0.553, 0.526, Bronze, Metal},
                                    {-0.548, 0.539, Amber, Polished},
                                    {-0.542, 0.539, Amber, Metal},
                                    {-0.538, 0.515, Brass, Metal}};

// The beam's height comes from the frame and the hook's from the bell spot, so the hanger and the
// two braces span whatever gap is left. At the Rain House the hook is at 0.75 + 2.662 = 3.412 and
// the beam's middle at 3.966 - 0.039 = 3.927.
void addCrossbeam(MeshBuilder& mesh, const BellFrame& frame, Vec3 spot, Vec3 hook) {
    const Vec3 middle{spot.x, frame.height - 0.039, spot.z};
    addOrientedBox(mesh, middle, {frame.halfSpan, 0.096, 0.112}, {0x402D31, Timber});
    for (const double side : {-1.0, 1.0}) {
        const Vec3 end = middle + Vec3{side * (frame.halfSpan - 0.187), 0, 0};
        addOrientedBox(mesh, end, {0.079, 0.109, 0.127}, BrassTrim);
        addBeam(mesh, end, hook + Vec3{0.213 * side, 0, 0}, 0.027, {0x644627, Metal});
    }
    addBeam(mesh, hook + 0.048 * WorldUp, middle, 0.07, {DarkWood, Timber});
    if (!frame.capped) return;
    addFacetedFrustum(mesh, hook + 0.548 * WorldUp, 0.173, 0.124, 0.176, 16, BronzeTrim);
    addFacetedFrustum(mesh, hook + 0.722 * WorldUp, 0.124, 0.211, 0.078, 16, BrassTrim);
}

void addBellRibs(MeshBuilder& mesh, Vec3 hook) {
    for (int rib = 0; rib < 20; ++rib) {
        const Vec3 out = ringDirection(rib, 20);
        addBeam(mesh, hook - 0.407 * WorldUp + 0.394 * out, hook - 0.478 * WorldUp + 0.435 * out, 0.016,
                {0xD49A49, Metal});
        if (rib % 2 == 0)
            addBeam(mesh, hook - 0.392 * WorldUp + 0.394 * out, hook - 0.242 * WorldUp + 0.363 * out, 0.023,
                    {Jade, Metal});
    }
}

// Each stud is four triangles around the raised point `outer`; the side against the bell has no
// faces, as it is hidden.
void addBellStuds(MeshBuilder& mesh, Vec3 hook) {
    for (int stud = 0; stud < 40; ++stud) {
        const Vec3 out = ringDirection(stud, 40), side = rightOf(out);
        const Vec3 base = hook - 0.286 * WorldUp + 0.369 * out;
        const Vec3 back = base - 0.021 * side, front = base + 0.021 * side, outer = base + 0.012 * out;
        const Vec3 tip = base + 0.039 * WorldUp - 0.006 * out, bottom = base - 0.067 * WorldUp + 0.014 * out;
        addFlatTriangle(mesh, back, tip, outer, {Amber, Metal});
        addFlatTriangle(mesh, outer, tip, front, {Brass, Metal});
        addFlatTriangle(mesh, front, bottom, outer, {Bronze, Metal});
        addFlatTriangle(mesh, outer, bottom, back, {Brass, Metal});
    }
}

// The pull rope from `top` down to its handle over the bell spot.
void addRope(MeshBuilder& mesh, Vec3 spot, Vec3 top, int site, bool near) {
    addBeam(mesh, top, spot + 0.819 * WorldUp, 0.012, {0xAB5D37, Cloth});
    addFacetedFrustum(mesh, spot + 0.772 * WorldUp, 0.086, 0.049, 0.111, near ? 16 : 8,
                      {SiteAnchorTable[site].colour, siteGlass(site)});
}

void addRopeStrands(MeshBuilder& mesh, Vec3 spot, Vec3 top) {
    const Vec3 fall = spot + 0.858 * WorldUp - top;
    constexpr int steps = 68;
    for (int strand = 0; strand < 2; ++strand) {
        Vec3 point = top + 0.014 * directionFromYaw(strand * Pi);
        for (int step = 1; step <= steps; ++step) {
            const double f = static_cast<double>(step) / steps;
            // 26 * f half turns make 13 full turns down the rope, with about 5 segments to a turn.
            // `strand` adds half a turn, so the two strands lie opposite each other. At f = 0 this
            // gives the start point set before the loop.
            const Vec3 next = top + f * fall + 0.014 * directionFromYaw((26 * f + strand) * Pi);
            addBeam(mesh, point, next, 0.0074, {strand == 0 ? 0x8F3D2Du : 0xD2964Au, Cloth});
            point = next;
        }
    }
}

void addRopeBeadsAndTassel(MeshBuilder& mesh, Vec3 spot, std::uint32_t siteColour) {
    for (const double height : {0.776, 0.851, 0.887, 1.343})
        addFacetedFrustum(mesh, spot + height * WorldUp, 0.037, 0.037, 0.015, 12, AmberTrim);
    for (int thread = 0; thread < 11; ++thread) {
        const Vec3 out = ringDirection(thread, 11);
        // Threads 0, 3, 6 and 9 are brass; the other seven take the site's colour.
        addBeam(mesh, spot + 0.779 * WorldUp + 0.042 * out,
                spot + (0.603 + 0.053 * sinExact(3.14 * thread)) * WorldUp + 0.083 * out, 0.011,
                {thread % 3 == 0 ? Brass : siteColour, Cloth});
    }
}

}  // namespace

// `site` must be 0 to 2, as it indexes tables of three rows. Far meshes get the coarse shapes
// alone; `near` refines these and adds details that lie on the same surfaces.
void buildSiteBellFrame(MeshBuilder& mesh, int site, bool near, BellMeshes* bells) {
    const BellFrame& frame = BellFrames[site];
    const Vec3 spot = SiteAnchorTable[site].bellOffset, hook = spot + BellHook * WorldUp;
    // 0.758 below the hook is still inside the clapper, whose tip is at 0.792, so rope and clapper
    // stay joined.
    const Vec3 ropeTop = hook - BellRope * WorldUp;
    // With `bells` given, clapper and rope go into meshes of their own, apart from the fixed
    // frame; with null everything goes into `mesh`. Their coordinates are the site's either way,
    // so a swing has to turn them about the hook, not about the origin.
    MeshBuilder &clapper = bells ? bells->clapper : mesh, &rope = bells ? bells->rope : mesh;

    addCrossbeam(mesh, frame, spot, hook);
    buildLathe(mesh, hook, BellProfile, near ? 36 : 14);
    buildLathe(clapper, hook, ClapperProfile, near ? 16 : 8);
    addRope(rope, spot, ropeTop, site, near);
    if (near) {
        addBellRibs(mesh, hook);
        addRopeStrands(rope, spot, ropeTop);
        addBellStuds(mesh, hook);
        buildLathe(mesh, hook, RimProfile, 52);
        addRopeBeadsAndTassel(rope, spot, SiteAnchorTable[site].colour);
    }
    const Vec3 lantern = BellLanterns[site] - 0.329 * WorldUp;
    addBeam(mesh, lantern + 0.635 * WorldUp, {lantern.x, frame.height - 0.046, lantern.z}, 0.022,
            {DarkWood, Metal});
    addSiteLantern(mesh, lantern, 0.67, site, near);
    // Raised 8 mm so that it does not share a plane with the floor and flicker.
    addFloorMedallion(mesh, spot + 0.008 * WorldUp, site, near);
}
