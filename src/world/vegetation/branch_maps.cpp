/*
 * Paints the branch sketches into one texture array and builds its mips. Each sketch is grown
 * first, then its strokes are laid over each other in their order into the full picture, and only
 * then are the mips derived, so the three parallel passes must run one after the other. All passes
 * write straight into the byte buffer of the result through the pointers in LayerTexels, and no
 * two tasks of a pass share a texel. The mips are corrected afterwards so that distant plants keep
 * their fullness and their tall stems.
 */
#include "world/vegetation/branch_maps.h"

#include <array>
#include <cmath>

#include "foundation/parallel.h"
#include "foundation/shaping.h"
#include "world/vegetation/branch_sketch.h"

namespace {

constexpr int Side = 512, Levels = 10;
constexpr int Margin = 2;  // texels along the edges that stay empty
constexpr std::uint8_t Covered = 128;

struct Texel {
    // buildBranchMaps views the byte buffer as an array of these, so the order of the fields is
    // the order of the channels.
    std::uint8_t shade, wood, petal, coverage;
};

constexpr std::size_t texelsOf(int level) {
    return static_cast<std::size_t>((Side >> level) * (Side >> level));
}

// One picture with its mips, inside the finished texture.
struct LayerTexels {
    // These point into the bytes of the texture, which must not be resized while they are in use.
    std::array<Texel*, Levels> levels;
};

// Brush strokes

double halfWidthAt(const BranchStroke& stroke, double k) {
    // In texels, with k running from 0 at the foot to 1 at the tip. Wood and blades narrow evenly
    // to endRatio of their width. Leaves and petals ignore endRatio and come to a point at both
    // ends; petals are widest beyond the middle.
    const double width = Side * stroke.halfWidth;
    if (stroke.kind == StrokeKind::Wood || stroke.kind == StrokeKind::Blade)
        return (1 - (1 - stroke.endRatio) * k) * width;
    const double belly = std::max(4 * k * (1 - k), 0.0);
    if (stroke.kind == StrokeKind::Leaf)
        return std::sqrt(belly) * width * (1 - 0.26 * k) * (0.73 + 0.27 * belly);
    return std::sqrt(belly) * width * (0.53 + 0.47 * k);
}

double shadeAt(const BranchStroke& stroke, double k, double across, double halfWidth) {
    // The 0.01 keeps the division valid at the points of leaves, where the half width is 0.
    const double edge = std::abs(across) / (halfWidth + 0.01);
    if (stroke.kind == StrokeKind::Wood) return clamp01((1.11 - 0.35 * edge) * stroke.shade);
    // A bright rib reaches 0.8 texels to each side of the middle line, and the half with positive
    // `across` is up to 0.207 lighter than the other.
    const double rib = 0.11 * clamp01(1 - 1.25 * std::abs(across));
    const double litHalf = 0.207 * clamp01(0.5 + 0.73 * across);
    return clamp01((rib + 0.794 + 0.236 * k + 0.16 * edge + litHalf) * stroke.shade);
}

// Lays a stroke over what is there.
void cover(Texel& texel, double coverage, double shade, StrokeKind kind) {
    // The new stroke hides its own share of what is below. On a full texel a coverage of 0.25
    // leaves 0.75 of the old, so the shade becomes a quarter new and three quarters old. The sum
    // must not be 0; the caller drops coverage up to 0.002.
    const double below = texel.coverage / 255.0 * (1 - coverage), sum = below + coverage;
    const auto mix = [&](std::uint8_t old, double value) {
        return unitToByte((coverage * value + old / 255.0 * below) / sum);
    };
    texel = {mix(texel.shade, shade), mix(texel.wood, kind == StrokeKind::Wood),
             mix(texel.petal, kind == StrokeKind::Petal), unitToByte(sum)};
}

// Paints the part of a stroke that lies in the rows from `firstRow` to before `endRow`.
void rasteriseBranchSegment(Texel* picture, const BranchStroke& stroke, int firstRow, int endRow) {
    const MapPoint p = Side * stroke.from, q = Side * stroke.to, d = q - p;
    const double length = std::sqrt(d.u * d.u + d.v * d.v), reach = Side * stroke.halfWidth + 1;
    // Strokes shorter than a tenth of a texel have no usable direction, and the next line divides
    // by the length.
    if (length * length < 0.01) return;
    const double du = d.u / length, dv = d.v / length;

    const auto from = [&](double a, double b) {
        return std::max(Margin, static_cast<int>(std::floor(std::min(a, b) - reach)));
    };
    const auto to = [&](double a, double b) {
        return std::min(Side - 1 - Margin, static_cast<int>(std::ceil(std::max(a, b) + reach)));
    };
    const int left = from(p.u, q.u), right = to(p.u, q.u);
    const int top = std::max(from(p.v, q.v), firstRow), bottom = std::min(to(p.v, q.v), endRow - 1);
    for (int row = top; row <= bottom; ++row)
        for (int column = left; column <= right; ++column) {
            const double x = column + 0.5 - p.u, y = row + 0.5 - p.v;
            const double along = du * x + dv * y, across = du * y - dv * x;
            if (along < -0.5 || along > length + 0.5 || std::abs(across) > reach) continue;
            const double k = clamp01(along / length), halfWidth = halfWidthAt(stroke, k);
            // Both edges fade over one texel: with a half width of 2, a texel centre 2.2 from the
            // middle line gets 2 + 0.5 - 2.2 = 0.3.
            const double coverage =
                clamp01(halfWidth + 0.5 - std::abs(across)) * clamp01(std::min(length - along, along) + 0.5);
            if (coverage <= 0.002) continue;
            cover(picture[row * Side + column], coverage, shadeAt(stroke, k, across, halfWidth), stroke.kind);
        }
}

// Mips

// Colours are weighted by coverage, so that empty texels do not darken the leaves.
void halve(const Texel* from, Texel* to, int side) {
    for (int y = 0; y < side; ++y)
        for (int x = 0; x < side; ++x) {
            const Texel* upper = from + 4 * y * side + 2 * x;
            const Texel* lower = upper + 2 * side;
            const Texel four[] = {upper[0], upper[1], lower[0], lower[1]};
            int weight = 0, shade = 0, wood = 0, petal = 0;
            for (const Texel& texel : four) {
                weight += texel.coverage;
                shade += texel.coverage * texel.shade;
                wood += texel.coverage * texel.wood;
                petal += texel.coverage * texel.petal;
            }
            // The texel keeps the zeros with which the buffer began, and the division by the
            // weight is avoided.
            if (weight == 0) continue;
            const auto mean = [&](int sum) { return static_cast<std::uint8_t>((sum + weight / 2) / weight); };
            // One full texel of shade 200 beside three empty ones gives shade 200 and coverage
            // (255 + 2) / 4 = 64.
            to[y * side + x] = {mean(shade), mean(wood), mean(petal),
                                static_cast<std::uint8_t>((weight + 2) / 4)};
        }
}

void markSegmentsInMip(Texel* texels, int side, const std::vector<BranchSegment>& segments) {
    // Only the mips of 128, 64 and 32 texels are marked. The steps are at most half a row high, so
    // no row of a rising segment is missed; a segment that does not rise is skipped.
    if (side < 32 || side > 128) return;
    for (const BranchSegment& segment : segments) {
        const MapPoint from = side * segment.from, way = side * segment.to - from;
        const int steps = static_cast<int>(std::ceil(2 * way.v));
        for (int i = 0; steps > 0 && i <= steps; ++i) {
            const MapPoint point = from + static_cast<double>(i) / steps * way;
            const int column = std::clamp(static_cast<int>(point.u), 0, side - 1);
            const int row = std::clamp(static_cast<int>(point.v), 0, side - 1);
            std::uint8_t& coverage = texels[row * side + column].coverage;
            // An empty texel stays empty, as it may hold no colour. 207 lasts through
            // keepCoverage, whose smallest scale of 0.8 still leaves 165, above the limit of 128.
            if (coverage != 0) coverage = std::max<std::uint8_t>(coverage, 207);
        }
    }
}

// Scales the coverage of a mip until as large a share of it is covered as of the full picture: without
// this, plants thin out and vanish with distance.
void keepCoverage(Texel* texels, std::size_t count, double coveredShare) {
    const auto target = static_cast<std::size_t>(std::lround(coveredShare * static_cast<double>(count)));
    if (target == 0) return;
    std::array<std::size_t, 256> histogram{};
    for (std::size_t i = 0; i < count; ++i) ++histogram[texels[i].coverage];
    // Goes down from full coverage until enough texels are counted. If the target is reached at
    // 80, the scale is 128 / 80 = 1.6, which lifts just those texels to the limit.
    std::size_t threshold = 255, reached = histogram[255];
    while (threshold > 0 && reached < target) reached += histogram[--threshold];

    const double scale =
        std::clamp(128.0 / static_cast<double>(std::max<std::size_t>(threshold, 1)), 0.8, 2.22);
    for (std::size_t i = 0; i < count; ++i) texels[i].coverage = unitToByte(texels[i].coverage * scale / 255);
}

void buildMips(const LayerTexels& layer, const std::vector<BranchSegment>& segments) {
    // All mips are averaged before any is corrected; otherwise each correction would be carried
    // into the next mip and add up.
    for (int level = 1; level < Levels; ++level)
        halve(layer.levels[std::size_t(level - 1)], layer.levels[std::size_t(level)], Side >> level);
    const Texel* picture = layer.levels[0];
    const auto covered = std::count_if(picture, picture + texelsOf(0),
                                       [](const Texel& texel) { return texel.coverage >= Covered; });
    const double coveredShare = static_cast<double>(covered) / static_cast<double>(texelsOf(0));
    for (int level = 1; level < Levels; ++level) {
        Texel* texels = layer.levels[std::size_t(level)];
        markSegmentsInMip(texels, Side >> level, segments);
        keepCoverage(texels, texelsOf(level), coveredShare);
    }
}

}  // namespace

PaintedTexture buildBranchMaps() {
    std::size_t layerTexels = 0;
    for (int level = 0; level < Levels; ++level) layerTexels += texelsOf(level);
    // The layers follow one another, each with its mips from 512 texels down to 1. The bytes start
    // at zero, which is an empty picture.
    PaintedTexture maps{{.width = Side,
                         .height = Side,
                         .mips = Levels,
                         .layers = BranchMapLayers,
                         .kind = TextureKind::Array},
                        std::vector<std::uint8_t>(BranchMapLayers * layerTexels * sizeof(Texel))};

    std::array<BranchSketch, BranchMapLayers> sketches;
    std::array<LayerTexels, BranchMapLayers> layers;
    auto* texels = reinterpret_cast<Texel*>(maps.bytes.data());
    for (LayerTexels& layer : layers)
        for (int level = 0; level < Levels; ++level) {
            layer.levels[std::size_t(level)] = texels;
            texels += texelsOf(level);
        }

    inParallel(BranchMapLayers, [&](int first, int last) {
        for (int layer = first; layer < last; ++layer) sketches[std::size_t(layer)] = growBranchSketch(layer);
    });
    constexpr int Band = 32;  // rows that one core paints at a time
    inParallel(BranchMapLayers * Side / Band, [&](int first, int last) {
        // A band covers 32 rows of one layer: band 20 starts at row 640 of all, which is row 128
        // of layer 1. Each band goes through all strokes of its layer in order and paints only its
        // own rows, so the result does not depend on how the bands are shared out.
        for (int band = first; band < last; ++band) {
            const auto layer = static_cast<std::size_t>(band * Band / Side);
            const int row = band * Band % Side;
            for (const BranchStroke& stroke : sketches[layer].strokes)
                rasteriseBranchSegment(layers[layer].levels[0], stroke, row, row + Band);
        }
    });
    inParallel(BranchMapLayers, [&](int first, int last) {
        for (int layer = first; layer < last; ++layer)
            buildMips(layers[std::size_t(layer)], sketches[std::size_t(layer)].segments);
    });
    return maps;
}
