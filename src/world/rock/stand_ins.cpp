// Stand-ins until the real functions land; whoever writes one deletes its line here.
#include "world/rock/rock_casts.h"
#include "world/rock/rock_column.h"
#include "world/rock/rock_contacts.h"
#include "world/rock/sight_line.h"
#include "world/terrain/height_field.h"

RockColumn rockColumnAt(Vec3 point) {
    RockColumn column;
    const double ground = terrainHeightWeathered(point.x, point.z);
    column.top = ground;
    column.crossings = 1;
    if (ground <= point.y) {
        column.nearestBelow = column.floorBelow = ground;
        column.belowFacing = 1;
    } else {
        column.nearestAbove = column.floorAbove = ground;
    }
    return column;
}

RockHit castSegmentRockForms(Vec3, Vec3, bool) { return {}; }

bool segmentClearOfRock(Vec3, Vec3, double) { return true; }

RockContact queryRockContacts(const MovingBox&) { return {}; }

SightLine checkSightLine(Vec3 eye, Vec3 target, double) {
    SightLine line;
    line.aim = target;
    line.range = vectorLength(target - eye);
    return line;
}

SightLine probeFoldFaceSight(Vec3 eye, int, int, int) { return checkSightLine(eye, {}, 0); }
