// The Ring Maker's Tower once a day: he takes what is for the ring, wears the best one and grinds the others to dust for it.
#include "battle/gameplay_mode_controller.h"
#include "dungeons/screen_dungeon_ring.h"
#include "foundation/singleton.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class RingPlayer : public FeaturePlayer {
    static DungeonService& Tower() { return PlayerService::Of<DungeonService>(); }

    engine::Task<> Return() override {
        if (!FeatureGate::IsOpen(FeatureType::ring_dungeon) || Tower().CountKeys(GameplayMode::ring_dungeon) < 1) co_return;
        ScreenNavigatorLauncher::Launch();
        Tower().SetSelectedDungeonLevel(GameplayMode::ring_dungeon, Tower().GetCurrentDungeonLevel(GameplayMode::ring_dungeon));
        if (!Tower().OnEnterRingDungeon(1, false).IsSuccess()) co_return;
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::ring_dungeon);
        auto* screen = engine::Game::Current().Interface().GetBelow<ScreenDungeonRing>();
        while (screen && Tower().IsInRingDungeonNotFinish()) {
            screen->ChooseDoor(BestDoor());
            screen->enterBattleBtn->Click();
            if (!co_await Until([] { return !Tower().IsDungeonRingIsFighting(); }, 60)) break;
        }
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
        Care();
    }

    // First what makes him stronger on the way, then what stays.
    static size_t BestDoor() {
        const auto cards = Tower().GetRingDungeonCardOptions();
        const auto wanted =
            Tower().GetRingDungeonCurrentFloor() <= 4 ? RingDungeonEnhanceType::enhance_hero : RingDungeonEnhanceType::enhance_reward;
        for (size_t i = 0; i < cards.size(); ++i)
            if (cards[i].CardType == wanted) return i;
        return 0;
    }

    static void Care() {
        auto& rings = PlayerService::Of<RingService>();
        int64_t best = -1;
        const auto worth = [&rings](
                               int64_t id) { return rings.GetRing(id)->GetTotalLevel() + 3 * static_cast<int>(rings.GetRing(id)->Rarity); };
        for (const int64_t id : rings.GetAllRingsId())
            if (best < 0 || worth(id) > worth(best)) best = id;
        if (best < 0) return;
        if (!rings.IsEquipping(best)) rings.EquipRing(best);
        for (const int64_t id : rings.GetAllRingsId())
            if (id != best) rings.DismantleRing(id);
        while (rings.EnhanceRing(best).IsSuccess()) {}
    }
};
const TakesPart<RingPlayer> rings;

}  // namespace
