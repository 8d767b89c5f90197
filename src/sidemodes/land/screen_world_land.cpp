#include "sidemodes/land/screen_world_land.h"

#include <cmath>

#include "battle/gameplay_mode_controller.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "sidemodes/land/manager_mode_world_land.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"

extern const ModalType modal_land_detail, modal_world_level, modal_world_x2_boost, modal_artifact_main;

using engine::Unscaled, engine::Vec2;

static WorldLandService& Lands() { return PlayerService::Of<WorldLandService>(); }
static std::string UnlockText(int landId) {
    return LocalizeService::GetLocalizedString("land_unlock_at_world_level_x", {Lands().Config().GetLandUnlockLevelRequired(landId)});
}
static void OpenLandPage(int landId, bool closeWhenClickOnBackDrop) {
    UIService::OpenModal(
        modal_land_detail, {landId}, {.playAnimation = false, .closeWhenClickOnBackDrop = closeWhenClickOnBackDrop, .backDropAlpha = 0.0f});
}
static void ShowRefusal(ResultCode result) {
    if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
}

// ---------------------------------------------------------------- a land

void LandElement::Created() {
    claimBtn->onClick = [this] { OpenLandPage(landId, true); };
    lockBtn->onClick = [this] { UIService::ShowToastNotification(UnlockText(landId)); };
    Sub(this, MessageId::world_land_update_idle_soul, [this](const Message& m) {
        OnLandUpdate();
        const auto& gained = m.As<std::vector<int32_t>>();
        if (std::ranges::find(gained, landId) != gained.end()) LoadProgress(Lands().GetPlayerLand(landId));
    });
    Sub(this, MessageId::all_land_idle_reward_claimed, [this](const Message&) { OnLandUpdate(); });
    for (const MessageId id : {MessageId::world_land_binding_hero_success, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) {
            OnLandUpdate();
            LoadProgress(Lands().GetPlayerLand(landId));
        });
    for (const MessageId id : {MessageId::land_idle_reward_claimed, MessageId::land_enhanced_success, MessageId::land_unlocked_success})
        Sub(this, id, [this, id](const Message& m) {
            if (m.As<int>() != landId) return;
            if (id == MessageId::land_unlocked_success && lockObject->ActiveSelf()) _isCovered = true;
            OnLandUpdate();
        });
}

void LandElement::Started() {
    if (const auto* map = ManagerModeWorldLand::GetRunning()) _model = map->FindLand(landId);
    const PlayerLand* land = Lands().GetPlayerLand(landId);
    InitData(land);
    LoadProgress(land);
    MoveToModelOnScreen();
}

void LandElement::MoveToModelOnScreen() {
    const auto* map = ManagerModeWorldLand::GetRunning();
    if (map && _model) Owner().JumpTo(map->ToScreen(*_model, offset) - Owner().Parent()->WorldPosition());
}

void LandElement::InitData(const PlayerLand* playerLand) {
    const bool isOpen = playerLand, isAtWork = playerLand && playerLand->HasHero(), wasFull = fullObj->ActiveSelf(),
               isFull = isOpen && Lands().IsFull(*playerLand);
    landNameTxt->Set(Localized("land_id_" + std::to_string(landId)));
    landUnlockTxt->Set(UnlockText(landId));
    lockObject->SetActive(!isOpen);
    for (const auto& part : unlockedObjects) part->SetActive(isOpen);
    emptyObj->SetActive(isOpen && !isAtWork);
    heroIcon->Owner().SetActive(isAtWork);
    fullObj->SetActive(isFull);
    if (wasFull && !isFull) LoadProgress(playerLand);
    if (isAtWork) heroIcon->SetSprite(LoadSpriteService::LoadHeroIcon(playerLand->HeroBinding));
    if (isOpen) {
        landLevelTxt->Set(std::to_string(playerLand->Level));
        idleSoulTxt->Set(playerLand->IdleSoul.GetValueTextInNormal());
    }
    if (!_model) return;
    _model->Child("light")->SetActive(isAtWork);
    _model->Child("cloth")->SetActive(!isOpen || _isCovered);
}

void LandElement::LoadProgress(const PlayerLand* playerLand) {
    _filling.Stop();
    idleProgress->amount = 0;
    if (!playerLand || !playerLand->HasHero()) return;
    _filling = engine::Animate(Owner(), 0, 1, Unscaled{WorldLandConstant::IDLE_REWARD_TIME_LOOP},
        [this](float done) { idleProgress->amount = done; }, {.ease = engine::EaseType::QuadraticEaseInOut});
    if (Lands().IsFull(*playerLand)) _filling.Complete();
}

void LandElement::OnLandUpdate() { InitData(Lands().GetPlayerLand(landId)); }

Task<> LandElement::Uncover() {
    if (!std::exchange(_isCovered, false) || !_model) co_return;
    Object& cloth = *_model->Child("cloth");
    const Vec2 place = cloth.Position();
    Sound::PlayUISound(Sound::AudioClipName::cloth_off);
    engine::FadeTo(cloth, 0, Unscaled{0.7}, {.ease = engine::EaseType::CubicEaseIn});
    co_await engine::MoveTo(cloth, place + Vec2{0, 3}, Unscaled{0.7}, {.ease = engine::EaseType::CubicEaseIn}).Wait(WhileShown());
    cloth.alpha = 1;
    cloth.JumpTo(place);
    OnLandUpdate();
}

// ---------------------------------------------------------------- dragging the map

void WorldMapPad::Move(Vec2 way) {
    _movedDistance += way;
    if (auto* map = ManagerModeWorldLand::GetRunning()) map->MoveCameraBy(way);
}

void WorldMapPad::OnWheel(Vec2 amount) {
    constexpr float kStep = 120;
    _speed = {};
    Move(Vec2{amount.x, -amount.y} * kStep);
}

// Measures how fast the finger moves the map. When the finger lets go, the map glides on for a moment.
void WorldMapPad::LateFrame(float seconds) {
    constexpr float kSlowing = 0.05f, kSlowest = 8;
    if (seconds <= 0) return;
    if (_isHeld) _speed = engine::Lerp(_speed, _movedDistance / seconds, std::min(1.0f, seconds * 15));
    else if (_speed.Length() > kSlowest) Move(_speed * seconds), _speed = _speed * std::pow(kSlowing, seconds);
    _movedDistance = {};
}

// ---------------------------------------------------------------- the screen

void ScreenWorldLand::Created() {
    claimQuestBtn->onClick = [this] { OnClickQuest(); };
    shopBtn->onClick = [this] { OnClickShop(); };
    worldLevelBtn->onClick = [] { UIService::OpenModal(modal_world_level); };
    x2Btn->onClick = [] { UIService::OpenModal(modal_world_x2_boost); };
    artifactBtn->onClick = [] { UIService::OpenModal(modal_artifact_main, {}, {.playAnimation = false}); };
    receiveAllBtn->onClick = [] { ShowRefusal(Lands().OnClaimIdleRewardAll()); };
    quitBtn->onClick = [] { Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign); };
    cheatExpBtn->onClick = [] { Lands().CheatWorldExp(1000); };
    cheatLandsBtn->onClick = [this] {
        Lands().CheatUnlockAllLand();
        for (const auto& land : lands) land->OnLandUpdate();
    };
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { Initialize({}).Forget(); });
    Sub(this, MessageId::world_exp_received, [this](const Message&) { LoadLevelDetail(); });
    for (const MessageId id : {MessageId::land_enhanced_success, MessageId::on_world_quest_update})
        Sub(this, id, [this](const Message&) { LoadWorldQuest(); });
    // Shows the new land once the pages that announce it have been closed.
    Sub(this, MessageId::land_unlocked_success, [this](const Message&) {
        Turns::Wait(ViewQueueTurn::Lesson, [self = Ref<ScreenWorldLand>(this)] { return self ? self->ShowNewLands() : Task<>(); });
    });
}

Task<> ScreenWorldLand::Initialize(Args) {
    LoadLevelDetail();
    LoadWorldQuest();
    shopBtn->Owner().SetActive(!Lands().IsBuffPackBought());
    artifactBtn->Owner().SetActive(FeatureGate::HasView(EnumName(modal_artifact_main)));
    return {};
}

void ScreenWorldLand::LoadLevelDetail() {
    const auto number = [](int64_t value) { return BigNumber(UnitType::normal, value).GetValueTextInNormal(); };
    const auto [exp, need] = Lands().GetWorldExpByWorldMaxExp();
    const bool isMax = Lands().IsWorldInMaxLevel();
    worldLevelTxt->Set(std::to_string(Lands().GetWorldLevel()));
    worldExpTxt->Set(isMax ? Localized("max") : number(exp) + "/" + number(need));
    worldExpProgress->amount = isMax || need <= 0 ? 1 : static_cast<float>(static_cast<double>(exp) / static_cast<double>(need));
}

void ScreenWorldLand::LoadWorldQuest() {
    const PlayerQuestBase& quest = Lands().GetWorldQuest();
    const auto* row = Lands().Config().GetWorldQuestData(quest.QuestId);
    questClaimableObj->SetActive(row && quest.QuestState == QuestState::done_not_claim);
    for (Object* part : {&questRewardValueTxt->Owner(), &soulIcon->Owner()}) part->SetActive(row);
    claimQuestBtn->SetInteractable(row, true, false);
    questDesTxt->Set(row ? quest.BaseQuest->GetDescription(true) : Localized("cleared_all_quests"));
    if (row) questRewardValueTxt->Set(row->reward.ToResourceItem().ResourceBigNumber.GetValueTextInNormal());
}

void ScreenWorldLand::OnClickQuest() {
    const PlayerQuestBase& quest = Lands().GetWorldQuest();
    if (!quest.BaseQuest) return;
    if (quest.QuestState == QuestState::done_not_claim) {
        ShowRefusal(Lands().ClaimWorldQuest());
        return LoadWorldQuest();
    }
    const int landId = quest.BaseQuest->Data().targetId;
    if (Lands().IsHaveLand(landId)) OpenLandPage(landId, true);
    else UIService::ShowToastNotification(UnlockText(landId));
}

// Opens the shop. That is a page of the home screen, so the map is closed first.
void ScreenWorldLand::OnClickShop() {
    constexpr int kPack = 9;
    Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    const auto goToPack = [](engine::Game& game) -> Task<> {
        const auto* screens = ScreenContainer::Find(UiConstant::Screens);
        while (screens && screens->IsInTransition()) co_await engine::NextFrame(game.Forever());
        Singleton::Of<DirectionService>().GotoFeature(DirectionType::shop_special, kPack);
    };
    goToPack(GetGame()).Forget();
}

Task<> ScreenWorldLand::ShowNewLands() {
    for (const auto& land : lands) {
        if (!land->IsCovered()) continue;
        auto* map = ManagerModeWorldLand::GetRunning();
        if (const Object* model = map ? map->FindLand(land->landId) : nullptr)
            map->MoveCameraToPosition(map->KeepInsideMap(model->WorldPosition()));
        co_await engine::Delay(Unscaled{0.4}, *this);
        co_await land->Uncover();
    }
}

// ---------------------------------------------------------------- for the tutorial

Task<> ScreenWorldLand::PointAt(const Object& button, TutorialHandDirection direction) {
    const engine::Ref<const Object> where = &button;
    co_await engine::Frames(5, *this);
    if (where) handTutorial->PointAt(*where, direction);
}

Task<> ScreenWorldLand::ShowTutorialReceiveAll() { return PointAt(receiveAllBtn->Owner(), TutorialHandDirection::left_down); }
Task<> ScreenWorldLand::ShowTutorialWorldExp() { return PointAt(worldLevelBtn->Owner(), TutorialHandDirection::left_up); }
Task<> ScreenWorldLand::ShowTutorialArtifact() { return PointAt(artifactBtn->Owner(), TutorialHandDirection::left_up); }
Task<> ScreenWorldLand::ShowTutorialQuit() { return PointAt(quitBtn->Owner(), TutorialHandDirection::left_down); }
void ScreenWorldLand::ShowTutorialFirstLand() { PointAt(lands.front()->claimBtn->Owner(), TutorialHandDirection::left_up).Forget(); }
