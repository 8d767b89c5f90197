#include "foundation/sound/audio_utility.h"

#include <gtest/gtest.h>

#include "engine/sound.h"
#include "foundation/singleton.h"
#include "support/expect_error.h"
#include "widgets/fingers.h"

using namespace Sound;

namespace {

struct AudioTest : testing::Test {
    engine::Game game{{.assets = SOURCE_DIR "/assets", .art = BINARY_DIR "/art"}};
};

TEST_F(AudioTest, EverySoundOfTheGameIsThere) {
    for (const auto& member : engine::EnumMembers<AudioClipName>()) EXPECT_TRUE(AudioUtility::LoadAudioClip(member.name)) << member.name;
    EXPECT_EQ(static_cast<int>(AudioClipName::timer), 58);
}

TEST_F(AudioTest, AClipIsLoadedOnceAndAMissIsNone) {
    const AudioClip* click = AudioUtility::GetAudioClip(AudioClipName::button_click);
    EXPECT_EQ(click, AudioUtility::LoadAudioClip("button_click"));
    const ExpectError told("there is no sound \"button_clack\"");
    EXPECT_EQ(AudioUtility::LoadAudioClip("button_clack"), nullptr);
    EXPECT_EQ(SingleBehaviour::Of<SoundManager>().PlayUISound(nullptr), 0);
}

TEST_F(WidgetTest, AToggleClicksWhateverItsViewDoesWithIt) {
    RegisterSound(game);
    auto& toggle = Make<engine::Toggle>(R"(<object size="90 90"> <has.ToggleSound/> <Toggle name="toggle"/> </object>)");
    int told = 0;
    toggle.onChange = [&](bool) { ++told; };
    SoundManager& manager = SingleBehaviour::Of<SoundManager>();
    const AudioClip* click = AudioUtility::GetAudioClip(AudioClipName::button_click);
    const int before = manager.PlayUISound(click);  // each new sound gets the next id
    for (const auto& [isOn, tells] : {std::pair(true, true), {false, true}, {false, true}, {true, false}, {false, true}}) {
        game.Step(0.02);  // the same sound twice in one moment is played once
        toggle.Set(isOn, tells);
    }
    game.Step(0.02);
    EXPECT_EQ(told, 3);
    EXPECT_EQ(manager.PlayUISound(click), before + told + 1);
}

}  // namespace
