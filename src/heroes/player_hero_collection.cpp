#include "heroes/player_hero_collection.h"

int PlayerHeroCollection::GetTotalHeroLevel() const {
    int total = 0;
    for (const auto& [id, hero] : HeroOwned) total += hero.Level;
    return total;
}

PlayerHero PlayerHeroCollection::GetPlayerHero(int heroId) const {
    const PlayerHero* hero = HeroOwned.Find(heroId);
    return hero ? *hero : PlayerHero{heroId, HeroConstant::HERO_LEVEL_DEFAULT, 0};
}

bool PlayerHeroCollection::OnEarnNewHero(int heroId) {
    if (IsHeroOwned(heroId)) return false;
    HeroOwned[heroId] = GetPlayerHero(heroId);
    return true;
}

void PlayerHeroCollection::OnEnhanceHeroLevel(int heroId, int levelAdd, int heroExpOwnedNew) {
    PlayerHero* hero = HeroOwned.Find(heroId);
    if (!hero) return;
    hero->Level += levelAdd;
    hero->HeroExpOwned = heroExpOwnedNew;
}
