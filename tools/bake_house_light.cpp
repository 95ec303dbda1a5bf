// bake_house_light VOLUME PARTS: the light of the hall's lamps and of the open sky in and around the hall,
// and a hash of each part of the hall as it was then.
//
// A texel looks along few directions and at few points of each lamp, and its neighbours along others.
// Averaging three texels along each axis, never through a wall, then joins 27 such sets into one smooth
// picture.
#include <algorithm>
#include <cmath>
#include <fstream>
#include <vector>

#include "foundation/maths.h"
#include "foundation/mesh.h"
#include "foundation/parallel.h"
#include "ray_scene.h"
#include "vimana/hall.h"
#include "vimana/hall_builders.h"
#include "vimana/house_light.h"
#include "vimana/palette.h"
#include "world/layout/lamps.h"

namespace {

using Volume = HouseLightVolume;

// Light goes out from the whole of a lamp's glass, so that its shadows are soft. It falls off as
// 1 / (softness + square of the distance).
struct Lamp {
    Vec3 centre, halfSize;
    Vec3 colour;
    // Keeps the light finite at the lamp itself: 0.15 lets it reach 1 / 0.15 = 6.7 times the
    // colour, while the 4 of the fill lights holds them to a quarter.
    double softness = 0.15;
};
constexpr Vec3 Glass{0.1, 0.11, 0.1}, Flame{0.05, 0.06, 0.05}, Room{1.5, 0.6, 1.5};
constexpr Vec3 LanternLight{1, 0.6, 0.27}, OilLight{1, 0.64, 0.32}, FillLight{0.75, 0.47, 0.24};
constexpr Lamp Lamps[] = {
    {DeckLanterns[0], Glass, LanternLight},
    {DeckLanterns[1], Glass, LanternLight},
    {DeckLanterns[2], Glass, LanternLight},
    {DeckLanterns[3], Glass, LanternLight},
    {LookoutLamp, Glass, LanternLight},
    {CabinLamps[0], Flame, OilLight},
    {CabinLamps[1], Flame, OilLight},
    {{0, 4.2, -4.8}, Room, FillLight, 4},  // the main deck has no lamps of its own
    {{0, 4.4, 4.2}, Room, FillLight, 4},
};

// Sets must stay 27, because Place::set numbers the texels of a 3 x 3 x 3 block and joinSets
// averages just such a block. That makes 27 * 32 = 864 directions and 27 * 2 = 54 lamp points.
constexpr int Sets = 27, Directions = 32, LampPoints = 2;

struct Texel {
    Vec3 lamps;
    double sky = 0;
    bool solid = false;

    // solid is left out, so a sum keeps the mark of the texel it started from. joinSets and
    // fillSolids both rely on this.
    Texel& operator+=(const Texel& other) {
        lamps += other.lamps;
        sky += other.sky;
        return *this;
    }
    Texel operator*(double s) const { return {lamps * s, sky * s, solid}; }
};

struct Place {
    int x, y, z;

    std::size_t index() const { return (std::size_t(z) * Volume::Height + y) * Volume::Width + x; }
    // Three neighbours in a row along an axis have different sets, so a block of 27 holds each set
    // once. Place (4, 2, 7) gets 1 + 3 * 2 + 9 * 1 = 16.
    int set() const { return x % 3 + 3 * (y % 3) + 9 * (z % 3); }
    Vec3 centre() const { return Volume::Corner + Vec3{x + 0.5, y + 0.5, z + 0.5} * Volume::Pitch; }
    bool inside() const {
        return x >= 0 && y >= 0 && z >= 0 && x < Volume::Width && y < Volume::Height && z < Volume::Depth;
    }
};
constexpr std::size_t Steps[3] = {1, Volume::Width, std::size_t{Volume::Width} * Volume::Height};

// The slices run in parallel, so work may write only to its own place and must read from data that
// no other place is changing.
template <typename Work>
void forEachPlace(Work work) {
    inParallel(Volume::Depth, [&](int first, int last) {
        for (int z = first; z < last; ++z)
            for (int y = 0; y < Volume::Height; ++y)
                for (int x = 0; x < Volume::Width; ++x) work(Place{x, y, z});
    });
}

struct Hall {
    std::vector<Vec3> corners, colours;  // three corners and one colour a triangle
};

Hall trianglesOf(const MeshBuilder& mesh) {
    Hall hall;
    for (std::size_t i = 0; i < mesh.indices.size(); i += 3) {
        // The first vertex speaks for the whole triangle: its material, its mark and its colour. A
        // skipped triangle adds neither corners nor a colour, so the two lists stay in step and
        // the triangle number of a hit finds its colour.
        const MeshVertex& first = mesh.vertices[mesh.indices[i]];
        const bool glass = first.material == static_cast<float>(Glow);
        const std::uint32_t mark = first.colour >> 24;
        // Shutter slats stand open more often than not.
        if (glass || mark == SideSlat || mark == SternSlat) continue;
        for (int k = 0; k < 3; ++k) {
            const MeshVertex& corner = mesh.vertices[mesh.indices[i + k]];
            hall.corners.push_back({corner.x, corner.y, corner.z});
        }
        // Undoes the display curve of the stored colour, since light has to be multiplied in
        // linear values: byte 188 becomes about 0.51.
        const auto linear = [&](int shift) { return std::pow((first.colour >> shift & 255) / 255.0, 2.2); };
        hall.colours.push_back({linear(16), linear(8), linear(0)});
    }
    return hall;
}

// Evenly spread over the sphere.
std::vector<Vec3> spreadDirections() {
    std::vector<Vec3> directions;
    for (int i = 0; i < Sets * Directions; ++i) {
        // Equal steps in y cut the sphere into bands of equal area. A set takes every 27th entry,
        // so its own 32 rays also go from top to bottom, 0.0625 apart in y.
        const double y = 1 - (2 * i + 1.0) / (Sets * Directions), radius = std::sqrt(1 - y * y);
        const double angle = i * Pi * (3 - std::sqrt(5.0));
        directions.push_back({radius * std::cos(angle), y, radius * std::sin(angle)});
    }
    return directions;
}

// Evenly spread in the cube from -1 to 1.
std::vector<Vec3> spreadPoints() {
    std::vector<Vec3> points;
    for (int i = 1; i <= Sets * LampPoints; ++i) {
        const auto spread = [&](double step) { return 2 * std::fmod(i * step, 1.0) - 1; };
        points.push_back({spread(0.8191725134), spread(0.6710436067), spread(0.5497004779)});
    }
    return points;
}

class Baker {
  public:
    explicit Baker(const Hall& hall) : hall_(hall), scene_(hall.corners) {}

    // The order matters: joinSets needs the walls, lookAround the joined lamp light, and
    // addLightFromBelow the joined sky. Direct light is added after the rounds that blur the
    // gathered light, so its shadows stay sharper. Solids are filled once the light is complete,
    // and the borders come last so that nothing alters them.
    std::vector<Texel> bake() {
        forEachPlace([&](Place place) { findWalls(place); });
        std::vector<Texel> direct(Volume::Texels), gathered(Volume::Texels);
        forEachPlace([&](Place place) { direct[place.index()].lamps = lampLight(place); });
        joinSets(direct);
        forEachPlace([&](Place place) { gathered[place.index()] = lookAround(place, direct); });
        for (int round = 0; round < 2; ++round) joinSets(gathered);
        addLightFromBelow(gathered);
        for (std::size_t i = 0; i < direct.size(); ++i) gathered[i].lamps += direct[i].lamps;
        fillSolids(gathered);
        openBorders(gathered);
        return gathered;
    }

  private:
    // Bit a is set when something stands between a texel and the next one along axis a.
    void findWalls(Place place) {
        const Vec3 centre = place.centre();
        const Place next[3] = {{place.x + 1, place.y, place.z},
                               {place.x, place.y + 1, place.z},
                               {place.x, place.y, place.z + 1}};
        // The last place along an axis counts as walled, which keeps joinSets from reading past
        // the end.
        for (int axis = 0; axis < 3; ++axis)
            if (!next[axis].inside() || scene_.blocked(centre, next[axis].centre()))
                walls_[place.index()] |= 1 << axis;
    }

    Vec3 lampLight(Place place) const {
        const Vec3 centre = place.centre();
        Vec3 light;
        for (const Lamp& lamp : Lamps) {
            int seen = 0;
            for (int i = 0; i < LampPoints; ++i) {
                const Vec3 p = points_[i * Sets + place.set()];
                const Vec3 point =
                    lamp.centre + Vec3{p.x * lamp.halfSize.x, p.y * lamp.halfSize.y, p.z * lamp.halfSize.z};
                seen += !scene_.blocked(centre, point);
            }
            const Vec3 way = lamp.centre - centre;
            // The distance is taken to the lamp's centre, whichever points are seen. With one of
            // two points in sight, a lantern at distance 2 gives 0.5 / (0.15 + 4) = 0.12 of its
            // colour.
            light += lamp.colour * (double(seen) / LampPoints / (lamp.softness + dot(way, way)));
        }
        return light;
    }

    // The open sky, and the lamps' light that comes back from what they shine on.
    Texel lookAround(Place place, const std::vector<Texel>& direct) const {
        const Vec3 centre = place.centre();
        Texel texel;
        int skywards = 0, enclosed = 0;
        for (int i = 0; i < Directions; ++i) {
            const Vec3 direction = directions_[i * Sets + place.set()];
            const RayScene::Hit hit = scene_.nearest(centre, direction);
            skywards += direction.y > 0;
            if (!hit) {
                texel.sky += direction.y > 0;
                continue;
            }
            // A ray that meets the back of a triangle, or something nearer than 0.1, suggests a
            // texel inside a beam. The limit below is 0.8 * 32 = 25.6, so 26 such rays mark it
            // solid.
            enclosed += hit.behind || hit.distance < 0.1;
            const Place there = placeAt(centre, direction, hit);
            if (!there.inside()) continue;
            // The lamps' light in the texel before the surface, tinted by the paint, is what comes
            // back. Rays that miss or end outside the volume still count in the divisor, so they
            // bring darkness.
            const Vec3 light = direct[there.index()].lamps, colour = hall_.colours[hit.triangle];
            texel.lamps +=
                Vec3{light.x * colour.x, light.y * colour.y, light.z * colour.z} * (1.0 / Directions);
        }
        texel.sky /= std::max(skywards, 1);
        texel.solid = enclosed > 0.8 * Directions;
        return texel;
    }

    // Under a roof the sky is hidden, but sunlit land lies below the horizon, and floors pass light on.
    void addLightFromBelow(std::vector<Texel>& texels) const {
        std::vector<Texel> below(texels.size());
        forEachPlace([&](Place place) {
            const Vec3 centre = place.centre();
            double light = 0;
            int count = 0;
            for (int i = 0; i < Directions; ++i) {
                const Vec3 direction = directions_[i * Sets + place.set()];
                if (direction.y >= 0) continue;
                ++count;
                const RayScene::Hit hit = scene_.nearest(centre, direction);
                if (!hit) {
                    light += 0.3;
                    continue;
                }
                const Place there = placeAt(centre, direction, hit);
                if (!there.inside()) continue;
                const Vec3 paint = hall_.colours[hit.triangle];
                // A floor passes on its share of sky by the brightness of its paint: 0.4 over a
                // grey of 0.5 gives 2.5 * 0.4 * 0.5 = 0.5. The sky may pass 1 this way until
                // openBorders cuts it.
                light += 2.5 * texels[there.index()].sky * (0.21 * paint.x + 0.72 * paint.y + 0.07 * paint.z);
            }
            below[place.index()].sky = light / std::max(count, 1);
        });
        for (int round = 0; round < 2; ++round) joinSets(below);
        for (std::size_t i = 0; i < texels.size(); ++i) texels[i].sky += below[i].sky;
    }

    // The texel in front of what a ray hit.
    static Place placeAt(Vec3 from, Vec3 direction, const RayScene::Hit& hit) {
        // Moving 0.1 along the normal leaves the surface, so that the light is read in front of a
        // board and not within it. The place may lie outside the volume, so callers test inside()
        // before they use its index.
        const Vec3 lit = from + hit.distance * direction + 0.1 * hit.normal - Volume::Corner;
        return {int(lit.x / Volume::Pitch), int(lit.y / Volume::Pitch), int(lit.z / Volume::Pitch)};
    }

    void joinSets(std::vector<Texel>& texels) const {
        for (int axis = 0; axis < 3; ++axis) {
            // Each axis reads a copy, for the threads would otherwise mix in neighbours that are
            // already averaged. Three passes of three texels reach all 27 of a block where no wall
            // stands.
            const std::vector<Texel> before = texels;
            const std::size_t step = Steps[axis];
            forEachPlace([&](Place place) {
                const std::size_t i = place.index();
                const int position = axis == 0 ? place.x : axis == 1 ? place.y : place.z;
                Texel sum = before[i];
                int count = 1;
                const auto add = [&](std::size_t neighbour) { sum += before[neighbour], ++count; };
                if (!(walls_[i] >> axis & 1)) add(i + step);
                // A wall towards the previous place is kept in that place's bit. The position has
                // to be tested first, or i - step would leave the array at the lower border.
                if (position > 0 && !(walls_[i - step] >> axis & 1)) add(i - step);
                texels[i] = sum * (1.0 / count);
            });
        }
    }

    // Texels inside beams and boards take the light around them, for the filter that reads across an edge.
    static void fillSolids(std::vector<Texel>& texels) {
        for (int pass = 0; pass < 3; ++pass) {
            const std::vector<Texel> before = texels;
            forEachPlace([&](Place place) {
                if (!before[place.index()].solid) return;
                // A fresh sum is not solid, and so neither is the texel it fills. The next pass
                // can draw on that texel, which lets three passes reach three texels deep.
                Texel sum;
                int count = 0;
                for (int k = 0; k < 27; ++k) {
                    const Place near{place.x + k % 3 - 1, place.y + k / 3 % 3 - 1, place.z + k / 9 - 1};
                    if (near.inside() && !before[near.index()].solid) sum += before[near.index()], ++count;
                }
                if (count) texels[place.index()] = sum * (1.0 / count);
            });
        }
    }

    // Whatever stands outside the volume reads its border: open sky and no lamps.
    static void openBorders(std::vector<Texel>& texels) {
        forEachPlace([&](Place place) {
            // The distance to the bottom is left out, so the lowest layer does not fade. The share
            // is 0 at edges 0 and 1, 0.5 at edge 3 and 1 from edge 5 inwards.
            const int edge = std::min({place.x, Volume::Width - 1 - place.x, place.z,
                                       Volume::Depth - 1 - place.z, Volume::Height - 1 - place.y});
            const double share = std::clamp((edge - 1) / 4.0, 0.0, 1.0);
            Texel& texel = texels[place.index()];
            texel.lamps *= share;
            texel.sky = std::min(texel.sky, 1.0) * share + (1 - share);
        });
    }

    const Hall& hall_;
    RayScene scene_;
    std::vector<std::uint8_t> walls_ = std::vector<std::uint8_t>(Volume::Texels);
    const std::vector<Vec3> directions_ = spreadDirections(), points_ = spreadPoints();
};

}  // namespace

int main(int, char** arguments) {
    MeshBuilder mesh;
    buildVimanaMesh(mesh);
    const Hall hall = trianglesOf(mesh);
    // Four bytes a texel, in the order of Place::index. The square root gives dark values finer
    // steps: 0.25 is stored as 128, and a reader must square what it reads.
    std::vector<std::uint8_t> bytes;
    for (const Texel& texel : Baker(hall).bake())
        for (const double light : {texel.lamps.x / Volume::Brightest, texel.lamps.y / Volume::Brightest,
                                   texel.lamps.z / Volume::Brightest, texel.sky})
            bytes.push_back(static_cast<std::uint8_t>(std::sqrt(std::min(light, 1.0)) * 255 + 0.5));

    const std::uint64_t hash = hallMeshHash(mesh);
    std::ofstream file(arguments[1], std::ios::binary);
    file.write(reinterpret_cast<const char*>(&hash), sizeof hash);
    file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
    std::ofstream parts(arguments[2]);
    // One line of text for each builder, in the table's order, so a changed hash can be traced to
    // its part.
    for (const hall::HallBuilder& builder : hall::HallBuilders) {
        MeshBuilder part;
        builder.append(part);
        parts << hallMeshHash(part) << '\n';
    }
    return file.flush() && parts.flush() ? 0 : 1;
}
