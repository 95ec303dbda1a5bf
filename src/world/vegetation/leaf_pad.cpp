// Lily pads and their blossoms.
#include <algorithm>
#include <array>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "world/vegetation/small_plants.h"

namespace {

constexpr double Leaf = Paint, Petal = Cloth;

// Mixes each of the three colour bytes by itself; the top byte comes out 0. The weight is clamped,
// so callers may pass sums that stray outside 0 to 1. Adding 0.5 makes the cast round to the
// nearest.
std::uint32_t mixColours(std::uint32_t from, std::uint32_t to, double weight) {
    const double t = std::clamp(weight, 0.0, 1.0);
    std::uint32_t mixed = 0;
    for (const int shift : {0, 8, 16}) {
        const double a = from >> shift & 0xFF, b = to >> shift & 0xFF;
        mixed |= static_cast<std::uint32_t>(a + (b - a) * t + 0.5) << shift;
    }
    return mixed;
}

struct Pad {
    Vec3 centre;
    double radius, yaw;

    double angleAt(int step) const { return yaw + 2 * Pi * step / 40; }
    Vec3 rimAt(int step) const {
        const double angle = angleAt(step), wave = sinExact(2 * angle);
        // The last term draws the rim in by 0.081 at the notch and pushes it out as far on the
        // opposite side. The waves of 0.978 * step here and 1.28 * step below do not close after
        // 40 steps; the notch lies where they would fail to meet.
        const double rim = radius * (1 + 0.036 * sinExact(0.978 * step) + 0.029 * cosExact(3 * angle) -
                                     0.081 * cosExact(angle - yaw));
        // Stays between 0.0009 and 0.0095, so the rim is always above the pad's centre.
        const double rise = 0.0037 + 0.0028 * cosExact(1.28 * step) + 0.003 * wave * wave;
        return centre + rim * directionFromYaw(angle) + rise * WorldUp;
    }
};

void addPad(MeshBuilder& mesh, const Pad& pad) {
    // The hub, where all the triangles meet, lies off the centre, away from the notch, which makes
    // the cut deeper.
    const Vec3 hub = pad.centre - 0.119 * pad.radius * directionFromYaw(pad.yaw);
    const auto middleOf = [&](Vec3 rim) { return hub + 0.632 * (rim - hub) + 0.002 * WorldUp; };
    for (int step = 2; step < 40; ++step) {  // the first two steps are the notch
        const Vec3 rim = pad.rimAt(step), nextRim = pad.rimAt(step + 1);
        const Vec3 middle = middleOf(rim), nextMiddle = middleOf(nextRim);
        // The weight ranges from about -0.13 to 0.85, and mixColours takes what is below 0 as 0.
        const std::uint32_t colour = mixColours(
            0x406631, 0x779343, 0.36 + 0.279 * cosExact(1.572 * step) + 0.207 * sinExact(3 * step));
        addFlatTriangle(mesh, hub, middle, nextMiddle, {colour, Leaf});
        addQuad(mesh, middle, rim, nextRim, nextMiddle, {mixColours(colour, 0x47642F, 0.51), Leaf});
        if (step % 3 != 1) continue;

        // Every third step, from 4 to 37, carries a vein, 12 in all. It ends 0.632 + 0.52 * 0.368
        // = 0.82 of the way from hub to rim, and is lifted by 0.0016 so that it does not lie in
        // the same plane as the leaf and flicker.
        const Vec3 vein = middle + 0.52 * (rim - middle) + 0.0016 * WorldUp;
        const Vec3 across = 0.00145 * rightOf(directionFromYaw(pad.angleAt(step)));
        addFlatTriangle(mesh, hub + 0.0016 * WorldUp, vein - across, vein + across, {0xAAB873, Leaf});
    }
}

// A petal is a cupped sheet of 8 rows of 5 vertices.
constexpr int Rows = 8, Columns = 5;

std::uint32_t petalColour(int whorl, double along, int column, double shade, bool pale) {
    const double q = 0.5 * column - 1;
    const std::uint32_t from = whorl < 2 ? 0xC35758 : 0xF6BE79, to = whorl == 0 ? 0xF5A0A4 : 0xFFB69D;
    std::uint32_t colour =
        mixColours(from, to, 0.297 + 0.718 * along - 0.053 * (column % 2) - 0.117 * std::abs(q) - shade);
    colour = mixColours(colour, 0xB82651, 0.787 * ramp(along, 0.611, 0.389));
    // Applied last, so that cream covers the other tints: 0.93 of it in the middle column halfway
    // along, 0.54 at the edges of both ends.
    if (pale)
        colour = mixColours(colour, 0xFFF4CF, 0.817 - 0.274 * std::abs(q) + 0.11 * sinExact(Pi * along));
    return colour;
}

// Expects the petal to be the last thing in the mesh: 40 vertices from firstVertex on, and from
// firstIndex only triangles between them. Any other index would fall outside the array of sums.
void smoothPetalNormals(MeshBuilder& mesh, std::size_t firstVertex, std::size_t firstIndex) {
    std::array<Vec3, Rows * Columns> normals{};
    const auto at = [&](std::uint32_t index) {
        const MeshVertex& vertex = mesh.vertices[index];
        return Vec3{vertex.x, vertex.y, vertex.z};
    };
    for (std::size_t i = firstIndex; i < mesh.indices.size(); i += 3) {
        const std::uint32_t* corner = &mesh.indices[i];
        // The cross product is left at its full length, twice the triangle's area, so large
        // triangles weigh more in the sum.
        const Vec3 p = at(corner[0]), face = cross(at(corner[1]) - p, at(corner[2]) - p);
        for (int k = 0; k < 3; ++k) normals[corner[k] - firstVertex] += face;
    }
    for (std::size_t i = 0; i < normals.size(); ++i) {
        const Vec3 normal = normals[i] * (1 / std::max(vectorLength(normals[i]), 1e-14));
        MeshVertex& vertex = mesh.vertices[firstVertex + i];
        vertex.nx = static_cast<float>(normal.x);
        vertex.ny = static_cast<float>(normal.y);
        vertex.nz = static_cast<float>(normal.z);
    }
}

// The key depends on petal and whorl alone, so blossoms share their irregularities and differ by
// the pad's yaw and size. Inner whorls have shorter petals that rise higher: about 0.88 of the
// radius with a lift of 0.038 outside, 0.37 and 0.114 inside.
void addPadPetal(MeshBuilder& mesh, const Pad& pad, int whorl, int petal, int petals, bool pale) {
    const std::uint64_t key = splitMix64(latticeKey(petal, whorl) + 1850149);
    const Vec3 out =
        directionFromYaw((petal + 0.27 * whorl) * 2 * Pi / petals + pad.yaw + 0.06 * hashToUnit(key));
    const Vec3 across = rightOf(out);
    const Vec3 base = pad.centre + (0.009 + 0.0095 * whorl) * WorldUp + 0.011 * out;
    const double lift = (0.922 + 0.154 * hashToUnit(key + 1)) * 0.038 * (whorl + 1);
    const double length = (0.95 + 0.157 * hashToUnit(key + 7)) * (0.884 - 0.256 * whorl) * pad.radius;
    const double halfWidth = (0.87 + 0.26 * hashToUnit(key + 3)) * (0.031 - 0.0041 * whorl);
    const double curl = 0.057 * length * sinExact(0.794 * petal), shade = 0.049 * cosExact(0.774 * petal);

    const std::size_t firstVertex = mesh.vertices.size(), firstIndex = mesh.indices.size();
    for (int row = 0; row < Rows; ++row) {
        // 7 is Rows - 1, so that t ends at exactly 1; it must change with Rows.
        const double t = row / 7.0;
        // Rounding can take the sine at t = 1 just below 0, and a fractional power of a negative
        // number is not defined, hence the max. The 0.054 keeps both ends from closing to a point,
        // where triangles would have no area.
        const double breadth = (0.054 + 0.956 * powExact(std::max(sinExact(Pi * t), 0.0), 0.657)) * halfWidth;
        const double along = (0.806 * powExact(t, 1.417) + 0.194 * t) * length;
        const double rise = (0.74 * t * t + 0.26 * t) * lift;
        for (int column = 0; column < Columns; ++column) {
            const double q = 0.5 * column - 1;
            addVertex(mesh,
                      base + along * out + (breadth * q + curl * t) * across +
                          (0.39 * q * q * breadth + rise) * WorldUp,
                      {}, {petalColour(whorl, t, column, shade, pale), Petal});
            if (row == 0 || column == 0) continue;
            const auto here = static_cast<std::uint32_t>(mesh.vertices.size()) - 1;
            // Joins this vertex to the row before. In the second row and column, here is 6, and
            // the triangles are 0, 5, 6 and 0, 6, 1.
            addTriangleIndices(mesh, here - Columns - 1, here - 1, here);
            addTriangleIndices(mesh, here - Columns - 1, here, here - Columns);
        }
    }
    smoothPetalNormals(mesh, firstVertex, firstIndex);
}

void addBlossom(MeshBuilder& mesh, const Pad& pad, bool pale) {
    static constexpr int petals[] = {11, 9, 7};
    for (int whorl = 0; whorl < 3; ++whorl)
        for (int petal = 0; petal < petals[whorl]; ++petal)
            addPadPetal(mesh, pad, whorl, petal, petals[whorl], pale);

    static constexpr LatheRing pod[] = {{0.032, 0.011, 0xB75228, Petal},
                                        {0.091, 0.019, 0xF08E22, Petal},
                                        {0.102, 0.022, 0xFFC231, Petal},
                                        {0.108, 0, 0xFABB09, Petal}};
    buildLathe(mesh, pad.centre, pod, 17, WorldUp, {0, 0, 1});

    // A pale blossom has 11 stamens, every third of the 33. As place and length hang on the number
    // alone, those stand just where they would in the other kind.
    for (std::uint64_t stamen = 0; stamen < 33; stamen += pale ? 3 : 1) {
        const Vec3 foot = pad.centre + (0.021 + 0.007 * hashToUnit(stamen + 7)) *
                                           directionFromYaw(2.4 * static_cast<double>(stamen));
        const double length = 0.05 + 0.022 * hashToUnit(stamen + 21);
        addFacetedFrustum(mesh, foot + 0.032 * WorldUp, 0.00136, 0.00122, length, 5, {0xF98620, Petal});
        addFacetedFrustum(mesh, foot + (length + 0.032) * WorldUp, 0.0028, 0.0023, 0.005, 6,
                          {0xFDE66C, Petal});
    }
}

}  // namespace

// size is the radius, not the width. Petals grow longer with it, but their width, the pod and the
// stamens keep fixed measures. pale matters only with a blossom.
void addLeafPad(MeshBuilder& mesh, Vec3 centre, double size, double yaw, bool blossom, bool pale) {
    const Pad pad{centre, size, yaw};
    addPad(mesh, pad);
    if (blossom) addBlossom(mesh, pad, pale);
}
