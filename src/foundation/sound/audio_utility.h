#pragma once
// The game's sounds by name, and how they are played:
//
//   Sound::PlayUISound(AudioClipName::equip);
//   SingleBehaviour::Of<Sound::SoundManager>().PlayMusic(AudioUtility::GetAudioClip(AudioClipName::bgm_boss_stage));
//
// A name without a sound file gives null, and playing null does nothing.
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "engine/describe.h"
#include "engine/object.h"
#include "engine/task.h"
#include "engine/widgets.h"

namespace Sound {

// All sounds and pieces of music. Each member has the name of its sound file.
ENUM(AudioClipName, bgm_prologue, bgm_normal_stage, bgm_boss_stage, button_click, hit_enemy, pickup_gold, enhance_stat, equip,
    congratulation, find_relic, gacha, roulette, skill_1, skill_2, skill_3, skill_4, skill_5, skill_6, skill_7, skill_8, skill_9, skill_9_1,
    skill_10, skill_11, skill_12, skill_15, hero_1_attack, hero_1_get_hurt, hero_1_skill, hero_1_die, hero_2_attack, hero_2_get_hurt,
    hero_2_skill, hero_2_die, hero_3_attack, hero_3_get_hurt, hero_3_skill, hero_3_die, hero_4_attack, hero_4_get_hurt, hero_4_skill,
    hero_4_die, hero_5_attack, hero_5_get_hurt, hero_5_skill, hero_5_die, hero_6_attack, hero_6_get_hurt, hero_6_skill, hero_6_die,
    hero_7_attack, hero_7_get_hurt, hero_7_skill, hero_7_die, hero_8_attack, hero_8_get_hurt, hero_8_skill, hero_8_die, timer, stamp, slip,
    prize_chest, star_found, mask_down, bouquet, fog_away, key_turn, grade_up, gate, ticket_punched, candle_lit, cloth_off, soul,
    fruit_picked, word_complete, prize_box, giant_wakes, sweets, cart, recruit, glue, envelope, boss_comes, defeat, boss_step)

// A sound that is loaded; the same object for the same name.
struct AudioClip {
    std::string name;
};

// Finds sounds by their names.
class AudioUtility {
public:
    static const AudioClip* GetAudioClip(AudioClipName audioClipName) { return LoadAudioClip(engine::EnumName(audioClipName)); }
    static const AudioClip* LoadAudioClip(std::string_view audioClipName);
    static engine::Task<const AudioClip*> GetAudioClipAsync(AudioClipName audioClipName) { co_return GetAudioClip(audioClipName); }
    static engine::Task<const AudioClip*> LoadAudioClipAsync(std::string audioClipName) { co_return LoadAudioClip(audioClipName); }
};

class SoundManager : public engine::Component {
public:
    int PlayUISound(const AudioClip* clip, bool fanfare = false);  // returns an id for SoundPlayer::Stop, 0 when nothing plays
    int PlaySound(const AudioClip* clip);                          // plays a sound of the fight
    // Sets the music of the fight, which waits while an open view has music of its own.
    void PlayMusic(const AudioClip* clip, bool loop = true);
    bool IsPlaying(int audioId);
    void SetMusicVolume(float volume);  // 0 to 1
    void SetSoundVolume(float volume);  // of effects and interface
};

int PlayUISound(AudioClipName name, bool fanfare = false);

// Plays the click of a button whenever a toggle is switched on or off: `toggle` or, if that is empty, the toggle of the same object.
class ToggleSound : public engine::Component {
public:
    void PlaySound();
    engine::Ref<engine::Toggle> toggle;
    DESCRIBE(ToggleSound, (toggle, Optional))

protected:
    void Created() override;
};

// Plays a sound each time its object appears: <has.SoundWhenShown clip="congratulation" fanfare="true"/>
class SoundWhenShown : public engine::Component {
public:
    AudioClipName clip = AudioClipName::congratulation;
    bool fanfare = false;  // true: the music is softer while this sound plays
    bool onStage = false;  // played as one of the fight's sounds, which open views can make softer (MusicPlace)
    DESCRIBE(SoundWhenShown, clip, fanfare, onStage)

protected:
    void Enabled() override;
};

void RegisterSound(engine::Game& game);

}  // namespace Sound

using Sound::AudioClipName, Sound::AudioUtility;
