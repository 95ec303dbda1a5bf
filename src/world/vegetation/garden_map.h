// The ground of the gardens around the three mooring sites, as the shaders tint and texture it.
#pragma once

#include "foundation/painted_texture.h"
#include "foundation/vector.h"

struct GardenCell {   // 0..1 each
    double planting;  // high where plants grow, low on paths and beside structures
    double ground;    // tone of the soil, and of the paths
    double bed;       // beside beds, strips, trees and boulders
    double contact;   // close to whatever stands on the ground
};

// The garden of Rain House at a point of the site's frame; y is not read. Any thread.
GardenCell gardenMapCell(Vec3 point);
// ... those of Wind Steps (1) and Fold Camp (2), before paths and stages are pressed into them.
GardenCell gardenSiteCell(int site, Vec3 point);

double windStepsPathZ(double x);  // the middle of the winding flagstone path, in that site's frame

// 512 x 320 texels a site, an array of one slice for each site that the world has. The channels are the
// fields of GardenCell.
PaintedTexture buildGardenMap();
