// The white ferry: stranded beside Rain House, on its way, and home at Wind Steps with garlands at the bow.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/shaping.h"
#include "journey/boats.h"
#include "journey/errand.h"
#include "journey/shown_weights.h"
#include "moving/cloth_and_rope.h"
#include "moving/lift_coil.h"
#include "moving/lofted_hull.h"
#include "moving/outdoor_palette.h"
#include "moving/world_objects.h"

namespace {

// ---- The windows: paper on which the family and its saplings pass as shadows. Their vertices carry no
// colour and no normal but what the shadow play needs.

struct ShadowPlay {
    double lamp = 0;    // 0..1, as all that follow: the child lifts it
    double faces = 0;   // the shadows come close to the paper and grow sharp
    double moored = 0;  // the family turns to the shore
    double coil = 0;    // its light from the bow
    double scroll = 0;  // metres that the family has walked along the panel

    // Packs the four weights into the vertex colour, lamp in the top byte and coil in the lowest;
    // whatever reads the colour has to unpack it in that order. Lamp 1 and faces 0.5 with the rest
    // at 0 give 0xFF800000. Without the clamp, a weight above 1 would spill into its neighbour's
    // byte.
    std::uint32_t packed() const {
        const auto byte = [](double weight) {
            return static_cast<std::uint32_t>(std::lround(clamp01(weight) * 255));
        };
        return byte(lamp) << 24 | byte(faces) << 16 | byte(moored) << 8 | byte(coil);
    }
};

ShadowPlay shadowPlay(const MovingFrameContext& context) {
    const FerryState& ferry = context.journey.ferry;
    const double watch = context.watch;
    // Seconds since the family began to stir, and 0 before that or while the errand isn't done.
    // The movements after the landing all hang on it.
    const double moored =
        ferry.mission == Errand::done ? std::max(timeSinceFerryMoored(ferry, watch) - FamilyStirs, 0.0) : 0;
    // `messageSeconds` is what is left of the message, so 5.0 means that 1.3 seconds have passed.
    // The -1 lies before the start of the ramps that let the lamp and the faces appear, and so
    // stands for no call.
    const double answer = ferry.message == ErrandMessage::familyCalls ? 6.3 - ferry.messageSeconds : -1;

    ShadowPlay play;
    // The answer to a call is the default; the states below replace it. Their comparison with `>=`
    // relies on the order of the values in `Errand`.
    play.lamp =
        (0.902 + 0.098 * cosExact(6.2 * answer)) * ramp(answer, 0.1, 0.63) * ramp(answer, 3.87, -1.69);
    if (ferry.mission == Errand::unmet) {  // it calls for help, again and again
        const double call = std::fmod(watch, 5.4);
        play.lamp = (0.78 + 0.22 * cosExact(6.4 * call)) * ramp(call, 0.12, 0.42) * ramp(call, 2.31, -0.42);
    } else if (ferry.mission == Errand::ready && ferry.message == ErrandMessage::coilGiven) {
        const double thanks = 5.7 - ferry.messageSeconds;
        play.lamp = ramp(thanks, 0.08, 0.397) * ramp(thanks, 2.49, -1.36);
    } else if (ferry.mission >= Errand::arrived) {
        // `moored` is still 0 on arrival, so the lamp swings on between 0.64 and 0.98 until the
        // family stirs.
        play.lamp = (0.811 + 0.167 * sinExact(4.26 * watch)) * ramp(moored, 1.26, -0.99);
    }
    play.moored = ramp(moored, 0.7, 2.026);
    // Needs `play.moored`, which therefore has to be set first; so does the scroll below.
    play.faces =
        blend(0.13 + 0.33 * ramp(answer, 0.32, 1.68) + 0.098 * sinExact(1.781 * watch), 1, play.moored);
    play.coil = ferry.donated ? errandFadeFactor(ferry) : 0;
    const double walked = ramp(moored, 1.86, 4.55);
    // The walk covers 2.36 m. The small sine adds about three swings on the way, as 19 / (2 * Pi)
    // is 3.02, and it comes to rest when `walked` stops changing.
    play.scroll = 2.36 * walked + 0.018 * play.moored * sinExact(19 * walked);
    return play;
}

struct Panel {
    double halfLength, bottom, top;
    bool atBow;  // else along the port side
    double material;
};
constexpr Panel PortPanel{3.117, 2.003, 2.763, false, SaplingWindow},
    BowPanel{1.278, 2.901, 3.797, true, PaperWindow};

// `here`: how much of the family is behind this panel.
void addPanel(const HullFrame& hull, const Panel& panel, const ShadowPlay& play, double here) {
    const std::uint32_t colour = play.packed();
    // Must be read before the four vertices are added, because the indices below count from it.
    const auto base = static_cast<std::uint32_t>(hull.mesh.vertices.size());
    // The corners go round the edge, so the triangles 0-1-2 and 0-2-3 share a diagonal and cover
    // the panel once.
    const double corners[4][2] = {{-panel.halfLength, panel.bottom},
                                  {panel.halfLength, panel.bottom},
                                  {panel.halfLength, panel.top},
                                  {-panel.halfLength, panel.top}};
    // The normal's slot carries the place on the paper, the height above the lower edge and the
    // family's share. It isn't a unit vector and mustn't be normalised. At a scroll of 2.36, the
    // corner at 3.117 reads 0.757.
    for (const auto& [along, height] : corners)
        addVertex(hull.mesh,
                  hull.toWorld(panel.atBow ? Vec3{along, height, 3.678} : Vec3{-1.445, height, along}),
                  {along - play.scroll, height - panel.bottom, here}, {colour, panel.material});
    addTriangleIndices(hull.mesh, base, base + 1, base + 2);
    addTriangleIndices(hull.mesh, base, base + 2, base + 3);
}

void addWindowPanels(const MovingFrameContext& context, const HullFrame& hull) {
    // Distance alone doesn't drop the windows: with a field of view narrower than `PlainFov` they
    // are kept, since a zoomed view can still show them.
    if (vectorLength(hull.origin) >= 112 && context.camera.fov >= PlainFov) return;
    const ShadowPlay play = shadowPlay(context);
    // The two shares add up to 1, so the family passes from the port side to the bow without being
    // doubled or lost.
    const double atBow = ramp(context.journey.ferry.ferryTime, 3.35, 1.98);
    addPanel(hull, PortPanel, play, 1 - atBow);
    addPanel(hull, BowPanel, play, atBow);
}

// ---- Garlands from the bow to the posts of the stage: leaves and flowers, or pennants after the high pass.

struct Pendant {
    // `top` is on the string and the other two hang below it. `odd` only chooses colours.
    Vec3 top, shoulder, tip;
    bool odd;
};

void addFlower(MeshBuilder& mesh, const HullFrame& hull, const Pendant& p) {
    const Vec3 width = 0.157 * hull.side;
    addQuad(mesh, p.top, p.shoulder + width, p.tip, p.shoulder - width,
            {p.odd ? 0x319256u : 0x82BF33u, Canvas});
    // The bloom is moved forward so that it doesn't lie in the same plane as the leaf behind it.
    const Vec3 bloom = p.top + 0.059 * hull.forward;
    addQuad(mesh, bloom + 0.067 * WorldUp, bloom + 0.647 * width, p.shoulder + 0.091 * hull.forward,
            bloom - 0.647 * width, {p.odd ? Cream : 0xFF9619u, Canvas});
    addFlatTriangle(mesh, bloom - 0.504 * width, bloom + 0.534 * width,
                    bloom + 0.066 * hull.forward - 0.052 * WorldUp,
                    {p.odd ? 0xFFA01Au : 0xFFDF94u, BoatMetal});
}

void addPennant(MeshBuilder& mesh, const HullFrame& hull, const Pendant& p) {
    const Vec3 half = 0.127 * hull.side;
    addQuad(mesh, p.top - half, p.top + half, p.shoulder + half, p.shoulder - half,
            {p.odd ? 0xB1321Eu : Cream, Canvas});
    // The two triangles end apart from each other, which gives the pennant a forked and uneven
    // hem.
    addFlatTriangle(mesh, p.shoulder - half, p.shoulder + half, p.tip + half, {0xDA4629, Canvas});
    addFlatTriangle(mesh, p.shoulder - half, p.shoulder, p.tip - half - 0.051 * hull.side,
                    {p.odd ? Cream : Clay, Canvas});
}

void addFestoons(const MovingFrameContext& context, const HullFrame& hull) {
    MeshBuilder& mesh = context.mesh;
    const FerryState& ferry = context.journey.ferry;
    const bool worn = ferry.diverted;
    const double raised = ramp(timeSinceFerryMoored(ferry, context.watch), 3.81, 1.66);
    for (const double s : {-1.0, 1.0}) {
        const Vec3 bow = hull.toWorld({0.36 * s, 1.836 + 0.106 * raised, 5.08});  // beside the lift coil
        const Vec3 post = hull.toWorld({2.51 * s, 1.914 + 1.042 * raised, 5.36});
        // `u` is 0 at the post and 1 at the bow. The parabola vanishes at both, so the string
        // stays attached, and it sags most in the middle, by 0.56 / 4 = 0.14.
        const auto onString = [&](double u) {
            return post + u * (bow - post) - 0.56 * u * (1 - u) * WorldUp;
        };
        for (int k = 1; k <= 5; ++k)
            addBeam(mesh, onString((k - 1) / 5.0), onString(k / 5.0), 0.024,
                    {worn ? DarkWood : Brass, Canvas});
        for (int l = 0; l < 6; ++l) {
            // After the high pass two of the six pendants are gone; the others keep their places,
            // so the gaps show.
            if (worn && (l == 1 || l == 4)) continue;
            const bool odd = l % 2;
            const double length = 0.321 + 0.079 * sinExact(2.14 * context.watch + 0.991 * l);
            const Vec3 top = onString((l + 0.55) / 6);
            // The length swings between 0.242 and 0.4. Each of these factors is greater than the
            // shoulder's 0.37, so the tip stays below the shoulder.
            const double reach = !worn ? length : odd ? 0.94 * length : 1.66 * length;
            const Pendant pendant{top, top - 0.37 * length * WorldUp + 0.033 * hull.forward,
                                  top - reach * WorldUp + 0.052 * hull.forward, odd};
            worn ? addPennant(mesh, hull, pendant) : addFlower(mesh, hull, pendant);
        }
    }
}

// The offsets follow the world's axes and not the hull's, so they fit only the heading at home;
// the caller draws the lines only there.
void addMooringLines(const HullFrame& hull) {
    for (const double c : {-2.58, 2.58}) {
        const Vec3 start = hull.origin + Vec3{4.61, 1.69, 0.31 * c}, end = hull.origin + Vec3{5.36, 1.18, c};
        addSaggingRope(hull.mesh, start, end, 0.944 / 4, 0.027, Brass, 7);
    }
}

}  // namespace

void buildWhiteFerry(const MovingFrameContext& context) {
    MeshBuilder& mesh = context.mesh;
    const FerryState& ferry = context.journey.ferry;
    const bool home = ferry.mission == Errand::done;
    const HullFrame hull(mesh, context.fromEye(ferryPosition(ferry)), ferryHeading(ferry), 1);
    const double distance = vectorLength(hull.origin);

    HullLook look{.colour = Cream};
    look.torn = ferry.diverted;
    // Uses the same threshold as the hub lamp of the wheel engine, so the hull is powered when
    // that lamp lights. Unlike the lamp, it stays so after departure.
    look.powered = ferry.donated && errandFadeFactor(ferry) > 0.91;
    look.potted = !home && !ferry.diverted;
    look.ferryBow = true;
    look.zoom = context.camera.zoom();
    buildLoftedHull(hull, context.watch, look);
    addWindowPanels(context, hull);

    // Relies on the order of the values in `Errand`: the flag flies in each state before
    // `channelRuns`.
    if (ferry.mission < Errand::channelRuns && distance < 203) {  // the red flag: it needs help
        const Vec3 top = hull.toWorld({0, 6.74, -0.21});
        addBeam(mesh, hull.toWorld({0, 5.73, -0.21}), top, 0.042, {Brass, BoatMetal});
        addWavingFlag(mesh, top, 0.31 * hull.side + hull.forward, context.watch, 2.96, 1.036, 0xD33920,
                      false);
    }
    if (home && distance < 118) addFestoons(context, hull);
    // Takes over from the wheel engine, which stops drawing the given coil as soon as `ferryTime`
    // is above 0. The added `Pi` turns the coil to face against the heading.
    if (ferry.donated && ferry.ferryTime > 0)
        buildLiftCoil(context, hull.toWorld({0, 1.788, 5.196}), hull.heading + Pi);
    if (home && distance < 102) addMooringLines(hull);
}
