#include "support/recorder.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <cstdlib>

static Recorder* s_recorder = nullptr;

Recorder::Recorder() {
    setenv("SDL_AUDIODRIVER", "dummy", 1);  // SDL must be ready for sound also where there is none
    s_recorder = this;
}
Recorder::~Recorder() { s_recorder = nullptr; }

std::vector<float> Recorder::Read(double seconds) {
    const size_t count = static_cast<size_t>(seconds * 44100) * 2;
    const std::lock_guard lock(_server);
    while (_waiting.size() < count && GetStatus() == SDL_AUDIO_PLAYING) {
        const size_t before = _waiting.size();
        _waiting.resize(before + _speaker.size / sizeof(float));
        _speaker.callback(_speaker.userdata, reinterpret_cast<Uint8*>(&_waiting[before]), static_cast<int>(_speaker.size));
    }
    const auto end = _waiting.begin() + static_cast<std::ptrdiff_t>(std::min(count, _waiting.size()));
    std::vector<float> samples(_waiting.begin(), end);
    _waiting.erase(_waiting.begin(), end);
    return samples;
}

void Recorder::SetPluggedIn(bool isPluggedIn) {
    const std::lock_guard lock(_server);
    _isPluggedIn = isPluggedIn;
}

SDL_AudioDeviceID Recorder::Open(const SDL_AudioSpec& wanted, SDL_AudioSpec* got) {
    const std::lock_guard lock(_server);
    if (!_isPluggedIn) return SDL_SetError("no loudspeaker is plugged in"), 0;
    _waiting.clear();
    _speaker = wanted;
    _speaker.size = wanted.samples * wanted.channels * sizeof(float);
    if (got) *got = _speaker;
    return 2;  // as SDL counts
}

void Recorder::Close() {
    const std::lock_guard lock(_server);
    _speaker = {};
}

SDL_AudioStatus Recorder::GetStatus() {
    const std::lock_guard lock(_server);
    return _speaker.callback && _isPluggedIn ? SDL_AUDIO_PLAYING : SDL_AUDIO_STOPPED;
}

// In programs that use a Recorder, the game and the mixer library find these functions before SDL's own. While there is no Recorder they call
// SDL's own.
#define SDL_OWN(function) reinterpret_cast<decltype(&function)>(dlsym(RTLD_NEXT, #function))
extern "C" {

SDL_AudioDeviceID SDL_OpenAudioDevice(const char* name, int isCapture, const SDL_AudioSpec* wanted, SDL_AudioSpec* got, int changes) {
    if (s_recorder) return s_recorder->Open(*wanted, got);
    return SDL_OWN(SDL_OpenAudioDevice)(name, isCapture, wanted, got, changes);
}
void SDL_CloseAudioDevice(SDL_AudioDeviceID device) { s_recorder ? s_recorder->Close() : SDL_OWN(SDL_CloseAudioDevice)(device); }
SDL_AudioStatus SDL_GetAudioDeviceStatus(SDL_AudioDeviceID device) {
    return s_recorder ? s_recorder->GetStatus() : SDL_OWN(SDL_GetAudioDeviceStatus)(device);
}
void SDL_LockAudioDevice(SDL_AudioDeviceID device) { s_recorder ? s_recorder->Server().lock() : SDL_OWN(SDL_LockAudioDevice)(device); }
void SDL_UnlockAudioDevice(SDL_AudioDeviceID device) {
    s_recorder ? s_recorder->Server().unlock() : SDL_OWN(SDL_UnlockAudioDevice)(device);
}

}  // extern "C"
