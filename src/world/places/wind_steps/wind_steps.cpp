// Wind Steps: a plaza for the hall, and beside it a long gallery on a raised deck. Metres from the site.
#include "world/layout/colliders.h"
#include "world/layout/lamps.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/places/colliders_data.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"
#include "world/places/structures.h"

using namespace places;

namespace {

constexpr double Ground = SitePaving, Deck = WindStepsDeck;

void addFloors(MeshBuilder& mesh, bool near) {
    // The rectangles are told apart by their place in the list: 0 to 3 are paving, 4 and 5
    // plinths, and buildWindStepsSite takes 6 for the stair and 7 for the gangway. Reordering the
    // list would build the wrong parts.
    const std::span<const Rect> plans = siteKeepClear(WindSteps);
    for (const Rect& slab : plans.first(4)) addTrimmedRectSlab(mesh, slab, Ground, 0.19, 0xBCA983, near);
    for (const Rect& plinth : plans.subspan(4, 2)) addPlinth(mesh, plinth, Deck, near, 0xB19979);
}

void addStair(MeshBuilder& mesh, Rect plan, bool near) {
    constexpr double depth = 0.45, rise = 0.15, bottom = -0.26;
    for (int i = 0; i < 6; ++i) {
        // The stair climbs towards smaller x. The first tread starts at plan.x1 and lies 0.15
        // above Ground; the sixth ends 2.7 further in, 0.9 above Ground. plan.x0 is not used, so
        // the plan has to be deep enough. Each slab reaches down to `bottom`, which leaves no gap
        // under the treads.
        const double front = plan.x1 - depth * i, top = Ground + rise * (i + 1);
        addRectSlab(mesh, {front - depth, front, plan.z0, plan.z1}, top, top - bottom,
                    {i % 2 != 0 ? 0xC1AA86u : 0x9E876Fu, Paving});
        if (near)
            addBeam(mesh, {front - 0.023, top, plan.z0}, {front - 0.023, top, plan.z1}, 0.022, BrassTrim);
    }
}

void addGangway(MeshBuilder& mesh, Rect plan, bool near) {
    const double middle = (plan.z0 + plan.z1) / 2, half = (plan.z1 - plan.z0) / 2;
    // Low at plan.x1, high at plan.x0; `half` points along z because the slab runs along x.
    addPlankSpan(mesh, {{plan.x1, Ground, middle}, {plan.x0, Deck, middle}, {0, 0, half}, 0.39, 0xA9A181},
                 near);
    struct Stringer {
        double drop, halfWidth;
        std::uint32_t colour;
    };
    static constexpr Stringer stringers[] = {
        {0, 0.09, PaleStone}, {0.243, 0.129, Basalt}, {0.48, 0.14, 0x735751}, {0.74, 0.14, 0x735751}};
    // Both ends of a stringer drop by the same amount, so the layers stay parallel to the slab.
    for (const double side : {-1.49, 1.49})
        for (const auto& [drop, halfWidth, colour] : stringers)
            addTimber(mesh, {plan.x0, Deck - drop, middle + side}, {plan.x1, Ground - drop, middle + side},
                      halfWidth, {colour, RoughStone}, near ? Ends::Far : Ends::Open);
}

// Every post reaches up to the roof above it.
void addPosts(MeshBuilder& mesh, std::span<const PlanPoint> posts, double foot, bool slender, bool near) {
    // The height is measured from `foot` to the roof's underside. A post under no roof is left
    // out, and one under two overlapping roofs would be built twice.
    for (const auto [x, z] : posts)
        for (const ColliderBox& roof : windStepsRoofs)
            if (contains(planOf(roof), x, z))
                addTurnedPost(mesh, {x, foot, z}, roof.y0 - foot, slender, WindSteps, near);
}

void addGalleryLamps(MeshBuilder& mesh, bool near) {
    // Takes the second to fourth lamps of the table, so their order there matters. Hanger and
    // lantern both follow the lamp's position, but the hanger ends at 4.133 whatever the lamp's
    // height.
    for (const Vec3& lamp : std::span(WindStepsLamps).subspan<1, 3>()) {
        addBeam(mesh, lamp + 0.244 * WorldUp, {lamp.x, 4.133, lamp.z}, 0.014, {Soot, Metal});
        addSiteLantern(mesh, lamp - 0.307 * WorldUp, 0.617, WindSteps, near);
    }
}

void addDeckInlays(MeshBuilder& mesh) {
    // Written out rather than taken from Deck, so a change of the deck's height has to be made
    // here too.
    constexpr double height = 0.918, south = -17.81, north = 27.93;
    for (const double x : {-28.77, -25.23}) {
        addFlatStrip(mesh, {x, height, south}, {x, height, north}, 0.083, {Jade, Paint});
        addFlatStrip(mesh, {x + 0.096, height, south}, {x + 0.096, height, north}, 0.021, AmberTrim);
    }
    // The row lies midway between the two jade strips, from z 26.1 to 26.1 - 4.18 * 9 = -11.52.
    for (int i = 0; i < 10; ++i)
        addPetalRosette(mesh, {-27, 0.917, 26.1 - 4.18 * i}, 0.343, 8, 0x386264, Brass);
}

}  // namespace

void buildWindStepsSite(MeshBuilder& mesh, bool near) {
    const std::span<const Rect> plans = siteKeepClear(WindSteps);
    addFloors(mesh, near);
    addStair(mesh, plans[6], near);
    addGangway(mesh, plans[7], near);
    addMooringPad(mesh, WindSteps, near);
    for (const auto [x, z] : windStepsStandards) addLanternStandard(mesh, {x, 0, z}, WindSteps, near);
    addPosts(mesh, windStepsGalleryPosts, Deck, false, near);
    // These posts start at height 0 and not on the deck; addPosts makes them longer to match.
    addPosts(mesh, windStepsRampPosts, 0, true, near);
    // Divans, rails, screens and roofs take their plans from tables of collider boxes, so they are
    // moved there and not here.
    for (const ColliderBox& divan : windStepsDivans) addDivan(mesh, planOf(divan), Deck, WindSteps, near);
    for (const ColliderBox& rail : windStepsRails) addRailing(mesh, planOf(rail), Deck, WindSteps, near);
    for (const ColliderBox& screen : windStepsScreens)
        addLatticeScreen(mesh, planOf(screen), Deck, 4.13, WindSteps, near);
    for (const ColliderBox& roof : windStepsRoofs) addStructureShell(mesh, roof, WindSteps, near);
    addGalleryLamps(mesh, near);
    if (near) addDeckInlays(mesh);
}
