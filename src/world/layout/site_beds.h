// The gardens of the authored places: their trees and boulders, and the ground that stays free.
// Sites 0 to 2 are Rain House, Wind Steps and Fold Camp. Positions are metres from the site's centre,
// along the world's axes.
#pragma once

#include <cstdint>
#include <span>

#include "foundation/mesh.h"
#include "foundation/vector.h"

struct SiteBoulder {
    double x, z;
    double rx, rz;  // half sizes along x and z
    double height;
};

struct SiteStem {  // a tree with a ring of companions
    double x, z;
    double height;  // of the tree; the garden is shaped over the same radius
    double yaw;
    double lean;  // share of the height
    std::uint32_t leafColour;
    bool highland, accentFronds, rich;
};

// An ellipse of plants.
struct SiteBed {
    double x, z;    // its middle, at Reed Bend in the ghat's frame
    double rx, rz;  // half axes along the world's x and z
    double size;    // scale of the plants
    int count;      // of places where one may grow
};

std::span<const SiteBed> siteBeds(int place);         // also of Reed Bend
std::span<const SiteBoulder> siteBoulders(int site);  // Wind Steps and Fold Camp have some
std::span<const SiteStem> siteStems(int site);        // so do they
std::span<const Rect> siteKeepClear(int site);        // footprints of what is built
std::span<const Rect> rainHouseBeds();                // raised ones
std::span<const Rect> rainHouseBorders();             // narrow strips of planting

// In plan; 0 inside.
double gardenRectDistance(const Rect& rect, Vec3 point);
// To the nearest keep-clear rectangle of Wind Steps (1) or Fold Camp, at most 100 m.
double nearestPlantingSiteDistance(int site, Vec3 point);
