// Rolled-up cloth between the posts of the house, four bays a side.
#include <algorithm>

#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// Hangs a rolled blind in each listed bay on both sides of the house. A bay is given by its two z
// stations, and the deck edge there supplies the x of its ends. From these addBlind derives a
// direction and a length, which the roll, the cord and the strip of cloth between them share.
// Everything is appended to the mesh, and no state is kept.
struct Blind {
    double stern, bow;
    Finish cloth;
};
constexpr Finish Cream{0xE1C48F, Cloth}, Red{0x993F27, Cloth};
// The bays run from stern to bow; the stretch from -1.38 to 0.82 has no blind.
constexpr Blind Blinds[] = {
    {-7.847, -5.55, Cream}, {-5.55, -3.381, Red}, {-3.381, -1.38, Cream}, {0.82, 3.27, Cream}};

void addRoll(MeshBuilder& mesh, Vec3 start, Vec3 along, double length, Finish cloth) {
    constexpr Finish Tie{0x364856, Cloth};
    const double l = length;
    // The rings are measured from the start, the later ones back from the far end. They stay in
    // order only while the length is above 0.592, twice 0.296.
    const LatheRing roll[] = {
        {0.024, 0.041, Bronze},    {0.119, 0.046, Brass},     {0.131, 0.104, Wood},
        {0.155, 0.105, cloth},     {0.258, 0.108, Tie},       {0.296, 0.111, cloth},
        {l / 2, 0.116, cloth},     {l - 0.296, 0.111, Tie},   {l - 0.258, 0.108, cloth},
        {l - 0.155, 0.105, Wood},  {l - 0.131, 0.104, Brass}, {l - 0.12, 0.046, DarkWood},
        {l - 0.025, 0.041, Brass},
    };
    buildLathe(mesh, start, roll, 7, along, WorldUp);
    for (const double t : {0.22, 0.78}) {
        const Vec3 hanger = start + t * length * along;
        addOrientedBox(mesh, hanger + 0.024 * WorldUp, {0.119, 0.133, 0.036}, {0x714120, Timber});
        addOrientedBox(mesh, hanger - 0.096 * WorldUp, {0.122, 0.029, 0.046}, Brass);
    }
}

// A square tube that joins 13 points.
void addCord(MeshBuilder& mesh, const Vec3 (&points)[13], Vec3 side) {
    constexpr double Corners[4][2] = {{-1, 1}, {1, 1}, {1, -1}, {-1, -1}};
    for (const Vec3& point : points) {
        // Each point adds exactly four vertices, so the previous ring begins four before this one.
        // For the first point that index means nothing, and the loop moves on before using it.
        const auto here = static_cast<std::uint32_t>(mesh.vertices.size()), before = here - 4;
        for (const auto& [across, up] : Corners) {
            // Normals point out through the corners, so the shading runs smoothly round the square
            // tube.
            const Vec3 corner = 0.009 * across * side + 0.009 * up * WorldUp;
            addVertex(mesh, point + corner, normalize3(corner), Bronze);
        }
        if (&point == points) continue;
        for (std::uint32_t s = 0; s < 4; ++s) {
            const std::uint32_t next = (s + 1) % 4;
            addTriangleIndices(mesh, before + s, before + next, here + next);
            addTriangleIndices(mesh, before + s, here + next, here + s);
        }
    }
}

void addBlind(MeshBuilder& mesh, const Blind& blind, double side) {
    const Vec3 start{deckEdgeAt(blind.stern) * side, 2.985, blind.stern};
    const Vec3 end{deckEdgeAt(blind.bow) * side, 2.985, blind.bow};
    const double length = vectorLength(end - start);
    // The lower bound keeps a bay of no length from dividing by zero.
    const Vec3 along = (end - start) * (1 / std::max(length, 1e-6));
    addRoll(mesh, start, along, length, blind.cloth);

    // The cloth hangs from the roll to a cord that sags a little and sways outwards.
    Vec3 cord[13], top[13];
    for (int j = 0; j < 13; ++j) {
        const double m = j / 12.0, wave = sinExact(Pi * m);
        // Below the cloth's top edge, the cord hangs 0.046 at the ends and 0.086 in the middle,
        // where the first sine takes 0.023 off the full 0.063.
        const double sag = 0.023 * sinExact(9.42 * m) + 0.063 * wave * wave + 0.046 + 0.043;
        // The cloth starts and stops 0.161 short of the roll's ends, and its outward shift stays
        // between 0.066 and 0.092.
        const Vec3 middle = start + ((length - 0.322) * m + 0.161) * along +
                            Vec3{(0.013 * sinExact(17 * m) + 0.079) * side, 0, 0};
        cord[j] = middle - sag * WorldUp;
        top[j] = middle - 0.043 * WorldUp;
    }
    addCord(mesh, cord, cross(along, WorldUp));
    for (int j = 0; j < 12; ++j)
        addFacingQuad(mesh, top[j], top[j + 1], cord[j + 1], cord[j], {side, 0, 0}, blind.cloth);
}

}  // namespace

void addRolledBlinds(MeshBuilder& mesh) {
    for (const double side : Sides)
        for (const Blind& blind : Blinds) addBlind(mesh, blind, side);
}

}  // namespace hall
