// The pieces that Wind Steps and Fold Camp are built of: pavilions and their posts, lamps, railings,
// screens, seats. Metres from the site; `site` chooses the colours, `near` builds what is seen close by.
#pragma once

#include "foundation/mesh.h"
#include "world/layout/colliders.h"

// The roof and ceiling of a pavilion, from its eaves at y0 to the finials at y1; it rests on posts.
void addStructureShell(MeshBuilder& mesh, const ColliderBox& shell, int site, bool near);
void addFinial(MeshBuilder& mesh, Vec3 foot, double size, bool near);

void addTurnedPost(MeshBuilder& mesh, Vec3 foot, double height, bool slender, int site, bool near);
void addLanternStandard(MeshBuilder& mesh, Vec3 foot, int site, bool near);
void addMooringPad(MeshBuilder& mesh, int site, bool near);  // on the berth, turned like the site

// These fill or follow a rectangle.
void addRailing(MeshBuilder& mesh, Rect plan, double base, int site, bool near);
void addLatticeScreen(MeshBuilder& mesh, Rect plan, double base, double top, int site, bool near);
void addDivan(MeshBuilder& mesh, Rect plan, double base, int site, bool near);
void addPlinth(MeshBuilder& mesh, Rect plan, double top, bool near, std::uint32_t slabColour);

// A slab from one height to another; `half` is half its width, as a vector.
struct PlankSpan {
    Vec3 from, to, half;
    double thickness;
    std::uint32_t colour;
};
void addPlankSpan(MeshBuilder& mesh, const PlankSpan& span, bool near);
