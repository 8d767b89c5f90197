#pragma once
// Plays a game and measures how loud its sound is.
#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "engine/sound.h"
#include "listen/loudness.h"
#include "support/game_test.h"
#include "support/recorder.h"
#include "uikit/menu_messages.h"
#include "uikit/turns.h"
#include "viewsheet/feature_views.h"

struct SoundLevels {
    double loudness = loudness::kSilence;  // LUFS
    double peak = -100;                    // decibels relative to full scale
    double softened = 0;                   // moments of 10 ms in a minute that were too loud and had to be softened
};

class SoundMeter {
public:
    explicit SoundMeter(const GameTest::Options& options) : _test(options) {
        _test.afterStep = [this] {  // records the sound of each step
            const std::vector<float> more = _recorder.Read(1.0 / 60);
            _samples.insert(_samples.end(), more.begin(), more.end());
        };
        _test.Start();
        if (options.saves.empty())
            for (const auto& play : SampleProgress::All()) play();
        Turns::Clear();
        Pub(nullptr, MessageId::on_change_setting_auto_sleep_mode, false);  // without touches the game would fall asleep
        Listen(10);                                                         // until the sounds of the start have faded
    }

    GameTest& Test() { return _test; }
    const std::vector<float>& Samples() const { return _samples; }  // of the last Listen()

    SoundLevels Listen(double seconds) {
        _samples.clear();
        const int before = _test.Game().GetSound().CountTooLoudSpans();
        _test.Play(seconds);
        float peak = 1e-5f;
        for (const float sample : _samples) peak = std::max(peak, std::abs(sample));
        return {loudness::Of(_samples), 20 * std::log10(peak), (_test.Game().GetSound().CountTooLoudSpans() - before) * 60 / seconds};
    }

private:
    Recorder _recorder;  // has to exist before the game whose sound it records
    GameTest _test;
    std::vector<float> _samples;
};
