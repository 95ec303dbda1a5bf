// Drawing meshes: which part of one, how it is culled, and the few things that have rules of their own.
#pragma once

#include <array>
#include <functional>
#include <initializer_list>
#include <vector>

#include "render/frame/day_colours.h"
#include "render/gpu_mesh.h"
#include "render/renderer.h"
#include "world/layout/grid.h"

struct Scene;

enum class MeshPart {
    Whole,  // what a tile of its level shows: without water and leaves
    Ground,
    Trunks,
    Water,
    Blended,
    Leaves,
    FarLeaves,  // without the plants that only near eyes see
};

// What can be seen: a camera's pyramid, or the slab of ground under the near shadow map.
struct CullFrame {
    Vec3 right, up, forward;
    double sideHalf = 0, tanHalf = 0;
    double halfWidth = 0;  // above 0: the slab, around `target`
    Vec3 target;
    std::vector<Vec3> shaded;  // of the slab: behind these planes nothing casts a shadow into view

    bool sees(Vec3 centre, double radius) const;  // metres from the eye
    std::array<Vec3, 5> planes() const;           // of the pyramid: normals that point into it
};

struct VisibleTile {
    double distance;  // to the middle of its box, horizontally
    TileKey key;
    GpuMesh* mesh;
    const TileDrawState* draw;
    double share;          // of its pixels; below 0: it leaves, and has what such a share leaves over
    int sharedTable = -1;  // the reduced table of its ground, if it has one
    int rangeSlot = -1;    // the entry in the test of distant tiles

    friend bool operator<(const VisibleTile& a, const VisibleTile& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.key < b.key;
    }
};

// Moves a mesh; its corner tells the programs which share of the pixels it may draw.
inline Matrix sharedMatrix(Vec3 offset, double share) {
    Matrix model = translationMatrix(offset);
    model[3][3] = share;
    return model;
}

// One frame while it is drawn; the passes hand it on.
struct Frame {
    Renderer& renderer;
    Gpu& gpu;
    Scene& scene;
    const CameraPose& pose;
    const JourneyState& journey;
    double lightTime;

    FrameConstants constants;
    DayColours colours{};
    FrameView view;
    CullFrame camera, lightSlab;
    Matrix hallModel{};
    const GpuTexture* colour = nullptr;  // what the scene is drawn into
    const GpuTexture* output = nullptr;  // what is shown
    std::vector<VisibleTile> visible;    // nearest first

    bool firmament = false;
    bool hallDrawn = false, movingDrawn = false;
    bool water = false, blendedWater = false;
    double mirroredBanks = 0;  // how much of the picture the water mirrors: 1 with water close by, 0 far away
    bool finished = false;     // no pass is left to draw

    Vec3 offsetOf(const TileKey& key) const { return key.origin() - view.eye; }
    bool sees(Vec3 centre, double radius, bool shadow) const {
        return (shadow ? lightSlab : camera).sees(centre, radius);
    }
    // The slab follows the near shadow map.
    void aimLightSlab() {
        lightSlab.right = view.lightRight;
        lightSlab.up = view.lightUp;
        lightSlab.target = view.lightTarget;
        lightSlab.halfWidth = view.lightWidth / 2 + 0.15;
    }
    Matrix modelOf(const VisibleTile& tile) const { return sharedMatrix(offsetOf(tile.key), tile.share); }
};

// Metres that a pixel covers at a distance.
inline double pixelAt(const Frame& frame, double distance) {
    return distance * 2 * frame.view.tanHalf / frame.renderer.sceneHeight;
}

// The state with which a pass begins, whatever the one before it left: all of the targets, no culling and no
// blending.
void beginPass(Gpu& gpu, std::initializer_list<const GpuTexture*> colours, const GpuTexture* depth,
               DepthMode mode);
void beginScene(Frame& frame);  // the lit picture and its depth

void setModel(Gpu& gpu, const Matrix& model);
void bindMesh(Gpu& gpu, const GpuMesh& mesh);
void drawMesh(Renderer& renderer, const GpuMesh& mesh, const Matrix& model, int level, MeshPart part);
void drawTile(Frame& frame, const VisibleTile& tile, MeshPart part);
// Near the eye the depth of leaves comes first, then their colours. Farther off they are drawn at once.
enum class LeafPass { Shadow, Depth, Visible, Far };
// Of runs that are so far away that only balls of leaves stand there, simpler programs draw the pixels.
enum class LeafRuns { All, Close, Distant };
// The leaves of a tile or site, run by run.
void drawLeaves(Frame& frame, const GpuMesh& mesh, Vec3 offset, const CullFrame& cull, LeafPass pass,
                LeafRuns runs = LeafRuns::All, double share = 1);
void drawSiteLeaves(Frame& frame, LeafPass pass, LeafRuns runs = LeafRuns::All);
void drawVisibleLeaves(Frame& frame, LeafPass pass, LeafRuns runs = LeafRuns::All);  // of tiles and sites

// Of sorted triangles those that are seen and at least so many pixels long.
void drawSolids(Frame& frame, const GpuMesh& mesh, const Matrix& model, double pixels);
// ... and those that cast a near shadow.
void drawSolidCasters(Frame& frame, const GpuMesh& mesh, const Matrix& model);

enum class Variant { Colour, Shadow };
// The hall, the ghat and the sites: their solid parts.
void drawBuilt(Frame& frame, const GpuMesh& mesh, const Matrix& model, Variant variant);
// Where things hide each other much, `draw` runs twice: for their depth first, and `pixels` lights each pixel
// once.
void drawDepthFirst(Frame& frame, bool twice, const GpuProgram& pixels, const std::function<void()>& draw);
void drawHall(Frame& frame, Variant variant);
void drawGhat(Frame& frame, Variant variant);
void drawSites(Frame& frame, double reach, Variant variant);  // and their swinging bells
void drawMovingThings(Frame& frame);
void drawWeatherParticles(Frame& frame);  // over the finished picture

// Full-screen work: three vertices and no mesh.
void drawScreen(Frame& frame, const GpuProgram& pixelProgram);
