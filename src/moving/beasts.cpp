// Pale, long-tailed beasts at the great trees.
#include "journey/beasts.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "moving/ellipsoid.h"
#include "moving/members.h"
#include "world/surface/surface.h"

namespace {

constexpr std::uint32_t Dark = 0x25212A;
// Number of tail segments near the eye; it also sizes the point array, so the coarser count of 10
// must not exceed it.
constexpr int LongestTail = 17;

// Builds one animal's mesh from its pose. The constructor fixes the body's axes and the hip and
// shoulder points, and the add methods hang the parts on them. Positions are relative to the eye,
// while pose_.position stays in world space. The context and pose are held by reference and must
// outlive the object. Detail falls away with distance at several separate limits, so a change to
// one of them leaves the others as they are.
class Beast {
  public:
    Beast(const MovingFrameContext& context, const PlaceAnimalPose& pose, double distance)
        : context_(context),
          mesh_(context.mesh),
          pose_(pose),
          scale_(pose.scale),
          distance_(distance),
          detailed_(distance < 13),
          time_(context.watch + pose.phase),
          clinging_(ramp(pose.pitch, 0.5, 0.4)),
          resting_((1 - pose.climb) * (1 - pose.gait)),
          still_(resting_ * (1 - clinging_)),
          fur_(pose.scale < 1 ? 0x978970 : 0xB2A287) {
        const double level = cosExact(pose.pitch);
        place_ = context.fromEye(pose.position);
        ahead_ = level * directionFromYaw(pose.heading) + sinExact(pose.pitch) * WorldUp;
        // Taken from the heading alone, so pitching the body up a trunk does not roll it; up_ is
        // then square to both other axes.
        side_ = rightOf(directionFromYaw(pose.heading));
        up_ = cross(ahead_, side_);

        const double bob = 0.028 * pose.gait * sinExact(2 * pose.gaitPhase);
        // Walking at scale 1, hip and shoulder are level at about 0.4. At rest on gentle wood or
        // ground the hip sinks to 0.129 while the shoulder rises to 0.478 and moves back, which
        // sits the beast up at about 64 degrees. The bob runs twice per gait cycle, once for each
        // pair of steps.
        hip_ = at(0, 0.396 - 0.267 * resting_ + bob, -0.147);
        shoulder_ = at(0, 0.397 + 0.081 * still_ - 0.112 * pose.sleep - 0.059 * pose.nibble + bob,
                       0.169 - 0.148 * still_);
        along_ = normalize3(shoulder_ - hip_);
    }

    // addHead must come before addLegs, which brings a hand to the mouth_ point that addHead sets.
    void add() {
        addBody();
        addTail();
        addHead();
        addLegs();
    }

  private:
    // Metres of a beast of scale 1: to its side, up and ahead.
    Vec3 way(double side, double up, double ahead) const {
        return scale_ * (side * side_ + up * up_ + ahead * ahead_);
    }
    Vec3 at(double side, double up, double ahead) const { return place_ + way(side, up, ahead); }

    // The half axes are given for scale 1 and scaled here, but the centre must already be in
    // place. Passing a scaled radius would apply the scale twice.
    void part(Vec3 centre, Vec3 a, Vec3 pole, Vec3 b, std::uint32_t colour, bool fine) {
        addEllipsoid(mesh_, detailed_, centre, scale_ * a, scale_ * pole, scale_ * b, colour, fine);
    }
    void ball(Vec3 centre, double radius, std::uint32_t colour) {
        part(centre, radius * side_, radius * up_, radius * ahead_, colour, false);
    }

    void addBody() {
        // The body's ellipsoids follow the line from hip to shoulder rather than ahead_, so they
        // tilt when the beast sits up.
        const Vec3 top = cross(along_, side_);
        const auto bodyPart = [&](Vec3 centre, Vec3 half, std::uint32_t colour, bool fine) {
            part(centre, half.x * side_, half.y * top, half.z * along_, colour, fine);
        };
        bodyPart(hip_, {0.141, 0.131, 0.163}, fur_, true);
        bodyPart(0.5 * (hip_ + shoulder_), {0.123, 0.117, 0.246}, fur_, true);
        bodyPart(shoulder_, {0.131, 0.132, 0.167}, 0xCCBC97, true);
        if (distance_ < 38)
            bodyPart(shoulder_ - scale_ * (0.092 * top + 0.04 * along_), {0.097, 0.059, 0.143}, 0xD5C9AB,
                     detailed_);
    }

    // On the ground the tail is carried in an arc; from the tree it hangs and swings, from steep wood
    // straight down.
    void addTail() {
        const int count = distance_ < 27 ? LongestTail : 10;
        const double inTree = std::max(pose_.climb, pose_.perch);
        std::array<Vec3, LongestTail + 1> points;
        points[0] = hip_ - scale_ * 0.092 * along_;
        for (int i = 1; i <= count; ++i) {
            const double u = static_cast<double>(i) / count;
            // An angle above level, pointing backwards. Without the sway it starts at 1.52, nearly
            // upright, passes level about 0.63 along and ends near -2.02, curled down and slightly
            // forward. In the tree the next line blends it towards a droop that ends near -1.43,
            // almost straight down.
            const double carried =
                1.52 - 0.311 * u - 3.23 * powExact(u, 1.91) + 0.077 * sinExact(0.91 * time_ - 7 * u);
            const double rise = carried + (-0.31 - 1.18 * sinExact(1.898 * u) - carried) * inTree;
            const double steps = sinExact(4.13 * time_ - 6.4 * u);
            const double swing =
                0.54 * pose_.perch * sinExact(1.37 + 1.78 * u - 0.24 * pose_.gait * steps) +
                (0.176 + 0.34 * pose_.perch) * sinExact(1.62 * time_ - 4.61 * u + pose_.phase);
            const Vec3 behind = sinExact(rise) * up_ - cosExact(rise) * ahead_;
            const Vec3 direction = normalize3(behind + clinging_ * (-WorldUp - behind) + swing * side_);
            // Each direction has unit length, so the tail is 1.12 times the scale long whether it
            // has 17 segments or 10, unless the next line lifts a point.
            points[i] = points[i - 1] + 1.12 * scale_ / count * direction;
            // Keeps a carried tail out of the ground. Later points build on the lifted one, so the
            // rest of the tail follows. Any climb or perch at all switches this off, since the
            // tail may then hang below the feet.
            if (inTree == 0) points[i].y = std::max(points[i].y, place_.y + 0.06 * scale_);
        }
        sweepTail({points.data(), static_cast<std::size_t>(count + 1)}, detailed_ ? 7 : 4);
        ball(points[count], 0.022, 0xE6CFAB);
    }

    // Sweeps rings of vertices along the points and joins them into a tube. Each ring takes over
    // the last one's across vector, less its part along the new direction, so the tube does not
    // twist as the tail bends. The rings must be added one after another with the same number of
    // sides, because joinRows finds them by counting from first.
    void sweepTail(std::span<const Vec3> points, int sides) {
        const int last = static_cast<int>(points.size()) - 1;
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        Vec3 across;
        for (int i = 0; i <= last; ++i) {
            const Vec3 d = normalize3(points[std::min(i + 1, last)] - points[std::max(i - 1, 0)]);
            // The starting vector needs a reference that is not parallel to the tail; near
            // vertical, WorldUp would give a cross product close to zero.
            if (i == 0) across = cross(d, std::abs(d.y) > 0.82 ? Vec3{1, 0, 0} : WorldUp);
            across = normalize3(across - dot(across, d) * d);
            const Vec3 other = cross(d, across);
            const double u = static_cast<double>(i) / last, radius = (0.043 - 0.026 * u) * scale_;
            const std::uint32_t colour = u > 0.841 ? 0xD5C7AD : u > 0.49 ? 0x6D655E : fur_;
            for (int j = 0; j < sides; ++j) {
                const Vec3 ring = ringDirection(j, sides), normal = ring.z * across + ring.x * other;
                addVertex(mesh_, points[i] + radius * normal, normal, {colour, Fur});
            }
        }
        joinRows(mesh_, first, last + 1, sides, true);
    }

    void addHead() {
        const Vec3 player = context_.journey.playerPos - pose_.position;
        // The remainder wraps the turn to the shorter way round: a bearing of 3.0 with a heading
        // of -3.0 gives about -0.28, not 6.
        const double turn = std::remainder(atan2Exact(player.x, player.z) - pose_.heading, 2 * Pi);
        // Behind its back it lets the player go, or the head would snap round from shoulder to shoulder.
        const double look = std::clamp(turn, -1.47, 1.47) * ramp(std::abs(turn), Pi, -0.9);
        const double idle = 0.669 * sinExact(0.79 * time_) + 0.11 * sinExact(3.4 * time_);
        // Alertness shifts the yaw from idle swaying to watching the player, and sleep brings
        // either back to straight ahead.
        const double yaw = blend(idle, look, pose_.alert) * (1 - pose_.sleep);
        const double pitch = 0.164 * (1 - pose_.sleep) - 0.63 * pose_.nibble - 1.14 * pose_.sleep -
                             0.19 * pose_.gait + 0.156 * pose_.alert;
        const Vec3 side = cosExact(yaw) * side_ - sinExact(yaw) * ahead_;
        const Vec3 ahead =
            cosExact(pitch) * (cosExact(yaw) * ahead_ + sinExact(yaw) * side_) + sinExact(pitch) * up_;
        const Vec3 up = cross(ahead, side);
        const Vec3 head = shoulder_ + way(0, 0.146 + 0.029 * still_ - 0.076 * pose_.sleep,
                                          0.119 - 0.056 * still_ + 0.076 * pose_.sleep);
        const auto onHead = [&](double s, double u, double a) {
            return head + scale_ * (s * side + u * up + a * ahead);
        };
        const auto headPart = [&](Vec3 centre, Vec3 half, std::uint32_t colour, bool fine) {
            part(centre, half.x * side, half.y * up, half.z * ahead, colour, fine);
        };
        // Set before the early return below, because the hand needs it at distances where the
        // small features are skipped.
        mouth_ = onHead(0.041, -0.071, 0.148);

        headPart(head, {0.113, 0.122, 0.111}, 0xDBCAA4, true);
        headPart(onHead(0, -0.011, 0.074), {0.087, 0.089, 0.057}, 0x272326, true);
        if (distance_ >= 34) return;
        headPart(onHead(0, -0.047, 0.121), {0.061, 0.041, 0.034}, 0x332C2A, false);
        headPart(onHead(0, 0.064, 0.083), {0.083, 0.021, 0.028}, 0xF1E0BE, false);
        // The cosine passes 0.996 for about 0.085 of every 2.99 units of time_. Eyes are then left
        // out, which shows the dark face.
        const bool awake = pose_.sleep < 0.12 && cosExact(2.1 * time_) < 0.996;  // and not blinking
        for (const double j : {-1.0, 1.0}) {
            ball(onHead(0.105 * j, 0.001, 0.018), 0.025, Dark);
            headPart(onHead(0.076 * j, -0.047, 0.065), {0.032, 0.087, 0.034}, 0xE1CFA9, false);
            if (!detailed_) continue;
            ball(onHead(0.017 * j, -0.041, 0.154), 0.006, Dark);
            if (!awake) continue;
            // The three balls shrink but sit further forward, their fronts at 0.137, 0.140 and
            // 0.1423, so each shows through the one before.
            ball(onHead(0.038 * j, 0.014, 0.126), 0.011, 0xB7824C);
            ball(onHead(0.038 * j, 0.014, 0.131), 0.009, 0x15141A);
            ball(onHead(0.04 * j, 0.017, 0.139), 0.0033, 0xF0D9B9);
        }
    }

    void addLegs() {
        const bool onGround = pose_.climb < 0.001 && pose_.perch < 0.001 && distance_ < 22;
        const auto onFooting = [&](Vec3 foot) {
            if (!onGround) return foot;
            // The foot is relative to the eye, so the eye is added back for the world lookup. The
            // foot moves by the ground's difference from the beast's own height, which keeps its
            // lift in the stride: ground 0.1 higher raises it by 0.1, a ledge of 0.5 by only
            // 0.177.
            const double ground = walkableHeightAt(foot + context_.camera.eye);
            foot.y += std::clamp(ground - pose_.position.y, -0.177, 0.177);
            return foot;
        };
        for (const double j : {-1.0, 1.0}) {
            // The sign of j puts the two sides in opposite phase, and the hands use the negated
            // values. Each foot therefore lifts and reaches together with the hand on the other
            // side, as in a trot.
            const double lift = j * pose_.gait * cosExact(pose_.gaitPhase);
            const double reach = j * pose_.gait * sinExact(pose_.gaitPhase);
            const Vec3 hipJoint = hip_ + way(0.104 * j, 0, 0),
                       shoulderJoint = shoulder_ + way(0.109 * j, 0, 0);
            const Vec3 foot = onFooting(
                at(0.096 * j, 0.038 + 0.127 * std::max(lift, 0.0), 0.171 * reach - 0.179 + 0.246 * still_));
            Vec3 hand = onFooting(
                at(0.139 * j, 0.03 + 0.153 * std::max(-lift, 0.0), 0.264 - 0.13 * still_ - 0.173 * reach));
            // Done after the footing, so the ground cannot pull these hands away: at full nibble
            // this one is exactly at the mouth. The other is drawn in beside the hip in sleep,
            // unless the beast is clinging.
            if (j > 0)
                hand += pose_.nibble * (mouth_ - hand);
            else
                hand += pose_.sleep * (1 - clinging_) * (hipJoint + way(0, 0.091, 0.186) - hand);

            // Knees bend forwards and outwards, elbows backwards and outwards.
            addLimb(hipJoint, foot, ahead_ + 0.363 * j * side_, 0.232, 0.083, fur_);
            addLimb(shoulderJoint, hand, 0.541 * j * side_ - ahead_, 0.235, 0.057, 0xC0AC89);
            part(foot + way(0, 0, 0.035), 0.038 * side_, 0.027 * up_, 0.079 * ahead_, Dark, false);
            part(hand + way(0, 0, 0.016), 0.031 * side_, 0.029 * up_, 0.059 * ahead_, Dark, false);
            if (j > 0 && pose_.nibble > 0.427) addMorsel(hand);
        }
    }

    // Two bones with a knee that points towards `bend`.
    void addLimb(Vec3 joint, Vec3 end, Vec3 bend, double bone, double thickness, std::uint32_t colour) {
        const Vec3 half = 0.5 * (end - joint);
        const double length2 = dot(half, half), width = thickness * scale_;
        // Removes the part of bend that runs along the limb, so the knee moves square to it. The
        // small floor avoids dividing by zero when end and joint coincide.
        const Vec3 outwards = normalize3(bend - dot(bend, half) / std::max(length2, 1e-12) * half);
        const double reach = bone * scale_;
        // With equal bones the knee stands over the midpoint: bones of 0.232 spanning 0.36 give
        // sqrt(0.0538 - 0.0324), about 0.146. When the span exceeds both bones, the floor keeps a
        // bend of 0.02 and the tubes stretch to meet the end, instead of a root of a negative
        // number.
        const Vec3 knee = joint + half + std::sqrt(std::max(reach * reach - length2, 4e-4)) * outwards;
        addTube(mesh_, joint, knee, width, 0.687 * width, colour, 5);
        ball(knee, 0.747 * thickness, colour);
        addTube(mesh_, knee, end, 0.672 * width, 0.414 * width, colour, 5);
    }

    void addMorsel(Vec3 hand) {
        const Vec3 stalk = hand + way(0, 0.021, 0), leaf = stalk + way(0, 0, 0.083);
        addQuad(mesh_, stalk, leaf - 0.026 * up_, leaf + 0.061 * ahead_, leaf + 0.028 * up_, {0x899636, Fur});
    }

    const MovingFrameContext& context_;
    MeshBuilder& mesh_;
    const PlaceAnimalPose& pose_;
    double scale_, distance_;
    bool detailed_;
    double time_;      // of its own clock
    double clinging_;  // 0..1: the wood is too steep to sit on
    double resting_;   // 0..1: it neither climbs nor walks
    double still_;     // 0..1: it sits or stands
    std::uint32_t fur_;
    Vec3 place_, side_, up_, ahead_;
    Vec3 hip_, shoulder_, along_, mouth_;
};

}  // namespace

// Tests the fixed home first, so poses are worked out only for animals that may be near. The two
// limits belong together: a beast could be wrongly dropped only if it strayed more than 41 m from
// home, so lowering 128 or raising 87 narrows that margin.
void buildPlaceAnimals(const MovingFrameContext& context) {
    for (int animal = 0; animal < placeAnimalCount(); ++animal) {
        if (vectorLength(context.fromEye(placeAnimalHome(animal))) > 128) continue;
        const PlaceAnimalPose pose = placeAnimalPose(animal, context.watch, context.journey.playerPos);
        // A beast whose place is covered by the hall is left out altogether.
        if (insideVimanaFootprint(worldToHall(context.journey, context.hall, pose.position))) continue;
        const double distance = vectorLength(context.fromEye(pose.position));
        if (distance <= 87) Beast(context, pose, distance).add();
    }
}
