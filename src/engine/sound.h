#pragma once
// What is heard: one piece of music that fades into the next, effects of the stage, and sounds of the interface. Clips are the art build's
// sounds/<clip>.wav, music <clip>.ogg. Without a loudspeaker everything works and is silent.
#include <filesystem>
#include <memory>
#include <string_view>

namespace engine {

struct SoundOptions {
    bool fanfare = false;  // the music is softer while this sound plays
    bool loops = false;    // until it is stopped
};

class SoundPlayer {
public:
    SoundPlayer(std::filesystem::path sounds, bool audible);
    ~SoundPlayer();
    bool Has(std::string_view clip);
    void Preload(std::string_view clip);  // only for sounds: music is read while it plays
    // Does nothing while that piece is playing. A piece that was broken off continues with its next section, so that the player does not
    // hear the same beginning a hundred times in an evening.
    void PlayMusic(std::string_view clip, float volume = 1, bool loop = true);
    void StopMusic();
    int PlayEffect(std::string_view clip);                                 // an id, 0 when there is no such clip
    int PlayInterfaceSound(std::string_view clip, SoundOptions how = {});  // an id, 0 when there is no such clip
    void Stop(int id);
    bool IsPlaying(int id);
    bool IsPlaying(std::string_view clip);
    void SetMusicVolume(float volume);
    void SetEffectsVolume(float volume);  // of effects and interface sounds
    void SetFightVolume(float volume);    // of the fight's sounds alone, 0 to 1: lower while a page covers the fight
    int CountTooLoudSpans() const;        // how many spans of 10 ms were so loud that they had to be softened
    void SetPaused(bool paused);

private:
    struct Data;
    std::unique_ptr<Data> _data;
};

}  // namespace engine
