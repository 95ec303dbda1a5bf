// Stands in for the baked light until the build makes it.
#include "vimana/house_light.h"

HouseLightVolume loadHouseLightVolume(const MeshBuilder& hall) {
    static const std::vector<std::byte> grey(4 * HouseLightVolume::Texels, std::byte{128});
    return {hallMeshHash(hall), grey};
}
