// Which distant tiles can be seen past the near ground? The answer goes straight into the draws.

cbuffer RangeTable : register(b2) { TestedTile ranges[MostTestedTiles]; };

RWTexture2D<float> leastDepth : register(u0);
RWByteAddressBuffer draws : register(u1);

groupshared uint farthest;  // float bits of depths, which sort like integers

// One group a block: the farthest depth in it.
[numthreads(8, 8, 1)] void farDepth(uint3 block : SV_GroupID, uint3 thread : SV_GroupThreadID,
                                    uint index : SV_GroupIndex) {
    if (index == 0) farthest = asuint(1.0);
    GroupMemoryBarrierWithGroupSync();
    int3 texel = int3(block.xy * DepthBlock + thread.xy * 2, 0);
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
    TestedTile tile = ranges[group.x];
    uint width = tile.right - tile.left + 1, count = width * (tile.bottom - tile.top + 1);
    uint unused;
    for (uint i = index; i < count; i += 64) {
        uint2 block = uint2(tile.left, tile.top) + uint2(i % width, i / width);
        InterlockedMin(farthest, asuint(ridgeZ.Load(int3(block, 0)).r), unused);
    }
    GroupMemoryBarrierWithGroupSync();
    if (index != 0) return;
    uint visible = tile.nearest >= asfloat(farthest) ? 1 : 0;
    uint offset = group.x * TileDrawBytes;
    draws.Store4(offset, uint4(tile.ground, visible, 0, 0));
    draws.Store(offset + 16, 0);
    draws.Store4(offset + DrawBytes, uint4(tile.trunks, visible, tile.trunkStart, 0));
    draws.Store(offset + DrawBytes + 16, 0);
}
