/*
 * Puts the whole of Reed Bend together and strews loose petals over it. The builders run in turn
 * on one shared mesh and append to it, with `near` passed on to choose the detail. Petals are
 * added in the near mesh only. Their places come from hashes of their index, so each build strews
 * them alike.
 */
#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/places/reed_bend/parts.h"
#include "world/places/site_meshes.h"

using namespace places;

void buildReedBendMesh(MeshBuilder& mesh, bool near) {
    ghat::buildGhatPlatform(mesh, near);
    ghat::buildWaterRunnel(mesh, near);
    ghat::buildFountain(mesh, near);
    for (int box = 2; box <= 6; ++box) ghat::buildLampStand(mesh, box, near);
    ghat::buildLampPots(mesh, near);
    if (near) ghat::scatterFallenPetals(mesh);
}

namespace ghat {

namespace {

void addFallenPetal(MeshBuilder& mesh, Vec3 point, double size, double yaw, double lift, bool yellow) {
    const Vec3 ahead = directionFromYaw(yaw), across = rightOf(ahead);
    const Vec3 back = point - 0.6 * size * ahead, tip = point + size * ahead + lift * WorldUp;
    const Vec3 left = point + 0.49 * size * across + 0.177 * size * WorldUp;
    const Vec3 right = point - 0.54 * size * across + 0.272 * size * WorldUp;
    const std::uint32_t colour = yellow ? 0xE08C22 : 0xBB3C1D;
    addFlatTriangle(mesh, back, right, point, {Crimson, Cloth});
    addFlatTriangle(mesh, back, point, left, {colour, Cloth});
    addFlatTriangle(mesh, point, right, tip, {colour, Cloth});
    addFlatTriangle(mesh, point, tip, left, {yellow ? 0xE4A533u : 0xE55521u, Cloth});
}

// Petals lie neither on the medallion nor under the two lamp stands at the platform's edge.
bool isSwept(double x, double z) {
    // Distance is taken in plan only, hence the zero height.
    return horizontalLength({x - Medallion.x, 0, z - Medallion.z}) < 1.337 ||
           (z > -25.38 && (std::abs(x + 6.275) < 0.38 || std::abs(x + 2.46) < 0.38));
}

}  // namespace

void scatterFallenPetals(MeshBuilder& mesh) {
    for (int i = 0; i < 152; ++i) {
        const std::uint64_t key = splitMix64(latticeKey(0, i) + 0xE4F0F916850C0887);
        const double u = hashToUnit(key), v = hashToUnit(key + 1);
        // Squaring v crowds the petals towards z = -24.609: half the draws fall within 0.89 of it,
        // out of a range of 3.557.
        Vec3 point{-1.43 - 5.924 * u, 0.0738, -24.609 - 3.557 * v * v};
        if (i < 106) {
            if (isSwept(point.x, point.z)) continue;
        } else {  // on the boardwalk
            point = {-0.141 - 0.887 * (1 - v * v * v), 0.0541, -28.21 + 7.68 * u};
            // Rejected petals are not drawn again, so fewer than 152 lie here.
            if (point.z < -27.461) continue;
        }
        addFallenPetal(mesh, point, 0.016 + 0.034 * hashToUnit(key + 2), 2 * Pi * hashToUnit(key + 17),
                       0.004 + 0.013 * v, i % 3 == 0);
    }
}

}  // namespace ghat
