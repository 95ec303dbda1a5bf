/*
 * Builds the mesh of one slender tree: a tapering trunk, layers of fronds and a tuft on top.
 * emitGroveTree picks one of three degrees of detail and hands the tree to addGroveTree, which
 * gathers mesh, sizes and colours in a GroveShape for the steps that add the crown. Trunk, fronds
 * and tuft take their places from groveTrunkPoint, so they follow the same lean. What varies from
 * tree to tree is hashed from its seed, so the same record gives the same shape again.
 */
#include "foundation/maths.h"
#include "foundation/noise.h"
#include "world/layout/road.h"
#include "world/layout/sites.h"
#include "world/vegetation/groves.h"
#include "world/vegetation/plant_parts.h"
#include "world/vegetation/trees.h"

namespace {

constexpr double LayerTurn = 2.4;  // nearly the golden angle

// Lives for one call of addGroveTree, as it refers to the caller's mesh. plain and full are never
// both set, and windSteps implies full.
struct GroveShape {
    MeshBuilder& mesh;
    GroveTree tree;  // its foot relative to the tile
    bool plain, full, windSteps;
    double trunkRadius, crownRadius, yaw;
    std::uint32_t barkColour, crownColour;
};

// blade leads from root to tip, and bow is how far the middle is lifted off that straight line.
// addLayers fills the fields and addFrondDetail unpacks them by position, so a new order must be
// carried into both.
struct Frond {
    std::uint64_t key;
    double layer;  // 0 for the lowest layer, below 1 for the highest
    double length;
    Vec3 out;
    Vec3 root, blade, bow;
    std::uint32_t colour;
};

// On the trees that one walks among: the twig of a frond and small blades to both sides.
void addFrondDetail(const GroveShape& shape, const Frond& frond) {
    const auto& [key, layer, length, out, root, blade, bow, colour] = frond;
    const Vec3 across = rightOf(out), middle = root + 0.49 * blade + bow;
    const double radius = (2.1 - layer) * 0.084 * shape.trunkRadius;
    const TrunkStation twig[] = {
        {root, 1.42 * radius}, {middle, 0.716 * radius}, {root + blade, 0.125 * radius}};
    sweepTrunkTube(shape.mesh, twig, 4, key + 36, shape.barkColour);

    for (const int side : {-1, 1}) {
        const std::uint64_t sideKey = key + static_cast<std::uint64_t>(side);
        addFrondBlade(
            shape.mesh,
            {.root = middle,
             .frond = length * (0.44 * out + 0.29 * side * across + (0.38 + 0.084 * layer) * WorldUp),
             .width = length * (0.73 * across - 0.25 * side * out),
             .normal = 0.67 * WorldUp + 0.76 * out + 0.24 * side * across,
             .colour = scaleColourRGB(colour, 0.93 + 0.313 * hashToUnit(sideKey + 12), 0),
             .style = 8,
             .ramp = 0.49 + 0.286 * layer});
        if (!shape.windSteps) continue;

        const double along = 0.711 + 0.146 * hashToUnit(sideKey + 18);
        const Vec3 width = length * (0.59 * across - 0.315 * side * out + 0.17 * side * WorldUp);
        const Vec3 normal = 0.791 * out + 0.511 * WorldUp + 0.38 * side * across;
        // 4 * along * (1 - along) is a parabola, 0 at both ends and 1 halfway, that keeps this
        // blade's root on the bowed frond: at 0.75 it takes 0.75 of the bow. The blade hangs, as
        // its upward share is negative in every layer.
        addFrondBlade(shape.mesh, {.root = root + along * blade + 4 * along * (1 - along) * bow,
                                   .frond = length * (0.308 * out + 0.219 * side * across +
                                                      (0.179 * layer - 0.391) * WorldUp),
                                   .width = width,
                                   .normal = normal,
                                   .colour = scaleColourRGB(colour, 0.74 + 0.189 * layer, 0),
                                   .style = 8,
                                   .ramp = 0.43 + 0.241 * layer,
                                   .bow = 0.061 * length * WorldUp});
        addFrondBlade(shape.mesh, {.root = root + 0.27 * blade + 0.83 * bow,
                                   .frond = length * (0.173 * out + 0.203 * side * across +
                                                      (0.288 + 0.215 * hashToUnit(sideKey + 112)) * WorldUp),
                                   .width = 0.918 * width,
                                   .normal = normal,
                                   .colour = scaleColourRGB(colour, 1.07, 0),
                                   .style = 9,
                                   .ramp = 0.67 + 0.196 * layer});
    }
}

void addLayers(const GroveShape& shape) {
    const GroveTree& tree = shape.tree;
    const int layers = shape.plain ? 3 : shape.windSteps ? 6 : 5, fronds = shape.plain ? 3 : 4;
    const double lowest = 0.196 + 0.172 * hashToUnit(tree.seed + 7) + 0.073 * tree.altitude;
    for (int i = 0; i < layers; ++i) {
        const double layer = static_cast<double>(i) / layers;
        const double reach = (0.986 - 0.581 * layer) * shape.crownRadius;
        for (int j = 0; j < fronds; ++j) {
            // 131 exceeds the number of fronds in a layer, so no two fronds of a tree share a
            // number.
            const std::uint64_t key = splitMix64(tree.seed + static_cast<std::uint64_t>(131 * i + j));
            // A frond strays by at most 0.363 of the spacing, so neighbours cannot fall together:
            // of four, 90 degrees apart, two keep at least 57 degrees between them.
            const double heading =
                shape.yaw + LayerTurn * i + 2 * Pi * (j + 0.363 * hashToUnit(key)) / fronds;
            const Vec3 out = directionFromYaw(heading), across = rightOf(out);
            // Altitude makes the crown lopsided along x: at 1, a frond towards +x is 1.39 times as
            // long and one towards -x 0.61 times.
            const double length =
                reach * (0.817 + 0.42 * hashToUnit(key + 1)) * (1 + 0.39 * tree.altitude * out.x);
            const double height = lowest + (0.943 - lowest) * layer +
                                  (hashToUnit(key + 2) - 0.5) * (shape.windSteps ? 0.105 : 0.043);
            // The lowest fronds droop, by 0.28 to 0.04 of their length; at layer 0.8 they rise by
            // 0.05 to 0.29.
            const double slope = -0.284 + 0.414 * layer + 0.247 * hashToUnit(key + 3);
            const Frond frond{
                key,
                layer,
                length,
                out,
                groveTrunkPoint(tree, height),
                length * (out + slope * WorldUp),
                (0.125 - 0.069 * layer) * length * WorldUp,
                scaleColourRGB(shape.crownColour, 0.78 + 0.15 * layer + 0.32 * hashToUnit(key + 5), 0)};
            addFrondBlade(shape.mesh,
                          {.root = frond.root,
                           .frond = frond.blade,
                           .width = 1.42 * length * (across + (-0.32 + 0.64 * hashToUnit(key + 4)) * WorldUp),
                           .normal = 0.829 * WorldUp + 0.615 * out,
                           .colour = frond.colour,
                           .style = 8,
                           .ramp = 0.374 + 0.387 * layer,
                           .bow = frond.bow,
                           .fine = shape.full});
            if (shape.full) addFrondDetail(shape, frond);
        }
    }
}

void addTopTuft(const GroveShape& shape) {
    const GroveTree& tree = shape.tree;
    const Vec3 lean = treeLeanOffset(tree);
    for (int j = 0; j < (shape.plain ? 3 : 5); ++j) {
        const std::uint64_t key = tree.seed + 121 + static_cast<std::uint64_t>(j);
        const double spread = shape.windSteps ? 0.089 + 0.162 * hashToUnit(key) : 0.049;
        const double length = 0.29 + 0.158 * hashToUnit(key - 88);  // share of the height
        const Vec3 out = directionFromYaw(shape.yaw + LayerTurn * j);
        // The trunk's sideways offset grows with s * s, so its direction at the top is 2 * lean
        // for each unit of s, and the blade runs parallel to that. With a length of 0.3 it starts
        // at 0.49 of the lean and ends at 1.09, a little beyond the trunk, but exactly at the
        // tree's height.
        addFrondBlade(
            shape.mesh,
            {.root = groveTrunkPoint(tree, 1 - length),
             .frond = 2 * length * lean + length * tree.height * WorldUp + spread * tree.height * out,
             .width = (shape.windSteps ? 1.137 : 0.94) * shape.crownRadius * rightOf(out),
             .normal = 0.692 * out + 0.45 * WorldUp,
             .colour = shape.crownColour,
             .style = 9,
             .ramp = 0.715});
    }
}

}  // namespace

// Compares exactly, so it needs the tile's origin itself and not just a point on the tile. y is
// ignored.
bool isWindStepsTile(Vec3 tileOrigin) {
    return isAuthoredWorld() && tileOrigin.x == WindStepsTile.x && tileOrigin.z == WindStepsTile.z;
}

// Trees all lean nearly the same way, between 0.88 and 1.25 radians, and further with altitude.
// The foot is not read, so the result holds in the world's frame and in a tile's.
Vec3 treeLeanOffset(const GroveTree& tree) {
    const double heading = 0.88 + 0.37 * hashToUnit(tree.seed + 3);
    const double length = tree.height * (0.038 + 0.109 * hashToUnit(tree.seed + 2)) * (tree.altitude + 0.427);
    return length * directionFromYaw(heading);
}

// The tree's foot is in world coordinates. Fewer than 24 segments give the plain form; from 48 on,
// a tree close to where one walks gets the full form, even if plainForm is set.
void emitGroveTree(MeshBuilder& mesh, Vec3 tileOrigin, int segments, const GroveTree& tree) {
    const Vec3 foot{tree.x, tree.y, tree.z};
    const auto oneWalksBy = [&] {
        if (isWindStepsTile(tileOrigin) &&
            horizontalLength(foot - SiteAnchorTable[WindSteps].position) <= 112)
            return true;
        return 32 < foot.x && foot.x < 3328 && -2110 < foot.z && foot.z < -680 &&
               placementClearance(foot) < 29;
    };
    GroveTreeForm form = tree.plainForm || segments < 24 ? GroveTreeForm::Plain : GroveTreeForm::Ordinary;
    if (segments >= 48 && oneWalksBy()) form = GroveTreeForm::Full;
    addGroveTree(mesh, tileOrigin, tree, form);
}

void addGroveTree(MeshBuilder& mesh, Vec3 tileOrigin, const GroveTree& tree, GroveTreeForm form) {
    static constexpr std::uint32_t crowns[] = {0x31463C, 0x284736, 0x304C31, 0x365334, 0x3F6136, 0x3E5943};
    const std::uint64_t seed = tree.seed;
    const bool plain = form == GroveTreeForm::Plain, full = form == GroveTreeForm::Full;
    // Each quality has its own offset to the seed: 1 to 7 are taken here, in addLayers,
    // treeLeanOffset and groveTrunkRadius. Reusing one would tie two qualities together, such as
    // crown width and yaw.
    GroveShape shape{.mesh = mesh,
                     .tree = tree,
                     .plain = plain,
                     .full = full,
                     .windSteps = full && isWindStepsTile(tileOrigin),
                     .trunkRadius = groveTrunkRadius(tree),
                     .crownRadius = tree.height * (0.224 + 0.129 * hashToUnit(seed + 6)),
                     .yaw = 2 * Pi * hashToUnit(seed + 1),
                     .barkColour = seed % 2 != 0 ? 0x493B31u : 0x524737u,
                     .crownColour = crowns[splitMix64(seed + 5) % std::size(crowns)]};
    // From here on groveTrunkPoint(shape.tree, ...) gives points relative to the tile, as the mesh
    // needs them.
    shape.tree.x -= tileOrigin.x;
    shape.tree.y -= tileOrigin.y;
    shape.tree.z -= tileOrigin.z;
    const std::size_t first = mesh.vertices.size();

    const Vec3 foot = groveTrunkPoint(shape.tree, 0);
    const double radius = shape.trunkRadius;
    // The trunk starts below the ground, so that no gap opens under it on a slope: 2.1 radii deep,
    // but at least 0.57, which decides for radii under 0.27.
    const TrunkStation trunk[] = {{foot - std::max(2.1 * radius, 0.57) * WorldUp, 1.54 * radius},
                                  {groveTrunkPoint(shape.tree, 0.369), 0.828 * radius},
                                  {groveTrunkPoint(shape.tree, 0.721), 0.463 * radius},
                                  {groveTrunkPoint(shape.tree, 0.987), 0.072 * radius}};
    sweepTrunkTube(mesh, trunk, full ? 11 : plain ? 3 : 5, seed, shape.barkColour);
    if (full) buildTreeRoots(mesh, tileOrigin, foot, radius, shape.yaw, seed, shape.barkColour, false);
    addLayers(shape);
    addTopTuft(shape);
    roundCrown(mesh, first, true);
}
