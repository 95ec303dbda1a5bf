// The great hand around the valley of the default world, baked while building (tools/bake_hand.cpp).
#include <cstring>
#include <ostream>
#include <stdexcept>

#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"

// Unpacks a header of three numbers, then the vertices, then the indices, and throws when the
// sizes do not agree. The vertices are copied as raw MeshVertex, so the baked data must have been
// written with the same layout.
MeshBuilder readFirmament(std::span<const std::byte> data) {
    struct Header {
        std::uint32_t magic, vertices, indices;
    } header;
    const auto demand = [](bool sound) {
        if (!sound) throw std::runtime_error("Damaged outer surface");
    };
    demand(data.size() >= sizeof header);
    std::memcpy(&header, data.data(), sizeof header);
    // The limits come before the byte sizes are worked out: 540000 indices make 2160000 bytes, far
    // from overflowing 32 bits. A multiple of 3 keeps the triangles whole.
    demand(header.magic == 0x50414C31 && header.vertices >= 4 && header.vertices <= 95000 &&
           header.indices >= 12 && header.indices <= 540000 && header.indices % 3 == 0);
    const std::size_t vertexBytes = sizeof(MeshVertex) * header.vertices, indexBytes = 4 * header.indices;
    // Must match to the byte, so that both copies below stay inside the data and nothing is left
    // over.
    demand(data.size() == sizeof header + vertexBytes + indexBytes);

    MeshBuilder mesh;
    mesh.vertices.resize(header.vertices);
    mesh.indices.resize(header.indices);
    std::memcpy(mesh.vertices.data(), data.data() + sizeof header, vertexBytes);
    std::memcpy(mesh.indices.data(), data.data() + sizeof header + vertexBytes, indexBytes);
    return mesh;
}

void loadFirmamentMesh(Renderer& renderer) {
    if (!isAuthoredWorld()) return;
    const std::span<const std::byte> data = embeddedData("DQ_PALM");
    if (data.empty()) throw std::runtime_error("No outer surface");
    GpuMesh& mesh = renderer.scene->meshes.firmament;
    const MeshBuilder hand = readFirmament(data);
    mesh = transferMesh(renderer, hand, 0);
    // The whole mesh counts as ground, with no other part behind it.
    mesh.ground = mesh.indexCount;
    runLog() << "firmament vertices=" << hand.vertices.size() << " triangles=" << mesh.indexCount / 3
             << " bytes=" << mesh.bytes << std::endl;
}
