#pragma once
// The way to the system's loudspeaker. Its sound server may be busy, hang or have gone, and closing waits until the last samples are played.
// So a thread of its own goes there, the next one after it has come back, and the game never waits for long.
#include <future>
#include <string>

namespace engine {

constexpr int kSampleRate = 44100;              // of all that is played: stereo, in floats
constexpr int kFrameBytes = 2 * sizeof(float);  // a sample of both sides

class AudioDeviceThread {
public:
    using Result = std::shared_future<std::string>;  // what went wrong, or nothing

    static Result Open();
    static Result Close();
    static bool IsBack(const Result& job, int milliseconds);

private:
    struct Last;
    static Result Send(std::string (*job)(bool& isOpen));
};

}  // namespace engine
