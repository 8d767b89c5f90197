#include "sound.h"

#include <fmt/format.h>

#include <array>
#include <complex>
#include <cstring>
#include <fstream>

#include "ogg.h"

namespace {

double PeakOf(const Clip& clip) {
    float peak = 0;
    for (const Samples& channel : clip.channels)
        for (float value : channel) peak = std::max(peak, std::abs(value));
    return peak;
}

// Fast Fourier transform in place. The size has to be a power of two.
void Transform(std::vector<std::complex<double>>& data) {
    const size_t size = data.size();
    for (size_t i = 1, j = 0; i < size; ++i) {
        size_t bit = size >> 1;
        for (; j & bit; bit >>= 1) j ^= bit;
        j ^= bit;
        if (i < j) std::swap(data[i], data[j]);
    }
    for (size_t length = 2; length <= size; length *= 2) {
        const std::complex<double> turn = std::polar(1.0, -2 * std::numbers::pi / static_cast<double>(length));
        for (size_t i = 0; i < size; i += length) {
            std::complex<double> w = 1;
            for (size_t k = 0; k < length / 2; ++k, w *= turn) {
                const auto a = data[i + k], b = data[i + k + length / 2] * w;
                data[i + k] = a + b;
                data[i + k + length / 2] = a - b;
            }
        }
    }
}

}  // namespace

double Peak(const Clip& clip) { return ToDecibels(PeakOf(clip)); }

double MaxLoudness(const Clip& clip) {
    constexpr size_t window = kRate / 5;
    double sum = 0, most = 0;
    for (size_t i = 0; i < clip.Length(); ++i)
        for (const Samples& channel : clip.channels) {
            sum += double(channel[i]) * channel[i];
            if (i >= window) sum -= double(channel[i - window]) * channel[i - window];
            most = std::max(most, sum);
        }
    return ToDecibels(std::sqrt(most / window / static_cast<double>(clip.channels.size())));
}

double LoudestMomentOnPhone(const Clip& clip) {
    Clip thin = clip;
    for (Samples& channel : thin.channels) {
        Filter filter;
        filter.Tune(500, 0.71);
        for (float& value : channel) {
            filter.Feed(value);
            value = static_cast<float>(filter.High());
        }
    }
    return MaxLoudness(thin);
}

double MeanLoudness(const Clip& clip) {
    double sum = 0;
    for (const Samples& channel : clip.channels)
        for (float value : channel) sum += double(value) * value;
    return ToDecibels(std::sqrt(sum / static_cast<double>(std::max<size_t>(1, clip.Length() * clip.channels.size()))));
}

double EnergyShareAbove(const Clip& clip, double hertz, double* centroid) {
    constexpr size_t size = 4096;
    double above = 0, all = 0, weighted = 0;
    std::vector<std::complex<double>> data(size);
    for (const Samples& channel : clip.channels) {
        // The first window begins half its length before the clip, so that the first stroke counts in full. Music is long: every fourth
        // window tells enough.
        const size_t step = clip.IsMusic() ? size * 2 : size / 2;
        for (size_t start = 0; start < channel.size() + size / 2; start += step) {
            for (size_t i = 0; i < size; ++i) {
                const size_t at = start + i;
                const double value = at >= size / 2 && at - size / 2 < channel.size() ? channel[at - size / 2] : 0;
                data[i] = value * (0.5 - 0.5 * std::cos(2 * std::numbers::pi * static_cast<double>(i) / size));
            }
            Transform(data);
            for (size_t i = 1; i < size / 2; ++i) {
                const double energy = std::norm(data[i]), frequency = static_cast<double>(i) * kRate / size;
                all += energy;
                weighted += energy * frequency;
                if (frequency > hertz) above += energy;
            }
        }
    }
    if (centroid) *centroid = all > 0 ? weighted / all : 0;
    return all > 0 ? above / all : 0;
}

double SeamRoughness(const Clip& clip) {
    // A click is a jump in the slope. Compares the jump at the seam with the sharpest jumps within 50 ms of it.
    double worst = 0;
    constexpr int near = kRate / 20;
    for (const Samples& channel : clip.channels) {
        const auto size = static_cast<int>(channel.size());
        if (size < 4 * near) return 1e9;
        auto bend = [&](int i) {
            auto at = [&](int k) { return double(channel[static_cast<size_t>((k + size) % size)]); };
            return std::abs(at(i - 1) - 2 * at(i) + at(i + 1));
        };
        std::vector<double> around;
        for (int i = -near; i < near; ++i)
            if (i < -2 || i > 2) around.push_back(bend(i));
        std::nth_element(around.begin(), around.end() - near / 50, around.end());
        const double usual = *(around.end() - near / 50) + 2.0 / 32768;
        for (int i = -1; i <= 1; ++i) worst = std::max(worst, bend(i) / usual);
    }
    return worst;
}

// Keeps a clip below an amplitude: turns it down smoothly before each higher peak, and up again after it.
static void LimitPeaks(Clip& clip, double ceiling) {
    constexpr size_t reach = kRate / 125;
    std::array<float, reach + 1> bell;
    for (size_t i = 0; i <= reach; ++i)
        bell[i] = static_cast<float>(0.5 + 0.5 * std::cos(std::numbers::pi * static_cast<double>(i) / reach));
    const size_t length = clip.Length();
    Samples hand(length, 1);
    for (size_t i = 0; i < length; ++i) {
        float size = 0;
        for (const Samples& channel : clip.channels) size = std::max(size, std::abs(channel[i]));
        if (size <= ceiling) continue;
        const float down = 1 - static_cast<float>(ceiling) / size;
        for (size_t k = 0; k <= reach; ++k)
            for (const size_t at : {(i + k) % length, (i + length - k % length) % length})
                hand[at] = std::min(hand[at], 1 - down * bell[k]);
    }
    for (Samples& channel : clip.channels)
        for (size_t i = 0; i < length; ++i) channel[i] *= hand[i];
}

void Level(Clip& clip, double loudness, double (*measure)(const Clip&)) {
    const Clip source = clip;
    double gain = FromDecibels(loudness - measure(clip));
    for (int round = 0; round < 12; ++round) {
        for (size_t c = 0; c < clip.channels.size(); ++c)
            for (size_t i = 0; i < clip.channels[c].size(); ++i) clip.channels[c][i] = static_cast<float>(source.channels[c][i] * gain);
        LimitPeaks(clip, FromDecibels(kPeak));
        const double missing = loudness - measure(clip);
        if (std::abs(missing) < 0.01) break;
        gain *= FromDecibels(missing);
    }
}

static void WriteWav(const std::filesystem::path& path, const Samples& samples) {
    const auto bytes = static_cast<uint32_t>(samples.size() * 2);
    std::string file;
    file.reserve(44 + bytes);
    auto put = [&](uint32_t value, int size) {
        for (int i = 0; i < size; ++i) file.push_back(static_cast<char>(value >> (8 * i)));
    };
    file += "RIFF", put(36 + bytes, 4), file += "WAVEfmt ", put(16, 4), put(1, 2), put(1, 2);
    put(kRate, 4), put(kRate * 2u, 4), put(2, 2), put(16, 2);
    file += "data", put(bytes, 4);
    for (float sample : samples) put(static_cast<uint32_t>(std::lround(std::clamp(sample, -1.0f, 1.0f) * 32767)), 2);
    std::ofstream out(path, std::ios::binary);
    out.write(file.data(), static_cast<std::streamsize>(file.size()));
    out.close();
    if (!out) throw std::runtime_error(fmt::format("{}: cannot be written", path.string()));
}

void WriteClip(const std::filesystem::path& path, const Clip& clip) {
    // Writes under another name first and renames the finished file: a build that is stopped leaves no half clip behind.
    const std::filesystem::path part = path.string() + ".part";
    if (clip.IsMusic()) WriteOgg(part, clip.channels, clip.sections);
    else WriteWav(part, clip.channels[0]);
    std::filesystem::rename(part, path);
}

static Samples ReadWav(const std::filesystem::path& path) {
    std::ifstream in(path, std::ios::binary);
    const std::string file((std::istreambuf_iterator<char>(in)), {});
    auto number = [&](size_t at, size_t size) {
        uint32_t value = 0;
        for (size_t i = 0; i < size; ++i) value |= static_cast<uint32_t>(static_cast<unsigned char>(file[at + i])) << (8 * i);
        return value;
    };
    // Only the plain form that WriteWav makes; anything else in the folder is not ours.
    if (file.size() < 44 || file.compare(0, 4, "RIFF") || file.compare(36, 4, "data") || number(20, 2) != 1 || number(34, 2) != 16 ||
        number(24, 4) != kRate || number(22, 2) != 1 || number(40, 4) != file.size() - 44)
        throw std::runtime_error(fmt::format("{}: missing, or no 16 bit sound of {} Hz", path.string(), kRate));
    Samples samples((file.size() - 44) / 2);
    for (size_t i = 0; i < samples.size(); ++i) samples[i] = static_cast<float>(static_cast<int16_t>(number(44 + 2 * i, 2))) / 32767;
    return samples;
}

Clip ReadClip(const std::filesystem::path& path) { return path.extension() == ".ogg" ? Clip{ReadOgg(path)} : Clip{{ReadWav(path)}}; }
