// Makers of the plain studies: they turn a place or a pair of points into named views.
#pragma once

#include <span>

#include "album/study.h"
#include "world/layout/regions.h"

inline constexpr double DayTime = 17;  // of most studies

// The rows of the tables in study_data_*.h.
struct StudyView {  // two points in the frame of their table
    const char* name;
    Vec3 eye, target;
    std::int32_t light = 0;
    double roll = 0;
    double time = DayTime;
};
struct TimedView {
    const char* name;
    Vec3 eye, target;
    double time;
};
struct SiteView {
    const char* name;
    int site;
    Vec3 eye, target;
};
struct SiteBellView {  // with bells rung, the front of weather and the wind of the pass
    SiteView view;
    int bells;
    double front, wind;
};
struct PassView {  // shown in fair weather and before the storm
    const char* name;
    Vec3 eye, target;
    double fairWind, frontWind;
};
struct StemView {
    const char* name;
    int tree;                       // row of greatTreeTable
    double dx, dz, rise, fraction;  // the eye from the foot of the tree, above the ground; up the stem
    double time;
};

void appendStudies(Studies& studies, std::span<const StudyView> views);

// A journey at `time`, as the player sees it then.
void appendStateStudy(Studies& studies, std::string name, JourneyState state, double time);
// A view of the world with so many bells rung, the front of weather and the wind of the pass.
void appendFixtureStudy(Studies& studies, const JourneyState& base, std::string name, Vec3 eye, Vec3 target,
                        int bells, double front, double wind);

// Twins share a camera and differ in light: first "-grey", the bare form, then the lit view ...
void addGreyStudy(Studies& studies, const std::string& name, Vec3 eye, Vec3 target, double roll);
void addGreyStudies(Studies& studies, std::span<const StudyView> views);
void addGhatStudy(Studies& studies, const StudyView& view);
void addSiteStudyPair(Studies& studies, const SiteView& view);
// ... or first the lit view, then "-mass".
void addMassStudyPair(Studies& studies, const TimedView& view);

void addBerthStudy(Studies& studies, const StudyView& view);
void addHallFrameStudy(Studies& studies, const JourneyState& journey, const std::string& name,
                       const StudyView& view, std::int32_t light);
void addPlaceStemStudy(Studies& studies, const StemView& view);
void addDropStudy(Studies& studies, const TimedView& view);

// A family of views of one region: two when it is only discovered, up to ten otherwise.
void addRangeStudies(Studies& studies, const std::string& name, const RegionRecord& region, bool discovery);

Vec3 siteAnchorPoint(int site, Vec3 offset);
// So many metres ahead of the journey's start and to its right, and above the ground there.
Vec3 startLocalGroundPoint(double forward, double side, double rise);
Vec3 aboveGround(Vec3 point, double rise);
