// What a newcomer should see from the landing: rays towards the falls, the two peaks and the sky between
// them.
#pragma once

#include <iosfwd>
#include <string>
#include <vector>

#include "foundation/mesh.h"

Vec3 startEye();  // of whoever stands where the journey begins

struct SightTarget {
    std::string name;
    Vec3 point;
};
std::vector<SightTarget> listSightTargets(Vec3 eye);

struct SightRay {
    Vec3 direction;  // unit
    int target;
    double range = 1000000;  // metres, to the nearest thing found
    int hit = -1;            // its kind; -1 while the ray is free
};

// Five rays to each target: its middle, and one degree above, below and beside it.
struct SightRayFan {
    Vec3 eye;
    std::vector<SightTarget> targets;
    std::vector<SightRay> rays;
    int triangles = 0;  // that lay near enough to be tested

    int blocked() const;
};
SightRayFan buildSightRayFan(Vec3 eye);

// Things within 140 m; ground and water don't count.
void castRayFanAgainstMesh(SightRayFan& fan, const MeshBuilder& mesh, Vec3 origin);
// ... of the tiles around the eye. Returns how many rays are blocked.
int castRayFanOverTerrain(SightRayFan& fan, std::ostream& log);
