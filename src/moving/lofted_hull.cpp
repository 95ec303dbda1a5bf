/*
 * Builds a boat into the frame's mesh by sweeping one cross-section along stations from stern to
 * bow, then setting an awning, a deck house and fittings on it. buildLoftedHull turns the real
 * distance into an apparent one, and a short-lived builder uses that to choose the number of
 * strips and the parts to draw. Shapes are given in the boat's own metres and pass through
 * HullFrame::toWorld, which places and scales them relative to the eye. The two sides differ by a
 * sign of -1 or 1, so several steps reorder corners to keep faces turned outwards.
 */
#include "moving/lofted_hull.h"

#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "moving/cloth_and_rope.h"
#include "moving/outdoor_palette.h"

namespace {

// Rows of the section: half the width and the height amidships.
struct SectionRow {
    double halfWidth, height;
};
constexpr SectionRow Bottom{0.69, 0.292}, Knee{1.863, 0.949}, Shoulder{1.817, 1.39}, Deck{1.673, 1.55};

struct Strip {  // between two stations, -1 at the stern to 1 at the bow
    int index;
    double s0, s1;
};

// Holds references to the frame and the look, so both must outlive it; buildLoftedHull makes it as
// a temporary that lasts for the one build call.
struct HullBuilder {
    HullBuilder(const HullFrame& frame, double time, const HullLook& look, double distance)
        : frame(frame), mesh(frame.mesh), time(time), look(look), distance(distance) {}

    // Hull, awning, plates, ends and deck house are built at any distance that buildLoftedHull
    // lets through; the fittings drop out group by group. The gateway's limit of 112 lies a little
    // beyond the 102 of `near`, so on an approaching ferry it appears before the gallery.
    void build() {
        for (const int side : {-1, 1}) addSide(side);
        for (const int side : {-1, 1}) addAwning(side);
        addPlates();
        for (const int end : {-1, 1}) addEnd(end);
        addDeckHouse();
        if (near) {
            for (const int side : {-1, 1}) {
                addGallery(side);
                addFins(side);
                addLamps(side);
                if (look.potted && veryNear) addPots(side);
            }
        }
        if (look.ferryBow && distance < 112) addGateway();
        if (distance <= 720) addMast();
    }

    const HullFrame& frame;
    MeshBuilder& mesh;
    const double time;
    const HullLook& look;
    const double distance;
    // Members are initialised in the order of declaration, so `distance` has to stand above these
    // two and `near` above `strips`.
    const bool near = distance < 102, veryNear = distance < 44;
    const int strips = near ? 16 : distance < 490 ? 8 : 4;

    Strip strip(int i) const { return {i, 2.0 * i / strips - 1, 2.0 * (i + 1) / strips - 1}; }

    void beam(Vec3 from, Vec3 to, double width, Finish finish) {
        addBeam(mesh, from, to, width * frame.scale, finish);
    }
    void localBeam(Vec3 from, Vec3 to, double width, Finish finish) {
        beam(frame.toWorld(from), frame.toWorld(to), width, finish);
    }
    void box(Vec3 centre, Vec3 half, Finish finish) { addHullFrameBox(frame, centre, half, finish); }

    // How far the hull curves up towards its ends.
    double rise(double station, double height) const {
        // The cube of the station's size, positive at both ends, keeps the middle nearly level:
        // 0.125 at half way, 1 at the tips.
        const double f = std::abs(station) * station * station;
        double lift = (0.94 + 0.23 * station) * f;
        // The ferry's bow is pulled down, more so for rows above 1.08. At station 1 the lift is
        // 1.17 - 0.462 = 0.708 for the low rows, close to the stern's 0.71, and about 0.594 for
        // Deck, since 0.243 * 0.47 comes off as well.
        if (look.ferryBow && station > 0)
            lift -= 0.462 * f * f + 0.243 * std::max(height - 1.08, 0.0) * f * f;
        return lift;
    }

    // `side` is a factor and not just a choice: -1 and 1 give the two flanks, 0 the centreline. At
    // either tip the width shrinks to 1 - 0.704 = 0.296 of the section, so Deck goes from 1.673 to
    // about 0.495.
    Vec3 hullSectionPoint(int side, double station, SectionRow row) const {
        const double f = std::abs(station) * station * station;
        return frame.toWorld(
            {side * row.halfWidth * (1 - 0.704 * f), rise(station, row.height) + row.height, 4.95 * station});
    }

    void addBand(int side, const Strip& at, SectionRow from, SectionRow to, Finish finish) {
        // Mirroring the points across the centreline would turn the quad inside out, so the two
        // stations trade places with the side.
        const double first = side > 0 ? at.s0 : at.s1, second = side > 0 ? at.s1 : at.s0;
        addQuad(mesh, hullSectionPoint(side, first, from), hullSectionPoint(side, first, to),
                hullSectionPoint(side, second, to), hullSectionPoint(side, second, from), finish);
    }

    void addSide(int side) {
        for (int i = 0; i < strips; ++i) {
            const Strip at = strip(i);
            addBand(side, at, Bottom, Knee, {look.colour, BoatPaint});
            addBand(side, at, Knee, Shoulder, {Cream, Matte});
            addBand(side, at, Shoulder, Deck, {Brass, BoatMetal});
            if (!near) continue;
            addBand(side, at, {1.862, 0.99}, {1.877, 1.059}, {Clay, BoatPaint});
            const SectionRow rail{1.69, 1.54};
            beam(hullSectionPoint(side, at.s1, rail), hullSectionPoint(side, at.s0, rail), 0.052,
                 {DarkWood, BoatPaint});
            if (i % 2 == 0)
                beam(hullSectionPoint(side, at.s0, {1.87, 0.945}), hullSectionPoint(side, at.s0, Bottom),
                     0.035, {Brass, BoatMetal});
        }
        box({1.08 * side, 0.203, 0}, {0.128, 0.153, 3.01}, {DarkWood, BoatPaint});
        if (near) localBeam({0.78 * side, 0.84, 3.7}, {1.08 * side, 0.197, 2.95}, 0.128, {Brass, BoatMetal});
    }

    void addAwning(int side) {
        const int rows = near ? 5 : 2;
        // Six points are room for five rows and the ridge; raising `rows` needs larger arrays.
        Vec3 before[6], after[6];  // along the stations at both ends of a strip, from the ridge down
        // `x` is the station. Amidships the ridge is at 4.72 + 0.09 = 4.81 and the eave at 3.07,
        // 2.16 out; at the tips the eave has climbed to 3.726 and come in to 1.44, so the cloth
        // flattens towards bow and stern.
        const auto fill = [&](Vec3(&points)[6], double x) {
            const double ridge = 4.72 - 0.56 * std::abs(x) + 0.09 * cosExact(7 * x);
            const double eave = 3.07 + 0.395 * x * x + 0.261 * std::pow(std::abs(x), 6);
            for (int k = 0; k <= rows; ++k) {
                // The squared term makes the cloth fall steeply at the ridge and level out at the
                // eave: at t = 0.5 it has already dropped by 0.75 of the height, less the 0.087 of
                // the sine's bulge.
                const double t = static_cast<double>(k) / rows;
                points[k] = frame.toWorld(
                    {(2.16 - 0.72 * x * x) * t * side,
                     ridge + (eave - ridge) * (1 - (1 - t) * (1 - t)) + 0.087 * sinExact(Pi * t), 4.1 * x});
            }
        };
        fill(after, -1);
        for (int i = 0; i < strips; ++i) {
            // The far edge of one strip becomes the near edge of the next, so neighbours share
            // identical points and each edge is worked out once.
            std::copy(std::begin(after), std::end(after), before);
            fill(after, strip(i).s1);
            for (int k = 0; k < rows; ++k) {
                // Holes need k > 1, and with the two rows of a distant awning k stops at 1, so a
                // torn awning looks whole until `near`. With 16 strips the gaps fall at strips 10,
                // 11, 13 and 14 on the positive side; the brass beams stay.
                const bool gone = look.torn && side > 0 && i > strips / 2 && k > 1 && i % 3 != 0;
                const std::uint32_t colour = k == rows - 1 ? look.colour : i % 4 == 0 ? 0xEAD4AF : Cream;
                if (!gone) addQuad(mesh, before[k], after[k], after[k + 1], before[k + 1], {colour, Canvas});
                if (near && i % 2 == 0) beam(before[k], before[k + 1], 0.036, {Brass, BoatMetal});
            }
            if (near) beam(after[rows], before[rows], 0.064, {Brass, BoatMetal});
        }
    }

    // `order` -1 turns it to face up.
    void addHullCrossPlate(const Strip& at, SectionRow row, int order, std::uint32_t colour) {
        addQuad(mesh, hullSectionPoint(-order, at.s0, row), hullSectionPoint(order, at.s0, row),
                hullSectionPoint(order, at.s1, row), hullSectionPoint(-order, at.s1, row),
                {colour, BoatPaint});
    }

    void addPlates() {
        for (int i = 0; i < strips; ++i) {
            const Strip at = strip(i);
            addHullCrossPlate(at, Bottom, 1, WarmWood);
            addHullCrossPlate(at, Deck, -1, DarkWood);
            if (near)
                beam(hullSectionPoint(0, at.s1, {0, 0.275}), hullSectionPoint(0, at.s0, {0, 0.275}), 0.081,
                     {Clay, Matte});
        }
    }

    // `end` serves as station and as side factor together, so the stern's corners are those of the
    // bow given a half turn, and both caps face outwards.
    void addHullEndCap(int end, SectionRow lower, SectionRow upper, Finish finish) {
        addQuad(mesh, hullSectionPoint(-end, end, upper), hullSectionPoint(end, end, upper),
                hullSectionPoint(end, end, lower), hullSectionPoint(-end, end, lower), finish);
    }

    void addEnd(int end) {
        addHullEndCap(end, Bottom, Knee, {look.colour, BoatPaint});
        addHullEndCap(end, Knee, Shoulder, {Cream, Matte});
        addHullEndCap(end, Shoulder, Deck, {Brass, BoatMetal});
        if (!near) return;
        const bool low = look.ferryBow && end > 0;
        // The post stands at 4.991, just outside the caps at 4.95, and starts from the curved
        // height for 1.08: 2.25 at an ordinary bow, 1.788 at the ferry's.
        const Vec3 post = frame.toWorld({0, rise(end, 1.08) + 1.08, 4.991 * end}), up = frame.up();
        beam(post + (low ? 0.356 : 0.794) * up, post - 0.846 * up, 0.063, {Brass, BoatMetal});
        addRosette(post + 0.072 * end * frame.forward, 0.139 * end * frame.forward);
        for (const int side : {-1, 1})
            beam(hullSectionPoint(side, end, {1.77, 1.526}), post + (low ? 0.356 : 0.476) * up, 0.042,
                 {Clay, BoatPaint});
    }

    void addRosette(Vec3 centre, Vec3 boss) {
        const auto rim = [&](int k) {
            const double angle = k * Pi / 4;
            return centre + 0.224 * (cosExact(angle) * frame.side + sinExact(angle) * frame.up());
        };
        for (int k = 0; k < 8; ++k) {
            beam(rim(k), rim(k + 1), 0.037, {Brass, BoatMetal});
            addFlatTriangle(mesh, centre + boss, rim(k), rim(k + 1), {k % 2 ? Teal : look.colour, Enamel});
        }
    }

    void addDeckHouse() {
        box({0, 1.54, 0}, {1.49, 0.123, 3.54}, {WarmWood, BoatPaint});
        box({0, 2.38, 0}, {1.41, 0.782, 3.17}, {look.colour, BoatPaint});
        // The glowing box is 0.029 wider than the walls on each side but 0.05 shorter at each end,
        // so it shows as a strip of windows along the sides and stays hidden at the ends.
        box({0, 2.383, 0}, {1.439, 0.381, 3.12}, {look.powered ? 0xFFB452u : 0xCB6B35u, BoatLamp});
        for (const int end : {-1, 1}) {
            box({0, 2.57, 3.222 * end}, {1.35, 0.449, 0.066},
                {look.powered ? 0xFFC567u : 0xB95933u, BoatLamp});
            box({0, 2.183, 3.246 * end}, {1.46, 0.079, 0.118}, {Brass, BoatMetal});
            if (near) addEndWindow(end);
        }
    }

    void addEndWindow(int end) {
        for (int i = -3; i <= 3; ++i)
            box({0.376 * i, 2.605, 3.29 * end}, {0.031, 0.476, 0.043}, {DarkWood, BoatPaint});
        // Seven bars leave six gaps, hence the upper limit of 2; each gap gets a V whose point
        // lies midway, 0.188 from either bar.
        for (int i = -3; i <= 2; ++i) {
            const Vec3 low{0.376 * i + 0.188, 2.563, 3.3 * end};
            localBeam({0.376 * i, 2.731, 3.3 * end}, low, 0.018, {Brass, BoatMetal});
            localBeam(low, {0.376 * i + 0.376, 2.731, 3.3 * end}, 0.018, {Brass, BoatMetal});
        }
        box({0, 2.897, 3.3 * end}, {1.39, 0.072, 0.065}, {look.colour, BoatPaint});
    }

    // Pillars, arches and rails along the deck house. The ferry's port side is open to its window.
    void addGallery(int side) {
        const bool window = look.ferryBow && side < 0;
        const double x = 1.547 * side;
        for (const double z : {-3.15, -1.88, -0.607, 0.607, 1.88, 3.15}) {
            box({x, 2.391, z}, {0.081, 0.849, 0.089}, {DarkWood, BoatPaint});
            box({x, 2.988, z}, {0.141, 0.125, 0.146}, {Brass, BoatMetal});
            box({x, 1.779, z}, {0.116, 0.132, 0.147}, {look.colour, BoatPaint});
            // The last pillar has no neighbour ahead to arch towards. For the others the arch
            // peaks 0.604 on and lands at 1.22, close to the next pillar 1.21 to 1.27 away.
            if (z > 2) continue;
            localBeam({x, 2.636, z}, {x, 3.039, z + 0.604}, 0.046, {Cream, Matte});
            localBeam({x, 3.039, z + 0.604}, {x, 2.636, z + 1.22}, 0.046, {Cream, Matte});
            if (!veryNear || window) continue;
            for (const double bar : {0.26, 0.62, 0.99})
                localBeam({x, 2.74, z + bar}, {x, 2.01, z + bar}, 0.016, {DarkWood, BoatPaint});
        }
        box({1.53 * side, 1.994, 0}, {0.063, 0.059, 3.23}, {Brass, BoatMetal});
        box({1.53 * side, 2.741, 0}, {0.049, 0.035, 3.23}, {DarkWood, BoatPaint});
        // The inner rails move apart on the window side: the distance between them grows from
        // 2.593 - 2.254 = 0.339 to 2.701 - 2.053 = 0.648.
        box({1.472 * side, window ? 2.053 : 2.254, 0}, {0.048, 0.029, 3.18}, {Clay, BoatPaint});
        box({1.474 * side, window ? 2.701 : 2.593, 0}, {0.039, 0.018, 3.18}, {DarkWood, BoatPaint});
    }

    void addLamps(int side) {
        for (const double z : {-2.53, 2.53}) {
            const Vec3 lamp = frame.toWorld({1.779 * side, 2.76, z});
            addSmoothFrustum(mesh, lamp, 0.123, 0.11, 0.236, 6, {0xFFB142, BoatLamp});
            addSmoothFrustum(mesh, lamp + 0.23 * WorldUp, 0.17, 0.025, 0.11, 6, {Brass, BoatMetal});
        }
    }

    // Two curved fins astern on each side, with ribbons below them.
    void addFins(int side) {
        for (const int fin : {0, 1}) {
            const double foot = 0.54 * fin - 2.47;
            const auto hemAt = [&](double u) {
                return (0.076 + 0.467 * sinExact(Pi * u)) * frame.forward -
                       (look.torn ? 0.461 : 0.287) * u * frame.up();
            };
            Vec3 last = frame.toWorld({1.55 * side, 1.181, foot}), lastHem = last + hemAt(0);
            for (int l = 1; l <= 7; ++l) {
                const double u = l / 7.0;
                const Vec3 next =
                    frame.toWorld({side * (1.55 + 0.689 * sinExact(0.72 * Pi * u) + 0.269 * u),
                                   1.447 * u * u + 1.289 * u + 1.18 - 0.188 * fin, foot - 1.817 * u});
                const Vec3 hem = next + hemAt(u);
                beam(last, next, 0.049, {Brass, BoatMetal});
                // Torn ribbons lose the last two of their seven pieces, while the brass spine
                // still runs to the tip.
                if (!look.torn || l < 6)
                    addQuad(mesh, last, next, hem, lastHem, {fin == 1 ? Cream : look.colour, Canvas});
                lastHem = hem;
                last = next;
            }
        }
    }

    void addPots(int side) {
        for (const double z : {1.066, 1.641}) {
            const Vec3 pot = frame.toWorld({1.765 * side, 1.594, z}), earth = pot + 0.399 * WorldUp;
            addSmoothFrustum(mesh, pot, 0.13, 0.216, 0.409, 7, {Clay, Matte});
            for (int leaf = 0; leaf < 6; ++leaf) {
                const Vec3 tip =
                    earth + 0.24 * directionFromYaw(2.37 * leaf) + (0.28 + 0.056 * (leaf % 3)) * WorldUp;
                addFlatTriangle(mesh, earth, tip + 0.101 * frame.side, tip - 0.061 * frame.side,
                                {0x6C9338, GreenLeaf});
            }
        }
    }

    void addGateway() {
        box({0, 2.908, 3.682}, {1.389, 0.057, 0.075}, {DarkWood, BoatPaint});
        box({0, 3.777, 3.682}, {1.391, 0.056, 0.084}, {DarkWood, BoatPaint});
        box({0, 3.788, 3.761}, {1.358, 0.019, 0.021}, {Brass, BoatMetal});
        for (const int side : {-1, 1}) {
            const auto at = [&](double x, double y, double z) { return frame.toWorld({x * side, y, z}); };
            box({1.308 * side, 3.334, 3.675}, {0.066, 0.458, 0.07}, {look.colour, BoatPaint});
            box({1.222 * side, 3.332, 3.722}, {0.019, 0.442, 0.02}, {Brass, BoatMetal});
            addQuad(mesh, at(1.33, 2.704, 3.153), at(1.327, 2.869, 3.684), at(1.327, 3.729, 3.684),
                    at(1.33, 3.446, 3.153), {look.colour, Canvas});
            const Vec3 peak = at(0, 4.111, 3.692), eave = at(1.349, 3.77, 3.692);
            addFlatTriangle(mesh, at(0, 3.77, 3.692), peak, eave, {Teal, BoatPaint});
            beam(peak, eave, 0.042, {Brass, BoatMetal});
            // A larger g starts farther from the corner and reaches farther in, so the three brass
            // lines cut across it one inside another.
            for (const double g : {0.08, 0.163, 0.29}) {
                beam(at(1.242, 3.724 - g, 3.758), at(1.202 - g, 3.746, 3.758), 0.018, {Brass, BoatMetal});
                beam(at(1.242, 2.945 + g, 3.758), at(1.202 - g, 2.94, 3.758), 0.018, {Brass, BoatMetal});
            }
        }
    }

    void addMast() {
        const double scale = frame.scale;
        localBeam({0, 5.81, -0.21}, {0, 4.42, -0.21}, 0.06, {Brass, BoatMetal});
        if (near) {
            // The mast's foot at 4.42 is below the awning's ridge there, about 4.78, and this
            // collar from 4.702 to 5.042 covers the place where it comes through.
            addSmoothFrustum(mesh, frame.toWorld({0, 4.702, -0.21}), 0.361 * scale, 0.176 * scale,
                             0.34 * scale, 10, {Brass, BoatMetal});
            addWavingFlag(mesh, frame.toWorld({0, 5.78, -0.21}), 0.31 * frame.side - frame.forward, time,
                          1.78, 0.61, look.colour, look.torn);
        }
        addFacetedFrustum(mesh, frame.toWorld({0, 5.8, -0.21}), 0.119 * scale, 0, 0.261 * scale, 6,
                          {0xFFCA5C, BoatLamp});
        if (!look.powered) return;
        for (const int side : {-1, 1}) {
            const Vec3 from = frame.toWorld({1.216 * side, 0.214, 0.733});
            const Vec3 to = frame.toWorld({1.216 * side, 0.214, -2.963}), beside = 0.046 * side * frame.side;
            // The strip hugs the outer face of the long beam built in addSide, which reaches 1.08
            // + 0.128 = 1.208.
            beam(from, to, 0.051, {0x915431, BoatMetal});
            beam(from + beside, to + beside, 0.024, {0x41B9AA, BoatLamp});
            for (int j = 0; near && j < 5; ++j)
                box({1.216 * side, 0.219, 0.911 * j - 2.942}, {0.085, 0.077, 0.044}, {Brass, BoatMetal});
        }
    }
};

}  // namespace

HullFrame::HullFrame(MeshBuilder& mesh, Vec3 origin, double heading, double scale)
    : mesh(mesh),
      origin(origin),
      side(scale * rightOf(directionFromYaw(heading))),
      forward(scale * directionFromYaw(heading)),
      scale(scale),
      heading(heading) {}

void addHullFrameBox(const HullFrame& frame, Vec3 centre, Vec3 half, Finish finish) {
    addOrientedBox(frame.mesh, frame.toWorld(centre), frame.scale * half, finish, frame.heading);
}

void buildLoftedHull(const HullFrame& frame, double time, const HullLook& look) {
    // Apparent distance: a boat 400 m off seen at zoom 4 counts as 100 and gets the `near` detail,
    // while a half-size one at 60 counts as 120 and does not. Zoom and scale must not be zero.
    const double distance = vectorLength(frame.origin) / (look.zoom * frame.scale);
    if (distance <= 3760) HullBuilder(frame, time, look, distance).build();
}
