// A finished clip, and functions that read, write, measure and level it.
#pragma once
#include <filesystem>
#include <string>

#include "signal.h"

// The samples of a sound. An effect has one channel, music has two.
struct Clip {
    std::vector<Samples> channels;
    std::vector<size_t> sections{};  // the samples at which the sections of a piece of music begin
    size_t Length() const { return channels.empty() ? 0 : channels[0].size(); }
    bool IsMusic() const { return channels.size() == 2; }
};

// The loudness to which every clip is brought, in decibels relative to full scale.
constexpr double kEffectLoudness = -21;  // dB: how loud the loudest 200 ms of an effect are
constexpr double kMusicLoudness = -26;   // dB: how loud music is as a whole; lower, so that effects are heard above it
constexpr double kPeak = -10.5;          // dB: the highest peak of a clip, so that several clips fit into the mix at once

double Peak(const Clip& clip);         // decibels
double MaxLoudness(const Clip& clip);  // the loudness of the clip's loudest 200 ms, in decibels
// MaxLoudness as heard through the speaker of a phone, which has no bass.
double LoudestMomentOnPhone(const Clip& clip);
double MeanLoudness(const Clip& clip);  // the loudness of the whole clip, in decibels
// The share of the clip's energy that lies above `hertz`, 0 to 1. `centroid` receives the mean frequency, weighted by energy.
double EnergyShareAbove(const Clip& clip, double hertz, double* centroid = nullptr);
// How far the join of end and start stands out of the music around it; 1 is an ordinary moment.
double SeamRoughness(const Clip& clip);

// Makes a clip louder or softer until `measure` returns `loudness`. Peaks above kPeak are turned down.
void Level(Clip& clip, double loudness, double (*measure)(const Clip&));

// Writes an effect as a WAV file, and music as Ogg Vorbis.
void WriteClip(const std::filesystem::path& path, const Clip& clip);
Clip ReadClip(const std::filesystem::path& path);
