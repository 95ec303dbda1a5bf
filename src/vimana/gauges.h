// The instruments of the helm share one plane, which leans back by 20 degrees from whoever sits there.
#pragma once

#include "foundation/mesh.h"
#include "world/layout/shared_numbers.h"

namespace hall {

struct GaugePlane {
    static constexpr Vec3 Right{1, 0, 0};
    static constexpr Vec3 Up = GaugeUp;
    static constexpr Vec3 Normal{0, GaugeUp.z, -GaugeUp.y};
};

// A clockwise direction in the plane; 0 points up.
Vec3 gaugeDirection(double angle);

// The metres gauge stands to starboard (+1), metres a second to port (-1).
void addHelmGauge(MeshBuilder& mesh, double side);

}  // namespace hall
