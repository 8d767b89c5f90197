#include <fmt/format.h>

#include <map>
#include <optional>

#include "room.h"
#include "score.h"
#include "voice.h"

namespace {

struct Chord {
    int bass = 0;            // semitones above c
    std::vector<int> steps;  // the notes, from the root up: each in semitones above c, 0 to 11
};

// A bar of the score: its notes or chords as they are written.
struct Bar {
    const Line* line;  // the line of the file in which the bar is written
    std::vector<std::string_view> words;
};

// What one instrument plays in a section.
struct Part {
    const Voice* instrument = nullptr;
    Glide level{0, 0};  // decibels from the section's start to its end
    std::vector<Bar> bars;
};

struct Section {
    const Line* line;         // the line of the file with which the section begins
    std::vector<Part> parts;  // one for each line of notes
    std::vector<Bar> chords;
    bool played = false;  // whether a line "play" names this section
};

struct Note {
    double start, length;           // in steps of the grid
    double semitone, level, delay;  // level: in decibels; delay: seconds by which the note comes later than `start`
    const Voice* instrument;
};

// Takes a sharp (#) or flat (b) off the beginning of the text, and raises or lowers `step` by a semitone. False if there is none.
bool EatAccidental(std::string_view& text, int& step) {
    if (text.empty() || (text[0] != '#' && text[0] != 'b')) return false;
    step += text[0] == '#' ? 1 : -1;
    text.remove_prefix(1);
    return true;
}

// Takes a note such as "F#" off the beginning of the text. Returns how many semitones it lies above C, or nothing if there is no note.
std::optional<int> EatNote(std::string_view& text) {
    static constexpr int steps[] = {9, 11, 0, 2, 4, 5, 7};
    if (text.empty() || text[0] < 'A' || text[0] > 'G') return {};
    int step = steps[text[0] - 'A'];
    text.remove_prefix(1);
    EatAccidental(text, step);
    return (step + 12) % 12;
}

// Reads a chord such as "F#m7", "G/B" or "Asus4". Empty if the text is none.
std::optional<Chord> ParseChord(std::string_view text) {
    static const std::map<std::string_view, std::vector<int>> kinds = {
        {"", {0, 4, 7}},
        {"m", {0, 3, 7}},
        {"7", {0, 4, 7, 10}},
        {"maj7", {0, 4, 7, 11}},
        {"m7", {0, 3, 7, 10}},
        {"6", {0, 4, 7, 9}},
        {"m6", {0, 3, 7, 9}},
        {"dim", {0, 3, 6}},
        {"dim7", {0, 3, 6, 9}},
        {"m7b5", {0, 3, 6, 10}},
        {"sus4", {0, 5, 7}},
        {"sus2", {0, 2, 7}},
        {"add9", {0, 4, 7, 14}},
        {"madd9", {0, 3, 7, 14}},
        {"7sus4", {0, 5, 7, 10}},
        {"9", {0, 4, 7, 10, 14}},
        {"m9", {0, 3, 7, 10, 14}},
        {"7b9", {0, 4, 7, 10, 13}},
        {"5", {0, 7, 12}},
    };
    const auto root = EatNote(text);
    if (!root) return {};
    Chord chord{*root, {}};
    const size_t slash = text.find('/');
    const auto kind = kinds.find(text.substr(0, slash));
    if (kind == kinds.end()) return {};
    for (int step : kind->second) chord.steps.push_back((*root + step) % 12);
    if (slash != text.npos) {
        std::string_view below = text.substr(slash + 1);
        const auto bass = EatNote(below);
        if (!bass || !below.empty()) return {};
        chord.bass = *bass;
    }
    return chord;
}

constexpr double kEchoBelow = 10;  // decibels: the echo has to be at least so much quieter than the music

class Composer {
public:
    explicit Composer(const PatchReader& reader) : _reader(reader) {
        for (const Line& line : reader.Lines()) Read(line);
        if (_sectionOrder.empty()) reader.Fail({1, {}}, "nothing is played: a line like \"play verse verse\" is missing");
        for (const auto& [name, line] : _sectionOrder) {
            const auto section = _sections.find(name);
            if (section == _sections.end()) reader.Fail(*line, fmt::format("there is no section \"{}\"", name));
            section->second.played = true;
            _starts.push_back(_lengthInSteps);
            Write(section->second);
        }
        for (const auto& [name, section] : _sections)
            if (!section.played) reader.Fail(*section.line, fmt::format("section \"{}\" is never played", name));
    }

    Clip Perform() const;

private:
    void Read(const Line& line);
    void ReadBars(const Line& line, size_t first, std::vector<Bar>& bars);
    void Write(const Section& section);
    void WritePart(const Part& part, const std::vector<std::pair<double, Chord>>& chords, size_t bars);
    double Pitch(const Bar& bar, std::string_view word, const Voice& instrument, const Chord* chord) const;
    // Removes the length from a word such as "c5:2" and returns it. Returns `otherwise` if the word has none.
    double Length(const Bar& bar, std::string_view& word, double otherwise) const;
    double Seconds(double steps) const;

    const PatchReader& _reader;
    const Line* _lineThatSetsEcho = &_reader.Lines()[0];  // named in the error when the echo is too loud
    // _echoSeconds: until the echo is gone.
    double _tempo = 100, _beatsInBar = 4, _beatUnit = 4, _stepsInWholeNote = 8, _swing = 0, _echoLevel = 0.25, _echoSeconds = 1.3;
    std::map<std::string_view, Voice> _instruments;
    std::map<std::string_view, Section> _sections;
    Section* _section = nullptr;
    // The names of the sections in playing order, each with the line that lists it.
    std::vector<std::pair<std::string_view, const Line*>> _sectionOrder;
    std::vector<Note> _notes;
    std::vector<double> _starts;  // when each section of the piece begins, in steps of the grid, as Note::start
    double _lengthInSteps = 0;
};

void Composer::Read(const Line& line) {
    const std::string& word = line.words[0];
    auto value = [&](size_t i, double least, double most) {
        if (i >= line.words.size()) _reader.Fail(line, fmt::format("\"{}\" lacks a value", word));
        const double number = _reader.Number(line, line.words[i]);
        if (number < least || number > most) _reader.Fail(line, fmt::format("{} goes from {} to {}", word, least, most));
        return number;
    };
    if (word == "music") return;
    if (word == "tempo") _tempo = value(1, 20, 400);
    else if (word == "meter") _beatsInBar = value(1, 1, 16), _beatUnit = value(2, 1, 16);
    else if (word == "grid") _stepsInWholeNote = value(1, 1, 64);
    else if (word == "swing") _swing = value(1, 0, 0.5);
    else if (word == "room") _echoLevel = value(1, 0, 2), _echoSeconds = value(2, 0.1, 6), _lineThatSetsEcho = &line;
    else if (word == "instrument") {
        if (line.words.size() < 3) _reader.Fail(line, "an instrument needs a name and what it is made of");
        _instruments[line.words[1]] = ParseVoice(_reader, line, 2);
    } else if (word == "section") {
        if (line.words.size() != 2) _reader.Fail(line, "a section needs one name");
        if (_sections.contains(line.words[1])) _reader.Fail(line, fmt::format("a second section \"{}\"", line.words[1]));
        _section = &_sections[line.words[1]];
        _section->line = &line;
    } else if (word == "play") {
        for (size_t i = 1; i < line.words.size(); ++i) _sectionOrder.emplace_back(line.words[i], &line);
    } else if (word == "chords" && _section) {
        ReadBars(line, 1, _section->chords);
    } else if (const auto instrument = _instruments.find(word); instrument != _instruments.end() && _section) {
        Part part{&instrument->second};
        size_t first = 1;
        if (line.words.size() > 1 && line.words[1] != "|") {
            const std::string_view level = line.words[first++];
            const size_t arrow = level.find('>');
            part.level.from = part.level.to = _reader.Number(line, level.substr(0, arrow));
            if (arrow != level.npos) part.level.to = _reader.Number(line, level.substr(arrow + 1));
        }
        ReadBars(line, first, part.bars);
        _section->parts.push_back(std::move(part));
    } else {
        _reader.Fail(line, fmt::format("\"{}\" is neither an instrument in a section nor known otherwise", word));
    }
}

void Composer::ReadBars(const Line& line, size_t first, std::vector<Bar>& bars) {
    if (first >= line.words.size() || line.words[first] != "|" || line.words.back() != "|" || line.words.size() < first + 3)
        _reader.Fail(line, "bars stand between \"|\"");
    for (size_t i = first; i + 1 < line.words.size(); ++i) {
        if (line.words[i] == "|") bars.push_back({&line, {}});
        else bars.back().words.emplace_back(line.words[i]);
    }
    for (size_t i = 0; i < bars.size(); ++i) {
        if (bars[i].words.empty()) _reader.Fail(line, "an empty bar; a silent one is written \"-\"");
        if (bars[i].words[0] != "%") continue;
        if (i == 0 || bars[i].words.size() > 1) _reader.Fail(line, "\"%\" stands alone and repeats the bar before it");
        bars[i].words = bars[i - 1].words;
    }
}

double Composer::Length(const Bar& bar, std::string_view& word, double otherwise) const {
    const size_t colon = word.find(':');
    if (colon == word.npos) return otherwise;
    const double length = _reader.Number(*bar.line, word.substr(colon + 1));
    if (length <= 0) _reader.Fail(*bar.line, fmt::format("\"{}\" has no length", word));
    word = word.substr(0, colon);
    return length;
}

// Returns a note's pitch in semitones. `word` is its name, or its place in the chord: "root", "third" and so on, or a number from 1 to 9.
double Composer::Pitch(const Bar& bar, std::string_view word, const Voice& instrument, const Chord* chord) const {
    double semitone = 0;
    if (ParseNote(word, semitone)) return semitone;
    if (!chord) _reader.Fail(*bar.line, fmt::format("\"{}\" is no note", word));
    // Moves a note of the chord by whole octaves, to the lowest place that is not below the instrument's `low`.
    const int low = static_cast<int>(instrument.low);
    auto upward = [&](int step) { return low + ((step - low) % 12 + 12) % 12; };
    static constexpr std::string_view names[] = {"root", "third", "fifth", "seventh"};
    if (word == "root") return upward(chord->bass);
    for (size_t i = 1; i < 4; ++i)
        if (word == names[i]) return upward(chord->steps[std::min(i, chord->steps.size() - 1)]);
    // "1" is the lowest note of the chord from `low` on, "2" the next one above it, and so on.
    if (word.size() == 1 && word[0] >= '1' && word[0] <= '9') {
        std::vector<int> places;
        for (int step : chord->steps) places.push_back(upward(step));
        std::sort(places.begin(), places.end());
        places.erase(std::unique(places.begin(), places.end()), places.end());
        const auto count = static_cast<size_t>(word[0] - '1');
        return places[count % places.size()] + 12 * static_cast<int>(count / places.size());
    }
    _reader.Fail(*bar.line, fmt::format("\"{}\" is no note", word));
}

void Composer::Write(const Section& section) {
    const double barLength = _beatsInBar * _stepsInWholeNote / _beatUnit;
    std::vector<std::pair<double, Chord>> chords;  // each chord, with the steps between the section's start and its own
    for (size_t i = 0; i < section.chords.size(); ++i) {
        const Bar& bar = section.chords[i];
        double at = 0;
        for (std::string_view word : bar.words) {
            const double length = Length(bar, word, barLength / static_cast<double>(bar.words.size()));
            const auto chord = ParseChord(word);
            if (!chord) _reader.Fail(*bar.line, fmt::format("\"{}\" is no chord", word));
            chords.emplace_back(static_cast<double>(i) * barLength + at, *chord);
            at += length;
        }
        if (std::abs(at - barLength) > 1e-6)
            _reader.Fail(*bar.line, fmt::format("chords of bar {} fill {} of {} steps", i + 1, at, barLength));
    }
    const size_t bars = section.chords.size();
    if (!bars) _reader.Fail(*section.line, "a section needs a line of chords");
    for (const Part& part : section.parts) WritePart(part, chords, bars);
    _lengthInSteps += static_cast<double>(bars) * barLength;
}

void Composer::WritePart(const Part& part, const std::vector<std::pair<double, Chord>>& chords, size_t bars) {
    const double barLength = _beatsInBar * _stepsInWholeNote / _beatUnit;
    // Six eighths are two beats of three.
    const double beat = _stepsInWholeNote / _beatUnit * (_beatUnit == 8 && std::fmod(_beatsInBar, 3) == 0 ? 3 : 1);
    if (part.bars.size() != bars) _reader.Fail(*part.bars[0].line, fmt::format("{} bars where the section has {}", part.bars.size(), bars));
    size_t chord = 0, last = _notes.size(), lastCount = 0;
    for (size_t i = 0; i < bars; ++i) {
        const Bar& bar = part.bars[i];
        double at = 0;
        for (std::string_view word : bar.words) {
            const std::string_view written = word;
            double accent = 0;
            if (word.ends_with('!')) accent = 2.5, word.remove_suffix(1);
            if (word.ends_with('?')) accent = -3.5, word.remove_suffix(1);
            const double length = Length(bar, word, word == "-" && bar.words.size() == 1 ? barLength : 1);
            const double start = static_cast<double>(i) * barLength + at;
            at += length;
            if (word == "-") {
                lastCount = 0;
                continue;
            }
            if (word == "~") {
                if (!lastCount) _reader.Fail(*bar.line, "\"~\" has no note to hold on");
                for (size_t k = last; k < last + lastCount; ++k) _notes[k].length += length;
                continue;
            }
            while (chord + 1 < chords.size() && chords[chord + 1].first <= start + 1e-6) ++chord;
            // Decibels: the bar's first beat is louder, notes between beats are softer.
            const double within = std::fmod(at - length, beat);
            const double weight = at - length == 0 ? 1 : within == 0 ? 0 : -1.6;
            const double level = part.level.from + (part.level.to - part.level.from) * start / (static_cast<double>(bars) * barLength);
            last = _notes.size();
            double delay = 0;
            for (std::string_view rest = word; !rest.empty(); delay += part.instrument->strum) {
                const size_t plus = std::min(rest.find('+'), rest.size());
                const double semitone = Pitch(bar, rest.substr(0, plus), *part.instrument, &chords[chord].second);
                _notes.push_back({_lengthInSteps + start, length, semitone, level + accent + weight, delay, part.instrument});
                rest.remove_prefix(std::min(plus + 1, rest.size()));
            }
            lastCount = _notes.size() - last;
            if (!lastCount) _reader.Fail(*bar.line, fmt::format("\"{}\" is no note", written));
        }
        if (std::abs(at - barLength) > 1e-6) _reader.Fail(*bar.line, fmt::format("bar {} fills {} of {} steps", i + 1, at, barLength));
    }
}

double Composer::Seconds(double steps) const {
    // With swing the first of two steps is the longer one.
    const double pair = std::floor(steps / 2) * 2, rest = steps - pair;
    const double swung = pair + (rest < 1 ? rest * (1 + _swing) : 1 + _swing + (rest - 1) * (1 - _swing));
    return swung * 60 / _tempo * 4 / _stepsInWholeNote;
}

Clip Composer::Perform() const {
    const auto length = static_cast<size_t>(std::lround(Seconds(_lengthInSteps) * kRate));
    Samples left(length), right(length), hall(length);
    Random hands(7);
    for (size_t n = 0; n < _notes.size(); ++n) {
        const Note& note = _notes[n];
        const Voice& instrument = *note.instrument;
        const double start = Seconds(note.start), hold = (Seconds(note.start + note.length) - start) * instrument.gate;
        const double pitch = Frequency(note.semitone);
        Random random(n + 1);
        const Samples sound = Play(instrument, {pitch, pitch}, hold, random);
        // Varies the moment by some milliseconds and the loudness by 0.7 dB, so that it doesn't sound like a machine.
        const double when = start + note.delay + 0.004 * (1 + hands.FromMinusOneToOne());
        const double gain = FromDecibels(instrument.level + note.level + 0.7 * hands.FromMinusOneToOne());
        const double angle = (instrument.pan + 1) * 0.125;
        const auto toLeft = static_cast<float>(gain * Sine(0.25 + angle)), toRight = static_cast<float>(gain * Sine(angle));
        const auto toHall = static_cast<float>(gain * instrument.far);
        size_t at = static_cast<size_t>(when * kRate) % length;
        for (float value : sound) {
            left[at] += value * toLeft;
            right[at] += value * toRight;
            hall[at] += value * toHall;
            if (++at == length) at = 0;
        }
    }
    // Sends the end of the piece through the echo first, without writing it to the clip, so that the start already carries the echo of the end.
    Room room(_echoSeconds, 1);
    Filter rumble[2], warmth[2];
    for (int i = 0; i < 2; ++i) rumble[i].Tune(38, 0.7), warmth[i].Tune(7500, 0.6);
    Clip clip{{Samples(length), Samples(length)}};
    const size_t lead = std::min(length, static_cast<size_t>((_echoSeconds + 1) * kRate));
    double played = 0, returned = 0;
    for (size_t i = length - lead; i < 2 * length; ++i) {
        const size_t at = i % length;
        double echo[2];
        room.Feed(hall[at], echo[0], echo[1]);
        const double dry[2] = {left[at], right[at]};
        played += dry[0] * dry[0] + dry[1] * dry[1];
        returned += _echoLevel * _echoLevel * (echo[0] * echo[0] + echo[1] * echo[1]);
        for (size_t c = 0; c < 2; ++c) {
            rumble[c].Feed(dry[c] + _echoLevel * echo[c]);
            warmth[c].Feed(rumble[c].High());
            if (i >= length) clip.channels[c][at] = static_cast<float>(warmth[c].Low());
        }
    }
    if (const double below = 10 * std::log10(played / std::max(returned, 1e-12)); below < kEchoBelow)
        _reader.Fail(*_lineThatSetsEcho,
            fmt::format("the hall is only {:.1f} dB below what is played, wanted {}: less \"room\"", below, kEchoBelow));
    Level(clip, kMusicLoudness, MeanLoudness);
    // Sections begin 20 ms before their first note.
    for (double start : _starts) clip.sections.push_back(static_cast<size_t>(std::max(0.0, Seconds(start) - 0.02) * kRate));
    return clip;
}

}  // namespace

Clip MakeMusic(const PatchReader& reader) { return Composer(reader).Perform(); }
