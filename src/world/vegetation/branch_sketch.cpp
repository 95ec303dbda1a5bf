// Draws are taken in the order of the lines: each gets its own, since C++ leaves arguments unordered.
#include "world/vegetation/branch_sketch.h"

#include <algorithm>
#include <cmath>

namespace {

using enum StrokeKind;

// Points and lengths are shares of the picture's side, so 0.1 is about 51 texels. Strokes are
// painted in the order in which they are added, later ones on top.
constexpr int Sides[] = {-1, 1};

// Six petals, 60 degrees apart, are turned together by up to one radian either way. The heart
// comes last to lie over their feet; being a leaf, it does not count as petal.
void drawBlossom(BranchSketch& sketch, MapPoint centre, double size) {
    const double turn = -1 + 2 * sketch.nextUnit();
    for (int k = 0; k < 6; ++k) {
        const double shade = sketch.between(0.53, 0.92);
        sketch.stroke(centre, centre + size * mapDirection(k * Pi / 3 + turn), 0.34 * size, 0, shade, Petal);
    }
    sketch.stroke({centre.u, centre.v - 0.27 * size}, {centre.u, centre.v + 0.24 * size}, 0.32 * size, 0,
                  0.92, Leaf);
}

// A twig with pairs of leaves and one at its end.
void growLeafySprig(BranchSketch& sketch, MapPoint base, double angle, double size, bool isShort) {
    const double length = sketch.between(0.83, 1.18) * size;
    const MapPoint twig = length * mapDirection(angle), end = base + twig;
    sketch.stroke(base, end, 0.013 * size, 0.09, sketch.between(0.32, 0.57), Wood);

    // The spacing is one less than the pairs, so the last pair sits at about 0.759 + 0.084 = 0.843
    // of the twig in both forms. The short form also takes fewer draws, so switching it changes
    // all that is grown later in the same sketch.
    const int pairs = isShort ? 5 : 7, spacing = isShort ? 4 : 6;
    for (int i = 0; i < pairs; ++i)
        for (const int side : Sides) {
            const double t = (sketch.between(-0.05, 0.048) + 0.759 * i) / spacing + 0.084;
            const double leaf = (1 - 0.29 * t) * sketch.between(0.26, 0.56) * length;
            // Leaves close up towards the tip, where they stand at a narrower angle and are
            // shorter.
            const double leafAngle = angle + side * sketch.between(0.39, 1.36) * (1 - 0.21 * t);
            const double shade = sketch.between(0.22, 0.841);
            const double halfWidth = sketch.between(0.147, 0.27) * leaf;
            const MapPoint foot = base + t * twig;
            sketch.stroke(foot, foot + leaf * mapDirection(leafAngle), halfWidth, 0, shade, Leaf);
        }
    // The end leaf starts before the end of the twig and covers it. It reaches 0.24 of the length
    // beyond, which counts when a sprig stands near the picture's edge.
    sketch.stroke(end - 0.13 * twig, end + 0.24 * twig, 0.069 * length, 0, sketch.between(0.44, 0.84), Leaf);
}

// Four blossoms, each at most 0.024 from the centre, so that they overlap.
void drawBlossomCluster(BranchSketch& sketch, MapPoint centre) {
    for (int i = 0; i < 4; ++i) {
        const double size = sketch.between(0.009, 0.021);
        const double angle = sketch.between(-3, 3);
        const double distance = 0.024 * sketch.nextUnit();
        drawBlossom(sketch, centre + distance * mapDirection(angle), size);
    }
}

// A spray: a stem of four pieces, each with a limb and its twig to both sides, all set with sprigs.
void growBranchMap(BranchSketch& sketch, bool dense, bool blossoms) {
    // With 8 limbs, 3 joints that bear sprigs and one sprig on top, the dense form has 80 + 33 + 1
    // = 114 sprigs, the open one 40 + 12 + 1 = 53. Dense sprigs are also larger and have seven
    // pairs of leaves in place of five.
    const int sprigsPerLimb = dense ? 10 : 5, sprigsPerJoint = dense ? 11 : 4;
    const double sprigSize = dense ? 1.12 : 0.97;

    // Four pieces of 0.193 end at 0.776. The top sprig adds at most 0.123 * 1.18 * 1.24 = 0.18,
    // which stays inside the picture.
    MapPoint joint{0.5, 0.0041};
    for (int i = 0; i < 4; ++i) {
        const MapPoint next{joint.u + sketch.between(-0.063, 0.071), joint.v + 0.193};
        // Each piece narrows to 0.76 of its width, which is close to where the next begins: 0.019
        // * 0.76 = 0.0144 against 0.0154.
        const double stemWidth = 0.019 - 0.00363 * i;
        sketch.stroke(joint, next, stemWidth, 0.76, 0.5, Wood);

        // Higher limbs are shorter and steeper, which gives the spray its narrowing outline.
        const double limbLength = 0.177 - 0.014 * i, spread = 1.27 - 0.139 * i;
        for (const int side : Sides) {
            const MapPoint foot = joint + sketch.between(0.53, 0.958) * (next - joint);
            const double angle = side * ((0.39 * sketch.nextUnit() - 0.22) + spread);
            const MapPoint elbow = foot + limbLength * mapDirection(angle);
            sketch.stroke(foot, elbow, 0.63 * stemWidth, 0.37, 0.42, Wood);
            const MapPoint tip = elbow + sketch.between(0.094, 0.142) * mapDirection(0.82 * angle);
            sketch.stroke(elbow, tip, 0.004, 0.19, 0.39, Wood);

            for (int j = 0; j < sprigsPerLimb; ++j) {
                const double k = sketch.between(-0.43, 0.981);  // below 0 on the limb, above on its twig
                // A k of -0.43 goes back 43% of the way from the elbow to the foot, a k of 0.5
                // half way on to the tip. The part of the limb nearest the stem stays bare.
                const MapPoint base = elbow + k * (k < 0 ? elbow - foot : tip - elbow);
                const double sprigAngle = angle + sketch.between(-1.39, 1.49);
                double size = sketch.between(0.071, 0.146) * sprigSize;
                // Painting cuts strokes off at the picture's edge, so sprigs that start high up
                // are made shorter and lose less there.
                if (base.v > 0.68) size *= 0.719;
                growLeafySprig(sketch, base, sprigAngle, size, !dense);
                // Every second sprig carries a cluster near its end. With five sprigs to a limb
                // that makes three, so 24 clusters on the whole spray.
                if (blossoms && j % 2 == 0)
                    drawBlossomCluster(sketch, base + size * mapDirection(sprigAngle));
            }
        }
        // The first piece gets no sprigs at its upper joint, which leaves the lower stem visible.
        if (i >= 1)
            for (int j = 0; j < sprigsPerJoint; ++j) {
                const double size = sketch.between(0.078, 0.151);
                const double angle = sketch.between(-1.48, 1.48);
                growLeafySprig(sketch, next, angle, size, !dense);
            }
        joint = next;
    }
    growLeafySprig(sketch, joint, 0, 0.123, false);
}

// A feathered frond: ribs to both sides of the stem, with pairs of leaflets.
void growFrondMapLayer(BranchSketch& sketch) {
    // Twelve pieces of 0.07475 reach 0.904, and the end leaf of 0.079 takes the frond to 0.983,
    // just inside the picture.
    MapPoint joint{0.5, 0.007};
    for (int a = 0; a < 12; ++a) {
        const double d = a / 12.0;
        const MapPoint next{joint.u + 0.017 * cosExact(6.45 * d), joint.v + 0.07475};
        sketch.stroke(joint, next, (1 - d) * 0.0077 + 0.002, 0.87, 0.63, Wood);

        // The square root keeps the frond broad for long and narrows it quickly at the top. The
        // reach falls from 0.387 to 0.112, and the number of leaflet pairs on a rib with it, from
        // 3 + 10 = 13 to 3 + 3 = 6.
        const double reach = 0.387 * std::sqrt(1 - d), spread = 1.24 - 0.37 * d;
        const int leaflets = 3 + static_cast<int>(27 * reach);
        for (const int side : Sides) {
            const double angle = side * (spread + sketch.between(-0.1, 0.091));
            const MapPoint foot = joint + sketch.between(0.28, 0.81) * (next - joint);
            const MapPoint tip = foot + sketch.between(0.73, 1) * reach * mapDirection(angle);
            sketch.stroke(foot, tip, 0.0047, 0.21, 0.4, Wood);
            for (int j = 0; j < leaflets; ++j) {
                const double along = 0.918 * j / leaflets + 0.04;
                const double length = (1 - 0.42 * along) * 0.065 * sketch.between(0.61, 1.07);
                const MapPoint base = foot + along * (tip - foot);
                for (const int k : Sides) {
                    const double leafletAngle = angle + k * sketch.between(0.53, 1.45);
                    sketch.stroke(base, base + length * mapDirection(leafletAngle), 0.098 * length, 0.06,
                                  sketch.between(0.26, 0.79), Blade);
                }
            }
        }
        joint = next;
    }
    sketch.stroke(joint, {joint.u, joint.v + 0.079}, 0.013, 0.09, 0.72, Leaf);
}

// A leaning stem with staggered side branches, each a narrow plume of paired leaves.
void growBranchLimbs(BranchSketch& sketch) {
    // One draw bows the whole stem. The factor 0.46 - h changes its sign on the way, and its 13
    // values add up to nearly 0, so the top comes back over the root.
    const double lean = sketch.between(-0.023, 0.023);
    MapPoint joint{0.5, 0.008};
    for (int d = 0; d < 13; ++d) {
        const double h = d / 13.0;
        const MapPoint next{joint.u + 0.0054 * sinExact(7.64 * h) + (0.46 - h) * lean,
                            joint.v + 0.06661538461538462};
        // The sine is taken between 0.226 and 0.912 of Pi, where it is positive, as the broken
        // power needs. The side branches are longest a little over a third of the way up.
        const double reach = 0.403 * powExact(sinExact((0.743 * h + 0.226) * Pi), 0.753);
        const double spread = 1.407 - 0.64 * h, plume = (1 - 0.61 * h) * 0.0271;
        for (const int side : Sides) {
            const MapPoint foot = joint + (side < 0 ? 0.23 : 0.579) * (next - joint);
            const double angle = side * ((0.159 * sketch.nextUnit() - 0.083) + spread);
            const double length = sketch.between(0.841, 1) * reach;
            const double width = sketch.between(0.841, 1.143) * plume;
            const double shade = sketch.between(0.321, 0.561) + 0.079 * h;
            const MapPoint along = mapDirection(angle), tip = foot + length * along;
            // A broad blade fills the middle of the plume, the leaves go over it, and a thin
            // lighter rib is drawn last so that they do not hide it.
            sketch.stroke(foot, tip, 0.711 * width, 0.088, shade, Blade);

            const int leaves = 5 + static_cast<int>(22 * length);
            for (int j = 0; j < leaves; ++j) {
                // Lies strictly between 0 and 1, so no leaf sits on the foot or the tip. The root
                // below makes the leaves longest towards the middle: at w = 0.5 a leaf is (0.893 +
                // 0.43) * 0.781 = 1.03 plume widths long.
                const double w = (j + 1.0) / (leaves + 1);
                // The leaf starts a little behind its place and so slants forward along the
                // branch.
                const MapPoint place = foot + w * length * along, base = place - 0.422 * width * along;
                const double leaf = (0.893 * std::sqrt(4 * w * (1 - w)) + 0.43) * width * (1 - 0.438 * w);
                for (const int k : Sides) {
                    const MapPoint end = place + leaf * mapDirection(angle + k * (1.061 - 0.33 * w));
                    sketch.stroke(base, end, (1 - 0.429 * w) * 0.0137, 0.094,
                                  sketch.between(-0.043, 0.164) + shade, Leaf);
                }
            }
            sketch.stroke(foot, tip, 0.00284, 0.213, shade + 0.128, Blade);
        }
        // Here the stem is drawn after its side branches and covers their feet. It is a blade, not
        // wood: this picture has no wood at all.
        sketch.stroke(joint, next, (1 - h) * 0.0083 + 0.0016, 0.913, 0.489 + 0.173 * h, Blade);
        joint = next;
    }
    sketch.stroke(joint, {joint.u - 0.011, joint.v + 0.111}, 0.018, 0.064, 0.657, Leaf);
}

struct TuftKind {
    int stems, tallEvery;  // every n-th stem is tall; 0: none
    // The factor applies to low stems only, since tall ones draw a width of their own. The
    // greatest height is for tall stems only, so it has no effect where tallEvery is 0.
    double widthFactor, tallestHeight;
    bool flowering;  // leafy stems, tall ones with a blossom; otherwise tall ones end in a feather
};
// Every third of 23 stems makes 8 tall ones with blossoms, every sixth of 31 makes 6 with
// feathers. Stem 0 is always tall in both.
constexpr TuftKind Grass{69, 0, 1, 0, false}, Flowers{23, 3, 0.63, 0.928, true},
    Feathers{31, 6, 1.78, 0.849, false};

// A feather of small petals that bends over at the end of a tall stem.
void growFeather(BranchSketch& sketch, MapPoint base, double lean) {
    // The last piece of a stem is turned by (1.39 * 6 / 7 + 0.191) = 1.382 times its lean, so with
    // 1.384 the feather carries on in the same direction.
    const double length = sketch.between(0.079, 0.109), bend = 1.384 * lean;
    const MapPoint rib = length * mapDirection(bend);
    // The rib is recorded as well as the stem, so that the smaller mips keep the feather.
    sketch.segments.push_back({base, base + rib});
    sketch.stroke(base - 0.076 * rib, base + rib, 0.0073, 0.503, 0.68, Blade);
    for (int j = 0; j < 19; ++j) {
        const double f = j / 19.0, size = 1 - 0.409 * f;
        // The petals alternate between the sides, and lie closer to the rib towards its end.
        const double angle = bend + (j % 2 ? 1 : -1) * sketch.between(0.31, 0.957) * (1 - 0.448 * f);
        const MapPoint foot = base + f * rib;
        sketch.stroke(foot, foot + 0.036 * size * mapDirection(angle), 0.0084 * size, 0.12,
                      sketch.between(0.49, 0.832), Petal);
    }
}

// A tuft of bending stems from one root.
void growBranches(BranchSketch& sketch, const TuftKind& kind) {
    for (int n = 0; n < kind.stems; ++n) {
        const bool isTall = kind.tallEvery > 0 && n % kind.tallEvery == 0;
        // These draws are taken for tall stems too, though height and width are then replaced.
        // Leaning stems are shorter: at the full lean of 1.04 the factor is 0.75.
        double lean = sketch.between(-1.04, 1.04);
        double height = (1 - 0.24 * std::abs(lean)) * sketch.between(0.28, 0.943);
        MapPoint joint{(0.26 * sketch.nextUnit() - 0.13) + 0.5, 0.005};
        const double shade = sketch.between(0.22, 0.754);
        double width = sketch.between(0.0023, 0.0086) * kind.widthFactor;
        if (isTall) {
            lean *= 0.456;
            height = sketch.between(0.528, kind.tallestHeight);
            width = sketch.between(0.0063, 0.0101);
        }
        // At the last piece a tall stem still has 0.8 of its width, enough to carry its blossom or
        // feather; a low one has 0.2 and ends in a point.
        const double taper = isTall ? 0.234 : 0.93;
        for (int i = 0; i < 7; ++i) {
            const double h = i / 7.0;
            // The bend grows from piece to piece, so the stem arches over. The height is therefore
            // measured along the stem, not straight up.
            const double angle = sketch.between(-0.08, 0.073) + (1.39 * h + 0.191) * lean;
            const MapPoint piece = height / 7 * mapDirection(angle), next = joint + piece;
            if (isTall) sketch.segments.push_back({joint, next});
            // Strokes fade at their ends, so each piece overlaps its neighbours; without this,
            // gaps would show at the bends.
            sketch.stroke(joint - 0.058 * piece, next + 0.035 * piece, (1 - taper * h) * width,
                          i == 6 && !isTall ? 0.01 : 0.967, (0.46 * h + 0.72) * shade, Blade);
            if (kind.flowering && i >= 1 && i <= 4) {
                // Adding n to i makes neighbouring stems start their leaves on opposite sides.
                const double leafAngle = lean + 0.954 * ((i + n) % 2 ? 1 : -1);
                sketch.stroke(next, next + sketch.between(0.055, 0.128) * mapDirection(leafAngle), 0.016, 0,
                              shade, Leaf);
            }
            joint = next;
        }
        if (isTall && kind.flowering) drawBlossom(sketch, joint, sketch.between(0.024, 0.043));
        if (isTall && !kind.flowering) growFeather(sketch, joint, lean);
    }
}

struct NeedleKind {
    int pieces, tuftsPerPiece;
    // In radians from the upward direction of the stem; the side gives the sign.
    double angleMin, angleMax;    // of the side branches
    double length, swell, taper;  // of the side branches, from foot to top
};
// A fir's branches reach 0.309 at the foot, 0.389 a third of the way up and 0.066 at the top. A
// pine has no swell and only gets narrower, from 0.403 to 0.089.
constexpr NeedleKind Fir{17, 4, 0.87, 1.46, 0.215, 0.208, 0.096}, Pine{13, 3, 0.89, 1.84, 0.403, 0, 0.34};

// A short shoot with three needles to each side.
void growNeedles(BranchSketch& sketch, MapPoint foot, double angle, double length) {
    const double shade = sketch.between(0.235, 0.711);
    const MapPoint shoot = length * mapDirection(angle);
    // The shoot is far wider than its needles and gives them a closed green ground. They go on
    // top, in shades near its own.
    sketch.stroke(foot, foot + shoot, 0.019, 0.3, shade, Blade);
    for (int n = 0; n < 6; ++n) {
        const double needleAngle = angle + (n % 2 ? 1 : -1) * sketch.between(0.358, 1.24);
        const double needle = sketch.between(0.024, 0.048);
        const double needleShade = sketch.between(0.74, 1.29) * shade;
        const double halfWidth = sketch.between(0.002, 0.0047);
        // The needles start at even distances, from 0.1 / 6 to 5.1 / 6 of the shoot.
        const MapPoint base = foot + (n + 0.1) / 6 * shoot;
        sketch.stroke(base, base + needle * mapDirection(needleAngle), halfWidth, 0.071, needleShade, Blade);
    }
}

// A conifer's branch: side branches of three bending pieces, thick with needles.
void growBranchPattern(BranchSketch& sketch, const NeedleKind& kind) {
    MapPoint joint{0.5, 0.004};
    for (int i = 0; i < kind.pieces; ++i) {
        const double h = i / double(kind.pieces);
        // The height is divided by the number of pieces, so both kinds end at 0.877 and leave room
        // for the sprig on top.
        const MapPoint next{joint.u + sketch.between(-0.013, 0.011), joint.v + 0.873 / kind.pieces};
        sketch.stroke(joint, next, 0.018 - 0.012 * h, 0.86, 0.397, Wood);
        for (const int side : Sides) {
            // The two lowest pieces keep their branches and take no draw here; above them about
            // one branch in thirty is left out.
            if (i >= 2 && sketch.nextUnit() > 0.966) continue;  // a gap
            MapPoint foot = joint + sketch.between(0.05, 0.96) * (next - joint);
            const double angle = side * sketch.between(kind.angleMin, kind.angleMax);
            const double reach = kind.length + kind.swell * sinExact(Pi * h + 0.47) - kind.taper * h;
            const double length = sketch.between(0.78, 1.01) * std::max(reach, 0.063);
            for (int j = 0; j < 3; ++j) {
                // Each piece turns 0.128 back towards the stem's direction, so the branch curves
                // upwards: 1.2, 1.072, 0.944.
                const double pieceAngle = angle - 0.128 * side * j;
                const MapPoint end = foot + length / 3 * mapDirection(pieceAngle);
                sketch.stroke(foot, end, 0.006 - 0.0016 * j, 0.65, 0.414, Wood);
                for (int l = 0; l < kind.tuftsPerPiece; ++l) {
                    // Each tuft gets its own equal part of the piece and a random place in it, so
                    // the tufts never all gather in one spot.
                    const MapPoint place = foot + (sketch.nextUnit() + l) / kind.tuftsPerPiece * (end - foot);
                    double tuftAngle = pieceAngle - side * sketch.between(0.17, 1.89);
                    // The first and fourth tufts of a piece point to the outer side, the others to
                    // the inner one: two of four on a fir, one of three on a pine.
                    if (l % 3 == 0) tuftAngle = pieceAngle + side * sketch.between(0.25, 0.95);
                    const double tuft = sketch.between(0.054, 0.116) * (0.856 + 0.34 * length - 0.147 * h);
                    growNeedles(sketch, place, tuftAngle, tuft);
                }
                foot = end;
            }
        }
        joint = next;
    }
    growLeafySprig(sketch, joint, 0, 0.078, true);
}

// All petals share one root beside the centre, while their tips lie on a circle around it. Those
// on the side of the root are therefore shorter, and the flower seems tilted. The heart is drawn
// last as wood, which sets it apart from the petals in the texture.
void growFlower(BranchSketch& sketch, MapPoint centre, double heading, double radius) {
    const MapPoint petalRoot = centre + 0.19 * radius * mapDirection(heading - 0.32);
    for (int j = 0; j < 7; ++j)
        sketch.stroke(petalRoot, centre + radius * mapDirection(2 * Pi * j / 7 + heading), 0.319 * radius, 0,
                      sketch.between(0.62, 0.93), Petal);
    sketch.stroke({centre.u, centre.v - 0.25 * radius}, {centre.u, centre.v + 0.25 * radius}, 0.27 * radius,
                  0.93, 0.94, Wood);
}

// A dense spray with 21 stalks of five flowers.
void growFloweringBranchMap(BranchSketch& sketch) {
    // The spray comes first, so that the stalks and flowers lie on top of its leaves.
    growBranchMap(sketch, true, false);
    for (int i = 0; i < 21; ++i) {
        const int side = i % 2 ? 1 : -1;
        MapPoint foot, top;
        foot.v = sketch.between(0.241, 0.77);
        // Needs foot.v, so that is drawn first. Stalks keep closer to the stem higher up: the
        // factor falls from 0.861 at the lowest foot to 0.623 at the highest.
        foot.u = 0.518 + (0.97 - 0.451 * foot.v) * sketch.between(0.021, 0.249) * side;
        top.u = foot.u + sketch.between(0.039, 0.108) * side;
        top.v = foot.v + sketch.between(0.052, 0.124);
        sketch.stroke(foot, top, 0.0048, 0.28, 0.561, Wood);
        for (int flower = 0; flower < 5; ++flower) {
            const double heading = sketch.between(-Pi, Pi);
            // The heading both places the flower around the top of the stalk and turns its petals,
            // so the petal root shifts roughly away from the stalk.
            const MapPoint centre = top + sketch.between(0.035, 0.087) * mapDirection(heading);
            sketch.stroke(top, centre, 0.0027, 0.24, 0.429, Wood);
            growFlower(sketch, centre, heading, sketch.between(0.011, 0.024));
        }
    }
}

}  // namespace

// The seed depends on the layer alone, so sketches can be grown in any order or at the same time.
// The number is also the layer's place in the texture: a new picture needs a case here and a
// larger BranchMapLayers. A number without a case gives an empty sketch. Only the tall stems of
// layers 5 and 6 record segments for the mips.
BranchSketch growBranchSketch(int layer) {
    BranchSketch sketch;
    sketch.state = branchSketchSeed(layer);
    switch (layer) {
        case 0:
            growBranchMap(sketch, false, false);
            break;
        case 1:
            growBranchMap(sketch, true, false);
            break;
        case 2:
            growFrondMapLayer(sketch);
            break;
        case 3:
            growBranchLimbs(sketch);
            break;
        case 4:
            growBranches(sketch, Grass);
            break;
        case 5:
            growBranches(sketch, Flowers);
            break;
        case 6:
            growBranches(sketch, Feathers);
            break;
        case 7:
            growBranchMap(sketch, false, true);
            break;
        case 8:
            growBranchPattern(sketch, Fir);
            break;
        case 9:
            growBranchPattern(sketch, Pine);
            break;
        case 10:
            growFloweringBranchMap(sketch);
            break;
    }
    return sketch;
}
