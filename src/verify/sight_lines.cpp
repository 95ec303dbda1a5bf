// The views that the valley is built around: falls, peaks and the face of the Fold.
#include <algorithm>
#include <cmath>
#include <ostream>
#include <span>

#include "foundation/maths.h"
#include "foundation/run_log.h"
#include "journey/start_planning.h"
#include "verify/sight_probes.h"
#include "verify/suites.h"
#include "world/surface/surface.h"
#include "world/terrain/fold_shape.h"

namespace {

// Angle in radians between two directions seen from above, with heights ignored. Rounding can push
// the cosine just past 1, where acos gives NaN, hence the clamp. Neither direction may be
// vertical.
double angleInPlan(Vec3 a, Vec3 b) {
    const double cosine = (a.x * b.x + a.z * b.z) / (horizontalLength(a) * horizontalLength(b));
    return std::acos(std::clamp(cosine, -1.0, 1.0));
}

// Two peaks stand apart, and the sky shows in the notch between them.
bool checkSplitDaylight(const std::string& label, Vec3 eye) {
    const std::vector<SightTarget> targets = listSightTargets(eye);
    // Relies on the order in listSightTargets: 0 is the crag, 1 the terrace, and 2 to 4 the points
    // of the notch, with 3 in the middle.
    const Vec3 crag = targets[0].point, terrace = targets[1].point;
    const auto sees = [&](const char* name, Vec3 target) {
        const SightLine line = checkSightLine(eye, target, 0.35);
        logSightLine(label, name, line);
        return sightLinePasses(line);
    };
    // Both peaks are probed before the results are joined, so that the log has a line for each
    // even if the first is hidden.
    const bool seesCrag = sees("lower-crag", crag);
    const bool seesTerrace = sees("terrace-edge", terrace);
    bool clear = true;
    for (const int notch : {2, 3, 4}) {
        const Vec3 way = targets[notch].point - eye;
        // Stretches the line to end 1100 m beyond the notch point, measured in plan, so that
        // ground behind the peaks would also block the sky. For a point 550 m away the factor is
        // 1100 / 550 + 1 = 3, which ends 1650 m from the eye.
        const double pastPeaks = 1100 / horizontalLength(way) + 1;
        clear &= sees(notch == 3 ? "notch" : "notch-edge", eye + pastPeaks * way);
    }
    const double spacing = angleInPlan(crag - eye, terrace - eye) * 180 / Pi;
    runLog() << label << " peak spacing deg=" << spacing
             << " notch centre height=" << groundHeightAt({314.5, 0, 573.5}) << " clear=" << clear
             << std::endl;
    // More than 3 degrees must lie between the peaks, or they would merge into one even with a
    // free notch.
    return seesCrag && seesTerrace && clear && spacing > 3;
}

void verifyFeatures(VerifyContext& context, Vec3 eye, int side, std::span<const FoldFeature> features,
                    const std::string& label, const std::string& title) {
    bool all = true;
    for (const FoldFeature& feature : features) {
        const SightLine line = probeFoldFaceSight(eye, feature.lateral, feature.row, side);
        logSightLine(label, feature.name, line);
        // Joined without short-circuit and logged first, so one hidden feature doesn't keep the
        // rest out of the log.
        all &= sightLinePasses(line);
    }
    reportCheck(context, all, label + title);
}

// The edge of the closed lid shows as one long line.
void verifyEyelid(VerifyContext& context, Vec3 eye, int side, const std::string& label) {
    // Probes columns 32 to 78, which makes 47 rays, one at the rim of each column.
    constexpr int first = 32, last = 78;
    int seen = 0, run = 0, longest = 0;
    double seenLength = 0, length = 0;
    Vec3 previous;
    for (int column = first; column <= last; ++column) {
        const double rim = solveFoldRimLevel(column, side);
        // A column without a finite rim level is probed at row 0, because rounding such a value
        // has no usable result. It stays in the count of 47.
        const int row = std::isfinite(rim) ? static_cast<int>(std::lround(rim)) : 0;
        const SightLine line = probeFoldFaceSight(eye, column, row, side);
        const double spacing = column == first ? 0 : vectorLength(line.aim - previous);
        previous = line.aim;
        length += spacing;
        if (!sightLinePasses(line)) {
            run = 0;
            continue;
        }
        // A stretch counts as seen only between two visible neighbours. For seen, seen, hidden,
        // seen this gives 3 rays seen, a longest run of 2 and the length of one stretch.
        if (run > 0) seenLength += spacing;
        ++seen;
        longest = std::max(longest, ++run);
    }
    runLog() << "lid rays " << label << " centroids=" << seen << "/" << last - first + 1
             << " longest=" << longest << " length_m=" << seenLength << "/" << length << std::endl;
    // Two demands: 32 of the 47 rays free in total, and 24 of them in a row, so that scattered
    // glimpses don't pass for a line.
    reportCheck(context, seen >= 32 && longest >= 24, label + " exposed eyelid arc");
}

}  // namespace

void verifySightLines(VerifyContext& context) {
    const Vec3 road = roadReferenceEye();
    const ViewSurvey survey = surveyViewsFrom(road);
    logSlotSightLines("river", survey);
    reportCheck(context, viewSurveyClear(survey), "river pool, crest and actual rock faces");
    reportCheck(context, checkSplitDaylight("trail", startEye()), "opening split with daylight");
    reportCheck(context, checkSplitDaylight("river", road), "bank split with daylight");

    struct Flank {
        int side;
        const char *name, *low;
    };
    for (const auto& [side, name, low] : {Flank{1, "bank", "low-east"}, {-1, "opposite", "low-west"}}) {
        // Both eyes are mirrored in x by the side: 812 for the bank becomes -812 opposite. The
        // high one looks at the lid, the low one at the jaw.
        const Vec3 high{812.0 * side, 1504, -571}, below{902.0 * side, 1153, -1158};
        verifyFeatures(context, high, side, FoldLid, name, " closed lid and jaw sightlines");
        verifyEyelid(context, high, side, name);
        verifyFeatures(context, below, side, FoldJaw, low, " jaw to shoulder sightlines");
    }
}
