/*
 * Counts the vertices and indices of one ferry hull built at growing distances, so that a changed
 * level of detail shows up as a changed size.
 */
#include <gtest/gtest.h>

#include "moving/lofted_hull.h"

namespace {

struct Size {
    std::size_t vertices, indices;

    friend bool operator==(const Size&, const Size&) = default;
    friend void PrintTo(const Size& size, std::ostream* out) {
        *out << size.vertices << " vertices, " << size.indices << " indices";
    }
};
Size sizeOf(const MeshBuilder& mesh) { return {mesh.vertices.size(), mesh.indices.size()}; }

Size hullSeenFrom(double distance) {
    MeshBuilder mesh;
    const HullLook ferry{.colour = 0xFFECD1, .powered = true, .potted = true, .ferryBow = true};
    buildLoftedHull({mesh, {0, 0, distance}, 0, 1}, 0, ferry);
    return sizeOf(mesh);
}

TEST(Boats, LoseDetailWithDistance) {
    // The first two distances lie on either side of a switch: 0.2 further off, the hull falls from
    // 8612 vertices to 1146.
    EXPECT_EQ(hullSeenFrom(101.9), (Size{8612, 13194}));
    EXPECT_EQ(hullSeenFrom(102.1), (Size{1146, 1698}));
    EXPECT_EQ(hullSeenFrom(2000), (Size{432, 648}));
    EXPECT_EQ(hullSeenFrom(3761), (Size{0, 0}));
}

}  // namespace
