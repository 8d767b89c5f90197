#include "engine/scenery/background.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>
#include <numeric>
#include <stdexcept>

#include <fmt/format.h>
#include <pugixml.hpp>

namespace engine {
namespace {

// Speeds are read to three decimals, so that at some time all layers show the same picture again: see RepeatDistance().
constexpr double SPEED_STEPS = 1000;
constexpr double LOWEST = -320;       // where a layer that repeats upwards starts, below all that is ever seen
constexpr float SPAN_MARGIN = 0.06f;  // how far a sprite that spans the view reaches beyond each side, as a share of the view's width
constexpr float WIND_WAVE = 900;      // the distance after which swaying things move alike again
// How many units something may move, and how much it may fade, between two repaints: first without looking jerky, then without being noticed
// at all. RepaintsPerSecond() picks the lowest repaint rate that keeps to it.
constexpr double MAX_SMOOTH_MOVE = 1, MAX_UNSEEN_MOVE = 0.5;  // units from one repaint to the next: still smooth, and not noticed at all
constexpr double MAX_SMOOTH_FADE = 0.06, MAX_UNSEEN_FADE = 0.01;  // alpha lost between two repaints

using Colour = BackgroundData::Colour;

// Reads the XML file of a background, or of a dressing: layers and colours that are added to a background. Its errors name the file and the line.
class Reader {
public:
    Reader(std::string_view xml, const std::string& path) : _xml(xml), _path(path) {
        const auto result = _document.load_buffer(xml.data(), xml.size());
        if (!result) Fail(result.offset, result.description());
        const std::string_view name = Root().name();
        if (name != "background" && name != "dressing") Fail(Root(), "the root must be <background> or <dressing>");
    }

    pugi::xml_node Root() const { return _document.document_element(); }

    [[noreturn]] void Fail(pugi::xml_node node, const std::string& what) const { Fail(node.offset_debug(), what); }

    // Every attribute must be one of these: a typing error would otherwise go unseen.
    void AllowAttributes(pugi::xml_node node, std::initializer_list<std::string_view> names) const {
        for (auto attribute : node.attributes())
            if (std::find(names.begin(), names.end(), attribute.name()) == names.end())
                Fail(node, fmt::format("<{}> has no attribute \"{}\"", node.name(), attribute.name()));
    }

    // Up to `count` numbers with spaces between; what is missing keeps its value. Returns how many there were.
    int ReadNumbers(pugi::xml_node node, const char* name, double* values, int count) const {
        const std::string_view text = node.attribute(name).as_string();
        const char* at = text.data();
        const char* end = at + text.size();
        int found = 0;
        while (true) {
            while (at != end && *at == ' ') ++at;
            if (at == end) return found;
            double value = 0;
            const auto [next, error] = std::from_chars(at, end, value);
            if (error != std::errc() || found == count || (next != end && *next != ' ') || !std::isfinite(value))
                Fail(
                    node, fmt::format("{}=\"{}\" is not {}", name, text, count == 1 ? "a number" : fmt::format("up to {} numbers", count)));
            values[found++] = value;
            at = next;
        }
    }
    double Number(pugi::xml_node node, const char* name, double standard) const {
        ReadNumbers(node, name, &standard, 1);
        return standard;
    }
    BackgroundData::Wave Wave(pugi::xml_node node, const char* name) const {
        double values[2] = {0, 4};
        ReadNumbers(node, name, values, 2);
        if (values[1] <= 0) Fail(node, fmt::format("{} needs a period above 0", name));
        return {float(values[0]), float(values[1])};
    }
    Colour Tint(pugi::xml_node node, const char* name) const {
        const std::string_view text = node.attribute(name).as_string("#ffffff");
        uint32_t rgb = 0;
        const auto [end, error] = std::from_chars(text.data() + std::min<size_t>(1, text.size()), text.data() + text.size(), rgb, 16);
        if (text.size() != 7 || text[0] != '#' || error != std::errc() || end != text.data() + text.size())
            Fail(node, fmt::format("{}=\"{}\" is not a colour such as #ffd9b0", name, text));
        return {uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb), 255};
    }

private:
    [[noreturn]] void Fail(ptrdiff_t offset, const std::string& what) const {
        const auto end = _xml.begin() + std::clamp<ptrdiff_t>(offset, 0, ptrdiff_t(_xml.size()));
        throw std::runtime_error(fmt::format("{}:{}: {}", _path, 1 + std::count(_xml.begin(), end, '\n'), what));
    }

    std::string_view _xml;
    const std::string& _path;
    pugi::xml_document _document;
};

uint8_t Multiply(uint8_t a, uint8_t b) { return uint8_t((a * b + 127) / 255); }
Colour Multiply(Colour a, Colour b) { return {Multiply(a.r, b.r), Multiply(a.g, b.g), Multiply(a.b, b.b), Multiply(a.a, b.a)}; }
Colour Between(Colour a, Colour b, double share) {
    const auto mix = [share](uint8_t from, uint8_t to) { return uint8_t(std::lround(from + (to - from) * share)); };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), 255};
}

// How far a wave moves something that stands at `x`, at this time.
float Swing(const BackgroundData::Wave& wave, double time, float x) {
    return wave.amplitude == 0 ? 0 : wave.amplitude * float(std::sin((time / wave.period - x / WIND_WAVE) * 2 * M_PI));
}

double Wrap(double value, double length) {
    const double rest = std::fmod(value, length);
    return rest < 0 ? rest + length : rest;
}

// How often a second a sprite has to be moved on to look smooth; 0: in every frame. `way` and `wind` are the units that it moves in a second
// by itself and with its layer, `fade` is the alpha that it loses in a second.
int RepaintsPerSecond(double way, double wind, double fade, double alpha) {
    const auto [few, some, most] = BackgroundData::kStepsPerSecond;
    if (way + wind == 0 && fade * alpha <= MAX_UNSEEN_FADE * few) return few;
    if (way + wind <= MAX_UNSEEN_MOVE * some && fade * alpha <= MAX_UNSEEN_FADE * some) return some;
    return std::max(way, wind) <= MAX_SMOOTH_MOVE * most && fade <= MAX_SMOOTH_FADE * most ? most : 0;
}

BackgroundData::Sprite ReadSprite(
    const Reader& reader, pugi::xml_node node, const BackgroundData::Box& box, Colour layerTint, double wind) {
    reader.AllowAttributes(node,
        {"name", "x", "y", "scale", "width", "height", "flip", "tint", "span", "alpha", "turn", "sway", "drift", "bob", "twinkle", "spin"});
    BackgroundData::Sprite sprite;
    sprite.x = float(reader.Number(node, "x", 0));
    sprite.y = float(reader.Number(node, "y", 0));
    double scale[2] = {1, 1};
    if (reader.ReadNumbers(node, "scale", scale, 2) == 1) scale[1] = scale[0];
    if (node.attribute("width")) scale[0] = reader.Number(node, "width", 0) / (box.right - box.left);
    if (node.attribute("height")) scale[1] = reader.Number(node, "height", 0) / (box.top - box.bottom);
    if (!(scale[0] > 0 && scale[1] > 0)) reader.Fail(node, "the size must be above 0");
    const std::string_view flip = node.attribute("flip").as_string();
    if (!flip.empty() && flip != "x" && flip != "y" && flip != "xy") reader.Fail(node, "flip is x, y or xy");
    sprite.scaleX = float(flip.find('x') == flip.npos ? scale[0] : -scale[0]);
    sprite.scaleY = float(flip.find('y') == flip.npos ? scale[1] : -scale[1]);
    sprite.span = node.attribute("span").as_bool();
    sprite.rotation = float(reader.Number(node, "turn", 0));
    const double alpha = reader.Number(node, "alpha", 1);
    if (alpha < 0 || alpha > 1) reader.Fail(node, "alpha goes from 0 to 1");
    sprite.colour = Multiply(reader.Tint(node, "tint"), layerTint);
    sprite.colour.a = uint8_t(std::lround(alpha * 255));
    sprite.sway = reader.Wave(node, "sway");
    sprite.drift = reader.Wave(node, "drift");
    sprite.bob = reader.Wave(node, "bob");
    sprite.twinkle = reader.Wave(node, "twinkle");
    sprite.spin = float(reader.Number(node, "spin", 0));
    const auto most = [](const BackgroundData::Wave& wave) { return std::abs(wave.amplitude) / wave.period * 2 * M_PI; };  // top speed
    const double reach = std::hypot(std::max(std::abs(box.left), std::abs(box.right)) * std::abs(sprite.scaleX),
                     std::max(std::abs(box.bottom), std::abs(box.top)) * std::abs(sprite.scaleY)),
                 way = most(sprite.drift) + most(sprite.bob) + (most(sprite.sway) + std::abs(sprite.spin)) / 180 * M_PI * reach;
    sprite.steps = RepaintsPerSecond(way, wind, most(sprite.twinkle) / 2, alpha);

    if (sprite.span) {
        sprite.left = box.left;
        sprite.right = box.right;
        return sprite;
    }
    sprite.left = std::min(box.left * sprite.scaleX, box.right * sprite.scaleX);
    sprite.right = std::max(box.left * sprite.scaleX, box.right * sprite.scaleX);
    if (sprite.rotation != 0 || sprite.sway.amplitude != 0 || sprite.spin != 0) {
        const float high = std::max(std::abs(box.bottom), std::abs(box.top)) * std::abs(sprite.scaleY);
        sprite.right = std::hypot(std::max(-sprite.left, sprite.right), high);
        sprite.left = -sprite.right;
    }
    sprite.left -= std::abs(sprite.drift.amplitude);
    sprite.right += std::abs(sprite.drift.amplitude);
    return sprite;
}

std::string ReadFile(const std::string& path) {
    std::ifstream file(path, std::ios::binary);
    std::string text{std::istreambuf_iterator<char>(file), {}};
    if (!file) throw std::runtime_error(path + ": cannot be read");
    return text;
}

}  // namespace

BackgroundData BackgroundData::Load(const std::string& path, const FindSprite& findSprite) {
    return Parse(ReadFile(path), path, findSprite);
}

std::vector<std::string> BackgroundData::ReadAtlasNames(const std::string& path) {
    const std::string xml = ReadFile(path);
    const std::string list = Reader(xml, path).Root().attribute("atlases").as_string();
    std::vector<std::string> atlases;
    for (size_t at = 0; at < list.size();) {
        const size_t end = std::min(list.find(' ', at), list.size());
        if (end > at) atlases.emplace_back(list.substr(at, end - at));
        at = end + 1;
    }
    return atlases;
}

BackgroundData BackgroundData::Parse(std::string_view xml, const std::string& path, const FindSprite& findSprite) {
    const Reader reader(xml, path);
    const auto root = reader.Root();
    if (std::string_view(root.name()) == "dressing") reader.AllowAttributes(root, {"title", "light", "far", "near", "width", "atlases"});
    else reader.AllowAttributes(root, {"title", "light", "hour", "width", "atlases"});
    BackgroundData data;
    data._title = root.attribute("title").as_string();
    data._light = reader.Tint(root, "light");
    data._farFilter = reader.Tint(root, "far");
    data._nearFilter = reader.Tint(root, "near");
    data._hour = float(reader.Number(root, "hour", 12));
    const double width = reader.Number(root, "width", 0);

    for (auto layerNode : root.children()) {
        if (layerNode.type() != pugi::node_element) continue;
        if (std::string_view(layerNode.name()) != "layer") reader.Fail(layerNode, fmt::format("<{}> is not a layer", layerNode.name()));
        reader.AllowAttributes(layerNode, {"speed", "width", "height", "wind", "tint", "front"});
        Layer& layer = data._layers.emplace_back();
        layer.speed = std::round(reader.Number(layerNode, "speed", 1) * SPEED_STEPS) / SPEED_STEPS;
        layer.width = reader.Number(layerNode, "width", width);
        layer.height = reader.Number(layerNode, "height", 0);
        layer.front = layerNode.attribute("front").as_bool();
        double wind[2] = {0, 0};
        reader.ReadNumbers(layerNode, "wind", wind, 2);
        layer.windX = wind[0];
        layer.windY = wind[1];
        if (layer.speed < 0) reader.Fail(layerNode, "speed must not be below 0");
        if (!(layer.width > 0) || std::fmod(layer.width, 20) != 0) reader.Fail(layerNode, "width must be a multiple of 20 above 0");
        if (layer.height < 0 || (layer.windY != 0 && layer.height == 0))
            reader.Fail(layerNode, "a layer that rises or falls needs a height");
        const Colour tint = reader.Tint(layerNode, "tint");

        for (auto node : layerNode.children()) {
            if (node.type() != pugi::node_element) continue;
            if (std::string_view(node.name()) != "sprite") reader.Fail(node, fmt::format("<{}> is not a sprite", node.name()));
            const std::string name = node.attribute("name").as_string();
            const auto box = findSprite(name);
            if (!box) reader.Fail(node, fmt::format("there is no sprite \"{}\"", name));
            auto known = std::find(data._spriteNames.begin(), data._spriteNames.end(), name);
            if (known == data._spriteNames.end()) known = data._spriteNames.insert(known, name);
            Sprite sprite = ReadSprite(reader, node, *box, tint, std::abs(layer.windX) + std::abs(layer.windY));
            sprite.name = uint16_t(known - data._spriteNames.begin());
            layer.sprites.push_back(sprite);
        }
    }
    return data;
}

std::vector<std::string> BackgroundData::Files(const std::string& assets, std::string_view key) {
    const size_t gap = key.find(' ');
    std::vector<std::string> files{fmt::format("{}/backgrounds/{}.xml", assets, key.substr(0, gap))};
    if (gap != key.npos) files.push_back(fmt::format("{}/dressings/{}.xml", assets, key.substr(gap + 1)));
    return files;
}

void BackgroundData::AddDressing(const BackgroundData& with) {
    for (Layer& layer : _layers)
        for (Sprite& sprite : layer.sprites) {
            const bool shines = layer.speed == 0 && !sprite.span;  // sun, moon and stars keep more of their light than the sky
            const double near = shines ? 0.7 : std::min(layer.speed, 1.0);
            sprite.colour = Multiply(sprite.colour, Between(with._farFilter, with._nearFilter, near));
        }
    _light = Multiply(_light, with._light);
    for (Layer layer : with._layers) {
        for (Sprite& sprite : layer.sprites) sprite.name = uint16_t(sprite.name + _spriteNames.size());
        const auto behind = std::find_if(_layers.begin(), _layers.end(), [&](const Layer& other) { return other.speed > layer.speed; });
        _layers.insert(behind, std::move(layer));
    }
    _spriteNames.insert(_spriteNames.end(), with._spriteNames.begin(), with._spriteNames.end());
}

double BackgroundData::RepeatDistance() const {
    // Layer i repeats after width * 1000 / speed: fractions, whose smallest common multiple is
    // the multiple of their numerators over the divisor of their denominators.
    int64_t above = 1, below = 0;
    for (const Layer& layer : _layers) {
        const auto speed = std::llround(layer.speed * SPEED_STEPS);
        if (speed == 0) continue;
        const int64_t way = std::llround(layer.width * SPEED_STEPS);
        const int64_t common = std::gcd(way, speed);
        above = std::lcm(above, way / common);
        below = std::gcd(below, speed / common);
    }
    return below == 0 ? 0 : double(above) / double(below);
}

void BackgroundData::VisitSprites(
    Part part, double scroll, float viewWidth, double now, void (*draw)(void*, const PlacedSprite&), void* to) const {
    for (const Layer& layer : _layers) {
        if (layer.front != (part == Part::inFrontOfFighters)) continue;
        for (const Sprite& sprite : layer.sprites) {
            const double time = sprite.steps > 0 ? std::floor(now * sprite.steps) / sprite.steps : now,
                         moved = scroll * layer.speed - layer.windX * time;
            PlacedSprite placed;
            placed.name = sprite.name;
            placed.y = sprite.y + Swing(sprite.bob, time, sprite.x);
            if (layer.height > 0) placed.y = float(LOWEST + Wrap(placed.y - LOWEST + layer.windY * time, layer.height));
            placed.scaleX = sprite.scaleX;
            placed.scaleY = sprite.scaleY;
            placed.rotation = sprite.rotation + Swing(sprite.sway, time, sprite.x);
            if (sprite.spin != 0) placed.rotation += float(std::fmod(sprite.spin * time, 360));
            placed.colour = sprite.colour;
            if (sprite.twinkle.amplitude != 0)  // fades by up to the amplitude and never gets brighter
                placed.colour.a =
                    uint8_t(placed.colour.a *
                            std::clamp(1 - 0.5f * (sprite.twinkle.amplitude + Swing(sprite.twinkle, time, sprite.x)), 0.0f, 1.0f));
            if (sprite.span) {  // a little wider than the view: the rim of a stretched sprite is soft
                placed.scaleX = viewWidth * (1 + 2 * SPAN_MARGIN) / (sprite.right - sprite.left);
                placed.x = -viewWidth * SPAN_MARGIN - sprite.left * placed.scaleX;
                draw(to, placed);
                continue;
            }
            const float drift = Swing(sprite.drift, time, sprite.x);
            // Draws all copies of the sprite that are in view, from left to right. They stand one layer width apart.
            double x = Wrap(sprite.x - moved + sprite.right, layer.width) - sprite.right;
            for (; x + sprite.left < viewWidth; x += layer.width) {
                placed.x = float(x) + drift;
                draw(to, placed);
            }
        }
    }
}

}  // namespace engine
