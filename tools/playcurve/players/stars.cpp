// Plays the zodiac: spends all tickets at once and puts an item on every star that accepts one.
#include "growth/zodiac/zodiac_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class StarPlayer : public FeaturePlayer {
    static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }

    engine::Task<> ClaimAndPlay() override {
        if (!FeatureGate::IsOpen(FeatureType::zodiac)) co_return;
        while (Stars().OnRollZodiac(1).IsSuccess()) {}
        for (const ZodiacStarConfigCsv& star : Stars().ZodiacConfig().stars) {
            if (!Stars().CanNotificationInStar(star.id)) continue;
            for (const int thing : Stars().GetItemIdStarCanEquip(star.id))
                if (Stars().OnEquipItemToStar(star.id, thing).IsSuccess()) break;
        }
    }

    std::string DescribeProgress() override {
        if (!FeatureGate::IsOpen(FeatureType::zodiac)) return {};
        int found = 0, lit = 0;
        for (const ZodiacStarConfigCsv& row : Stars().ZodiacConfig().stars) {
            const PlayerStar* star = Stars().GetPlayerStar(row.id);
            found += star != nullptr;
            lit += star && star->HasItem();
        }
        return fmt::format("stars {} found, {} lit, level {}", found, lit, Stars().GetZodiacLevel());
    }
};
const RegisterFeaturePlayer<StarPlayer> stars;

}  // namespace
