// The flying hall: its frame, its outline and its meshes.
//
// The hall's frame: x across (port is negative), y up, z along the hull from the stern (-8) to the bow (+8).
#pragma once

#include "foundation/mesh.h"
#include "vimana/support.h"

// Floors, the top of the roof, and the eye of whoever sits at the helm.
inline constexpr double HoldFloor = 0.46, MainDeck = 2.7, UpperDeck = 5.5, HullHeight = 11.24;
inline constexpr Vec3 HelmEye{0, 4.06, 4.53};
// The middle of the stairs from the main deck down to the hold and up to the lookout.
inline constexpr double LowerStairX = -1.9, LookoutStairX = 1.932;
inline constexpr double DoorZ = -2.59;  // the middle of the doors from the hold to either side

// How the hall's access is built before the first landing is known.
inline constexpr VimanaSupport AllExitsOpen{.found = true, .gangway = true, .port = true, .starboard = true};

double hullHalfWidthAt(double z);

// Whether a point lies in one of the side wheels, grown by `margin` and drawn down by `depth`.
bool pointInWheelCylinder(Vec3 point, double margin, double depth);

// Appends the whole hall; the same vertices in every world. The baked house light belongs to exactly this
// mesh.
void buildVimanaMesh(MeshBuilder& mesh);

// Appends the stairs that are let down, or the gate and doors that close their exits.
void buildVimanaAccess(MeshBuilder& mesh, const VimanaSupport& support);
