#include "foundation/sound/audio_utility.h"

#include "engine/sound.h"
#include "engine/templates.h"
#include "foundation/singleton.h"

namespace Sound {

namespace {
struct LoadedClips {
    std::map<std::string, AudioClip, std::less<>> clips;
};
}  // namespace

const AudioClip* AudioUtility::LoadAudioClip(std::string_view audioClipName) {
    auto& clips = Singleton::Of<LoadedClips>().clips;
    if (const auto known = clips.find(audioClipName); known != clips.end()) return &known->second;
    // A miss is not kept: the next call looks again.
    engine::SoundPlayer& player = engine::Game::Current().GetSound();
    if (!player.Has(audioClipName)) return nullptr;
    player.Preload(audioClipName);
    const std::string name(audioClipName);
    return &clips.emplace(name, AudioClip{name}).first->second;
}

int SoundManager::PlayUISound(const AudioClip* clip, bool fanfare) { return clip ? GetGame().GetSound().PlayInterface(clip->name, fanfare) : 0; }
int SoundManager::PlaySound(const AudioClip* clip) { return clip ? GetGame().GetSound().PlayEffect(clip->name) : 0; }
void SoundManager::PlayMusic(const AudioClip* clip, bool loop) { if (clip) GetGame().GetSound().PlayMusic(clip->name, 1, loop); }
void SoundManager::StopSound(int audioId) { GetGame().GetSound().Stop(audioId); }
bool SoundManager::IsPlaying(int audioId) { return GetGame().GetSound().IsPlaying(audioId); }
void SoundManager::SetMusicVolume(float volume) { GetGame().GetSound().SetMusicVolume(volume); }
void SoundManager::SetSoundVolume(float volume) { GetGame().GetSound().SetEffectsVolume(volume); }

int PlayUISound(AudioClipName name, bool fanfare) { return SingleBehaviour::Of<SoundManager>().PlayUISound(AudioUtility::GetAudioClip(name), fanfare); }

void ToggleSound::Created() {
    if (!toggle) toggle = Owner().Get<engine::Toggle>();
    if (toggle) toggle->alsoOnChange.push_back([this](bool) { PlaySound(); });
}
void ToggleSound::PlaySound() { PlayUISound(AudioClipName::button_click); }

void SoundWhenShown::Enabled() { PlayUISound(clip, fanfare); }

void RegisterSound(engine::Game& game) {
    game.GetTemplates().Register<ToggleSound>();
    game.GetTemplates().Register<SoundWhenShown>();
}

}  // namespace Sound
