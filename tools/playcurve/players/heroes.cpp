// Raises the heroes: first those who are nearest to the next level that gives all heroes a bonus. With 60 elder stones or more, beyond level 40 the
// highest hero comes first. The rarest owned hero fights.
#include <algorithm>

#include "economy/money_service.h"
#include "heroes/hero_service.h"
#include "playcurve/feature_player.h"
#include "uikit/feature_gate.h"

namespace {

class HeroesPlayer : public FeaturePlayer {
    static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

    void SpendAndEquip() override {
        std::vector<int> owned = Heroes().GetAllHeroesOwned();
        if (FeatureGate::IsOpen(FeatureType::change_hero)) {
            const int best = *std::ranges::max_element(
                owned, {}, [](int hero) { return std::pair(Heroes().GetHeroRarity(hero), Heroes().IsHeroEquipped(hero)); });
            if (!Heroes().IsHeroEquipped(best)) Heroes().OnEquipHero(best);
        } else {
            owned = {Heroes().GetHeroUsing()};
        }
        while (true) {
            const bool hasManyStones = PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::elder_stone, 60);
            std::ranges::sort(owned, {}, [hasManyStones](int hero) {
                const int next = NextBonusLevel(Heroes().GetHeroLevel(hero));
                return std::pair(hasManyStones ? std::min(next, LAST_CHEAP_BONUS_LEVEL + 1) : next, -Heroes().GetHeroLevel(hero));
            });
            if (std::ranges::none_of(owned, AscendOrLevelUp)) return;
        }
    }
    // Bonuses up to this level of a hero are bought before those of higher levels, even with many elder stones at hand.
    static constexpr int LAST_CHEAP_BONUS_LEVEL = 40;
    // The first level above this one at which a hero gets a new bonus.
    static int NextBonusLevel(int level) {
        constexpr int kBonusLevels[] = {10, 40, 55, 70, 95, 101, 126, 151, 176, 201};
        return *std::ranges::upper_bound(kBonusLevels, level);
    }
    // Presses the one button that the hero's page shows: ascension, a level for elder stones, or one for shards.
    static bool AscendOrLevelUp(int hero) {
        int stones = 0;
        if (Heroes().IsHeroInAscensionStatus(hero, stones)) return Heroes().OnAscensionHero(hero).IsSuccess();
        if (Heroes().IsNeedElderStone(hero, stones)) return Heroes().OnEnhanceHeroByElderStone(hero).IsSuccess();
        return Heroes().OnEnhanceHero(hero).IsSuccess();
    }
    std::string DescribeProgress() override {
        std::string levels;
        for (const int hero : Heroes().GetAllHeroesOwned())
            levels += fmt::format(" {}{} {}", Heroes().IsHeroEquipped(hero) ? "*" : "", hero, Heroes().GetHeroLevel(hero));
        return "heroes" + levels;
    }
};
const RegisterFeaturePlayer<HeroesPlayer> heroes;

}  // namespace
