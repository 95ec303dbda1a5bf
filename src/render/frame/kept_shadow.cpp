#include "render/frame/kept_shadow.h"

#include <utility>

#include "render/renderer.h"
#include "render/scene.h"

namespace {

constexpr int Pieces = 10;
constexpr double Reach = 15;  // metres that the eye may move away from the middle of its map

// Turns the frame's shadow view towards a map made from another place.
void aimAt(Frame& frame, const ShadowMapView& map) {
    aimNearShadow(frame.constants, frame.view, map.target - frame.view.eye, map.light, map.width);
    frame.aimLightSlab();
    frame.gpu.setConstants(0, &frame.constants, sizeof frame.constants);
}

bool serves(const ShadowMapView& map, const FrameView& view) {
    return map.width > 0 && vectorLength(map.eye - view.eye) < Reach && dot(map.light, view.light) > 0.99;
}

void drawNextPiece(Frame& frame) {
    KeptShadow& kept = frame.scene.keptShadow;
    drawCasters(frame, kept.next, kept.pieces, Pieces);
    if (++kept.pieces < Pieces) return;
    kept.pieces = 0;
    std::swap(kept.next, frame.scene.nearShadow);
    std::swap(kept.next, kept.prior);
    kept.priorView = std::exchange(kept.shownView, kept.nextView);
}

// The sun moves on between two maps: the one before is gone when the next one is there.
void fadePriorMap(Frame& frame) {
    const KeptShadow& kept = frame.scene.keptShadow;
    if (kept.priorView.width == 0) return;
    aimAt(frame, kept.priorView);
    frame.constants.priorLightVP = frame.constants.lightVP;
    frame.constants.strata.w = 1 - (kept.pieces + 1.0f) / Pieces;
}

}  // namespace

bool keepsShadow(const Renderer& renderer, const JourneyState& journey, const FrameView& view) {
    const bool withHall = journey.aboard || vectorLength(journey.shipPos - view.eye) < 60;
    return renderer.picture.keepsShadows && view.atmosphere && (journey.landed || !withHall);
}

void drawKeptShadow(Frame& frame) {
    KeptShadow& kept = frame.scene.keptShadow;
    const FrameView view = frame.view;
    for (GpuTexture* map : {&kept.next, &kept.prior}) {  // the three change places
        const TextureShape shape = shapeOf(frame.scene.nearShadow);
        if (!*map) *map = frame.gpu.createTarget(shape.width, shape.height, shape.format);
    }
    const bool whole = !serves(kept.shownView, view);
    if (whole) kept.pieces = 0;
    do {
        if (kept.pieces == 0) {  // the eye may turn: its middle is the eye, unless a site has its own
            const Vec3 middle = view.lightWidth > NearShadowWidth - 1 ? Vec3{} : view.lightTarget;
            kept.nextView = {view.eye, view.eye + middle, view.light, view.lightWidth};
        }
        aimAt(frame, kept.nextView);
        drawNextPiece(frame);
    } while (whole && kept.pieces > 0);
    fadePriorMap(frame);
    aimAt(frame, kept.shownView);
}
