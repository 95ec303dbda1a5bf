// What the renderer keeps on the graphics card: only the files of render/ look inside.
#pragma once

#include <array>
#include <vector>

#include "readout/readout_surface.h"
#include "render/gpu_mesh.h"
#include "render/programs.h"
#include "render/renderer.h"
#include "render/shaders/interface.h"
#include "render/shared_indices.h"
#include "render/terrain_shadows.h"
#include "render/tile_streaming.h"

namespace Slot {
#define NAMED_SLOT(slot, kind, name) name = slot,
enum { TEXTURES(NAMED_SLOT) };
#undef NAMED_SLOT
}  // namespace Slot

constexpr std::array<TextureKind, TextureSlots> slotKinds() {
    std::array<TextureKind, TextureSlots> kinds{};
#define KIND_OF_SLOT(slot, kind, name) kinds[slot] = TextureKind::kind;
    TEXTURES(KIND_OF_SLOT)
#undef KIND_OF_SLOT
    return kinds;
}

// What the land, the air and the leaves are painted from; one texture a slot.
struct FieldTextures {
    GpuTexture field, vapour, joints, conditions, riverChart, leafMap, garden, waveSlopes, houseLamp,
        watershed, valleyFloor, crowns, woods, meadow;
};

struct SceneTargets {
    GpuTexture shading;     // the lit picture
    GpuTexture mist;        // clouds and mist, before them what the river mirrors
    GpuTexture valleyMist;  // what lies in the valley, at half the size of `mist`
    GpuTexture ownStone;    // rock before its light; in full quality it shares `mist`
    GpuTexture slopes;      // ... and its normals
    GpuTexture depth;       // reversed: 1 near, 0 far
    GpuTexture output;      // the finished scene where it is smaller than the back buffer
    GpuTexture blockDepth;  // farthest depth of each 16 x 16 pixels
    bool sharedStone = false;

    const GpuTexture& stone() const { return sharedStone ? mist : ownStone; }
};

// Of the slopes, which have signs.
inline GpuFormat slopeFormat(const Gpu& gpu) {
    return gpu.supportsTarget(GpuFormat::RGBA16Signed) ? GpuFormat::RGBA16Signed : GpuFormat::RGBA16Float;
}

// Of the lit picture. Cards like it narrow; a processor takes longer to unpack that than to read more.
inline GpuFormat shadingFormat(const Renderer& renderer) {
    return renderer.picture.simplified ? GpuFormat::RGBA16Float : GpuFormat::R11G11B10Float;
}

inline constexpr std::size_t HallBudget = 0x400000;  // bytes of hull and access together

struct StaticMeshes {
    GpuMesh firmament, hull, access;
    std::array<GpuMesh, 2> reedBend;  // far, near
    std::array<GpuMesh, 6> sites;     // far and near of each site
    std::array<GpuMesh, 6> bells;     // clapper and rope of each site
    struct Shared {
        GpuBuffer indices;
        std::uint32_t count = 0;
    };
    std::array<Shared, SharedTableCount> tables;  // reduced ground of distant tiles
};

// What the near shadow map shows, in metres of the world.
struct ShadowMapView {
    Vec3 eye, target, light;
    double width = 0;  // 0: nothing yet
};

// Where the map is kept from picture to picture, the next one is drawn meanwhile, piece by piece, and the one
// before fades out.
struct KeptShadow {
    GpuTexture prior, next;
    ShadowMapView priorView, shownView, nextView;
    int pieces = 0;  // of the next one
};

struct Scene {
    Programs programs;
    FieldTextures fields;
    GpuTexture nearShadow;
    KeptShadow keptShadow;
    std::vector<GpuTexture> backBuffers;
    std::size_t current = 0;  // the back buffer being drawn
    SceneTargets targets;
    ReadoutSurface readout;
    GpuTexture readoutTexture;

    StaticMeshes meshes;
    StreamTables stream;
    TerrainShadows shadows;
    MeshBuilder movingMesh;  // kept, so that its memory is
    GpuMesh moving;          // `ground` counts its solid things
    GpuBuffer drawArguments;

    std::vector<std::uint16_t> narrowIndices;  // of the mesh being sent; kept, so that its memory is

    VimanaSupport accessSupport;   // for which the access mesh was built
    bool testDistantTiles = true;  // leave out what near ground hides; off only to compare pictures
    bool rasterLogged = false, resolveChecked = false;
};
