#include "heroes/hero_previews.h"

#include "engine/sound.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"
#include "playerdata/setting_service.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

using engine::PuppetHappening, engine::Unscaled, engine::Vec2;

// ---------------------------------------------------------------- the preview scene

Task<> ModalPreviewHero::Initialize(Args args) {
    _heroPreviewId = args.Or(0, 0);
    _callback = args.Or(1, Action());
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    LoadScene().Forget();
    return {};
}

Vec2 ModalPreviewHero::SizeToCover(Vec2 clip, Vec2 place) { return clip * std::max(place.x / clip.x, place.y / clip.y); }

Task<> ModalPreviewHero::LoadScene() {
    loadingObj->SetActive(true);
    // Shows the modal before the scene is built, which takes time. Ends here if the modal is closed meanwhile.
    co_await engine::NextFrame(*this);
    const std::string key = "hero_preview_scene_" + std::to_string(_heroPreviewId);
    _scene = GetGame().GetTemplates().Make(key, stage);
    if (!_scene) {  // loadingObj stays visible
        engine::LogError("there is no scene \"{}\"", key);
        co_return;
    }
    _scene->SetPivot({0.5f, 0.5f});
    LateFrame(0);
    loadingObj->SetActive(false);
}

void ModalPreviewHero::LateFrame(float) {
    if (_scene) _scene->SetScale(SizeToCover(DEFAULT_CLIP_SIZE, stage->Size()).x / std::max(1.f, _scene->Size().x));
}

void ModalPreviewHero::DidPopExit(Args) {
    if (const auto callback = std::exchange(_callback, {})) callback();
}

// ---------------------------------------------------------------- the welcome

void ActivityPreviewHero::QueueWelcome(int heroId) {
    if (ActivityContainer::TryFind(UiConstant::Activities))
        Turns::Wait(ViewQueueTurn::Reward, ActivityType::activity_preview_hero, {heroId});
}

Task<> ActivityPreviewHero::Initialize(Args args) {
    const int heroId = args.Or(0, 0);
    HeroLooks::ShowFigure(*figure, heroId);
    figure->Player().Queue(0, "attack", false, attackDelay);
    figure->Player().Queue(0, "idle", true);
    heroName->Set(HeroLooks::Name(heroId));
    heroInfo->Set(LocalizeService::GetLocalizedString("hero_info_" + std::to_string(heroId)));
    Player::HeroDetailConfigCsv detail;
    if (PlayerService::Of<HeroService>().GetHeroDetailCsv(heroId, detail)) HeroLooks::ShowRarity(*heroRarity, detail.heroRarity);
    GetGame().GetSound().PlayInterfaceSound("hero_joins", {.fanfare = true});
    return {};
}

void ActivityPreviewHero::OnClick(const engine::PointerEvent&) { UIService::CloseActivityAsync(Key()); }

// ---------------------------------------------------------------- the showcases

void ModalShowcase::Created() {
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    purchaseBtn->onClick = [this] { FeatureGate::OpenModal(PurchaseModal()); };
    Sub(this, PurchaseMessage(), [this](const Message&) { purchaseBtn->Owner().SetActive(false); });
}

void ModalShowcase::ShowHero(int heroId) {
    std::string name = HeroLooks::Name(heroId);
    for (char& c : name) c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    heroName->Set(name);
    heroInfo->Set(LocalizeService::GetLocalizedString("hero_info_" + std::to_string(heroId)));
    heroNameCanvasGroup->alpha = canvasGroup->alpha = 0;
    skillIcon->SetSprite(LoadSpriteService::LoadHeroSkillIcon(heroId));
    skillInfo->Set(PlayerService::Of<HeroService>().GetHeroSkillDescription(heroId));
    Player::HeroDetailConfigCsv detail;
    if (PlayerService::Of<HeroService>().GetHeroDetailCsv(heroId, detail))
        heroRarityImg->SetSprite(LoadSpriteService::LoadHeroRarityIcon(detail.heroRarity));
    const std::string scene = fmt::format("showcase_act_{}", heroId);
    if (GetGame().GetTemplates().Has(scene)) _scene = GetGame().GetTemplates().Make(scene, act);
}

void ModalShowcase::StartScene() {
    if (!_scene) return;
    _scene->SetActive(false);
    _scene->SetActive(true);
}

Task<> ModalPreviewHeroBattlePass::Initialize(Args args) {
    _heroId = args.Or(0, 0);
    ShowHero(_heroId);
    purchaseBtn->Owner().SetActive(!Asked().hasBattlePass());
    return {};
}

void ModalPreviewHeroBattlePass::DidPushEnter(Args) {
    const auto sayName = [this] { engine::FadeTo(*heroNameCanvasGroup, 1, Unscaled{0.15}); };
    const auto showOffer = [this] {
        canvasGroup->SetActive(true);
        engine::FadeTo(*canvasGroup, 1, Unscaled{0.5});
    };
    if (!figure->SetPuppet(fmt::format("preview_hero_bp_{}_SkeletonData", _heroId))) {  // this hero has no entrance of his own
        HeroLooks::ShowFigure(*figure, _heroId);
        sayName();
        return showOffer();
    }
    figure->onHappening = [this, sayName, showOffer](const PuppetHappening& h) {
        if (h.kind == PuppetHappening::Event && h.name == TEXT_EVENT) sayName();
        if (h.kind == PuppetHappening::Event && h.name == SKILL_EVENT) {
            engine::PuppetPlayer& player = figure->Player();
            player.Play(1, player.Data()->FindClip("skill") ? "skill" : "attack", false);
            player.QueueFade(1);
        }
        if (h.kind != PuppetHappening::Completed || h.clip != INTRO_ANIM) return;
        figure->Player().Play(0, LOOP_ANIM, true);
        showOffer();
    };
    StartScene();
    figure->Player().Play(0, INTRO_ANIM, false);
}

Task<> ModalPreviewHeroFlameBornPass::Initialize(Args args) {
    const int heroId = args.Or(0, 0);
    purchaseBtn->SetInteractable(false);
    SettingService::SwitchMusic(false);
    ShowHero(heroId);
    purchaseBtn->Owner().SetActive(!Asked().hasFlameBornPass());
    loopAnim->Owner().SetActive(false);
    introAnim->onHappening = [this](const PuppetHappening& h) {
        if (h.kind == PuppetHappening::Event && h.name == TEXT_EVENT) engine::FadeTo(*heroNameCanvasGroup, 1, Unscaled{0.15});
        if (h.kind == PuppetHappening::Completed) OnIntroEnd().Forget();
    };
    introAnim->Player().Play(0, "animation", false);
    return {};
}

Task<> ModalPreviewHeroFlameBornPass::OnIntroEnd() {
    introAnim->Owner().SetActive(false);
    loopAnim->Owner().SetActive(true);
    StartScene();
    const auto* clip = loopAnim->Player().Data() ? loopAnim->Player().Data()->FindClip("animation") : nullptr;
    co_await engine::Delay(engine::Scaled{clip ? clip->length / 4 : 0}, *this);
    canvasGroup->SetActive(true);
    co_await engine::FadeTo(*canvasGroup, 1, Unscaled{0.5}).Wait(WhileShown());
    purchaseBtn->SetInteractable(true);
}

void ModalPreviewHeroFlameBornPass::Destroyed() { PlayerService::Of<SettingService>().ApplySound(); }
