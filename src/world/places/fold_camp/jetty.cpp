// The covered bridge of Fold Camp: a ramp, a deck of planks on piers, posts and beams for the roofs.
#include <span>

#include "foundation/noise.h"
#include "world/layout/lamps.h"
#include "world/layout/sites.h"
#include "world/places/colliders_data.h"
#include "world/places/fold_camp/parts.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/structures.h"
#include "world/surface/surface.h"

using namespace places;

namespace {

constexpr double Deck = FoldCampDeck, South = 23, North = 53;

void addNail(MeshBuilder& mesh, double x, double z) {
    static constexpr LatheRing head[] = {
        {0, 0.0168, Bronze, Metal}, {0.00108, 0.0135, Brass, Metal}, {0.00115, 0, Brass, Metal}};
    // The head starts 0.2 mm under the planks' upper face at 0.732 and ends about 1 mm above it,
    // so no gap shows beneath.
    buildLathe(mesh, {x, 0.7318, z}, head, 7);
}

void addPlanks(MeshBuilder& mesh, bool near) {
    static constexpr std::uint32_t woods[] = {0x8D5F3C, 0x9F6A3F, 0x926138, 0x95603D, 0xB38655};
    const int count = near ? 95 : 23;
    // The planks share the 30 m evenly: 95 of about 0.316 m close by, 23 of about 1.304 m
    // otherwise. Taking 0.0033 from each half leaves a gap of 6.6 mm in both cases.
    const double pitch = (North - South) / count;
    for (int i = 0; i < count; ++i) {
        const double middle = South + (i + 0.5) * pitch;
        // The wood is picked by a hash of the index, so a plank keeps its colour from one build to
        // the next.
        addOrientedBox(mesh, {0, 0.685, middle}, {2.37, 0.047, pitch / 2 - 0.0033},
                       {woods[splitMix64(static_cast<std::uint64_t>(533 + i)) % std::size(woods)], Timber});
        if (!near) continue;
        for (const double x : {-1.645, 1.645})
            for (const double z : {-0.076, 0.076}) addNail(mesh, x, middle + z);
    }
}

// A pier from the river bed up to the deck; none where the ground comes as high.
void addPier(MeshBuilder& mesh, double x, double z, bool inWater) {
    const Vec3 site = SiteAnchorTable[FoldCamp].position;
    // The ground is sampled in world metres and brought back to the site's. The shaft's top stays
    // at 0.387 and its foot goes 0.443 into the ground: with ground at -3 the height is 3.83 and
    // the foot lies at -3.443.
    const double height = 0.83 - (groundHeightAt(site + Vec3{x, 0, z}) - site.y);
    if (height <= 0) return;
    addOrientedBox(mesh, {x, 0.387 - height / 2, z}, {0.376, height / 2, 0.504}, {0x66534A, RoughStone});
    addOrientedBox(mesh, {x, 0.2, z}, {0.514, 0.174, 0.681}, {HoneyStone, RoughStone});
    if (!inWater) return;
    for (const double depth : {2.9, 3.27})
        addOrientedBox(mesh, {x, Deck - depth, z}, {0.4, 0.082, 0.534}, {0x443736, Paint});
}

void addBent(MeshBuilder& mesh, double z, bool near) {
    // Piers stand only under the rows at 23, 35, 41 and 53, the middle two in water. The
    // comparison is exact, so a row moved in the layout loses its pier unless these numbers
    // follow.
    const bool middle = z == 35 || z == 41, pier = middle || z == South || z == North;
    for (const double side : {-1.0, 1.0}) {
        addTurnedPost(mesh, {2.21 * side, Deck, z}, 3.074, true, FoldCamp, near);
        // The range is open at its upper end, so a lamp midway between two rows 6 m apart hangs
        // once: one at z 38 goes to the row at 41, not to 35. The sign of x picks the post.
        for (const Vec3& lamp : std::span(FoldCampLamps).subspan<5, 4>())  // on the nearest posts
            if (lamp.z >= z - 3 && lamp.z < z + 3 && lamp.x * side > 0)
                addSiteLantern(mesh, lamp - 0.248 * WorldUp, 0.5, FoldCamp, near);
        if (pier) addPier(mesh, 1.83 * side, z, middle);
    }
    addOrientedBox(mesh, {0, 3.741, z}, {2.921, 0.147, 0.117}, {RedWood, Timber});
    if (!near) return;
    addOrientedBox(mesh, {0, 3.588, z}, {2.842, 0.021, 0.13}, BrassTrim);
    for (const double side : {-1.0, 1.0}) {
        addBeam(mesh, {2.17 * side, 2.85, z}, {1.416 * side, 3.62, z}, 0.099, {DarkWood, Timber});
        addBeam(mesh, {2.17 * side, 2.91, z}, {1.544 * side, 3.545, z}, 0.034, BronzeTrim);
    }
}

}  // namespace

void buildFoldCampJetty(MeshBuilder& mesh, bool near) {
    addPlankSpan(mesh, {{0, SitePaving, 17}, {0, Deck, South}, {2.37, 0, 0}, 0.667, 0xBA8352}, near);
    addOrientedBox(mesh, {0, 0.5302, 38}, {2.366, 0.201, 15}, {0x35201C, Timber});
    // Its top, 0.7315, lies between the box below at 0.7312 and the planks at 0.732. Raising it by
    // more than half a millimetre would cover the planks.
    addOrientedBox(mesh, {0, 0.7, 38}, {2.36, 0.0315, 14.99}, {0x6B4530, Timber});  // seen through the gaps
    addPlanks(mesh, near);
    for (const double x : {-2.16, -0.73, 0.73, 2.16})
        addOrientedBox(mesh, {x, 0.214, 38}, {0.129, 0.164, 15.244}, {DarkWood, Timber});
    for (const double z : foldCampBridgeRows) addBent(mesh, z, near);
}
