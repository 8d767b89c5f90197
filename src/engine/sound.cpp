#include "engine/sound.h"

#include <SDL.h>
#include <SDL_mixer.h>

#include <array>
#include <atomic>
#include <cmath>
#include <limits>
#include <map>

#include "engine/game.h"
#include "engine/log.h"
#include "engine/sound/audio_device.h"
#include "engine/sound/music.h"

namespace engine {

namespace {

constexpr int kHeader = 44;  // bytes at the beginning of a built sound file; plain samples follow
constexpr int kEffectChannels = 20, kInterfaceChannels = 8, kChannels = kEffectChannels + kInterfaceChannels;
constexpr double kLongClipSeconds = 0.3;  // seconds from which on a clip is long: it is softer when many start at once, and keeps its pitch
constexpr SDL_AudioDeviceID kSpeaker = 2;  // what SDL calls the first device that is opened; the mixer keeps the number to itself

// Whether a SoundPlayer has the loudspeaker. The mixer library knows only one, so the SoundPlayers of other games are silent meanwhile.
bool s_speakerTaken = false;

struct Clip {
    Mix_Chunk* chunk = nullptr;  // the clip's samples; always null without a loudspeaker
    // The same clip a little lower and higher. They take turns, so that what is heard a thousand times does not tire. Only for short clips.
    std::array<std::vector<float>, 4> variants;
    std::array<Mix_Chunk, 4> variantChunks{};  // the samples in `variants`, in the form that the mixer plays
    double seconds = 0;                        // 0: the file is broken
    // recentPlays: how often the clip was played just now; each play counts less and less, and nothing after half a second.
    double lastStart = -1e9, recentPlays = 0, lastUsed = 0;
    int lastPlayId = 0;
    int takes = 0, take = 0;  // the number of recordings of this sound, and the one that was heard last
};

// Returns the stereo samples of a clip as they sound at another speed.
std::vector<float> Resample(const Mix_Chunk& chunk, double speed) {
    const auto* in = reinterpret_cast<const float*>(chunk.abuf);
    const size_t frames = chunk.alen / kFrameBytes;
    std::vector<float> out;
    for (double at = 0; at + 1 < static_cast<double>(frames); at += speed) {
        const auto i = static_cast<size_t>(at);
        for (size_t c = 0; c < 2; ++c)
            out.push_back(std::lerp(in[2 * i + c], in[2 * i + 2 + c], static_cast<float>(at - static_cast<double>(i))));
    }
    return out;
}

// Where the mix gets too loud it is pressed below full scale instead of being cut off. Returns in how many moments of 10 ms that was so.
int LimitPeaks(float* samples, int count) {
    constexpr float knee = 0.75f, rest = 0.98f - knee;
    constexpr int moment = 2 * kSampleRate / 100;
    int softened = 0;
    for (int i = 0, last = -1; i < count; ++i) {
        const float size = std::abs(samples[i]);
        if (size <= knee) continue;
        samples[i] = std::copysign(knee + rest * std::tanh((size - knee) / rest), samples[i]);
        if (std::exchange(last, i / moment) != i / moment) ++softened;
    }
    return softened;
}

void MixMusic(void* music, Uint8* out, int bytes) { static_cast<Music*>(music)->AddTo(reinterpret_cast<float*>(out), bytes / kFrameBytes); }

struct Channel {
    int id = 0;         // 0: no sound was played here yet, or the last one was told to stop
    double ends = 0;    // Now() when the sound ends
    float volume = 1;   // the share of its full volume that the sound gets beside others
    std::string round;  // the name of the sound's clip if it loops until it is stopped; else empty
};

}  // namespace

struct SoundPlayer::Data {
    std::filesystem::path folder;
    bool loud = false;              // whether the loudspeaker is open
    bool isSpeakerWatched = false;  // whether SDL reports when the loudspeaker is unplugged
    int speakerCount = 0;           // the number of loudspeakers that the machine had at the last look
    bool wantsSound = false;        // sound is wanted: a loudspeaker that has gone is opened again
    bool isMissingLogged = false;   // whether the log already says that there is no loudspeaker
    bool isPaused = false;
    AudioDeviceThread::Result opening, closing;               // ready when the loudspeaker has been opened, and when it has been closed
    double nextUpdate = 0;                                    // when to check the loudspeaker again, as Now() counts
    float effectsVolume = 1, fightVolume = 1;                 // 0 to 1. Effects of the fight are multiplied by both
    double recentLongEffects = 0, lastLongEffectTime = -1e9;  // the number of long effects that have just begun, and when the last one did
    std::atomic<int> tooLoudSpans = 0;                        // spans of 10 ms that were too loud
    std::atomic<uint64_t> lastMixed = 0;                      // when the loudspeaker last asked for samples, in SDL's milliseconds
    std::map<std::string, Clip, std::less<>> clips;
    std::array<Channel, kChannels> channels;
    int lastId = 0;  // the id of the sound that was started last
    Music music;
    std::string tune;  // the music that is wanted, also while nothing can be heard

    // The time of the game's clock. So sounds last equally long with and without a loudspeaker.
    static double Now() {
        const Game* game = Game::CurrentOrNone();
        return game ? game->UnscaledNow() : 0;
    }

    std::filesystem::path File(std::string_view clip) const { return folder / (std::string(clip) + ".wav"); }
    std::filesystem::path MusicFile(std::string_view clip) const { return folder / (std::string(clip) + ".ogg"); }

    void OpenSpeaker() {
        constexpr int kPatience = 250;  // milliseconds to wait for the loudspeaker, which as a rule opens at once
        if (s_speakerTaken) return;
        s_speakerTaken = true;
        opening = AudioDeviceThread::Open();
        FinishOpeningSpeaker(kPatience);
    }

    // Starts the sound once the loudspeaker is open. Waits for that no longer than the given time; UpdateSpeaker tries again later.
    void FinishOpeningSpeaker(int waitMilliseconds) {
        if (!opening.valid() || !AudioDeviceThread::IsDone(opening, waitMilliseconds)) return;
        if (const std::string error = std::exchange(opening, {}).get(); !error.empty()) {
            s_speakerTaken = false;
            if (!std::exchange(isMissingLogged, true)) LogInfo("no sound: {}", error);
            return;
        }
        loud = true;
        isMissingLogged = false;
        isSpeakerWatched = SDL_GetAudioDeviceStatus(kSpeaker) == SDL_AUDIO_PLAYING;
        speakerCount = SDL_GetNumAudioDevices(0);
        lastMixed = SDL_GetTicks64();
        Mix_AllocateChannels(kChannels);
        Mix_HookMusic(MixMusic, &music);
        Mix_SetPostMix(
            [](void* data, Uint8* out, int bytes) {
                static_cast<Data*>(data)->lastMixed = SDL_GetTicks64();
                static_cast<Data*>(data)->tooLoudSpans +=
                    LimitPeaks(reinterpret_cast<float*>(out), bytes / static_cast<int>(sizeof(float)));
            },
            this);
        for (int i = 0; i < kChannels; ++i) {
            if (!channels[i].id || channels[i].round.empty()) continue;
            if (const Clip* clip = Find(channels[i].round)) Mix_PlayChannel(i, clip->chunk, -1);
            SetChannelVolume(i);
        }
    }

    void CloseSpeaker() {
        if (std::exchange(loud, false)) {
            Mix_HookMusic(nullptr, nullptr);
            Mix_SetPostMix(nullptr, nullptr);
            Mix_HaltChannel(-1);
        } else if (!opening.valid()) {
            return;
        }
        opening = {};
        closing = AudioDeviceThread::Close();
        s_speakerTaken = false;
    }

    // Whether nothing can be heard. The loudspeaker is closed then, for its thread wakes 43 times a second.
    bool IsSilent() { return isPaused || (effectsVolume <= 0 && music.IsSilent(loud)); }

    // Whether the open loudspeaker was unplugged or its sound server has ended. SDL 2 says so itself. For SDL 3 it goes on playing: PulseAudio then
    // has one loudspeaker fewer, and PipeWire asks for no more samples.
    bool HasSpeakerGone() {
        const int before = std::exchange(speakerCount, SDL_GetNumAudioDevices(0));
        return (isSpeakerWatched && SDL_GetAudioDeviceStatus(kSpeaker) == SDL_AUDIO_STOPPED) || speakerCount < before ||
               SDL_GetTicks64() > lastMixed + 5000;
    }

    // Opens or closes the loudspeaker when that has become necessary; looks every 10 s. While the game runs for days, headphones
    // are pulled out and sound servers are restarted.
    void UpdateSpeaker() {
        FinishOpeningSpeaker(0);
        if (!wantsSound || Now() < nextUpdate) return;
        nextUpdate = Now() + 10;
        if (loud) FreeUnusedClips();
        const bool isSilent = IsSilent();
        if (isSilent || (loud && HasSpeakerGone())) CloseSpeaker();
        if (!loud && !isSilent && !opening.valid()) OpenSpeaker();
    }

    // Opens or closes the loudspeaker at once when that is necessary, instead of at the next look after up to 10 s.
    void UpdateSpeakerNow() {
        nextUpdate = 0;
        UpdateSpeaker();
    }

    // Frees the clips that were not heard for some minutes.
    void FreeUnusedClips() {
        for (auto& [name, clip] : clips) {
            if (!clip.chunk || Now() - clip.lastUsed < clip.seconds + 180) continue;
            Mix_FreeChunk(std::exchange(clip.chunk, nullptr));
            clip.variants = {};
        }
    }

    // Null if the clip has no file or a broken one. A missing file is looked for again at the next call.
    Clip* Find(std::string_view name) {
        auto known = clips.find(name);
        if (known == clips.end()) {
            std::error_code error;
            const auto size = std::filesystem::file_size(File(name), error);
            if (error) return nullptr;
            known = clips.emplace(name, Clip()).first;
            if (size <= kHeader) LogError("sound {} is empty", File(name).string());
            else known->second.seconds = static_cast<double>(size - kHeader) / 2 / kSampleRate;
        }
        Clip& clip = known->second;
        if (clip.seconds <= 0) return nullptr;
        clip.lastUsed = Now();
        if (loud && !clip.chunk && !(clip.chunk = Mix_LoadWAV(File(name).c_str()))) {
            LogError("sound {}: {}", File(name).string(), Mix_GetError());
            clip.seconds = 0;
            return nullptr;
        }
        return &clip;
    }

    // One of the recordings of a clip, never the same twice in a row: "hit.2" and "hit.3" lie beside "hit".
    Clip& NextTake(Clip& clip, std::string_view name) {
        const auto other = [&](int take) { return std::string(name) + "." + std::to_string(take + 1); };
        if (!clip.takes)
            while (std::filesystem::exists(File(other(++clip.takes)))) {}
        if (clip.takes > 1) clip.take = (clip.take + 1 + lastId % (clip.takes - 1)) % clip.takes;
        Clip* take = clip.take ? Find(other(clip.take)) : nullptr;
        return take ? *take : clip;
    }

    bool IsBusy(int place) const { return loud ? Mix_Playing(place) != 0 : channels[place].id && channels[place].ends > Now(); }

    // The share of its volume that an effect gets. When a stage begins, many skills are cast at once: each long effect is softer the more
    // of them have just begun, and short ones are a little softer beside them.
    float VolumeShareFor(const Clip& clip, double now) {
        const double begun = recentLongEffects * std::exp(-(now - lastLongEffectTime) / 0.4);
        if (clip.seconds < kLongClipSeconds) return static_cast<float>(std::pow(10, -2.0 / 20 * std::min(begun, 1.5)));
        recentLongEffects = begun + 1;
        lastLongEffectTime = now;
        return static_cast<float>(std::pow(10, -4.0 / 20 * std::min(begun, 4.0)));
    }

    int Play(std::string_view name, bool onStage, bool loops = false) {
        const int first = onStage ? 0 : kEffectChannels, count = onStage ? kEffectChannels : kInterfaceChannels;
        UpdateSpeaker();
        Clip* clip = Find(name);
        if (!clip) return 0;
        const double now = Now();
        // Many sounds of one kind together must not add up to a bang: within 15 ms they are one, and those that follow closely are softer.
        if (now - clip->lastStart < 0.015 && PlayingChannel(clip->lastPlayId)) return clip->lastPlayId;
        clip->recentPlays *= std::exp(-(now - clip->lastStart) / 0.12);
        const float volume = (onStage ? VolumeShareFor(*clip, now) : 1) / (1 + 1.5f * static_cast<float>(clip->recentPlays));
        clip->recentPlays += 1;
        clip->lastStart = now;

        int place = first;  // a free channel, or the one that ends next: many clicks must not cut off a looping sound or a fanfare
        for (int i = first; i < first + count; ++i) {
            if (!IsBusy(i)) {
                place = i;
                break;
            }
            if (channels[i].ends < channels[place].ends) place = i;
        }
        Clip& take = NextTake(*clip, name);
        channels[place] = {
            ++lastId, loops ? std::numeric_limits<double>::max() : now + take.seconds, volume, std::string(loops ? name : "")};
        if (loud) {
            Mix_HaltChannel(place);
            SetChannelVolume(place);
            const int variant =
                take.seconds < kLongClipSeconds && !loops ? static_cast<int>(lastId * 3 % (std::size(take.variants) + 1)) : 0;
            Mix_PlayChannel(place, variant ? &PitchVariant(take, variant - 1) : take.chunk, loops ? -1 : 0);
        }
        return clip->lastPlayId = lastId;
    }

    // The clip a little lower or higher. Makes the variant when it is first needed.
    static Mix_Chunk& PitchVariant(Clip& clip, int variant) {
        auto& samples = clip.variants[variant];
        if (samples.empty()) {
            static constexpr double speeds[] = {0.982, 1.009, 0.991, 1.018};  // a third of a semitone: more would be out of tune
            samples = Resample(*clip.chunk, speeds[variant]);
            clip.variantChunks[variant] = {
                0, reinterpret_cast<Uint8*>(samples.data()), static_cast<Uint32>(samples.size() * sizeof(float)), MIX_MAX_VOLUME};
        }
        return clip.variantChunks[variant];
    }

    // Passes the volume of the channel with this index on to the mixer, after one of the volumes that it depends on has changed.
    void SetChannelVolume(int place) {
        const float heard = effectsVolume * (place < kEffectChannels ? fightVolume : 1);
        Mix_Volume(place, static_cast<int>(std::lround(MIX_MAX_VOLUME * heard * channels[place].volume)));
    }

    Channel* PlayingChannel(int id) {
        for (int i = 0; id && i < kChannels; ++i)
            if (channels[i].id == id) return IsBusy(i) ? &channels[i] : nullptr;
        return nullptr;
    }
};

SoundPlayer::SoundPlayer(std::filesystem::path sounds, bool audible) : _data(std::make_unique<Data>()) {
    _data->folder = std::move(sounds);
    _data->wantsSound = audible;
    _data->UpdateSpeakerNow();
}

SoundPlayer::~SoundPlayer() {
    constexpr int kPatience = 1000;
    _data->CloseSpeaker();
    if (_data->closing.valid() && !AudioDeviceThread::IsDone(_data->closing, kPatience))
        return;  // the device may still use the clips: the system frees them at the end of the program
    for (auto& [name, clip] : _data->clips) Mix_FreeChunk(clip.chunk);
}

bool SoundPlayer::Has(std::string_view clip) {
    std::error_code none;
    return std::filesystem::is_regular_file(_data->File(clip), none) || std::filesystem::is_regular_file(_data->MusicFile(clip), none);
}

void SoundPlayer::Preload(std::string_view clip) { _data->Find(clip); }

void SoundPlayer::PlayMusic(std::string_view clip, float volume, bool loop) {
    Data& d = *_data;
    if (clip == d.tune || !Has(clip)) return;
    d.tune = loop ? clip : "";
    if (d.wantsSound && !d.music.Play(d.MusicFile(clip), clip, volume, loop, d.loud))
        LogError("{} is no music", d.MusicFile(clip).string());
}

void SoundPlayer::StopMusic() {
    _data->tune.clear();
    _data->music.Stop();
}

int SoundPlayer::PlayEffect(std::string_view clip) { return _data->Play(clip, true); }

int SoundPlayer::PlayInterfaceSound(std::string_view clip, SoundOptions how) {
    const int id = _data->Play(clip, false, how.loops);
    if (id && how.fanfare && _data->effectsVolume > 0)
        _data->music.SoftenFor(0.7 * _data->Find(clip)->seconds);  // the music gets louder again while the last chord of the fanfare fades
    return id;
}

void SoundPlayer::Stop(int id) {
    Channel* channel = _data->PlayingChannel(id);
    if (!channel) return;
    channel->id = 0;
    if (_data->loud) Mix_FadeOutChannel(static_cast<int>(channel - _data->channels.data()), 40);  // a cut would click
}

bool SoundPlayer::IsPlaying(int id) { return _data->PlayingChannel(id) != nullptr; }

bool SoundPlayer::IsPlaying(std::string_view clip) {
    if (!clip.empty() && clip == _data->tune) return true;
    const auto known = _data->clips.find(clip);
    return known != _data->clips.end() && IsPlaying(known->second.lastPlayId);
}

void SoundPlayer::SetMusicVolume(float volume) {
    _data->music.SetVolume(volume);
    if (volume > 0) _data->UpdateSpeakerNow();  // at 0 the loudspeaker stays open until the music has faded out
}

void SoundPlayer::SetEffectsVolume(float volume) {
    _data->effectsVolume = std::clamp(volume, 0.0f, 1.0f);
    for (int i = 0; _data->loud && i < kChannels; ++i) _data->SetChannelVolume(i);
    if (volume > 0) _data->UpdateSpeakerNow();
}

void SoundPlayer::SetFightVolume(float volume) {
    _data->fightVolume = std::clamp(volume, 0.0f, 1.0f);
    for (int i = 0; _data->loud && i < kEffectChannels; ++i) _data->SetChannelVolume(i);
}

int SoundPlayer::CountTooLoudSpans() const { return _data->tooLoudSpans; }

void SoundPlayer::SetPaused(bool paused) {
    _data->isPaused = paused;
    _data->UpdateSpeakerNow();
}

}  // namespace engine
