// Earth, grass and rock: lit at once (bedrock), or stored (stoneField) and lit on the screen.

SurfacePoint surfacePoint(float3 position, float3 normal, uint colour, float material) {
    SurfacePoint o;
    float4 p = mul(float4(position, 1), model);
    o.offset = p.xyz;
    o.position = mul(float4(o.offset, 1), vp);
    o.shadow = inShadowMap(o.offset);
    o.normal = mul(float4(normal, 0), model).xyz;
    o.material = material;
    o.colour = unpackColour(colour);
    o.local = position;
    return o;
}

SurfacePoint geology(float3 position : POSITION0, float3 normal : NORMAL0, uint colour : COLOR0) {
    return surfacePoint(position, normal, colour, 0);
}

float4 shadowVS(float3 position : POSITION0) : SV_Position {
    float4 p = mul(float4(position, 1), model);
    return mul(float4(p.xyz, 1), lightVP);
}

float3 groundLight(float3 offset, float3 normal, float4 colour, float3 shadow) {
    float3 rock = lerp(float3(0.19, 0.168, 0.15), float3(0.395, 0.318, 0.222), colour.b);
    float3 grass = lerp(float3(0.068, 0.09, 0.03), float3(0.15, 0.148, 0.058), colour.r);
    float3 albedo = lerp(rock, grass, smoothstep(0.6, 0.75, normal.y)) * (1 - 0.5 * colour.a);
    return lit(albedo, normal, sunShadow(shadow));
}

float4 bedrock(SurfacePoint p) : SV_TARGET0 {
    return surfaceColour(groundLight(p.offset, normalize(p.normal), p.colour, p.shadow), 1);
}

struct StoneRecord {
    float4 stone : SV_Target0;
    float4 slope : SV_Target1;  // w -1: no stone here
};
StoneRecord stoneField(SurfacePoint p) {
    StoneRecord o;
    o.stone = p.colour;
    o.slope = float4(normalize(p.normal), 1);
    return o;
}

float3 offsetAt(ScreenPoint p) {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    float distance = 0.13 * upperSky.w / (depth * (upperSky.w - 0.13) + 0.13);
    return (viewDir.xyz + p.corner.x * side.xyz + p.corner.y * top.xyz) * distance;
}

float4 storedStoneLight(ScreenPoint p) {
    int3 texel = int3(p.position.xy, 0);
    float4 slope = slopeMap.Load(texel);
    if (slope.w < 0) discard;
    float3 offset = offsetAt(p);
    return float4(groundLight(offset, normalize(slope.xyz), stoneMap.Load(texel), inShadowMap(offset)), 1);
}

float4 lightStone(ScreenPoint p) : SV_Target0 { return storedStoneLight(p); }

float4 highStone(ScreenPoint p) : SV_Target0 {
    int3 texel = int3(p.position.xy, 0);
    float4 slope = slopeMap.Load(texel);
    if (slope.w < 0) discard;
    return float4(groundLight(offsetAt(p), normalize(slope.xyz), stoneMap.Load(texel), float3(0, 0, 2)), 1);
}
