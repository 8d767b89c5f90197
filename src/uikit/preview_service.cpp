#include "uikit/preview_service.h"

#include "economy/chest_type.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_preview_hero_battle_pass, modal_preview_hero_flame_born_pass, modal_preview_pet, modal_preview_weapon,
    modal_preview_armor, modal_preview_skill;

static constexpr int kPassHero = 106;  // the one hero of the season pass who has a show of his own

static void ShowPage(ModalType page, int id) {
    if (FeatureGate::HasView(EnumName(page))) UIService::OpenModalPreview(page, {id}).Forget();
}

static void ShowHero(int heroId, bool isOfPass, bool isOfFlame) {
    const bool shows = isOfPass ? heroId == kPassHero : isOfFlame;
    if (shows) UIService::OpenModal(isOfPass ? modal_preview_hero_battle_pass : modal_preview_hero_flame_born_pass, {heroId});
}

void PreviewService::ShowPreview(ResourceType resourceType, int resourceId, bool previewHeroBp, bool previewHeroFlameBornPass) {
    const auto say = [=](const std::string& key) { ShowItemPreview(key, LoadSpriteService::LoadIcon(resourceType, resourceId)); };
    switch (resourceType) {
        case ResourceType::money: return say("preview_money_" + std::string(EnumName(static_cast<MoneyType>(resourceId))));
        case ResourceType::gacha_chest: return say("preview_gacha_chest_" + std::string(EnumName(static_cast<GachaChestType>(resourceId))));
        case ResourceType::pet: return ShowPage(modal_preview_pet, resourceId);
        case ResourceType::gear_weapon: return ShowPage(modal_preview_weapon, resourceId);
        case ResourceType::gear_armor: return ShowPage(modal_preview_armor, resourceId);
        case ResourceType::skill: return ShowPage(modal_preview_skill, resourceId);
        case ResourceType::hero: return ShowHero(resourceId, previewHeroBp, previewHeroFlameBornPass);
        case ResourceType::remove_ads:
        case ResourceType::auto_booster:
        case ResourceType::all_dungeon_key:
        case ResourceType::battle_pass_exp:
        case ResourceType::flame_born_pass_exp: return say("preview_" + std::string(EnumName(resourceType)));
        default: break;
    }
    if (resourceType >= ResourceType::world_pack_increase_idle_reward && resourceType <= ResourceType::membership_ring_dungeon_bonus)
        say("preview_" + std::string(EnumName(resourceType)));
}

void PreviewService::ShowPreview(const std::string& content, const engine::Sprite* picture) {
    UIService::OpenActivityAsync(ActivityType::activity_preview_item, true, UiConstant::Activities, {content, picture}).Forget();
}

void PreviewService::ShowItemPreview(const std::string& key, const engine::Sprite* picture) {
    ShowPreview(LocalizeService::GetLocalizedString(key), picture);
}

void ActivityPreviewItem::Created() {
    closeBtn->onClick = [] { UIService::CloseActivityAsync("activity_preview_item"); };
}

Task<> ActivityPreviewItem::Initialize(Args args) {
    previewDetail->Set(args.Or(0, std::string()));
    const auto* sprite = args.Or<const engine::Sprite*>(1, nullptr);
    picture->SetSprite(sprite);
    inTheLight->SetActive(sprite != nullptr);
    return {};
}
