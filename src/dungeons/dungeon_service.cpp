#include "dungeons/dungeon_service.h"

#include "battle/gameplay_mode_controller.h"
#include "economy/money_service.h"
#include "economy/resource_service.h"
#include "economy/stat_calculator.h"
#include "engine/scoped_flag.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_service.h"
#include "foundation/questions.h"

using namespace DungeonConstant;
using Gameplay::Dungeon::DungeonConfigData;

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static std::string Name(GameplayMode mode) { return std::string(engine::EnumName(mode)); }

// ---------------------------------------------------------------- the record

int PlayerDungeonCollection::GetDungeonLevel(GameplayMode mode) const {
    const PlayerDungeon* dungeon = DungeonModes.Find(mode);
    return dungeon ? dungeon->Level : DEFAULT_LEVEL;
}

PlayerDungeon& PlayerDungeonCollection::GetOrAdd(GameplayMode mode) {
    if (!DungeonModes.Contains(mode)) DungeonModes[mode] = {mode, DEFAULT_LEVEL, 0};
    return DungeonModes[mode];
}

bool PlayerDungeonCollection::OnDungeonWin(GameplayMode mode, int level) {
    const bool isFirst = !DungeonModes.Contains(mode);
    PlayerDungeon& dungeon = GetOrAdd(mode);
    if (!isFirst && level != dungeon.Level) return false;
    ++dungeon.Level;
    return true;
}

bool PlayerDungeonCollection::OnDungeonTraitWin(int levelReach) {
    const bool isFirst = !IsPlayedTraitDungeon();
    PlayerDungeon& dungeon = GetOrAdd(GameplayMode::trait_dungeon);
    if (!isFirst && levelReach < dungeon.Level) return false;
    dungeon.Level = levelReach;
    return true;
}

// ---------------------------------------------------------------- the service

DungeonService::DungeonService() : PlayerServiceOf("player_dungeons", &PlayerDungeonCollection::TimeRefresh) {}

void DungeonService::Initialize() {
    CreateOrLoadPlayerCollection();
    Listen(MessageId::money_change, [this](const Message& m) { CheckPushNoti(m.As<MoneyType>()); });
}

void DungeonService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    _selectedLevels.clear();  // they belong to the saved game that has been replaced
}

void DungeonService::FillNewRecord(PlayerDungeonCollection& record) {
    record.TimeRefresh = TimeService::TodayMidnight();
    record.HasSteepGoldLevels = true;
    FillUpKeys();
}

const DungeonConfigData& DungeonService::Config(GameplayMode mode) {
    auto& tables = Singleton::Of<LoadResourceService>();
    using namespace Gameplay::Dungeon;
    switch (mode) {
        case GameplayMode::gold_dungeon: return tables.LoadCsvOrEmpty<DungeonGoldConfigData>();
        case GameplayMode::gem_dungeon: return tables.LoadCsvOrEmpty<DungeonGemConfigData>();
        case GameplayMode::relic_dungeon: return tables.LoadCsvOrEmpty<DungeonRelicConfigData>();
        case GameplayMode::trait_dungeon: return tables.LoadCsvOrEmpty<DungeonTraitConfigData>();
        default: static const DungeonConfigData none; return none;
    }
}

// ---------------------------------------------------------------- keys

// Fills the keys of each dungeon up to its daily number. A player who has saved up more keeps them.
void DungeonService::FillUpKeys() {
    for (const DungeonFacts& dungeon : DUNGEONS)
        if (!Money().IsHaveEnoughMoney(dungeon.key, dungeon.keysADay))
            Money().SetMoney(dungeon.key, BigNumber(UnitType::normal, dungeon.keysADay));
}

void DungeonService::OnNewDay() {
    for (auto& [mode, dungeon] : GetRecord().DungeonModes) AdsOf(mode).BeginDay();
    FillUpKeys();
}

AdLimit DungeonService::AdsOf(GameplayMode mode) {
    PlayerDungeon* dungeon = GetRecord().DungeonModes.Find(mode);
    const int most = GetDungeonRegenWatchAdMaxNumber(mode);
    return dungeon ? AdLimit(most, dungeon->WatchAdNumber) : AdLimit(most);
}

void DungeonService::CountAd(GameplayMode mode) {
    GetRecord().GetOrAdd(mode);
    AdsOf(mode).CountAd();
    Singleton::Of<NotificationService>().PushNotification(NotificationType::dungeon);  // the red dot stands for ads that are left, too
}

Duration DungeonService::GetRemainTimeToRefreshTime() {
    return TimeService::GetNextDayMidNightOfTime(GetRecord().TimeRefresh) - TimeService::CurrentTime();
}

int DungeonService::CountKeys(GameplayMode mode) {
    const MoneyType key = GetDungeonKey(mode);
    return key == MoneyType::none ? 0 : Money().GetMoney(key).GetValueInInteger();
}

void DungeonService::SpendKey(GameplayMode mode) {
    Money().SubMoney(GetDungeonKey(mode), BigNumber::One(), SpendSource::dungeon_win, Name(mode));
}

void DungeonService::OnDungeonWatchAdSuccess(GameplayMode mode) {
    ResourceService::AddMoney(GetDungeonKey(mode), BigNumber::One(), GetEarnSource(mode), {}, ResourceFromType::ads);
    CountAd(mode);
    SavePlayerCollection();
}

// ---------------------------------------------------------------- levels

int DungeonService::GetSelectedDungeonLevel(GameplayMode mode) {
    const int* selected = _selectedLevels.Find(mode);
    return selected ? *selected : GetCurrentDungeonLevel(mode);
}

void DungeonService::SetSelectedDungeonLevel(GameplayMode mode, int levelSelect) {
    _selectedLevels[mode] = std::min(levelSelect, GetCurrentDungeonLevel(mode));
}

std::vector<ResourceItem> DungeonService::GetDungeonClearReward(GameplayMode mode, int levelSelect) const {
    return Config(mode).GetReward(std::min(levelSelect, MAX_LEVE_REWARD));
}
std::vector<ResourceItem> DungeonService::GetEventLetterRewards() const { return Asked().droppedLetters(); }

float DungeonService::GetDungeonTime(GameplayMode mode) const {
    const float time = mode == GameplayMode::ring_dungeon ? RingConfig().dungeonTime : Config(mode).dungeonTime;
    return StatCalculator::CalculateBossTimeBuff(time > 0 ? time : DEFAULT_DUNGEON_BOSS_TIME);
}

// ---------------------------------------------------------------- fights

ResultCode DungeonService::EnterDungeon(GameplayMode mode) {
    if (!CanEnterDungeon(mode)) return LogicCode::NOT_ENOUGH_RESOURCES;
    UIService::CloseAllModals();
    Singleton::Of<GameplayModeController>().OpenGameplayMode(mode);
    Pub(this, TutorialMessageId::tutorial_dungeon_enter, mode);
    return LogicCode::SUCCESS;
}

// Gives the rewards, and returns them in the order in which they are shown: first the letters that the present event adds.
std::vector<ResourceItem> DungeonService::GiveRewards(GameplayMode mode, int level, const std::vector<ResourceItem>& raw) {
    std::vector<ResourceItem> all = GetEventLetterRewards();
    const std::vector<ResourceItem> rewards = ResourceService::GetRewardConverted(raw);
    ResourceService::AddAll(all, EarnSource::event_letter, Name(mode));
    ResourceService::AddAll(rewards, GetEarnSource(mode), std::to_string(level));
    all.insert(all.end(), rewards.begin(), rewards.end());
    return all;
}

void DungeonService::OnDungeonWin(GameplayMode mode) {
    const int level = GetSelectedDungeonLevel(mode);
    SpendKey(mode);
    const std::vector<ResourceItem> rewards = GiveRewards(mode, level, GetDungeonClearReward(mode, level));
    if (GetRecord().OnDungeonWin(mode, level)) SetSelectedDungeonLevel(mode, GetCurrentDungeonLevel(mode));
    SavePlayerCollection();
    UIService::ShowRewards(rewards);
    Pub(this, MessageId::dungeon_clear, mode);
}

void DungeonService::OnDungeonLose(GameplayMode mode) {
    const int below = GetSelectedDungeonLevel(mode) - 1;
    if (below < 1) return;
    _modesWithLowerLevelAdvised.insert(mode);
    UIService::ShowToastNotification(LocalizeService::GetLocalizedString("dungeon_advice", {below}));
}

void DungeonService::OnDungeonTraitFinish(int levelReach, std::vector<ResourceItem>& rewards) {
    const GameplayMode mode = GameplayMode::trait_dungeon;
    SpendKey(mode);
    GetRecord().OnDungeonTraitWin(levelReach);
    rewards = GiveRewards(mode, levelReach, GetDungeonClearReward(mode, levelReach));
    SavePlayerCollection();
    Pub(this, MessageId::dungeon_clear, mode);
}

engine::Task<std::vector<ResourceItem>> DungeonService::OnDungeonSweep(GameplayMode mode, int quantity) {
    std::vector<ResourceItem> all;
    const ManagerModeBase* stage = Singleton::Of<GameplayModeController>().currentModeActive;
    if (_isSweeping || (stage && DungeonFactsOf(stage->gameplayMode).key != MoneyType::none)) co_return all;
    const engine::ScopedFlag sweeping(_isSweeping);
    const int level = GetSelectedDungeonLevel(mode);
    for (; quantity > 0; --quantity) {
        if (CountKeys(mode) > 0) SpendKey(mode);
        else if (GetNumberWatchAdRemain(mode) > 0) CountAd(mode);
        else break;
        for (const ResourceItem& item : GiveRewards(mode, level, GetDungeonClearReward(mode, level))) all.push_back(item);
        SavePlayerCollection();
        Pub(this, MessageId::dungeon_clear, mode);
        co_await engine::NextFrame(engine::Game::Current().Forever());
    }
    co_return ResourceService::CombineResources(all);
}

// ---------------------------------------------------------------- the red dot

ShowNotificationType DungeonService::GetDungeonNotificationType(const DungeonFacts& dungeon) {
    if (!FeatureGate::IsOpen(dungeon.feature) || !FeatureGate::HasView(engine::EnumName(dungeon.levelSelectModal)))
        return ShowNotificationType::none;
    if (CountKeys(dungeon.mode) > 0) return ShowNotificationType::dot;
    return GetNumberWatchAdRemain(dungeon.mode) > 0 ? ShowNotificationType::ad : ShowNotificationType::none;
}

ShowNotificationType DungeonService::GetDungeonNotification() {
    ShowNotificationType shown = ShowNotificationType::none;
    for (const DungeonFacts& dungeon : DUNGEONS) {
        const ShowNotificationType type = GetDungeonNotificationType(dungeon);
        if (type == ShowNotificationType::dot) return type;
        if (type == ShowNotificationType::ad) shown = type;
    }
    return shown;
}

void DungeonService::CheckPushNoti(MoneyType moneyType) {
    for (const DungeonFacts& dungeon : DUNGEONS)
        if (dungeon.key == moneyType) Singleton::Of<NotificationService>().PushNotification(NotificationType::dungeon);
}
