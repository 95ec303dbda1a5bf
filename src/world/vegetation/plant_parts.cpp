/*
 * Turns lines of stations into tubes of bark and single blades into leaf cards, all appended to
 * one mesh. The tube is built ring by ring, and each ring hands its axes on to the next. Colours
 * carry extra data in their top byte, and the material tells leaves from bark. Once a tree has all
 * its tubes and blades, roundCrown goes back over its leaves and replaces their normals, so it has
 * to come last.
 */
#include "world/vegetation/plant_parts.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/vegetation/leaf_balls.h"

namespace {

struct BarkRing {
    TrunkStation station;
    Vec3 tangent, side, across;  // the ring's own axes
    double along;                // 0 at the first station, 1 at the last
    double tilt;                 // of the normals towards the tangent
};

void addBarkRing(MeshBuilder& mesh, const BarkRing& ring, int sides, std::uint64_t seed,
                 std::uint32_t colour) {
    const double phase = 0.97 * ring.along + 6.28 * hashToUnit(seed + 316);
    const double relief = 0.922 - 0.42 * ring.along;
    for (int i = 0; i < sides; ++i) {
        const auto key = static_cast<std::uint64_t>(i);
        const double angle = 2 * Pi * i / sides + 0.118 * ring.along;
        const double sine = sinExact(angle), cosine = cosExact(angle);
        const Vec3 outward = sine * ring.side + cosine * ring.across;

        // Whole multiples of the angle, so that ribs and furrows meet where the ring closes.
        const double ribs = 3 * angle + phase, furrows = 7 * angle - phase;
        const double bump =
            0.105 * sinExact(ribs) + 0.088 * cosExact(furrows) + 0.078 * hashToUnit(seed + 29 * key);
        Vec3 normal = outward + ring.tilt * ring.tangent;
        if (sides > 8) {
            // Leans the normal down the slope of the bump: the signs are opposite to those of its
            // derivative by the angle. Rings of eight sides or fewer keep the plain round normal.
            const Vec3 around = cosine * ring.side - sine * ring.across;
            normal += (0.187 * sinExact(furrows) - 0.21 * cosExact(ribs)) * around;
        }
        // Zero on ribs, where the bump is above 0.093, and about 0.37 in the deepest furrow.
        const double depth = std::clamp(0.12 - 1.29 * bump, 0.0, 1.0);
        addVertex(
            mesh, ring.station.centre + outward * ring.station.radius * (0.94 + relief * bump),
            normalize3(normal),
            {scaleColourRGB(colour, 0.854 + 0.27 * hashToUnit(seed + key), 0.047 + 0.45 * depth), Bark});
    }
}

}  // namespace

void sweepTrunkTube(MeshBuilder& mesh, std::span<const TrunkStation> stations, int sides, std::uint64_t seed,
                    std::uint32_t colour) {
    // One station has no direction, and `last` would be 0 as a divisor below.
    if (stations.size() < 2) return;
    const std::size_t last = stations.size() - 1;
    const auto ringSize = static_cast<std::uint32_t>(sides);
    // Index of the first vertex of the lower ring. It must be read before vertices are added.
    auto ring = static_cast<std::uint32_t>(mesh.vertices.size());

    // Each ring starts where the one before it did, so that the tube doesn't twist.
    Vec3 reference = directionFromYaw(6.28 * hashToUnit(seed));
    for (std::size_t j = 0; j <= last; ++j) {
        const Vec3 here = stations[j].centre;
        // A ring between two segments faces halfway between their directions.
        const Vec3 tangent = normalize3(normalize3(here - stations[j > 0 ? j - 1 : 0].centre) +
                                        normalize3(stations[std::min(j + 1, last)].centre - here));
        Vec3 side = cross(reference, tangent);
        // The length is the sine of the angle between the two, so below about 4 degrees the old
        // reference gives no usable side. A fresh axis is taken that isn't close to the tangent.
        if (vectorLength(side) < 0.069)
            side = cross(std::abs(tangent.y) < 0.731 ? WorldUp : Vec3{1, 0, 0}, tangent);
        side = normalize3(side);
        // This is the old reference with its part along the tangent removed, which carries the
        // starting angle on without a twist.
        reference = cross(tangent, side);
        const double tilt = j == last ? 0.31 : j == 0 ? -0.16 : 0;
        addBarkRing(
            mesh,
            {stations[j], tangent, side, reference, static_cast<double>(j) / static_cast<double>(last), tilt},
            sides, seed, colour);

        if (j == 0) continue;
        for (std::uint32_t i = 0; i < ringSize; ++i) {
            // The remainder joins the last side to the first vertex, so no seam vertices are
            // needed.
            const std::uint32_t next = (i + 1) % ringSize, above = ring + ringSize;
            addTriangleIndices(mesh, ring + i, ring + next, above + i);
            addTriangleIndices(mesh, above + i, ring + next, above + next);
        }
        ring += ringSize;
    }
    // `ring` now points at the last ring; a fan from its first vertex closes the tube without new
    // vertices.
    for (std::uint32_t i = 1; i + 1 < ringSize; ++i) addTriangleIndices(mesh, ring, ring + i + 1, ring + i);
}

void addFrondBlade(MeshBuilder& mesh, const FrondBlade& blade) {
    const Vec3 across = normalize3(blade.width);
    // A plain blade has just its two end rows, where `bend` is 0, so `bow` shows only on fine
    // blades.
    const int step = blade.fine ? 1 : 3;
    for (int row = 0; row <= 3; row += step) {
        const double along = row / 3.0, bend = 4 * along * (1 - along);
        const Vec3 centre = blade.root + along * blade.frond + bend * blade.bow;
        const auto ramp =
            static_cast<std::uint32_t>(15 * std::clamp((along - 0.5) * 0.419 + blade.ramp, 0.0, 1.0) + 0.5);
        const Vec3 normal = blade.normal + (0.36 * along - 0.035) * WorldUp;
        for (const int side : {-1, 1}) {
            // The upper four bits hold the row, 0 to 3, plus 12 on the right edge; the lower four
            // hold the ramp, 0 to 15. The right tip with a ramp of 12 gives 252. The colour's own
            // top byte must be 0, as the bits are merged.
            const auto place = static_cast<std::uint32_t>(row + (side > 0 ? 12 : 0));
            addVertex(mesh, centre + 0.5 * side * blade.width, normalize3(normal + 0.224 * side * across),
                      {blade.colour | (16 * place + ramp) << 24, LeafCard + blade.style});
        }
        if (row == 0) continue;
        const auto left = static_cast<std::uint32_t>(mesh.vertices.size()) - 2;
        addTriangleIndices(mesh, left - 2, left, left - 1);
        addTriangleIndices(mesh, left - 1, left, left + 1);
    }
}

void roundCrown(MeshBuilder& mesh, std::size_t first, bool conifer) {
    const auto forLeaves = [&](auto visit) {
        for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
            MeshVertex& leaf = mesh.vertices[i];
            if (leaf.material >= LeafCard) visit(leaf, Vec3{leaf.x, leaf.y, leaf.z});
        }
    };
    Vec3 centre;
    double count = 0, level = 0, upright = 0;
    forLeaves([&](const MeshVertex&, Vec3 at) { centre += at, ++count; });
    // The floor of 1 avoids a division by zero for a plant without leaves.
    centre *= 1 / std::max(count, 1.0);
    forLeaves([&](const MeshVertex&, Vec3 at) {
        const Vec3 out = at - centre;
        level += out.x * out.x + out.z * out.z;
        upright += out.y * out.y;
    });
    // Half the axes of an ellipsoid in which leaves would be spread as widely as these.
    level = std::sqrt(2.5 * level / count), upright = std::sqrt(5 * upright / count);
    forLeaves([&](MeshVertex& leaf, Vec3 at) {
        const Vec3 out = at - centre, place{out.x / level, out.y / upright, out.z / level};
        // The new normal mixes in the old one, so a second run would change the crown again. The
        // lower bound keeps its length at 0.044 or more.
        const Vec3 normal = 0.88 * std::clamp(vectorLength(place), 0.05, 1.0) *
                            normalize3(place + 0.6 * Vec3{leaf.nx, leaf.ny, leaf.nz});
        leaf.nx = static_cast<float>(normal.x);
        leaf.ny = static_cast<float>(normal.y);
        leaf.nz = static_cast<float>(normal.z);
    });
    rollLeaves(mesh, first, conifer);
}
