#include "heroes/roster/hero_change_hero_item.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/roster/hero_looks.h"

static HeroService& Heroes() { return PlayerService::Of<HeroService>(); }

void HeroChangeHeroItem::Created() {
    Sub(this, MessageId::hero_change, [this](const Message& m) { SetEquipped(m.As<int>()); });
    Sub(this, MessageId::hero_enhance_level_success, [this](const Message& m) {
        if (m.As<int>() == HeroId()) ShowLevel(Heroes().GetHeroLevel(HeroId()));
    });
}

void HeroChangeHeroItem::InitData(
    const Player::HeroDetailConfigCsv& row, const PlayerHero& playerHero, bool isEquipped, std::function<void(int)> onClickAction) {
    card->SetId(row.id);
    card->SetOnClick(std::move(onClickAction));
    card->equippedObj->SetActive(isEquipped);
    LoadHeroIcon(row.id);
    LoadHolderRarity(row.heroRarity);
    const bool isOwned = Heroes().IsHeroOwned(playerHero.HeroType);
    SetLockObj(isOwned);
    SetPreviewHeroNoti(isOwned);
    if (isOwned) ShowLevel(playerHero.Level);
    else card->levelTxt->Set(LocalizeService::GetLocalizedString("unowned"));
}

void HeroChangeHeroItem::LoadHeroIcon(int heroId) { card->icon->SetSprite(LoadSpriteService::LoadHeroIcon(heroId)); }
void HeroChangeHeroItem::LoadHolderRarity(HeroRarityType rarity) { card->holderRarity->SetSprite(HeroLooks::RarityFrame(rarity)); }

void HeroChangeHeroItem::ShowReward(int heroId) {
    LoadHeroIcon(heroId);
    LoadHolderRarity(Heroes().GetHeroRarity(heroId));
    SetLockObj(true);
}

void HeroChangeHeroItem::ShowLevel(int level) { card->levelTxt->Set(LocalizeService::GetLocalizedString("lv_x", {level})); }
void HeroChangeHeroItem::ReloadData() { SetPreviewHeroNoti(Heroes().IsHeroOwned(HeroId())); }

// Shows a red dot on a hero who can be trained, or who is not owned and whose preview still has a gift.
void HeroChangeHeroItem::SetPreviewHeroNoti(bool isOwnedHero) {
    auto& money = PlayerService::Of<MoneyService>();
    const int stones = money.GetMoney(MoneyType::elder_stone).GetValueInInteger(),
              shards = money.GetMoney(MoneyType::exp_shard).GetValueInInteger();
    card->SetNoti((!isOwnedHero && !Heroes().IsGetPreviewHeroGift(HeroId())) || Heroes().CanEnhanceHero(HeroId(), stones, shards));
}
