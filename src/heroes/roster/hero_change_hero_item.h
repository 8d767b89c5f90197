#pragma once
#include "heroes/collectible/collectible_card.h"
#include "heroes/hero_service.h"
#include "uikit/rewards.h"

// Fills the card of a hero; the same object has a CollectibleCard.
class HeroChangeHeroItem : public engine::Component, public RewardCard {
public:
    void InitData(const Player::HeroDetailConfigCsv& heroDetailCsv, const PlayerHero& playerHero, bool isEquipped,
        std::function<void(int)> onClickAction);
    void ReloadData();
    void LoadHeroIcon(int heroId);
    void LoadHolderRarity(HeroRarityType rarity);  // gives the card the frame of this rarity
    void ShowReward(int heroId) override;          // only portrait and rarity, without the player's level
    void SetPreviewHeroNoti(bool isOwnedHero);     // red dot: the hero can be raised, or his preview has a gift
    void SelectItem(int heroSelecting) { card->SelectItem(heroSelecting); }
    void SetEquipped(int heroId) { card->SetEquipped(heroId); }
    void SetLockObj(bool isOwned) { card->SetLockObj(isOwned); }
    int HeroId() const { return card->Id(); }

    Ref<CollectibleCard> card;
    DESCRIBE(HeroChangeHeroItem, card)

protected:
    void Created() override;

private:
    void ShowLevel(int level);
};
