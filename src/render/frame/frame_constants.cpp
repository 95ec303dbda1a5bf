/*
 * Computes what the GPU programs need to know about one frame, and the matching FrameView for the
 * code on the processor. fillFrameConstants gathers its input in a Filler and runs one method for
 * each group of values. The order matters: camera sets the view vectors that seam and nearShadow
 * read, hall sets the height above ground, and terrainShadows the light direction, both needed by
 * nearShadow. Positions are taken relative to the eye before they become floats, which keeps them
 * exact far from the world's origin.
 */
#include "render/frame/frame_constants.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "foundation/maths.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "journey/bells.h"
#include "journey/shown_weights.h"
#include "render/frame/kept_shadow.h"
#include "render/renderer.h"
#include "render/scene.h"
#include "render/terrain_shadows.h"
#include "world/layout/river.h"
#include "world/layout/sites.h"
#include "world/layout/start_anchor.h"
#include "world/surface/surface.h"
#include "world/weather/seam.h"
#include "world/weather/sky_light.h"
#include "world/weather/weather.h"

namespace {

constexpr Vec3 SeamBox{276, 505, 333};  // half sizes around the sky seam

// The near shadow map rests on the moorings while the eye is close.
struct SiteLight {
    Vec3 offset;  // of its middle from the site's anchor
    double width;
    // `far` is the greater of the two; between them the square moves over gradually.
    double far, near;  // metres from the eye: there it begins to rest on it, here it does
};
// Indexed by site, in the order of SiteAnchorTable, so each site needs an entry here.
constexpr SiteLight SiteLights[] = {
    {{-32, 2.42, 0}, 50, 72, 19}, {{-14, 2.7, 3.1}, 89, 103, 54}, {{-4, 2.3, 28.5}, 115, 103, 54}};

Vec3 lerp(Vec3 a, Vec3 b, double t) { return a + (b - a) * t; }

// A near shadow map lies aslant: edges of posts along its columns would twitch as the sun turns.
Vec3 upOnShadowMap(Vec3 light) {
    // Needs a light that is not exactly vertical, or the cross product has no length to normalize.
    const Vec3 right = normalize3(cross(light, WorldUp));
    // A tenth of `right` turns the map by about 5.7 degrees, while `up` stays at right angles to
    // the light.
    return normalize3(cross(right, light) + 0.1 * right);
}

// A square among the sun's rays: what a near shadow map holds.
struct ShadowSquare {
    Vec3 right, up, middle;
    double width;

    void restOn(Vec3 place, double widthThere, double share) {
        // Share 0 changes nothing and share 1 takes the place over fully. From width 200 towards
        // 50, a share of 0.5 gives 125.
        middle = lerp(middle, place, share);
        width += (widthThere - width) * share;
    }

    // Moves and grows so that it also holds what lies up to `radius` around a point.
    void include(Vec3 point, double radius) {
        double widest = width;
        for (const Vec3& axis : {right, up}) {
            // The span along each axis is stretched just far enough. With width 100, a point at 60
            // and radius 10, it becomes -50 to 70: the middle moves by 10 and the width grows to
            // 120. Both axes start from the old width, and the larger span wins.
            const double at = dot(point - middle, axis), low = std::min(-width / 2, at - radius),
                         high = std::max(width / 2, at + radius);
            middle = middle + (low + high) / 2 * axis;
            widest = std::max(widest, high - low);
        }
        // The cap comes before the point: a far one can stay outside the square.
        width = std::min(widest, NearShadowWidth);
    }

    // Its texels keep their places on the ground or on the hall, or the edges of shadows would boil.
    // They are counted from a point nearby: the sun turns, and far from there they would slide.
    void snapTo(Vec3 point, int pixels) {
        const double texel = width / pixels;
        for (const Vec3& axis : {right, up}) {
            // With texels of 0.05 m, an offset of 1.23 m is 24.6 texels and is rounded to 25, so
            // the middle moves by 0.02 m.
            const double at = dot(middle - point, axis);
            middle = middle + (std::round(at / texel) * texel - at) * axis;
        }
    }
};

// Everything of one call, so that each group of constants is a function of its own.
struct Filler {
    Renderer& renderer;
    const CameraPose& pose;
    const JourneyState& journey;
    double time;
    WeatherSample weather;
    FrameConstants& frame;
    FrameView& view;
    bool authored;
    Vec3 eye;

    // A point 5 m above the hall's position, from the eye.
    Vec3 hallMiddle() const { return journey.shipPos + Vec3{0, 5, 0} - eye; }
    void camera();
    void place();
    void weatherAndSky();
    void seam();
    void story();
    void hall();
    void terrainShadows();
    void nearShadow();
    void restOnSites(ShadowSquare& square);
};

void Filler::camera() {
    view.eye = pose.eye;
    view.forward = pose.dir;
    // Needs a view that is not exactly vertical. `view.right` is then made from the rolled `up`,
    // so the three axes stay at right angles.
    const Vec3 right0 = normalize3(cross(WorldUp, pose.dir)), up0 = cross(pose.dir, right0);
    view.up = up0 * std::cos(pose.roll) + right0 * std::sin(pose.roll);
    view.right = cross(view.up, pose.dir);
    view.aspect = static_cast<double>(renderer.sceneWidth) / renderer.sceneHeight;
    view.tanHalf = std::tan(pose.fov / 2);
    view.sideHalf = view.aspect * view.tanHalf;
    // The horizon moves out only for a high eye: at 20000 m it lies at 33000 m, while below about
    // 14895 m the fixed 24576 m holds.
    const double far = std::max(1.65 * eye.y, 24576.0);
    // Near and far change places: depth is 1 at the eye and 0 at the horizon.
    view.viewProjection =
        lookTo({}, view.forward, view.up) * perspective(pose.fov, view.aspect, far, NearPlane);
    frame.vp = toGpu(view.viewProjection);
    frame.eyeTime = float4(eye, time);
    frame.viewDir = float4(view.forward);
    // Scaled to half the picture at depth 1: `viewDir` plus or minus `side` and `top` reaches its
    // corners.
    frame.side = float4(view.right * view.sideHalf);
    frame.top = float4(view.up * view.tanHalf);
    const double w = renderer.sceneWidth, h = renderer.sceneHeight;
    frame.rasterInfo = float4(w, h, 1 / w, 1 / h);
    // The edges run downwards: 1 within 11200 m of the point (-2400, -1350), 0 beyond 27800 m.
    const double firmament =
        authored ? smoothStep(27800, 11200, horizontalLength({eye.x + 2400, 0, eye.z + 1350})) : 0;
    frame.upperSky = float4(NearPlane / far, firmament, view.fullQuality, far);
}

void Filler::place() {
    frame.haven = float4(startAnchor.player.x, startAnchor.player.z, std::sin(startAnchor.heading),
                         std::cos(startAnchor.heading));
    frame.massif = float4(renderer.studyLight, FallsFoot, FallsZ, authored);
    // The remainder lies around zero, not above it: 5 with a period of 8 gives -3. Small numbers
    // keep their fine digits as floats.
    const auto wrap = [](double x, double period) { return std::remainder(x, period); };
    frame.localEye =
        float4(wrap(eye.x, WorldWrap), eye.y, wrap(eye.z, WorldWrap), horizontalLength(eye) < 16600);
    const auto alongLayers = [&](Vec3 axis) { return wrap(dot(eye, axis), 16384); };
    frame.strata = float4(alongLayers(LayerSide), alongLayers(LayerUp), alongLayers(LayerFront), 0);
    // Whole turns are taken off the angle, which changes no sine or cosine of it.
    frame.phase.x = static_cast<float>(wrap(0.005 * eye.x + 0.0027 * eye.z, 2 * Pi));
    frame.phase.y = static_cast<float>(wrap(0.0036 * eye.z - 0.0018 * eye.x, 2 * Pi));
    for (int site = 0; site < siteCount(); ++site) {
        const Vec3 offset = SiteAnchorTable[site].position - eye;
        if (vectorLength(offset) >= 1370) continue;
        // The first site within reach in table order is taken, not the nearest. Its index is
        // stored plus one, so site 0 can be told from none.
        frame.courtyard = float4(offset, site + 1);
        break;
    }
}

void Filler::weatherAndSky() {
    double flash = 0;
    if (weather.flash > 0.001) {
        const Vec3 strike = lightningStrikePoint(weather) - eye;
        // Holds the flash at full strength; `stormInfo` below holds what is left of it at the
        // eye's distance.
        frame.thunderhead = float4(strike, weather.flash);
        flash = weather.flash * lightningReach(vectorLength(strike));
    }
    frame.watch = float4(weather.night, weather.deepNight, weather.ash, weather.rain);
    frame.stormInfo = float4(weather.afterRain, weather.storm, flash, journey.ashLoad);
    frame.season = float4(windAt(weather, eye), weather.phase);
}

void Filler::seam() {
    const Vec3 centre = SeamCentre - eye;
    const double distance = vectorLength(centre);
    const double weight = authored && renderer.studyLight == AsInPlay
                              ? smoothStep(2370, 979, distance) * smoothStep(612, 1126, eye.y)
                              : 0;
    // Written before the early return, since these values do not depend on whether the seam is in
    // view.
    frame.optics = float4(journey.stillSeam, smoothStep(1365, 529, distance), view.sideHalf * view.sideHalf,
                          view.tanHalf * view.tanHalf);
    if (weight <= 1e-4 || dot(centre, view.forward) <= -563) return;
    // Starts as an inside-out window, so the first point sets all four sides.
    double left = 1, top = 1, right = 0, bottom = 0;
    const auto cornerAt = [&](int corner) {
        return centre + Vec3{corner & 1 ? SeamBox.x : -SeamBox.x, corner & 2 ? SeamBox.y : -SeamBox.y,
                             corner & 4 ? SeamBox.z : -SeamBox.z};
    };
    for (int corner = 0; corner < 8; ++corner) {
        for (const int edge : {1, 2, 4}) {  // one that comes from behind the eye counts from there on
            // Flipping one bit of the corner number leads to its neighbour along one axis: from
            // corner 5 (+x, -y, +z), edge 1 leads to corner 4.
            const Vec3 p = cornerAt(corner), way = cornerAt(corner ^ edge) - p;
            const double behind = 0.12 - dot(p, view.forward);
            // A corner less than 0.12 m ahead is moved along its edge to that depth, which avoids
            // dividing by zero or a negative depth. From -10 m towards 30 m, `behind` is 10.12 and
            // the cut 0.253. If both ends lie behind, the cut falls outside 0 to 1 and the edge is
            // skipped.
            const double cut = behind > 0 ? behind / dot(way, view.forward) : 0;
            if (cut < 0 || cut > 1) continue;
            const Vec3 seen = p + cut * way;
            const double depth = dot(seen, view.forward);
            const double u = 0.5 + 0.5 * dot(seen, view.right) / (depth * view.sideHalf);
            const double v = 0.5 - 0.5 * dot(seen, view.up) / (depth * view.tanHalf);
            // The bounds only ever widen and stay within the picture: u of 0.3 and then 0.8 gives
            // 0.3 to 0.8. If every point lies off the same side, both bounds meet at that edge and
            // the window counts as empty below.
            left = std::clamp(u, 0.0, left);
            right = std::clamp(u, right, 1.0);
            top = std::clamp(v, 0.0, top);
            bottom = std::clamp(v, bottom, 1.0);
        }
    }
    if (right <= left || bottom <= top) return;
    frame.faultRay = float4(centre, weight);
    frame.strandAxis = float4(seamAxis, SeamHalfLength);
    frame.seamWindow = float4(left, top, right, bottom);
}

void Filler::story() {
    const FerryState& ferry = journey.ferry;
    const double since = ferry.sinceWaiting, run = channelProgress(ferry);
    const bool glowing = ferry.donated && !(ferry.ferryTime > 0);
    frame.mill = float4(25.13 * run, smoothStep(0.94, 1, run), millWheelAngle(since),
                        glowing ? errandFadeFactor(ferry) : 0);

    const BellState& bells = journey.bellState;
    // The range check also guards the table index, which is one less than the count of bells.
    if (bells.bells >= 1 && bells.bells <= 3 && bells.echo == BellEcho::rung) {
        const BellSwing swing = bellSwingPose(bells.bells - 1, bells);
        frame.chime = float4(swing.swungCentre + SiteAnchorTable[bells.bells - 1].position - eye, swing.ring);
    }
    // Read from the environment once, on the first call; a later change has no effect.
    static const bool checkMaterials = std::getenv("KELVA_CHECK_MATERIALS") != nullptr;
    // The storm front would hide the ferry on the high pass.
    const bool watchesFerry = journey.glass && !journey.landed;
    const double front = watchesFerry ? 0 : std::max(errandPhaseWeight(ferry), smoothstep01(bells.front));
    frame.squall = float4(front, checkMaterials, bells.wind, bells.bells == 1 && bells.wind < PassWind);
}

void Filler::hall() {
    const double s = std::sin(journey.heading), c = std::cos(journey.heading);
    const Vec3 v = journey.shipVel;
    frame.craft = float4(journey.shipPos - eye, journey.bellState.bells);
    frame.lanterns = float4(s, c, journey.landed && journey.support.gangway, journey.bandage);
    frame.occupant =
        float4(smoothstep01(journey.shutters), journey.stored, journey.hull * 0.01, shelterFactor(journey));
    // Kept in the view because nearShadow chooses the width of its map by it.
    view.heightAboveGround = journey.shipPos.y - topSurfaceHeightAt(journey.shipPos);
    // The third value is the speed along the hall's own sideways axis, not the world's: 16 m/s
    // gives 0.5, and from 32 on it stays at 1.
    frame.passage = float4(std::clamp(horizontalLength(v) / 157, 0.0, 1.0), journey.bank,
                           std::clamp((c * v.x - s * v.z) / 32, -1.0, 1.0), view.heightAboveGround);
}

void Filler::terrainShadows() {
    view.light = keyLightDirection({renderer.sunStepped, renderer.sunSmooth, renderer.studyLight}, true);
    frame.daylight = float4(view.light);
    // A plain matrix stands in until a patch is ready; `daylight.w` becomes 1 only when there is
    // one.
    frame.regionalVP = toGpu(IdentityMatrix);
    const TerrainShadows& shadows = renderer.scene->shadows;
    if (shadows.current < 0 || !view.atmosphere) return;
    const auto fromEye = [&](const ShadowPatch& patch) {
        // A patch is built around its own centre but the points come relative to the eye, so the
        // step from one origin to the other goes in front.
        return toGpu(translationMatrix(eye - patch.centre) * patch.viewProjection);
    };
    frame.regionalVP = fromEye(shadows.patches[shadows.current]);
    frame.daylight.w = 1;
    // The previous patch counts only while a fade runs; its weight falls to 0 together with
    // `fade`.
    if (shadows.fade <= 0 || shadows.previous < 0) return;
    frame.priorVP = fromEye(shadows.patches[shadows.previous]);
    frame.phase.z = static_cast<float>(smoothStep(0, TerrainShadowFade, shadows.fade));
}

void Filler::restOnSites(ShadowSquare& square) {
    if (!view.atmosphere) return;
    for (int site = 0; site < siteCount(); ++site) {
        const SiteLight& light = SiteLights[site];
        const Vec3 place = SiteAnchorTable[site].position + light.offset - eye;
        // The sites act one after another on the same square, each pulling on what the earlier
        // ones left.
        square.restOn(place, light.width, smoothStep(light.far, light.near, vectorLength(place)));
    }
    // The hall lies beside the house or the garden.
    const Vec3 hall = hallMiddle();
    // The widening is worked out on a copy and then blended in, so the shadow does not jump as the
    // hall comes near. The second factor is 0 at the full width: only a square already narrowed
    // needs to reach out for the hall.
    ShadowSquare withHall = square;
    withHall.include(hall, 11);
    square.restOn(withHall.middle, withHall.width,
                  smoothStep(60, 45, vectorLength(hall)) * smoothStep(NearShadowWidth, 110, square.width));
}

void Filler::nearShadow() {
    const Vec3 up = upOnShadowMap(view.light);
    // Begins at full width, 27 m ahead of the eye, where most of the view lies.
    ShadowSquare square{cross(view.light, up), up, 27 * view.forward, NearShadowWidth};
    const bool inFlight = renderer.picture.simplified && !keepsShadow(renderer, journey, view);
    if (inFlight) {  // high in the air only the hall is near: its shade stays sharp
        square.restOn(hallMiddle(), 50, smoothStep(90, 130, view.heightAboveGround));
    }
    // The width must be settled before snapTo, which derives the texel size from it. In flight it
    // shrinks in steps of 41 m, rounded to the wider side: 100 m narrower becomes 82.
    restOnSites(square);
    // Edges would wave if its texels changed their size in every picture.
    if (inFlight) square.width = NearShadowWidth - 41 * std::floor((NearShadowWidth - square.width) / 41);
    // Who walks about in a hovering hall sees its shade from close by.
    if (inFlight && journey.aboard) view.lightPixels = NearShadowPixels / 2;
    constexpr double grid = 64;
    const auto nearest = [](double x) { return std::round(x / grid) * grid; };
    // The eye rounded to 64 m gives an anchor that holds while one walks: 100 becomes 128, as does
    // anything from 96 to 160.
    const Vec3 still{nearest(eye.x), nearest(eye.y), nearest(eye.z)};
    // In the air the hall is what is seen from close by.
    square.snapTo((journey.landed ? still : journey.shipPos) - eye, view.lightPixels);
    aimNearShadow(frame, view, square.middle, view.light, square.width);
}

}  // namespace

void aimNearShadow(FrameConstants& frame, FrameView& view, Vec3 target, Vec3 light, double width) {
    constexpr double away = 226;  // of the light from its target
    view.lightTarget = target;
    // Derived from the light as in nearShadow, so the axes are those along which the square was
    // snapped. The light must have length 1 for them to be so too.
    view.lightUp = upOnShadowMap(light);
    view.lightRight = cross(light, view.lightUp);
    view.lightWidth = width;
    frame.lightVP = toGpu(lookTo(target + away * light, -away * light, view.lightUp) *
                          orthographic(width, width, 0.1, NearShadowDepth));
    // Size of a texel compared with the full map: half the width on half the pixels gives 1 again.
    frame.phase.w = static_cast<float>(width / NearShadowWidth * NearShadowPixels / view.lightPixels);
}

void fillFrameConstants(Renderer& renderer, const CameraPose& pose, const JourneyState& journey,
                        double lightTime, FrameConstants& frame, FrameView& view) {
    // Set before the Filler runs, as several of its methods ask for both. `view.lightPixels` is
    // taken as the caller gives it, unless nearShadow lowers it.
    view.atmosphere = !renderer.atmosphereOff();
    view.fullQuality = anyRendererVariantFlag(renderer);
    Filler filler{renderer, pose, journey,           lightTime, sampleWeatherSchedule(lightTime),
                  frame,    view, isAuthoredWorld(), pose.eye};
    filler.camera();
    filler.place();
    filler.weatherAndSky();
    filler.seam();
    filler.story();
    filler.hall();
    filler.terrainShadows();
    filler.nearShadow();
}
