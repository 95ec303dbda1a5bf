// What the hall is made of: colours, each on its material.
#pragma once

#include "foundation/mesh.h"

namespace hall {

// Woods
inline constexpr Finish Wood{0x714032, Timber};
// The colours here may change freely, but moving a finish to another material changes hallMeshHash
// and so calls for a new house light volume.
inline constexpr Finish DarkWood{0x53403A, Timber};
inline constexpr Finish RedWood{0x873C24, Timber};
inline constexpr Finish PaleWood{0xA66438, Timber};
inline constexpr Finish RussetWood{0x793525, Timber};

// Metals
inline constexpr Finish Brass{0xC1984D, Metal};
// The same colour as Brass, on Polished instead of Metal. Copper and Gold have such twins too, so
// a new colour for one should go to its twin as well.
inline constexpr Finish BrightBrass{0xC1984D, Polished};
inline constexpr Finish Bronze{0x99582A, Metal};
inline constexpr Finish Copper{0xBF8240, Metal};
inline constexpr Finish BrightCopper{0xBF8240, Polished};
inline constexpr Finish Gold{0xF5C66A, Metal};
inline constexpr Finish BrightGold{0xF5C66A, Polished};
inline constexpr Finish PaleGold{0xF1C573, Metal};
inline constexpr Finish Verdigris{0x375A60, Metal};

// Paints
inline constexpr Finish Indigo{0x1E2647, Paint};
inline constexpr Finish Midnight{0x192F49, Paint};
inline constexpr Finish Slate{0x303440, Paint};
inline constexpr Finish Lagoon{0x176875, Paint};
inline constexpr Finish Jade{0x27625D, Paint};
inline constexpr Finish Teal{0x186666, Paint};
inline constexpr Finish SteelBlue{0x21485B, Paint};

}  // namespace hall
