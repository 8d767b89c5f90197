#include <fmt/format.h>

#include "room.h"
#include "score.h"
#include "voice.h"

Clip MakeEffect(const PatchReader& reader) {
    Samples dry;
    double room = 0.1, size = 0.45, loudness = 0, round = 0;
    uint64_t seed = 1;
    for (const Line& line : reader.Lines()) {
        const std::string& first = line.words[0];
        if (first == "room" || first == "loudness" || first == "seed" || first == "loop") {
            if (line.words.size() < 2) reader.Fail(line, fmt::format("\"{}\" has no value", first));
            const double value = reader.Number(line, line.words[1]);
            if (first == "room") {
                room = value;
                if (line.words.size() > 2) size = reader.Number(line, line.words[2]);
                if (size < 0.05 || size > 4) reader.Fail(line, "a room's size goes from 0.05 to 4");
            } else if (first == "loudness") {
                if (std::abs(value) > 0.7) reader.Fail(line, "loudness goes from -0.7 to 0.7, so that clips stay alike");
                loudness = value;
            } else if (first == "loop") {
                round = value;
                if (round < 0.1 || round > 10) reader.Fail(line, "a loop lasts from 0.1 to 10 seconds");
            } else {
                seed = static_cast<uint64_t>(std::max(0.0, value));
            }
            continue;
        }
        const Voice voice = ParseVoice(reader, line, 0);
        Random random(seed * 1000 + static_cast<uint64_t>(line.number));
        const std::vector<Glide> pitches = voice.pitch.empty() ? std::vector<Glide>{{440, 440}} : voice.pitch;
        const size_t strokes = pitches.size() * static_cast<size_t>(voice.times);
        double next = voice.at, wait = voice.every;
        for (size_t i = 0; i < strokes; ++i, next += wait, wait *= voice.stretch) {
            const double up = std::exp2(voice.step * static_cast<double>(i / pitches.size()) / 12);
            const Glide& pitch = pitches[i % pitches.size()];
            const Samples sound = Play(voice, {pitch.from * up, pitch.to * up}, NaturalHold(voice), random);
            const double when = next + voice.scatter * (i ? random.Unit() : 0);
            if (when > 60) reader.Fail(line, fmt::format("stroke {} falls after more than a minute", i + 1));
            const auto start = static_cast<size_t>(when * kRate);
            if (dry.size() < start + sound.size()) dry.resize(start + sound.size());
            const auto gain = static_cast<float>(FromDecibels(voice.level + voice.fade * static_cast<double>(i)));
            for (size_t k = 0; k < sound.size(); ++k) dry[start + k] += gain * sound[k];
        }
    }
    if (dry.empty()) reader.Fail({1, {}}, "nothing sounds in this patch");

    const double seconds = 0.5 * size;
    Room hall(seconds, size);
    Filter rumble, warmth;
    rumble.Tune(110, 0.7);
    warmth.Tune(7000, 0.6);
    Samples out(dry.size() + static_cast<size_t>(room > 0 ? seconds * kRate : 0));
    for (size_t i = 0; i < out.size(); ++i) {
        const double value = i < dry.size() ? dry[i] : 0;
        double left = 0, right = 0;
        if (room > 0) hall.Feed(value, left, right);
        rumble.Feed(value + room * (left + right));
        warmth.Feed(rumble.High());
        out[i] = static_cast<float>(warmth.Low());
    }
    float peak = 0;
    for (float value : out) peak = std::max(peak, std::abs(value));
    if (peak == 0) reader.Fail({1, {}}, "nothing can be heard of this patch");
    if (round > 0) {  // a sound that is played in a loop: adds what rings after the end to the beginning
        const auto length = static_cast<size_t>(std::lround(round * kRate));
        for (size_t i = length; i < out.size(); ++i) out[i % length] += out[i];
        out.resize(length);
    } else {  // cuts off the end, which is too soft to be heard
        while (out.size() > 1 && std::abs(out.back()) < peak * 0.0015f) out.pop_back();
        const size_t fade = std::min<size_t>(out.size(), kRate / 100);
        for (size_t i = 0; i < fade; ++i) out[out.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
    }

    Clip clip{{std::move(out)}};
    Level(clip, kEffectLoudness + loudness, MaxLoudness);
    return clip;
}

bool IsMusic(const PatchReader& reader) { return !reader.Lines().empty() && reader.Lines()[0].words[0] == "music"; }
Clip MakeClip(const PatchReader& reader) { return IsMusic(reader) ? MakeMusic(reader) : MakeEffect(reader); }
