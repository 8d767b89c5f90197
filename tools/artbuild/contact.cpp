#include "art.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <random>

#include <cairo.h>
#include <fmt/ostream.h>

namespace {

// A sprite on the contact sheet.
struct Entry {
    Sprite sprite;
    cairo_surface_t* picture;
};

// Paints one rectangle of the picture (sx, sy, sw, sh) into a rectangle of the contact sheet (x, y, width, height).
void PaintPart(
    cairo_t* cairo, const Entry& entry, double sx, double sy, double sw, double sh, double x, double y, double width, double height) {
    if (sw <= 0 || sh <= 0 || width <= 0 || height <= 0) return;
    cairo_save(cairo);
    cairo_rectangle(cairo, x, y, width, height);
    cairo_clip(cairo);
    cairo_translate(cairo, x, y);
    cairo_scale(cairo, width / sw, height / sh);
    cairo_surface_t* part =
        cairo_surface_create_for_rectangle(entry.picture, sx, sy, sw, sh);  // a slice takes no colour from its neighbours
    cairo_set_source_surface(cairo, part, 0, 0);
    cairo_pattern_set_filter(cairo_get_source(cairo), CAIRO_FILTER_GOOD);
    cairo_pattern_set_extend(cairo_get_source(cairo), CAIRO_EXTEND_PAD);
    cairo_paint(cairo);
    cairo_surface_destroy(part);
    cairo_restore(cairo);
}

// The sprite in a box of the given size; one with slices keeps its corners as they are.
void DrawSprite(cairo_t* cairo, const Entry& entry, double x, double y, double width, double height) {
    const Sprite& sprite = entry.sprite;
    const auto& slice = sprite.slice;
    const double zoomX = width / sprite.full.width, zoomY = height / sprite.full.height;
    if (std::all_of(slice.begin(), slice.end(), [](double side) { return side == 0; })) {
        PaintPart(cairo, entry, 0, 0, sprite.width, sprite.height, x + sprite.full.x * zoomX, y + sprite.full.y * zoomY,
            sprite.width / entry.sprite.scale * zoomX, sprite.height / entry.sprite.scale * zoomY);
        return;
    }
    const double zoom = std::min({1.0, width / (slice[0] + slice[2] + 1), height / (slice[1] + slice[3] + 1)});
    const double from[2][4] = {
        {0, slice[0], sprite.full.width - slice[2], sprite.full.width}, {0, slice[1], sprite.full.height - slice[3], sprite.full.height}};
    const double to[2][4] = {{0, std::round(slice[0] * zoom), std::round(width - slice[2] * zoom), std::round(width)},
        {0, std::round(slice[1] * zoom), std::round(height - slice[3] * zoom), std::round(height)}};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            PaintPart(cairo, entry, from[0][column] * entry.sprite.scale, from[1][row] * entry.sprite.scale,
                (from[0][column + 1] - from[0][column]) * entry.sprite.scale, (from[1][row + 1] - from[1][row]) * entry.sprite.scale,
                x + to[0][column], y + to[1][row], to[0][column + 1] - to[0][column], to[1][row + 1] - to[1][row]);
}

void SetColour(cairo_t* cairo, unsigned rgb) {
    cairo_set_source_rgb(cairo, (rgb >> 16 & 255) / 255.0, (rgb >> 8 & 255) / 255.0, (rgb & 255) / 255.0);
}

void DrawLabel(cairo_t* cairo, const std::string& text, double x, double y, double width, double size) {
    cairo_text_extents_t extents;
    cairo_set_font_size(cairo, size);
    cairo_text_extents(cairo, text.c_str(), &extents);
    if (extents.width > width) cairo_set_font_size(cairo, size * width / extents.width);
    SetColour(cairo, 0x4a2f2a);
    cairo_move_to(cairo, x, y);
    cairo_show_text(cairo, text.c_str());
}

}  // namespace

void WriteContactSheet(const fs::path& out, const std::vector<std::string>& atlases, ContactSheet kind, const fs::path& file) {
    const bool silhouettes = kind != ContactSheet::names;
    std::vector<Entry> entries;
    double largest = 48;
    for (const std::string& name : atlases) {
        const std::string atlas = name.substr(0, name.find('/')), beginning = name.substr(std::min(name.size(), atlas.size() + 1));
        for (Sprite& sprite : ReadAtlas(out, atlas)) {
            if (!sprite.name.starts_with(beginning)) continue;
            largest = std::max({largest, sprite.full.width, sprite.full.height});
            // The pixels keep their address when the sprite is moved below.
            auto* const data = reinterpret_cast<unsigned char*>(sprite.pixels.data());
            cairo_surface_t* const picture =
                cairo_image_surface_create_for_data(data, CAIRO_FORMAT_ARGB32, sprite.width, sprite.height, sprite.width * 4);
            entries.push_back({std::move(sprite), picture});
        }
    }
    std::stable_sort(entries.begin(), entries.end(), [](const Entry& a, const Entry& b) { return a.sprite.name < b.sprite.name; });
    const bool quiz = kind == ContactSheet::shuffledSilhouettes;
    if (quiz) std::shuffle(entries.begin(), entries.end(), std::mt19937(std::random_device()()));

    const double cell = silhouettes ? 48 : std::clamp(largest, 96.0, 200.0), gap = 12, text = silhouettes ? 14 : 20;
    const double cellWidth = (quiz ? 1 : 2) * cell + (quiz ? 2 : 3) * gap, cellHeight = cell + text + 2 * gap;
    const int columns = std::clamp(int(std::ceil(std::sqrt(double(entries.size()) * cellHeight / cellWidth))), 1, 12);
    const int rows = (int(entries.size()) + columns - 1) / columns;
    const int width = int(columns * cellWidth), height = int(rows * cellHeight);

    std::vector<uint32_t> pixels(size_t(width) * size_t(height));
    cairo_surface_t* sheet =
        cairo_image_surface_create_for_data(reinterpret_cast<unsigned char*>(pixels.data()), CAIRO_FORMAT_ARGB32, width, height, width * 4);
    cairo_t* cairo = cairo_create(sheet);
    SetColour(cairo, 0xfff6e3);
    cairo_paint(cairo);
    cairo_select_font_face(cairo, "Dosis", CAIRO_FONT_SLANT_NORMAL, CAIRO_FONT_WEIGHT_BOLD);
    for (size_t i = 0; i < entries.size(); ++i) {
        const Entry& entry = entries[i];
        const double x = double(i % size_t(columns)) * cellWidth, y = double(i / size_t(columns)) * cellHeight;
        const double right = x + gap + (quiz ? 0 : gap + cell);
        SetColour(cairo, silhouettes ? 0xf3dfbd : 0x352a57);
        cairo_rectangle(cairo, right - gap / 2, y + gap / 2, cell + gap, cell + gap);
        cairo_fill(cairo);
        const double fit = std::min(cell / entry.sprite.full.width, cell / entry.sprite.full.height),
                     zoom = silhouettes ? fit : std::min(1.0, fit);
        const double w = entry.sprite.full.width * zoom, h = entry.sprite.full.height * zoom;
        if (!quiz) DrawSprite(cairo, entry, std::round(x + gap + (cell - w) / 2), std::round(y + gap + (cell - h) / 2), w, h);
        const bool sliced = std::any_of(entry.sprite.slice.begin(), entry.sprite.slice.end(), [](double side) { return side != 0; });
        if (silhouettes) {
            cairo_push_group(cairo);
            DrawSprite(cairo, entry, right + (cell - w) / 2, y + gap + (cell - h) / 2, w, h);
            cairo_pattern_t* shape = cairo_pop_group(cairo);
            SetColour(cairo, 0);
            cairo_mask(cairo, shape);
            cairo_pattern_destroy(shape);
        } else if (sliced) {
            const auto& slice = entry.sprite.slice;
            DrawSprite(
                cairo, entry, right, y + gap, slice[0] + slice[2] > 0 ? cell : w, slice[1] + slice[3] > 0 ? std::round(cell * 0.75) : h);
        } else {
            DrawSprite(cairo, entry, right + (cell - w) / 2, y + gap + (cell - h) / 2, w, h);
        }
        DrawLabel(cairo, quiz ? std::to_string(i + 1) : entry.sprite.name, x + gap, y + cell + 1.5 * gap + text, cellWidth - 2 * gap, text);
    }
    if (quiz) {
        std::ofstream key(fs::path(file).replace_extension(".key"));
        for (size_t i = 0; i < entries.size(); ++i) fmt::print(key, "{} {}\n", i + 1, entries[i].sprite.name);
    }
    cairo_destroy(cairo);
    cairo_surface_finish(sheet);
    cairo_surface_destroy(sheet);
    for (const Entry& entry : entries) cairo_surface_destroy(entry.picture);
    WritePng(file, width, height, pixels.data());
}
