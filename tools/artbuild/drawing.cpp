#include "art.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <fstream>
#include <set>
#include <sstream>

#include <cairo.h>
#include <fmt/format.h>
#include <librsvg/rsvg.h>
#include <pugixml.hpp>

namespace {

// An SVG file with drawings. Errors name the file and the line.
struct Source {
    std::string file;
    std::string text;
    pugi::xml_document xml;

    std::string FileAndLine(ptrdiff_t offset) const {
        const auto end = text.begin() + std::clamp<ptrdiff_t>(offset, 0, std::ssize(text));
        return fmt::format("{}:{}", file, 1 + std::count(text.begin(), end, '\n'));
    }
    std::string FileAndLine(pugi::xml_node node) const { return FileAndLine(node.offset_debug()); }
    [[noreturn]] void Fail(pugi::xml_node node, const std::string& what) const { throw ArtError(FileAndLine(node) + ": " + what); }
};

std::vector<double> Numbers(const Source& source, pugi::xml_node node, const char* attribute, size_t count) {
    std::string text = node.attribute(attribute).value();
    std::replace(text.begin(), text.end(), ',', ' ');
    std::istringstream stream(text);
    std::vector<double> numbers;
    for (double number; stream >> number;) numbers.push_back(number);
    if (numbers.size() != count || !stream.eof())
        source.Fail(node, fmt::format("{}=\"{}\" needs {} numbers", attribute, node.attribute(attribute).value(), count));
    return numbers;
}

std::unique_ptr<Source> Parse(std::string file, std::string text) {
    auto source = std::make_unique<Source>();
    source->file = std::move(file);
    source->text = std::move(text);
    const auto result = source->xml.load_buffer(source->text.data(), source->text.size());
    if (!result) throw ArtError(source->FileAndLine(result.offset) + ": " + result.description());
    if (std::strcmp(source->xml.document_element().name(), "svg") != 0) source->Fail(source->xml.document_element(), "not an SVG");
    return source;
}

// Fails for references to ids that are not there, and for a filter that librsvg doesn't know: it would leave such parts out without an
// error.
void CheckReferences(const Source& source) {
    struct Walker : pugi::xml_tree_walker {
        std::set<std::string> ids;
        std::vector<std::pair<std::string, pugi::xml_node>> used;  // the ids that are referred to, each with the node that does so
        pugi::xml_node unsupportedNode;
        bool for_each(pugi::xml_node& node) override {
            if (!std::strcmp(node.name(), "feDropShadow")) unsupportedNode = node;
            for (auto attribute : node.attributes()) {
                const std::string name = attribute.name(), value = attribute.value();
                if (name == "id") ids.insert(value);
                if ((name == "href" || name == "xlink:href") && value.starts_with('#')) used.emplace_back(value.substr(1), node);
                for (size_t at = value.find("url(#"); at != value.npos; at = value.find("url(#", at + 1))
                    used.emplace_back(value.substr(at + 5, value.find(')', at) - at - 5), node);
            }
            return true;
        }
    } walker;
    auto root = source.xml.document_element();
    root.traverse(walker);
    if (walker.unsupportedNode) source.Fail(walker.unsupportedNode, "feDropShadow is not drawn; use blur, offset and merge");
    for (const auto& [id, node] : walker.used)
        if (!walker.ids.contains(id)) source.Fail(node, fmt::format("there is no \"{}\" to refer to", id));
}

// Copies only what is needed to draw the last element of `path`: that element, its parents, and shared definitions such as gradients.
void CopyOnlyPath(pugi::xml_node from, pugi::xml_node to, const std::vector<pugi::xml_node>& path, size_t depth) {
    static const std::set<std::string_view> shared = {
        "defs", "style", "linearGradient", "radialGradient", "filter", "clipPath", "mask", "pattern", "symbol"};
    for (auto child : from.children()) {
        if (child == path[depth]) {
            if (depth + 1 == path.size()) {
                to.append_copy(child);
            } else {
                auto copy = to.append_child(child.name());
                for (auto attribute : child.attributes()) copy.append_copy(attribute);
                CopyOnlyPath(child, copy, path, depth + 1);
            }
        } else if (shared.contains(child.name())) {
            to.append_copy(child);
        }
    }
}

struct Picture {
    int width = 0, height = 0;
    std::vector<uint32_t> pixels;
};

using Handle = std::unique_ptr<RsvgHandle, decltype(&g_object_unref)>;

Handle Load(pugi::xml_document& xml, const Box& area, double scale, const std::string& origin) {
    auto root = xml.document_element();
    const auto set = [&](const char* name, const std::string& value) {
        root.remove_attribute(name);
        root.append_attribute(name) = value.c_str();
    };
    set("viewBox", fmt::format("{} {} {} {}", area.x, area.y, area.width, area.height));
    set("width", fmt::format("{}", area.width * scale));
    set("height", fmt::format("{}", area.height * scale));
    set("preserveAspectRatio", "none");
    std::ostringstream text;
    xml.save(text, "", pugi::format_raw);
    const std::string data = text.str();
    GError* error = nullptr;
    Handle handle(rsvg_handle_new_from_data(reinterpret_cast<const guint8*>(data.data()), data.size(), &error), g_object_unref);
    if (!handle) {
        const std::string message = error->message;
        g_error_free(error);
        throw ArtError(origin + ": " + message);
    }
    return handle;
}

Picture Draw(pugi::xml_document& xml, const Box& area, double scale, const std::string& origin) {
    const Handle handle = Load(xml, area, scale, origin);
    Picture picture;
    picture.width = std::max(1, int(std::ceil(area.width * scale - 1e-6)));
    picture.height = std::max(1, int(std::ceil(area.height * scale - 1e-6)));
    picture.pixels.resize(size_t(picture.width) * picture.height);
    cairo_surface_t* surface = cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(picture.pixels.data()), CAIRO_FORMAT_ARGB32, picture.width, picture.height, picture.width * 4);
    cairo_t* cairo = cairo_create(surface);
    const RsvgRectangle viewport{0, 0, area.width * scale, area.height * scale};
    GError* error = nullptr;
    const bool drawn = rsvg_handle_render_document(handle.get(), cairo, &viewport, &error);
    const cairo_status_t status = cairo_status(cairo);
    cairo_destroy(cairo);
    cairo_surface_finish(surface);
    cairo_surface_destroy(surface);
    if (!drawn) {
        const std::string message = error ? error->message : "cannot be drawn";
        g_clear_error(&error);
        throw ArtError(origin + ": " + message);
    }
    if (status != CAIRO_STATUS_SUCCESS) throw ArtError(origin + ": " + cairo_status_to_string(status));
    return picture;
}

// The box around the visible pixels of a picture.
struct Edges {
    int left, top, right, bottom;  // right and bottom are just outside
    bool Empty() const { return right <= left; }
};

Edges DrawnPart(const Picture& picture) {
    Edges edges{picture.width, picture.height, 0, 0};
    for (int y = 0; y < picture.height; ++y) {
        const uint32_t* row = &picture.pixels[size_t(y) * picture.width];
        // An alpha below 2 of 255 cannot be seen, but would keep the whole border of a blurred shadow.
        const auto seen = [&](int x) { return (row[x] >> 24) >= 2; };
        int left = 0, right = picture.width;
        while (left < right && !seen(left)) ++left;
        if (left == right) continue;
        while (!seen(right - 1)) --right;
        edges.left = std::min(edges.left, left);
        edges.right = std::max(edges.right, right);
        edges.top = std::min(edges.top, y);
        edges.bottom = y + 1;
    }
    return edges;
}

void CopyPixels(Sprite& sprite, const Picture& picture, const Edges& edges) {
    sprite.width = edges.right - edges.left;
    sprite.height = edges.bottom - edges.top;
    sprite.pixels.resize(size_t(sprite.width) * sprite.height);
    for (int y = 0; y < sprite.height; ++y)
        std::copy_n(
            &picture.pixels[size_t(y + edges.top) * picture.width + edges.left], sprite.width, &sprite.pixels[size_t(y) * sprite.width]);
}

// The short fibres that one sees in coloured paper: how much brighter or darker each point of a square is than the colour, in thousandths.
// The square repeats after 240 units, so that strips which follow each other every 720 show no seam.
struct Paper {
    static constexpr int kSize = 240;  // the square's side, in units
    std::array<float, size_t(kSize) * kSize> grain{};

    Paper() {  // draws the fibres, which are the same in every run
        uint32_t seed = 0x1a3f;
        const auto chance = [&](double from, double to) {
            seed = seed * 1664525u + 1013904223u;
            return from + (to - from) * double(seed >> 8) / double(1u << 24);
        };
        for (int i = 0; i < 130; ++i) {
            const double length = chance(4, 17), strength = i % 3 ? chance(-75, -30) : chance(40, 90);
            double x = chance(0, kSize), y = chance(0, kSize), way = chance(0, 6.283);
            const double bend = chance(-0.11, 0.11);
            for (double gone = 0; gone < length; gone += 0.5, way += bend / 2) {
                const double end = std::min({1.0, (gone + 1) / 3, (length - gone) / 3});
                Touch(x += std::cos(way) / 2, y += std::sin(way) / 2, strength * end);
            }
        }
    }

    float At(int x, int y) const { return grain[size_t(y % kSize) * kSize + size_t(x % kSize)]; }

private:
    void Touch(double x, double y, double strength) {  // draws one point of a fibre
        const double left = std::floor(x), top = std::floor(y);
        for (int i = 0; i < 4; ++i) {
            const double wide = i & 1 ? x - left : left + 1 - x, high = i & 2 ? y - top : top + 1 - y;
            const int column = (int(left) + (i & 1) + 2 * kSize) % kSize, row = (int(top) + (i >> 1) + 2 * kSize) % kSize;
            float& at = grain[size_t(row) * kSize + size_t(column)];
            const auto value = float(strength * wide * high * 1.4);
            if (std::abs(value) > std::abs(at)) at = value;
        }
    }
};

// Gives the opaque parts of a picture the fibres of paper. Shadows, light and haze stay smooth.
void AddPaperGrain(Picture& picture, double scale, double strength) {
    static const Paper paper;
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            uint32_t& pixel = picture.pixels[size_t(y) * size_t(picture.width) + size_t(x)];
            const uint32_t alpha = pixel >> 24;
            const double more = paper.At(int(x / scale), int(y / scale)) * strength / 1000;
            if (alpha < 250 || more == 0) continue;
            const auto channel = [&](int shift) {
                return uint32_t(std::clamp(std::lround((pixel >> shift & 255) * (1 + more)), 0L, long(alpha))) << shift;
            };
            pixel = alpha << 24 | channel(16) | channel(8) | channel(0);
        }
}

// Everything about one sprite that its SVG says, apart from the drawing.
struct SpriteInfo {
    std::shared_ptr<const Source> source;
    std::vector<pugi::xml_node> path;  // from below the root to the sprite's group; empty: the whole SVG
    std::string name;
    double scale = 1;
    Box canvas;                            // the viewBox of the SVG
    double cellWidth = 0, cellHeight = 0;  // the size of each sprite if the SVG shows them in a grid; 0: there is no grid
};

// The edge of what the group draws, with room for a shadow. Measured without the effects that need pictures as large as
// the whole sheet, for these would take nearly all the time.
Box FindDrawnArea(const pugi::xml_document& xml, const SpriteInfo& order, const std::string& origin) {
    // Removes filters, masks and opacities from the SVG.
    struct EffectRemover : pugi::xml_tree_walker {
        bool for_each(pugi::xml_node& node) override {
            for (const char* effect : {"filter", "mask", "opacity"}) node.remove_attribute(effect);
            return true;
        }
    } plain;
    pugi::xml_document copy;
    copy.reset(xml);
    copy.traverse(plain);
    const Handle handle = Load(copy, order.canvas, 1, origin);
    const RsvgRectangle viewport{0, 0, order.canvas.width, order.canvas.height};
    RsvgRectangle ink{}, logical{};
    GError* error = nullptr;
    if (!rsvg_handle_get_geometry_for_layer(handle.get(), nullptr, &viewport, &ink, &logical, &error)) {
        const std::string message = error ? error->message : "has no shape";
        g_clear_error(&error);
        throw ArtError(origin + ": " + message);
    }
    if (ink.width <= 0 || ink.height <= 0) throw ArtError(fmt::format("{}: sprite \"{}\" draws nothing", origin, order.name));
    const double step = std::max(1.0, 1 / order.scale);  // whole pixels keep edges sharp
    const double margin = 24 * step;
    const double left = std::floor((ink.x + order.canvas.x - margin) / step) * step;
    const double top = std::floor((ink.y + order.canvas.y - margin) / step) * step;
    return {left, top, std::ceil((ink.width + 2 * margin) / step + 1) * step, std::ceil((ink.height + 2 * margin) / step + 1) * step};
}

// Fails if a drawing stands out of its cell, where it would be cut off. Only the faint end of a shadow may. The picture has half the size,
// with a border of 8 units around the cell.
void CheckCell(const Picture& picture, const Sprite& sprite) {
    for (int y = 0; y < picture.height; ++y)
        for (int x = 0; x < picture.width; ++x) {
            const bool inside = x >= 4 && y >= 4 && x < picture.width - 4 && y < picture.height - 4;
            if (!inside && (picture.pixels[size_t(y) * picture.width + x] >> 24) > 80)
                throw ArtError(fmt::format("{}: sprite \"{}\" stands out of its cell on the {}", sprite.origin, sprite.name,
                    x < 4                    ? "left"
                    : x >= picture.width - 4 ? "right"
                    : y < 4                  ? "top"
                                             : "bottom"));
        }
}

Sprite DrawSprite(const SpriteInfo& order) {
    const auto root = order.source->xml.document_element();
    const auto node = order.path.empty() ? root : order.path.back();
    Sprite sprite;
    sprite.name = order.name;
    sprite.origin = order.source->FileAndLine(node);
    sprite.scale = order.scale;
    if (node.attribute("data-slice")) {
        const auto slice = Numbers(*order.source, node, "data-slice", 4);
        std::copy(slice.begin(), slice.end(), sprite.slice.begin());
    }

    pugi::xml_document xml;
    Box area = order.canvas;
    if (order.path.empty()) {
        xml.append_copy(root);
    } else {
        auto copy = xml.append_child("svg");
        for (auto attribute : root.attributes()) copy.append_copy(attribute);
        CopyOnlyPath(root, copy, order.path, 0);
        area = FindDrawnArea(xml, order, sprite.origin);
        if (order.cellWidth > 0) {
            const double column = std::floor((area.x + area.width / 2 - order.canvas.x) / order.cellWidth);
            const double row = std::floor((area.y + area.height / 2 - order.canvas.y) / order.cellHeight);
            area = {order.canvas.x + column * order.cellWidth, order.canvas.y + row * order.cellHeight, order.cellWidth, order.cellHeight};
        }
    }

    const bool keepsSize = order.path.empty() || order.cellWidth > 0;
    if (order.cellWidth > 0) CheckCell(Draw(xml, {area.x - 8, area.y - 8, area.width + 16, area.height + 16}, 0.5, sprite.origin), sprite);
    Picture picture = Draw(xml, area, order.scale, sprite.origin);
    Edges edges = DrawnPart(picture);
    // Draws again with more room while something touches the border: a wide shadow may reach further than expected.
    for (int tries = 0; !keepsSize && tries < 4 && !edges.Empty() &&
                        (edges.left == 0 || edges.top == 0 || edges.right == picture.width || edges.bottom == picture.height);
         ++tries) {
        const double more = 64 * std::max(1.0, 1 / order.scale);
        area = {area.x - more, area.y - more, area.width + 2 * more, area.height + 2 * more};
        picture = Draw(xml, area, order.scale, sprite.origin);
        edges = DrawnPart(picture);
    }
    if (edges.Empty()) throw ArtError(fmt::format("{}: sprite \"{}\" draws nothing", sprite.origin, sprite.name));

    const bool sliced = std::any_of(sprite.slice.begin(), sprite.slice.end(), [](double side) { return side != 0; });
    if (keepsSize) {
        // A sprite with slices keeps its empty border, since the slices are measured from there.
        if (sliced) edges = {0, 0, picture.width, picture.height};
        sprite.full = {edges.left / order.scale, edges.top / order.scale, area.width, area.height};
    } else {
        sprite.full = {0, 0, (edges.right - edges.left) / order.scale, (edges.bottom - edges.top) / order.scale};
        area.x += edges.left / order.scale;
        area.y += edges.top / order.scale;
    }
    if (sprite.slice[0] + sprite.slice[2] > sprite.full.width || sprite.slice[1] + sprite.slice[3] > sprite.full.height)
        throw ArtError(fmt::format("{}: the slices of \"{}\" are larger than the sprite", sprite.origin, sprite.name));
    const auto paper = node.attribute("data-paper") ? node : root;
    if (paper.attribute("data-paper")) AddPaperGrain(picture, order.scale, Numbers(*order.source, paper, "data-paper", 1)[0]);
    CopyPixels(sprite, picture, edges);

    sprite.pivotX = sprite.full.width / 2;
    sprite.pivotY = sprite.full.height / 2;
    if (node.attribute("data-pivot")) {
        const auto pivot = Numbers(*order.source, node, "data-pivot", 2);
        sprite.pivotX = pivot[0] - area.x;
        sprite.pivotY = pivot[1] - area.y;
    }
    return sprite;
}

// Makes a second sprite, "chalk/<name>", that looks like a chalk drawing: white where the sprite has ink lines, faint between them.
Sprite MakeChalkSprite(Sprite sprite) {
    constexpr double inkRed = 0x2b, inkGreen = 0x24, inkBlue = 0x47;
    for (int y = 0; y < sprite.height; ++y)
        for (int x = 0; x < sprite.width; ++x) {
            uint32_t& pixel = sprite.pixels[size_t(y) * size_t(sprite.width) + size_t(x)];
            const double alpha = pixel >> 24;
            const auto channel = [&](int shift) { return alpha > 0 ? (pixel >> shift & 255) * 255 / alpha : 0; };
            const double away = std::hypot(channel(16) - inkRed, channel(8) - inkGreen, channel(0) - inkBlue);
            const double solid = std::clamp((alpha - 120) / 100, 0.0, 1.0);  // 0 for faint pixels, such as shadows: no chalk is drawn there
            const double line = std::clamp(1.5 - away / 40, 0.0, 1.0);
            uint32_t grain = uint32_t(x) * 0x9e3779b1u ^ uint32_t(y) * 0x85ebca77u;
            grain = (grain ^ grain >> 15) * 0x2c1b3c6du;
            const double rough = 0.62 + 0.38 * double(grain >> 24) / 255;
            const auto white = uint32_t(std::lround(255 * solid * (0.1 + 0.9 * line) * rough));
            pixel = white * 0x01010101u;
        }
    sprite.name = "chalk/" + sprite.name;
    return sprite;
}

void FindSprites(pugi::xml_node node, std::vector<pugi::xml_node>& path, std::vector<std::vector<pugi::xml_node>>& found) {
    for (auto child : node.children()) {
        path.push_back(child);
        if (child.attribute("data-sprite")) found.push_back(path);
        else FindSprites(child, path, found);
        path.pop_back();
    }
}

// Adds the drawings of one SVG to `drawings`: one for each sprite of a sheet, or one for the whole picture.
// `variant`: `name` is the name of a variant, and the names of the sprites on its sheet begin with `name`.
void ListSprites(std::shared_ptr<const Source> source, const std::string& name, bool variant, std::vector<Drawing>& drawings) {
    CheckReferences(*source);
    const auto root = source->xml.document_element();
    SpriteInfo order;
    order.source = source;
    order.name = name;
    if (!root.attribute("viewBox")) source->Fail(root, "needs a viewBox");
    const auto canvas = Numbers(*source, root, "viewBox", 4);
    order.canvas = {canvas[0], canvas[1], canvas[2], canvas[3]};
    if (root.attribute("data-scale")) order.scale = Numbers(*source, root, "data-scale", 1)[0];
    if (order.scale <= 0 || canvas[2] <= 0 || canvas[3] <= 0) source->Fail(root, "has no size");

    if (!root.attribute("data-sheet")) {
        drawings.push_back([order] { return DrawSprite(order); });
        return;
    }
    if (root.attribute("data-cell")) {
        const auto cell = Numbers(*source, root, "data-cell", 2);
        order.cellWidth = cell[0];
        order.cellHeight = cell[1];
    }
    const double scale = order.scale;
    std::vector<pugi::xml_node> path;
    std::vector<std::vector<pugi::xml_node>> found;
    FindSprites(root, path, found);
    if (found.empty()) source->Fail(root, "the sheet has no group with data-sprite");
    for (auto& group : found) {
        order.path = group;
        order.name = group.back().attribute("data-sprite").value();
        if (variant) order.name = name + "/" + order.name;
        order.scale = scale;
        if (group.back().attribute("data-scale")) order.scale = Numbers(*source, group.back(), "data-scale", 1)[0];
        if (order.scale <= 0) source->Fail(group.back(), "has no size");
        drawings.push_back([order] { return DrawSprite(order); });
        if (root.attribute("data-chalk")) drawings.push_back([order] { return MakeChalkSprite(DrawSprite(order)); });
    }
}

}  // namespace

std::vector<Drawing> ReadDrawings(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    const std::string text{std::istreambuf_iterator<char>(stream), {}};
    if (!stream) throw ArtError(file.string() + ": cannot be read");

    const auto original = Parse(file.string(), text);
    std::vector<Drawing> drawings;
    bool variants = false;
    for (auto variant : original->xml.document_element().children("variant")) {
        variants = true;
        std::string filled = text;
        for (auto attribute : variant.attributes()) {
            const std::string key = fmt::format("{{{{{}}}}}", attribute.name()), value = attribute.value();
            for (size_t at = filled.find(key); at != filled.npos; at = filled.find(key, at + value.size()))
                filled.replace(at, key.size(), value);
        }
        auto source = Parse(file.string(), filled);
        if (const size_t open = filled.find("{{"); open != filled.npos)
            throw ArtError(fmt::format("{}: variant \"{}\" has no {}", source->FileAndLine(open), variant.attribute("name").value(),
                filled.substr(open, filled.find("}}", open) + 2 - open)));
        while (source->xml.document_element().remove_child("variant")) {}
        if (!variant.attribute("name")) original->Fail(variant, "a variant needs a name");
        ListSprites(std::move(source), variant.attribute("name").value(), true, drawings);
    }
    if (!variants) ListSprites(Parse(file.string(), text), file.stem().string(), false, drawings);
    return drawings;
}
