// The seam: a tear in the sky, still held by a few threads. Through it shows the other half of the day,
// and around it the picture bends.

#include "../../world/weather/seam_curve.h"

// Where a ray passes the seam.
struct Passage {
    float3 side;     // across ray and seam, unit length
    float beside;    // metres from the middle of the tear, along `side`
    float along;     // metres from its middle, towards its upper end
    float distance;  // from the eye
    float taper;     // 1 in its middle, 0 at its ends
    float width;     // half of the opening there, m
    float outside;   // metres from its edge, below 0 in the opening
    float pixel;     // metres
};

float3 seamPoint(float along) {
    return seamCentre() + along * seamAxis() + SeamBows * sin(along * SeamTurns);
}

// The place along the seam that a ray comes closest to.
float nearestAlong(float3 ray) {
    float nearest = 0, least = 1e12;
    for (int i = -3; i <= 3; ++i) {
        float3 place = seamPoint(i * seamHalfLength() / 3), miss = place - dot(place, ray) * ray;
        if (dot(miss, miss) < least) nearest = i * seamHalfLength() / 3, least = dot(miss, miss);
    }
    for (int step = 0; step < 3; ++step) {
        float3 way = seamAxis() + SeamBows * SeamTurns * cos(nearest * SeamTurns), place = seamPoint(nearest);
        way -= dot(way, ray) * ray;
        nearest -= clamp(dot(place, way) / max(dot(way, way), 0.01), -60, 60);
        nearest = clamp(nearest, -seamHalfLength(), seamHalfLength());
    }
    return nearest;
}

bool heldStill(float3 ray) { return isOn(seamHeldStill(), ray); }

// Its edges waver, unless it is held still.
float seamTime(float3 ray) { return heldStill(ray) ? 0 : weatherTime(); }

Passage passSeam(float3 ray) {
    Passage pass;
    pass.along = nearestAlong(ray);
    float3 place = seamPoint(pass.along);
    pass.distance = dot(place, ray);
    pass.side = normalize(cross(ray, seamAxis()));
    float3 miss = pass.distance * ray - place;
    pass.beside = dot(miss, pass.side) < 0 ? -length(miss) : length(miss);
    pass.pixel = pixelSize(ray * pass.distance);

    float end = pass.along / seamHalfLength(), time = seamTime(ray);
    pass.taper = saturate(1 - end * end);
    float broad = noiseAt(float2(pass.along / 55, 3.5 + 0.1 * time));
    float ragged = noiseAt(float2(pass.along / 9, (pass.beside < 0 ? 40.5 : 80.5) + 0.2 * time)) - 0.5;
    pass.width = pass.taper * (21 * pow(pass.taper, 0.2) * (0.5 + broad) + 5 * ragged);
    pass.outside = abs(pass.beside) - pass.width;
    return pass;
}

// How thick the clouds are that hang before the seam.
float cloudsBefore(float3 ray, float distance) {
    float2 walls = (float2(CloudFloor, CloudCeiling) - eyeHeight()) / (abs(ray.y) < 1e-4 ? 1e-4 : ray.y);
    float from = max(min(walls.x, walls.y), 0), to = min(max(walls.x, walls.y), distance), thick = 0;
    if (to <= from) return 0;
    for (int i = 0; i < 8; ++i) {
        float3 at = cloudPlace(ray * lerp(from, to, (i + 0.5) / 8));
        Heaps heaps = heapsAt(at.xz);
        float rise = at.y - heaps.base;
        thick += cloudDensity(heaps, cloudDepth(heaps, heapAxis(at), rise), rise, 0, 0);
    }
    return thick * (to - from) / 8;
}

// By day stars show in the opening, by night a morning.
float morningInSeam() { return smoothstep(0.3, 0.9, night()); }

float3 otherSky(float3 ray, Passage pass) {
    float3 at = 0.9 * ray + seamTime(ray) / 700;
    float veil = vapour.SampleLevel(repeatS, at, 0).r, fine = vapour.SampleLevel(repeatS, 3 * at, 0).r;
    float river = smoothstep(0.3, 0.8, veil) * (0.2 + fine);
    float3 night = float3(0.006, 0.010, 0.032) + float3(0.075, 0.075, 0.165) * river +
                   float3(0.05, 0.09, 0.16) * exp(0.25 * pass.outside) +
                   2.5 * (stars(abs(ray)) + stars(abs(ray.zxy)) + stars(abs(ray.yzx)));
    float3 morning =
        lerp(float3(0.50, 0.30, 0.16), float3(0.17, 0.22, 0.32), saturate(0.5 + pass.along / 500)) *
        (0.5 + 0.8 * river);
    return lerp(night, morning, morningInSeam());
}

// Threads lace the opening from side to side. Many are torn.
float seamThreads(Passage pass) {
    float across = pass.beside / max(pass.width, 1), sum = 0;
    for (int i = 0; i < 2; ++i) {
        float at = pass.along / 23 + (i == 0 ? 0.4 : -0.4) * across + 0.1 * across * across, knot = floor(at);
        float whole = step(0.58, field.SampleLevel(repeatS, float2(knot + 0.5, 90.5 + i) / 256, 0).r);
        float miss = abs(at - knot - 0.5) * 23;
        sum += whole * saturate(0.5 + (0.15 - miss) / pass.pixel) * saturate(0.3 / pass.pixel);
    }
    return sum * smoothstep(12, 50, pass.distance);
}

// Lines of equal distance around the opening, drawn while it is held still.
float stillContours(Passage pass) {
    float spread = sqrt(max(pass.outside, 0) + 4), miss = 1.8 * spread * abs(frac(1.1 * spread) - 0.5);
    return 0.5 * saturate(0.5 + (0.3 - miss) / pass.pixel) * saturate(0.6 / pass.pixel) *
           exp(-pass.outside / 40);
}

// The light of rim and halo, and of what shows in the opening.
float3 seamLight(float3 ray, Passage pass, float open) {
    float dim = lerp(1, 0.35, morningInSeam()), away = max(pass.outside, 0);
    float3 pearl = lerp(float3(0.70, 0.88, 1), float3(1, 0.84, 0.80),
                        0.5 + 0.5 * sin(pass.along / 41 + pass.outside / 9));
    float rim = 3.2 * exp(-abs(pass.outside) / (0.5 + 0.5 * pass.pixel)) *
                (0.4 + 0.9 * noiseAt(float2(pass.along / 14, 7.5)));
    float halo = (0.30 * exp(-away / 9) + 0.10 * exp(-away / 45)) * smoothstep(200, 120, away);
    if (heldStill(ray)) halo += stillContours(pass);
    float3 light = dim * pearl * (rim + halo * (1 - open)) * saturate(pass.taper + 0.02);
    if (open > 0) light += open * (otherSky(ray, pass) + dim * float3(1.1, 0.9, 0.7) * seamThreads(pass));
    return light;
}

// How far the picture moves towards the seam, in metres beside it: near it, the other side shows.
float seamBend(Passage pass) {
    float far = abs(pass.beside);
    float ripple = 6 * sin(0.17 * far - 1.7 * weatherTime() + 0.02 * pass.along) * exp(-far / 80);
    return (ripple - 2500 / max(far, 12)) * min(pass.distance / 250, 1) * smoothstep(195, 60, far) *
           saturate(pass.taper + 0.02);
}

struct SeamView {
    ScreenPoint seen;  // the place of the picture that shows here
    float3 light;      // of the tear itself
    float through;     // what remains of the picture
};

// The distance to what the picture shows at a place.
float shownDistance(ScreenPoint p) {
    float depth = frontZ.Load(int3(p.position.xy, 0)).r;
    return depth > 0 ? viewDepth(depth) * length(viewRay(p.corner)) : 1e9;
}

ScreenPoint bentPlace(ScreenPoint p, float3 way) {
    float2 corner = cornerTowards(way);
    corner = sign(corner) * (1 - abs(1 - abs(corner)));  // beside the picture it is mirrored
    ScreenPoint bent = {float4(floor(pictureAt(corner) * pictureSize()) + 0.5, p.position.zw), corner};
    return bent;
}

SeamView pastSeam(ScreenPoint p) {
    SeamView view = {p, float3(0, 0, 0), 1};
    float2 at = pictureAt(p.corner);
    if (!isOn(seamWeight(), float3(at, 0)) || any(at < seamWindow.xy) || any(at > seamWindow.zw)) return view;
    float3 ray = normalize(viewRay(p.corner));
    Passage pass = passSeam(ray);
    if (abs(pass.beside) > 200 || pass.distance <= 0 || shownDistance(p) < pass.distance) return view;

    // Whoever flies through it sees it open above and below, and close around the hall.
    float reach = length(float2(pass.distance, pass.beside)), faint = 1 - seamWeight();
    float weight = (1 - faint * faint * faint * faint) * smoothstep(3, 16, reach) *
                   smoothstep(0, 0.3, pass.distance / reach);
    float clouds = cloudsBefore(ray, pass.distance), clear = weight * exp(-clouds);
    float open = saturate(0.5 - pass.outside / pass.pixel);
    view.through = 1 - clear * open;
    view.light = clear * seamLight(ray, pass, open) * airBetween(ray.y * pass.distance, pass.distance);
    float glow = weight * (exp(-0.12 * clouds) - 0.8 * exp(-0.4 * clouds));  // clouds before it shine
    view.light += glow * exp(-abs(pass.beside) / 45) * smoothstep(200, 100, abs(pass.beside)) *
                  lerp(float3(0.02, 0.03, 0.05), float3(0.28, 0.165, 0.09), morningInSeam());

    if (heldStill(ray)) return view;
    float bend = clear * seamBend(pass) * pass.beside / max(abs(pass.beside), 12);
    ScreenPoint bent = bentPlace(p, ray * pass.distance + bend * pass.side);
    if (shownDistance(bent) > pass.distance) view.seen = bent;
    return view;
}
