/*
 * Paints a square picture of jointed rock that repeats on all sides, with height, tint and two
 * slopes in the four bytes of a texel. For each texel centre, Blocks bends the coordinates with
 * periodic noise, looks up the tower and bed there in its Cuts, and sums the layers into one Face:
 * rough ground, blocks of two or three sizes, then the great joints. Chance comes from hashed keys
 * alone, so neighbouring texels agree on their block and every run gives the same picture.
 * paintBlocks fills the whole picture in parallel before it softens it.
 */
#include "world/rock/block_relief.h"

#include <algorithm>
#include <cmath>

#include "foundation/noise.h"
#include "foundation/painted_texture.h"
#include "foundation/parallel.h"
#include "foundation/periodic_noise.h"
#include "foundation/shaping.h"

namespace {

// All lengths are shares of the picture's side.

double hashOf(std::uint64_t key, std::uint64_t salt) { return hashToUnit(splitMix64(key + 977 * salt)); }

PeriodicNoise2D noiseOf(int period, std::uint64_t salt) {
    // Lattice values are centred on zero, so that sums of noises shift things evenly both ways;
    // the salt keeps the fields apart.
    return {period, [=](int i, int k) { return hashToUnit(latticeKey(i, k) + 211 * salt) - 0.5; }};
}

struct Span {
    double start, end;
    double length() const { return end - start; }
};

// A line that repeats after 1, cut into a few uneven pieces, and each of them into smaller ones.
class Cuts {
  public:
    struct Piece {
        Span whole, part;
        std::uint64_t wholeKey, partKey;
        double at;  // the position asked for, within the spans
    };

    // The longest piece is up to `ratio` times as long as the shortest.
    Cuts(int count, double ratio, int mostParts, std::uint64_t salt) {
        std::vector<double> lengths;
        double sum = 0;
        for (int i = 0; i < count; ++i) {
            // The power spreads the lengths between 1 and `ratio`: with a ratio of 5, a hash of 0
            // gives 1 and a hash of 0.5 gives 2.24. Dividing by the sum makes them fill the line.
            lengths.push_back(powExact(ratio, hashOf(salt, static_cast<std::uint64_t>(i))));
            sum += lengths.back();
        }
        double start = 0;
        for (int i = 0; i < count; ++i) {
            const std::uint64_t key = splitMix64(salt + static_cast<std::uint64_t>(i));
            // The last piece ends at exactly 1, whatever rounding left in the sum, so the line
            // closes without a gap.
            const Span whole{start, i + 1 == count ? 1 : start + lengths[static_cast<std::size_t>(i)] / sum};
            const int parts = 1 + static_cast<int>(mostParts * hashOf(key, 1));
            double from = whole.start;
            for (int k = 0; k < parts; ++k) {
                const std::uint64_t own = splitMix64(key + static_cast<std::uint64_t>(k));
                // A cut strays at most 0.35 of a part. Of four parts, the first cut lies between
                // 0.1625 and 0.3375 and the second not before 0.4125, so the pieces stay in the
                // sorted order that the search relies on.
                const double middle = (k + 1 + 0.7 * (hashOf(own, 2) - 0.5)) / parts;
                const double to = k + 1 == parts ? whole.end : whole.start + whole.length() * middle;
                pieces_.push_back({whole, {from, to}, key, own, 0});
                from = to;
            }
            start = whole.end;
        }
    }

    Piece operator()(double at) const {
        // Brings any position into the line, also a negative one: -0.25 becomes 0.75.
        at -= std::floor(at);
        const auto next = std::upper_bound(pieces_.begin(), pieces_.end(), at,
                                           [](double x, const Piece& p) { return x < p.part.start; });
        // The search finds the first part that starts beyond `at`, so the one before it holds
        // `at`. The first part starts at 0, so there is always one before.
        Piece piece = *(next - 1);
        piece.at = at;
        return piece;
    }

  private:
    std::vector<Piece> pieces_;
};

// Running sums to which the layers add. Slopes are centred on zero here and shifted by 0.5 only
// when they are packed.
struct Face {
    double height = 0, tint = 0, slopeU = 0, slopeV = 0;
};

// One block of a bed: where upright joints cut it.
struct Block {
    Span span;
    std::uint64_t key;
};
// Works in units of one block length, moved by a hash of the bed so that joints of stacked beds do
// not line up. Joint i strays at most 0.3 from i, so the cell found by rounding down is wrong by
// one at most: at 4.9, with joint 5 at 4.8, the cell becomes 5. The added 50 keeps the indices
// positive for places a little below zero.
Block blockAt(double at, double length, std::uint64_t bed) {
    const double place = at / length + hashOf(bed, 3);
    double cell = std::floor(place);
    const auto joint = [&](double i) {
        return i + 0.6 * (hashOf(bed, 100 + static_cast<std::uint64_t>(i + 50)) - 0.5);
    };
    if (place < joint(cell)) --cell;
    if (place >= joint(cell + 1)) ++cell;
    // Some joints never opened: there two stones are one.
    const auto closed = [&](double i) {
        // Only odd joints can be closed, so no more than two cells ever merge. With joint 5
        // closed, cell 4 extends its end to 6 and cell 5 moves its start to 4: both halves get the
        // same span and, from the final cell, the same key.
        return static_cast<int>(i + 50) % 2 == 1 &&
               hashOf(bed, 300 + static_cast<std::uint64_t>(i + 50)) < 0.6;
    };
    double last = cell + 1;
    if (closed(last)) ++last;
    if (closed(cell)) --cell;
    const double before = joint(cell) - place, after = joint(last) - place;
    return {{at + before * length, at + after * length},
            splitMix64(bed + 31 * static_cast<std::uint64_t>(cell + 50))};
}

// How much the painted height changes along a side's length, for each unit of painted slope. True to scale it
// would leave its range.
constexpr double Depth = 14;

// The face of a block: a plane of its own, from which edges and corners are knocked off.
struct Facet {
    double height, slopeU, slopeV;
};
void knockOff(Facet& face, double height, double slopeU, double slopeV) {
    // The lowest plane wins, which makes the block convex. The slopes are replaced along with the
    // height, so shading keeps to the plane that is seen.
    if (height < face.height) face = {height, slopeU, slopeV};
}

// A bed between two great joints, and where in it one stands.
struct Course {
    Span bed, column;
    double v, u;
    std::uint64_t key;
    double longest;  // block, as a multiple of the bed's thickness
    double rim;      // width of rims and cracks
};

// Its blocks are light at their upper rims and undercut below. `open` tells how far the cracks gape.
void addCourse(Face& face, const Course& course, double strength, double open) {
    const auto& [bed, column, v, u, key, longest, rim] = course;
    // Blocks are 0.7 to `longest` times as long as their bed is thick: for a thickness of 0.1 and
    // a `longest` of 4.5, between 0.07 and 0.45.
    const double length = bed.length() * blend(0.7, longest, hashOf(key, 4));
    // The joints of a bed lean together, by up to 0.75 sideways for each unit of height.
    const double x = u - column.start + 1.5 * (hashOf(key, 5) - 0.5) * (v - bed.start);
    const Block block = blockAt(x, length, key);
    // The tower's or rib's own border also ends a block, so no stone reaches across it.
    const double left = std::min(x - block.span.start, u - column.start),
                 right = std::min(block.span.end - x, column.end - u);
    const double above = bed.end - v, below = v - bed.start;
    const double across = (right - left) / 2, up = (below - above) / 2;
    const auto own = [&](std::uint64_t salt) { return hashOf(block.key, salt) - 0.5; };
    // Most stones lie in the face of the cliff, a few stand out of it.
    const auto rare = [&](std::uint64_t salt) { return own(salt) * (0.25 + 3 * own(salt) * own(salt)); };

    // rare() keeps the extremes and shrinks the middle: 0.5 stays 0.5, but 0.25 becomes 0.11.
    const double planeU = 0.36 * rare(6), planeV = 0.40 * rare(7), stands = 0.30 * rare(8);
    Facet facet{stands + Depth * (planeU * across + planeV * up), planeU, planeV};
    const auto edge = [&](std::uint64_t salt, double way, double along, double alongU, double alongV,
                          double steepness) {
        // A plane that rises inwards from one side and cuts only where it lies below the face.
        // Cubing `lot` makes deep wear seldom: 0.5 gives -0.045, which starts above the face and
        // leaves the edge whole, while values near 1 cut 0.13 deep.
        const double turn = 0.3 * own(salt), lot = own(salt + 1) + 0.5, worn = 0.2 * lot * lot * lot - 0.07;
        knockOff(facet, stands - worn + Depth * (steepness * way + turn * along),
                 turn * std::abs(alongV) + steepness * alongU, turn * std::abs(alongU) + steepness * alongV);
    };
    // The salts go up in twos because each edge uses its own and the next.
    edge(20, above, across, 0, -1, 0.34);
    edge(22, below, across, 0, 1, 0.40);
    edge(24, left, up, 1, 0, 0.36);
    edge(26, right, up, -1, 0, 0.36);

    const double side = smoothStep(0.15, 0.8, hashOf(block.key, 9));
    // The bounds are given in falling order: 1 at the block's edge, fading to 0 at 2 * rim.
    const double upper = smoothStep(2 * rim, 0, above),
                 lower = smoothStep(rim * blend(0.3, 1.4, hashOf(block.key, 10)), 0, below);
    // The larger of side and lower crack, not their sum, so corners gape no deeper than the joints
    // that meet there.
    const double crack =
        open * std::max(side * smoothStep(rim * (0.3 + side), 0, std::min(left, right)), lower);
    face.height += strength * (facet.height - 0.13 * crack);
    face.slopeU += strength * facet.slopeU;
    face.slopeV += strength * (facet.slopeV - 0.08 * upper + 0.2 * lower);
    // The same rare(8) sets how far the block stands out, so protruding stones are also the
    // lighter ones.
    face.tint += strength * (0.24 * rare(8) + 0.1 * upper - 0.32 * crack);
}

// Great joints gape here and are closed there.
void addGreatJoint(Face& face, const Cuts::Piece& column, double width, double open) {
    const auto distance = [&](const Span& span) {
        return std::min(column.at - span.start, span.end - column.at);
    };
    // The gap stays at 0.0009 until `width` passes 0.12, then widens: 0.5 gives about 0.0043.
    const double gap = 0.0009 + 0.009 * clamp01(width - 0.12), toRib = distance(column.part);
    // Joints between towers depend on `open` alone; those between ribs also need a `width` above 0
    // and are complete from 0.3.
    const double joint = open * std::max(smoothStep(2 * gap, 0.3 * gap, distance(column.whole)),
                                         smoothStep(0, 0.3, width) * smoothStep(gap, 0.2 * gap, toRib));
    const bool begins = column.at - column.part.start < column.part.end - column.at;
    face.height -= 0.25 * joint;
    face.tint -= 0.32 * joint;
    // The wall tilts up and away from the joint, so the sign depends on which end of the rib is
    // nearer.
    face.slopeU += (begins ? 0.2 : -0.2) * joint;
}

class Blocks {
  public:
    Face operator()(double u, double v) const {
        const double n3 = noise3(u, v), n5 = noise5(u, v), n11 = noise11(u, v), n29 = noise29(u, v),
                     n83 = noise83(u, v), n167 = noise167(u, v), n331 = noise331(u, v);
        // Swapping the coordinates gives a second set of fields from the same noises. They repeat
        // alike in both directions, so the picture still closes.
        const double m11 = noise11(v, u), m29 = noise29(v, u), m83 = noise83(v, u), m167 = noise167(v, u);
        // Massive faces lie beside shattered ones, and joints come and go along their way.
        const double broken = smoothStep(-0.28, 0.3, n5 + 0.6 * n11 + 0.25 * n29),
                     open = blend(0.15, 1.15, smoothStep(-0.2, 0.25, m29 + 0.7 * m11));

        const double wander =
            0.110 * n3 + 0.030 * n5 + 0.026 * n11 + 0.009 * n29 + 0.0026 * n83 + 0.0008 * n167;
        const Cuts::Piece column = columns(u + wander);
        const Span tower = column.whole, rib = column.part;
        // Each tower is shifted along v by up to 0.13 and each rib by a little more, so beds break
        // off at the joints instead of running through. The dip turns about the tower's middle: at
        // 0.25, a tower 0.2 wide moves by 0.025 at its sides.
        const double step = 0.13 * hashOf(column.wholeKey, 10) + 0.012 * hashOf(column.partKey, 10),
                     dip = 0.5 * (hashOf(column.wholeKey, 11) - 0.5);
        const double level = v + step + dip * (column.at - (tower.start + tower.end) / 2) + 0.020 * m11 +
                             0.009 * m29 + 0.0026 * m83 + 0.0008 * m167;
        const Cuts::Piece bed = beds(level);

        Face face;
        // Starts near the middle of the range, since the layers both raise and lower it.
        face.height = 0.5 + 0.10 * n11 + 0.05 * n29 + 0.035 * n83 + 0.03 * n167 + 0.02 * n331;
        face.tint = 0.52 + 0.14 * n11 + 0.16 * n29 + 0.21 * n83 + 0.21 * n167 + 0.19 * n331;
        face.slopeU = 0.10 * m29 + 0.13 * m83 + 0.17 * m167;
        face.slopeV = 0.10 * n29 + 0.13 * n83 + 0.17 * n167 - 0.01;

        // Ribs are a little round, and towers stand before or behind each other.
        const double round = 2 * (column.at - rib.start) / rib.length() - 1;
        face.height += 0.08 * (hashOf(column.wholeKey, 12) - 0.5) + 0.03 - 0.03 * round * round;
        face.slopeU -= 0.03 * round;
        const auto addBlocks = [&](const Span& span, std::uint64_t key, double longest, double rim,
                                   double strength) {
            // Mixing in the tower's key gives the same bed other blocks in each tower.
            const Course course{span, tower, bed.at, column.at, key ^ column.wholeKey, longest, rim};
            addCourse(face, course, strength, open);
        };
        addBlocks(bed.whole, bed.wholeKey, 4.5, 0.0042, blend(0.6, 0.9, broken));
        addBlocks(bed.part, bed.partKey, 6, 0.0022, blend(0.3, 0.8, smoothStep(0.3, 0.7, broken)));
        const double shattered = smoothStep(0.45, 0.85, broken + 0.5 * n29);
        // Chips are looked up only in shattered places. They are bounded by the rib and keyed by
        // it, so they break at every rib and not just at the towers.
        if (shattered > 0) {
            const Cuts::Piece chip = chips(level);
            addCourse(face, {chip.part, rib, chip.at, column.at, chip.partKey ^ column.partKey, 3, 0.0014},
                      0.75 * shattered, 0.8);
        }
        addGreatJoint(face, column, n11 + n29, smoothStep(-0.12, 0.3, n29 + 0.8 * m11));
        return face;
    }

  private:
    PeriodicNoise2D noise3 = noiseOf(3, 8), noise5 = noiseOf(5, 1), noise11 = noiseOf(11, 2),
                    noise29 = noiseOf(29, 3), noise83 = noiseOf(83, 4), noise167 = noiseOf(167, 5),
                    noise331 = noiseOf(331, 6);
    // Number of pieces, ratio of lengths, most parts, salt: five towers of up to four ribs, nine
    // beds of up to six layers, 37 chip layers of up to four.
    Cuts columns{5, 5, 4, 40961}, beds{9, 6, 6, 7717}, chips{37, 3, 4, 5503};
};

}  // namespace

std::vector<std::uint8_t> paintBlocks(int side) {
    const Blocks blocks;
    const auto size = static_cast<std::size_t>(side), pitch = 4 * size;
    std::vector<std::uint8_t> sharp(pitch * size), bytes(pitch * size);
    inParallel(side, [&](int first, int last) {
        // Each band writes only its own rows, and `blocks` is only read, so the bands need no
        // lock.
        std::uint8_t* texel = &sharp[static_cast<std::size_t>(first) * pitch];
        for (int row = first; row < last; ++row)
            for (int column = 0; column < side; ++column, texel += 4) {
                const Face face = blocks((column + 0.5) / side, (row + 0.5) / side);
                texel[0] = unitToByte(face.height);
                texel[1] = unitToByte(face.tint);
                texel[2] = unitToByte(0.5 + face.slopeU);
                texel[3] = unitToByte(0.5 + face.slopeV);
            }
    });
    // Close by, the hard edges of the blocks would be stairs.
    inParallel(side, [&](int first, int last) {
        for (auto row = static_cast<std::size_t>(first); row < static_cast<std::size_t>(last); ++row) {
            // The rows wrap round, so the softened picture still repeats. Adding `size` before
            // taking 1 keeps the unsigned index of row 0 from running below zero.
            const std::uint8_t* rows[] = {&sharp[(row + size - 1) % size * pitch], &sharp[row * pitch],
                                          &sharp[(row + 1) % size * pitch]};
            for (std::size_t i = 0; i < pitch; ++i) {
                // Four bytes on is the same channel of the next texel; the wrap joins the last
                // texel of a row to its first.
                const std::size_t before = (i + pitch - 4) % pitch, after = (i + 4) % pitch;
                const auto across = [&](const std::uint8_t* of) {
                    return of[before] + 2 * of[i] + of[after];
                };
                // The weights 1, 2, 1 both ways add up to 16, and the 8 rounds to nearest. A lone
                // 255 among zeros becomes 64, with 32 beside it and 16 at the corners; an even 255
                // stays 255.
                bytes[row * pitch + i] = static_cast<std::uint8_t>(
                    (across(rows[0]) + 2 * across(rows[1]) + across(rows[2]) + 8) / 16);
            }
        }
    });
    return bytes;
}
