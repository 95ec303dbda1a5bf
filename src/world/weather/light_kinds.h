// How a study of the album is lit. C++ and shaders read this file alike. The kinds without a name, up to 19,
// bring a sun of their own or only tell studies apart; 9 to 19 are the hours of a day.
#ifdef __cplusplus
#pragma once
#define LIGHT_KIND inline constexpr int
#else
#define LIGHT_KIND static const int
#endif

LIGHT_KIND AsInPlay = 0;
LIGHT_KIND GreyForm = 1;    // bare form, lit from the west
LIGHT_KIND BlackForm = 2;   // bare form under the light of play
LIGHT_KIND EastForm = 8;    // bare form, lit from the east
LIGHT_KIND HallAlone = 10;  // ... and on white

// Bare form has no haze, clouds and mist, and nothing that moves.
inline bool isBareForm(int kind) {
    return kind == GreyForm || kind == BlackForm || kind == EastForm || kind == HallAlone;
}
