#include "engine/sound/music.h"

#define OV_EXCLUDE_STATIC_CALLBACKS
#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <numbers>

#include "engine/sound/audio_device.h"

namespace engine {

// A piece of music that is unpacked while it plays.
struct Music::Tune {
    std::string name;
    OggVorbis_File file{};
    float volume = 1;
    bool loop = true;
    float shown = 0;   // how far the piece has faded in, 0 to 1
    float change = 0;  // the speed of the fade, added to `shown` with each sample; negative while the piece fades out

    Tune() = default;
    Tune(const Tune&) = delete;
    ~Tune() { ov_clear(&file); }

    bool Open(const std::filesystem::path& path) {
        if (ov_fopen(path.c_str(), &file) != 0) return false;
        const vorbis_info* info = ov_info(&file, -1);
        return info && info->channels == 2 && info->rate == kSampleRate && ov_pcm_total(&file, -1) > 0;
    }

    // Goes on to the first section that begins after the sample `left`. The comments in the file
    // name the samples at which its sections begin.
    void SkipToSectionAfterSample(ogg_int64_t left) {
        const vorbis_comment* notes = ov_comment(&file, -1);
        constexpr std::string_view key = "SECTION=";
        for (int i = 0; notes && i < notes->comments; ++i) {
            const std::string_view note(notes->user_comments[i], static_cast<size_t>(notes->comment_lengths[i]));
            ogg_int64_t start = 0;
            if (!note.starts_with(key) || std::from_chars(note.data() + key.size(), note.data() + note.size(), start).ec != std::errc() ||
                start <= left)
                continue;
            ov_pcm_seek(&file, start);
            return;
        }
    }

    bool IsGone() const { return change < 0 && shown <= 0; }

    void AddTo(float* out, int frames, float loudness, float loudnessAtEnd) {
        const float swell = (loudnessAtEnd - loudness) / static_cast<float>(frames);
        bool again = false;  // whether the piece has just begun anew. If no sample follows then, the file has none, and the piece ends
        while (frames > 0 && !IsGone()) {
            float** read = nullptr;
            const auto got = static_cast<int>(ov_read_float(&file, &read, frames, nullptr));
            if (got == OV_HOLE) continue;  // a damaged place is skipped
            if (got <= 0) {
                if (!loop || again || ov_pcm_seek(&file, 0) != 0) shown = 0, change = -1;
                again = true;
                continue;
            }
            again = false;
            for (int i = 0; i < got; ++i, loudness += swell) {
                const bool isWhole = shown >= 1 && change >= 0;  // not fading, as most of the time: then no sine has to be computed
                if (!isWhole) shown = std::clamp(shown + change, 0.0f, 1.0f);
                const float gain = loudness * volume * (isWhole ? 1 : std::sin(shown * std::numbers::pi_v<float> / 2));
                for (int c = 0; c < 2; ++c) *out++ += gain * read[c][i];
            }
            frames -= got;
        }
    }
};

Music::Music() = default;
Music::~Music() = default;

bool Music::Play(const std::filesystem::path& file, std::string_view name, float volume, bool loops, bool hasLoudspeaker) {
    auto tune = std::make_unique<Tune>();
    if (!tune->Open(file)) return false;
    if (const auto left = _left.find(name); left != _left.end()) tune->SkipToSectionAfterSample(left->second);
    tune->name = name;
    tune->volume = volume;
    tune->loop = loops;
    tune->change = 1.0f / (0.02f * kSampleRate);
    const std::lock_guard lock(_mutex);
    FadeOutTunes();
    if (!hasLoudspeaker) _tunes.clear();  // without a loudspeaker the old pieces need not fade
    _tunes.push_back(std::move(tune));
    return true;
}

void Music::Stop() {
    const std::lock_guard lock(_mutex);
    FadeOutTunes();
}

void Music::FadeOutTunes() {
    for (auto& tune : _tunes) {
        if (tune->change >= 0) _left[tune->name] = ov_pcm_tell(&tune->file);
        tune->change = -1.0f / (1.2f * kSampleRate);
    }
}

void Music::SoftenFor(double seconds) {
    const std::lock_guard lock(_mutex);
    _softenedSamples = static_cast<int>(seconds * kSampleRate);
}

void Music::SetVolume(float volume) {
    const std::lock_guard lock(_mutex);
    _volume = std::clamp(volume, 0.0f, 1.0f);
}

bool Music::IsSilent(bool hasLoudspeaker) {
    const std::lock_guard lock(_mutex);
    return _volume <= 0 && (_presentVolume <= 0 || !hasLoudspeaker);
}

void Music::AddTo(float* out, int frames) {
    const std::lock_guard lock(_mutex);
    _softenedSamples = std::max(0, _softenedSamples - frames);
    const float wanted = _volume * (_softenedSamples ? 0.3f : 1.0f), step = static_cast<float>(frames) / (0.25f * kSampleRate),
                before = _presentVolume;
    _presentVolume = std::clamp(wanted, before - step, before + step);
    if (before <= 0 && _presentVolume <= 0) {  // switched off: tunes that fade out end at once, the others wait
        std::erase_if(_tunes, [](const auto& tune) { return tune->change < 0; });
        return;
    }
    for (auto& tune : _tunes) tune->AddTo(out, frames, before, _presentVolume);
    std::erase_if(_tunes, [](const auto& tune) { return tune->IsGone(); });
}

}  // namespace engine
