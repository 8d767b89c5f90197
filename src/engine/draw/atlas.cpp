#include "engine/draw/atlas.h"

#include <charconv>
#include <fmt/format.h>
#include <fstream>
#include <iterator>
#include <stdexcept>
#include <unordered_map>
#include <zlib.h>

namespace engine {
namespace {

struct TextHash {
    using is_transparent = void;
    size_t operator()(std::string_view text) const { return std::hash<std::string_view>()(text); }
};
template <class Value>
using NameMap = std::unordered_map<std::string, Value, TextHash, std::equal_to<>>;

struct Atlas {
    std::filesystem::path pixelsFile;
    std::vector<std::unique_ptr<Sprite>> sprites;
    std::vector<const Sprite*> spritesInOrder;
    NameMap<const Sprite*> byName;
    bool exists = false;
};

// The words of one line, read one after the other.
class WordReader {
public:
    WordReader(std::string_view line, std::string place) : _rest(line), _place(std::move(place)) {}

    std::string_view Next() {
        const size_t from = _rest.find_first_not_of(" \t\r");
        if (from == std::string_view::npos) return {};
        _rest.remove_prefix(from);
        const std::string_view word = _rest.substr(0, _rest.find_first_of(" \t\r"));
        _rest.remove_prefix(word.size());
        return word;
    }
    std::string Name() {
        const std::string_view word = Next();
        if (word.empty()) Fail("a name is missing");
        return std::string(word);
    }
    template <class Value = float>
    Value Number() {
        const std::string_view word = Next();
        Value value = 0;
        const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
        if (word.empty() || error != std::errc() || end != word.data() + word.size()) Fail(fmt::format("'{}' is not a number", word));
        return value;
    }
    [[noreturn]] void Fail(const std::string& what) const { throw std::runtime_error(_place + ": " + what); }

private:
    std::string_view _rest;
    std::string _place;
};

}  // namespace

struct Atlases::Data {
    std::filesystem::path folder;
    NameMap<Atlas> atlases;
    std::set<std::string> missing;
    int sprites = 0;

    Atlas& Get(std::string_view key) {
        constexpr std::string_view prefix = "spriteatlas-";
        if (key.starts_with(prefix)) key.remove_prefix(prefix.size());
        if (const auto found = atlases.find(key); found != atlases.end()) return found->second;
        Atlas& atlas = atlases[std::string(key)];
        const bool isPlainName = !key.empty() && key.find_first_of("/\\") == std::string_view::npos && key[0] != '.';
        if (isPlainName) Read(folder / fmt::format("{}.atlas", key), atlas);
        return atlas;
    }

    void Read(const std::filesystem::path& file, Atlas& atlas) {
        std::ifstream in(file);
        if (!in) return;
        atlas.exists = true;
        atlas.pixelsFile = std::filesystem::path(file).replace_extension(".pixels");
        float scale = 1;
        std::string line;
        for (int number = 1; std::getline(in, line); ++number) {
            WordReader words(line, fmt::format("{}:{}", file.string(), number));
            const std::string_view what = words.Next();
            if (what.empty() || what[0] == '#') continue;
            if (what == "scale") {
                scale = words.Number();
                if (scale <= 0) words.Fail("no sprite can have this scale");
            } else if (what == "sprite") {
                auto sprite = std::make_unique<Sprite>();
                sprite->name = words.Name();
                sprite->number = sprites++;
                sprite->file = &atlas.pixelsFile;
                sprite->begin = words.Number<size_t>();
                sprite->bytes = words.Number<size_t>();
                sprite->width = words.Number<int>();
                sprite->height = words.Number<int>();
                sprite->pixelsPerUnit = scale;
                if (sprite->width <= 0 || sprite->height <= 0) words.Fail("a sprite has no size");
                const Vec2 offset = {words.Number(), words.Number()};
                sprite->size = {words.Number(), words.Number()};
                const Vec2 pivot = {words.Number(), words.Number()};
                const float w = float(sprite->width) / scale, h = float(sprite->height) / scale;
                sprite->trimmed = {offset.x, sprite->size.y - offset.y - h, w, h};
                sprite->pivot = {pivot.x, sprite->size.y - pivot.y};
                sprite->left = words.Number();
                sprite->top = words.Number();
                sprite->right = words.Number();
                sprite->bottom = words.Number();
                atlas.spritesInOrder.push_back(sprite.get());
                atlas.byName.insert_or_assign(sprite->name, sprite.get());
                atlas.sprites.push_back(std::move(sprite));
            } else {
                words.Fail(fmt::format("'{}' is neither a scale nor a sprite", what));
            }
        }
    }
};

std::vector<uint8_t> ReadPixels(const Sprite& sprite) {
    std::vector<uint8_t> packed(sprite.bytes), pixels(size_t(sprite.width) * size_t(sprite.height) * 4);
    std::ifstream file(*sprite.file, std::ios::binary);
    file.seekg(std::streamoff(sprite.begin));
    file.read(reinterpret_cast<char*>(packed.data()), std::streamsize(packed.size()));
    uLongf size = pixels.size();
    if (!file || uncompress(pixels.data(), &size, packed.data(), packed.size()) != Z_OK || size != pixels.size())
        throw std::runtime_error(fmt::format("{}: the pixels of \"{}\" cannot be read", sprite.file->string(), sprite.name));
    return pixels;
}

Atlases::Atlases(std::filesystem::path folder) : _data(std::make_unique<Data>()) { _data->folder = std::move(folder); }
Atlases::~Atlases() = default;

const Sprite* Atlases::FindOrNone(std::string_view atlas, std::string_view sprite) {
    const Atlas& found = _data->Get(atlas);
    const auto place = found.byName.find(sprite);
    return place == found.byName.end() ? nullptr : place->second;
}

const Sprite* Atlases::Find(std::string_view atlas, std::string_view sprite) {
    if (const Sprite* const found = FindOrNone(atlas, sprite)) return found;
    _data->missing.insert(fmt::format("{}/{}", atlas, sprite));
    return nullptr;
}

const Sprite* Atlases::Find(std::string_view path) {
    const size_t slash = path.find('/');
    return slash == std::string_view::npos ? Find(path, {}) : Find(path.substr(0, slash), path.substr(slash + 1));
}

bool Atlases::Has(std::string_view atlas) { return _data->Get(atlas).exists; }
std::span<const Sprite* const> Atlases::All(std::string_view atlas) { return _data->Get(atlas).spritesInOrder; }
const std::set<std::string>& Atlases::MissingSprites() const { return _data->missing; }
const std::filesystem::path& Atlases::Folder() const { return _data->folder; }

}  // namespace engine
