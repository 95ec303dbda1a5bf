#include "world/places/ornaments.h"

#include "world/places/palette.h"

void addPetalRosette(MeshBuilder& mesh, Vec3 centre, double scale, int count, std::uint32_t outer,
                     std::uint32_t inner) {
    for (int i = 0; i < count; ++i) {
        const Vec3 out = ringDirection(i, count), side = 1.31 * scale / count * rightOf(out);
        const Vec3 widest = centre + 0.624 * scale * out;
        const auto corner = [&](Vec3 point, std::uint32_t colour) {
            return addVertex(mesh, point, WorldUp, colour, places::Paint);
        };
        const std::uint32_t first = corner(centre + 0.31 * scale * out, inner);
        corner(widest - side, outer);
        corner(centre + scale * out, outer);
        corner(widest + side, inner);
        addTriangleIndices(mesh, first, first + 1, first + 2);
        addTriangleIndices(mesh, first, first + 2, first + 3);
    }
}
