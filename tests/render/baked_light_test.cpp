// The light volume that the program carries, looked up where lamps, shade and open sky are known.
#include <gtest/gtest.h>

#include <fstream>

#include "vimana/hall.h"
#include "vimana/hall_builders.h"
#include "vimana/house_light.h"

namespace {

using Volume = HouseLightVolume;

// The parts of the hall that had another shape when its light was baked.
std::string changedParts() {
    std::ifstream baked(KELVA_HALL_PARTS);
    std::string names;
    for (const hall::HallBuilder& builder : hall::HallBuilders) {
        MeshBuilder part;
        builder.append(part);
        std::uint64_t hash = 0;
        if (!(baked >> hash) || hash != hallMeshHash(part))
            names.append(names.empty() ? "" : ", ").append(builder.name);
    }
    return names;
}

TEST(BakedLight, ShinesWhereTheLampsAre) {
    ASSERT_EQ(changedParts(), "") << "If that was meant, the game says how to bake new light.";
    MeshBuilder hall;
    buildVimanaMesh(hall);
    const Volume volume = loadHouseLightVolume(hall);

    const auto texelAt = [&](Vec3 p, int channel) {
        const Vec3 texel = (p - Volume::Corner) * (1 / Volume::Pitch);
        const auto index = (std::size_t(texel.z) * Volume::Height + std::size_t(texel.y)) * Volume::Width;
        return std::to_integer<int>(volume.texels[4 * (index + std::size_t(texel.x)) + channel]);
    };
    constexpr int Red = 0, Blue = 2, Sky = 3;
    const Vec3 byOilLamp{2.3, 1.7, -5.6}, underBed{0, 0.6, -7.5}, overRoof{0, 9.6, -2.8},
        inCabin{0, 1.5, -3.6};
    EXPECT_GT(texelAt(byOilLamp, Red), 150);
    EXPECT_GT(texelAt(byOilLamp, Red), texelAt(byOilLamp, Blue));
    EXPECT_LT(texelAt(underBed, Red), 60);
    EXPECT_GT(texelAt(overRoof, Sky), 230);
    EXPECT_LT(texelAt(inCabin, Sky), 80);
}

}  // namespace
