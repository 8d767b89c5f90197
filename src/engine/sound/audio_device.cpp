#include "engine/sound/audio_device.h"

#include <SDL.h>
#include <SDL_mixer.h>
#include <dlfcn.h>

#include <chrono>
#include <thread>
#include <utility>

namespace engine {

// Takes ALSA's messages and drops them. Without a loudspeaker it would write its whole search to the terminal; the game logs one line.
static void IgnoreMessage(const char*, int, const char*, int, const char*, ...) {}
// Keeps the ALSA library from writing its messages to the terminal. The sound itself is not changed.
static void SilenceAlsa() {
    void* alsa = dlopen("libasound.so.2", RTLD_LAZY);  // never closed: SDL uses the same one
    void* handler = alsa ? dlsym(alsa, "snd_lib_error_set_handler") : nullptr;
    if (handler) reinterpret_cast<int (*)(decltype(&IgnoreMessage))>(handler)(IgnoreMessage);
}

// The newest job, for which the next one waits, and whether the jobs so far have left the device open.
struct AudioDeviceThread::LatestJobState {
    Result result;
    bool isDeviceOpen = false;
};

AudioDeviceThread::Result AudioDeviceThread::Open() {
    SilenceAlsa();
    return StartJob([](bool& isDeviceOpen) -> std::string {
        const bool isReady = SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
        isDeviceOpen = isReady && Mix_OpenAudioDevice(kSampleRate, AUDIO_F32SYS, 2, 1024, nullptr, 0) == 0;
        if (isDeviceOpen) return {};
        const std::string error = SDL_GetError();
        if (isReady) SDL_QuitSubSystem(SDL_INIT_AUDIO);
        return error.empty() ? "no device" : error;
    });
}

AudioDeviceThread::Result AudioDeviceThread::Close() {
    return StartJob([](bool& isDeviceOpen) -> std::string {
        if (std::exchange(isDeviceOpen, false)) {
            Mix_CloseAudio();
            SDL_QuitSubSystem(SDL_INIT_AUDIO);
        }
        return {};
    });
}

bool AudioDeviceThread::IsDone(const Result& job, int milliseconds) {
    return job.wait_for(std::chrono::milliseconds(milliseconds)) == std::future_status::ready;
}

AudioDeviceThread::Result AudioDeviceThread::StartJob(std::string (*job)(bool& isDeviceOpen)) {
    static LatestJobState& last = *new LatestJobState;  // never freed, as a job that hangs still uses it when the game ends
    std::packaged_task<std::string()> task([before = last.result, job] {
        if (before.valid()) before.wait();
        return job(last.isDeviceOpen);
    });
    last.result = task.get_future().share();
    std::thread(std::move(task)).detach();
    return last.result;
}

}  // namespace engine
