/*
 * Lets builders pass a Finish where the underlying mesh functions take colour and material apart.
 * Most functions here only unpack it and pass the geometry on unchanged. The timber, block and
 * scaled lathe add small choices of their own, about closed ends, caps and size. Nothing is kept
 * between calls; what is built goes into the caller's mesh.
 */
#include "world/places/parts.h"

#include <vector>

namespace places {

void addQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Finish finish) {
    ::addQuad(mesh, p0, p1, p2, p3, finish.colour, finish.material);
}

void addBeam(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish) {
    ::addBeam(mesh, from, to, halfWidth, finish.colour, finish.material);
}

void addTimber(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish, Ends closed) {
    addBeam(mesh, from, to, halfWidth, finish);
    if (closed != Ends::Open) addBeamEnd(mesh, from, to, halfWidth, finish.colour, finish.material);
    // The points are swapped so that the second cap closes the beam at `from`, facing away from
    // the first.
    if (closed == Ends::Both) addBeamEnd(mesh, to, from, halfWidth, finish.colour, finish.material);
}

void addBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, Finish finish, double yaw) {
    addOrientedBox(mesh, centre, half, finish.colour, yaw, finish.material);
}

void addFlatStrip(MeshBuilder& mesh, Vec3 from, Vec3 to, double width, Finish finish) {
    ::addFlatStrip(mesh, from, to, width, finish.colour, finish.material);
}

void addFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height, int count,
                Finish finish) {
    addFacetedFrustum(mesh, base, bottomRadius, topRadius, height, finish.colour, count, finish.material);
}

void addFlatRing(MeshBuilder& mesh, Vec3 centre, double innerRadius, double width, int count, Finish finish) {
    addAnnulus(mesh, centre, innerRadius, width, finish.colour, count, finish.material);
}

void addBlock(MeshBuilder& mesh, const Block& block, Caps caps) {
    // The two flags stand for top and bottom: None gives neither, Top the first alone, Both the
    // two together.
    addChamferedBox(mesh, block.base, {block.halfX, 0, block.halfZ}, block.corner, block.height, block.flare,
                    block.finish.colour, block.finish.material, caps != Caps::None, caps == Caps::Both);
}

void addTurned(MeshBuilder& mesh, Vec3 base, std::span<const LatheRing> rings, int count, Vec3 axis,
               Vec3 radial) {
    buildLathe(mesh, base, rings, count, axis, radial);
}

void addTurnedToSize(MeshBuilder& mesh, Vec3 base, std::span<const LatheRing> rings, double size, int count) {
    // The rings are copied because the span is read-only and may point at a shared table. Height
    // and radius take the same factor, so the shape keeps its proportions: {0.4, 0.1} at size 2
    // becomes {0.8, 0.2}.
    std::vector<LatheRing> scaled(rings.begin(), rings.end());
    for (LatheRing& ring : scaled) {
        ring.height *= size;
        ring.radius *= size;
    }
    addTurned(mesh, base, scaled, count);
}

}  // namespace places
