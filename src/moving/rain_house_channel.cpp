// The cooling channel at Rain House: dry and littered, until the raised screen lets the water run to the
// wheel.
#include <algorithm>
#include <cmath>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "journey/shown_weights.h"
#include "moving/outdoor_palette.h"
#include "moving/rain_house_props.h"
#include "world/layout/lamps.h"
#include "world/layout/rain_house.h"
#include "world/layout/sites.h"

namespace {

// The channel's own coordinates start here, with z running along it; `at` turns them into metres
// from the eye.
constexpr Vec3 Origin = SiteAnchorTable[RainHouse].position + Vec3{StagePathX, 0, 0};
constexpr double Source = -9.19, End = 16.34;  // metres along the channel

struct ChannelRun {
    double start, length;
};
// The 3.76 m between the runs, from 2.47 to 6.23, are not drawn; a culvert marks each side of the
// gap.
constexpr ChannelRun Runs[] = {{-8.78, 2.47 + 8.78}, {6.23, End - 6.23}};

// Draws the channel for one frame. What changes over the errand hangs on front_, set once in the
// constructor: litter lies ahead of it, water behind it, and lanterns and spray switch as it
// passes.
class Channel {
  public:
    // The front covers the 25.53 m from Source to End by the time sinceWaiting is about 5.92, and
    // the cap then holds it there. At 0 it stands at -9.19, before the first run, so both runs are
    // dry.
    explicit Channel(const MovingFrameContext& context)
        : context_(context),
          mesh_(context.mesh),
          time_(context.watch),
          front_(std::min(4.310463121783877 * context.journey.ferry.sinceWaiting, End - Source) + Source) {}

    void add() {
        for (const ChannelRun& run : Runs) {
            addBed(run);
            // The front crosses the undrawn gap too, so each run clamps out its own share: with
            // the front at 4, the first run is full at 11.25 m and the second still has 0.
            const double wet = std::clamp(front_ - run.start, 0.0, run.length);
            const Vec3 middle = at(0, 0.012, run.start + run.length / 2);
            // A full run has no dry stretch left to litter, and beyond 58 m the litter is left
            // out.
            if (wet < run.length && vectorLength(middle) <= 58) addDebris(run, wet);
            if (wet >= 0.001) addWater(run, wet);
        }
        for (const double mouth : {Runs[0].start + Runs[0].length, Runs[1].start}) addCulvert(mouth);
        for (const Vec3& lamp : ChannelLamps) addLantern(lamp.x, lamp.z);
        if (front_ > -8.42) addSplashSpray(at(0, 0, -8.43), 2.751, 0.112);
        // The pool below the wheel pulses with its paddles.
        if (front_ > 15.64)
            addSplashSpray(
                at(0, 0, 15.54), 2.119,
                0.134 + 0.039 * sinExact(16 * millWheelAngle(context_.journey.ferry.sinceWaiting)));
    }

  private:
    Vec3 at(double x, double y, double z) const { return context_.fromEye(Origin + Vec3{x, y, z}); }

    void addBed(const ChannelRun& run) {
        const double half = run.length / 2, middle = run.start + half;
        addOrientedBox(mesh_, at(0, 0.012, middle), {0.429, 0.009, half}, {0x6E6152, Matte});
        for (const double s : {-1.0, 1.0}) {
            addOrientedBox(mesh_, at(0.454 * s, 0.012 + 0.041, middle), {0.059, 0.048, half},
                           {0x926144, BoatMetal});
            addOrientedBox(mesh_, at(0.559 * s, 0.012 + 0.017, middle), {0.046, 0.02, half}, {Teal, Matte});
        }
    }

    // The water goes on below the ramp of the house.
    void addCulvert(double mouth) {
        // A thin, nearly black plate stands in for the opening.
        addOrientedBox(mesh_, at(0, 0.07, mouth), {0.43, 0.058, 0.006}, {0x0B0D0F, Matte});
        addOrientedBox(mesh_, at(0, 0.139, mouth), {0.52, 0.014, 0.03}, {0x926144, BoatMetal});
    }

    void addDebris(const ChannelRun& run, double wet) {
        for (int k = 0; k < 23; ++k) {
            // One piece lies in the middle of each of 23 equal lengths. Its size and its place
            // across come from hashes of k, so the litter keeps still from frame to frame.
            const double along = (k + 0.5) * run.length / 23;
            if (along < wet) continue;
            const Vec3 centre = at(-0.275 + 0.55 * hashToUnit(7 + 693 * k), 0.024, run.start + along);
            const Vec3 c{0.063 + 0.064 * hashToUnit(2 + 271 * k), 0, 0};
            const Vec3 e{0, 0, 0.04 + 0.16 * hashToUnit(44 + 17 * k)};
            addQuad(mesh_, centre - c, centre + e, centre + c, centre - e,
                    {k % 3 ? 0x645044u : 0x856143u, Matte});
            // Six of the 23 pieces get a second, smaller scrap. Its corner at the centre is 3 mm
            // higher, so the two faces do not coincide.
            if (k % 4 == 2)
                addFlatTriangle(mesh_, centre + 0.003 * WorldUp, centre + c, centre + e, {0x9E5D2F, Canvas});
        }
    }

    void addWater(const ChannelRun& run, double wet) {
        // Rows are 0.254 m apart and the last is cut to the wet length: 0.6 m gives rows at 0,
        // 0.254, 0.508 and 0.6. The minimum of 1 leaves two rows to join however short the water
        // is.
        const int rows = std::max(1, static_cast<int>(std::ceil(wet / 0.254)));
        const bool filling = wet < run.length - 0.001;
        const auto first = static_cast<std::uint32_t>(mesh_.vertices.size());
        for (int row = 0; row <= rows; ++row) {
            const double along = run.start + std::min(0.254 * row, wet);
            // 1 at the front and 0 from 0.49 m behind it: the swell that the advancing water
            // pushes along.
            const double tongue = smoothstep01(1 - (front_ - along) / 0.49);
            for (int j = -2; j <= 2; ++j) {
                const double x = 0.202 * j;
                // Both waves travel towards End, at about 1.11 and 1.37 m per unit of time, so the
                // surface keeps changing its shape.
                const double p = sinExact(6.13 * along - 6.81 * time_ + 3.8 * x);
                const double q = sinExact(7.8 * along - 10.711 * time_ - 10.3 * x);
                // While the run fills, its last row lies at 0.026, only 5 mm above the top of the
                // bed, so the water ends in a slope and not in a step. Elsewhere the outer columns
                // stand 0.009 higher than the middle.
                const double height = filling && row == rows ? 0.026
                                                             : 0.057 + 0.008 * p + 0.006 * q +
                                                                   0.009 * 0.25 * j * j + 0.022 * tongue;
                addVertex(mesh_, at(x, height, along),
                          normalize3({0.086 * q, 1, -0.062 * p - 0.06 * q + 0.121 * tongue}),
                          {0x3BAFB4, RunningWater});
            }
        }
        joinRows(mesh_, first, rows + 1, 5, false, true);
    }

    // They turn from orange to teal as the water passes.
    void addLantern(double x, double along) {
        addSmoothFrustum(mesh_, at(x, 0.014, along), 0.151, 0.087, 0.073, 6, {0x643F27, BoatPaint});
        addSmoothFrustum(mesh_, at(x, 0.083, along), 0.067, 0.045, 0.127, 7,
                         {along > front_ ? 0xFF852Cu : 0x6FD8C9u, BoatLamp});
        addSmoothFrustum(mesh_, at(x, 0.204, along), 0.093, 0.016, 0.052, 6, {Brass, BoatMetal});
    }

    void addSplashSpray(Vec3 centre, double rate, double arc) {
        if (vectorLength(centre) > 23) return;
        for (int k = 0; k < 22; ++k) {
            // Only the fraction of the turn counts, so a drop that ends its flight begins again at
            // the source; the hash spreads the starts.
            const double turn = hashToUnit(191 + k) + rate * time_, tail = turn - std::floor(turn);
            const double aside = hashToUnit(857 + 11 * k) - 0.5;
            // s * (1 - s) is at most 0.25, so the 4 makes `arc` the measure of the peak: 0.112
            // gives peaks from 0.054 to 0.122 m.
            const double height = 4 * arc * (0.486 + 0.599 * hashToUnit(481 + k));
            const auto path = [&](double s) {
                return centre + Vec3{(0.643 + 0.174 * s) * aside, 0.054 + height * s * (1 - s), 0.331 * s};
            };
            // Each drop is a streak between two moments of its path, and its half-width shrinks
            // from 0.02 m to 0.008 m during the flight.
            const Vec3 from = path(tail), to = path(tail + 0.061), half{0.008 + 0.012 * (1 - tail), 0, 0};
            addQuad(mesh_, from - half, from + half, to + 0.43 * half, to - 0.43 * half,
                    {0xBDEBE3, WaterSpray});
        }
    }

    const MovingFrameContext& context_;
    MeshBuilder& mesh_;
    double time_;
    double front_;  // metres along the channel that the water has reached
};

}  // namespace

void buildRainHouseChannel(const MovingFrameContext& context) { Channel(context).add(); }
