// The mesh kit: every mesh of the world, the hall and the moving things is built with these calls.
//
// Flat faces have vertices of their own and the normal of their first three corners, (b - a) x (c - a).
// Every call writes one material, so all corners of a triangle share it.
#pragma once

#include <array>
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
    std::uint8_t group;          // 0: leaves; 1: leaves that are drawn close by only
};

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

// Vertices and flat faces
std::uint32_t addVertex(MeshBuilder& mesh, Vec3 position, Vec3 normal, std::uint32_t colour, double material);
void addTriangleIndices(MeshBuilder& mesh, std::uint32_t a, std::uint32_t b, std::uint32_t c);
void addQuad(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, Vec3 p3, std::uint32_t colour, double material);
void addFlatTriangle(MeshBuilder& mesh, Vec3 p0, Vec3 p1, Vec3 p2, std::uint32_t colour, double material);
// A sprite from a to b with half-offset h; its normals hold corner codes.
void addBillboardQuad(MeshBuilder& mesh, Vec3 a, Vec3 b, Vec3 h, std::uint32_t colour, double alpha,
                      double material);

// Boxes, beams and strips
struct Rect {
    double x0, x1, z0, z1;
};
constexpr bool contains(const Rect& rect, double x, double z, double margin = 0) {
    return rect.x0 - margin <= x && x <= rect.x1 + margin && rect.z0 - margin <= z && z <= rect.z1 + margin;
}
void addBeam(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, std::uint32_t colour, double material);
void addBeamEnd(MeshBuilder& mesh, Vec3 p, Vec3 q, double halfWidth, std::uint32_t colour,
                double material);  // closes the beam at q
void addOrientedBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, std::uint32_t colour, double yaw,
                    double material);
void addRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, std::uint32_t colour,
                 double material);
void addTrimmedRectSlab(MeshBuilder& mesh, Rect rect, double top, double thickness, std::uint32_t colour,
                        bool trim);
void addFlatStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, std::uint32_t colour, double material);
void addStrip(MeshBuilder& mesh, Vec3 p, Vec3 q, double width, std::uint32_t colour, double material,
              Vec3 facing);
// An upright octagonal prism from centre.y up to centre.y + height; half.y is not read.
// `r` cuts the corners, `flare` widens the top.
void addChamferedBox(MeshBuilder& mesh, Vec3 centre, Vec3 half, double r, double height, double flare,
                     std::uint32_t colour, double material, bool capTop, bool capBottom);

// Round shapes
void addFacetedFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                       std::uint32_t colour, int count, double material, double zScale = 1);
void addSmoothFrustum(MeshBuilder& mesh, Vec3 base, double bottomRadius, double topRadius, double height,
                      std::uint32_t colour, int count, double material);
void addTube(MeshBuilder& mesh, Vec3 p, Vec3 q, double r0, double r1, std::uint32_t colour, int sides);
void addAnnulus(MeshBuilder& mesh, Vec3 centre, double innerRadius, double width, std::uint32_t colour,
                int count, double material);
// Winds against its normals.
void addTorus(MeshBuilder& mesh, Vec3 centre, Vec3 u, Vec3 v, double ringRadius, double radialRadius,
              double axialRadius, int count, int sides, std::uint32_t colour, double material);

// A ring of a turned profile; colour and material belong to the band that starts here.
struct LatheRing {
    double height, radius;
    std::uint32_t colour;
    double material;
};
void buildLathe(MeshBuilder& mesh, Vec3 origin, std::span<const LatheRing> rings, int count,
                Vec3 axis = WorldUp, Vec3 radial = {1, 0, 0});

// Stable reorderings of the indices from position `first` on; both return the start of the second group.
std::size_t partitionLowMaterialsFirst(MeshBuilder& mesh, std::size_t first);    // the rest | leaves
std::size_t partitionMaterials12to15Last(MeshBuilder& mesh, std::size_t first);  // the rest | near leaves
