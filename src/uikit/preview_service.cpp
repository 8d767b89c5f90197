#include "uikit/preview_service.h"

#include "economy/chest_type.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "uikit/feature_gate.h"

extern const ModalType modal_preview_hero_battle_pass, modal_preview_hero_flame_born_pass, modal_preview_pet, modal_preview_weapon,
    modal_preview_armor, modal_preview_skill, modal_preview_hero;

static constexpr int kPassHero = 106;  // the only hero of the season pass who has a preview of his own

static void ShowPage(ModalType page, int id) {
    if (FeatureGate::HasView(EnumName(page))) UIService::OpenModalPreview(page, {id}).Forget();
}

// Returns what opens the page of a hero from a pass; empty for any other hero.
static Action FindHeroPreview(int heroId, bool isFromBattlePass, bool isFromFlameBornPass) {
    if (isFromBattlePass ? heroId != kPassHero : !isFromFlameBornPass) return {};
    const ModalType show = isFromBattlePass ? modal_preview_hero_battle_pass : modal_preview_hero_flame_born_pass;
    return [=] { UIService::OpenModal(show, {heroId}); };
}

static Action FindPreview(ResourceType type, int id, bool isFromBattlePass, bool isFromFlameBornPass) {
    const auto say = [=](const std::string& key) {
        return [=] { PreviewService::ShowItemPreview(key, LoadSpriteService::LoadIcon(type, id)); };
    };
    const auto page = [id](ModalType modal) { return [=] { ShowPage(modal, id); }; };
    switch (type) {
        case ResourceType::money: return say("preview_money_" + std::string(EnumName(static_cast<MoneyType>(id))));
        case ResourceType::gacha_chest: return say("preview_gacha_chest_" + std::string(EnumName(static_cast<GachaChestType>(id))));
        case ResourceType::pet: return page(modal_preview_pet);
        case ResourceType::gear_weapon: return page(modal_preview_weapon);
        case ResourceType::gear_armor: return page(modal_preview_armor);
        case ResourceType::skill: return page(modal_preview_skill);
        case ResourceType::hero: return FindHeroPreview(id, isFromBattlePass, isFromFlameBornPass);
        case ResourceType::remove_ads:
        case ResourceType::auto_booster:
        case ResourceType::all_dungeon_key:
        case ResourceType::battle_pass_exp:
        case ResourceType::flame_born_pass_exp: return say("preview_" + std::string(EnumName(type)));
        default: break;
    }
    if (type >= ResourceType::world_pack_increase_idle_reward && type <= ResourceType::membership_ring_dungeon_bonus)
        return say("preview_" + std::string(EnumName(type)));
    return {};
}

void PreviewService::ShowPreview(ResourceType resourceType, int resourceId, bool previewHeroBp, bool previewHeroFlameBornPass) {
    if (const Action preview = FindPreview(resourceType, resourceId, previewHeroBp, previewHeroFlameBornPass)) preview();
}

void PreviewService::ShowHero(int heroId) { ShowPage(modal_preview_hero, heroId); }

Action PreviewService::MakePreviewAction(const ResourceItem& item, bool previewHeroBp, bool previewHeroFlameBornPass) {
    Action preview = FindPreview(item.ResourceType, item.ResourceId, previewHeroBp, previewHeroFlameBornPass);
    if (!preview && item.ResourceType == ResourceType::hero) preview = [heroId = item.ResourceId] { ShowHero(heroId); };
    return preview;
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
