// Checks that in sleep mode the game writes to the disk once a minute at most, and never while the fight stands still. Writing costs power.
#include <set>

#include "foundation/preferences.h"
#include "home/sleep/sleep_mode_manager.h"
#include "support/every_page.h"
#include "uikit/ads_service.h"
#include "uikit/turns.h"

namespace {

// Plays for so many minutes, and counts how often the game writes to the player's files meanwhile.
int CountWrites(GameTest& game, int minutes) {
    std::set<std::filesystem::file_time_type> writes;
    for (int second = 0; second < minutes * 60; ++second) {
        game.Play(1);
        GetSaveStore().Flush();  // waits until everything that the game has saved is on the disk
        auto last = std::filesystem::file_time_type::min();
        for (const auto& file : std::filesystem::directory_iterator(game.Saves()))
            if (file.path().extension() == ".json") last = std::max(last, file.last_write_time());
        writes.insert(last);
    }
    return static_cast<int>(writes.size()) - 1;
}

}  // namespace

TEST(RestingDisk, IsWrittenOnceAMinuteWhileTheGameSleepsAndNotAtAllByTimeAlone) {
    GameTest game;
    game.Start();
    for (const auto& play : SampleProgress::All()) play();
    Turns::Clear();
    PlayerService::Of<AdsService>().OnWatchAdsX2SpeedSuccess();
    SingleBehaviour::Of<SleepModeManager>().EnterSleepMode();
    game.Play(70);
    EXPECT_LE(CountWrites(game, 5), 5);
    game.Game().SetSpeed(0);  // the fight stands still
    game.Play(70);
    EXPECT_EQ(CountWrites(game, 5), 0);
}
