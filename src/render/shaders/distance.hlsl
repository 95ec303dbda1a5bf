// Which distant tiles can be seen past the near ground? The answer goes straight into the draws.

struct RangeBox {
    uint4 corners;  // of the tile's box on the screen, in blocks of 16 x 16 pixels, all inclusive
    float nearest;  // reversed depth of its nearest point
    uint bed;       // indices of the ground
    uint start;     // first index of the trunks ...
    uint stone;     // ... and their number
};
cbuffer RangeTable : register(b2) { RangeBox ranges[384]; };

Texture2D ridgeZ : register(t17);
RWTexture2D<float> leastDepth : register(u0);
RWByteAddressBuffer draws : register(u1);

groupshared uint farthest;  // float bits of depths, which sort like integers

// One group a block: the farthest depth in it.
[numthreads(8, 8, 1)] void farDepth(uint3 block : SV_GroupID, uint3 thread : SV_GroupThreadID,
                                    uint index : SV_GroupIndex) {
    if (index == 0) farthest = asuint(1.0);
    GroupMemoryBarrierWithGroupSync();
    int3 texel = int3(block.xy * 16 + thread.xy * 2, 0);
    float depth = min(min(frontZ.Load(texel).r, frontZ.Load(texel + int3(1, 0, 0)).r),
                      min(frontZ.Load(texel + int3(0, 1, 0)).r, frontZ.Load(texel + int3(1, 1, 0)).r));
    uint unused;
    InterlockedMin(farthest, asuint(depth), unused);
    GroupMemoryBarrierWithGroupSync();
    if (index == 0) leastDepth[block.xy] = asfloat(farthest);
}

// One group a tile.
[numthreads(64, 1, 1)] void testRange(uint3 group : SV_GroupID, uint index : SV_GroupIndex) {
    if (index == 0) farthest = asuint(1.0);
    GroupMemoryBarrierWithGroupSync();
    RangeBox box = ranges[group.x];
    uint width = box.corners.z - box.corners.x + 1;
    uint count = width * (box.corners.w - box.corners.y + 1);
    uint unused;
    for (uint i = index; i < count; i += 64) {
        uint2 block = box.corners.xy + uint2(i % width, i / width);
        InterlockedMin(farthest, asuint(ridgeZ.Load(int3(block, 0)).r), unused);
    }
    GroupMemoryBarrierWithGroupSync();
    if (index != 0) return;
    uint visible = box.nearest >= asfloat(farthest) ? 1 : 0;
    uint offset = group.x * 40;
    draws.Store4(offset, uint4(box.bed, visible, 0, 0));
    draws.Store(offset + 16, 0);
    draws.Store4(offset + 20, uint4(box.stone, visible, box.start, 0));
    draws.Store(offset + 36, 0);
}
