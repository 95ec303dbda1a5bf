// The loading card and the texts over the picture.

float4 arrival(ScreenPoint p) : SV_TARGET0 {
    return float4(lerp(float3(0.9, 0.6, 0.4), float3(0.2, 0.3, 0.5), p.corner.y * 0.5 + 0.5) * (0.5 + phase.w), 1);
}

float4 lettering(ScreenPoint p) : SV_TARGET0 {
    float3 ink = field.Sample(repeatS, pictureAt(p.corner)).rgb;
    return float4(ink, max(ink.r, max(ink.g, ink.b)));
}
