// Draws the land from above, with shaded hills, water and the names of the places; north (+z) is up.
//
//     land_map FILE.png [x z kilometres pixels]
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <string>
#include <vector>

#include "foundation/parallel.h"
#include "foundation/seed.h"
#include "foundation/shaping.h"
#include "foundation/vector.h"
#include "platform/picture.h"
#include "platform/text.h"
#include "world/layout/reed_bend.h"
#include "world/layout/sites.h"
#include "world/rock/rock_body.h"
#include "world/surface/surface.h"
#include "world/surface/water_distance.h"
#include "world/terrain/height_field.h"

namespace {

struct MapFrame {
    double centreX, centreZ, metresPerPixel;
    int pixels;

    double x(int column) const { return centreX + (column + 0.5 - pixels / 2.0) * metresPerPixel; }
    // Row 0 is the northern edge, so z falls as the row grows. The half aims at the middle of a
    // pixel: with 8 m a pixel and 2000 pixels around 0, row 0 lies at z = 999.5 * 8 = 7996.
    double z(int row) const { return centreZ - (row + 0.5 - pixels / 2.0) * metresPerPixel; }
    int column(double x) const { return static_cast<int>((x - centreX) / metresPerPixel + pixels / 2.0); }
    int row(double z) const { return static_cast<int>((centreZ - z) / metresPerPixel + pixels / 2.0); }
};

struct Colour {
    double red, green, blue;

    friend Colour operator+(Colour a, Colour b) {
        return {a.red + b.red, a.green + b.green, a.blue + b.blue};
    }
    friend Colour operator*(Colour a, double s) { return {a.red * s, a.green * s, a.blue * s}; }
};
Colour mix(Colour a, Colour b, double t) { return a * (1 - t) + b * t; }

// A square of values with a border that repeats its edge.
struct Field {
    // Has to be declared before the values, whose number is worked out from it.
    int size;
    std::vector<float> values =
        std::vector<float>(static_cast<std::size_t>(size) * static_cast<std::size_t>(size));

    float& at(int row, int column) {
        const auto inside = [&](int i) { return static_cast<std::size_t>(std::clamp(i, 0, size - 1)); };
        return values[inside(row) * static_cast<std::size_t>(size) + inside(column)];
    }
};

template <typename Row>
void forEachRow(int rows, Row row) {
    inParallel(rows, [&](int first, int last) {
        for (int r = first; r < last; ++r) row(r);
    });
}

// The mean height around each pixel, for what lies high or low among its neighbours.
Field blurred(Field field, int radius) {
    // A mean taken twice weighs near pixels more than far ones, which softens the square shape of
    // the window. Each pass writes to a new field, because the sliding sum still needs the old
    // values behind it.
    for (int pass = 0; pass < 4; ++pass) {  // twice along the columns, twice along the rows
        Field out{field.size};
        forEachRow(field.size, [&](int line) {
            const auto value = [&](int i) { return pass % 2 == 0 ? field.at(line, i) : field.at(i, line); };
            double sum = 0;
            for (int i = -radius; i <= radius; ++i) sum += value(i);
            for (int i = 0; i < field.size; ++i) {
                (pass % 2 == 0 ? out.at(line, i) : out.at(i, line)) =
                    static_cast<float>(sum / (2 * radius + 1));
                // The sum slides along the line: with radius 1 it holds pixels -1 to 1 for i = 0,
                // then takes in 2 and drops -1. The work for a pixel thus does not grow with the
                // radius.
                sum += value(i + radius + 1) - value(i - radius);
            }
        });
        field = std::move(out);
    }
    return field;
}

// Meadow, straw, heath, bare rock and snow by height; steep ground is rock everywhere.
Colour groundColour(double height, double steepness) {
    struct Belt {
        double height;
        Colour colour;
    };
    static constexpr Belt belts[] = {{60, {0.46, 0.53, 0.37}},   {350, {0.61, 0.64, 0.45}},
                                     {800, {0.79, 0.74, 0.56}},  {1300, {0.76, 0.65, 0.50}},
                                     {1900, {0.70, 0.64, 0.59}}, {2300, {0.96, 0.96, 0.97}}};
    constexpr Colour rock{0.62, 0.54, 0.45};
    Colour colour = belts[0].colour;
    // Each blend is complete at its belt's own height. At 575 m the first step is done, the second
    // is halfway between 350 and 800, and the later ones have not begun.
    for (std::size_t i = 1; i < std::size(belts); ++i)
        colour = mix(colour, belts[i].colour, smoothStep(belts[i - 1].height, belts[i].height, height));
    // The steepness is rise over run: rock sets in at 0.7, about 35 degrees, and is strongest at
    // 1.6, about 58 degrees, where a quarter of the belt's colour remains.
    return mix(colour, rock, 0.75 * smoothStep(0.7, 1.6, steepness));
}

void drawLand(const MapFrame& frame, std::vector<Colour>& picture) {
    Field heights{frame.pixels};
    // The heights are finished for the whole map before the colours start, because slopes and the
    // blur read neighbouring rows.
    forEachRow(frame.pixels, [&](int row) {
        for (int column = 0; column < frame.pixels; ++column) {
            const Vec3 point{frame.x(column), 0, frame.z(row)};
            heights.at(row, column) =
                static_cast<float>(insideFoldFootprint(point) ? groundHeightAt(point)
                                                              : terrainHeightWeathered(point.x, point.z));
        }
    });
    // About 160 m to each side at whatever scale: 21 pixels at 8 m a pixel. The added 1 keeps a
    // window around the pixel even when one pixel covers more than 160 m.
    const Field around = blurred(heights, static_cast<int>(160 / frame.metresPerPixel) + 1);

    forEachRow(frame.pixels, [&](int row) {
        for (int column = 0; column < frame.pixels; ++column) {
            const double height = heights.at(row, column);
            const double east =
                (heights.at(row, column + 1) - heights.at(row, column - 1)) / (2 * frame.metresPerPixel);
            // The row above lies to the north, so it comes first here, while in the line for east
            // the higher column does.
            const double north =
                (heights.at(row - 1, column) - heights.at(row + 1, column)) / (2 * frame.metresPerPixel);
            const Vec3 normal = normalize3({-east, 1, -north});
            // The sun stands in the north-west, at the upper left of the map, so slopes that face
            // that way lighten and those turned from it darken.
            const double sun = smoothstep01(0.18 + 0.82 * dot(normal, normalize3({-1, 1.5, 1})));
            const double open = std::clamp(
                (height - around.values[static_cast<std::size_t>(row * frame.pixels + column)]) / 260, -0.5,
                0.4);

            Colour colour = groundColour(height, std::sqrt(east * east + north * north));
            const double water = waterSignedDistance({frame.x(column), height, frame.z(row)});
            // The distance is negative in water. The shoreline itself gives 0.5, and the colour
            // changes over the width of one pixel, from none half a pixel out on land to full half
            // a pixel into the water.
            colour = mix(colour, {0.13, 0.36, 0.38}, smoothstep01(0.5 - water / frame.metresPerPixel));
            const Colour light = mix({0.40, 0.43, 0.55}, {1.16, 1.11, 0.97}, sun);
            colour = {colour.red * light.red, colour.green * light.green, colour.blue * light.blue};
            // The factor runs from 1 - 0.45 * 0.5 = 0.775 in deep valleys to 1 + 0.45 * 0.4 = 1.18
            // on high ridges.
            picture[static_cast<std::size_t>(row * frame.pixels + column)] = colour * (1 + 0.45 * open);
        }
    });
}

using Ink = std::vector<std::uint32_t>;  // letters and lines, in the blue channel

void writeText(const MapFrame& frame, Ink& ink, const char* text, TextBox box) {
    drawText({ink.data(), frame.pixels, frame.pixels}, {TextFace::Serif, frame.pixels / 64, 600}, text, box,
             TextAlign::Left, TextChannel::Blue);
}

// A red dot and a name for each place.
void drawPlaces(const MapFrame& frame, std::vector<Colour>& picture, Ink& ink) {
    const int size = frame.pixels / 64;
    const auto name = [&](const char* text, double x, double z) {
        const int column = frame.column(x), row = frame.row(z);
        if (column < 0 || row < 0 || column >= frame.pixels || row >= frame.pixels) return;
        for (int dy = -size; dy <= size; ++dy)
            for (int dx = -size; dx <= size; ++dx) {
                const int at = (row + dy) * frame.pixels + column + dx;
                // A disc with a radius of size / 4, which is 7.75 pixels at a size of 31. The
                // index is tested because a dot near the top or bottom edge reaches beyond the
                // picture.
                if (16 * (dx * dx + dy * dy) < size * size && at >= 0 && at < frame.pixels * frame.pixels)
                    picture[static_cast<std::size_t>(at)] = {0.85, 0.22, 0.10};
            }
        writeText(frame, ink, text, {column + size / 2, row - size, column + 12 * size, row + size});
    };
    if (isAuthoredWorld()) {
        for (const SiteAnchor& site : SiteAnchorTable) name(site.name, site.position.x, site.position.z);
        name("Reed Bend", GhatOrigin.x, GhatOrigin.z);
    }
    name("Summit", 136, 512);
}

// A line of up to half the map's width, with its length.
void drawScale(const MapFrame& frame, Ink& ink) {
    const int size = frame.pixels / 64;
    for (const int metres : {5000, 2000, 1000, 500, 200, 100}) {
        const int length = static_cast<int>(metres / frame.metresPerPixel);
        // The lengths go from long to short, and the first that fits is drawn and ends the loop:
        // at 8 m a pixel, 5 km takes 625 of the 1000 pixels allowed. On a map less than 200 m wide
        // none fits, and no scale is drawn.
        if (length > frame.pixels / 2) continue;
        const int left = size, bottom = frame.pixels - size;
        for (int row = bottom - std::max(size / 8, 1); row < bottom; ++row)
            std::fill_n(ink.begin() + row * frame.pixels + left, length, 255);
        const std::string label =
            metres < 1000 ? std::to_string(metres) + " m" : std::to_string(metres / 1000) + " km";
        return writeText(frame, ink, label.c_str(),
                         {left, bottom - 2 * size, left + 6 * size, bottom - size / 4});
    }
}

// Dark, with a light rim.
void applyInk(const MapFrame& frame, const Ink& ink, std::vector<Colour>& picture) {
    const auto inkAt = [&](int at) {
        return at >= 0 && at < static_cast<int>(ink.size())
                   ? static_cast<double>(ink[static_cast<std::size_t>(at)] & 255) / 255
                   : 0;
    };
    for (int at = 0; at < static_cast<int>(ink.size()); ++at) {
        double rim = 0;
        // The strongest ink within two pixels makes the rim. It is laid down before the dark ink,
        // so a letter covers its own rim and the light shows just around it.
        for (int dy = -2; dy <= 2; ++dy)
            for (int dx = -2; dx <= 2; ++dx) rim = std::max(rim, inkAt(at + dy * frame.pixels + dx));
        Colour& colour = picture[static_cast<std::size_t>(at)];
        colour = mix(mix(colour, {0.97, 0.94, 0.86}, 0.8 * rim), {0.12, 0.09, 0.07}, inkAt(at));
    }
}

void writePicture(const char* path, int size, const std::vector<Colour>& picture) {
    std::vector<std::uint32_t> pixels(picture.size());
    for (std::size_t i = 0; i < picture.size(); ++i) {
        // Sunlit snow comes out above 1, so the value is clamped, or it would spill into the next
        // channel. The added 0.5 rounds to the nearest step.
        const auto byte = [](double value) {
            return static_cast<std::uint32_t>(255 * std::clamp(value, 0.0, 1.0) + 0.5);
        };
        pixels[i] =
            0xFF000000 | byte(picture[i].red) << 16 | byte(picture[i].green) << 8 | byte(picture[i].blue);
    }
    PngWriter writer(path, size, size);
    writer.writeRows(pixels.data(), static_cast<std::size_t>(size) * 4, size);
    writer.finish();
}

}  // namespace

// The try block spans the whole body, so an exception from drawing or writing ends in a message
// and exit code 1. Reaching the end of main returns 0.
int main(int count, char** arguments) try {
    if (count != 2 && count != 6) {
        std::puts("land_map FILE.png [x z kilometres pixels]");
        return 1;
    }
    MapFrame frame{0, 0, 8, 2000};  // 16 km around the origin
    if (count == 6) {
        // The pixels are read first because the scale divides by them: 4 km over 1000 pixels gives
        // 4 m a pixel.
        frame.pixels = std::atoi(arguments[5]);
        frame = {std::atof(arguments[2]), std::atof(arguments[3]),
                 1000 * std::atof(arguments[4]) / frame.pixels, frame.pixels};
    }
    std::vector<Colour> picture(static_cast<std::size_t>(frame.pixels) *
                                static_cast<std::size_t>(frame.pixels));
    drawLand(frame, picture);
    // The ink starts empty and is kept apart from the picture until applyInk, which can find the
    // rims only when names and scale are both in it.
    Ink ink(picture.size());
    drawPlaces(frame, picture, ink);
    drawScale(frame, ink);
    applyInk(frame, ink, picture);
    writePicture(arguments[1], frame.pixels, picture);
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}
