// Where the four rock forms stand, in plan: from the least to the greatest x and z, in metres. C++ and
// shaders read this file alike.
#ifdef __cplusplus
#pragma once
struct FormBox {
    double x0, x1, z0, z1;  // corners of terrain tiles
};
#define BOX(name, x0, x1, z0, z1) inline constexpr FormBox name = {x0, x1, z0, z1}
#else
#define BOX(name, x0, x1, z0, z1) static const float4 name = float4(x0, x1, z0, z1)
#endif

BOX(FoldBox, -512, 512, -768, 512);
BOX(ScarpBox, 1024, 1280, -1792, -1024);
BOX(FanTableBox, -5120, -3584, -256, 1024);
BOX(LongFoldBox, -4096, -3072, -3840, -2560);

#undef BOX
