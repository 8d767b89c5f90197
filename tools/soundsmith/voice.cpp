#include "voice.h"

#include <array>
#include <span>

namespace {

// One way in which a struck body swings: its pitch against the lowest, how loud, how long it lasts.
struct Mode {
    double ratio, gain, decay;  // pitch, volume and length, each relative to the body's main tone
};

enum class Kind { struck, plucked, blown, rustled, hissing };

}  // namespace

// How a kind of thing sounds, such as a wooden block or a bell.
struct Material {
    std::string_view name;
    Kind kind;
    double decay;                 // seconds until the sound is silent, unless the patch names another time
    std::array<Mode, 8> modes{};  // for struck things: the tones that sound together at a stroke
    double odd = 0, even = 0;     // for blown things: by how many decibels an octave the gains of the odd and the even partials fall
    // attack: seconds until the sound is at its loudest; breath: how loud the noise of the air is; detune and vibrato are in cents.
    double attack = 0.001, breath = 0, detune = 0, vibrato = 0;
    double vowel = -1;  // for blown things: index in kVowels of the vowel that they sing unless the patch names one; -1: none
};

namespace {

// All that can sound, by the names that the patches use.
constexpr Material kMaterials[] = {
    // Wood
    {"block", Kind::struck, 0.09, {{{1, 1, 1}, {1.47, .7, .8}, {2.09, .5, .65}, {3.1, .3, .5}, {4.3, .15, .4}}}},
    {"chest", Kind::struck, 0.16, {{{1, 1, 1}, {1.34, .7, .8}, {1.83, .6, .7}, {2.41, .4, .6}, {3.2, .25, .45}, {4.4, .12, .35}}}},
    {"marimba", Kind::struck, 0.7, {{{1, 1, 1}, {3.93, .22, .3}, {9.5, .05, .12}}}},
    {"xylophone", Kind::struck, 0.35, {{{1, 1, 1}, {3, .35, .45}, {6.1, .08, .2}}}},
    {"clapper", Kind::struck, 0.05, {{{1, 1, 1}, {1.22, .8, .9}, {1.71, .5, .7}, {2.36, .4, .6}, {3.4, .2, .5}}}},
    // Metal and glass
    {"comb", Kind::struck, 1.6, {{{1, 1, 1}, {2, .1, .5}, {3, .04, .3}, {6.27, .12, .09}}}},
    {"chime", Kind::struck, 1.3, {{{1, 1, 1}, {2, .3, .65}, {3, .13, .45}, {4.2, .06, .3}, {5.4, .03, .2}}}},
    {"bell", Kind::struck, 1.8,
        {{{.5, .3, 1.2}, {1, 1, 1}, {1.19, .3, .7}, {1.5, .2, .5}, {2, .5, .5}, {2.52, .15, .3}, {3.01, .12, .25}}}},
    {"bowl", Kind::struck, 2.2, {{{1, 1, 1}, {1.004, .7, .9}, {2.71, .25, .5}, {2.72, .15, .45}, {5.1, .06, .25}}}},
    {"coin", Kind::struck, 0.28, {{{1, 1, 1}, {1.73, .5, .7}, {2.33, .35, .55}, {3.1, .1, .35}}}},
    {"tin", Kind::struck, 0.2, {{{1, 1, 1}, {1.58, .7, .8}, {2.24, .5, .7}, {2.92, .35, .5}, {3.6, .2, .4}}}},
    // Skin
    {"drum", Kind::struck, 0.32, {{{1, 1, 1}, {1.59, .5, .6}, {2.14, .3, .45}, {2.3, .25, .4}, {2.92, .12, .3}}}},
    // Strings
    {"string", Kind::plucked, 1.4},
    // Wind. The numbers after {} are Material::odd, even, attack, breath, detune, vibrato and vowel
    {"reed", Kind::blown, 0.09, {}, 7.5, 17, 0.035, .05, 0, 9},
    {"flute", Kind::blown, 0.1, {}, 17, 15, 0.05, .16, 0, 12},
    {"squeeze", Kind::blown, 0.18, {}, 8.5, 9.5, 0.12, .02, 9, 3},
    {"horn", Kind::blown, 0.12, {}, 8, 8, 0.05, .04, 0, 6},
    {"fiddle", Kind::blown, 0.12, {}, 6.5, 6.5, 0.06, .06, 0, 16},
    {"mouth", Kind::blown, 0.06, {}, 5, 5, 0.012, .08, 0, 10, 2},
    {"sine", Kind::blown, 0.05, {}, 60, 60, 0.004, 0, 0, 0},
    {"triangle", Kind::blown, 0.05, {}, 12, 60, 0.004, 0, 0, 0},
    // Paper and air
    {"paper", Kind::rustled, 0.08, {}, 0, 0, 0.004, 0.35},
    {"air", Kind::hissing, 0.1, {}, 0, 0, 0.01},
};

double DefaultIfNegative(double value, double natural) { return value < 0 ? natural : value; }

// The volume during the attack of a sound: rises smoothly from 0 to 1.
double Rise(double seconds, double attack) { return seconds >= attack ? 1 : 0.5 + 0.5 * Sine(0.5 * seconds / attack - 0.25); }

// Plays a finished sound faster or slower, so that its pitch glides.
Samples Bend(const Samples& sound, const Voice& voice, Glide pitch) {
    Samples bent;
    bent.reserve(sound.size());
    const double span = voice.glide > 0 ? voice.glide : static_cast<double>(sound.size()) / kRate;
    double place = 0;
    while (place + 2 < static_cast<double>(sound.size())) {
        const auto i = static_cast<size_t>(place);
        const double f = place - static_cast<double>(i);
        const double a = i ? sound[i - 1] : 0, b = sound[i], c = sound[i + 1], d = sound[i + 2];
        bent.push_back(static_cast<float>(b + 0.5 * f * (c - a + f * (2 * a - 5 * b + 4 * c - d + f * (3 * (b - c) + d - a)))));
        const double part = std::min(static_cast<double>(bent.size()) / kRate / span, 1.0);
        place += pitch.At(1 - (1 - part) * (1 - part)) / pitch.from;
    }
    return bent;
}

// The short thud of a mallet, a finger or a pick.
void AddKnock(Samples& sound, const Voice& voice, double pitch, double gain, Random& random) {
    Filter filter;
    filter.Tune(std::clamp(pitch * (2.2 + 4 * voice.hard), 500.0, 3600.0), 0.8);
    double level = gain * 2.2;
    const double fall = Falloff(0.012 + 0.02 * (1 - voice.hard));
    for (size_t i = 0; i < sound.size() && level > 1e-4; ++i, level *= fall) {
        filter.Feed(random.FromMinusOneToOne() * level * Rise(static_cast<double>(i) / kRate, 0.001));
        sound[i] += static_cast<float>(filter.Low());
    }
}

// The sound of a bar or bell that is struck once. natural: seconds until it has faded away.
Samples Strike(const Voice& voice, double pitch, double natural, Random& random) {
    const double decay = natural;
    Samples sound(static_cast<size_t>(decay * 1.25 * kRate) + 64);
    // A soft mallet stays on the bar and swallows the high modes.
    const double reach = 600 * std::exp2(voice.hard * 5.5);
    for (const Mode& mode : voice.material->modes) {
        const double frequency = pitch * mode.ratio;
        if (mode.gain == 0 || frequency > 9000) continue;
        const double gain = mode.gain * std::exp(-std::max(0.0, frequency - pitch) / reach);
        if (gain < 0.001) continue;
        // Computes the fading sine by turning and shrinking a vector, which is faster than calling a sine function for each sample.
        const double turn = 2 * std::numbers::pi * frequency / kRate, fall = Falloff(decay * mode.decay);
        const double c = std::cos(turn) * fall, s = std::sin(turn) * fall;
        double x = gain, y = 0;
        for (size_t i = 0; i < sound.size(); ++i) {
            sound[i] += static_cast<float>(y);
            const double next = x * c - y * s;
            y = x * s + y * c;
            x = next;
            if ((i & 1023) == 0 && x * x + y * y < 1e-10) break;
        }
    }
    AddKnock(sound, voice, pitch, voice.knock, random);
    return sound;
}

Samples Pluck(const Voice& voice, double pitch, double decay, Random& random) {
    Samples sound(static_cast<size_t>(decay * 1.1 * kRate) + 64);
    // Simulates the string by a loop of samples as long as one oscillation. Each round passes a mild filter.
    const double soft = 0.5 - 0.35 * voice.hard, turn = 2 * std::numbers::pi * pitch / kRate;
    const double delay = kRate / pitch - std::atan2(soft * std::sin(turn), 1 - soft + soft * std::cos(turn)) / turn;
    const int length = static_cast<int>(delay - 0.3);
    const double rest = delay - length, allpass = (1 - rest) / (1 + rest);
    const double loss = std::pow(10.0, -3 / (pitch * decay));
    // The string's shape at the start: drawn aside at one place, with a bend that is smoothed by the width of the finger.
    std::vector<double> loop(static_cast<size_t>(length));
    const double place = 0.16 + 0.12 * (1 - voice.hard) + 0.02 * random.FromMinusOneToOne();
    Filter finger;
    finger.Tune(std::min(pitch * (3 + 16 * voice.hard), 6000.0), 0.6);
    for (int round = 0; round < 3; ++round)
        for (int i = 0; i < length; ++i) {
            const double x = static_cast<double>(i) / length;
            // The string is straight on both sides of the bend: its slope has one value before `place` and one after it, and is 0 on average.
            finger.Feed((x < place ? 1 - place : -place) + 0.04 * random.FromMinusOneToOne());
            loop[static_cast<size_t>(i)] = finger.Low();
        }
    // The instrument's wooden body resonates at two low tones.
    Filter body, belly;
    body.Tune(190, 2);
    belly.Tune(410, 2);
    double last = 0, inner = 0, outer = 0;
    for (size_t i = 0, at = 0; i < sound.size(); ++i) {
        const double value = loop[at];
        const double mild = loss * ((1 - soft) * value + soft * last);
        last = value;
        outer = allpass * (mild - outer) + inner;
        inner = mild;
        loop[at] = outer;
        if (++at == loop.size()) at = 0;
        body.Feed(value);
        belly.Feed(value);
        sound[i] = static_cast<float>(value + 0.5 * body.Band() + 0.35 * belly.Band());
    }
    AddKnock(sound, voice, std::min(pitch, 500.0), voice.knock * 0.25, random);
    return sound;
}

// How strongly a throat lets a frequency pass when it says the vowel.
double VowelGain(double vowel, double frequency) {
    static constexpr double formants[][3] = {{320, 800, 2250}, {450, 860, 2400}, {760, 1250, 2500}, {480, 1750, 2450}, {310, 2050, 2750}};
    static constexpr double gains[] = {1, 0.55, 0.22};
    const auto low = static_cast<size_t>(std::clamp(vowel, 0.0, 3.999));
    const double part = vowel - static_cast<double>(low);
    double sum = 0.03;
    for (size_t i = 0; i < 3; ++i) {
        const double centre = formants[low][i] * (1 - part) + formants[low + 1][i] * part;
        const double off = (frequency - centre) / (70 + centre * 0.07);
        sum += gains[i] / (1 + off * off);
    }
    return sum;
}

// Reeds, whistles, voices: a row of partials whose brightness follows the breath.
Samples Blow(const Voice& voice, Glide pitch, double hold, Random& random) {
    const Material& m = *voice.material;
    const double attack = DefaultIfNegative(voice.attack, m.attack), release = DefaultIfNegative(voice.decay, m.decay);
    const double breath = DefaultIfNegative(voice.breath, m.breath), detune = DefaultIfNegative(voice.detune, m.detune);
    const double vibrato = DefaultIfNegative(voice.vibrato, m.vibrato);
    const Glide vowel = voice.vowel.from >= 0 ? voice.vowel : Glide{m.vowel, m.vowel};
    const double gate = std::max(hold, attack), whole = gate + release;
    Samples sound(static_cast<size_t>(whole * kRate) + 1);
    const int reeds = detune > 0 ? 2 : 1;
    constexpr int most = 24, block = 64;
    for (int reed = 0; reed < reeds; ++reed) {
        const double tuning = reeds == 1 ? 1 : std::exp2((reed ? 0.5 : -0.5) * detune / 1200);
        std::array<double, most + 1> gain{}, target{}, grow{};
        double phase = random.Unit(), drift = 0;
        const double start = random.Unit();
        Filter air;
        for (size_t i = 0; i < sound.size(); i += block) {
            const double time = static_cast<double>(i) / kRate, part = std::min(time / (voice.glide > 0 ? voice.glide : whole), 1.0);
            // The volume follows the breath of the musician: rises, swells slightly while the note is held, and falls.
            double envelope = Rise(time, attack) * (1 + 0.08 * Rise(time, 0.6));
            if (time > gate) {
                const double left = std::max(0.0, 1 - (time - gate) / release);
                envelope *= left * left;
            }
            const double settled = Rise(time, 0.35);
            drift += 0.15 * (random.FromMinusOneToOne() * 2 - drift * 0.1);
            const double cents = vibrato * settled * Sine(start + time * voice.wobble) + drift;
            const double base = pitch.At(1 - (1 - part) * (1 - part)), frequency = base * tuning * std::exp2(cents / 1200);
            const double say = vowel.from < 0 ? -1 : vowel.from + (vowel.to - vowel.from) * std::min(time / whole, 1.0);
            const int partials = std::clamp(static_cast<int>(7500 / frequency), 1, most);
            for (int k = 1; k <= most; ++k) {
                target[k] = 0;
                if (k > partials) continue;
                const double slope = (k % 2 ? m.odd : m.even) + (1 - voice.hard) * 4 - 1.6;
                target[k] = envelope * std::exp2(-std::log2(k) * slope / 6.02) * std::pow(std::max(envelope, 1e-3), 0.12 * (k - 1));
                if (k > 1 && k % 2 == 0 && m.even > m.odd + 2) target[k] *= 0.5;
                if (say >= 0) target[k] *= 1.6 * VowelGain(say, frequency * k);
            }
            if (i == 0) gain.fill(0);
            for (int k = 1; k <= most; ++k) grow[k] = (target[k] - gain[k]) / block;
            air.Tune(std::clamp(base * 2.5, 500.0, 2600.0), 1.1);
            for (size_t j = i; j < std::min(i + block, sound.size()); ++j) {
                phase += frequency / kRate;
                phase -= std::floor(phase);
                const double twice = 2 * Sine(phase + 0.25);
                double before = 0, now = Sine(phase), sum = 0;
                for (int k = 1; k <= partials; ++k) {
                    gain[k] += grow[k];
                    sum += gain[k] * now;
                    const double next = twice * now - before;
                    before = now;
                    now = next;
                }
                if (breath > 0) {
                    air.Feed(random.FromMinusOneToOne());
                    sum += air.Band() * breath * envelope;
                }
                sound[j] += static_cast<float>(sum / reeds);
            }
            for (int k = partials + 1; k <= most; ++k) gain[k] = 0;
        }
    }
    return sound;
}

// Makes the sound of crumpled paper: random crackles, each of which rings in one of four resonances, and a soft hiss.
Samples Rustle(const Voice& voice, double hold, double decay, Random& random) {
    const double attack = DefaultIfNegative(voice.attack, voice.material->attack), whole = hold + decay;
    const double breath = DefaultIfNegative(voice.breath, voice.material->breath);
    Samples sound(static_cast<size_t>(whole * kRate) + 1);
    static constexpr double folds[] = {0.62, 0.85, 1.2, 1.7};
    std::array<Filter, 4> filters;
    Filter hiss;
    for (size_t i = 0; i < sound.size(); ++i) {
        const double time = static_cast<double>(i) / kRate;
        if (i % 64 == 0) {
            const double centre = voice.band.At(std::min(time / whole, 1.0));
            for (size_t f = 0; f < 4; ++f) filters[f].Tune(centre * folds[f], 2.5);
            hiss.Tune(centre, 0.7);
        }
        const double left = std::clamp(1 - (time - hold) / decay, 0.0, 1.0), envelope = Rise(time, attack) * left * left;
        size_t hit = 4;
        double force = 0;
        if (random.Unit() < voice.grains * (0.3 + 0.7 * envelope) / kRate) {
            const double size = random.Unit();
            force = (0.15 + size * size * size) * (random.Unit() < 0.5 ? -13 : 13) * envelope;
            hit = static_cast<size_t>(random.Unit() * 4);
        }
        double sum = 0;
        for (size_t f = 0; f < 4; ++f) {
            filters[f].Feed(f == hit ? force : 0);
            sum += filters[f].Band();
        }
        hiss.Feed(random.FromMinusOneToOne());
        sound[i] = static_cast<float>(sum + breath * hiss.Band() * envelope);
    }
    return sound;
}

// The sound of moving air, such as a swung weapon, a curtain or a breath: noise in a band of frequencies.
Samples Hiss(const Voice& voice, double hold, double decay, Random& random) {
    const double attack = DefaultIfNegative(voice.attack, voice.material->attack), whole = std::max(hold, attack) + decay;
    Samples sound(static_cast<size_t>(whole * kRate) + 1);
    Filter first, second;
    const double resonance = 1 / (std::exp2(voice.width / 2) - std::exp2(-voice.width / 2));
    for (size_t i = 0; i < sound.size(); ++i) {
        const double time = static_cast<double>(i) / kRate;
        if (i % 32 == 0) {
            const double centre = voice.band.At(std::min(time / whole, 1.0));
            first.Tune(centre, resonance);
            second.Tune(centre, resonance);
        }
        const double left = std::clamp(1 - (time - (whole - decay)) / decay, 0.0, 1.0);
        first.Feed(random.FromMinusOneToOne());
        second.Feed(first.Band());
        sound[i] = static_cast<float>(2.5 * second.Band() * Rise(time, attack) * left * left);
    }
    return sound;
}

void ApplyFiltersAndTremolo(Samples& sound, const Voice& voice) {
    auto sweep = [&](const Glide& cut, auto output) {
        if (cut.from <= 0) return;
        Filter filter;
        for (size_t i = 0; i < sound.size(); ++i) {
            if (i % 32 == 0) filter.Tune(cut.At(static_cast<double>(i) / static_cast<double>(sound.size())), 0.71);
            filter.Feed(sound[i]);
            sound[i] = static_cast<float>(output(filter));
        }
    };
    sweep(voice.lowpass, [](const Filter& f) { return f.Low(); });
    sweep(voice.highpass, [](const Filter& f) { return f.High(); });
    if (voice.tremolo > 0)
        for (size_t i = 0; i < sound.size(); ++i)
            sound[i] *= static_cast<float>(1 - voice.tremolo * (0.5 - 0.5 * Sine(0.25 + static_cast<double>(i) / kRate * voice.flutter)));
}

}  // namespace

const Material* FindMaterial(std::string_view name) {
    for (const Material& material : kMaterials)
        if (material.name == name) return &material;
    return nullptr;
}

std::string MaterialNames() {
    std::string names;
    for (const Material& material : kMaterials) names.append(names.empty() ? "" : " ").append(material.name);
    return names;
}

double NaturalHold(const Voice& voice) {
    if (voice.hold >= 0) return voice.hold;
    return voice.material->kind == Kind::blown ? 0.12 : 0;
}

Samples Play(const Voice& voice, Glide pitch, double hold, Random& random) {
    const Material& material = *voice.material;
    double decay = DefaultIfNegative(voice.decay, material.decay);
    Samples sound;
    switch (material.kind) {
        case Kind::struck:
        case Kind::plucked:
            // High tones fall silent sooner than low ones.
            if (voice.decay < 0) decay *= std::clamp(std::pow(440 / pitch.from, 0.45), 0.4, 2.2);
            sound = material.kind == Kind::struck ? Strike(voice, pitch.from, decay, random) : Pluck(voice, pitch.from, decay, random);
            if (pitch.Moves()) sound = Bend(sound, voice, pitch);
            if (const double attack = DefaultIfNegative(voice.attack, material.attack); attack > 0)
                for (size_t i = 0; i < std::min(sound.size(), static_cast<size_t>(attack * kRate)); ++i)
                    sound[i] *= static_cast<float>(Rise(static_cast<double>(i) / kRate, attack));
            if (voice.damp > 0) {
                const auto from = static_cast<size_t>(hold * kRate), length = static_cast<size_t>(voice.damp * kRate) + 1;
                if (sound.size() > from + length) sound.resize(from + length);
                for (size_t i = from; i < sound.size(); ++i) {
                    const float left = 1 - static_cast<float>(i - from) / static_cast<float>(length);
                    sound[i] *= left * left;
                }
            }
            break;
        case Kind::blown: sound = Blow(voice, pitch, hold, random); break;
        case Kind::rustled: sound = Rustle(voice, hold, decay, random); break;
        case Kind::hissing: sound = Hiss(voice, hold, decay, random); break;
    }
    ApplyFiltersAndTremolo(sound, voice);
    // Fades out the last samples: a sound that breaks off clicks.
    const size_t tail = std::min<size_t>(sound.size(), 128);
    for (size_t i = 0; i < tail; ++i) sound[sound.size() - 1 - i] *= static_cast<float>(i) / 128;
    return sound;
}
