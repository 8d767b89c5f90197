#pragma once
// Opens and closes the system's loudspeaker. Its sound server may be busy or hang, and closing waits until the last samples are played. So
// each job has a thread of its own, which begins when the job before it is done, and the game need not wait.
#include <future>
#include <string>

namespace engine {

constexpr int kSampleRate = 44100;              // of all that is played: stereo, in floats
constexpr int kFrameBytes = 2 * sizeof(float);  // one sample for the left loudspeaker and one for the right

class AudioDeviceThread {
public:
    using Result = std::shared_future<std::string>;  // an error message; empty when the job has succeeded

    static Result Open();
    static Result Close();
    static bool IsDone(const Result& job, int milliseconds);  // waits until the job is done or the time is up; returns whether it is done

private:
    struct LatestJobState;
    // Runs `job` on a thread of its own, once the job before it is done. `job` returns what went wrong, or nothing.
    static Result StartJob(std::string (*job)(bool& isDeviceOpen));
};

}  // namespace engine
