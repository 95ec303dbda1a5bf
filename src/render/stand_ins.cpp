// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include <cmath>

#include "render/renderer.h"
#include "render/scene.h"
#include "render/study_checks.h"
#include "world/terrain/height_field.h"

void loadFirmamentMesh(Renderer&) {}
void checkStudyCoverage(Renderer&, const std::string&, const CameraPose&) {}

// ---- Tile streaming: a few plain tiles around the viewer, built at once
namespace {

constexpr int PlainSegments = 48, Step = 2;

MeshBuilder plainTile(const TileKey& key) {
    MeshBuilder mesh;
    const std::int64_t i0 = key.x * 96, j0 = key.z * 96;
    const auto height = [&](int column, int row) {
        return latticeHeight(i0 + column * Step, j0 + row * Step);
    };
    for (int row = 0; row <= PlainSegments; ++row) {
        for (int column = 0; column <= PlainSegments; ++column) {
            const double pitch = LatticePitch * Step;
            const Vec3 normal = normalize3({height(column - 1, row) - height(column + 1, row), 2 * pitch,
                                            height(column, row - 1) - height(column, row + 1)});
            addVertex(mesh, {column * pitch, height(column, row), row * pitch}, normal, 0x808080, 0);
        }
    }
    for (std::uint32_t row = 0; row < PlainSegments; ++row) {
        for (std::uint32_t column = 0; column < PlainSegments; ++column) {
            const std::uint32_t a = row * (PlainSegments + 1) + column, b = a + PlainSegments + 1;
            addTriangleIndices(mesh, a, b, a + 1);
            addTriangleIndices(mesh, a + 1, b, b + 1);
        }
    }
    return mesh;
}

}  // namespace

void startTileWorkers(Renderer&) {}

void streamTerrainTiles(Renderer& renderer, Vec3 position, Vec3) {
    StreamTables& stream = renderer.scene->stream;
    const auto x0 = static_cast<std::int64_t>(std::floor(position.x / TileSize));
    const auto z0 = static_cast<std::int64_t>(std::floor(position.z / TileSize));
    renderer.missingTiles = 0;
    for (std::int64_t z = z0 - 8; z <= z0 + 8; ++z) {
        for (std::int64_t x = x0 - 8; x <= x0 + 8; ++x) {
            const TileKey key{x, z, 1};
            if (stream.resident.count(key)) continue;
            stream.resident[key] = transferMesh(renderer, plainTile(key), PlainSegments);
            ++stream.changes;
        }
    }
    renderer.plannedTiles = renderer.residentTiles = static_cast<std::uint32_t>(stream.resident.size());
}
std::size_t pendingStreamJobs(const Renderer&) { return 0; }
bool detailedTileUnder(const Renderer&, Vec3) { return true; }
