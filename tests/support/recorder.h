#pragma once
#include <SDL_audio.h>

#include <mutex>
#include <vector>

// Lets tests hear the game. It takes the loudspeaker's place and plays only as much as Read() asks for, so a busy machine hears the same as an
// idle one. Make it before the game that is to be heard, which needs the option `sound`.
class Recorder {
public:
    Recorder();
    ~Recorder();
    Recorder(const Recorder&) = delete;

    // Returns the next samples, left and right in turn; fewer if the loudspeaker is closed before `seconds` are over.
    std::vector<float> Read(double seconds);
    void SetPluggedIn(bool isPluggedIn);
    // While a test holds this lock, the game's other threads wait for the loudspeaker, as they do when a sound server hangs.
    std::recursive_mutex& Server() { return _server; }

    // These three answer the game in place of SDL: SDL_OpenAudioDevice and so on.
    SDL_AudioDeviceID Open(const SDL_AudioSpec& wanted, SDL_AudioSpec* got);
    void Close();
    SDL_AudioStatus GetStatus();

private:
    std::recursive_mutex _server;
    SDL_AudioSpec _speaker{};     // its callback is null while no loudspeaker is open
    std::vector<float> _waiting;  // samples that the loudspeaker has taken and not played yet
    bool _isPluggedIn = true;
};
