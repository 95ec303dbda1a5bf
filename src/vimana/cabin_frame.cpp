// The stern cabin's carpentry: canopy over the bed, posts, joists, lattice windows and screens.
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// A window seen from outside: u runs across, v up from its centre.
struct Window {
    Vec3 centre, outward;
    double halfWidth, halfHeight;
    int bays;

    // The outward vector has to be level and of length one. Only then does the cross product have
    // length one too, so that u and v count the same distances.
    Vec3 at(double u, double v) const { return centre + u * cross(WorldUp, outward) + v * WorldUp; }
};

void addWindowFrame(MeshBuilder& mesh, const Window& window) {
    const double w = window.halfWidth, h = window.halfHeight;
    const auto addBar = [&](double v, double halfWidth, Finish finish) {
        addBeam(mesh, window.at(-w, v), window.at(w, v), halfWidth, finish);
    };
    // Here s = 1 gives the head and one jamb, s = -1 the sill and the other jamb. Bars keep fixed
    // distances from the edges, so a taller window grows only in its middle.
    for (const double s : {-1.0, 1.0}) {
        addBar(s * (h - 0.02), 0.041, Wood);
        addBar(s * (h - 0.069), 0.012, Brass);
        addBeam(mesh, window.at(s * w, -h), window.at(s * w, h), 0.049, Wood);
    }
    // With h = 0.491 the rails lie at v = 0.26 and -0.321. The studs in addMuntin and the chevrons
    // are spaced to meet them, so move all of these together.
    addBar(h - 0.231, 0.018, Bronze);
    addBar(0.17 - h, 0.017, Bronze);
}

void addMuntin(MeshBuilder& mesh, const Window& window, double u) {
    const double h = window.halfHeight;
    addBeam(mesh, window.at(u, -h), window.at(u, h), 0.016, {0x774226, Timber});
    // The upper and lower studs sit 3 mm off the rails' centre lines and, reaching 0.032 up and
    // down, still cover the crossings.
    for (const double v : {h - 0.234, 0.0, 0.173 - h})
        addOrientedBox(mesh, window.at(u, v), {0.025, 0.032, 0.025}, Brass);
}

// A V under the head and another over the sill.
void addBayChevrons(MeshBuilder& mesh, const Window& window, double u, double width) {
    const double h = window.halfHeight;
    const auto addChevron = [&](double ends, double tip, double halfWidth, Finish finish) {
        addBeam(mesh, window.at(u, ends), window.at(u + width / 2, tip), halfWidth, finish);
        addBeam(mesh, window.at(u + width / 2, tip), window.at(u + width, ends), halfWidth, finish);
    };
    addChevron(h - 0.077, h - 0.225, 0.015, Bronze);
    addChevron(0.174 - h, 0.065 - h, 0.012, Wood);
}

void addLatticeWindow(MeshBuilder& mesh, const Window& window) {
    addWindowFrame(mesh, window);
    for (int i = 0; i <= window.bays; ++i) {
        // Five bays over a half width of 0.919 put the edges at -0.919, -0.551 and so on up to
        // 0.919, six in all. The two outer edges get no muntin because the frame's jambs stand
        // there, and the last edge begins no bay.
        const double u = (2.0 * i / window.bays - 1) * window.halfWidth;
        if (i > 0 && i < window.bays) addMuntin(mesh, window, u);
        if (i < window.bays) addBayChevrons(mesh, window, u, 2 * window.halfWidth / window.bays);
    }
}

void addBedCanopy(MeshBuilder& mesh) {
    addOrientedBox(mesh, {0, 2.348, -6.689}, {0.957, 0.188, 1.286}, DarkWood);
    for (const double y : {2.188, 2.476})
        for (const double z : {-7.999, -5.396}) addOrientedBox(mesh, {0, y, z}, {0.959, 0.022, 0.021}, Brass);
}

void addWallPosts(MeshBuilder& mesh, double side) {
    for (const double z : {-6.56, -6.085, -4.193, -3.441, -1.823}) {
        // The hull's width is asked for at each post's own z, so the row follows the curve of the
        // wall.
        const double x = side * (hullHalfWidthAt(z) - 0.285);
        addOrientedBox(mesh, {x, 1.5, z}, {0.059, 1.04, 0.06}, Wood);
        for (const double y : {1.5 - 0.951, 1.5 + 0.904})
            addOrientedBox(mesh, {x, y, z}, {0.075, 0.036, 0.077}, Brass);
    }
}

void addJoists(MeshBuilder& mesh, double side) {
    for (const double z : {-6.948, -4.364, -3.548, -2.24}) {
        const double inner = z < -5 ? 0.956 : 0.016;  // the sternmost one ends at the bed's canopy
        const double outer = hullHalfWidthAt(z) - 0.294;
        // A joist is placed by its middle and half its length: inner 0.956 and outer 2.956 would
        // give a middle at 1.956 and a reach of 1.0 each way.
        const double x = side * (outer + inner) / 2, halfLength = (outer - inner) / 2;
        addOrientedBox(mesh, {x, 2.508, z}, {halfLength, 0.032, 0.056}, {0x632D1F, Timber});
        // The joist's underside is at 2.508 - 0.032 = 2.476; this strip goes down to 2.473, so 3
        // mm of it shows.
        addOrientedBox(mesh, {x, 2.477, z}, {halfLength, 0.004, 0.012}, Bronze);
    }
}

void addSideWindow(MeshBuilder& mesh, double side) {
    // This is the level normal of the straight line between the hull's widths at z = -4.21 and
    // -6.06. Those are 1.85 apart and the window's centre, -5.135, is midway, so its 1.838 of
    // width lies along the wall.
    const Vec3 outward = normalize3({1.85 * side, 0, -(hullHalfWidthAt(-4.21) - hullHalfWidthAt(-6.06))});
    addLatticeWindow(mesh,
                     {{side * (hullHalfWidthAt(-5.135) - 0.172), 1.702, -5.135}, outward, 0.919, 0.491, 5});
}

void addSlattedScreen(MeshBuilder& mesh, double side) {
    const double x = 2.205 * side;
    addOrientedBox(mesh, {x, 1.328, -6.714}, {0.947, 0.873, 0.076}, Wood);
    for (int j = 0; j < 14; ++j) {
        // Subtracting 6.5 centres the 14 slats on the panel. Each is a low ridge whose foot is 3
        // mm behind the panel's face at -6.638, so no gap shows, and whose crest is 17 mm before
        // it.
        const double slat = x + (j - 6.5) * 0.13, low = 0.467, high = 2.189, foot = -6.641, ridge = -6.621;
        const Finish finish = j % 5 ? Bronze : Brass;
        addQuad(mesh, {slat - 0.012, low, foot}, {slat, low, ridge}, {slat, high, ridge},
                {slat - 0.012, high, foot}, finish);
        // The corners run in another order than in the quad above so that both slopes wind towards
        // +z.
        addQuad(mesh, {slat + 0.012, low, foot}, {slat + 0.012, high, foot}, {slat, high, ridge},
                {slat, low, ridge}, finish);
    }
    for (const double y : {1.328 - 0.726, 1.328 + 0.6})
        addOrientedBox(mesh, {x, y, -6.714}, {0.953, 0.032, 0.095}, Brass);
}

}  // namespace

void addSternCabinFrame(MeshBuilder& mesh) {
    addBedCanopy(mesh);
    for (const double side : Sides) {
        addOrientedBox(mesh, {0.93 * side, 2.16, -6.689}, {0.036, 0.028, 1.283}, Bronze);
        addWallPosts(mesh, side);
        addJoists(mesh, side);
        addSideWindow(mesh, side);
        for (const double k : {-1.0, 1.0}) {
            const double z = DoorZ + 0.864 * k;
            addBeam(mesh, {DoorX * side, HoldFloor, z}, {DoorX * side, HoldFloor + DoorHeight, z}, 0.076,
                    Wood);
        }
        addSlattedScreen(mesh, side);
        addOrientedBox(mesh, {1.617 * side, 0.852, -7.933}, {1.157, 0.349, 0.053}, RedWood);
    }
    // Ten bays over 3.56 are 0.356 wide, close to the 0.368 of the side windows, so the lattices
    // match.
    addLatticeWindow(mesh, {{0, 1.6075, -7.968}, {0, 0, -1}, 1.78, 0.405, 10});
}

}  // namespace hall
