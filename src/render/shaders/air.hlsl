// Sky, clouds and mist.

float4 clouds(ScreenPoint p) : SV_TARGET0 {
    float3 direction = normalize(viewDir.xyz + p.corner.x * side.xyz + p.corner.y * top.xyz);
    return float4(skyColour(direction) + 14 * smoothstep(0.99985, 0.99993, dot(direction, daylight.xyz)), 1);
}

// Light in rgb, in alpha how much of the picture behind comes through.
float4 mist(ScreenPoint p) { return float4(0, 0, 0, 1); }
float4 integrateMist(ScreenPoint p) : SV_TARGET0 { return mist(p); }
