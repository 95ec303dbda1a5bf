// Small tools of all programs: noise, and how fine a pattern may be at a distance.

// Does its block where the condition holds. Software drivers compute both sides of an `if` and skip only
// loops that are done; but a loop costs them as much as several texture reads, so this is for what is dear
// and seldom needed.
#define WHERE(condition) [loop] for (int once = 0; once < 1 && (condition); ++once)

// Smooth noise, one cell a unit; repeats after 256.
float noiseAt(float2 p) {
    float2 cell = floor(p), way = p - cell;
    return field.SampleLevel(repeatS, (cell + way * way * (3 - 2 * way) + 0.5) / 256, 0).r;
}

// Metres across a pixel that looks at the surface from straight ahead.
float pixelSize(float3 offset) { return length(offset) * dayStrike.w; }

// Patterns finer than two pixels turn into hatching: 1 where one of this period can be drawn.
float drawable(float period, float pixel) { return saturate((period / pixel - 2) / 4); }

// 0 to 1, different for each pixel and evenly spread over any few neighbours.
float ditherAt(float2 pixel) { return frac(52.9829189 * frac(dot(pixel, float2(0.06711056, 0.00583715)))); }
// Another quarter for each of two by two pixels.
float quarterAt(float2 pixel) {
    int2 odd = int2(pixel) & 1;
    return 0.25 * (2 * (odd.x ^ odd.y) + odd.y);
}

// While one mesh takes the place of another, each draws its share of the pixels: a tile's model carries it.
// Above 0 it comes, below it leaves.
void keepShare(float2 pixel) {
    float share = model[3].w;
    if ((ditherAt(pixel) >= abs(share)) == (share > 0)) discard;
}

float luminance(float3 colour) { return dot(colour, float3(0.2126, 0.7152, 0.0722)); }

// A normal of length 1 on the side that is seen.
float3 facingEye(float3 normal, float3 offset) {
    return normal * (rsqrt(max(dot(normal, normal), 1e-30)) * (dot(normal, offset) > 0 ? -1 : 1));
}
// That of the drawn triangle.
float3 triangleNormal(float3 offset) { return facingEye(cross(ddx(offset), ddy(offset)), offset); }

// ---- What slopeMap holds of the ground: its smoothed normal and that of the drawn triangle.

// A direction as two numbers from -1 to 1, and back.
float2 foldedDirection(float3 v) {
    v /= abs(v.x) + abs(v.y) + abs(v.z);
    return v.y >= 0 ? v.xz : (1 - abs(v.zx)) * (v.xz >= 0 ? 1 : -1);
}
float3 unfoldedDirection(float2 v) {
    float up = 1 - abs(v.x) - abs(v.y);
    if (up < 0) v = (1 - abs(v.yx)) * (v >= 0 ? 1 : -1);
    return normalize(float3(v.x, up, v.y));
}

float4 packedSlope(float3 normal, float3 face) {
    float4 slope = float4(foldedDirection(normal), foldedDirection(face));
    slope.w = 0.5 + 0.49 * slope.w;
    return slope;
}
bool isGround(float4 slope) { return slope.w > 0; }
float3 smoothNormal(float4 slope) { return unfoldedDirection(slope.xy); }
float3 faceNormal(float4 slope) { return unfoldedDirection(float2(slope.z, (slope.w - 0.5) / 0.49)); }
