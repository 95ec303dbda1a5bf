// Fold Camp: the berth with a workshop beside it, a covered bridge, and the lodge on the island.
// Metres from the site.
#include "world/layout/colliders.h"
#include "world/layout/lamps.h"
#include "world/layout/site_beds.h"
#include "world/layout/sites.h"
#include "world/places/colliders_data.h"
#include "world/places/fold_camp/parts.h"
#include "world/places/ornaments.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"
#include "world/places/structures.h"

using namespace places;

namespace {

constexpr double Ground = SitePaving, Deck = FoldCampDeck;

// Tells apart the rows of one table: a plan whose z0 lies beyond 40 stands on the raised deck, the
// others at 0. It also decides between divans and tables.
constexpr bool onIsland(const Rect& plan) { return plan.z0 > 40; }

void addIslandSteps(MeshBuilder& mesh, Rect plan) {
    // Four steps go down as z grows, the first 0.144 under the deck, the last 0.576. A slab's
    // thickness is measured from its own top, so the four end level at -0.284. The flight is 4 x
    // 0.45 = 1.8 m deep whatever the plan's z1 is.
    constexpr double depth = 0.45, rise = 0.144, bottom = -0.284;
    for (int i = 0; i < 4; ++i) {
        const double front = plan.z0 + depth * i, top = Deck - rise * (i + 1);
        addRectSlab(mesh, {plan.x0, plan.x1, front, front + depth}, top, top - bottom,
                    {i % 2 != 0 ? 0x996944u : 0xBD8350u, Paving});
    }
}

void addTable(MeshBuilder& mesh, Rect plan, bool near) {
    const Vec3 half = halfOf(plan);
    // The board reaches from 0.884 to 1.032, the TableTop on which addTableSetting stands its
    // things. The legs end at 0.913, 0.029 inside the board.
    addOrientedBox(mesh, middleOf(plan, 0.958), {half.x, 0.074, half.z}, {0x7D5432, Timber});
    if (near) addTableSetting(mesh, plan);
    for (const double x : {plan.x0 + 0.183, plan.x1 - 0.183})
        for (const double z : {plan.z0 + 0.183, plan.z1 - 0.183})
            addOrientedBox(mesh, {x, 0.461, z}, {0.082, 0.452, 0.082}, {DarkWood, Timber});
}

void addHangingLamps(MeshBuilder& mesh, bool near) {
    // The lantern's foot hangs `below` under the given point and the beam starts `hook` above it.
    // With 0.27, 0.541 and 0.233 the lantern ends 0.271 above the point, so the beam starts 0.038
    // inside its cap and no gap shows.
    const auto addLamp = [&](Vec3 lamp, double below, double height, double hook, double top,
                             double halfWidth) {
        addSiteLantern(mesh, lamp - below * WorldUp, height, FoldCamp, near);
        addBeam(mesh, lamp + hook * WorldUp, {lamp.x, top, lamp.z}, halfWidth, BrassTrim);
    };
    const std::span lamps(FoldCampLamps);
    // The order of FoldCampLamps matters: 3 and 4 hang from 3.798, 1 and 2 from 5.244, and addBent
    // takes 5 to 8.
    for (const Vec3& lamp : lamps.subspan<3, 2>()) addLamp(lamp, 0.27, 0.541, 0.233, 3.798, 0.019);
    for (const Vec3& lamp : lamps.subspan<1, 2>()) addLamp(lamp, 0.31, 0.638, 0.276, 5.244, 0.021);
}

}  // namespace

void buildFoldCampSite(MeshBuilder& mesh, bool near) {
    const std::span<const Rect> plans = siteKeepClear(FoldCamp);
    constexpr double thickness = 1.1;  // reaches the bank that falls away under the workshop
    // Keep-clear rows are read by position: 0 to 4 are slabs, 6 the plinth, 7 the steps. A row put
    // in between would shift the shapes.
    for (const Rect& slab : plans.first(5)) addTrimmedRectSlab(mesh, slab, Ground, thickness, 0xC99B68, near);
    addPlinth(mesh, plans[6], Deck, near, 0xC0905D);
    addIslandSteps(mesh, plans[7]);
    buildFoldCampJetty(mesh, near);
    addMooringPad(mesh, FoldCamp, near);
    for (const auto [x, z] : foldCampStandards) addLanternStandard(mesh, {x, 0, z}, FoldCamp, near);
    for (const auto [x, z] : foldCampWorkshopPosts)
        addTurnedPost(mesh, {x, 0, z}, 3.33, false, FoldCamp, near);
    for (const auto [x, z] : foldCampLodgePosts)
        addTurnedPost(mesh, {x, Deck, z}, 4.512, false, FoldCamp, near);
    for (const ColliderBox& rail : foldCampRails) addRailing(mesh, planOf(rail), Deck, FoldCamp, near);
    for (const ColliderBox& box : foldCampScreens) {
        const Rect plan = planOf(box);
        addLatticeScreen(mesh, plan, onIsland(plan) ? Deck : 0, onIsland(plan) ? 5.244 : 3.34, FoldCamp,
                         near);
    }
    for (const ColliderBox& box : foldCampTablesAndDivans) {
        const Rect plan = planOf(box);
        onIsland(plan) ? addDivan(mesh, plan, Deck, FoldCamp, near) : addTable(mesh, plan, near);
    }
    for (const ColliderBox& roof : foldCampRoofs) addStructureShell(mesh, roof, FoldCamp, near);
    addHangingLamps(mesh, near);
}
