// Views of the flying hall at its berth, in the hall's own frame.
#pragma once

#include "album/study_makers.h"

// clang-format off
// Shown three times: lit, as bare form and as a white shape.
inline constexpr StudyView HallPortraits[] = {
    {"sun-back", {-1.47, 6.25, -13.81}, {0, 7.28, -6.41}},       // the sun at the back of the pavilion
    {"wheel", {9.4, 2.5, 7.6}, {3.9, 2.3, 4.6}},                 // the starboard side wheel
    {"hall-port", {-15, 6.6, -8}, {0, 5.2, 0}},                  // the port side, whole
    {"hall-side", {19, 5.5, 6}, {0, 5.4, 0}},                    // the starboard side, whole
    {"hall-entry", {4.2, 2.4, -18.5}, {0, 3.9, -7.5}},           // the way in by the stern stair
    {"hall-fore", {5.5, 4.2, 21}, {0, 5.6, 4}},                  // the bow
    {"hall-roof", {9, 17.5, -10}, {0, 8.2, 0}},                  // the roofs from above
    {"hall-fly", {14, 15, 22}, {0, 4.2, -1}},                    // as a bird sees it, the river beyond
    {"hall-light", {-2.24, 6.99, -2.01}, {-3.08, 6.72, -1.17}},  // the lamp on its post at the edge of the upper deck
};

inline constexpr StudyView HallDetails[] = {
    {"launch-stern", {-6.5, 5.5, -22}, {0, 6, -4}},                          // from astern, before the start
    {"launch-ramp", {2.9, 2.6, -13.5}, {0, 1.6, -10.5}},                     // the treads of the stern stair
    {"launch-side", {13, 1.7, -11}, {0.5, 5, 0}},                            // as one walks up to it
    {"launch-low", {-8.5, 0.9, 10.5}, {0, 4.6, 2}},                          // low before the bow
    {"launch-west", {9, 7, 24}, {-1, 5, -4}},                                // from upriver, the lodge behind it
    {"launch-high", {10, 18, -20}, {0, 3.6, -2}},                            // from high astern
    {"launch-bow", {-2.6, 6.4, 14.5}, {0, 6.4, 5}},                          // the bow with its medallion and pavilion
    {"house-chart", {1.7, 1.95, -4.2}, {1.1, 1.55, -1.55}},                  // the painted partition: falls, steps and waves
    {"house-back", {0, 4.4, 1.2}, {0, 3.9, -8}},                             // back along the deck to the stern opening
    {"house-door", {-0.9, 2.05, -3.6}, {3.5, 1.45, -2.6}},                   // the starboard door from inside
    {"house-in", {0, 4.35, -8.6}, {0, 3.9, 1}},                              // into the house through its stern opening
    {"house-lamp", {-2.09, 1.59, -3.79}, {-2.77, 1.3, -4.29}},               // the lamp on the port chest
    {"house-cup", {2.16, 1.69, -4.84}, {2.7, 1.42, -5.25}},                  // vessel and cups on the starboard cabinet
    {"house-landing", {-0.6, 7.1, -2.6}, {-3.7, 5.6, -3.8}},                 // the open landing on the port side
    {"house-halfway", {1.93, 5.7, 0.1}, {1.93, 6.3, -4.5}},                  // halfway up the stair to the lookout
    {"house-welcome", {-1.9, 3.1, 0.3}, {-1.6, 1.3, -4.5}},                  // down the inner stair into the cabin
    {"house-up", {1.3, 4.3, 4.6}, {1.93, 5, 0}},                             // the foot of the stair to the lookout
    {"house-cross", {-2.5, 4.3, 4.2}, {2.6, 3.9, 0.5}},                      // across the main deck, from port to starboard
    {"house-aisle", {0, 4.3, -2.7}, {0, 3.8, 4.5}},                          // the aisle between the stairs to the helm
    {"house-grey", {1.5, 4.6, 6.2}, {-0.7, 3.6, -3}, GreyForm},              // the deck from the bow, bare form
    {"launch-pilot", {0, 4.06, 4.53}, {0, 3.95, 8}},                         // through the pilot's eyes
    {"launch-inst", {0, 3.83, 5.22}, {0, 3.5, 5.95}},                        // the gauges and the dial
    {"launch-inst-side", {-0.82, 3.89, 5.4}, {0.1, 3.45, 5.95}},             // the same from port
    {"launch-stool", {1.13, 1.67, -4.59}, {1.77, 0.9, -5.95}},               // a stool beside the daybed
    {"launch-ready", {0, 4.9, 1.4}, {0, 4, 7}},                              // seat, levers and river, ready
    {"launch-gate", {0, 3.15, -11.3}, {0, 4, -7.5}},                         // the gate at the head of the gangway
    {"launch-seat", {-0.92, 4.16, 5.78}, {0, 3.5, 4.35}},                    // the helm's seat
    {"launch-astern", {0, 4.4, -7.2}, {0, 2.2, -20}},                        // over the gangway back to the lodge
    {"launch-clay", {-17, 7, 14}, {0, 5, 0}, GreyForm},                      // bare form, from the port bow
    {"launch-clay-aft", {-11, 6, -19}, {0, 5.4, -2}, GreyForm},              // from the port quarter
    {"launch-clay-bow", {-7, 4, 18}, {0, 5.6, 3}, GreyForm},                 // the bow
    {"launch-plan", {0.01, 27, 0}, {0, 5, 0.02}, GreyForm},                  // from straight above
    {"launch-lift", {0.15, 3.89, 4.7}, {0.5, 3.45, 5.3}},                    // the lever that lifts the hall
    {"launch-flag", {2.5, 9.1, -9.7}, {0.1, 9.3, -7.6}},                     // the banner over the stern wheel
    {"launch-flag-turn", {-2.6, 9.9, -4.9}, {0.2, 9.2, -7.8}, 0, 0, 18.45},  // the banner from the other side, the path below
    {"launch-bells", {5.05, 4.76, -5.38}, {3.95, 4.95, -4.2}},               // the bells under the eave
    {"launch-peek", {5.2, 1.95, -4.4}, {0.3, 1.2, -5.6}},                    // a look in through the lattice window
    {"launch-at-foot", {0.4, 1.65, -17.2}, {0, 4.2, -8}},                    // at the foot of the stair
    {"launch-bay", {7.2, 1.7, -2.2}, {0, 1.4, -2.8}},                        // through the side door into the hold
};
