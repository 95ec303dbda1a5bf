// The land follows the viewer: what is missing is asked of the tile workers, nearest first, and what they
// have finished moves to the graphics card, a bounded number of bytes a frame.
#include <algorithm>
#include <limits>
#include <utility>
#include <vector>

#include "diagnostics/guard/resource_guard.h"
#include "platform/system.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "world/layout/grid.h"
#include "world/water/tile_water.h"

namespace {

constexpr double PlanInterval = 0.13;       // seconds
constexpr std::uint32_t MostInstalls = 10;  // a frame
// 8 MiB, held against the size the worker reports for one finished tile.
constexpr std::size_t MostTileBytes = 0x800000;
constexpr double FadeTime = 0.7;  // seconds

// Of all meshes that are not tiles.
std::uint64_t rendererGpuBytes(const Renderer& renderer) {
    const StaticMeshes& meshes = renderer.scene->meshes;
    std::uint64_t bytes = renderer.scene->moving.bytes;
    for (const GpuMesh* mesh : {&meshes.firmament, &meshes.hull, &meshes.access}) bytes += mesh->bytes;
    for (const GpuMesh& mesh : meshes.reedBend) bytes += mesh.bytes;
    for (const GpuMesh& mesh : meshes.sites) bytes += mesh.bytes;
    for (const GpuMesh& mesh : meshes.bells) bytes += mesh.bytes;
    for (const StaticMeshes::Shared& table : meshes.tables) bytes += 2 * table.count;
    return bytes;
}

// The resident bytes include meshes that are fading out. A staged tile counts in full from the
// start, however little of it has been sent.
std::uint64_t allMeshBytes(const Renderer& renderer) {
    const StreamTables& stream = renderer.scene->stream;
    return rendererGpuBytes(renderer) + stream.residentBytes +
           (stream.staged ? stream.staged->mesh.bytes : 0);
}

// The detail must match too: a tile built with 24 segments is of no use once the plan wants 12.
bool isPlanned(const StreamTables& stream, const TileRequest& request) {
    const auto planned = stream.plan.find(request.key);
    return planned != stream.plan.end() && planned->second == request.segments;
}

// Until the draw set knows a tile, blocks are drawn whole and finer tiles wait unseen.
TileDrawState drawStateOf(const StreamTables& stream, const TileKey& key) {
    const auto entry = stream.drawSet.find(key);
    return entry != stream.drawSet.end() ? entry->second : TileDrawState{.drawn = key.level > 1};
}

// In simple pictures a far tile covers a few pixels, however detailed its place is.
void coarsenFarTiles(TilePlan& plan, Vec3 viewer) {
    constexpr double far = 3500;
    for (auto& [key, segments] : plan) {
        if (key.level == 1 && segments == 24 && horizontalLength(key.centre() - viewer) > far) segments = 12;
    }
}

// Plans anew when the viewer has moved. True when there are tiles to ask for.
bool streamingFocusChanged(Renderer& renderer, Vec3 position, Vec3 velocity, double now) {
    StreamTables& stream = renderer.scene->stream;
    // Has to be read before the next line overwrites the time of the last check.
    const bool forced = renderer.lastPlanCheck < 0 || stream.plan.empty();
    renderer.lastPlanCheck = now;
    const auto samePlace = [](Vec3 a, Vec3 b) { return a.x == b.x && a.z == b.z; };
    if (forced || !samePlace(position, stream.position) || !samePlace(velocity, stream.velocity)) {
        stream.position = position;
        stream.velocity = velocity;
        TilePlan plan = planTileRequests(position, velocity);
        // Before the comparison, because the stored plan has been coarsened as well. The other way
        // round, the two would differ although nothing had changed.
        if (renderer.picture.simplified) coarsenFarTiles(plan, position);
        if (forced || plan != stream.plan) {
            stream.plan = std::move(plan);
            stream.settled = false;
        }
    }
    return !stream.settled || renderer.missingTiles != 0 || stream.staged || pendingStreamJobs(renderer) != 0;
}

// Its pixels pass to what takes its place. A tile that is replaced again while it fades drops the oldest
// mesh.
void letFade(StreamTables& stream, const TileKey& key, GpuMesh&& mesh) {
    GpuMesh& leaving = stream.leaving[key];
    stream.residentBytes -= leaving.bytes;
    leaving = std::move(mesh);
    leaving.share = 0;
}

void dropLeaving(StreamTables& stream, const TileKey& key) {
    const auto found = stream.leaving.find(key);
    if (found == stream.leaving.end()) return;
    stream.residentBytes -= found->second.bytes;
    stream.leaving.erase(found);
}

void listResidentTiles(StreamTables& stream) {
    // The list holds pointers into the map, which survive insertions but not the removal of their
    // tile. Removals raise `changes`, so the list is made anew before advanceFades follows a
    // pointer.
    if (stream.listedChanges == stream.changes) return;
    stream.listedChanges = stream.changes;
    stream.listed.clear();
    for (auto& tile : stream.resident) stream.listed.push_back(&tile);
}

void advanceFades(StreamTables& stream, double dt) {
    stream.fadingFor = std::max(stream.fadingFor - dt, 0.0);
    // A frame of 0.07 s moves a fade on by a tenth. New tiles stop at 1 and stay; leaving ones are
    // erased there and give back their bytes.
    const double step = dt / FadeTime;
    for (auto* tile : stream.listed) tile->second.share = std::min(tile->second.share + step, 1.0);
    for (auto tile = stream.leaving.begin(); tile != stream.leaving.end();) {
        GpuMesh& mesh = tile->second;
        mesh.share += step;
        if (mesh.share < 1) {
            ++tile;
            continue;
        }
        stream.residentBytes -= mesh.bytes;
        tile = stream.leaving.erase(tile);
    }
}

// Shows what the draw set says, and lets go of what is neither wanted nor shown.
void applyDrawSet(Renderer& renderer) {
    StreamTables& stream = renderer.scene->stream;
    for (auto tile = stream.resident.begin(); tile != stream.resident.end();) {
        auto& [key, mesh] = *tile;
        // Wanted by the plan or shown by the draw set: either keeps a tile. While a new plan
        // loads, the tiles of the old draw set thus go on covering the land.
        if (!stream.plan.contains(key) && !stream.drawSet.contains(key)) {
            // A visible tile hands its mesh over to the fade and its bytes stay counted. An unseen
            // one can go at once.
            if (mesh.draw.drawn)
                letFade(stream, key, std::move(mesh));
            else
                stream.residentBytes -= mesh.bytes;
            tile = stream.resident.erase(tile);
            ++renderer.counters.evictions;
            ++stream.changes;
            continue;
        }
        if (const TileDrawState draw = drawStateOf(stream, key); draw != mesh.draw) {
            // From here the tile fades between its own two draw states, so a mesh still leaving
            // from an earlier replacement is let go.
            dropLeaving(stream, key);
            mesh.before = std::exchange(mesh.draw, draw);
            mesh.share = 0;
            // Holds back the next draw set for as long as this fade lasts.
            stream.fadingFor = FadeTime;
            ++stream.changes;
        }
        ++tile;
    }
}

// Tiles of 256 m come before all blocks, the nearest first.
double tileRequestPriority(Vec3 point, const TileRequest& request) {
    // A block right at the point gets 12000, as much as a tile 12 km away; a tile at 3 km gets
    // 3000 and goes first.
    return horizontalLength(request.key.centre() - point) + (request.key.level > 1 ? 12000 : 0);
}

void requestMissingTiles(Renderer& renderer, Vec3 ahead) {
    StreamTables& stream = renderer.scene->stream;
    renderer.missingTiles = 0;
    bool allNear = true;
    std::vector<std::pair<double, TileRequest>> requests;  // by priority
    for (const auto& [key, segments] : stream.plan) {
        const auto resident = stream.resident.find(key);
        const bool absent = resident == stream.resident.end();
        // A tile with the wrong detail counts as missing too, but does not clear `allNear`: it can
        // be shown until its replacement comes.
        if (!absent && resident->second.segments == segments) continue;
        ++renderer.missingTiles;
        if (absent && key.level <= 1) allNear = false;
        const TileRequest request{key, segments};
        // The staged tile is already built and on its way, so it counts as missing but is not
        // asked for again.
        if (!stream.staged || stream.staged->tile.request != request) {
            requests.emplace_back(tileRequestPriority(ahead, request), request);
        }
    }
    if (!stream.settled) {
        // The draw set changes when the plan's tiles of levels 0 and 1 are all resident and no
        // earlier change is fading. Switching sooner would show gaps or cut a fade short.
        const bool ready = allNear && stream.fadingFor <= 0;
        if (ready) {
            stream.drawSet = buildTileDrawSet(stream.plan);
            ++renderer.counters.plans;
        }
        // Runs with the old draw set as well: tiles that neither it nor the new plan holds make
        // room while the rest load.
        applyDrawSet(renderer);
        stream.settled = ready;
    }

    // Stable, so requests at the same distance keep the order of the plan.
    std::stable_sort(requests.begin(), requests.end(),
                     [](const auto& a, const auto& b) { return a.first < b.first; });
    std::vector<TileRequest> nearestFirst;
    for (const auto& [priority, request] : requests) nearestFirst.push_back(request);
    // Hands over the complete list each time, so that the queue can be matched with the present
    // plan and order.
    purgeStreamingQueue(stream.pool, nearestFirst);
}

void replaceStreamTableEntry(Renderer& renderer, const TileKey& key, GpuMesh&& mesh) {
    StreamTables& stream = renderer.scene->stream;
    mesh.draw = drawStateOf(stream, key);
    // Makes an empty entry when the tile is new; its 0 bytes tell it from a replacement below.
    GpuMesh& resident = stream.resident[key];
    stream.residentBytes += mesh.bytes;
    // The old mesh is in the middle of a change of draw state and has nothing leaving beside it.
    // The new mesh then takes over that fade: at a share of 0.4 it goes on from 0.4 instead of
    // starting again.
    const bool changesPlace = resident.share < 1 && !stream.leaving.contains(key);
    if (resident.bytes == 0 || !resident.draw.drawn || changesPlace) {
        // Nothing was seen of it, or it fades with the draw set and goes on where the old mesh was.
        stream.residentBytes -= resident.bytes;
        mesh.before = resident.before;
        mesh.share = resident.bytes == 0 ? 0 : resident.share;
    } else {
        // Before the assignment below, which would otherwise overwrite the mesh that is to fade
        // out.
        letFade(stream, key, std::move(resident));
        mesh.share = 0;
    }
    resident = std::move(mesh);
    ++renderer.installedTiles;
    ++stream.changes;
}

// Sends the part of [first, end) of the staged tile's bytes that belongs to the buffer, whose own bytes begin
// at `start`.
void uploadStagedRange(Gpu& gpu, const GpuBuffer& buffer, const void* source, std::size_t start,
                       std::size_t size, std::size_t first, std::size_t end) {
    // With 1000 bytes of vertices and a part from 800 to 1500, the vertex buffer gets its bytes
    // 800 to 1000, and the index buffer, which starts at 1000, its bytes 0 to 500.
    first = std::max(first, start);
    end = std::min(end, start + size);
    if (first >= end) return;
    gpu.updateBuffer(buffer, first - start, static_cast<const std::byte*>(source) + (first - start),
                     end - first);
}

void advanceStreamUpload(Renderer& renderer) {
    StreamTables& stream = renderer.scene->stream;
    StagedTile& staged = *stream.staged;
    // The plan may have changed since the last part was sent. The tile is then given up, with what
    // was already uploaded.
    if (!isPlanned(stream, staged.tile.request)) {
        stream.staged.reset();
        return;
    }
    const MeshBuilder& source = staged.tile.mesh;
    const std::uint32_t total = staged.mesh.bytes;
    // What the frame has left, but not past the end of the tile. Vertices and indices count as one
    // row of bytes, and `sent` is the position in it.
    const std::uint32_t end = std::min(total, staged.sent + MostUploadBytes - renderer.uploadedBytes);
    const std::size_t vertexBytes = source.vertices.size() * sizeof(MeshVertex);
    const void* indices = staged.mesh.wideIndices ? static_cast<const void*>(source.indices.data())
                                                  : staged.narrowIndices.data();
    uploadStagedRange(*renderer.gpu, staged.mesh.vertices, source.vertices.data(), 0, vertexBytes,
                      staged.sent, end);
    // The indices are whatever remains after the vertices, so the mesh's bytes must be exactly the
    // sum of both.
    uploadStagedRange(*renderer.gpu, staged.mesh.indices, indices, vertexBytes, total - vertexBytes,
                      staged.sent, end);
    renderer.lastUploadBytes = end - staged.sent;
    renderer.uploadedBytes += renderer.lastUploadBytes;
    staged.sent = end;
    // Until the last byte is there the tile stays out of the resident ones, so half a mesh is not
    // drawn.
    if (end < total) return;

    replaceStreamTableEntry(renderer, staged.tile.request.key, std::move(staged.mesh));
    ++renderer.counters.stagedTiles;
    stream.staged.reset();
}

void takeFinishedTiles(Renderer& renderer) {
    StreamTables& stream = renderer.scene->stream;
    while (renderer.installedTiles < MostInstalls && renderer.uploadedBytes < MostUploadBytes) {
        const std::uint32_t room = MostUploadBytes - renderer.uploadedBytes;
        // Without this exception, a tile larger than a frame's allowance would not be taken in any
        // frame. Once something has been sent, the next must fit into what is left.
        const bool first = renderer.uploadedBytes == 0;  // may be of any size
        std::optional<TileMeshResult> tile =
            takeFinishedTile(stream.pool, first ? std::numeric_limits<std::size_t>::max() : room);
        if (!tile) return;
        renderer.tileBuildSeconds += tile->buildSeconds;
        // The plan has moved on since the request. The result is dropped and uses up neither bytes
        // nor installs of the frame.
        if (!isPlanned(stream, tile->request)) continue;

        const TileRequest request = tile->request;
        const std::uint32_t bytes = gpuBytes(tile->mesh);
        // Checked before the transfer, so the limit holds before the card's memory is taken.
        if (tile->bytes > MostTileBytes || allMeshBytes(renderer) + bytes > MaxMesh)
            stopForGuard(*renderer.guard, "Streaming allocation would exceed budget.");
        if (bytes <= room) {
            GpuMesh mesh = transferMesh(renderer, tile->mesh, request.segments);
            mesh.solids = std::move(tile->solids);
            replaceStreamTableEntry(renderer, request.key, std::move(mesh));
            renderer.uploadedBytes += bytes;
            renderer.lastUploadBytes = bytes;
            continue;
        }
        // A staged tile sends its part before this loop, so the frame's bytes are no longer 0 and
        // oversized tiles are not let through. Two staged at once would mean that this order was
        // broken.
        if (stream.staged) stopForGuard(*renderer.guard, "Over-sized streaming upload.");
        std::vector<std::uint16_t> narrowIndices;
        GpuMesh mesh = transferMesh(renderer, tile->mesh, request.segments, &narrowIndices);
        mesh.solids = std::move(tile->solids);
        // Keeps the tile itself, since later frames still read its vertices and indices from
        // memory. The runs are taken out beforehand, as the tile is moved here.
        stream.staged = StagedTile{std::move(*tile), std::move(mesh), std::move(narrowIndices)};
        renderer.counters.maxStagedBytes = std::max(renderer.counters.maxStagedBytes, bytes);
        advanceStreamUpload(renderer);
        return;
    }
}

void watchBudgets(Renderer& renderer) {
    StreamTables& stream = renderer.scene->stream;
    ResourceGuard& guard = *renderer.guard;
    RenderCounters& counters = renderer.counters;
    if (renderer.uploadedBytes > MostUploadBytes || renderer.installedTiles > MostInstalls)
        stopForGuard(guard, "Over-sized streaming upload.");
    counters.peakUploadBytes = std::max(counters.peakUploadBytes, renderer.uploadedBytes);
    counters.peakPending = static_cast<std::uint32_t>(stream.pool.inFlightPeak);

    renderer.meshBytes = allMeshBytes(renderer);
    guard.meshPeak = std::max(guard.meshPeak, renderer.meshBytes);
    guard.streamingPeak = std::max<std::uint64_t>(guard.streamingPeak, stream.pool.inFlightPeak);
    // Judges the peaks, not the present values, so a brief excess counts as well.
    if (guard.meshPeak > MaxMesh || stream.pool.inFlightPeak > MostTilesInFlight)
        stopForGuard(guard, "Streaming budget exceeded.");
}

}  // namespace

void startTileWorkers(Renderer& renderer) {
    const auto simplifyTile = [](TileMeshResult& tile) {
        joinRiverStrips(tile.mesh, tile.request.key.origin());
        turnOutwards(tile.mesh);
        // Last, because its runs refer to positions in the sorted indices. Anything that reorders
        // triangles has to come before it.
        tile.solids = simplify(tile.mesh, tile.request.segments);
    };
    startTileWorkers(renderer.scene->stream.pool, renderer.picture.simplified ? simplifyTile : TileFinish{});
}

void streamTerrainTiles(Renderer& renderer, Vec3 position, Vec3 velocity, double dt) {
    StreamTables& stream = renderer.scene->stream;
    renderer.installedTiles = 0;
    const double now = nowSeconds();
    // Beside the regular interval, an empty plan is due at once, and so are missing tiles when the
    // workers have 8 jobs or fewer left, lest they run idle.
    const bool due = now - renderer.lastPlanCheck > PlanInterval || stream.plan.empty() ||
                     (renderer.missingTiles != 0 && pendingStreamJobs(renderer) <= 8);
    if (due && streamingFocusChanged(renderer, position, velocity, now))
        requestMissingTiles(renderer, position + velocity);

    renderer.uploadedBytes = 0;
    renderer.tileBuildSeconds = 0;
    // The staged tile comes first and uses the frame's bytes; finished tiles share the rest. The
    // list and the fades follow once the resident tiles no longer change in this frame.
    if (stream.staged) advanceStreamUpload(renderer);
    takeFinishedTiles(renderer);
    listResidentTiles(stream);
    advanceFades(stream, dt);
    watchBudgets(renderer);
    renderer.plannedTiles = static_cast<std::uint32_t>(stream.plan.size());
    renderer.residentTiles = static_cast<std::uint32_t>(stream.resident.size());
}

std::size_t pendingStreamJobs(const Renderer& renderer) {
    return pendingStreamJobs(renderer.scene->stream.pool);
}

// -1 when the tile is not resident, 0 when it is but is not drawn, otherwise its number of
// segments.
int groundDetail(const Renderer& renderer, const TileKey& key) {
    const auto& resident = renderer.scene->stream.resident;
    const auto tile = resident.find(key);
    if (tile == resident.end()) return -1;
    return tile->second.draw.drawn ? tile->second.segments : 0;
}
