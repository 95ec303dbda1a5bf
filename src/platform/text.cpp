/*
 * Lays out a line with Pango, lets Cairo draw it as 8-bit coverage, and blends that into one
 * channel of the caller's picture. Measuring and drawing share makeLayout and one context, so both
 * use the same font and metrics. Ink is clipped twice: the surface is as large as the box, and
 * addCoverage skips what lies outside the picture. The context is made on first use and kept until
 * the program ends.
 */
#include "platform/text.h"

#include <pango/pangocairo.h>

#include <algorithm>
#include <memory>

namespace {

// Layouts and fonts are counted GObjects, so a reference is given back; a font description is a
// plain structure with a free function of its own.
struct Unref {
    void operator()(void* object) const { g_object_unref(object); }
};
struct FreeFont {
    void operator()(PangoFontDescription* font) const { pango_font_description_free(font); }
};
using LayoutPointer = std::unique_ptr<PangoLayout, Unref>;
using FontPointer = std::unique_ptr<PangoFontDescription, FreeFont>;

// Grey edges and whole-pixel metrics, whatever the desktop prefers: the readout is one picture everywhere.
PangoContext* textContext() {
    static PangoContext* const context = [] {
        PangoContext* made = pango_font_map_create_context(pango_cairo_font_map_get_default());
        cairo_font_options_t* options = cairo_font_options_create();
        cairo_font_options_set_antialias(options, CAIRO_ANTIALIAS_GRAY);
        cairo_font_options_set_hint_style(options, CAIRO_HINT_STYLE_SLIGHT);
        cairo_font_options_set_hint_metrics(options, CAIRO_HINT_METRICS_ON);
        pango_cairo_context_set_font_options(made, options);
        pango_cairo_context_set_resolution(made, 96);
        cairo_font_options_destroy(options);
        return made;
    }();
    return context;
}

FontPointer describe(TextFont font) {
    FontPointer description(pango_font_description_new());
    const bool sans = font.face == TextFace::Sans;
    // Pango keeps the pointer instead of a copy, so the names must outlive the description, as
    // these literals do. The families are tried from left to right.
    pango_font_description_set_family_static(
        description.get(),
        sans ? "Open Sans,Noto Sans,DejaVu Sans,sans-serif" : "Noto Serif,DejaVu Serif,serif");
    pango_font_description_set_weight(description.get(), static_cast<PangoWeight>(font.weight));
    // An absolute size is in pixels, not points, so the resolution has no part in it. Pango counts
    // in 1024ths: a height of 16 is passed as 16384.
    pango_font_description_set_absolute_size(description.get(), font.height * PANGO_SCALE);
    return description;
}

LayoutPointer makeLayout(TextFont font, const char* utf8) {
    LayoutPointer layout(pango_layout_new(textContext()));
    const FontPointer description = describe(font);
    // The layout takes a copy, so the description may go at the end of this function.
    pango_layout_set_font_description(layout.get(), description.get());
    // A line break in the text does not begin a second line.
    pango_layout_set_single_paragraph_mode(layout.get(), TRUE);
    pango_layout_set_text(layout.get(), utf8, -1);
    return layout;
}

// Adds a picture of coverage to one channel, at (left, top) of the picture.
void addCoverage(TextPicture picture, cairo_surface_t* ink, int left, int top, TextChannel channel) {
    const unsigned char* rows = cairo_image_surface_get_data(ink);
    // Cairo may pad its rows, so they are stepped through by stride and not by width.
    const int pitch = cairo_image_surface_get_stride(ink), shift = static_cast<int>(channel);
    // The loops run in the ink's own coordinates. A left of -3 starts them at column 3; a left of
    // 90 in a picture 100 wide ends them at column 10. A box wholly outside leaves nothing to loop
    // over.
    const int firstX = std::max(-left, 0), firstY = std::max(-top, 0);
    const int endX = std::min(cairo_image_surface_get_width(ink), picture.width - left);
    const int endY = std::min(cairo_image_surface_get_height(ink), picture.height - top);
    for (int y = firstY; y < endY; ++y) {
        std::uint32_t* row = picture.pixels + static_cast<std::ptrdiff_t>(top + y) * picture.width + left;
        for (int x = firstX; x < endX; ++x) {
            const std::uint32_t coverage = rows[y * pitch + x];
            if (coverage == 0) continue;
            const std::uint32_t old = row[x] >> shift & 255;
            // Moves the old value towards 255 by the coverage, rounded: 100 with coverage 128
            // gives 100 + (155 * 128 + 127) / 255 = 178. Full coverage gives exactly 255, so the
            // sum never spills into the next channel.
            const std::uint32_t mixed = old + ((255 - old) * coverage + 127) / 255;
            row[x] = (row[x] & ~(255u << shift)) | mixed << shift;
        }
    }
}

}  // namespace

bool hasTextFont(TextFont font) {
    const FontPointer description = describe(font);
    const std::unique_ptr<PangoFont, Unref> found(pango_context_load_font(textContext(), description.get()));
    return found != nullptr;
}

int textWidth(TextFont font, const char* utf8) {
    int width = 0;
    // No width is set on this layout, so nothing is shortened.
    pango_layout_get_pixel_size(makeLayout(font, utf8).get(), &width, nullptr);
    return width;
}

void drawText(TextPicture picture, TextFont font, const char* utf8, TextBox box, TextAlign align,
              TextChannel channel) {
    const int width = box.right - box.left, height = box.bottom - box.top;
    if (!*utf8 || width <= 0 || height <= 0) return;
    const LayoutPointer layout = makeLayout(font, utf8);
    // Both the ellipsis and the alignment work against this width, which is in Pango's units.
    pango_layout_set_width(layout.get(), width * PANGO_SCALE);
    pango_layout_set_ellipsize(layout.get(), PANGO_ELLIPSIZE_END);
    pango_layout_set_alignment(layout.get(),
                               align == TextAlign::Right ? PANGO_ALIGN_RIGHT : PANGO_ALIGN_LEFT);
    PangoRectangle seen, line;
    pango_layout_get_pixel_extents(layout.get(), &seen, &line);

    cairo_surface_t* ink = cairo_image_surface_create(CAIRO_FORMAT_A8, width, height);
    cairo_t* pen = cairo_create(ink);
    cairo_move_to(pen, std::max(-seen.x, 0), (height - line.height) / 2);  // a J reaches out to the left
    pango_cairo_show_layout(pen, layout.get());
    cairo_destroy(pen);
    // Pending drawing must be in memory before addCoverage reads the bytes directly.
    cairo_surface_flush(ink);
    addCoverage(picture, ink, box.left, box.top, channel);
    cairo_surface_destroy(ink);
}
