// The player from outside: a sash and a wrap hang in the air around a small warm flame.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/hall_zones.h"
#include "moving/draped_cloth.h"
#include "moving/members.h"
#include "vimana/hall.h"

namespace {

double square(double x) { return x * x; }

// ---- Inside the hall the cloth stays within the walls of its room

Vec3 nearestWithin(std::initializer_list<Rect> areas, Vec3 p) {
    // Only the ground position is moved; the height stays as it was. A point already inside one of
    // the areas is 0 m from it and comes back unchanged, and on a tie the earlier area wins.
    Vec3 nearest;
    double least = 1e9;
    for (const Rect& area : areas) {
        const Vec3 q{std::clamp(p.x, area.x0, area.x1), p.y, std::clamp(p.z, area.z0, area.z1)};
        const double away = horizontalLength(q - p);
        if (away >= least) continue;
        least = away;
        nearest = q;
    }
    return nearest;
}

// Out of the hole above a stair: to the side where the feet are, or past its nearer end.
Vec3 besideStair(Vec3 p, const Rect& hole, double feetX) {
    // While the feet are between the hole's two sides the cloth may hang over it; only from beside
    // the stair is it pushed out.
    if (!contains(hole, p.x, p.z) || (feetX > hole.x0 && feetX < hole.x1)) return p;
    const double side = feetX < hole.x0 ? hole.x0 : hole.x1;
    const double end = p.z - hole.z0 < hole.z1 - p.z ? hole.z0 : hole.z1;
    // The shorter way out is taken. With the feet at x 0, cloth at x 1.2 over StairUp is 0.154 m
    // from the side at 1.046 and goes there, unless the nearer end is closer still.
    if (std::abs(p.x - side) < std::abs(p.z - end))
        p.x = side;
    else
        p.z = end;
    return p;
}

Vec3 withinDeck(Vec3 p, Vec3 feet) {
    // The share of the gangway that is open to the cloth: 1 once the feet are past the deck's
    // edge, before that growing over 0.2 m of sideways approach. With the feet at x 0.707 it is
    // 0.5, so cloth may reach 1.25 m out, to z -8.78. A plain yes or no would make the cloth jump.
    const double before = feet.z < -7.53 ? 1 : clamp01((0.807 - std::abs(feet.x)) / 0.2);  // the gangway
    const Rect deck{-3.031, 3.031, -7.53, 10}, gangway{-0.807, 0.807, -7.53 - 2.5 * before, -7.53};
    constexpr Rect StairUp{1.046, 2.818, LookoutStairHead, 2.47},
        StairDown{-2.787, -1.013, LowerStairFoot, 2.47};
    // The two holes lie on opposite sides of x 0, so leaving one cannot land the cloth in the
    // other.
    return besideStair(besideStair(nearestWithin({deck, gangway}, p), StairUp, feet.x), StairDown, feet.x);
}

// Where its side is open, cloth may hang out as soon as the player stands there.
Vec3 withinLookout(Vec3 p, Vec3 feet, double brace) {
    // Grows from 0 to 1 over the first 0.2 m inside either end of the band, so the cloth is let
    // out gradually.
    const double there = clamp01(std::min(feet.z - ActionBandStern, ActionBandBow - feet.z) / 0.2);
    // Up to 1.7 m, or 2.615 m with brace at 1. At 0 the second area lies wholly within the first
    // and adds nothing.
    const double out = there * (1.7 + 0.915 * brace);
    return nearestWithin({{-3.252, 3.252, -5.3, 0.553}, {-3.252 - out, 0, -5.071, -2.991}}, p);
}

// Takes and returns hall coordinates. A case sets the limits that differ and leaves the sideways
// clamp to the end; deck and lookout are made of more than one area and return their own result.
// The feet matter only to those two.
Vec3 withinZone(const JourneyState& journey, Vec3 p, Vec3 feet) {
    double half = 3.031;
    switch (journey.place) {
        case WalkZone::sternStair:
            half = 0.789;
            break;
        case WalkZone::deck:
            return withinDeck(p, feet);
        case WalkZone::lowerStair:
            p.x = std::clamp(p.x, -2.535, -1.265);
            break;
        case WalkZone::lowerRoom:
            p.z = std::clamp(p.z, -5.339, -1.579);
            p.y = std::min(p.y, 2.491);
            half = 3.133;
            break;
        case WalkZone::portStair:
        case WalkZone::starboardStair:
            p.z = std::clamp(p.z, -3.264, -1.916);
            half = 5.37;
            break;
        case WalkZone::lookoutStair:
            p.x = std::clamp(p.x, 1.297, 2.567);
            break;
        case WalkZone::lookout:
            return withinLookout(p, feet, journey.brace);
        default:
            break;
    }
    p.x = std::clamp(p.x, -half, half);
    return p;
}

// Keeps a point, given in metres from the eye, within the limits of the player's place. Those
// limits are in hall coordinates, so the eye is added to get a world point, which is turned into
// the hall's frame, clamped and brought back. With `aboard` set the point is returned as it is.
Vec3 clampFigurePoint(const MovingFrameContext& context, Vec3 point) {
    const JourneyState& journey = context.journey;
    const Vec3 feet = context.hallFeet;
    if (journey.aboard) return point;
    const auto inHall = [&] { return worldToHall(journey, context.hall, point + context.camera.eye); };
    if (journey.place != WalkZone::outside) return context.hallPoint(withinZone(journey, inHall(), feet));
    const bool beforeGangway =
        feet.z > -10 && feet.z < SternStairHead && std::abs(feet.x) < 3.24 && std::abs(feet.y) < 2.6;
    if (!beforeGangway) return point;
    // How far the point reaches past z -8.345 towards the hall, in metres.
    const double beyond = inHall().z + 8.345;
    // What is left of the overshoot is 0.201 * beyond / (beyond + 0.201), which nears 0.201 m
    // without reaching it, so the cloth slows down instead of being cut off flat. An overshoot of
    // 1 m is pulled back by 0.833 m and keeps 0.167 m.
    return beyond > 0 ? point - beyond * beyond / (beyond + 0.201) * context.hall.forward : point;
}

// ---- The shapes. Axes: right, up, facing; u runs from the top to the hem, v across.

struct Folds {
    double bow;      // 0 at both ends of the cloth, 1 in the middle
    double flutter;  // of the wind
};

Folds foldsAt(const MovingFrameContext& context, double u) {
    const double wind = context.windStrength, time = context.watch;
    // Two waves of fixed speed are blended by the wind. A single wave whose speed followed the
    // wind would have its whole elapsed time rescaled at each change, and its phase would race.
    const double calm = sinExact(1.44 * time - 3.62 * u), blown = sinExact(3.11 * time - 3.62 * u);
    return {sinExact(Pi * u),
            blend(calm, blown, wind) * (0.027 * context.journey.strideWeight + 0.015 + 0.043 * wind)};
}

// About two waves lie across the cloth from v -1 to 1 and slant a little with u. Sash, sleeve and
// wrap share them; the result stays within 0.033 m.
double rippleAt(double u, double v) {
    return 0.025 * cosExact(6.17 * v - 1.326 * u) + 0.008 * sinExact(10 * v + u);
}

// `blown` is measured along the wind, whichever way the figure faces; the other three offsets turn
// with the figure.
Vec3 figurePoint(const MovingFrameContext& context, double right, double up, double facing, double blown) {
    return context.figure + right * context.right + up * WorldUp + facing * context.facing +
           blown * context.windDirection;
}

// The sash where it hangs.
auto hangingSash(const MovingFrameContext& c, double u) {
    // What depends on u alone is worked out once here; the returned function then needs only v for
    // each point across.
    const double wind = c.windStrength, stride = c.journey.strideWeight, slow = c.journey.turnRateSlow;
    const auto [s, f] = foldsAt(c, u);
    // The angle, in radians, by which the breadth turns from `right` towards `facing`. It changes
    // with u, which twists the sash on its way down.
    const double angle = 1.414 * sinExact(4.58 * u - 0.61) + 0.286 - 0.797 * c.moored * u + 0.339 * wind;
    // Half the breadth, since v goes from -1 to 1: with `moored` at 0 it is 0.116 at the top, 0.23
    // in the middle and 0.162 at the hem.
    const double width = 0.091 * s + 0.116 + 0.046 * u + 0.072 * c.moored * u;
    const double u2 = u * u, cosine = cosExact(angle), sine = sinExact(angle);
    // With flutter and the other weights at 0 the sash falls from 1.562 m to 0.166 m above the
    // figure's origin. `drop` lowers the top by 0.176 and lifts the hem by 1.094, which gathers
    // the cloth.
    const double up = (0.21 * c.mooredPulse + 0.491 * c.moored) * u2 + 1.562 - 1.396 * u +
                      0.184 * stride * u + (1.27 * u - 0.176) * c.drop + 0.193 * f;
    const double right = -0.219 - 0.153 * sinExact(5.36 * u + 0.51) - 0.16 * u + 0.112 * u2 -
                         0.293 * c.moored * u - 0.306 * slow * u - 0.294 * c.drop * u - 0.103 * c.reach.hold +
                         f * u + 0.118 * c.lean * u2;
    const double facing = 0.147 * sinExact(6.17 * u - 0.93) + 0.061 - 0.243 * s - 0.157 * c.moored * u -
                          0.42 * stride * u2 - 0.214 * c.drop * u2 + 0.083 * f + 0.127 * c.lean * u2;
    // The context is held by reference, so this function must not outlive it; the rest is copied.
    return [=, &c](double v) {
        // The gust is 0 at the edge v -1 and full at the edge v 1, so the wind lifts one side of
        // the sash.
        const double out = width * v, ripple = rippleAt(u, v), gust = square((v + 1) / 2) * wind;
        return figurePoint(c, right + (cosine * out - sine * ripple),
                           up + (0.043 * cosExact(6.14 * v) + 0.107 * v) * u2 * u +
                               (0.138 * wind + 0.123 * gust) * u2 + (0.436 * c.moored - 0.176) * out,
                           facing + (sine * out + cosine * ripple), 0.513 * u2 + 0.113 * gust);
    };
}

// The sash as a narrow sleeve that dips before it rises to the hand.
auto reachingSleeve(const MovingFrameContext& c, double u) {
    const double hold = c.reach.hold, s = sinExact(Pi * u);
    const Vec3 shoulder = c.figure - (0.379 + 0.547 * hold) * c.right + (0.731 - 0.395 * hold) * WorldUp -
                          0.351 * hold * c.facing;
    const Vec3 elbow = 0.511 * WorldUp - 0.119 * c.right - 0.178 * c.facing;
    // The cloth is split at u 0.213: up to there `a` brings it from above the shoulder to the
    // shoulder, and from there `e` carries it to the hand. At the split a is 1 and e is 0, so the
    // two parts meet.
    const double e = clamp01((u - 0.213) / 0.787), a = clamp01(u / 0.213);
    // The dip is up to 0.197 m, or 0.032 m with hold at 1. Its sine is 0 at both ends, so the end
    // of the sleeve still meets the hand.
    const Vec3 base = shoulder + square(1 - a) * elbow - 0.084 * sinExact(Pi * a) * c.right -
                      0.077 * s * c.right - sinExact(Pi * e) * (0.197 - 0.165 * hold) * WorldUp;
    // Starts at 0.918, is widest about a fifth of the way along and ends at 0, so the sleeve
    // closes at the hand.
    const double width = sinExact((0.63 * e + 0.37) * Pi);
    return [=, &c](double v) {
        // When both hands reach, the sash takes the place 0.126 m to the left; wrapAt takes the
        // one as far to the right.
        const double aside = 0.053 * v - (c.reach.bothHands ? 0.126 : 0);
        const Vec3 way = c.reach.point + aside * c.right - shoulder;
        // The cross product is horizontal, so nothing cancels the upward 0.767, and there is a
        // direction to normalise even when the way points straight up.
        const Vec3 across =
            normalize3(0.734 * cross(normalize3(way), WorldUp) + 0.767 * WorldUp - 0.199 * c.right);
        return base + e * way + width * (0.149 * v + rippleAt(u, v)) * across +
               0.031 * sinExact(5.6 * v) * s * WorldUp;
    };
}

// Blends from the hanging sash to the sleeve by reach.weight. Only the hanging shape is clamped to
// the room, because the sleeve has to end at the hand wherever that is.
auto sashAt(const MovingFrameContext& c, double u) {
    return [&c, hanging = hangingSash(c, u), reaching = reachingSleeve(c, u)](double v) {
        const Vec3 rest = clampFigurePoint(c, hanging(v));
        return c.reach.weight > 0 ? rest + c.reach.weight * (reaching(v) - rest) : rest;
    };
}

auto wrapAt(const MovingFrameContext& c, double u) {
    const double wind = c.windStrength, stride = c.journey.strideWeight, hold = c.reach.hold;
    const auto [s, f] = foldsAt(c, u);
    // The seventh power keeps the uneven edge to the hem: it is 0.008 at u 0.5 and 0.48 at u 0.9.
    const double u2 = u * u, u7 = u2 * u2 * u2 * u, width = 0.051 * s + 0.149;
    const double turn = sinExact(1.696 - 1.12 * cosExact(5.413 * u) - 0.41 * c.moored);
    const double right = 0.829 * u - 0.413 + 0.053 * s + 0.091 * c.journey.turnRate - 0.537 * hold +
                         u2 * (0.127 * c.moored + 0.19 * c.mooredPulse + 0.471 * c.drop) -
                         0.274 * c.lean * u2;
    // At rest the wrap climbs from 1.43 m to about 1.69 m near its middle and ends at 1.14 m,
    // while `right` goes from -0.41 to 0.42, so it arches over the figure from side to side.
    const double up = 0.438 * sinExact((0.944 * u + 0.081) * Pi) + 1.318 - 0.142 * u + 0.069 * hold +
                      (0.223 * c.mooredPulse + 0.23 * c.moored + 0.373 * c.drop + 0.121 * hold) * u2 -
                      0.213 * c.lean * u;
    const double facing = 0.274 * c.mooredPulse * u + 0.163 * cosExact(3.67 * u - 0.904) - 0.019 -
                          0.337 * hold - 0.084 * stride + f * u - 0.171 * c.drop + 0.322 * c.lean * u2;
    // Only a reach with both hands draws the wrap along; its top stays where it is and the pull
    // grows towards the hem.
    const double taken = c.reach.bothHands ? ramp(u, 0.087, 0.894) * c.reach.weight : 0;
    // `s` comes from a structured binding, which a lambda cannot capture by default before C++20,
    // so it is copied by name.
    return [=, &c, s = s](double v) {
        const double out = width * v;
        const double edge = 0.028 * cosExact(13 * v) + 0.019 * sinExact(7 * v) + 0.033 * v -
                            0.056 * expExact(-square(6.1 * (v + 0.15)));
        const Vec3 point = clampFigurePoint(
            c, figurePoint(c, right + 0.057 * v + (2 * u - 1) * 0.589 * out,
                           up + u7 * edge + 0.102 * wind * v * u2 + 0.514 * out * s + rippleAt(u, v),
                           facing + turn * out, 0.092 * u2 + 0.05 * v));
        // The pull to the hand comes after the clamp, as in sashAt, so that the room's limits do
        // not hold the hem back from the hand.
        if (taken <= 0) return point;
        const Vec3 hand = c.reach.point + (0.126 + 0.048 * v) * c.right + 0.014 * sinExact(Pi * v) * WorldUp;
        return point + taken * (hand - point);
    };
}

// ---- The flame before the chest

Vec3 flamePoint(const MovingFrameContext& c) {
    const double hold = c.reach.hold;
    // The flame goes through the same clamp as the cloth, so that a wall does not part them. The
    // wind has no share in its place; it only bends the tip, in buildCarriedFlame.
    return clampFigurePoint(
        c, figurePoint(c, 0.173 * c.journey.turnRate - 0.067 - 0.558 * hold,
                       1.238 - 0.148 * hold - 0.263 * c.drop + 0.066 * c.mooredPulse,
                       0.143 * c.journey.strideWeight + 0.044 - 0.259 * hold + 0.374 * c.drop, 0));
}

// What the flame lights, the top byte of the colour says.
void lightCloth(MeshBuilder& mesh, std::size_t first, Vec3 flame) {
    // Goes on to the end of the mesh, so nothing but cloth may have been added since `first`.
    for (std::size_t i = first; i < mesh.vertices.size(); ++i) {
        MeshVertex& vertex = mesh.vertices[i];
        const Vec3 way = Vec3{vertex.x, vertex.y, vertex.z} - flame;
        // Full within about 0.13 m of the flame and 0 from about 0.9 m on; at 0.3 m it is 0.375,
        // stored as 95. The 0.033 keeps the division finite at distance 0.
        const double light = clamp01(0.054 / (dot(way, way) + 0.033) - 0.064);
        // The byte is or-ed in, so it comes out right only if the cloth's colours arrive with a
        // top byte of 0.
        vertex.colour |= static_cast<std::uint32_t>(255 * light) << 24;
    }
}

void buildCarriedFlame(const MovingFrameContext& context, Vec3 flame) {
    constexpr int Segments = 10;
    // From the bottom point to the tip; the radius of 0 at both ends closes the shape.
    constexpr struct {
        double radius, height;
    } Rings[] = {{0, -0.054}, {0.036, -0.044}, {0.052, -0.013}, {0.049, 0.018}, {0.031, 0.049}, {0, 0.103}};
    constexpr int Bands = static_cast<int>(std::size(Rings)) - 1;
    const Vec3 lean = context.windDirection - 0.643 * context.journey.turnRate * context.right;
    const auto at = [&](int ring, int j) {
        // The bend grows with the square of the ring, from nothing at the bottom to 0.041 of
        // `lean` at the tip.
        return flame + 0.041 * square(0.2 * ring) * lean + Rings[ring].height * WorldUp +
               Rings[ring].radius * ringDirection(j, Segments);
    };
    const auto corner = [&](int ring, int j) {  // round: its rim is redder
        const Vec3 point = at(ring, j), middle = flame + 0.01 * WorldUp;
        return addVertex(context.mesh, point, normalize3(point - middle),
                         {ring == Bands ? 0xFFAD3Eu : 0xFFE09Au, SoftFlame});
    };
    // Each cell adds its own corners. In the first and last band one side shrinks to a point, so
    // three corners and one triangle do; there `last` is first + 2. The bands between add four
    // corners, `last` is first + 3, and the second triangle follows.
    for (int band = 1; band <= Bands; ++band) {
        for (int j = 0; j < Segments; ++j) {
            const std::uint32_t first = corner(band - 1, j);
            if (band > 1) corner(band - 1, j + 1);
            if (band < Bands) corner(band, j + 1);
            const std::uint32_t last = corner(band, j);
            addTriangleIndices(context.mesh, first, first + 1, first + 2);
            if (last == first + 3) addTriangleIndices(context.mesh, first, first + 2, last);
        }
    }
}

}  // namespace

// The order matters: `first` is noted before the cloth, the light is laid on all vertices from
// there on, and the flame is added last so that it does not light itself.
void buildPlayerBody(const MovingFrameContext& context) {
    const std::size_t first = context.mesh.vertices.size();
    sweepCloth(context, Drape::Sash, 32, [&](double u) { return sashAt(context, u); });
    sweepCloth(context, Drape::Wrap, 27, [&](double u) { return wrapAt(context, u); });
    const Vec3 flame = flamePoint(context);
    lightCloth(context.mesh, first, flame);
    buildCarriedFlame(context, flame);
}
