/*
 * Pins down the numeric ground that the world is built on: noise, exact maths, curves, vectors and
 * mesh primitives. Many checks compare bits or exact counts rather than closeness, so a change of
 * rounding or of vertex layout fails here first. The noise tests share the global WorldSeed and
 * set it themselves, so they don't depend on the order in which they run. The mesh tests build
 * into a fresh MeshBuilder and read its vertices and indices directly.
 */
#include <gtest/gtest.h>

#include <bit>

#include "foundation/curve.h"
#include "foundation/maths.h"
#include "foundation/mesh.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"

namespace {

TEST(Noise, KnownValues) {
    WorldSeed = DefaultSeed;
    EXPECT_EQ(splitMix64(1), 0x5692161D100B05E5u);
    EXPECT_DOUBLE_EQ(hashToUnit(1), 0.33816660125739872);
    EXPECT_DOUBLE_EQ(hashToUnit(2), 0.85867646872065961);
    EXPECT_NEAR(sampleValueNoise2D(10.5, -20.25, 7, 6), 0.04685315445682, 1e-13);
    EXPECT_NEAR(sampleValueNoise2D(-100, 250, 382, 2), 0.37381845620804, 1e-13);
    EXPECT_NEAR(sampleValueNoise2D(100, 200, 50, 7), -0.868296837, 1e-9);
    // The edges run backwards here: 2 lies 0.8 of the way from 10 to 0, and 0.8 * 0.8 * (3 - 2 *
    // 0.8) is 0.896.
    EXPECT_DOUBLE_EQ(smoothStep(10, 0, 2), 0.896);
    // The noise repeats after 256 along x, for negative coordinates as well.
    EXPECT_DOUBLE_EQ(periodicByteNoise2D(-3.25 + 256, 7.5), periodicByteNoise2D(-3.25, 7.5));
}

TEST(Noise, RememberedCellsBelongToTheirSeed) {
    const auto sample = [](std::uint64_t seed) {
        WorldSeed = seed;
        return sampleValueNoise2D(100, 200, 50, 7);
    };
    // The two samples are taken from left to right, so the seed is 42 when the default comes back
    // below. A cell remembered without its seed would give the same value for both, or the wrong
    // one on return.
    const double first = sample(DefaultSeed), other = sample(42);
    EXPECT_NE(first, other);
    EXPECT_EQ(sample(DefaultSeed), first);
}

TEST(Maths, BatchesMatchSingleCallsToTheBit) {
    // The batch call writes through a bare pointer, so out needs its full size beforehand: 2001
    // values, for inputs from -20 to 22.6.
    std::vector<double> in, out(2001);
    for (int i = 0; i <= 2000; ++i) in.push_back(-20 + i * 0.0213);
    expExact(in.data(), out.data(), in.size());
    for (std::size_t i = 0; i < in.size(); ++i) ASSERT_EQ(out[i], expExact(in[i])) << in[i];
}

// Another version of SLEEF may round otherwise: then rocks move, and saves made before are refused.
TEST(Maths, KeepsItsLastBits) {
    // Folds the bits of 20000 results into one number that wraps at 2^64. Since 31 is odd,
    // multiplying by it loses nothing, so one changed last bit in a single result changes the sum.
    const auto sum = [](auto function) {
        std::uint64_t bits = 0;
        for (int i = 1; i <= 20000; ++i)
            bits = bits * 31 + std::bit_cast<std::uint64_t>(function(i * 0.00171));
        return bits;
    };
    EXPECT_EQ(sum([](double x) { return expExact(x - 20); }), 17198495677726342046u);
    EXPECT_EQ(sum([](double x) { return sinExact(x); }), 5670253596717921808u);
    EXPECT_EQ(sum([](double x) { return cosExact(x); }), 4552596799753852582u);
    // The arguments pass through three quadrants, and y changes sign while x is negative, where
    // the angle jumps from -Pi to Pi.
    EXPECT_EQ(sum([](double x) { return atan2Exact(x - 17, 3 - x / 5); }), 17705936729191634233u);
    EXPECT_EQ(sum([](double x) { return powExact(x, 1.7); }), 12665636820054868167u);
    EXPECT_EQ(sum([](double x) { return log2Exact(x); }), 3788294864883250661u);
}

TEST(Maths, ProductsAndSumsAreRoundedApart) {
    // A fused multiply-add would keep the product's tail: 2^-60 instead of 0.
    volatile double a = 1 + 0x1p-30, b = -(1 + 0x1p-29);
    // The exact square is 1 + 2^-29 + 2^-60. A double has no room for the last term beside the 1,
    // so rounding the product first leaves exactly zero. The volatile operands keep the compiler
    // from working this out in advance.
    EXPECT_EQ(a * a + b, 0);
}

TEST(Curve, PassesItsPointsAndNeverOvershoots) {
    // The level stretch from 1 to 4 next to the steep rise to 10 is where an ordinary cubic would
    // swing below or above its points. Outside the table the end values hold.
    const CurvePoint table[] = {{0, 1}, {1, 3}, {4, 3}, {5, 10}, {9, 2}};
    for (const CurvePoint& point : table) EXPECT_DOUBLE_EQ(interpMonotone(point.x, table), point.y);
    EXPECT_EQ(interpMonotone(-5, table), 1);
    EXPECT_EQ(interpMonotone(50, table), 2);
    EXPECT_EQ(interpMonotone(2.5, table), 3);
    double before = 3;
    // Between 3 and 10 the curve may stand still but not fall.
    for (double x = 4; x <= 5; x += 0.01) {
        const double y = interpMonotone(x, table);
        EXPECT_GE(y, before);
        before = y;
    }
}

TEST(Vector, NormalsHaveALengthFloor) {
    EXPECT_EQ(normalize3({0, 0, 0}), (Vec3{0, 0, 0}));
    // The length is not taken as less than 1e-6, so 1e-7 becomes 0.1 instead of 1. The same floor
    // turns a zero vector into zero rather than NaN.
    EXPECT_NEAR(normalize3({1e-7, 0, 0}).x, 0.1, 1e-15);
    EXPECT_EQ(ringDirection(0, 24), (Vec3{0, 0, 1}));
    EXPECT_EQ(ringDirection(3, 12), directionFromYaw(3 * 2 * Pi / 12));
}

// What each primitive appends, and whether its triangles wind with their normals.
TEST(Mesh, Primitives) {
    struct Case {
        const char* name;
        void (*build)(MeshBuilder&);
        std::size_t vertices, indices;
        // 1 if the corners wind so that their cross product points along the normals, -1 if it
        // points against them.
        double winding;
    };
    // The counts follow from how corners are shared. A box has six faces with four vertices and
    // two triangles each, hence 24 and 36. Flat shading repeats vertices at the edges, while
    // smooth shapes share them: the tube with five sides needs just two rings of five.
    const Case cases[] = {
        {"beam",
         [](MeshBuilder& m) {
             addBeam(m, {}, {0, 2, 0}, 0.1, {0, 1});
         },
         16, 24, 1},
        {"box",
         [](MeshBuilder& m) {
             addOrientedBox(m, {}, {1, 2, 3}, {0, 1}, 0.4);
         },
         24, 36, 1},
        {"slab with trims",
         [](MeshBuilder& m) {
             // Ten faces: the slab's six and four for the trims. At a depth of 0.6, in the next
             // case, the trims are left out and a plain box remains.
             addTrimmedRectSlab(m, {0, 4, 0, 2}, 1, 0.2, 0, true);
         },
         40, 60, 1},
        {"slab too narrow for trims",
         [](MeshBuilder& m) {
             addTrimmedRectSlab(m, {0, 4, 0, 0.6}, 1, 0.2, 0, true);
         },
         24, 36, 1},
        {"chamfered box",
         [](MeshBuilder& m) {
             // Eight sides with four vertices each and two caps with eight give 48. The sides take
             // 16 triangles and each cap 6, which makes 28 triangles or 84 indices.
             addChamferedBox(m, {{}, 1, 2, 0.3, 1, 0, {0, 1}}, Caps::Both);
         },
         48, 84, 1},
        {"faceted frustum",
         [](MeshBuilder& m) {
             addFacetedFrustum(m, {}, 1, 0.5, 2, 4, {0, 1});
         },
         40, 48, 1},
        {"cone on its tip",
         [](MeshBuilder& m) {
             // A radius of zero leaves one triangle a side instead of two, and no cap at the tip:
             // four sides and four cap triangles, with three vertices each.
             addFacetedFrustum(m, {}, 0, 0.5, 2, 4, {0, 1});
         },
         24, 24, 1},
        {"smooth frustum",
         [](MeshBuilder& m) {
             addSmoothFrustum(m, {}, 1, 0.5, 2, 6, {0, 1});
         },
         26, 72, 1},
        {"tube",
         [](MeshBuilder& m) {
             addTube(m, {}, {0, 3, 1}, 1, 0.5, 0, 5);
         },
         10, 30, 1},
        {"annulus",
         [](MeshBuilder& m) {
             addAnnulus(m, {}, 1, 0.5, 7, {0, 1});
         },
         28, 42, 1},
        {"torus",
         [](MeshBuilder& m) {
             // Four steps one way and three the other make 12 quads. The ring of four has its
             // first place repeated at the seam, so there are 5 * 3 vertices.
             addTorus(m, {}, {1, 0, 0}, {0, 0, 1}, 3, 1, 1, 4, 3, {0, 1});
         },
         15, 72, -1},
        {"cylinder on the lathe",
         [](MeshBuilder& m) {
             const LatheRing rings[] = {{0, 1, {0, 1}}, {2, 1, {0, 1}}};
             buildLathe(m, {}, rings, 8);
         },
         16, 48, 1},
        {"cone on the lathe",
         [](MeshBuilder& m) {
             // Two bands of eight triangles, as one edge of each band shrinks to a point. Each
             // band has its own two rings of eight, so the rim is not shared and keeps a sharp
             // edge.
             const LatheRing rings[] = {{0, 0, {0, 1}}, {0, 1, {0, 1}}, {2, 0, {0, 1}}};
             buildLathe(m, {}, rings, 8);
         },
         32, 48, 1},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        MeshBuilder mesh;
        c.build(mesh);
        EXPECT_EQ(mesh.vertices.size(), c.vertices);
        EXPECT_EQ(mesh.indices.size(), c.indices);
        const auto at = [](const MeshVertex& v) { return Vec3{v.x, v.y, v.z}; };
        for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
            const MeshVertex &p = mesh.vertices[mesh.indices[i]], &q = mesh.vertices[mesh.indices[i + 1]],
                             &r = mesh.vertices[mesh.indices[i + 2]];
            const Vec3 face = cross(at(q) - at(p), at(r) - at(p));
            const Vec3 normal = Vec3{p.nx, p.ny, p.nz} + Vec3{q.nx, q.ny, q.nz} + Vec3{r.nx, r.ny, r.nz};
            // Strictly more than zero, so a triangle without area fails as well as one that is
            // turned round.
            EXPECT_GT(c.winding * dot(face, normal), 0) << "triangle " << i / 3;
        }
    }
}

TEST(Mesh, Colours) {
    // Channels are clamped to 0 and 1 before packing: -1 becomes 00, and 0.5 becomes 80.
    EXPECT_EQ(packRgb(1, 0.5, -1), 0x00FF8000u);
    // 80 doubled is cut off at FF, while 40 and 20 become 80 and 40. The old top byte 12 doesn't
    // survive.
    EXPECT_EQ(scaleColourRGB(0x12804020, 2, 1), 0xFFFF8040u);
}

TEST(Mesh, FineLinesCarryTheirWidth) {
    MeshBuilder mesh;
    // The strip of 0.3 leaves the top byte of the colour at zero. The one of 0.047 stores its
    // width there in thousandths, and 47 is 2F.
    for (const double width : {0.3, 0.047}) addFlatStrip(mesh, {}, {1, 0, 0}, width, {0x102030, Metal});
    EXPECT_EQ(mesh.vertices.front().colour, 0x102030u);
    EXPECT_EQ(mesh.vertices.back().colour, 0x2F102030u);
}

TEST(Mesh, MaterialsFallIntoThreeRuns) {
    MeshBuilder mesh;
    for (const double material : {1.5, 13.0, 9.5, 2.0, 14.0})
        addFlatTriangle(mesh, {}, {1, 0, 0}, {0, 0, 1}, {0, material});
    // Both results are positions in the index list, not triangle numbers: two low materials end at
    // 6, and 9.5 alone ends at 9. The second call starts from the first one's result, so the low
    // run stays untouched. Within a run the triangles keep their order.
    const std::size_t middle = partitionLowMaterialsFirst(mesh, 0);
    const std::size_t last = partitionMaterials12to15Last(mesh, middle);
    EXPECT_EQ(middle, 6u);
    EXPECT_EQ(last, 9u);
    std::vector<float> order;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3)
        order.push_back(mesh.vertices[mesh.indices[i]].material);
    EXPECT_EQ(order, (std::vector<float>{1.5, 2, 9.5, 13, 14}));
}

}  // namespace
