// White geese, in flight, running over the water and asleep on it.
#include "journey/birds.h"

#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "moving/ellipsoid.h"
#include "moving/members.h"

namespace {

constexpr std::uint32_t White = 0xFFF9E8, Grey = 0x455166, Orange = 0xEB8B25, Dark = 0x25212A;
// The curve has one point more than this, and sweepNeck counts its rows in the same way.
constexpr int NeckSegments = 6;

// Draws one bird for one frame. The constructor turns the pose into three axes and a body centre,
// and add() then appends the parts that the distance and the pose call for. All parts are placed
// through at() and way(), so they follow heading and pitch together.
class Goose {
  public:
    Goose(MeshBuilder& mesh, const BirdPose& pose, Vec3 eye, double distance, int bird)
        : mesh_(mesh), pose_(pose), distance_(distance), bird_(bird), detailed_(distance < 16) {
        const Vec3 level = directionFromYaw(pose.heading);
        // Ahead and up are tilted by the same pitch and stay at right angles. The side axis comes
        // from the level heading, so a goose never rolls.
        const double rise = sinExact(pose.pitch), flat = cosExact(pose.pitch);
        ahead_ = flat * level + rise * WorldUp;
        up_ = flat * WorldUp - rise * level;
        side_ = rightOf(level);
        // The body rises and sinks with the strokes; at rest it lies in the water, not on it.
        body_ = pose.position - eye + 0.011 * sinExact(pose.wingPhase) * pose.lift * pose.flap * up_ -
                0.036 * (1 - pose.lift) * WorldUp;
    }

    // Detail goes in steps: beyond 123 two tubes stand in for body, neck and head, and from 48 on
    // there are no legs, ripples or spray. The wings come before the early return, so that distant
    // birds have them too.
    void add() {
        for (const double s : {-1.0, 1.0}) addWing(s);
        if (distance_ > 123) {
            addTube(mesh_, at(0, 0.012, -0.326), at(0, 0.07, 0.312), 0.064, 0.072, White, 4);
            addTube(mesh_, at(0, 0.062, 0.25), at(0, 0.119, 0.548), 0.032, 0.051, White, 4);
            return;
        }
        addBody();
        addNeckAndHead();
        if (distance_ >= 48) return;
        for (const double o : {-1.0, 1.0}) {
            // The three tests are independent: a bird that runs with lift over 0.12 and flight
            // under 0.136 has legs, ripples and spray at once.
            if (pose_.lift > 0.12) addLeg(o);
            if (pose_.flight < 0.136) addRipples(o);
            if (pose_.run > 0.17) addSpray(o);
        }
    }

  private:
    // This is an offset in the bird's own axes, while at() gives a place seen from the eye. Use
    // way() wherever something is added to a point that already contains body_.
    Vec3 way(double side, double up, double ahead) const { return side * side_ + up * up_ + ahead * ahead_; }
    Vec3 at(double side, double up, double ahead) const { return body_ + way(side, up, ahead); }

    void addBody() {
        addEllipsoid(mesh_, detailed_, body_, 0.141 * side_, 0.133 * up_, 0.315 * ahead_, 0xD8D6CD,
                     distance_ < 42);
        addEllipsoid(mesh_, detailed_, at(0, -0.029, 0.106), 0.122 * side_, 0.111 * up_, 0.201 * ahead_,
                     White, detailed_);
        // Each half of the tail has a pale triangle above and a grey one below that share the edge
        // from tip to side, so the tail stays closed.
        for (const double o : {-1.0, 1.0}) {
            const Vec3 tip = at(0, 0.05, -0.419), edge = at(0.09 * o, 0, -0.199);
            addFlatTriangle(mesh_, tip, at(0.079 * o, 0.034, -0.408), edge, {0xE5E3D9, Fur});
            addFlatTriangle(mesh_, at(0, 0, -0.207), tip, edge, {Grey, Fur});
        }
    }

    // ---- Neck and head. Sleeping birds lay it back over their shoulder.

    void addNeckAndHead() {
        // Two blends work on the same base pose. Flight stretches the neck: the head goes from
        // 0.36 up and 0.251 ahead to 0.118 up and 0.507 ahead. Rest draws it in to 0.206 up and
        // 0.015 ahead.
        const double lift = pose_.lift, rest = pose_.rest;
        // The bird number shifts the slow looking about, so that a flock doesn't turn its heads as
        // one. Full flight stops it. Full rest adds 2.11 radians, which with the swing of 0.31
        // keeps the head between about 103 and 139 degrees, always to the same side.
        const double turn =
            0.31 * sinExact(0.148 * pose_.wingPhase + bird_) * (1 - pose_.flight) + 2.11 * rest;
        const Vec3 look = normalize3(cosExact(turn) * ahead_ + sinExact(turn) * side_);
        const Vec3 base = at(0, 0.054, 0.192);
        const Vec3 bend = at(0, 0.216 - 0.131 * lift - 0.051 * rest, 0.236 + 0.12 * lift - 0.141 * rest);
        const Vec3 head =
            at(0, 0.36 - 0.242 * lift - 0.154 * rest, 0.251 + 0.256 * lift - 0.236 * rest) + 0.044 * look;
        std::array<Vec3, NeckSegments + 1> neck;
        // A quadratic curve from base to head, pulled towards bend. The added sine is 0 at both
        // ends and in the middle, so it gives the neck an S without moving it off the body or the
        // head, and it fades as lift nears 1.
        for (int k = 0; k <= NeckSegments; ++k) {
            const double u = static_cast<double>(k) / NeckSegments, v = 1 - u;
            neck[k] = v * v * base + 2 * u * v * bend + u * u * head +
                      0.023 * sinExact(2 * Pi * u) * (1 - lift) * ahead_;
        }
        sweepNeck(neck, detailed_ ? 10 : 6);
        if (distance_ >= 56)
            addEllipsoid(mesh_, detailed_, head, 0.062 * side_, 0.062 * up_, 0.062 * ahead_, White, false);
        else
            addHead(head, look);
    }

    void sweepNeck(const std::array<Vec3, NeckSegments + 1>& path, int sides) {
        // Taken before any vertex is added, because joinRows finds the rows by counting on from
        // here. Each row must have exactly `sides` vertices, with nothing else added between them.
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        for (int k = 0; k <= NeckSegments; ++k) {
            const double u = static_cast<double>(k) / NeckSegments;
            // The direction comes from the neighbours on both sides. At the two ends the clamped
            // index leaves the point itself as one neighbour, so only one segment counts there.
            const Vec3 d = normalize3(path[std::min(k + 1, NeckSegments)] - path[std::max(k - 1, 0)]);
            const Vec3 nape = normalize3(cross(d, side_)), across = cross(nape, d);
            // The squared term alone takes the radius from 0.084 at the body to 0.041 at the head;
            // the last term thickens the upper part again.
            const double radius = 0.041 + 0.043 * (1 - u) * (1 - u) + 0.009 * ramp(u, 0.63, 0.37);
            // With six segments u is a multiple of 1/6: points 0 and 1 take the first shade, 2 and
            // 3 the second, the rest White. Another NeckSegments would move these borders.
            const std::uint32_t colour = u < 0.32 ? 0xB5B1A7 : u < 0.51 ? 0xD3CEC2 : White;
            for (int j = 0; j < sides; ++j) {
                const Vec3 ring = ringDirection(j, sides), normal = ring.z * nape + ring.x * across;
                const bool stripe = u > 0.22 && ring.z > 0.473;  // down the back of the neck
                addVertex(mesh_, path[k] + radius * normal, normal, {stripe ? Grey : colour, Fur});
            }
        }
        joinRows(mesh_, first, NeckSegments + 1, sides, true);
    }

    void addHead(Vec3 head, Vec3 look) {
        // The head has a side axis of its own, since look may point far from ahead_. Look is mixed
        // from ahead_ and side_ only, so it is at right angles to up_ and the product can't
        // vanish.
        const Vec3 side = normalize3(cross(look, up_));
        addEllipsoid(mesh_, detailed_, head, 0.06 * side, 0.059 * up_, 0.081 * look, White, detailed_);
        // The beak reaches from 0.108 - 0.052 = 0.056 to 0.16 along look. The head ends at 0.081,
        // so the two overlap and no gap shows.
        addEllipsoid(mesh_, detailed_, head + 0.108 * look - 0.009 * up_, 0.032 * side, 0.021 * up_,
                     0.052 * look, Orange, false);
        if (!detailed_) return;
        for (const double x : {-0.042, -0.004}) addHeadBar(head, look, side, x);
        for (const double o : {-1.0, 1.0})
            addEllipsoid(mesh_, false, head + 0.036 * look + 0.012 * up_ + 0.051 * o * side, 0.009 * side,
                         0.009 * up_, 0.009 * look, Dark, false);
    }

    // Over the crown, from side to side.
    void addHeadBar(Vec3 head, Vec3 look, Vec3 side, double x) {
        constexpr int Steps = 7;
        // The bar follows an ellipsoid slightly larger than the head, so it lies just outside it.
        // At x = -0.042 the root is about 0.866 and the radius about 0.054. x must stay within
        // 0.084 either way, or the root has no real value.
        const double radius = 0.062 * std::sqrt(1 - x * x / (0.084 * 0.084));
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        for (int i = 0; i <= Steps; ++i) {
            const double angle = 2.83 * (static_cast<double>(i) / Steps - 0.5);
            const Vec3 out = cosExact(angle) * up_ + sinExact(angle) * side;
            for (const double edge : {0.009, -0.011})
                addVertex(mesh_, head + radius * out + (x + edge) * look, out, {Dark, Fur});
        }
        // The vertices lie in pairs, front edge and rear edge. Eight pairs make seven quads, so
        // the loop stops before the last pair; i + 3 then reaches first + 15, the last vertex.
        for (std::uint32_t i = first; i < first + 2 * Steps; i += 2) {
            addTriangleIndices(mesh_, i, i + 1, i + 3);
            addTriangleIndices(mesh_, i, i + 3, i + 2);
        }
    }

    // ---- Below the body

    // They run over the water, and trail behind in flight.
    void addLeg(double o) {
        const double flight = pose_.flight;
        // The two legs are 2 radians apart in the stroke. The stepping fades with flight, in which
        // the foot rests 0.104 below and 0.303 behind the body's centre.
        const double step = 0.082 * sinExact(o + pose_.wingPhase) * (1 - flight);
        const Vec3 foot = at(0.079 * o, -0.104 - 0.093 * (1 - flight), step - 0.164 - 0.139 * flight);
        addTube(mesh_, at(0.047 * o, -0.044, -0.145), foot, 0.012, 0.009, Orange, 4);
        // The foot turns with flight: toes ahead at 0, straight down at a half, backwards at 1.
        const Vec3 toes = foot + 0.068 * (cosExact(Pi * flight) * ahead_ - sinExact(Pi * flight) * up_);
        addFlatTriangle(mesh_, foot, toes - 0.031 * side_, toes + 0.031 * side_, {Orange, Fur});
    }

    // Water that the floating body parts, and that closes behind it.
    void addRipples(double o) {
        constexpr int Pieces = 5;
        // The bobbing runs on the wing phase at a much slower rate, so floating birds need no
        // clock of their own.
        const Vec3 middle = body_ - (0.038 + 0.011 * sinExact(0.2161 * pose_.wingPhase)) * WorldUp;
        // The fan opens from straight behind the bird to 0.628 radians, about 36 degrees, and
        // widens from 0.139 to 0.297. Both sides begin on the same line behind the bird, so the
        // two halves join.
        const auto edge = [&](int k) {
            const double u = static_cast<double>(k) / Pieces, angle = 0.628 * u;
            return middle + (0.139 + 0.158 * u) * (sinExact(angle) * o * side_ - cosExact(angle) * ahead_);
        };
        for (int k = 0; k < Pieces; ++k)
            addFlatTriangle(mesh_, middle, edge(k), edge(k + 1), {k % 2 ? 0x9EC0BBu : 0xD1D5C9u, Fur});
    }

    void addSpray(double o) {
        constexpr int Drops = 6;
        for (int k = 0; k < Drops; ++k) {
            // q is each drop's place in its flight, and starts anew with every wing beat. Taking
            // off the floor keeps it from 0 up to 1 for negative turns as well: -0.429 becomes
            // 0.571.
            const double turn = pose_.wingPhase / (2 * Pi) + 0.164 * k + 0.429 * o,
                         q = turn - std::floor(turn);
            // The arch q * (1 - q) is 0 at both ends and highest halfway, where it adds 0.18 times
            // run. No drop is remembered between frames; all of it follows from the phase.
            const Vec3 drop = at(o * (0.092 + 0.179 * q), 0, -0.659 * q) +
                              (0.72 * q * (1 - q) * pose_.run - 0.084) * WorldUp;
            const double size = 0.016 * (1 - 0.6 * q);
            addQuad(mesh_, drop - size * side_, drop - size * WorldUp, drop + size * side_,
                    drop + 2 * size * WorldUp - size * ahead_, {White, Fur});
        }
    }

    // ---- Wings: three joints, the outer ones later in each stroke. At rest they lie along the body.

    void addWing(double s) {
        const double lift = pose_.lift, folded = 1 - lift, flap = pose_.flap, phase = pose_.wingPhase;
        // A unit direction in the plane of side and up; s mirrors it for the other wing. Lift and
        // flap scale the swing only, so each joint keeps a small upward angle when still.
        const auto outwards = [&](double angle) {
            return cosExact(angle) * s * side_ + sinExact(angle) * up_;
        };
        const Vec3 inner = outwards(0.187 + 0.473 * sinExact(phase) * lift * flap);
        const Vec3 middle = outwards(0.18 + 0.921 * sinExact(phase - 0.83) * lift * flap);
        const Vec3 outer = outwards(0.23 + 0.994 * sinExact(phase - 1.24) * lift * flap);

        // The front edge is built from the root outwards, each joint on the one before it, so a
        // change at the elbow carries the wrist and the tip with it. Lift blends the spread wing
        // with the folded one, and their weights add up to 1.
        const Vec3 root = at(0.091 * s, 0.048, 0.132);
        const Vec3 elbow =
            root + lift * (0.254 * inner + 0.011 * ahead_) + folded * way(0.045 * s, 0.034, -0.113);
        const Vec3 wrist =
            elbow + lift * (0.216 * middle - 0.024 * ahead_) + folded * way(-0.013 * s, 0.004, -0.14);
        const Vec3 tip = wrist + lift * (0.313 * outer - (0.145 + 0.061 * cosExact(phase) * flap) * ahead_) -
                         folded * way(0.052 * s, 0.029, 0.222);
        const Vec3 rootBack = at(0.059 * s, -0.007, -0.277);
        const Vec3 elbowBack = elbow - way(0, 0.033, 0.216 + 0.103 * lift);
        const Vec3 wristBack = wrist - way(0, 0.034, 0.17 + 0.098 * lift);

        addQuad(mesh_, root, elbow, elbowBack, rootBack, {0xC5C6C4, Fur});
        addQuad(mesh_, elbow, wrist, wristBack, elbowBack, {0x9CABB4, Fur});
        addQuad(mesh_, wrist, tip, tip - 0.049 * ahead_, wristBack, {Grey, Fur});
        // Beyond this the three plain quads are the whole wing.
        if (distance_ >= 66) return;

        const Vec3 back = tip - 0.064 * ahead_ - wristBack;
        // Seven feathers reach from the front edge to the rear edge of the hand. Each is 0.188 of
        // the rear edge wide and they stand 1/6, about 0.167, apart, so before the spread they
        // overlap a little at that edge.
        for (int k = 0; k <= 6; ++k) {
            const double u = k / 6.0;
            const Vec3 quill = wrist + (0.113 + 0.752 * u) * (tip - wrist), end = wristBack + u * back;
            // Lift scales the spread, so the feathers of a folded wing don't stand out.
            const Vec3 spread =
                lift * ((0.081 + 0.059 * sinExact(Pi * u)) * outer - (0.05 - 0.045 * u) * ahead_);
            addQuad(mesh_, quill - 0.094 * back, quill + 0.094 * back, end + 0.094 * back + spread,
                    end - 0.094 * back + 0.8 * spread, {k % 3 ? 0x323C4Cu : 0x394761u, Fur});
        }
        addQuad(mesh_, root, elbow, elbow - 0.053 * ahead_, root - 0.063 * ahead_, {0xE6E4D9, Fur});
        if (!detailed_) return;
        for (int k = 0; k < 3; ++k) {  // coverts
            const double from = 0.27 + 0.168 * k;
            // A point on the way from the front edge to the rear one, raised by 0.004 so that the
            // strip doesn't lie in the wing's own surface.
            const auto across = [&](Vec3 front, Vec3 rear) {
                return front + from * (rear - front) + 0.004 * up_;
            };
            const Vec3 a = across(root, rootBack), b = across(elbow, elbowBack);
            addQuad(mesh_, a, b, b - 0.017 * ahead_, a - 0.017 * ahead_, {0xE1E0D3, Fur});
        }
    }

    MeshBuilder& mesh_;
    // Only a reference: the pose must outlive the bird. buildFlocks keeps it in a local variable
    // while add() runs.
    const BirdPose& pose_;
    double distance_;
    int bird_;
    bool detailed_;
    Vec3 side_, up_, ahead_, body_;
};

}  // namespace

// Goes through all flocks and draws the birds near enough to be seen. Positions are taken from the
// eye, as in Goose, and the same distance then sets the detail.
void buildFlocks(const MovingFrameContext& context) {
    for (int flock = 0; flock < FlockCount; ++flock)
        for (int bird = 0; bird < FlockSize; ++bird) {
            const BirdPose pose = flockBirdPose(flock, bird, context.watch, context.weather);
            const Vec3 offset = context.fromEye(pose.position);
            const double distance = vectorLength(offset);
            const bool flockInView = distance <= 728 && dot(context.camera.dir, offset) >= -44;
            // The first bird answers for its flock: if it is beyond 728 or more than 44 behind the
            // eye, the rest aren't looked at. The margin over the 673 for single birds lets nearer
            // members show while the first is still too far.
            if (bird == 0 && !flockInView) break;
            // Birds low on the water vanish much earlier than flying ones. It skips one bird only,
            // since others of the flock may be nearer.
            if (distance > 673 || (distance > 181 && pose.lift < 0.11)) continue;
            Goose(context.mesh, pose, context.camera.eye, distance, bird).add();
        }
}
