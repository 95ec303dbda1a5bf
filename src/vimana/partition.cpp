// The valance over the bed and the wall of three painted landscapes that closes the cabin.
#include "foundation/maths.h"
#include "vimana/hall_builders.h"
#include "vimana/parts.h"

namespace hall {
namespace {

// A brass boss with a jewel, the k-th of its row of three.
void addBoss(MeshBuilder& mesh, Vec3 centre, double radius, double jewelRadius, Vec3 axis, int k) {
    // Picks the jewel's material, so the three bosses of a row differ. k must be 0, 1 or 2.
    constexpr double Jewels[] = {FirstJewel, SecondJewel, ThirdJewel};
    // Heights count outwards along `axis`: the boss stands out 0.017 in its middle, where the
    // radius falls to 0 and closes it.
    const LatheRing BossProfile[] = {{0, radius, Bronze},
                                     {0.007, radius, BrightBrass},
                                     {0.011, jewelRadius, {0x397777, Jewels[k]}},
                                     {0.017, 0, BrightBrass}};
    buildLathe(mesh, centre, BossProfile, 12, axis, WorldUp);
}

// Draws one of three ornaments, 0.601 apart, for a from -1 to 1.
void addValanceOrnament(MeshBuilder& mesh, int a) {
    const double x = 0.601 * a, y = 2.332, z = -5.38;
    // Ends are given relative to the ornament's centre, which lets the loops below mirror them by
    // sign.
    const auto addLine = [&](double x0, double y0, double x1, double y1, double width, Finish finish) {
        addStrip(mesh, {x + x0, y + y0, z}, {x + x1, y + y1, z}, width, finish, {0, 0, 1});
    };
    // f mirrors left and right, p up and down. The four brass lines form a diamond with its points
    // 0.146 to the sides and 0.093 above and below; the others fork out from its side points.
    for (const double f : {-1.0, 1.0}) {
        for (const double p : {-1.0, 1.0}) {
            addLine(0, 0.093 * p, 0.146 * f, 0, 0.016, BrightBrass);
            addLine(0.146 * f, 0, 0.219 * f, 0.055 * p, 0.013, Bronze);
        }
        addLine(0.155 * f, 0, 0.275 * f, 0, 0.014, Brass);
    }
    // 1 - a turns a of -1, 0, 1 into 2, 1, 0. The valance is seen from the bow side and the
    // partition from the stern side, so with this reversal the first jewel is on the viewer's
    // right in both.
    addBoss(mesh, {x, y, z}, 0.06, 0.0414, {0, 0, 1}, 1 - a);
}

}  // namespace

void addCanopyValance(MeshBuilder& mesh) {
    // The board's front lies at -5.396 + 0.012 = -5.384, so the ornaments at -5.38 stand 0.004 in
    // front of it.
    addOrientedBox(mesh, {0, 2.332, -5.396}, {0.949, 0.117, 0.012}, {0x254452, Paint});
    for (int a = -1; a <= 1; ++a) addValanceOrnament(mesh, a);
}

namespace {

constexpr Vec3 IntoCabin{0, 0, -1};
constexpr double PanelY = 1.502;  // the height from which hills and motifs are drawn

// The hills are 13 heights relative to PanelY, the borders of 12 columns whose colours alternate.
// markX is the middle of the four short bars above the hills.
struct Landscape {
    double hills[13];
    std::uint32_t evenHill, oddHill, streak;
    double markX;
};
// Indexed by panel, in step with Motifs in addPaintedPartition.
constexpr Landscape Landscapes[3] = {
    {{-0.117, 0.018, 0.086, 0.332, 0.214, 0.475, 0.366, 0.403, 0.117, 0.083, 0.107, -0.021, -0.143},
     0x748891,
     0x9EB4AC,
     0x445974,
     0.314},
    {{-0.142, 0.117, 0.176, -0.039, 0.034, 0.35, 0.342, 0.335, 0.36, 0.344, 0.042, -0.015, -0.139},
     0x685449,
     0x80604C,
     0x99582A,
     0.314},
    {{-0.173, -0.107, 0.086, 0.104, 0.026, -0.003, 0.094, 0.177, 0.131, 0.191, 0.089, 0.024, -0.092},
     0x9A3920,
     0xB26433,
     0x99582A,
     -0.29},
};

// Draws on one panel: x from its centre, y upwards, each layer a little nearer to the cabin.
struct Panel {
    MeshBuilder& mesh;
    int k;
    // Gives -0.264, 0.933 and 2.13 for k 0 to 2, so the middle panel is centred on the frame. It
    // is computed from k, which therefore has to be declared before it.
    double x = 0.933 + 1.197 * (k - 1);

    // Only x is relative to the panel; y and z are the hall's own. A smaller z is nearer to the
    // cabin, and the layers differ by thousandths so that they do not coincide.
    void line(double x0, double y0, double x1, double y1, double z, double width, Finish finish) const {
        addStrip(mesh, {x + x0, y0, z}, {x + x1, y1, z}, width, finish, IntoCabin);
    }
    // A column that stands on `bottom` and whose top runs from y0 to y1.
    void column(double x0, double x1, double bottom, double y0, double y1, double z, Finish finish) const {
        // This order of corners faces the cabin as long as x0 is less than x1 and the top lies
        // above `bottom`.
        addQuad(mesh, {x + x0, bottom, z}, {x + x0, y0, z}, {x + x1, y1, z}, {x + x1, bottom, z}, finish);
    }
};

// The 13 borders of the 12 columns, from -0.51 to 0.51.
double columnX(int m) { return 0.085 * m - 0.51; }

void addPanelBorder(const Panel& panel) {
    const double x = panel.x, z = -1.555;
    addQuad(panel.mesh, {x + 0.58, 0.907, z}, {x - 0.58, 0.907, z}, {x - 0.58, 2.097, z},
            {x + 0.58, 2.097, z}, {0x1C384B, Paint});
    // Each pass draws half of the outline, with the upper corner cut off; the halves meet at x 0.
    for (const double side : {-1.0, 1.0}) {
        const double edge = 0.543 * side, corner = 0.383 * side;
        panel.line(edge, 0.946, edge, 1.886, -1.561, 0.014, Brass);
        panel.line(edge, 1.886, corner, 2.054, -1.561, 0.014, Brass);
        panel.line(0, 2.054, corner, 2.054, -1.561, 0.014, Brass);
        panel.line(edge, 0.946, 0, 0.946, -1.561, 0.014, Brass);
    }
}

void addPanelHills(const Panel& panel, const Landscape& land) {
    // Four bars one below the other, each shorter than the last: half widths 0.114, 0.091, 0.068
    // and 0.045.
    for (int m = 0; m < 4; ++m) {
        const double y = 1.943 - 0.058 * m, half = 0.114 - 0.023 * m;
        panel.line(land.markX - half, y, land.markX + half, y, -1.566, 0.016, {0x8C8474, Metal});
    }
    // Neighbouring columns share a height at their border, so the ridge is unbroken. They reach
    // down to 1.111, below the lowest possible water surface at 1.201 - 0.058 = 1.143, so no gap
    // opens between hills and water.
    for (int m = 0; m < 12; ++m) {
        const double x0 = columnX(m), x1 = x0 + 0.085, h0 = land.hills[m], h1 = land.hills[m + 1];
        panel.column(x0, x1, 1.111, PanelY + h0, PanelY + h1, -1.57,
                     {m % 2 ? land.oddHill : land.evenHill, Paint});
        panel.line(x0, PanelY + h0, x1, PanelY + h1, -1.572, 0.025, {0xF1C982, Metal});
        // The streak is 0.601 * h0 + 0.197 long, so high hills get long ones: about 0.48 for a
        // height of 0.475, and still 0.09 for the lowest, -0.173.
        panel.line(x0, PanelY + h0 - 0.04, x0, PanelY + 0.399 * h0 - 0.237, -1.573, 0.012,
                   {land.streak, Metal});
    }
}

void addPanelWater(const Panel& panel) {
    // The term with k shifts the wave from panel to panel, so the three waters differ.
    const auto surface = [&](double x) { return 1.201 + 0.058 * sinExact(8 * x + 2.1 * panel.k); };
    for (int m = 0; m < 12; ++m) {
        const double x0 = columnX(m), x1 = x0 + 0.085;
        panel.column(x0, x1, 1.107, surface(x0), surface(x1), -1.574, {0x185C60, Paint});
        panel.line(x0, surface(x0), x1, surface(x1), -1.575, 0.014, Brass);
    }
}

// The falls lean inwards, ending at 0.79 of their x. Their feet at 1.131 lie below the water's
// lowest surface, and they are drawn in front of it.
void addTwinFalls(const Panel& panel) {
    constexpr struct { double x, height; } Falls[] = {{-0.169, 0.186}, {0.168, 0.087}};
    for (const auto& fall : Falls)
        panel.line(fall.x, PanelY + fall.height, 0.79 * fall.x, 1.131, -1.577, 0.026, {0xC5E9DF, Paint});
}

// Each step goes 0.091 along x and 0.05 down, so the upright ends at the height of the next tread.
// Treads are 0.095 long and overlap the next by 0.004.
void addPaintedSteps(const Panel& panel) {
    for (int p = 0; p < 6; ++p) {
        const double x = 0.091 * p - 0.197, y = PanelY + 0.048 - 0.05 * p;
        panel.line(x, y, x + 0.095, y, -1.578, 0.026, Brass);
        panel.line(x + 0.091, y, x + 0.091, y - 0.05, -1.578, 0.021, {0xF1C982, Metal});
    }
}

// Two waves out of phase, one at z -1.580 and the other at -1.588, so where they cross the second
// passes in front. Each piece ends at y(p + 1), where the next begins.
void addDoubleWave(const Panel& panel) {
    for (int p = 0; p < 12; ++p)
        for (const double u : {-1.0, 1.0}) {
            const auto y = [&](int q) { return 1.31 + 0.024 * u + 0.073 * sinExact(0.832 * q + 0.86 * u); };
            panel.line(columnX(p), y(p), columnX(p) + 0.085, y(p + 1), -1.584 - 0.004 * u, 0.032,
                       {u < 0 ? 0xC8E3DCu : 0x7FB7AEu, Paint});
        }
}

// X is the centre of the middle panel. The uprights 0.599 to either side of it stand midway
// between panels, which are 1.197 apart; a new spacing in Panel has to be followed here.
void addPartitionFrame(MeshBuilder& mesh) {
    constexpr double X = 0.933, Y = 1.503;
    addOrientedBox(mesh, {X, Y, -1.532}, {1.865, 0.711, 0.012}, {0x43271E, Timber});
    for (const double t : {-1.0, 1.0}) {
        addOrientedBox(mesh, {X + 1.813 * t, Y, -1.553}, {0.027, 0.699, 0.024}, Brass);
        addOrientedBox(mesh, {X, Y + 0.661 * t, -1.553}, {1.81, 0.029, 0.023}, Brass);
        addOrientedBox(mesh, {X, Y + 0.614 * t, -1.553}, {1.785, 0.014, 0.023}, Bronze);
        addOrientedBox(mesh, {X + 0.599 * t, Y, -1.553}, {0.018, 0.619, 0.021}, Brass);
    }
}

}  // namespace

void addPaintedPartition(MeshBuilder& mesh) {
    // One motif for each panel, in the order of Landscapes.
    constexpr void (*Motifs[])(const Panel&) = {addTwinFalls, addPaintedSteps, addDoubleWave};
    addPartitionFrame(mesh);
    for (int k = 0; k < 3; ++k) {
        const Panel panel{mesh, k};
        addPanelBorder(panel);
        addPanelHills(panel, Landscapes[k]);
        addPanelWater(panel);
        Motifs[k](panel);
        for (const double q : {-1.0, 1.0})
            panel.line(0.117 * q, 1.029, 0.485 * q, 1.029, -1.578, 0.019, Brass);
        // The jewel takes 0.69 of the boss's radius, as on the valance: 0.69 * 0.072 = 0.04968.
        addBoss(mesh, {panel.x, 1.023, -1.579}, 0.072, 0.04968, IntoCabin, k);
    }
}

}  // namespace hall
