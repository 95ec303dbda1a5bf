// The mesh kit: every mesh of the world, the hall and the moving things is built with these calls.
//
// Flat faces have vertices of their own and the normal of their first three corners, (b - a) x (c - a).
// Every call writes one material, so all corners of a triangle share it.
#pragma once

#include <array>
#include <cmath>
#include <cstdint>
#include <span>
#include <vector>

#include "foundation/materials.h"
#include "foundation/vector.h"

// The GPU's vertex, 32 bytes. `material`: see foundation/materials.h.
struct MeshVertex {
    float x, y, z;
    float nx, ny, nz;
    std::uint32_t colour;  // 0xAARRGGBB
    float material;

    friend bool operator==(const MeshVertex&, const MeshVertex&) = default;
};
static_assert(sizeof(MeshVertex) == 32);

// A bounded run of detail triangles of a terrain tile; filled by the tile builders only.
struct DetailRange {
    std::uint32_t first, count;  // positions in `indices`
    Vec3 centre;                 // of the run's bounding box, tile-local
    double radius;               // half its diagonal and a little more, metres
    std::uint8_t group;          // 0: leaves; 1: near leaves; simple pictures have further ones
};

// Drawn close by only.
inline bool isNearLeaf(float material) { return material >= FirstNearLeaf && material <= LastNearLeaf; }

struct MeshBuilder {
    std::vector<MeshVertex> vertices;
    std::vector<std::uint32_t> indices;  // a triangle list
    std::vector<DetailRange> ranges;
};

// The box around the vertices that were added.
struct VertexBounds {
    Vec3 low{1e9, 1e9, 1e9}, high{-1e9, -1e9, -1e9};

    void add(const MeshVertex& vertex);
    Vec3 centre() const { return (low + high) * 0.5; }
    Vec3 halfExtents() const { return (high - low) * 0.5; }
};

// What the mesh takes with 32-bit indices; budgets count this.
inline std::size_t builtBytes(const MeshBuilder& mesh) {
    return mesh.vertices.size() * sizeof(MeshVertex) + mesh.indices.size() * sizeof(std::uint32_t);
}

// Colours
std::uint32_t packRgb(double r, double g, double b);  // channels 0..1, the A byte stays 0
std::uint32_t scaleColourRGB(std::uint32_t colour, double factor, double alpha);

// What a face shows: a colour on one of the materials.
struct Finish {
    std::uint32_t colour;
    double material;
};

// Vertices and flat faces
std::uint32_t addVertex(MeshBuilder& mesh, Vec3 position, Vec3 normal, Finish finish);
void addTriangleIndices(MeshBuilder& mesh, std::uint32_t a, std::uint32_t b, std::uint32_t c);
// Fills a grid of vertices with faces. Its rows follow each other from `first` on; closed ones are rings.
// `reversed` shows the faces to the other side.
void joinRows(MeshBuilder& mesh, std::uint32_t first, int rows, int columns, bool closed,
              bool reversed = false);

void addQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, Finish finish);
void addFlatTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Finish finish);
// A sprite from a to b with half-offset h; its normals hold corner codes.
void addBillboardQuad(MeshBuilder& mesh, Vec3 a, Vec3 b, Vec3 h, std::uint32_t colour, double alpha,
                      double material);

// Plans
struct Rect {
    double x0, x1, z0, z1;
};
constexpr bool contains(const Rect& rect, double x, double z, double margin = 0) {
    return rect.x0 - margin <= x && x <= rect.x1 + margin && rect.z0 - margin <= z && z <= rect.z1 + margin;
}
// The middle of a plan at a height, and half its sides.
constexpr Vec3 middleOf(Rect plan, double height) {
    return {(plan.x0 + plan.x1) / 2, height, (plan.z0 + plan.z1) / 2};
}
constexpr Vec3 halfOf(Rect plan, double height = 0) {
    return {(plan.x1 - plan.x0) / 2, height, (plan.z1 - plan.z0) / 2};
}

// Cuts the way from p to q into even pieces of at most `longest` metres.
template <class Add>
void forEachPiece(Vec3 p, Vec3 q, double longest, const Add& add) {
    const double count = std::ceil(vectorLength(q - p) / longest);
    for (int i = 0; i < count; ++i) add(p + i / count * (q - p), p + (i + 1) / count * (q - p));
}

// Boxes, beams and strips
void addBeam(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, Finish finish);
void addBeamEnd(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, Finish finish);  // the face at q
// A beam that is closed where its ends show, for what is seen close by.
enum class Ends { Open, Far, Both };
void addTimber(MeshBuilder& mesh, Vec3 from, Vec3 to, double halfWidth, Finish finish, Ends closed);
void addOrientedBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, Finish finish, double yaw = 0);
void addRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, Finish finish);
void addTrimmedRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, std::uint32_t colour,
                        bool trim);
void addFlatStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, Finish finish);
void addStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, Finish finish, Vec3 facing);
// An upright octagonal block that stands on `base`. `corner` is cut off, `flare` widens the top.
struct ChamferedBox {
    Vec3 base;
    double halfX, halfZ, corner, height, flare;
    Finish finish;
};
enum class Caps { None, Top, Bottom, Both };
void addChamferedBox(MeshBuilder& mesh, const ChamferedBox& box, Caps caps = Caps::Top);

// Round shapes
void addFacetedFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                       int count, Finish finish, double zScale = 1);
void addSmoothFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                      int count, Finish finish);
void addTube(MeshBuilder& mesh, Vec3 p, Vec3 q, double r0, double r1, std::uint32_t colour, int sides);
void addAnnulus(MeshBuilder& mesh, Vec3 centre, double innerRadius, double width, int count, Finish finish);
// Winds against its normals.
void addTorus(MeshBuilder& mesh, Vec3 centre, Vec3 u, Vec3 v, double ringRadius, double radialRadius,
              double axialRadius, int count, int sides, Finish finish);

// A ring of a turned profile; its finish belongs to the band that starts here.
struct LatheRing {
    double height, radius;
    Finish finish;
};
// The first side looks along `radial`.
void buildLathe(MeshBuilder& mesh, Vec3 origin, std::span<const LatheRing> rings, int count,
                Vec3 axis = WorldUp, Vec3 radial = {0, 0, 1});
std::vector<LatheRing> scaledProfile(std::span<const LatheRing> rings, double size);

// Stable reorderings of the indices from position `first` on; both return the start of the second group.
std::size_t partitionLowMaterialsFirst(MeshBuilder& mesh, std::size_t first);    // the rest | leaves
std::size_t partitionMaterials12to15Last(MeshBuilder& mesh, std::size_t first);  // the rest | near leaves
