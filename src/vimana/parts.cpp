/*
 * Appends flat pieces that show a chosen side, whatever order their corners come in. The normal of
 * the first three corners is compared with `facing`, and the order is reversed where the two point
 * apart. Boards are built from two such quads, one for each broad face.
 */
#include "vimana/parts.h"

#include <utility>

namespace hall {

void addFacingQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 facing, Finish finish) {
    // Swapping the second and fourth corners walks the same outline backwards from p0. At a right
    // angle to `facing` the product is 0 and the order stays.
    if (dot(cross(p1 - p0, p2 - p0), facing) < 0) std::swap(p1, p3);
    addQuad(mesh, p0, p1, p2, p3, finish);
}

void addOrientedTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 facing, Finish finish) {
    if (dot(cross(p1 - p0, p2 - p0), facing) < 0) std::swap(p1, p2);
    addFlatTriangle(mesh, p0, p1, p2, finish);
}

void addBoardFaces(MeshBuilder& mesh, Vec3 centre, Vec3 half, bool acrossX, Finish finish) {
    const Vec3 out = acrossX ? Vec3{half.x, 0, 0} : Vec3{0, 0, half.z};
    const Vec3 along = acrossX ? Vec3{0, 0, half.z} : Vec3{half.x, 0, 0};
    const Vec3 up{0, half.y, 0};
    for (const double side : {-1.0, 1.0}) {
        const Vec3 middle = centre + side * out;
        addFacingQuad(mesh, middle - along - up, middle + along - up, middle + along + up,
                      middle - along + up, side * out, finish);
    }
}

}  // namespace hall
