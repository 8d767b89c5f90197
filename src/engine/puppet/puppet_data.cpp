#include "engine/puppet/puppet_data.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <fstream>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>

namespace engine {

namespace {

constexpr std::string_view EaseNames[] = {"smooth", "linear", "in", "out", "over", "step"};
constexpr std::string_view PropertyNames[PuppetPropertyCount] = {"turn", "x", "y", "sx", "sy", "squash", "fold", "alpha"};

float Eased(PuppetEase ease, float t) {
    switch (ease) {
        case PuppetEase::smooth: return t * t * (3 - 2 * t);
        case PuppetEase::linear: return t;
        case PuppetEase::in: return t * t;
        case PuppetEase::out: return t * (2 - t);
        case PuppetEase::over: {
            const float u = t - 1;
            return 1 + u * u * (2.7f * u + 1.7f);
        }
        case PuppetEase::step: return t < 1 ? 0 : 1;
    }
    return t;
}

bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\r'; }

std::string_view Trimmed(std::string_view s) {
    while (!s.empty() && IsBlank(s.front())) s.remove_prefix(1);
    while (!s.empty() && IsBlank(s.back())) s.remove_suffix(1);
    return s;
}

std::optional<float> Number(std::string_view s) {
    float value = 0;
    if (!s.empty() && s.front() == '+') s.remove_prefix(1);
    const auto [end, error] = std::from_chars(s.data(), s.data() + s.size(), value);
    if (error != std::errc() || end != s.data() + s.size() || !std::isfinite(value)) return std::nullopt;
    return value;
}

std::string ReadFile(const std::filesystem::path& file) {
    std::ifstream in(file, std::ios::binary);
    std::ostringstream text;
    if (!in || !(text << in.rdbuf())) throw std::runtime_error(fmt::format("{}: cannot be read", file.string()));
    return text.str();
}

}  // namespace

float PuppetClip::At(const Channel& channel, float time) const {
    const PuppetKey* first = &keys[channel.firstKey];
    const PuppetKey* last = first + channel.keyCount - 1;
    if (first == last) return first->value;
    const PuppetKey* next = first;
    while (next <= last && next->time <= time) ++next;
    if (next != first && next <= last) {
        const PuppetKey* before = next - 1;
        return Lerp(before->value, next->value, Eased(next->ease, (time - before->time) / (next->time - before->time)));
    }
    if (!loops) return next == first ? first->value : last->value;
    const float gap = first->time + length - last->time;
    const float gone = next == first ? time + length - last->time : time - last->time;
    return gap <= 0 ? first->value : Lerp(last->value, first->value, Eased(first->ease, gone / gap));
}

int PuppetClip::At(const Swap& swap, float time, int otherwise) const {
    int sprite = loops ? swap.keys.back().sprite : otherwise;
    for (const Swap::Key& key : swap.keys) {
        if (key.time > time) break;
        sprite = key.sprite;
    }
    return sprite;
}

const PuppetClip* PuppetData::FindClip(std::string_view name) const {
    for (const PuppetClip& clip : _clips)
        if (clip.name == name) return &clip;
    return nullptr;
}

int PuppetData::FindBone(std::string_view name) const {
    for (size_t i = 0; i < _bones.size(); ++i)
        if (_bones[i].name == name) return int(i);
    return -1;
}

int PuppetData::FindSkin(std::string_view name) const {
    for (size_t i = 0; i < _skins.size(); ++i)
        if (_skins[i].name == name) return int(i);
    return -1;
}

std::vector<std::string> PuppetData::NeededSprites() const {
    if (_skins.empty()) return _sprites;
    std::vector<std::string> needed;
    for (const Skin& skin : _skins)
        for (int sprite : skin.wears)
            if (sprite >= 0) needed.push_back(_sprites[sprite]);
    return needed;
}

// Reads the lines first, so that a file may change what it includes, and builds the puppet from them at the end.
class PuppetReader {
public:
    explicit PuppetReader(const PuppetData::ReadText& read) : _read(read ? read : ReadFile) {}

    std::shared_ptr<const PuppetData> Load(const std::filesystem::path& file) {
        Read(file, 0);
        _line = {file.filename().string(), 0, "", 0};
        if (_data->_sheet.empty()) Fail("no sheet");
        PlaceBones();
        AttachParts();
        for (const Line& line : _skinLines) ReadSkin(line);
        for (const auto& [name, clip] : _clips) BuildClip(name, clip);
        FillSkins();
        return _data;
    }

private:
    struct Line {
        std::string file;
        int number = 0;
        std::string text;
        int depth = 0;  // 0 in the puppet's own file, more in what it includes
    };
    struct RawBone {
        Line line;
        std::string parent;
        PuppetBone bone;
    };
    // A clip's lines in the file, before they are read.
    struct RawClip {
        Line head;  // the line that begins the clip, such as "clip idle 2 loop"
        std::vector<Line> lines;
    };
    // How a clip changes one property of a bone over time.
    struct Curve {
        std::vector<PuppetKey> keys;
        bool isWave = false;  // whether the keys come from a "wave" line, which swings the property evenly for the whole clip
    };
    using Words = std::vector<std::string_view>;

    [[noreturn]] void Fail(const std::string& what) const {
        throw std::runtime_error(
            _line.number ? fmt::format("{}:{}: {}", _line.file, _line.number, what) : fmt::format("{}: {}", _line.file, what));
    }

    Words Split(std::string_view text) const {
        Words words;
        while (!(text = Trimmed(text)).empty()) {
            size_t end = 0;
            while (end < text.size() && !IsBlank(text[end])) ++end;
            words.push_back(text.substr(0, end));
            text.remove_prefix(end);
        }
        return words;
    }

    // `what` names the number in the error that is thrown if it is missing or cannot be read.
    float NumberAt(const Words& words, size_t i, std::string_view what) const {
        if (i >= words.size()) Fail(fmt::format("{} is missing", what));
        const auto value = Number(words[i]);
        if (!value) Fail(fmt::format("{}: \"{}\" is no number", what, words[i]));
        return *value;
    }

    std::string_view WordAt(const Words& words, size_t i, std::string_view what) const {
        if (i >= words.size()) Fail(fmt::format("{} is missing", what));
        return words[i];
    }

    void Read(const std::filesystem::path& file, int depth) {
        if (depth > 8) Fail("includes too deep: does a file include itself?");
        std::istringstream text(_read(file));
        std::string content;
        RawClip* clip = nullptr;
        for (int number = 1; std::getline(text, content); ++number) {
            // A comment's # stands before a blank, so that colours need no quotes.
            for (size_t i = 0; i < content.size(); ++i)
                if (content[i] == '#' && (i + 1 == content.size() || IsBlank(content[i + 1]))) content.resize(i);
            _line = {file.filename().string(), number, std::string(Trimmed(content)), depth};
            const Words words = Split(_line.text);
            if (words.empty()) continue;
            const std::string_view what = words[0];
            if (clip && (Number(what) || what == "wave" || (words.size() > 1 && words[1] == "like"))) {
                clip->lines.push_back(_line);
            } else if (what == "clip") {
                clip = EntryToFill(_clips, std::string(WordAt(words, 1, "the clip's name")));
                if (clip) clip->head = _line;
                else clip = &_ignoredClip;
            } else {
                clip = nullptr;
                const Line here = _line;
                if (what == "sheet") _data->_sheet = WordAt(words, 1, "the sheet's name");
                else if (what == "include") Read(file.parent_path() / WordAt(words, 1, "the file's name"), depth + 1);
                else if (what == "bone") ReadBone(words);
                else if (what == "draw") _drawLines.push_back(_line);
                else if (what == "tint" || what == "glow") _tintAndGlowLines.push_back(_line);
                else if (what == "skin") _skinLines.push_back(_line);
                else Fail(fmt::format("what is \"{}\"?", what));
                _line = here;
            }
        }
    }

    // The entry of that name in a list, new or emptied, to be filled. Null if another file has described it already: one
    // that is included less deeply, or as deeply but earlier.
    template <class T>
    T* EntryToFill(std::vector<std::pair<std::string, T>>& all, std::string name) {
        for (auto& [known, value] : all) {
            if (known != name) continue;
            const Line& before = LineOf(value);
            if (before.depth == _line.depth && before.file == _line.file)
                Fail(fmt::format("there is another \"{}\" in line {}", name, before.number));
            if (before.depth <= _line.depth) return nullptr;
            value = {};
            return &value;
        }
        return &all.emplace_back(std::move(name), T{}).second;
    }
    static const Line& LineOf(const RawBone& bone) { return bone.line; }  // the line of the puppet file that describes the bone
    static const Line& LineOf(const RawClip& clip) { return clip.head; }

    void ReadBone(const Words& words) {
        const std::string name(WordAt(words, 1, "the bone's name"));
        if (name == "all") Fail("\"all\" is always there");
        RawBone raw{_line, std::string(WordAt(words, 2, "what the bone hangs on")), {}};
        PuppetBone& bone = raw.bone;
        bone.name = name;
        bone.joint = {NumberAt(words, 3, "the joint's x"), NumberAt(words, 4, "the joint's y")};
        bone.tip = {0, -60};
        for (size_t i = 5; i < words.size(); ++i) {
            if (words[i] == "late") {
                bone.swingDelay = NumberAt(words, ++i, "late");
                if (bone.swingDelay < 0.03f || bone.swingDelay > 3) Fail("late is between 0.03 and 3 seconds");
            } else if (words[i] == "tip") {
                bone.tip = Vec2{NumberAt(words, i + 1, "the tip's x"), NumberAt(words, i + 2, "the tip's y")} - bone.joint;
                if (bone.tip.Length() < 1) Fail("the tip lies on the joint");
                i += 2;
            } else if (words[i] == "hidden") {
                bone.hidden = true;
            } else {
                Fail(fmt::format("what is \"{}\"?", words[i]));
            }
        }
        if (RawBone* place = EntryToFill(_bones, name)) *place = std::move(raw);
    }

    // Gives the puppet its bones, parents first, each with its offset from the parent's joint.
    void PlaceBones() {
        std::vector<PuppetBone>& bones = _data->_bones;
        bones.push_back({.name = "all", .tip = {0, 60}});
        std::vector<RawBone*> open;
        for (auto& [name, raw] : _bones) open.push_back(&raw);
        while (!open.empty()) {
            const size_t before = open.size();
            std::erase_if(open, [&](RawBone* raw) {
                const int parent = _data->FindBone(raw->parent);
                if (parent < 0) return false;
                raw->bone.parent = parent;
                raw->bone.offset = raw->bone.joint - bones[parent].joint;
                bones.push_back(raw->bone);
                return true;
            });
            if (open.size() == before) {
                _line = open[0]->line;
                Fail(fmt::format("\"{}\" hangs on \"{}\", which hangs nowhere", open[0]->bone.name, open[0]->parent));
            }
        }
    }

    int FindOrAddSprite(std::string_view name) {
        if (name == "none") return -1;
        auto& all = _data->_sprites;
        const auto found = std::find(all.begin(), all.end(), name);
        if (found != all.end()) return int(found - all.begin());
        all.emplace_back(name);
        return int(all.size()) - 1;
    }

    int FindPart(std::string_view name) const {
        for (size_t i = 0; i < _data->_parts.size(); ++i)
            if (_data->_parts[i].name == name) return int(i);
        return -1;
    }

    // Makes the parts that the puppet's "draw" lines list, each on the bone that moves it, and gives them their tint and glow.
    void AttachParts() {
        int nearest = 99;
        for (const Line& line : _drawLines) nearest = std::min(nearest, line.depth);
        for (const Line& line : _drawLines) {
            if (line.depth != nearest) continue;
            _line = line;
            const Words words = Split(_line.text);
            for (size_t i = 1; i < words.size(); ++i) {
                std::string_view name = words[i], sprite = name, bone = name;
                if (const size_t equals = name.find('='); equals != name.npos) {
                    sprite = name.substr(equals + 1);
                    name = bone = name.substr(0, equals);
                }
                if (const size_t at = name.find('@'); at != name.npos) {
                    bone = name.substr(at + 1);
                    name = name.substr(0, at);
                    if (sprite == words[i]) sprite = name;
                }
                if (name.empty() || sprite.empty()) Fail(fmt::format("\"{}\" is no part: part@bone=sprite", words[i]));
                if (FindPart(name) >= 0) Fail(fmt::format("\"{}\" is drawn twice", name));
                const int hangs = _data->FindBone(bone);
                if (hangs < 0) Fail(fmt::format("there is no bone \"{}\"", bone));
                _data->_parts.push_back({std::string(name), hangs, FindOrAddSprite(sprite), {}, false});
            }
        }
        if (_data->_parts.empty()) Fail("nothing is drawn");
        for (const Line& line : _tintAndGlowLines) {
            _line = line;
            const Words words = Split(_line.text);
            const int part = FindPart(WordAt(words, 1, "the part"));
            if (part < 0 && line.depth > 0) continue;
            if (part < 0) Fail(fmt::format("there is no part \"{}\"", words[1]));
            if (words[0] == "glow") {
                _data->_parts[part].glow = true;
                continue;
            }
            const auto color = Color::Parse(WordAt(words, 2, "the colour"));
            if (!color) Fail(fmt::format("\"{}\" is no colour", words[2]));
            _data->_parts[part].tint = *color;
        }
    }

    void ReadSkin(const Line& line) {
        _line = line;
        const Words words = Split(_line.text);
        RawSkin skin{line, {}, {}};
        const std::string name(WordAt(words, 1, "the skin's name"));
        if (_data->FindSkin(name) >= 0) Fail(fmt::format("there is another skin \"{}\"", name));
        for (size_t i = 2; i < words.size(); ++i) {
            const size_t equals = words[i].find('=');
            if (equals == words[i].npos) skin.variant = words[i];
            else skin.swaps.emplace_back(words[i].substr(0, equals), words[i].substr(equals + 1));
        }
        _data->_skins.push_back({name, {}});
        _skins.push_back(std::move(skin));
    }

    // Works out for each skin what it shows in place of each sprite. Runs last, when all sprites are known that parts and clips name.
    void FillSkins() {
        const int plain = int(_data->_sprites.size());
        for (size_t s = 0; s < _skins.size(); ++s) {
            _line = _skins[s].line;
            std::vector<int> wears(plain);
            for (int i = 0; i < plain; ++i) wears[i] = FindOrAddSprite(_skins[s].variant + _data->_sprites[i]);
            for (const auto& [from, to] : _skins[s].swaps) {
                const auto found = std::find(_data->_sprites.begin(), _data->_sprites.begin() + plain, from);
                if (found == _data->_sprites.begin() + plain) Fail(fmt::format("no part ever shows \"{}\"", from));
                const auto place = found - _data->_sprites.begin();  // not the iterator: FindOrAddSprite() may add to the list
                wears[place] = FindOrAddSprite(to);
            }
            _data->_skins[s].wears = std::move(wears);
        }
    }

    // ---------------------------------------------------------------- clips

    // The value that a bone's property has while no clip changes it. Slots() tells which slot stands for which property.
    float RestValue(int slot) const {
        const int property = slot % PuppetPropertyCount;
        if (property == int(PuppetProperty::alpha)) return _data->_bones[slot / PuppetPropertyCount].hidden ? 0 : 1;
        return property < int(PuppetProperty::sx) ? 0 : 1;
    }

    static std::optional<PuppetEase> Ease(std::string_view word) {
        for (size_t i = 0; i < std::size(EaseNames); ++i)
            if (EaseNames[i] == word) return PuppetEase(i);
        return std::nullopt;
    }

    // Which properties of the bone a word of the file sets, as slots (bone * PuppetPropertyCount + property): "s" sets both sx and sy, any other
    // word one property.
    std::vector<int> Slots(int bone, std::string_view property) const {
        const int first = bone * PuppetPropertyCount;
        if (property == "s") return {first + int(PuppetProperty::sx), first + int(PuppetProperty::sy)};
        for (int i = 0; i < PuppetPropertyCount; ++i)
            if (PropertyNames[i] == property) return {first + i};
        Fail(fmt::format("a bone has no \"{}\"", property));
    }

    // The number of a bone. Included clips may move bones that this puppet lacks: then it is -1.
    int Bone(std::string_view name) const {
        const int bone = _data->FindBone(name);
        if (bone < 0 && _line.depth == 0) Fail(fmt::format("there is no bone \"{}\"", name));
        return bone;
    }

    // Adds a keyframe to a slot: one property of one bone.
    void SetKey(int slot, PuppetKey key) {
        Curve& curve = _curves[slot];
        if (curve.isWave) Fail("a wave moves this already");
        if (!Insert(curve.keys, key)) Fail("this moves twice at the same time");
    }

    // Inserts a key in the order of time; false when there is one at that moment.
    template <class Key>
    static bool Insert(std::vector<Key>& keys, const Key& key) {
        auto place = keys.end();
        while (place != keys.begin() && (place - 1)->time >= key.time) --place;
        if (place != keys.end() && place->time == key.time) return false;
        keys.insert(place, key);
        return true;
    }

    void BuildClip(const std::string& name, const RawClip& raw) {
        _line = raw.head;
        _clip = {};
        _clip.name = name;
        _curves.clear();
        const Words head = Split(_line.text);
        _clip.length = NumberAt(head, 2, "the clip's length");
        if (_clip.length < 0.01f || _clip.length > 600) Fail("a clip lasts 0.01 to 600 seconds");
        for (size_t i = 3; i < head.size(); ++i) {
            if (head[i] == "loop") _clip.loops = true;
            else if (head[i] == "add") _clip.adds = true;
            else Fail(fmt::format("what is \"{}\"?", head[i]));
        }
        for (const Line& line : raw.lines) {
            _line = line;
            const Words words = Split(_line.text);
            if (words[0] == "wave") ReadWave(words);
            else if (words.size() > 1 && words[1] == "like") ReadCopiedMovement(words);
            else ReadChangesAtTime();
        }
        std::stable_sort(_clip.events.begin(), _clip.events.end(), [](const auto& a, const auto& b) { return a.time < b.time; });
        for (auto& [slot, curve] : _curves) {
            if (!_clip.loops && !curve.isWave && curve.keys[0].time > 0)
                curve.keys.insert(curve.keys.begin(), PuppetKey{0, RestValue(slot)});
            _clip.channels.push_back({uint16_t(slot), uint16_t(_clip.keys.size()), uint16_t(curve.keys.size())});
            _clip.keys.insert(_clip.keys.end(), curve.keys.begin(), curve.keys.end());
        }
        _data->_clips.push_back(std::move(_clip));
    }

    // Reads a bone that swings to and fro in a clip: wave head 2 late 0.2 times 2
    void ReadWave(const Words& words) {
        const int bone = Bone(WordAt(words, 1, "the bone"));
        size_t i = 2;
        const bool turns = Number(WordAt(words, i, "how far it swings")).has_value();
        const std::string_view property = turns ? "turn" : words[i++];
        const float reach = NumberAt(words, i++, "how far it swings");
        float late = 0;
        int times = 1;
        for (; i < words.size(); i += 2) {
            if (words[i] == "late") late = NumberAt(words, i + 1, "late");
            else if (words[i] == "times") times = int(NumberAt(words, i + 1, "times"));
            else Fail(fmt::format("what is \"{}\"?", words[i]));
        }
        if (times < 1 || times > 100) Fail("a wave swings 1 to 100 times");
        if (bone < 0) return;
        for (int slot : Slots(bone, property)) {
            Curve& curve = _curves[slot];
            if (!curve.keys.empty()) Fail("this moves already");
            curve.isWave = true;
            const float round = _clip.length / times;
            for (int k = 0; k < 2 * times; ++k) {
                const float time = std::fmod(late + round * (0.25f + 0.5f * k), _clip.length);
                curve.keys.push_back({time < 0 ? time + _clip.length : time, RestValue(slot) + (k % 2 ? -reach : reach)});
            }
            std::sort(curve.keys.begin(), curve.keys.end(), [](const PuppetKey& a, const PuppetKey& b) { return a.time < b.time; });
            if (!_clip.loops) Fail("only a loop has waves");
        }
    }

    // Reads a bone that moves like another one, but later: leg_back like leg_front 0.25
    void ReadCopiedMovement(const Words& words) {
        if (!_clip.loops) Fail("\"like\" is for loops");
        const int to = Bone(words[0]), from = Bone(WordAt(words, 2, "the other bone"));
        const float later = words.size() > 3 ? NumberAt(words, 3, "how much later") : 0;
        if (to < 0 || from < 0) return;
        bool found = false;
        for (int property = 0; property < PuppetPropertyCount; ++property) {
            const auto model = _curves.find(from * PuppetPropertyCount + property);
            if (model == _curves.end()) continue;
            found = true;
            Curve copy = model->second;
            for (PuppetKey& key : copy.keys) {
                key.time = std::fmod(key.time + later, _clip.length);
                if (key.time < 0) key.time += _clip.length;
            }
            std::sort(copy.keys.begin(), copy.keys.end(), [](const PuppetKey& a, const PuppetKey& b) { return a.time < b.time; });
            Curve& curve = _curves[to * PuppetPropertyCount + property];
            if (!curve.keys.empty()) Fail(fmt::format("\"{}\" moves already", words[0]));
            curve = std::move(copy);
        }
        if (!found) Fail(fmt::format("\"{}\" does not move above this line", words[2]));
    }

    // Reads all that a clip sets at one moment: 0.12 out  body 12, head x -8, face = face_shout, event attack
    void ReadChangesAtTime() {
        const std::string text = _line.text;
        std::string_view rest = text;
        const size_t end = std::min(rest.find_first_of(" \t"), rest.size());
        const float time = *Number(rest.substr(0, end));
        if (time < 0 || time > _clip.length) Fail(fmt::format("{} s lies outside the clip", time));
        rest = Trimmed(rest.substr(end));
        PuppetEase usual = PuppetEase::smooth;
        if (const auto ease = Ease(rest.substr(0, std::min(rest.find_first_of(" \t"), rest.size())))) {
            usual = *ease;
            rest = Trimmed(rest.substr(std::min(rest.find_first_of(" \t"), rest.size())));
        }
        while (!rest.empty()) {
            const size_t comma = std::min(rest.find(','), rest.size());
            const std::string_view change = Trimmed(rest.substr(0, comma));
            rest = Trimmed(rest.substr(std::min(comma + 1, rest.size())));
            Words words = Split(change);
            if (words.empty()) Fail("nothing stands before a comma");
            PuppetEase ease = usual;
            if (const auto own = Ease(words.back()); own && words.size() > 1) {
                ease = *own;
                words.pop_back();
            }
            if (words[0] == "rest" && words.size() == 1) SetAllToRest(time, ease);
            else if (words[0] == "event") _clip.events.push_back({time, std::string(WordAt(words, 1, "the event's name"))});
            else if (change.find('=') != change.npos) ReadSwap(change, time);
            else ReadBoneMovement(words, {time, 0, ease});
        }
    }

    void ReadBoneMovement(const Words& words, PuppetKey key) {
        const int bone = Bone(words[0]);
        const bool turns = Number(WordAt(words, 1, "how far it moves")).has_value();
        key.value = NumberAt(words, turns ? 1 : 2, "how far it moves");
        if (words.size() > (turns ? 2u : 3u)) Fail(fmt::format("a comma is missing before \"{}\"", words[turns ? 2 : 3]));
        if (turns || words[1] != "squash" || key.value > 0.01f) {
            const auto slots = Slots(std::max(bone, 0), turns ? "turn" : words[1]);
            if (bone >= 0)
                for (int slot : slots) SetKey(slot, key);
        } else {
            Fail("nothing can be squashed to 0");
        }
    }

    // Reads a change such as "mouth=mouth_open": from `time` on, the part shows another sprite.
    void ReadSwap(std::string_view change, float time) {
        const size_t equals = change.find('=');
        const std::string_view name = Trimmed(change.substr(0, equals)), sprite = Trimmed(change.substr(equals + 1));
        const int part = FindPart(name);
        if (part < 0 && _line.depth > 0) return;
        if (part < 0) Fail(fmt::format("there is no part \"{}\"", name));
        if (sprite.empty()) Fail("the sprite is missing");
        if (!Insert(FindOrAddSwap(part).keys, {time, FindOrAddSprite(sprite)})) Fail("this changes twice at the same time");
    }

    PuppetClip::Swap& FindOrAddSwap(int part) {
        for (PuppetClip::Swap& swap : _clip.swaps)
            if (swap.part == part) return swap;
        return _clip.swaps.emplace_back(PuppetClip::Swap{part, {}});
    }

    // Adds keyframes by which everything that the clip moves is back in its rest pose at `time`.
    void SetAllToRest(float time, PuppetEase ease) {
        for (auto& [slot, curve] : _curves)
            if (!curve.isWave && curve.keys[0].time < time) Insert(curve.keys, PuppetKey{time, RestValue(slot), ease});
        for (PuppetClip::Swap& swap : _clip.swaps)
            if (swap.keys[0].time < time) Insert(swap.keys, PuppetClip::Swap::Key{time, _data->_parts[swap.part].sprite});
    }

    // A skin as its line in the file describes it, by the names of sprites. FillSkins() finds the sprites.
    struct RawSkin {
        Line line;
        std::string variant;  // stands before the names of the sprites that the skin shows in place of the usual ones
        std::vector<std::pair<std::string, std::string>> swaps;
    };

    PuppetData::ReadText _read;
    std::shared_ptr<PuppetData> _data = std::make_shared<PuppetData>();
    Line _line;
    std::vector<std::pair<std::string, RawBone>> _bones;
    std::vector<std::pair<std::string, RawClip>> _clips;
    // Takes the lines of each clip that another file has described already. They are never read.
    RawClip _ignoredClip;
    std::vector<Line> _drawLines, _tintAndGlowLines, _skinLines;  // the file's lines that begin with "draw", "tint" or "glow", and "skin"
    std::vector<RawSkin> _skins;
    PuppetClip _clip;
    std::map<int, Curve> _curves;  // the movements in _clip, by bone * PuppetPropertyCount + property
};

std::shared_ptr<const PuppetData> PuppetData::Load(const std::filesystem::path& file, const ReadText& read) {
    return PuppetReader(read).Load(file);
}

}  // namespace engine
