// One line of text into one colour channel of a 32-bit picture.
#pragma once

#include <cstdint>

enum class TextFace { Sans, Serif };
enum class TextAlign { Left, Right };

struct TextFont {
    TextFace face = TextFace::Sans;
    int height = 16;   // pixels of the em square
    int weight = 400;  // 400 regular, 500 medium, 600 semibold, 700 bold
};

// Rows from the top; a pixel is 0x00RRGGBB.
struct TextPicture {
    std::uint32_t* pixels;
    int width, height;
};

struct TextBox {
    int left, top, right, bottom;  // pixels; right and bottom are outside
};

enum class TextChannel { Blue = 0, Green = 8, Red = 16 };  // the channel's shift inside a pixel

// True when a font of this kind is installed.
bool hasTextFont(TextFont font);

// Width in pixels of the whole line, never cut.
int textWidth(TextFont font, const char* utf8);

// Draws the line vertically centred in its box; a line wider than the box ends with an ellipsis.
// Ink is added to the channel's old content; the other channels stay as they are.
void drawText(TextPicture picture, TextFont font, const char* utf8, TextBox box, TextAlign align,
              TextChannel channel);
