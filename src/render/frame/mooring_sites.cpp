// The mooring sites with their plants, and the bells that swing there.
#include "journey/shown_weights.h"
#include "render/frame/drawing.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/sites.h"

namespace {

// Calls `draw` with each site within reach: its number, its offset and whether its near mesh is wanted.
template <typename Draw>
void forSites(Frame& frame, double reach, Variant variant, Draw draw) {
    // Below this distance the near mesh is drawn. Shadows take the near mesh at any distance
    // within their reach.
    constexpr double nearReach = 252;
    if (!frame.view.atmosphere) return;
    for (int site = 0; site < siteCount(); ++site) {
        const Vec3 offset = SiteAnchorTable[site].position - frame.view.eye;
        const double distance = vectorLength(offset);
        if (distance >= reach) continue;
        const bool shadow = variant == Variant::Shadow;
        const bool near = shadow || distance < nearReach;
        // Two meshes for each site, the far one first. `near` adds 0 or 1: site 3 has 6 from afar
        // and 7 from near.
        const GpuMesh& mesh = frame.scene.meshes.sites[2 * site + near];
        if (frame.sees(offset + mesh.centre, mesh.radius, shadow)) draw(site, offset, near);
    }
}

// Draws the two moving meshes of a site, each with its own turn. A site whose first mesh is empty
// has no bells.
void drawBells(Frame& frame, int site, Vec3 offset) {
    const GpuMesh* bells = &frame.scene.meshes.bells[2 * site];
    if (bells[0].indexCount == 0) return;
    const BellSwing swing = bellSwingPose(site, frame.journey.bellState);
    const auto turned = [&](Vec3 pivot, double angle, Vec3 to) {
        // Applied from left to right: the pivot goes to the origin, the mesh turns, and the pivot
        // ends at `to` beside the site's anchor.
        return translationMatrix(-pivot) * rotationAboutZ(angle) * translationMatrix(offset + to);
    };
    // Pivot and goal are the same point, so this mesh turns in place. The second one is also
    // carried from its centre at rest to the swung one.
    drawMesh(frame.renderer, bells[0], turned(swing.hangPoint, swing.clapper, swing.hangPoint), 1,
             MeshPart::Whole);
    drawMesh(frame.renderer, bells[1], turned(swing.restCentre, swing.rope, swing.swungCentre), 1,
             MeshPart::Whole);
}

}  // namespace

// The bells are part of `draw`, so they go with their site through the same depth step. That step
// is taken for colour within 90 metres of the anchor.
void drawSites(Frame& frame, double reach, Variant variant) {
    constexpr double prepass = 90;
    forSites(frame, reach, variant, [&](int site, Vec3 offset, bool near) {
        const auto draw = [&] {
            drawBuilt(frame, frame.scene.meshes.sites[2 * site + near], translationMatrix(offset), variant);
            if (near) drawBells(frame, site, offset);
        };
        const bool amongPosts = variant == Variant::Colour && vectorLength(offset) < prepass;
        drawDepthFirst(frame, amongPosts, frame.scene.programs.shade, draw);
    });
}

// Serves the shadow, depth and colour passes of leaves. The depth and the visible pass must share
// one reach, or near leaves would be compared with a depth that was not laid down. The shadow
// reach of 226 is the one drawCasters uses for the sites themselves.
void drawSiteLeaves(Frame& frame, LeafPass pass, LeafRuns runs) {
    const bool shadow = pass == LeafPass::Shadow;
    const CullFrame& cull = shadow ? frame.lightSlab : frame.camera;
    forSites(frame, shadow ? 226 : 1830, shadow ? Variant::Shadow : Variant::Colour,
             [&](int site, Vec3 offset, bool near) {
                 drawLeaves(frame, frame.scene.meshes.sites[2 * site + near], offset, cull, pass, runs);
             });
}
