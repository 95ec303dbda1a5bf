// The helm at the bow: its dais, the seat, two control stands and the dial.

#include "foundation/maths.h"
#include "vimana/gauges.h"
#include "vimana/hall_builders.h"
#include "vimana/hull.h"
#include "vimana/parts.h"

namespace hall {
namespace {

constexpr double Inlaid = 0.00082;  // how far inlays stand out of the floor

// The deck's height before the lift. The helm is a lifted builder, so it is drawn 2.1 lower: the
// main deck's 2.7 becomes HouseFloor, 0.6.
double floorAt(double x, double z) { return vimanaDeckFloorHeight(x, z) - 2.1; }

// The dais is flat in its middle and falls to the deck in narrow strips around it.
double daisZ(int m) { return m <= 10 ? 2 + 0.12 * m : 6.45 + 0.038 * (m - 11); }
// From port to starboard: six strips of about 0.021 from -1.035 to -0.91, one wide board to 0.91,
// then six strips to 1.035.
double daisX(int n) { return n <= 6 ? -1.035 + 0.125 / 6 * n : 0.91 + 0.125 / 6 * (n - 7); }

// Lays a grid of 21 rows and 13 columns over the floor. Each corner takes the floor's height at
// its own place, so the quads follow the slopes and neighbours meet along their edges.
void addDais(MeshBuilder& mesh) {
    const auto at = [](double x, double z) { return Vec3{x, floorAt(x, z) + 0.0003, z}; };
    // Ten rows of 0.12 lead from z 2 to 3.2, one long row reaches 6.45, and ten rows of 0.038 end
    // at 6.83.
    for (int l = 1; l <= 21; ++l)
        for (int i = 0; i < 13; ++i) {
            // Column 6 is the wide middle board. Going from z0 to z1 first and then across to x1
            // turns the face upwards.
            const double x0 = daisX(i), x1 = daisX(i + 1), z0 = daisZ(l - 1), z1 = daisZ(l);
            addQuad(mesh, at(x0, z0), at(x0, z1), at(x1, z1), at(x1, z0), i == 6 ? PaleWood : Wood);
        }
}

// They lead to the seat.
void addBrassLines(MeshBuilder& mesh) {
    // Inlaid is 0.00082 against the dais's 0.0003, so the brass lies about half a thousandth above
    // the wood and is not covered by it.
    const auto at = [](double x, double z) { return Vec3{x, floorAt(x, z) + Inlaid, z}; };
    for (const double side : Sides) {
        const double x = 0.866 * side;
        // The line is split at 3.2, where the dais's short rows end: a strip runs straight between
        // two points and takes the floor's height only there, so one long strip would not follow a
        // bend in between.
        addStrip(mesh, at(x, 2), at(x, 3.2), 0.031, Brass, WorldUp);
        addStrip(mesh, at(x, 3.2), at(x, 6.38), 0.031, Brass, WorldUp);
    }
    // Joins the forward ends of the two lines, so its ends use the same 0.866 and 6.38.
    addStrip(mesh, at(-0.866, 6.38), at(0.866, 6.38), 0.031, Brass, WorldUp);
}

// Stacks the seat from fixed heights, each piece starting where the one below ends: the board runs
// from 1.014 to 1.068, the brass edge to 1.094 and the cushion to 1.2. Changing one height means
// moving everything above it. The foot at 0.698 is written out here and in addControlStand, not
// read from floorAt, so a new dais height has to be carried over to both.
void addSeat(MeshBuilder& mesh) {
    constexpr LatheRing HelmSeatPedestalProfile[] = {
        {0, 0.312, Verdigris}, {0.029, 0.312, Brass},    {0.037, 0.293, Wood},      {0.063, 0.27, DarkWood},
        {0.071, 0.273, Brass}, {0.093, 0.226, Wood},     {0.124, 0.184, PaleWood},  {0.185, 0.173, Wood},
        {0.218, 0.206, Brass}, {0.239, 0.212, PaleWood}, {0.293, 0.262, Verdigris}, {0.306, 0.293, Brass},
        {0.321, 0.297, Wood}};
    constexpr ChamferedBox Cushions[] = {
        //  base             half x  half z  corner  height  flare
        {{0, 1.068, 4.420}, 0.361, 0.374, 0.081, 0.026, 0.009, Brass},
        {{0, 1.094, 4.420}, 0.366, 0.379, 0.081, 0.106, -0.026, {0x24535A, Cloth}},
        {{0, 1.160, 4.111}, 0.339, 0.088, 0.056, 0.581, -0.027, Wood},
        {{0, 1.699, 4.111}, 0.328, 0.082, 0.057, 0.049, -0.011, Brass},
        {{0, 1.748, 4.111}, 0.308, 0.069, 0.046, 0.037, -0.017, RedWood},
        {{0, 1.190, 4.176}, 0.288, 0.063, 0.041, 0.478, -0.012, {0x215264, Cloth}},
    };
    buildLathe(mesh, {0, 0.698, 4.42}, HelmSeatPedestalProfile, 24);
    // This board is wider than the pedestal's top, 0.347 against a radius of 0.297, so its
    // underside shows and is closed as well.
    addChamferedBox(mesh, {{0, 1.014, 4.42}, 0.347, 0.369, 0.079, 0.054, 0.018, Wood}, Caps::Both);
    for (const ChamferedBox& cushion : Cushions) addChamferedBox(mesh, cushion);
    // The panel on the back of the seat faces the stern. It leans from z 4.011 to 4.041 because
    // the backrest narrows upwards.
    addStrip(mesh, {0, 1.253, 4.011}, {0, 1.718, 4.041}, 0.166, {0x294249, Paint}, {0, 0, -1});
}

// Builds one side's braces and armrest; `side` is -1 or 1 and mirrors every x.
void addSeatSide(MeshBuilder& mesh, double side) {
    const Vec3 low{0.244 * side, 1.215, 4.008}, high{0.238 * side, 1.71, 4.025};
    addBeam(mesh, low, high, 0.014, Brass);
    // This beam and the next end at x 0, at the same points as those of the other side, so the two
    // calls together join the uprights behind the seat.
    addBeam(mesh, low, {0, 1.36, 3.991}, 0.011, Brass);
    addBeam(mesh, high, {0, 1.48, 3.991}, 0.011, Brass);
    addChamferedBox(mesh, {{0.366 * side, 1.265, 4.463}, 0.057, 0.324, 0.027, 0.064, -0.014, DarkWood},
                    Caps::Both);
    // The armrest's post ends at 1.28, inside the armrest that starts at 1.265, which hides the
    // joint.
    addBeam(mesh, {0.346 * side, 1.082, 4.618}, {0.366 * side, 1.28, 4.618}, 0.024, Brass);
}

// The stand's top lies at 0.698 + 0.267 = 0.965. Both levers start lower than that, inside the
// turned foot, so their ends stay hidden. The last two rings share one height, with the radius
// falling to 0, which closes the top with a flat disc.
void addControlStand(MeshBuilder& mesh, double side) {
    constexpr LatheRing HelmStandProfile[] = {
        {0, 0.184, Verdigris},     {0.046, 0.186, BrightBrass}, {0.053, 0.159, RedWood},
        {0.093, 0.157, Wood},      {0.206, 0.098, Wood},        {0.221, 0.121, Brass},
        {0.253, 0.121, Verdigris}, {0.267, 0.087, Bronze},      {0.267, 0, Slate}};
    constexpr LatheRing HelmKnobProfile[] = {{-0.109, 0.026, Brass},      {-0.077, 0.036, Wood},
                                             {0.006, 0.032, RedWood},     {0.097, 0.027, DarkWood},
                                             {0.124, 0.041, BrightBrass}, {0.151, 0.033, Verdigris},
                                             {0.159, 0, Verdigris}};
    buildLathe(mesh, {0.337 * side, 0.698, 5.82}, HelmStandProfile, 18);
    addBeam(mesh, {0.337 * side, 0.886, 5.82}, {0.378 * side, 1.427, 5.931}, 0.041, DarkWood);
    addBeam(mesh, {0.316 * side, 0.917, 5.731}, {0.498 * side, 1.323, 5.246}, 0.042, Bronze);
    // The knob reaches down to 1.395 - 0.109 = 1.286 and so encloses the lever's end at 1.323.
    buildLathe(mesh, {0.503 * side, 1.395, 5.258}, HelmKnobProfile, 12);
    addHelmGauge(mesh, side);
}

// The profile runs from the middle of the back around the rim to the middle of the face, with
// radius 0 at both ends, so the dial is closed. The face lies 0.013 below the highest ring of the
// rim.
void addDial(MeshBuilder& mesh) {
    constexpr LatheRing HelmDialProfile[] = {{-0.059, 0, Wood},          {-0.059, 0.109, Wood},
                                             {-0.036, 0.128, Verdigris}, {-0.017, 0.129, BrightBrass},
                                             {0.01, 0.123, Brass},       {0.013, 0.116, BrightBrass},
                                             {0.005, 0.112, Bronze},     {0, 0.111, {0x14252C, Paint}},
                                             {0, 0, {0x14252C, Paint}}};
    const Vec3 centre{0, 1.482, 5.91};
    buildLathe(mesh, centre, HelmDialProfile, 36, GaugePlane::Normal, GaugePlane::Up);

    // Both arms grip the rim a little behind the face. Only the height and depth come from this
    // point; x comes from `grip`, 0.123 to either side, just inside the rim's radius of about
    // 0.128.
    const Vec3 back = centre - 0.026 * GaugePlane::Normal;
    for (const double k : {-1.0, 1.0}) {
        const double grip = 0.123 * k, foot = 0.137 * k;
        addBeam(mesh, {foot, 1.287, 5.94}, {grip, back.y, back.z}, 0.012, Brass);
        addBeam(mesh, {grip - 0.016, back.y, back.z}, {grip + 0.016, back.y, back.z}, 0.016, Bronze);
        addBeam(mesh, {foot, 1.253, 5.94}, {foot, 1.326, 5.94}, 0.017, BrightBrass);
    }

    // The marks lie 0.001 in front of the face so that the two surfaces do not coincide.
    const Vec3 face = centre + 0.001 * GaugePlane::Normal;
    // One mark every 15 degrees. Every sixth is a quarter mark, wider and starting further in, at
    // 0.091 instead of 0.1. All end at 0.108, inside the face's radius of 0.111.
    for (int l = 0; l < 24; ++l) {
        const Vec3 radial = gaugeDirection(l * Pi / 12);
        const bool quarter = l % 6 == 0;
        addStrip(mesh, face + (quarter ? 0.091 : 0.1) * radial, face + 0.108 * radial,
                 quarter ? 0.0033 : 0.0017, {l == 0 ? 0xF2DFBDu : 0xBF9B6Au, Paint}, GaugePlane::Normal);
    }
}

}  // namespace

void buildHelmStation(MeshBuilder& mesh) {
    addDais(mesh);
    addBrassLines(mesh);
    addSeat(mesh);
    for (const double side : Sides) {
        addSeatSide(mesh, side);
        addControlStand(mesh, side);
    }
    // The bar links the two stands: at this height their dark posts have leaned out to about x
    // 0.367, within its half length of 0.387. The arms of the dial rise from the same height,
    // 1.287.
    addBeam(mesh, {-0.387, 1.287, 5.943}, {0.387, 1.287, 5.943}, 0.033, Wood);
    addOrientedBox(mesh, {0, 1.287, 5.942}, {0.092, 0.04, 0.042}, Brass);
    addDial(mesh);
}

}  // namespace hall
