// Reads patches, the texts that describe how the game's sounds are made, and the voices in them.
#pragma once
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// A line of a patch file without its comment.
struct Line {
    int number = 0;
    std::vector<std::string> words;
};

// Wrong text in a patch: says the file and the line.
struct PatchError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// A value that may move while a sound lasts: "880" or "880>440".
struct Glide {
    double from = 0, to = 0;
    bool Moves() const { return from != to; }
    double At(double part) const;  // the value after this part (0 to 1) of the sound; a pitch seems to move evenly
};

// Splits a patch into lines of words, and throws errors that name its file and line.
class PatchReader {
public:
    PatchReader(std::string file, std::string_view text);
    const std::vector<Line>& Lines() const { return _lines; }
    [[noreturn]] void Fail(const Line& line, const std::string& message) const;
    double Number(const Line& line, std::string_view word) const;

private:
    std::string _file;
    std::vector<Line> _lines;
};

// "c4" is middle C, "f#5" and "bb3" have a sharp and a flat. False when the word is no note.
bool ParseNote(std::string_view word, double& semitone);
double Frequency(double semitone);  // 69 is the a of 440 Hz

struct Material;

// One thing that sounds: what it is made of, how it is played and when.
// Times are in seconds, levels in decibels, pitches in Hz.
struct Voice {
    const Material* material = nullptr;
    std::vector<Glide> pitch;
    double glide = 0;  // how long the pitch moves; 0: as long as the sound lasts
    double level = 0;
    double at = 0;                              // seconds until the first stroke sounds
    double every = 0;                           // seconds from one stroke to the next
    double stretch = 1;                         // how many times as long each wait between strokes is as the one before
    double times = 1;                           // how often the list of pitches is played
    double step = 0;                            // semitones by which the list of pitches rises each time that it is repeated
    double fade = 0;                            // decibels up or down with each stroke
    double scatter = 0;                         // each stroke but the first is late by a random time up to this
    double attack = -1, hold = -1, decay = -1;  // below 0: as is natural for the material
    double damp = 0;                            // seconds from the end of the hold until a struck thing is silent; 0: it rings out
    double hard = 0.4;                          // hardness of the mallet, pick or tongue: 0 felt, 1 steel
    double knock = 0.25;                        // the noise of the stroke itself
    double breath = -1;                         // how loud the noise of the air is (below 0: as is natural for the material)
    double detune = -1;                         // cents between doubled reeds
    double vibrato = -1, wobble = 5.2;          // depth in cents (below 0: as is natural for the material), speed in Hz
    double tremolo = 0, flutter = 6;            // depth of the tremolo, 0 to 1, and its speed in Hz
    double grains = 160;                        // crackles a second
    double width = 1.2;                         // of a noise band, in octaves
    // Only for the instruments of a piece of music:
    double pan = 0;      // -1 left, 1 right
    double far = 1;      // how much echo the instrument gets: 0 none, 1 the usual share
    double gate = 0.95;  // the part of a written note that sounds
    double strum = 0;    // seconds from one note of a chord to the next
    double low = 60;     // notes that a score names by their place in the chord are not lower than this semitone
    // For every voice, as they change during the sound: the middle of a noise band and the limits of the filters, in Hz (0: no filter), and the
    // vowel (below 0: the material's own).
    Glide band{1400, 1400}, lowpass{0, 0}, highpass{0, 0}, vowel{-1, -1};
};

// Reads "<material> <key> <value> ...", beginning at the given word.
Voice ParseVoice(const PatchReader& reader, const Line& line, size_t first);
