#include "patch.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

#include "voice.h"

double Glide::At(double part) const {
    if (!Moves()) return from;
    if (from <= 0 || to <= 0) return from + (to - from) * part;
    return from * std::pow(to / from, part);
}

PatchReader::PatchReader(std::string file, std::string_view text) : _file(std::move(file)) {
    int number = 0;
    while (!text.empty()) {
        const size_t end = std::min(text.find('\n'), text.size());
        std::string_view rest = text.substr(0, end);
        text.remove_prefix(std::min(end + 1, text.size()));
        Line line{++number, {}};
        while (true) {
            const size_t start = rest.find_first_not_of(" \t\r");
            if (start == rest.npos || rest[start] == '#') break;
            rest.remove_prefix(start);
            const size_t length = std::min(rest.find_first_of(" \t\r"), rest.size());
            line.words.emplace_back(rest.substr(0, length));
            rest.remove_prefix(length);
        }
        if (!line.words.empty()) _lines.push_back(std::move(line));
    }
}

void PatchReader::Fail(const Line& line, const std::string& message) const {
    throw PatchError(fmt::format("{}:{}: {}", _file, line.number, message));
}

double PatchReader::Number(const Line& line, std::string_view word) const {
    double value = 0;
    const auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size() || !std::isfinite(value))
        Fail(line, fmt::format("\"{}\" is no number", word));
    return value;
}

bool ParseNote(std::string_view word, double& semitone) {
    static constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};  // a to g
    if (word.size() < 2 || word[0] < 'a' || word[0] > 'g') return false;
    int value = steps[word[0] - 'a'];
    word.remove_prefix(1);
    if (word[0] == '#') ++value, word.remove_prefix(1);
    else if (word[0] == 'b') --value, word.remove_prefix(1);
    if (word.size() != 1 || word[0] < '0' || word[0] > '8') return false;
    semitone = value + 12 * (word[0] - '0' + 1);
    return true;
}

double Frequency(double semitone) { return 440 * std::exp2((semitone - 69) / 12); }

namespace {

struct NumericVoiceSetting {
    std::string_view name;
    double Voice::*member;
    double least, most;
};
constexpr NumericVoiceSetting kNumbers[] = {
    {"glide", &Voice::glide, 0, 10},
    {"level", &Voice::level, -80, 20},
    {"at", &Voice::at, 0, 30},
    {"every", &Voice::every, 0, 5},
    {"times", &Voice::times, 1, 100},
    {"stretch", &Voice::stretch, 0.5, 2},
    {"step", &Voice::step, -24, 24},
    {"fade", &Voice::fade, -20, 20},
    {"scatter", &Voice::scatter, 0, 1},
    {"attack", &Voice::attack, 0, 5},
    {"hold", &Voice::hold, 0, 10},
    {"decay", &Voice::decay, 0.005, 12},
    {"damp", &Voice::damp, 0, 5},
    {"hard", &Voice::hard, 0, 1},
    {"knock", &Voice::knock, 0, 4},
    {"breath", &Voice::breath, 0, 2},
    {"detune", &Voice::detune, 0, 60},
    {"vibrato", &Voice::vibrato, 0, 400},
    {"wobble", &Voice::wobble, 0.1, 40},
    {"tremolo", &Voice::tremolo, 0, 1},
    {"flutter", &Voice::flutter, 0.1, 60},
    {"grains", &Voice::grains, 1, 5000},
    {"width", &Voice::width, 0.05, 6},
    {"pan", &Voice::pan, -1, 1},
    {"far", &Voice::far, 0, 4},
    {"gate", &Voice::gate, 0.05, 2},
    {"strum", &Voice::strum, 0, 0.5},
};

struct GlideVoiceSetting {
    std::string_view name;
    Glide Voice::*member;
};
// The settings of a voice whose value may move while the sound lasts.
constexpr GlideVoiceSetting kGlides[] = {{"band", &Voice::band}, {"lowpass", &Voice::lowpass}, {"highpass", &Voice::highpass}};

bool IsSettingName(std::string_view word) {
    for (const NumericVoiceSetting& key : kNumbers)
        if (key.name == word) return true;
    for (const GlideVoiceSetting& key : kGlides)
        if (key.name == word) return true;
    return word == "pitch" || word == "vowel" || word == "low";
}

// Reads a frequency, which is written as a note or in hertz.
double Hertz(const PatchReader& reader, const Line& line, std::string_view word) {
    double semitone = 0;
    const double hertz = ParseNote(word, semitone) ? Frequency(semitone) : reader.Number(line, word);
    if (hertz < 15 || hertz > 20000) reader.Fail(line, fmt::format("{} Hz cannot be heard", word));
    return hertz;
}

// Reads a value such as "400", or a change from one value to another such as "400>900". `one` reads a single value.
template <class One>
Glide ParseGlide(std::string_view word, One one) {
    const size_t arrow = word.find('>');
    if (arrow == word.npos) return {one(word), one(word)};
    return {one(word.substr(0, arrow)), one(word.substr(arrow + 1))};
}

}  // namespace

Voice ParseVoice(const PatchReader& reader, const Line& line, size_t first) {
    Voice voice;
    const auto& words = line.words;
    if (first >= words.size()) reader.Fail(line, "what sounds is missing");
    voice.material = FindMaterial(words[first]);
    if (!voice.material) reader.Fail(line, fmt::format("\"{}\" is nothing that sounds; known: {}", words[first], MaterialNames()));
    for (size_t i = first + 1; i < words.size();) {
        const std::string& key = words[i++];
        if (!IsSettingName(key)) reader.Fail(line, fmt::format("\"{}\" is not known here", key));
        if (i == words.size() || IsSettingName(words[i])) reader.Fail(line, fmt::format("\"{}\" has no value", key));
        auto hertz = [&](std::string_view word) { return Hertz(reader, line, word); };
        if (key == "pitch") {
            for (; i < words.size() && !IsSettingName(words[i]); ++i) voice.pitch.push_back(ParseGlide(words[i], hertz));
            continue;
        }
        const std::string& value = words[i++];
        if (key == "low" && !ParseNote(value, voice.low)) reader.Fail(line, fmt::format("\"{}\" is no note", value));
        if (key == "vowel") {
            voice.vowel = ParseGlide(value, [&](std::string_view word) {
                const size_t place = word.size() == 1 ? kVowels.find(word[0]) : kVowels.npos;
                if (place == kVowels.npos) reader.Fail(line, fmt::format("a vowel is one of {}", kVowels));
                return static_cast<double>(place);
            });
        }
        for (const GlideVoiceSetting& known : kGlides)
            if (known.name == key) voice.*known.member = ParseGlide(value, hertz);
        for (const NumericVoiceSetting& known : kNumbers) {
            if (known.name != key) continue;
            const double number = reader.Number(line, value);
            if (number < known.least || number > known.most)
                reader.Fail(line, fmt::format("{} goes from {} to {}", key, known.least, known.most));
            voice.*known.member = number;
        }
    }
    return voice;
}
