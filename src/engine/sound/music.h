#pragma once
// The music. One piece plays over and over, the next one begins while it fades, and during a fanfare the music is softer. The game says
// what is to be heard; the loudspeaker's thread fetches the samples, which are unpacked from the file while they are played.
#include <cstdint>
#include <filesystem>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Music {
public:
    Music();
    ~Music();

    // False when the file is no music. A piece that was interrupted earlier goes on with its next section.
    bool Play(const std::filesystem::path& file, std::string_view name, float volume, bool loops, bool hasLoudspeaker);
    void Stop();
    void SoftenFor(double seconds);  // plays the music softer for so long
    void SetVolume(float volume);
    bool IsSilent(bool hasLoudspeaker);  // the volume is 0 and the fade to it is over; without a loudspeaker there is no fade

    void AddTo(float* out, int frames);  // adds the next samples of the music to `out`; called by the loudspeaker's thread

private:
    struct Tune;
    void FadeOutTunes();

    std::mutex _mutex;  // guards the tunes and volumes, which the game's and the loudspeaker's thread use
    std::vector<std::unique_ptr<Tune>> _tunes;
    float _volume = 1, _presentVolume = 1;              // the volume that was set, and the present one, which follows it gradually
    int _softenedSamples = 0;                           // for how many more samples the music stays softer
    std::map<std::string, int64_t, std::less<>> _left;  // the sample at which each piece was interrupted, by name
};

}  // namespace engine
