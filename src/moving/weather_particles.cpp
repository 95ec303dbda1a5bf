// Rain and ash around the eye. A particle isn't simulated: it lives in a cell of a lattice that drifts with
// the weather's clock, and the hash of its cell says whether there is one and how it looks.
#include <algorithm>
#include <cmath>
#include <span>

#include "foundation/maths.h"
#include "foundation/noise.h"
#include "foundation/shaping.h"
#include "moving/members.h"
#include "moving/sprites.h"
#include "world/layout/sites.h"
#include "world/places/colliders_data.h"
#include "world/weather/seam.h"

namespace {

// Neither rain nor ash falls below these. The Rain House's ends lower than the box that stops the hall.
constexpr ColliderBox rainHouseRoofs[] = {{-43.92, -24.08, -6.92, 6.92, 3.93, 5.1}};
// Indexed by `zone`, like `SiteAnchorTable`, so the order must be the same and each site number
// that the constructor can pick needs an entry.
constexpr std::span<const ColliderBox> SiteRoofs[] = {rainHouseRoofs, windStepsRoofs, foldCampRoofs};

// `addParticle` tells rain from ash by the address of the kind, so pass the constants below
// themselves; a copy of `Ash` would be drawn as rain.
struct Kind {
    std::uint64_t salt;
    double cell;  // metres
    int reach;    // cells on each side of the eye's
    double windX, windZ, fall;
    double swirl, streak;  // in the seam's pull; seconds of its way that a particle shows
    // Keeps the visible sphere inside the cube of visited cells, whose faces would otherwise show.
    // Rain is seen to 9.31 * 1.92 = 17.9 m, while its cells reach at least 19.2 m from the eye.
    double visibleTo() const { return (reach - 0.69) * cell; }
};
constexpr Kind Rain{69947, 1.92, 10, 3.2, 1.88, -19.7, 3.06, 0.012};
constexpr Kind Ash{93677, 2.09, 8, 1.68, 0.56, -0.87, 2.12, 0.006};

// Filled by position in `emitParticleLattice`, so the order of the fields matters. `depth` and
// `alpha` start at 0 and are set in `addParticle` once the particle has passed the tests there.
struct Particle {
    Vec3 offset, velocity;  // from the eye
    std::uint64_t hash;
    double rank;          // 0..1: it exists where the density is higher
    double depth, alpha;  // both as the glass shows them
};

// Lives for one frame and holds references to its inputs. Members are initialised in the order of
// their declaration: `context` has to precede `eye` and `zoom`, and `eye` has to precede `seam`,
// which is sampled from it.
struct Field {
    Field(const MovingFrameContext& context, const WeatherSample& weather)
        : context(context),
          weather(weather),
          eye(context.camera.eye),
          hallVelocity(context.journey.aboard ? context.journey.shipVel : Vec3{}),
          seam(sampleSeamProximity(eye)) {
        // If several sites were within 117, the last one would win. With none, `zone` stays -1 and
        // `underRoof` has nothing to test.
        for (int site = 0; site < siteCount(); ++site) {
            if (vectorLength(eye - SiteAnchorTable[site].position) < 117) zone = site;
        }
    }

    void emitParticleLattice(const Kind& kind, double density) const {
        if (density < 0.012) return;
        const double p = weather.phase;
        const Vec3 origin{kind.windX * p - 5.7 * cosExact(0.283 * p), kind.fall * p,
                          kind.windZ * p - 6.5 * cosExact(0.179 * p)};
        // The derivative of `origin` by the phase: 5.7 * 0.283 = 1.61 and 6.5 * 0.179 = 1.16.
        // Change both together, or the streaks will no longer point along the particles' way.
        const Vec3 drift{kind.windX + 1.61 * sinExact(0.283 * p), kind.fall,
                         kind.windZ + 1.16 * sinExact(0.179 * p)};
        const Vec3 place = (eye - origin) * (1 / kind.cell);
        const auto i0 = static_cast<std::int64_t>(std::floor(place.x));
        const auto j0 = static_cast<std::int64_t>(std::floor(place.y));
        const auto k0 = static_cast<std::int64_t>(std::floor(place.z));
        for (std::int64_t i = i0 - kind.reach; i <= i0 + kind.reach; ++i) {
            // Cell numbers may be negative; the unsigned arithmetic wraps, which is well defined.
            // The hash is built up by column, row and cell, and the same cell gives the same value
            // in each frame, so a particle keeps its look while the lattice drifts.
            const std::uint64_t column = kind.salt - static_cast<std::uint64_t>(i) * 0x61C8864680B583EB;
            for (std::int64_t j = j0 - kind.reach; j <= j0 + kind.reach; ++j) {
                const std::uint64_t row =
                    splitMix64(column + WorldSeed - static_cast<std::uint64_t>(j) * 0x2E4AB5CD2E6D12FD);
                for (std::int64_t k = k0 - kind.reach; k <= k0 + kind.reach; ++k) {
                    const std::uint64_t h =
                        splitMix64(row + static_cast<std::uint64_t>(k) * 0x510E527FADE682D1);
                    // The low 16 bits give the rank, the other three groups of 16 the place in the
                    // cell. At a density of 0.3 about three cells in ten are filled, and a rising
                    // density adds particles without exchanging those already there.
                    const double rank = static_cast<double>(h & 0xFFFF) / 65535;
                    if (rank > density) continue;
                    // Dividing by 65536 keeps the fraction below 1, so the point can't leave its
                    // cell. Cell 3 with a fraction of 0.5 lies at 3.5 * 1.92 = 6.72 m for rain.
                    const auto within = [&](std::int64_t cell, int shift) {
                        return (static_cast<double>(cell) +
                                static_cast<double>(h >> shift & 0xFFFF) / 65536) *
                               kind.cell;
                    };
                    const Vec3 point = origin + Vec3{within(i, 16), within(j, 32), within(k, 48)};
                    addParticle(kind, density, {point - eye, drift, h, rank, 0, 0});
                }
            }
        }
    }

    const MovingFrameContext& context;
    const WeatherSample& weather;
    const Vec3 eye, hallVelocity;
    const double zoom = context.camera.zoom();
    const SeamSample seam;
    int zone = -1;  // the site whose roofs are near

    void addParticle(const Kind& kind, double density, Particle particle) const {
        // Comes before the tests of range and view, which have to judge the place where the seam
        // has drawn the particle.
        if (seam.pull > 0.002) swirl(kind, particle);
        const Vec3 v = particle.offset;
        const double depth = dot(context.camera.dir, v), distance2 = dot(v, v), far = kind.visibleTo();
        // Cheap tests first, without a square root. The last one keeps a cone of about 57 degrees
        // around the view direction, since 1 / sqrt(3.38) = 0.544 is its cosine.
        if (depth < 0.53 || distance2 > far * far || distance2 > 3.38 * depth * depth) return;
        const double sway = 2.91 * weather.phase + 71.3 * particle.rank;  // of a flake
        if (&kind == &Ash) {
            const double s = sinExact(sway), c = cosExact(sway);
            particle.offset += {0.271 * s, 0.183 * c, 0.357 * sinExact(0.51 * sway)};
            particle.velocity += {0.782 * c, -0.538 * s, 0.531 * cosExact(0.51 * sway)};
        }
        if (underHall(eye + particle.offset) || underRoof(eye + particle.offset)) return;
        const double distance = vectorLength(particle.offset);
        particle.depth = depth / zoom;
        // The last factor lets a particle fade in as the density passes its rank: density 0.5 and
        // rank 0.46 give 0.48, and a lead of 1/12 gives full strength.
        particle.alpha = ramp(distance / zoom, 0.52, 0.98) * ramp(distance, far, -0.37 * far) *
                         clamp01(12 * (density - particle.rank));
        if (particle.alpha < 0.003) return;
        if (&kind == &Ash)
            addFlake(particle, sinExact(sway));
        else
            addStreak(particle);
    }

    // The seam in the sky draws them round its axis.
    void swirl(const Kind& kind, Particle& particle) const {
        const Vec3 p = eye + particle.offset, v = particle.velocity;
        const double w =
            0.241 * (p.y - 1773) - 0.106 * (p.z + 1175) + 0.033 * (p.x - 613) + 1.27 * weather.phase;
        const double pull = seam.pull * kind.swirl, s = sinExact(w), c = cosExact(w);
        const Vec3 x = 0.41 * seam.seamDirection + 0.893 * cross(seamAxis, seam.seamDirection);
        const Vec3 y = 1.79 * seamAxis + 0.86 * seam.seamDirection;
        particle.offset += pull * (s * x + c * y);
        // The second bracket is the rate at which `w` changes along the particle's way, and the
        // last one the derivative of `s * x + c * y`. A factor changed in `w` must be changed here
        // too.
        particle.velocity += pull * (0.241 * v.y + 0.033 * v.x - 0.106 * v.z + 1.27) * (c * x - s * y);
    }

    bool underHall(Vec3 point) const {
        const Vec3 way = point - context.journey.shipPos;
        // Spares most particles the change into hall coordinates. The box has to enclose the
        // volumes below at any heading, so it must grow with them.
        if (std::abs(way.x) > 15 || std::abs(way.y) > 12 || std::abs(way.z) > 15) return false;
        const auto [x, y, z] = worldToHall(context.journey, context.hall, point);
        const double aside = std::abs(x);
        if (aside < 3.61 && z > -7.9 && z < 7.2 && y > -0.62 && y < 2.88) return true;
        if (y <= 2.41) return false;
        // Two upper volumes, a high one and a lower one, which meet at z = 1.18 without a gap or
        // an overlap.
        return (aside < 3.48 && z > -6.11 && z < 1.18 && y < 8.31) ||
               (aside < 3.21 && z >= 1.18 && z < 6.71 && y < 5.48);
    }

    // Takes the site's position off but no rotation, so the boxes must lie along the world's axes.
    // Only a roof's top is compared: everything below it counts as sheltered, down to 5 under the
    // anchor.
    bool underRoof(Vec3 point) const {
        if (zone < 0) return false;
        const Vec3 p = point - SiteAnchorTable[zone].position;
        if (p.y <= -5 || p.y >= 8.81) return false;
        return std::any_of(SiteRoofs[zone].begin(), SiteRoofs[zone].end(), [&](const ColliderBox& roof) {
            return p.x > roof.x0 && p.x < roof.x1 && p.z > roof.z0 && p.z < roof.z1 && p.y < roof.y1;
        });
    }

    // Whoever flies fast would see needles.
    static Vec3 shortened(Vec3 streak, double longest) {
        // A streak of 0.5 with a limit of 0.25 is halved. A streak of zero length divides to
        // infinity, which `min` caps at 1, so it stays zero.
        return std::min(longest / vectorLength(streak), 1.0) * streak;
    }

    void addSprite(const Particle& particle, Vec3 streak, double width, std::uint32_t colour, double alpha,
                   double material) const {
        // `offset` counts from the eye and so is also the line of sight. A side at right angles to
        // it and to the streak turns the quad's face to the eye.
        const Vec3 side = width * normalize3(cross(streak, particle.offset));
        addBillboardQuad(context.mesh, particle.offset - streak, particle.offset + streak, side, colour,
                         alpha, material);
    }

    void addStreak(const Particle& particle) const {
        const double pull = seam.pull;
        const bool golden = pull > 0.41 && (particle.hash & 7) < 2;
        // Aboard, the hall's velocity is taken off, so rain slants as it would for someone moving
        // along with the hall.
        const Vec3 streak = (0.0063 * pull + Rain.streak) * (particle.velocity - hallVelocity);
        addSprite(particle, shortened(streak, 0.26 + 0.012 * particle.depth),
                  (0.00087 * particle.depth + 0.0024) * (1 + 0.613 * pull), golden ? 0xF3D797 : 0xBDDFFF,
                  particle.alpha * (0.51 + 0.24 * (1 - particle.rank) + 0.161 * pull), RainDrop);
    }

    void addFlake(const Particle& particle, double turn) const {
        // `turn` is a sine, so the first factor swings between 0.68 and 1.26 and the flake seems
        // to tumble. The rank makes flakes differ in size, from 0.012 to 0.03 before that factor.
        const double width = (0.97 + 0.29 * turn) * (0.012 + 0.018 * particle.rank);
        const bool ember = (particle.hash & 63) < 10 && weather.deepNight > 0.41;
        const std::uint32_t colour = ember ? 0xFF7628 : particle.hash & 128 ? 0xC7B89E : 0x625C68;
        const Vec3 streak = Ash.streak * (particle.velocity - hallVelocity);
        // The added width comes after the shortening and gives a flake some height even when it
        // moves exactly with the hall.
        addSprite(particle, shortened(streak, 0.02 + 0.03 * particle.depth) + width * WorldUp, width, colour,
                  (ember ? 0.984 : 0.77) * particle.alpha, AshFlake);
    }
};

}  // namespace

void buildWeatherParticles(const MovingFrameContext& context, double weatherTime) {
    const WeatherSample weather = sampleWeatherSchedule(weatherTime);
    // Halos and lightning come before the density test, so they are built in dry air as well.
    buildLampHalos(context, weather);
    buildLightningBolt(context, weather);
    const double low = belowWeather(context.camera.eye.y);
    // Rain washes out the ash: at full rain 8 percent of it is left.
    const double rain = low * weather.rain, ash = (1 - 0.92 * weather.rain) * low * weather.ash;
    if (rain < 0.012 && ash < 0.012) return;
    const Field field(context, weather);
    field.emitParticleLattice(Rain, rain);
    field.emitParticleLattice(Ash, ash);
}
