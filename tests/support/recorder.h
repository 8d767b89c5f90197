#pragma once
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdlib>
#include <stdexcept>
#include <utility>
#include <vector>

#include "support/fresh_folder.h"

// Lets tests hear the game: a loudspeaker that plays into a pipe, from which Read() takes the samples. The loudspeaker waits for the reader,
// so a busy machine hears the same as an idle one. Make it before the game that is to be heard, which needs the option `sound`.
class Recorder {
public:
    Recorder() {
        std::signal(SIGPIPE, SIG_IGN);
        if (mkfifo(Pipe().c_str(), 0600) != 0) throw std::runtime_error("there can be no pipe in " + _folder.path.string());
        Listen();
        setenv("SDL_AUDIODRIVER", "disk", 1);
        setenv("SDL_DISKAUDIODELAY", "0", 1);
        setenv("SDL_DISKAUDIOFILE", Pipe().c_str(), 1);
    }
    ~Recorder() { Stop(); }
    Recorder(const Recorder&) = delete;

    // Returns the next samples, left and right in turn; fewer if the loudspeaker stops before `seconds` are over.
    std::vector<float> Read(double seconds) {
        std::vector<float> samples(static_cast<size_t>(seconds * 44100) * 2);
        auto* to = reinterpret_cast<char*>(samples.data());
        size_t left = samples.size() * sizeof(float);
        for (ssize_t n; left > 0 && (n = read(_pipe, to, left)) > 0; to += n) left -= static_cast<size_t>(n);
        samples.resize(samples.size() - left / sizeof(float));
        return samples;
    }
    std::string Pipe() const { return (_folder / "heard").string(); }  // the file name of the pipe that the game's sound is written to
    void Listen() {
        _pipe = open(Pipe().c_str(), O_RDONLY | O_NONBLOCK);
        fcntl(_pipe, F_SETFL, 0);
        fcntl(_pipe, F_SETPIPE_SZ, 4096);
    }
    // Stops listening. Has to be called before the game is destroyed: its loudspeaker waits for as long as somebody listens.
    void Stop() {
        if (_pipe >= 0) close(std::exchange(_pipe, -1));
    }

private:
    const FreshFolder _folder;
    int _pipe = -1;
};
