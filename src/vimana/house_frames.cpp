// The sixteen posts that carry the house's roof, their beams, braces and turned collars.
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"
#include "vimana/roof.h"

namespace hall {
namespace {

// Amidships the beam leaves room for the upper stair, forward of it for the opening under the pavilion.
void addTieBeam(MeshBuilder& mesh, double z) {
    // Both heights follow the deck's rise towards the bow. Of the eight stations the three aft get
    // one straight beam, the two amidships a beam with a gap, and the three forward a raised
    // middle.
    const double edge = deckEdgeAt(z), low = bowRiseAt(z) + 3.168, high = bowRiseAt(z) + 3.916;
    if (z <= -2.54) {
        addBeam(mesh, {-edge, low, z}, {edge, low, z}, 0.068, Wood);
    } else if (z < 2.55) {
        // The gap from 1.122 to 2.742 is centred on LookoutStairX, 1.932, with 0.81 to either
        // side; it has to move with the stair.
        addBeam(mesh, {-edge, low, z}, {1.122, low, z}, 0.068, Wood);
        addBeam(mesh, {2.742, low, z}, {edge, low, z}, 0.068, Wood);
    } else {
        // Climbs 0.748 from the deck's edge to x 1.308, runs level across and comes down again on
        // the other side.
        addBeam(mesh, {-edge, low, z}, {-1.308, high, z}, 0.067, Wood);
        addBeam(mesh, {-1.308, high, z}, {1.308, high, z}, 0.069, Wood);
        addBeam(mesh, {1.308, high, z}, {edge, low, z}, 0.067, Wood);
    }
}

void addPost(MeshBuilder& mesh, double z, double side) {
    const double rise = bowRiseAt(z), x = side * deckEdgeAt(z), half = 0.5 * rise + 1.307;
    addOrientedBox(mesh, {x, HouseFloor + half, z}, {0.068, half, 0.068}, DarkWood);
    addOrientedBox(mesh, {x, 0.858, z}, {0.091, 0.258, 0.091}, Wood);
    // The two lower bands keep their height above the deck, while the two upper ones move with the
    // top of the post.
    for (const double band : {0.077, 0.509, rise + 2.314, rise + 2.448})
        addOrientedBox(mesh, {x, HouseFloor + band, z}, {0.086, 0.039, 0.086}, Brass);

    const Vec3 knee{x, rise + 2.77, z};
    addBeam(mesh, knee, {x - 0.417 * side, rise + 3.189, z}, 0.045, PaleWood);
    // The limits here and below are the last and first of ribStations: the end posts get no brace
    // that would point out beyond the row. Change them together with the stations.
    if (z < 7.21) addBeam(mesh, knee, {x, rise + 3.191, z + 0.418}, 0.04, RedWood);
    if (z > -7.847) addBeam(mesh, knee, {x, rise + 3.191, z - 0.418}, 0.04, RedWood);
}

}  // namespace

void addHouseFrames(MeshBuilder& mesh) {
    for (const double z : ribStations) {
        addTieBeam(mesh, z);
        for (const double side : Sides) addPost(mesh, z, side);
    }
}

// Puts a collar near the foot and the head of every post, at the same heights for all stations
// whatever the rise.
void addPostCollars(MeshBuilder& mesh) {
    constexpr LatheRing Collar[] = {
        {0, 0.127, DarkWood},    {0.012, 0.139, Brass},       {0.057, 0.139, Bronze},   {0.078, 0.115, Wood},
        {0.093, 0.109, RedWood}, {0.143, 0.128, BrightBrass}, {0.167, 0.128, DarkWood}, {0.187, 0.102, Brass},
        {0.215, 0.103, RedWood}, {0.219, 0.097, PaleWood}};
    for (const double side : Sides)
        for (const double z : ribStations) {
            // 0.068 is the post's half width in addPost, so the strips lie on its outer and inner
            // faces.
            const double x = side * deckEdgeAt(z), outer = x + 0.068 * side, inner = x - 0.068 * side;
            buildLathe(mesh, {x, 1.139, z}, Collar, 7);
            // The same profile turned upside down, so it hangs from 3.043 to 2.824, mirroring the
            // one that grows from 1.139 to 1.358. The strips fill the length between them.
            buildLathe(mesh, {x, 3.043, z}, Collar, 7, -WorldUp);
            if (z >= 2) continue;
            addBeam(mesh, {outer, 1.372, z}, {outer, 2.828, z}, 0.014, PaleWood);
            addBeam(mesh, {inner, 1.372, z}, {inner, 2.828, z}, 0.014, Bronze);
        }
}

}  // namespace hall
