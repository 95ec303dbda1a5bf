// Birds, beasts, boats and great trees; the falls and the sky by the hour.
#pragma once

#include "album/journey_studies.h"

// clang-format off
// Eyes and targets from the leading bird.
inline constexpr FlockView Flocks[] = {
    {"bar-head", 0, 1.12, {0.954, 0.469, 1.64}, {0, 0.086, 0}},       // the leading goose
    {"over-wing", 0, 50, {-0.88, 0.75, -1.89}, {1.66, -0.05, 1.53}},  // over the leader's wing to the birds that follow
    {"water-run", 0, 4, {-2.46, 0.55, -0.66}, {0.7, 0.1, -0.21}},     // running take-off from the river
    {"fly-way", 0, 77, {15.5, 3, -3.21}, {-4, -0.2, 0}},              // the whole skein on its way up the valley, the falls ahead
    {"roost", 0, 150, {-3, 1.3, 0.9}, {1, 0.1, -0.1}},             // the flock at rest on the high pool, in the evening
};

// Eyes in the beast's frame.
inline constexpr AnimalView Beasts[] = {
    {"mango", 0, 1.8, {1.47, 1.37, 2.21}},        // below its tree
    {"nibble", 2, 11, {-1.38, 0.926, 1.91}},      // eating
    {"browse", 4, 42, {2.82, 1.54, 0.876}},       // on its limb
    {"asleep", 6, 500.28, {-1.9, 0.8, -0.7}},     // asleep on its limb
    {"high-fork", 1, 57, {1.22, 1.07, 1.943}},    // high in the fork
};

// Eyes and targets from the boat.
inline constexpr ScheduledBoatView Boats[] = {
    {"hail", 0, 5, {9, -3.7, -11}, {0, 1.99, 0}},            // the packet boat answers the lamp
    {"reed-packet", 0, 15, {9.6, -1.8, 7.6}, {0, 2.1, 0}},   // the red packet boat at its berth in Reed Bend, from the river
    {"ash-lee", 0, 466, {-6.4, -1.2, -9.6}, {0, 2.1, 0}},    // the packet boat waits out the ash in the lee of Reed Bend
    {"rain-store", 0, 546, {7.8, -1.4, -9.2}, {0, 2.1, 0}},  // the packet boat in the rain at the Rain House
    {"copper-quay", 1, 608, {9.2, -1.3, 7.8}, {0, 1.8, 0}},  // the blue boat at the quay of the Fold Camp
    {"wind-run", 1, 84, {-10, 2.6, 7.6}, {0, 1.9, 0}},       // the blue boat under way over the ridge
    {"kelp", 0, 34, {6.2, 8.4, 9}, {0, 1, 0}},               // from above: the packet boat over the green river
};

inline constexpr StemView TreeStems[] = {
    {"buttress", 0, 8, -6, 1.6, 0.157, 62},   // the buttress roots of the great tree at Reed Bend
    {"bloom", 0, -15, 21, 12, 0.72, 60},       // blossom in the crown of the great tree at Reed Bend
    {"crown-bank", 0, -33, 31, 5, 0.6, 100},  // the whole tree on the river bank
    {"rain-bough", 4, 18, 1, 9, 0.6, 600},    // into the blossoming boughs over the Rain House, after rain
    {"wind-bough", 6, 3, 18, 1.6, 0.5, 640},  // the leaning boughs at Wind Steps
    {"fold-bough", 9, 10, 9, 1.6, 0.5, 100},  // the boughs over the Fold Camp
};

// World coordinates.
inline constexpr TimedView FallsAndSky[] = {
    {"drop-high", {1171, 535, -1355}, {1092, 532, -1297}, 128},     // the lip of the northern fall
    {"drop-low", {1296, 366, -1338}, {1085, 470, -1366}, 128},      // the fall from the pool at its foot
    {"drop-ash", {1330, 430, -1290}, {1080, 480, -1366}, 466},      // the fall in falling ash
    {"drop-heat", {1250, 700, -1130}, {1080, 520, -1372}, 158},     // the fall in the heat of the late sun, from the side
    {"drop-foam", {1185, 402, -1480}, {1108, 372, -1434}, 100},    // foam where the fall meets the pool
    {"drop-rain", {1500, 480, -1250}, {1090, 470, -1366}, 552},     // both falls in the morning rain
    {"ice-dawn", {900, 3350, -1300}, {3000, 2700, -700}, 604},      // above the deck of cloud, towards the dawn
    {"ice-return", {2050, 2960, -3950}, {2650, 2780, -5400}, 100},  // the highest summit, an island in the deck of cloud
    {"ice-west", {-6650, 2980, -2050}, {-8200, 2620, -2500}, 640},  // the western summits above the deck of cloud
    {"ice-bend", {3700, 2900, -2500}, {2377, 1400, -1403}, 100},    // through a gap in the deck down to Reed Bend
    {"sky-east", {-600, 1250, -1100}, {2400, 1500, -1300}, 100},    // the sky over the eastern valley, from below the deck
    {"sky-west", {1500, 1100, -1300}, {-3000, 1500, -1300}, 100},   // the sky over the western valley, from below the deck
    {"sky-wide", {-2600, 1380, -5900}, {-2400, 1500, 0}, 100},      // the whole valley under its sky, from the south
    {"sky-mid", {1700, 2330, -1500}, {-1500, 2360, -1200}, 100},    // inside the deck, between heaps of cloud
    {"sky-high", {1500, 3600, -1300}, {-3000, 1800, -1300}, 100},   // from high above the deck
};

// Shown lit and as bare form.
inline constexpr TimedView RockMasses[] = {
    {"fan-junction", {-5449, 1354, -1911}, {-5470, 646, 717}, 623},    // where the Fan Table joins the ridge
    {"fan-distant", {-1700, 1250, -1500}, {-4352, 620, 384}, 640},     // the Fan Table from far, the summit behind it
    {"fold-junction", {-2350, 950, -2950}, {-3500, 430, -3250}, 17},  // where the two domes of the Long Fold join
    {"fold-distant", {-1700, 1250, -1700}, {-3584, 450, -3250}, 17},  // the Long Fold from far, the table mountain behind it
    {"fold-shoulder", {-2350, 760, -3900}, {-3500, 430, -3150}, 17},  // the Long Fold's shoulder from the Fold Camp side
    {"fan-shoulder", {-3000, 980, -700}, {-4250, 680, 300}, 640},      // the Fan Table's shoulder, its terraces one above the other
};

inline constexpr TimedView Drops[] = {
    {"drops", {1122, 655, -1325}, {1086, 636, -1296}, 100},  // drops fly off the lip of the fall
};
