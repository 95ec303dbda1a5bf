// What lies between the plants: boulders, flagstones, fallen leaves and petals.
#pragma once

#include <cstdint>

#include "foundation/mesh.h"
#include "foundation/vector.h"
#include "world/vegetation/tile_detail.h"

// `size` scales a seeded block of 0.65 to 1.14 from its centre to each side.
void addBoulder(MeshBuilder& mesh, Vec3 centre, Vec3 size, std::uint64_t seed, std::uint32_t colour);

// A pebble of five sides, for places where they lie in hundreds. Winds against its normals.
void addSmallRock(MeshBuilder& mesh, Vec3 centre, double size, std::uint64_t seed, std::uint32_t colour);

// Covers centre +- length +- width with its corners cut; its sides reach into the ground.
void addIrregularSlab(MeshBuilder& mesh, Vec3 centre, Vec3 length, Vec3 width, std::uint32_t colour,
                      std::uint64_t seed);

struct Flagstone {
    Vec3 position;                 // in the world; laid only where the ground has this height
    double halfLength, halfWidth;  // across the yaw and along it
    std::uint32_t colour;
    std::uint64_t seed;
    double yaw;
};
void placeFlagstoneOnGround(TileDetailTarget& tile, const Flagstone& stone);

// One leaf or petal from `point` on.
void scatterDecoration(MeshBuilder& mesh, Vec3 point, std::uint64_t seed, double size, std::uint32_t colour);

// Leaves around a point of the world, as far as they fall on the tile. Red ones lie alone, the others have
// small flowers among them.
void scatterDecorations(MeshBuilder& mesh, Vec3 tileOrigin, Vec3 centre, double radius, std::uint64_t seed,
                        int count, bool red);
