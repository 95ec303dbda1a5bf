/*
 * Turns shapes into vertices and a triangle list, gathered in one MeshBuilder. Everything is
 * appended: shapes note the index of their first vertex and count the others from there, so
 * nothing else may be added in between. Beams, strips and oriented boxes end in addQuad, which
 * gives each face its own corners and one flat normal, while tubes, tori and lathes share vertices
 * between neighbouring sides so that they shade smoothly. The order of corners decides which way a
 * face looks. The partitions at the end reorder finished indices by material and leave the
 * vertices where they are.
 */
#include "foundation/mesh.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"

// The box starts inside out, low at 1e9 and high at -1e9, so the first vertex sets both corners.
// With no vertex added, the half extents are -1e9.
void VertexBounds::add(const MeshVertex& vertex) {
    const Vec3 point{vertex.x, vertex.y, vertex.z};
    low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
    high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
}

std::uint32_t packRgb(double r, double g, double b) {
    const auto channel = [](double value) {
        // Adding 0.5 before the cast rounds to the nearest step: 0.5 gives 127.5 + 0.5 = 128. The
        // clamp keeps a channel from spilling into the next byte.
        return static_cast<std::uint32_t>(std::clamp(value, 0.0, 1.0) * 255 + 0.5);
    };
    return channel(r) << 16 | channel(g) << 8 | channel(b);
}

// The old A byte is dropped and `alpha` takes its place. Fractions are cut off here, not rounded
// as in packRgb: a channel of 128 times 1.5 gives 192, and an alpha of 0.5 gives 127.
std::uint32_t scaleColourRGB(std::uint32_t colour, double factor, double alpha) {
    const auto channel = [&](int shift) {
        return static_cast<std::uint32_t>(std::clamp((colour >> shift & 255) * factor, 0.0, 255.0)) << shift;
    };
    const auto a = static_cast<std::uint32_t>(std::clamp(alpha, 0.0, 1.0) * 255);
    return a << 24 | channel(16) | channel(8) | channel(0);
}

std::uint32_t addVertex(MeshBuilder& mesh, Vec3 position, Vec3 normal, Finish finish) {
    const auto f = [](double value) { return static_cast<float>(value); };
    mesh.vertices.push_back({f(position.x), f(position.y), f(position.z), f(normal.x), f(normal.y),
                             f(normal.z), finish.colour, f(finish.material)});
    return static_cast<std::uint32_t>(mesh.vertices.size() - 1);
}

void addTriangleIndices(MeshBuilder& mesh, std::uint32_t a, std::uint32_t b, std::uint32_t c) {
    mesh.indices.insert(mesh.indices.end(), {a, b, c});
}

namespace {

Vec3 faceNormal(Vec3 a, Vec3 b, Vec3 c) { return normalize3(cross(b - a, c - a)); }

// Indices of the four newest vertices as two triangles.
void addQuadIndices(MeshBuilder& mesh, std::uint32_t base) {
    addTriangleIndices(mesh, base, base + 1, base + 2);
    addTriangleIndices(mesh, base, base + 2, base + 3);
}

}  // namespace

void joinRows(MeshBuilder& mesh, std::uint32_t first, int rows, int columns, bool closed, bool reversed) {
    // An open row of n columns has n - 1 cells; a closed one has n, the last leading back to
    // column 0. With `first` 10 and 4 closed columns, row 1 starts at 14, and its last cell joins
    // 17 and 14 to 21 and 18 in the row above. Fewer than two rows add nothing.
    const int cells = closed ? columns : columns - 1;
    for (int row = 0; row + 1 < rows; ++row)
        for (int i = 0; i < cells; ++i) {
            const std::uint32_t start = first + row * columns, here = start + i,
                                next = start + (i + 1) % columns;
            const std::uint32_t above = here + columns, opposite = next + columns;
            addTriangleIndices(mesh, here, reversed ? above : next, opposite);
            addTriangleIndices(mesh, here, opposite, reversed ? next : above);
        }
}

// All four corners take the normal of p0, p1 and p2, so p3 should lie in their plane. The quad is
// split along the line from p0 to p2.
void addQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Finish finish) {
    const Vec3 normal = faceNormal(p0, p1, p2);
    const std::uint32_t base = addVertex(mesh, p0, normal, finish);
    addVertex(mesh, p1, normal, finish);
    addVertex(mesh, p2, normal, finish);
    addVertex(mesh, p3, normal, finish);
    addQuadIndices(mesh, base);
}

void addFlatTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Finish finish) {
    const Vec3 normal = faceNormal(p0, p1, p2);
    const std::uint32_t base = addVertex(mesh, p0, normal, finish);
    addVertex(mesh, p1, normal, finish);
    addVertex(mesh, p2, normal, finish);
    addTriangleIndices(mesh, base, base + 1, base + 2);
}

void addBillboardQuad(MeshBuilder& mesh, Vec3 a, Vec3 b, Vec3 h, std::uint32_t colour, double alpha,
                      double material) {
    // The alpha is ORed in, so `colour` has to come with an A byte of 0.
    colour |= static_cast<std::uint32_t>(std::clamp(alpha, 0.0, 1.0) * 255) << 24;
    // The corner codes: x is -1 or 1 for the side along h, y is -1 at a and 1 at b.
    const std::uint32_t base = addVertex(mesh, a - h, {-1, -1, 1}, {colour, material});
    addVertex(mesh, a + h, {1, -1, 1}, {colour, material});
    addVertex(mesh, b + h, {1, 1, 1}, {colour, material});
    addVertex(mesh, b - h, {-1, 1, 1}, {colour, material});
    addQuadIndices(mesh, base);
}

// Half the width and half the height of a beam along a direction.
static std::pair<Vec3, Vec3> beamHalves(Vec3 direction, double halfWidth) {
    // Within about 16 degrees of the vertical, the cross product with WorldUp shrinks towards zero
    // and gives no steady side, so the x axis stands in for it.
    const Vec3 reference = std::abs(direction.y) > 0.96 ? Vec3{1, 0, 0} : WorldUp;
    const Vec3 side = normalize3(cross(direction, reference)) * halfWidth;
    // This has the length halfWidth too, because `direction` is a unit vector at right angles to
    // `side`.
    return {side, cross(direction, side)};
}

void addBeam(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, Finish finish) {
    const auto [side, top] = beamHalves(normalize3(q - p), halfWidth);
    // `side` stands at both ends so that four neighbouring pairs (s, t) name the four faces. Each
    // pair gives the face on the side of s, with its normal along s, outwards.
    const Vec3 around[5] = {side, top, -side, -top, side};
    for (int face = 0; face < 4; ++face) {
        const Vec3 s = around[face], t = around[face + 1];
        addQuad(mesh, p + s + t, q + s + t, q + s - t, p + s - t, finish);
    }
}

// The corners go round so that the normal points from p to q. Exchanging the two points closes the
// other end, as addTimber does for Ends::Both.
void addBeamEnd(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, Finish finish) {
    const auto [side, top] = beamHalves(normalize3(q - p), halfWidth);
    addQuad(mesh, q + side + top, q - side + top, q - side - top, q + side - top, finish);
}

void addTimber(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish, Ends closed) {
    addBeam(mesh, from, to, halfWidth, finish);
    if (closed != Ends::Open) addBeamEnd(mesh, from, to, halfWidth, finish);
    if (closed == Ends::Both) addBeamEnd(mesh, to, from, halfWidth, finish);
}

void addOrientedBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, Finish finish, double yaw) {
    const double sine = sinExact(yaw), cosine = cosExact(yaw);
    // Yaw turns the box about the vertical: after a quarter turn its x axis points along -z and
    // its z axis along x.
    const Vec3 x = half.x * Vec3{cosine, 0, -sine};
    const Vec3 y = half.y * WorldUp;
    const Vec3 z = half.z * Vec3{sine, 0, cosine};
    // Each run of three is n, u, v with u x v along n, so three passes reach all six faces.
    const Vec3 axes[5] = {z, x, y, z, x};
    for (int pass = 0; pass < 3; ++pass) {
        const Vec3 n = axes[pass], u = axes[pass + 1], v = axes[pass + 2];
        for (const double e : {-1.0, 1.0}) {
            // Flipping v together with n reverses the corner order as well; without that, the
            // faces at e = -1 would look inwards.
            const Vec3 middle = centre + e * n, ev = e * v;
            addQuad(mesh, middle - u - ev, middle + u - ev, middle + u + ev, middle - u + ev, finish);
        }
    }
}

void addRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, Finish finish) {
    // `top` is the height of the upper face: with top 2 and thickness 0.4, the box is centred at
    // 1.8.
    addOrientedBox(mesh, {(rect.x0 + rect.x1) / 2, top - thickness / 2, (rect.z0 + rect.z1) / 2},
                   {(rect.x1 - rect.x0) / 2, thickness / 2, (rect.z1 - rect.z0) / 2}, finish);
}

void addTrimmedRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, std::uint32_t colour,
                        bool trim) {
    addRectSlab(mesh, rect, top, thickness, {colour, Paving});
    const double hx = (rect.x1 - rect.x0) / 2, hz = (rect.z1 - rect.z0) / 2, m = std::min(hx, hz);
    // m is half the shorter side, so slabs less than 0.7 across get no lines.
    if (!trim || m < 0.35) return;

    const double cx = (rect.x0 + rect.x1) / 2, cz = (rect.z0 + rect.z1) / 2;
    // The small lift keeps the lines from sharing a depth with the slab and flickering. Their
    // width grows with the slab, 0.05 at m = 1, and stops at 0.071 from m = 1.42 on.
    const double y = top + 0.0019, width = std::min(0.05 * m, 0.071);
    for (const double side : {-1.0, 1.0}) {
        // The lines run 0.128 inside the edges but end 0.11 from them, so they cross at the
        // corners and leave no gap.
        const double x = cx + side * (hx - 0.128), z = cz + side * (hz - 0.128);
        addFlatStrip(mesh, {x, y, cz - (hz - 0.11)}, {x, y, cz + (hz - 0.11)}, width, {0x444249, Paint});
        addFlatStrip(mesh, {cx - (hx - 0.11), y, z}, {cx + (hx - 0.11), y, z}, width, {0x444249, Paint});
    }
}

namespace {

// The colour's A byte tells the shaders how many millimetres wide a line is, if it is a fine one.
Finish asLine(Finish finish, double width) {
    const double millimetres = std::round(1000 * width);
    // A width of 0.05 writes 50. From 256 on the number no longer fits the byte and the colour
    // stays as it was. Because of the OR, the A byte must be 0 beforehand.
    if (millimetres < 256) finish.colour |= static_cast<std::uint32_t>(millimetres) << 24;
    return finish;
}

}  // namespace

// In short pieces: where a line is too fine to be drawn is decided at their corners.
void addFlatStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, Finish finish) {
    // `side` is level and the quads look upwards. The way from p to q must not be vertical, as it
    // would then have no side. A strip of 10 metres becomes three pieces of 3.33.
    const Vec3 side = normalize3(cross(q - p, WorldUp)) * (width / 2);
    forEachPiece(p, q, 4, [&](Vec3 a, Vec3 b) {
        addQuad(mesh, a - side, a + side, b + side, b - side, asLine(finish, width));
    });
}

void addStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, Finish finish, Vec3 facing) {
    // `facing` should be a unit vector at right angles to the strip. If it leans, the strip gets
    // narrower: at 30 degrees to its direction, half as wide.
    const Vec3 side = cross(facing, normalize3(q - p)) * (width / 2);
    addQuad(mesh, p - side, q - side, q + side, p + side, finish);
}

void addChamferedBox(MeshBuilder& mesh, const ChamferedBox& box, Caps caps) {
    const double hx = box.halfX, hz = box.halfZ, flare = box.flare;
    // At most 0.87 of either half side is cut off, so a straight piece remains on all four sides
    // and no corner coordinate reaches 0, where its sign would say nothing about the direction of
    // the flare.
    const double d = std::min({box.corner, 0.87 * hx, 0.87 * hz});
    const double corners[8][2] = {{d - hx, -hz}, {hx - d, -hz}, {hx, d - hz},  {hx, hz - d},
                                  {hx - d, hz},  {d - hx, hz},  {-hx, hz - d}, {-hx, d - hz}};
    Vec3 bottom[8], top[8];
    for (int k = 0; k < 8; ++k) {
        const double x = corners[k][0], z = corners[k][1];
        bottom[k] = box.base + Vec3{x, 0, z};
        // The flare moves x and z outwards by the same amount, so the cut corners keep their size
        // and only the straight sides grow longer.
        top[k] =
            box.base + Vec3{x + flare * std::copysign(1.0, x), box.height, z + flare * std::copysign(1.0, z)};
    }
    for (int k = 0; k < 8; ++k) {
        const int next = (k + 1) % 8;
        addQuad(mesh, bottom[next], bottom[k], top[k], top[next], box.finish);
    }
    // A fan of six triangles from the ring's first point. The ring's own order faces down, so the
    // top cap exchanges k and k + 1. The caps have vertices of their own because the sides'
    // normals differ.
    const auto addCap = [&](const Vec3(&ring)[8], Vec3 normal, bool up) {
        const auto base = static_cast<std::uint32_t>(mesh.vertices.size());
        for (const Vec3& point : ring) addVertex(mesh, point, normal, box.finish);
        for (std::uint32_t k = 1; k <= 6; ++k)
            addTriangleIndices(mesh, base, base + (up ? k + 1 : k), base + (up ? k : k + 1));
    };
    if (caps == Caps::Top || caps == Caps::Both) addCap(top, WorldUp, true);
    if (caps == Caps::Bottom || caps == Caps::Both) addCap(bottom, -WorldUp, false);
}

void addFacetedFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                       int count, Finish finish, double zScale) {
    const double a = bottomRadius, b = topRadius;
    const Vec3 top = base + height * WorldUp;
    const auto direction = [&](int i) {
        Vec3 d = ringDirection(i, count);
        d.z *= zScale;
        return d;
    };
    for (int i = 0; i < count; ++i) {
        const Vec3 d0 = direction(i), d1 = direction(i + 1);
        // A radius of 0 brings that end to a point: the side becomes a triangle, as a quad would
        // have two equal corners, and the cap there is left out.
        if (a > 0 && b > 0)
            addQuad(mesh, base + a * d0, base + a * d1, top + b * d1, top + b * d0, finish);
        else if (b > 0)
            addFlatTriangle(mesh, base, top + b * d1, top + b * d0, finish);
        else if (a > 0)
            addFlatTriangle(mesh, base + a * d0, base + a * d1, top, finish);
        if (b > 0) addFlatTriangle(mesh, top, top + b * d0, top + b * d1, finish);
        if (a > 0) addFlatTriangle(mesh, base, base + a * d1, base + a * d0, finish);
    }
}

void addSmoothFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                      int count, Finish finish) {
    const double a = bottomRadius, b = topRadius;
    const Vec3 top = base + height * WorldUp;
    const std::uint32_t bottomCentre = addVertex(mesh, base, -WorldUp, finish);
    const std::uint32_t topCentre = addVertex(mesh, top, WorldUp, finish);
    for (int g = 0; g < count; ++g) {
        const Vec3 d = ringDirection(g, count);
        // The normal leans with the slope: radii 2 and 1 over a height of 1 give d + WorldUp, 45
        // degrees upwards.
        const Vec3 slant = normalize3(height * d + (a - b) * WorldUp);
        addVertex(mesh, base + a * d, slant, finish);
        addVertex(mesh, top + b * d, slant, finish);
        addVertex(mesh, base + a * d, -WorldUp, finish);
        addVertex(mesh, top + b * d, WorldUp, finish);
    }
    for (int g = 0; g < count; ++g) {
        // Each direction owns four vertices after the two centres: the side's bottom and top at 0
        // and 1, the caps' at 2 and 3. Changing the order of the addVertex calls means changing
        // these offsets. Six directions make 2 + 4 * 6 = 26 vertices.
        const std::uint32_t here = bottomCentre + 2 + 4 * g, next = bottomCentre + 2 + 4 * ((g + 1) % count);
        addTriangleIndices(mesh, here, next, next + 1);
        addTriangleIndices(mesh, here, next + 1, here + 1);
        addTriangleIndices(mesh, bottomCentre, next + 2, here + 2);
        addTriangleIndices(mesh, topCentre, here + 3, next + 3);
    }
}

void addTube(MeshBuilder& mesh, Vec3 p, Vec3 q, double r0, double r1, std::uint32_t colour, int sides) {
    const Vec3 direction = normalize3(q - p);
    const Vec3 reference = std::abs(direction.y) > 0.914 ? Vec3{1, 0, 0} : WorldUp;
    const Vec3 s = normalize3(cross(direction, reference)), t = cross(direction, s);
    const auto base = static_cast<std::uint32_t>(mesh.vertices.size());
    for (int j = 0; j < sides; ++j) {
        const double angle = j * (2 * Pi) / sides;
        // The normal points straight out from the axis, whatever the taper between r0 and r1. The
        // ends stay open.
        const Vec3 e = t * sinExact(angle) + s * cosExact(angle);
        addVertex(mesh, p + r0 * e, e, {colour, Fur});
        addVertex(mesh, q + r1 * e, e, {colour, Fur});
    }
    for (int i = 0; i < sides; ++i) {
        const std::uint32_t k = base + 2 * i, l = base + 2 * ((i + 1) % sides);
        addTriangleIndices(mesh, k, l, l + 1);
        addTriangleIndices(mesh, k, l + 1, k + 1);
    }
}

void addAnnulus(MeshBuilder& mesh, Vec3 centre, double innerRadius, double width, int count, Finish finish) {
    // `width` is measured outwards from innerRadius, and asLine also writes it into the A byte, so
    // `finish.colour` must leave that byte 0.
    const double outerRadius = innerRadius + width;
    const auto at = [&](double radius, Vec3 direction) { return centre + radius * direction; };
    for (int i = 0; i < count; ++i) {
        const Vec3 d0 = ringDirection(i, count), d1 = ringDirection(i + 1, count);
        addQuad(mesh, at(innerRadius, d0), at(outerRadius, d0), at(outerRadius, d1), at(innerRadius, d1),
                asLine(finish, width));
    }
}

void addTorus(MeshBuilder& mesh, Vec3 centre, Vec3 u, Vec3 v, double ringRadius, double radialRadius,
              double axialRadius, int count, int sides, Finish finish) {
    const Vec3 axis = cross(u, v);
    const auto first = static_cast<std::uint32_t>(mesh.vertices.size());
    // One ring more than `count`: the last lies on the first again, because joinRows closes the
    // columns but not the rows. With count 24 and 8 sides that makes 25 * 8 = 200 vertices.
    for (int i = 0; i <= count; ++i) {
        const double t = i * (2 * Pi) / count;
        const Vec3 radial = cosExact(t) * v + sinExact(t) * u;
        for (int j = 0; j < sides; ++j) {
            const double f = j * (2 * Pi) / sides, sine = sinExact(f), cosine = cosExact(f);
            addVertex(mesh,
                      centre + radial * (ringRadius + radialRadius * cosine) + axis * (axialRadius * sine),
                      axis * sine + radial * cosine, finish);
        }
    }
    joinRows(mesh, first, count + 1, sides, true, true);
}

// Each pair of neighbouring rings makes a band with vertices of its own, so edges between bands
// stay sharp while the way round is smooth. The order of the rings decides the side: rising along
// `axis` the band looks outwards, falling it looks inwards. `radial` should be a unit vector at
// right angles to `axis`.
void buildLathe(MeshBuilder& mesh, Vec3 origin, std::span<const LatheRing> rings, int count, Vec3 axis,
                Vec3 radial) {
    const Vec3 other = cross(axis, radial);
    std::vector<Vec3> around;
    for (int j = 0; j < count; ++j) {
        const double f = j * (2 * Pi) / count;
        around.push_back(cosExact(f) * radial + sinExact(f) * other);
    }
    for (std::size_t i = 1; i < rings.size(); ++i) {
        const LatheRing &lower = rings[i - 1], &upper = rings[i];
        const double dh = upper.height - lower.height, dr = upper.radius - lower.radius;
        // Two equal rings span no band and would give no direction for a normal.
        if (std::abs(dh) + std::abs(dr) < 1e-8) continue;

        const auto base = static_cast<std::uint32_t>(mesh.vertices.size());
        for (const Vec3& r : around) {
            // The profile's step turned by a quarter: a level band that runs inwards, dh = 0 and
            // dr = -1, looks along `axis`.
            const Vec3 normal = normalize3(dh * r - dr * axis);
            addVertex(mesh, origin + lower.height * axis + lower.radius * r, normal, lower.finish);
            // The upper vertices take the lower ring's finish too, so that no triangle mixes two
            // materials.
            addVertex(mesh, origin + upper.height * axis + upper.radius * r, normal, lower.finish);
        }
        for (int k = 1; k <= count; ++k) {
            const std::uint32_t e = base + 2 * (k - 1), f = base + 2 * (k % count);
            // Each triangle has its short edge on one of the rings. Where that ring has shrunk to
            // a point, the triangle would have no area and is left out.
            if (lower.radius > 1e-6) addTriangleIndices(mesh, e, f, f + 1);
            if (upper.radius > 1e-6) addTriangleIndices(mesh, e, f + 1, e + 1);
        }
    }
}

std::vector<LatheRing> scaledProfile(std::span<const LatheRing> rings, double size) {
    std::vector<LatheRing> scaled(rings.begin(), rings.end());
    for (LatheRing& ring : scaled) {
        ring.height *= size;
        ring.radius *= size;
    }
    return scaled;
}

namespace {

// Moves single indices, yet triangles stay whole: their three corners share a material, and a
// stable partition keeps them in order. `first` has to be the start of a triangle. If leaf, timber
// and leaf triangles follow from position 6, the timber moves to 6 and the result is 9, counted
// from the start of `indices`.
template <typename Belongs>
std::size_t partitionByMaterial(MeshBuilder& mesh, std::size_t first, Belongs belongsFirst) {
    const auto from = mesh.indices.begin() + static_cast<std::ptrdiff_t>(first);
    const auto boundary = std::stable_partition(from, mesh.indices.end(), [&](std::uint32_t index) {
        return belongsFirst(mesh.vertices[index].material);
    });
    return static_cast<std::size_t>(boundary - mesh.indices.begin());
}

}  // namespace

std::size_t partitionLowMaterialsFirst(MeshBuilder& mesh, std::size_t first) {
    return partitionByMaterial(mesh, first, [](float material) { return material < LeafCard; });
}

// Called with the position that partitionLowMaterialsFirst returned, it splits the leaves alone.
// It needs the plain numbers: Timber with Outdoors added is 13.26 and would pass for a near leaf.
std::size_t partitionMaterials12to15Last(MeshBuilder& mesh, std::size_t first) {
    return partitionByMaterial(mesh, first, [](float material) { return !isNearLeaf(material); });
}
