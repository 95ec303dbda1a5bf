// What never changes during a run: the hall, the ghat and the mooring sites.
#include <ostream>
#include <string>

#include "diagnostics/guard/resource_guard.h"
#include "foundation/run_log.h"
#include "foundation/seed.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "vimana/hall.h"
#include "vimana/house_light.h"
#include "world/layout/sites.h"
#include "world/places/site_meshes.h"

namespace {

// 4 MiB for one detail level of the ghat and 6 MiB for one detail level of one site, whose bells
// count towards it.
constexpr std::size_t GhatBudget = 0x400000, SiteBudget = 0x600000;  // bytes

// A mesh of exactly the budget passes. One byte more goes to the guard, with the reason and both
// figures in the message.
void checkBudget(Renderer& renderer, std::size_t bytes, std::size_t budget, const std::string& reason) {
    if (bytes <= budget) return;
    const std::string figures = std::to_string(bytes) + " of " + std::to_string(budget) + " bytes.";
    stopForGuard(*renderer.guard, (reason + ' ' + figures).c_str());
}

void sendTables(Renderer& renderer) {
    for (int i = 0; i < SharedTableCount; ++i) {
        const std::vector<std::uint16_t>& indices = sharedTileIndexTables()[i].indices;
        // The indices are 16 bits wide, hence two bytes for each. The number of indices is kept
        // beside the buffer, and the streaming reckons the tables' bytes from it.
        renderer.scene->meshes.tables[i] = {
            renderer.gpu->createBuffer(BufferUse::Indices, indices.size() * 2, indices.data()),
            static_cast<std::uint32_t>(indices.size())};
    }
}

void sendHall(Renderer& renderer) {
    Scene& scene = *renderer.scene;
    MeshBuilder hull, access;
    buildVimanaMesh(hull);
    // Must name the same state of the exits as the access mesh built on the next line, so that the
    // scene knows what the mesh on the card stands for.
    scene.accessSupport = AllExitsOpen;
    buildVimanaAccess(access, AllExitsOpen);
    const std::size_t bytes = builtBytes(hull) + builtBytes(access);
    runLog() << "vimana triangles=" << (hull.indices.size() + access.indices.size()) / 3 << " bytes=" << bytes
             << " deck=" << MainDeck << " eye=" << HelmEye.y << std::endl;
    checkBudget(renderer, bytes, HallBudget, "Vimana mesh exceeds budget.");

    // Takes the finished hull from memory, so it has to come after buildVimanaMesh.
    const HouseLightVolume light = loadHouseLightVolume(hull);
    TextureShape shape{HouseLightVolume::Width, HouseLightVolume::Height};
    shape.depth = HouseLightVolume::Depth;
    shape.kind = TextureKind::Volume;
    scene.fields.houseLamp = renderer.gpu->createTexture(shape, light.texels.data());

    scene.meshes.hull = transferWhole(renderer, hull);
    scene.meshes.access = transferWhole(renderer, access);
}

void sendGhat(Renderer& renderer) {
    // The flag also serves as the array index: the far mesh lies at 0, the near one at 1.
    for (const bool near : {false, true}) {
        MeshBuilder mesh;
        buildReedBendMesh(mesh, near);
        const std::size_t bytes = builtBytes(mesh);
        runLog() << "ghat detail=" << near << " triangles=" << mesh.indices.size() / 3 << " bytes=" << bytes
                 << std::endl;
        checkBudget(renderer, bytes, GhatBudget, "Reed Bend exceeds budget.");
        renderer.scene->meshes.reedBend[near] = transferWhole(renderer, mesh);
    }
}

void buildRainHouse(MeshBuilder& mesh, bool near) {
    buildRaisedWalkMesh(mesh, near);
    buildMooringBerthFloor(mesh, near);
    buildRainHouseHallFrame(mesh, near);
    addRainHouseHallFurnishings(mesh, near);
    buildMooringRails(mesh, near);
    plantRainHouseGarden(mesh, near);
}

void sendSite(Renderer& renderer, int site, bool near) {
    StaticMeshes& meshes = renderer.scene->meshes;
    const bool authored = isAuthoredWorld();
    MeshBuilder mesh;
    BellMeshes bells;
    // The bells are collected for the near mesh alone. The far one passes null and leaves `bells`
    // empty.
    if (authored) buildSiteBellFrame(mesh, site, near, near ? &bells : nullptr);
    if (site == RainHouse) {
        if (authored && near) addMapTable(mesh);
        buildRainHouse(mesh, near);
    } else {
        site == WindSteps ? buildWindStepsSite(mesh, near) : buildFoldCampSite(mesh, near);
        placeSitePlants(mesh, site, near);
    }
    std::size_t bytes = builtBytes(mesh);
    if (authored && near) {
        // Two meshes for a site, clapper then rope: site 1 has them at 2 and 3. They stay apart
        // from the site's mesh, so their bytes are added to its sum here.
        meshes.bells[2 * site] = transferMesh(renderer, bells.clapper, 0);
        meshes.bells[2 * site + 1] = transferMesh(renderer, bells.rope, 0);
        bytes += meshes.bells[2 * site].bytes + meshes.bells[2 * site + 1].bytes;
    }
    std::vector<SizedRun> solids;
    // Has to come before the transfer: it reorders and changes the mesh, and the runs it returns
    // count positions in the new order of indices.
    if (renderer.picture.simplified) solids = simplify(mesh, 1);
    // Far and near lie side by side, so site 2 has its far mesh at 4 and its near one at 5. The
    // reference lets the runs be attached to the stored mesh.
    GpuMesh& gpu = meshes.sites[2 * site + near] = transferMesh(renderer, mesh, 1);
    gpu.solids = std::move(solids);
    runLog() << "mooring site=" << site << " near=" << near << " triangles=" << mesh.indices.size() / 3
             << " bytes=" << bytes << " canopy=" << gpu.leaves / 3 << " blades=" << gpu.nearLeaves / 3
             << std::endl;
    checkBudget(renderer, bytes, SiteBudget,
                "Mooring mesh exceeds budget. " + std::string(SiteAnchorTable[site].name) + ':');
}

}  // namespace

// The tile workers start last, when the shared index tables and the fixed meshes are in place. The
// streaming counts the bytes of those meshes against the same limit as its tiles.
void buildStaticWorldMeshes(Renderer& renderer) {
    buildWorldMaps(renderer);
    loadFirmamentMesh(renderer);
    sendTables(renderer);
    sendHall(renderer);
    if (isAuthoredWorld()) sendGhat(renderer);
    for (int site = 0; site < siteCount(); ++site) {
        for (const bool near : {false, true}) sendSite(renderer, site, near);
    }
    startTileWorkers(renderer);
}
