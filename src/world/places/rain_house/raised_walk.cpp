// The stone platform of the Rain House: its top, moulded edges, two flights of steps and a ramp.
#include <algorithm>
#include <numeric>
#include <stdexcept>
#include <vector>

#include "world/layout/rain_house.h"
#include "world/places/palette.h"
#include "world/places/site_meshes.h"

using namespace places;

namespace {

// Builds the platform from its outline: the top is cut into triangles, each edge gets a profile,
// and steps and ramp are set against it. The outline is a closed ring read through corner, which
// wraps the index, so code may ask for the corner before the first or after the last. Its interior
// must lie to the left of the direction of travel, because both the outward push of mitred and the
// ear test of addTop treat the right as outside.
constexpr int Corners = RaisedWalkOutline.size();

// Adding Corners before the remainder makes -1 the last corner. Edge code reaches as far as
// Corners + 1, by way of mitred(i + 1), which also wraps.
Vec3 corner(int i, double height) {
    const PlanPoint& point = RaisedWalkOutline[(i + Corners) % Corners];
    return {point.x, height, point.z};
}

// The corner at `height`, pushed out by `offset` along both of its edges.
Vec3 mitred(int i, double height, double offset) {
    const Vec3 in = normalize3(corner(i, 0) - corner(i - 1, 0));
    const Vec3 out = normalize3(corner(i + 1, 0) - corner(i, 0));
    // At a right angle the dot product is 0 and the corner moves by the full offset along both
    // normals; on a straight run it is 1 and the halved sum gives the same offset. The floor of
    // 0.28 stops a sharp corner from shooting far out. A negative offset moves inwards.
    // Neighbouring corners must differ, since both edges are normalised.
    return corner(i, height) + offset / std::max(1 + dot(in, out), 0.28) * (rightOf(in) + rightOf(out));
}

// Positive when c lies to the right of the way from a to b.
double rightSide(int a, int b, int c) {
    return dot(rightOf(corner(b, 0) - corner(a, 0)), corner(c, 0) - corner(a, 0));
}

// Cuts ears: it looks for a corner that bulges outwards and whose triangle holds no other
// remaining corner, emits that triangle and removes the corner. An outline of n corners gives n -
// 2 triangles.
void addTop(MeshBuilder& mesh) {
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int i = 0; i < Corners; ++i) addVertex(mesh, corner(i, RaisedWalkTop), WorldUp, {Limestone, Paving});

    std::vector<int> left(Corners);
    std::iota(left.begin(), left.end(), 0);
    while (left.size() >= 3) {
        const std::size_t count = left.size();
        std::size_t ear = 0;
        for (; ear < count; ++ear) {
            const int before = left[(ear + count - 1) % count], at = left[ear],
                      after = left[(ear + 1) % count];
            // Skips corners that bend inwards or lie on a straight line, whose triangle would fall
            // outside the platform or have no area.
            if (rightSide(before, after, at) <= 1e-8) continue;
            const bool empty = std::ranges::none_of(left, [&](int i) {
                // A corner on the triangle's border counts as inside too, because the small
                // tolerance accepts points on its lines.
                return i != before && i != at && i != after && rightSide(before, at, i) <= 1e-9 &&
                       rightSide(at, after, i) <= 1e-9 && rightSide(after, before, i) <= 1e-9;
            });
            if (!empty) continue;
            addTriangleIndices(mesh, first + after, first + at, first + before);
            break;
        }
        // No ear is left, which happens with an outline that crosses itself or runs the wrong way
        // round; without this the loop would never end.
        if (ear == count) throw std::runtime_error("Invalid raised walk outline");
        left.erase(left.begin() + static_cast<std::ptrdiff_t>(ear));
    }
}

void addMouldedEdge(MeshBuilder& mesh, int i) {
    struct Moulding {
        double height, offset;
        std::uint32_t colour;  // up to the next row
    };
    static constexpr Moulding rows[] = {
        {-0.18, 0, PaleStone},      {0.109, 0, Basalt},          {0.148, 0, PaleStone},
        {0.197, -0.097, PaleStone}, {0.416, -0.097, HoneyStone}, {0.498, -0.032, PaleStone},
        {0.534, -0.032, Basalt},    {0.567, -0.087, PaleStone},  {0.61, -0.087, Limestone},
        {0.652, 0, 0xF2DFBE},       {RaisedWalkTop, 0, 0},
    };
    // Each quad joins two rows and takes the lower row's colour, so the last row's 0 is never
    // drawn. Neighbouring edges compute the same mitred points at their common corner, which
    // closes the profile there.
    for (std::size_t k = 1; k < std::size(rows); ++k) {
        const Moulding &lower = rows[k - 1], &upper = rows[k];
        addQuad(mesh, mitred(i, lower.height, lower.offset), mitred(i + 1, lower.height, lower.offset),
                mitred(i + 1, upper.height, upper.offset), mitred(i, upper.height, upper.offset),
                {lower.colour, RoughStone});
    }
    // Lifted 3 mm so that the inlay does not flicker against the paving; its negative offsets keep
    // it inside the edge.
    constexpr double inlay = RaisedWalkTop + 0.003;
    addFlatStrip(mesh, mitred(i, inlay, -0.148), mitred(i + 1, inlay, -0.148), 0.045, {Basalt, Paint});
    addFlatStrip(mesh, mitred(i, inlay, -0.211), mitred(i + 1, inlay, -0.211), 0.013, BrassTrim);
}

void addPlainEdge(MeshBuilder& mesh, int i) {
    addQuad(mesh, corner(i, -0.18), corner(i + 1, -0.18), corner(i + 1, RaisedWalkTop),
            corner(i, RaisedWalkTop), {PaleStone, RoughStone});
}

void addSteps(MeshBuilder& mesh, bool near) {
    constexpr double depth = 0.435, front = 0.081, proud = 0.003;
    for (int k = 0; k < 5; ++k) {
        // The first tread is level with the platform and each further one drops 0.15. The five
        // take 2.175 in plan, measured from EastSteps.x0 and back from SouthSteps.z1; the opposite
        // limits are not read.
        const double top = RaisedWalkTop - 0.15 * k, from = depth * k, to = depth * (k + 1);
        const Rect east{EastSteps.x0 + from, EastSteps.x0 + to, EastSteps.z0, EastSteps.z1};
        const Rect south{SouthSteps.x0, SouthSteps.x1, SouthSteps.z1 - to, SouthSteps.z1 - from};
        const bool odd = k % 2 != 0;
        // A thickness of top + 0.09 brings the underside of each slab to -0.09 whatever its
        // height, so the steps stay solid down into the ground.
        addRectSlab(mesh, east, top, top + 0.09, {odd ? 0xD0B897u : 0xC7B092u, RoughStone});
        addRectSlab(mesh, south, top, top + 0.09, {odd ? 0xC7B092u : 0xD6BC99u, RoughStone});
        if (!near) continue;
        // The nosing covers the outer 0.081 of the tread and stands 3 mm proud, so its faces do
        // not coincide with those of the slab.
        const Rect eastNosing{east.x1 - front, east.x1 + proud, east.z0 - proud, east.z1 + proud};
        const Rect southNosing{south.x0 - proud, south.x1 + proud, south.z0 - proud, south.z0 + front};
        for (const Rect& nosing : {eastNosing, southNosing})
            addRectSlab(mesh, nosing, top + 0.002, 0.034, {0xF2DFBE, RoughStone});
    }
}

void addRamp(MeshBuilder& mesh, bool near) {
    // The toe ends 8 mm above zero, while the sides go down to -0.16 so that no gap shows beneath.
    constexpr double low = 0.008, bottom = -0.16;
    const auto [x0, x1, z0, z1] = WalkRamp;
    addQuad(mesh, {x0, RaisedWalkTop, z0}, {x0, RaisedWalkTop, z1}, {x1, low, z1}, {x1, low, z0},
            {HoneyStone, Paving});
    for (const auto& [plan, top] : RampKerbs) {
        addRectSlab(mesh, plan, top, top + 0.17, {Limestone, Paving});
        const double middle = (plan.z0 + plan.z1) / 2, line = top + 0.006;
        if (near) addFlatStrip(mesh, {plan.x1, line, middle}, {plan.x0, line, middle}, 0.016, BrassTrim);
    }
    constexpr Finish side{PaleStone, RoughStone};
    addQuad(mesh, {x1, bottom, z0}, {x1, low, z0}, {x0, RaisedWalkTop, z0}, {x0, bottom, z0}, side);
    addQuad(mesh, {x0, bottom, z1}, {x0, RaisedWalkTop, z1}, {x1, low, z1}, {x1, bottom, z1}, side);
    if (!near) return;
    for (const double z : {z0, z1}) {
        const Vec3 head{x0, RaisedWalkTop, z}, toe{x1, low, z};
        addBeam(mesh, head, toe, 0.048, {Limestone, RoughStone});
        addBeam(mesh, head + 0.048 * WorldUp, toe + 0.048 * WorldUp, 0.01, BrassTrim);
    }
}

}  // namespace

void buildRaisedWalkMesh(MeshBuilder& mesh, bool near) {
    addTop(mesh);
    for (int i = 0; i < Corners; ++i) near ? addMouldedEdge(mesh, i) : addPlainEdge(mesh, i);
    addSteps(mesh, near);
    addRamp(mesh, near);
}
