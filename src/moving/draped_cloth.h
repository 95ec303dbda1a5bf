// The cloth of the player: a teal sash and an orange wrap, which become sleeves where a hand reaches out.
#pragma once

#include <algorithm>
#include <array>

#include "moving/frame_context.h"

enum class Drape { Sash, Wrap };

// Where the columns of a cloth lie across it.
inline constexpr std::array<double, 12> ClothColumns{-1, -0.948, -0.868, -0.804, -0.572, -0.17,
                                                     0,  0.329,  0.674,  0.839,  0.933,  1};
using ClothRow = std::array<Vec3, ClothColumns.size()>;

void addClothRow(const MovingFrameContext& context, Drape drape, const ClothRow& above, const ClothRow& below,
                 bool hem);

// `rowAt(u)`, u from 0 at the top to 1 at the hem, gives a function of the place across the cloth.
template <typename RowAt>
void sweepCloth(const MovingFrameContext& context, Drape drape, int segments, RowAt rowAt) {
    ClothRow above, below;
    for (int i = 0; i <= segments; ++i) {
        const auto pointAt = rowAt(static_cast<double>(i) / segments);
        std::transform(ClothColumns.begin(), ClothColumns.end(), below.begin(), pointAt);
        const bool hem = i == segments && segments > 19;
        if (i > 0) addClothRow(context, drape, above, below, hem);
        above = below;
    }
}
