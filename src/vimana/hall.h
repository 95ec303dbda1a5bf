// The flying hall: its frame, its outline and its meshes.
//
// The hall's frame: x across (port is negative), y up, z along the hull from the stern (-8) to the bow (+8).
#pragma once

#include "foundation/mesh.h"
#include "vimana/support.h"

// Floors and the top of the roof.
inline constexpr double HoldFloor = 0.46, MainDeck = 2.7, UpperDeck = 5.5, HullHeight = 11.24;

// The helm: who sits there, their eye, and where on deck one stands up behind the seat (z).
inline constexpr Vec3 HelmSeat{0, 2.802, 4.53}, HelmEye{0, 4.06, 4.53};
inline constexpr double BehindSeat = 3.347;

// The stairs down to the hold and up to the lookout: their middle (x), where both meet the main deck, and
// their other ends (z).
inline constexpr double LowerStairX = -1.9, LookoutStairX = 1.932;
inline constexpr double InnerStairsZ = 2.56, LowerStairFoot = -1.6, LookoutStairHead = -2.54;

// The stair that is let down from the stern (z).
inline constexpr double SternStairHead = -8, SternStairLength = 7.2;
inline constexpr double SternStairFoot = SternStairHead - SternStairLength;

// The doors from the hold to either side: their middle (z), their sill and the foot of the stair before it
// (x).
inline constexpr double DoorZ = -2.59, DoorX = 3.46, SideStairFoot = 4.75;

// How many steps the stairs have.
inline constexpr int SternStairSteps = 15, SideStairSteps = 3, LowerStairSteps = 13, LookoutStairSteps = 16;

// Furniture of the hold: the bed (z), the rug, and the drum of the coil that holds the hall in the air.
inline constexpr double DaybedZ = -5.918;
inline constexpr Vec3 RugMiddle{-0.05, 0.464, -3.64}, RugHalfSize{1.431, 0.004, 1.283};
inline constexpr Vec3 CoilDrum{2.675, 1.336, -4.361};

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
