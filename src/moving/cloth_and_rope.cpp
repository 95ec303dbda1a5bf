/*
 * Appends flags and ropes to a mesh as quads and beams. Nothing is kept between calls: the shape
 * follows wholly from the arguments, and a flag moves because its caller passes a new time.
 */
#include "moving/cloth_and_rope.h"

#include "foundation/maths.h"
#include "moving/outdoor_palette.h"

void addWavingFlag(MeshBuilder& mesh, Vec3 anchor, Vec3 direction, double time, double length, double drop,
                   std::uint32_t colour, bool torn) {
    const Vec3 along = length * normalize3(direction), across = cross(along, WorldUp);
    // Flutter and sag are 0 at column 0, so the flag stays fastened at the anchor. The last term
    // narrows it: at column 8 the edges lie at 0.173 and 0.827 of the drop.
    const auto at = [&](int column, double y) {
        const double g = 0.125 * column;
        const double flutter = 0.136 * g * sinExact(4.76 * time - 8.07 * g + 1.19 * y);
        const double sag = 0.053 * g * cosExact(3.7 * time - 10 * g) + 0.096 * sinExact(Pi * g) + 0.082 * g +
                           (y - 0.346 * g * g * (y - 0.5)) * drop;
        return anchor + g * along + flutter * across - sag * WorldUp;
    };
    for (int row = 0; row < 2; ++row) {
        const double top = 0.5 * row, hem = top + 0.442, bottom = top + 0.5;
        const int columns = !torn ? 8 : row == 0 ? 3 : 6;
        for (int j = 0; j < columns; ++j) {
            addQuad(mesh, at(j, top), at(j + 1, top), at(j + 1, hem), at(j, hem),
                    {j == 1 ? Red : colour, Canvas});
            addQuad(mesh, at(j, hem), at(j + 1, hem), at(j + 1, bottom), at(j, bottom),
                    {row == 1 ? Clay : Brass, Canvas});
        }
    }
}

void addSaggingRope(MeshBuilder& mesh, Vec3 p, Vec3 q, double sag, double halfWidth, std::uint32_t colour,
                    int count) {
    Vec3 last = p;
    for (int i = 1; i <= count; ++i) {
        const double v = static_cast<double>(i) / count;
        // The factor 4 makes the sag full at v = 0.5. An odd count has no point there: three beams
        // reach only 8/9 of it.
        const Vec3 next = p + v * (q - p) - 4 * sag * v * (1 - v) * WorldUp;
        addBeam(mesh, last, next, halfWidth, {colour, Canvas});
        last = next;
    }
}
