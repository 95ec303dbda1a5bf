/*
 * Turns a mesh built in memory into buffers on the graphics card and works out what culling and
 * partial drawing need. transferMesh checks the indices, makes both buffers and measures the box;
 * for meshes with sections it then calls findSections and, after it, measureReduction, which
 * relies on the ground count found there. The section counts are read off the order of the
 * indices, so they hold only if the builder delivered the triangles sorted by section.
 * transferWhole skips all that and declares the whole mesh to be one section.
 */
#include "render/gpu_mesh.h"

#include <algorithm>
#include <cassert>
#include <stdexcept>

#include "diagnostics/guard/resource_guard.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "render/shared_indices.h"

namespace {

// The sections of a world mesh, by the materials of their triangles.
bool isFlowing(float material) { return material >= RiverWater && material <= StreamWater; }
bool isBlended(float material) { return material == FallingWater || material == FlyingFoam; }

// With 65535 vertices the highest index is 65534, so 0xFFFF, which graphics interfaces can take
// for a strip cut, doesn't occur.
constexpr std::size_t MostNarrowVertices = 65535;

// Checks every index before any buffer is made, and narrows them where 16 bits are enough.
void checkIndices(Renderer& renderer, const MeshBuilder& mesh, std::vector<std::uint16_t>* narrow) {
    if (narrow) narrow->resize(mesh.indices.size());
    for (std::size_t i = 0; i < mesh.indices.size(); ++i) {
        if (mesh.indices[i] >= mesh.vertices.size()) {
            stopForGuard(*renderer.guard, "Invalid mesh index before transfer.");
        }
        // Nothing is lost here: the caller asks for narrow indices only up to 65535 vertices, and
        // the index has just been compared with their number.
        if (narrow) (*narrow)[i] = static_cast<std::uint16_t>(mesh.indices[i]);
    }
}

// The builders deliver the triangles in the order in which the sections are drawn.
[[maybe_unused]] bool orderedBySection(const MeshBuilder& mesh) {
    const auto section = [&](std::uint32_t index) {
        const float m = mesh.vertices[index].material;
        if (m == TileGround) return 0;
        if (isFlowing(m)) return 1;
        if (isBlended(m)) return 2;
        // The tests go from special to general: trunks are whatever lies below LeafCard and wasn't
        // ground or water. Near leaves get the highest number because they must stand last.
        if (m < LeafCard) return 3;
        return isNearLeaf(m) ? 5 : 4;
    };
    // Only section numbers are compared, so triangles may stand in any order within a section.
    return std::is_sorted(mesh.indices.begin(), mesh.indices.end(),
                          [&](std::uint32_t a, std::uint32_t b) { return section(a) < section(b); });
}

void findSections(GpuMesh& gpu, const MeshBuilder& mesh) {
    assert(orderedBySection(mesh));
    const auto material = [&](std::uint32_t index) { return mesh.vertices[index].material; };
    auto start = mesh.indices.begin();
    const auto section = [&](auto belongs) {
        // A binary search from the end of the previous section: it needs all matching indices to
        // come first. With 600 ground and 30 water indices, start moves from 0 to 600 and then to
        // 630.
        const auto end = std::partition_point(start, mesh.indices.end(),
                                              [&](std::uint32_t index) { return belongs(material(index)); });
        const auto count = static_cast<std::uint32_t>(end - start);
        start = end;
        return count;
    };
    gpu.ground = section([](float m) { return m == TileGround; });
    gpu.water = section(isFlowing);
    gpu.blended = section(isBlended);
    // The count is dropped, as GpuMesh::trunks() derives it from the others; the call only moves
    // start on to the leaves.
    section([](float m) { return m < LeafCard; });
    const auto leaves = start;
    // Counts to the end of the mesh, so the near leaves are part of this number as well.
    gpu.leaves = static_cast<std::uint32_t>(mesh.indices.end() - leaves);
    // Steps over the leaves that are drawn at any distance, which leaves start at the first near
    // one.
    section([](float m) { return !isNearLeaf(m); });
    gpu.nearLeaves = static_cast<std::uint32_t>(mesh.indices.end() - start);
    // The cuts are made by single indices, so a triangle whose corners have materials of different
    // sections would show here as a count that three doesn't divide.
    for (const std::uint32_t count : {gpu.ground, gpu.water, gpu.blended, gpu.leaves}) {
        if (count % 3 != 0) throw std::runtime_error("Partial triangle in stream table");
    }
    if (gpu.nearLeaves == 0) return;
    VertexBounds box;
    // Vertices shared by triangles are added repeatedly, which doesn't change a box.
    for (; start != mesh.indices.end(); ++start) box.add(mesh.vertices[*start]);
    gpu.nearLeafCentre = box.centre();
    gpu.nearLeafRadius = vectorLength(box.halfExtents()) + 1;
}

// Only tiles that carry their whole grid can be drawn with a shared table.
void measureReduction(GpuMesh& gpu, const MeshBuilder& mesh, bool forCoarseGround) {
    const int s = gpu.segments;
    // A whole grid has two triangles, six indices, for each cell: 13824 for 48 segments and 55296
    // for 96. A tile with other ground keeps the errors of 1e9 from the header, which rule the
    // reduced tables out.
    if ((s != 48 && s != 96) || gpu.ground != static_cast<std::uint32_t>(s * s * 6)) return;
    // The shared tables address the grid's corners, 49 x 49 = 2401 for 48 segments, so these must
    // exist before a table is applied to the vertices.
    if (mesh.vertices.size() < static_cast<std::size_t>(s + 1) * (s + 1)) return;
    const auto error = [&](SharedTable table) {
        return maxStreamReconstructionError(sharedTileIndexTables()[table], mesh.vertices);
    };
    gpu.errorBy2 = error(s == 96 ? By2Of96 : By2Of48);
    if (s == 96) gpu.errorBy4 = error(By4Of96);
    if (!forCoarseGround) return;
    if (s == 48) gpu.errorBy4 = error(By4Of48);
    if (s == 96) gpu.errorBy8 = error(By8Of96);
}

}  // namespace

std::uint32_t gpuBytes(const MeshBuilder& mesh) {
    // Must use the same limit as transferMesh, or the size foretold would differ from the one in
    // GpuMesh::bytes.
    const std::size_t indexSize = mesh.vertices.size() <= MostNarrowVertices ? 2 : 4;
    return static_cast<std::uint32_t>(mesh.vertices.size() * sizeof(MeshVertex) +
                                      mesh.indices.size() * indexSize);
}

GpuMesh transferMesh(Renderer& renderer, const MeshBuilder& mesh, int segments,
                     std::vector<std::uint16_t>* later) {
    GpuMesh gpu;
    gpu.wideIndices = mesh.vertices.size() > MostNarrowVertices;
    // The scene's vector is scratch space that the next transfer overwrites. A caller that fills
    // the buffers afterwards therefore needs one of its own, which must last until then.
    std::vector<std::uint16_t>& narrow = later ? *later : renderer.scene->narrowIndices;
    checkIndices(renderer, mesh, gpu.wideIndices ? nullptr : &narrow);

    const std::size_t vertexBytes = mesh.vertices.size() * sizeof(MeshVertex);
    const std::size_t indexBytes = mesh.indices.size() * (gpu.wideIndices ? 4 : 2);
    const void* indexData = gpu.wideIndices ? static_cast<const void*>(mesh.indices.data()) : narrow.data();
    gpu.vertices =
        renderer.gpu->createBuffer(BufferUse::Vertices, vertexBytes, later ? nullptr : mesh.vertices.data());
    gpu.indices = renderer.gpu->createBuffer(BufferUse::Indices, indexBytes, later ? nullptr : indexData);
    gpu.indexCount = static_cast<std::uint32_t>(mesh.indices.size());
    gpu.bytes = static_cast<std::uint32_t>(vertexBytes + indexBytes);
    gpu.segments = segments;
    if (gpu.wideIndices) {
        ++renderer.counters.wideMeshes;
    } else {
        ++renderer.counters.narrowMeshes;
        // Two bytes saved for each index: a mesh with 3000 of them adds 6000.
        renderer.counters.indexBytesSaved += 2 * gpu.indexCount;
    }

    VertexBounds box;
    // The height starts inverted, so that the first vertex sets both its ends, while the sides
    // start at the full square and can only grow.
    if (segments > 1) box = {{0, 1e7, 0}, {256, -1e7, 256}};  // a tile's square
    for (const MeshVertex& vertex : mesh.vertices) box.add(vertex);
    gpu.centre = box.centre();
    gpu.halfExtents = box.halfExtents();
    // Half the box's diagonal and a margin of 25: a flat tile has half extents of 128, 0 and 128,
    // which gives about 181 + 25 = 206.
    gpu.radius = vectorLength(gpu.halfExtents) + 25;
    if (segments == 0) return gpu;

    findSections(gpu, mesh);
    measureReduction(gpu, mesh, renderer.picture.coarseGround);
    gpu.ranges = mesh.ranges;
    // Without runs, minmax_element would return the end of the list, which must not be
    // dereferenced below.
    if (gpu.ranges.empty()) return gpu;
    const auto [thickest, thinnest] = std::minmax_element(
        gpu.ranges.begin(), gpu.ranges.end(),
        [](const DetailRange& a, const DetailRange& b) { return thinness(a) < thinness(b); });
    gpu.thickestLeaves = thinness(*thickest);
    gpu.thinned = thinness(*thinnest) > 0;
    return gpu;
}

GpuMesh transferWhole(Renderer& renderer, MeshBuilder& mesh) {
    std::vector<SizedRun> solids;
    // Sorting reorders the mesh's indices, so it has to come before the transfer that copies them.
    if (renderer.picture.simplified) solids = sortBySize(mesh, 0, mesh.indices.size());
    GpuMesh gpu = transferMesh(renderer, mesh, 0);
    gpu.solids = std::move(solids);
    // With 0 segments findSections didn't run. Counting everything as ground makes trunkStart()
    // equal to indexCount and trunks() 0.
    gpu.ground = gpu.indexCount;
    return gpu;
}
