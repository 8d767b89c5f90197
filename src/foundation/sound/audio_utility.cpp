#include "foundation/sound/audio_utility.h"

#include <algorithm>
#include <set>

#include "engine/sound.h"
#include "engine/templates.h"
#include "engine/tween.h"
#include "foundation/singleton.h"
#include "foundation/sound/music_place.h"

namespace Sound {

namespace {
struct LoadedClips {
    std::map<std::string, AudioClip, std::less<>> clips;
    std::set<std::string, std::less<>> missing;  // names without a sound file, each logged once
};

struct MusicState {
    std::string fight;  // the clip of the fight's music, which plays while no open view has music of its own
    bool isFightMusicLooped = true;
    std::vector<engine::Ref<MusicPlace>> places;  // of all open views, the newest last

    float fightVolume = 1, targetFightVolume = 1;  // volume of the fight's sounds: now, and at the end of the fade
    engine::Tween fade;

    // Fades the fight's sounds to the lowest volume that an open view sets for them (MusicPlace::fight). A sudden change would click.
    void FadeFightSounds() {
        float through = 1;
        for (const auto& place : places)
            if (place) through = std::min(through, place->fight);
        if (std::exchange(targetFightVolume, through) == through) return;
        fade.Stop();
        engine::Game& game = engine::Game::Current();
        fade = engine::Animate(game.World(), fightVolume, targetFightVolume, engine::Unscaled{0.25},
            [this, &game](float now) { game.GetSound().SetFightVolume(fightVolume = now); });
    }
    const MusicPlace* NewestPlaceWithMusic() const {
        const auto place = std::find_if(places.rbegin(), places.rend(), [](const auto& p) { return p && !p->clip.empty(); });
        return place == places.rend() ? nullptr : &**place;
    }
};
}  // namespace

const AudioClip* AudioUtility::LoadAudioClip(std::string_view audioClipName) {
    auto& [clips, missing] = Singleton::Of<LoadedClips>();
    if (const auto known = clips.find(audioClipName); known != clips.end()) return &known->second;
    // A missing sound is not remembered: the next call looks for its file again.
    engine::SoundPlayer& player = engine::Game::Current().GetSound();
    if (!player.Has(audioClipName)) {
        if (missing.emplace(audioClipName).second) engine::LogError("there is no sound \"{}\"", audioClipName);
        return nullptr;
    }
    player.Preload(audioClipName);
    const std::string name(audioClipName);
    return &clips.emplace(name, AudioClip{name}).first->second;
}

int SoundManager::PlayUISound(const AudioClip* clip, bool fanfare) {
    return clip ? GetGame().GetSound().PlayInterfaceSound(clip->name, {.fanfare = fanfare}) : 0;
}
int SoundManager::PlaySound(const AudioClip* clip) { return clip ? GetGame().GetSound().PlayEffect(clip->name) : 0; }
void SoundManager::PlayMusic(const AudioClip* clip, bool loop) {
    if (!clip) return;
    auto& here = Singleton::Of<MusicState>();
    here.fight = clip->name;
    here.isFightMusicLooped = loop;
    if (!here.NewestPlaceWithMusic()) GetGame().GetSound().PlayMusic(clip->name, 1, loop);
}
bool SoundManager::IsPlaying(int audioId) { return GetGame().GetSound().IsPlaying(audioId); }
void SoundManager::SetMusicVolume(float volume) { GetGame().GetSound().SetMusicVolume(volume); }
void SoundManager::SetSoundVolume(float volume) { GetGame().GetSound().SetEffectsVolume(volume); }

int PlayUISound(AudioClipName name, bool fanfare) {
    return SingleBehaviour::Of<SoundManager>().PlayUISound(AudioUtility::GetAudioClip(name), fanfare);
}

void ToggleSound::Created() {
    if (!toggle) toggle = Owner().Get<engine::Toggle>();
    if (toggle) toggle->alsoOnChange.push_back([this](bool) { PlaySound(); });
}
void ToggleSound::PlaySound() { PlayUISound(AudioClipName::button_click); }

void MusicPlace::Enabled() {
    auto& here = Singleton::Of<MusicState>();
    here.places.emplace_back(this);
    if (!clip.empty()) GetGame().GetSound().PlayMusic(clip, volume);
    here.FadeFightSounds();
}

void MusicPlace::Disabled() {
    auto& here = Singleton::Of<MusicState>();
    std::erase_if(here.places, [this](const auto& place) { return !place || place == this; });
    engine::SoundPlayer& player = GetGame().GetSound();
    here.FadeFightSounds();
    if (clip.empty()) return;
    if (const MusicPlace* place = here.NewestPlaceWithMusic()) player.PlayMusic(place->clip, place->volume);
    else if (!here.fight.empty()) player.PlayMusic(here.fight, 1, here.isFightMusicLooped);
}

void SoundWhenShown::Enabled() {
    if (onStage) SingleBehaviour::Of<SoundManager>().PlaySound(AudioUtility::GetAudioClip(clip));
    else PlayUISound(clip, fanfare);
}

void RegisterSound(engine::Game& game) {
    game.GetTemplates().Register<ToggleSound>();
    game.GetTemplates().Register<SoundWhenShown>();
    game.GetTemplates().Register<MusicPlace>();
}

}  // namespace Sound
