// The Long Fold and the Fan Table: their rain, and whether their brow, lid and jaw can be seen from both
// sides.
#include <algorithm>
#include <cmath>
#include <ostream>

#include "foundation/run_log.h"
#include "verify/rock_checks.h"
#include "verify/suites.h"
#include "world/rock/forms.h"
#include "world/rock/rock_casts.h"
#include "world/surface/sight_line.h"

namespace {

// A place on a form: steps to the eye's side from the axis, and along the form.
struct FacePlace {
    int across, along;
};

// What the checks need to know of a form, so that one set of them serves both. A FacePlace is
// written once, for side +1, and the probe mirrors it for the other side.
struct AuthoredForm {
    const char* name;
    const FoldBody& body;
    Vec3 eyes[2];                              // of side +1 and -1
    FacePlace jaw[5];                          // jaw, angle, chin, throat, neck
    int firstLidAcross;                        // the 56 places of the lid's arc start here ...
    double (*lidAlong)(int across, int side);  // ... and lie on this line
    std::uint32_t (*triangleAt)(int across, int along);
};

// One eye's view of a form, from side +1 or -1. It keeps a reference to the form, which must
// outlive it.
class FaceProbe {
  public:
    FaceProbe(const AuthoredForm& form, int side)
        : form_(form),
          side_(side),
          eye_(form.eyes[side > 0 ? 0 : 1]),
          label_(std::string(form.name) + (side > 0 ? " approach" : " reverse")) {}

    const std::string& label() const { return label_; }

    // Is the face the first rock on the way from the eye, with open air in front of it?
    bool sees(FacePlace place, const char* mark = nullptr) const {
        // Mirrors the place over the axis: 84 steps across become -84 on the reverse.
        const std::uint32_t target = form_.triangleAt(side_ * place.across, place.along);
        const auto [a, b, c] = latticeTriangle(form_.body, target);
        const Vec3 centre = (a + b + c) * (1.0 / 3), normal = normalize3(cross(b - a, c - a));
        const double facing = dot(normal, normalize3(eye_ - centre));
        // Goes a little past the centre, 5 cm for an eye 1000 m away, so that rounding cannot end
        // the line short of the face it has to hit.
        const RockHit hit = castSegment(form_.body, eye_, centre + 5e-5 * (centre - eye_), false);
        const bool first = hit.found() && hit.triangle == target;
        // Ends 0.5 off the face along its normal: aimed at the centre itself, the line would run
        // into the rock it must keep 0.35 away from.
        const bool margin = segmentClearOfRock(eye_, centre + 0.5 * normal, 0.35);
        if (mark) {
            runLog() << label_ << " mark=" << mark << " row=" << place.along
                     << " column=" << side_ * place.across << " angle=" << facing << " expected=" << target
                     << " first=" << (hit.found() ? static_cast<std::int64_t>(hit.triangle) : -1)
                     << " margin=" << margin << std::endl;
        }
        // 0.02 is the cosine of about 89 degrees, so faces seen edge-on or from behind are
        // refused.
        return first && margin && facing > 0.02;
    }

  private:
    const AuthoredForm& form_;
    int side_;
    Vec3 eye_;
    std::string label_;
};

void verifyJaw(VerifyContext& context, const AuthoredForm& form, const FaceProbe& probe) {
    constexpr const char* marks[] = {"jaw", "angle", "chin", "throat", "neck"};
    int seen = 0;
    // The sum does not stop at a failure, so the log gets a line for each of the five marks.
    for (int i = 0; i < 5; ++i) seen += probe.sees(form.jaw[i], marks[i]);
    reportCheck(context, seen == 5, probe.label() + " connected jaw through neck");
}

void verifyLid(VerifyContext& context, const AuthoredForm& form, const FaceProbe& probe, int side) {
    constexpr int places = 56;
    int seen = 0, run = 0, longest = 0;
    for (int i = 0; i < places; ++i) {
        const int across = form.firstLidAcross + i;
        const int along = static_cast<int>(std::round(form.lidAlong(across, side)));
        const bool passed = probe.sees({across, along});
        seen += passed;
        run = passed ? run + 1 : 0;
        longest = std::max(longest, run);
    }
    runLog() << probe.label() << " lid centroids=" << seen << "/" << places << " longest=" << longest
             << std::endl;
    // Two conditions, because 38 of 56 places could be seen in scattered pieces: half the arc, 28
    // places, must also follow one another without a gap.
    reportCheck(context, seen >= 38 && longest >= 28, probe.label() + " continuous eyelid arc");
}

void verifyAuthoredForm(VerifyContext& context, const AuthoredForm& form) {
    const RunoffBudget& runoff = form.body.runoff;
    runLog() << form.name << " precipitation_m2=" << runoff.precipitation_m2
             << " shelter_m2=" << runoff.shelter_m2 << " catchment_m2=" << runoff.catchment_m2
             << " out_m2=" << runoff.out_m2 << " lost_m2=" << runoff.lost_m2 << " links=" << runoff.links
             << " cuts=" << runoff.cuts << " longest_m=" << runoff.longest_m << std::endl;
    const RockForm& box = *form.body.form;
    reportCheck(context, runoffBudgetAccepted(runoff, (box.x1 - box.x0) * (box.z1 - box.z0)),
                std::string(form.name) + " runoff conservation");
    for (const int side : {1, -1}) {
        const FaceProbe probe(form, side);
        verifyJaw(context, form, probe);
        verifyLid(context, form, probe, side);
    }
}

}  // namespace

// The rain must match the plan area to 0.4 percent, 400 m2 on 100000 m2, and must be found again
// as outflow and loss almost exactly. The lower limits refuse a budget that balances because
// little or nothing was computed.
bool runoffBudgetAccepted(const RunoffBudget& runoff, double area) {
    return std::abs(runoff.precipitation_m2 - area) < 0.004 * area && runoff.shelter_m2 > 2000 &&
           runoff.catchment_m2 > 900 && runoff.cuts > 100 && runoff.links > 10000 &&
           std::abs(runoff.precipitation_m2 - runoff.out_m2 - runoff.lost_m2) < 5e-5;
}

void verifyLongFold(VerifyContext& context) {
    verifyAuthoredForm(
        context, {.name = "Long Fold",
                  .body = getLongFold(),
                  .eyes = {{-2881, 632, -3652}, {-4361, 615, -3442}},
                  .jaw = {{84, 128}, {98, 142}, {38, 141}, {67, 76}, {60, 41}},
                  .firstLidAcross = 32,
                  .lidAlong = [](int across, int side) { return longFoldLidRow(1.857 * across, side); },
                  .triangleAt =
                      [](int across, int along) {
                          // On this form along is a lattice row, and across counts columns from
                          // the middle one.
                          return latticeTriangleId(LongFoldForm, along, LongFoldForm.columns / 2 + across, 0);
                      }});
}

void verifyFanTable(VerifyContext& context) {
    verifyAuthoredForm(
        context, {.name = "Fan Table",
                  .body = getFanTable(),
                  .eyes = {{-4917, 1136, -440}, {-4575, 1037, 1387}},
                  .jaw = {{94, 121}, {120, 151}, {49, 134}, {84, 69}, {82, 37}},
                  .firstLidAcross = 39,
                  .lidAlong = [](int across, int side) { return fanTableLidColumn(side * across); },
                  .triangleAt =
                      [](int across, int along) {
                          // Here along is the lattice column, and across counts rows back from the
                          // middle: 94 on side +1 is row rows / 2 - 94, on side -1 row rows / 2 +
                          // 94.
                          return latticeTriangleId(FanTableForm, FanTableForm.rows / 2 - across, along, 0);
                      }});
}
