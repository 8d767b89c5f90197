#include "social/quests/player_quest.h"

#include <algorithm>
#include <climits>

#include "battle/gameplay_mode.h"
#include "campaign/campaign_service.h"
#include "economy/gacha_type.h"
#include "economy/player_stats_service.h"
#include "engine/log.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "growth/boosters/booster_service.h"
#include "heroes/hero_service.h"
#include "uikit/ads_service.h"
#include "uikit/feature_gate.h"

using engine::EnumName;

std::vector<ResourceItem> QuestDataConfig::GetResourceItemRewards() const { return ToResourceItems(rewards); }

const RewardDataConfig* QuestDataConfig::FindReward(ResourceType resourceType) const {
    const auto found = std::ranges::find(rewards, resourceType, &RewardDataConfig::resourceType);
    return found == rewards.end() ? nullptr : &*found;
}

void PlayerQuestBase::InitData(int questId, int questProgress, ::QuestState questState) {
    if (BaseQuest) BaseQuest->Dispose();
    *this = {questId, questProgress, questState, nullptr};
}

// ---------------------------------------------------------------- the kinds of conditions

namespace {

GameplayMode ModeOf(QuestTarget target) {
    switch (target) {
        case QuestTarget::dungeon_gem: return GameplayMode::gem_dungeon;
        case QuestTarget::dungeon_gold: return GameplayMode::gold_dungeon;
        case QuestTarget::dungeon_relic: return GameplayMode::relic_dungeon;
        case QuestTarget::dungeon_trait: return GameplayMode::trait_dungeon;
        case QuestTarget::dungeon_ring: return GameplayMode::ring_dungeon;
        default: return GameplayMode::campaign;
    }
}

GachaType SummonPoolOf(QuestTarget target) {
    return target == QuestTarget::skill ? GachaType::skill : target == QuestTarget::pet ? GachaType::pet : GachaType::gear;
}

int CurrentStage() { return PlayerService::Of<CampaignService>().GetCurrentStage(); }
template <auto Level>
std::optional<int> Read(const QuestData& d, const Message&) {
    return Level(d);
}

int StatLevel(const QuestData& d) {
    return PlayerService::Of<PlayerStatsService>().GetEnhanceStatLevel(static_cast<EnhanceStatType>(d.targetId));
}
int TotalPulls(const QuestData& d) { return Asked().gachaPulls(static_cast<int>(SummonPoolOf(d.questTarget))); }
int ClearedTowerCells(const QuestData&) { return Asked().clearedTowerCells(); }
int LandLevel(const QuestData& d) { return Asked().landLevel(d.targetId).value_or(0); }  // 0 while the land is locked

// A stage or a dungeon's level counts as cleared once the player has reached a higher one. The ring dungeon has no levels.
int IsLevelCleared(const QuestData& d) {
    const int level = d.questTarget == QuestTarget::campaign ? CurrentStage()
                      : d.questTarget >= QuestTarget::dungeon_gem && d.questTarget <= QuestTarget::dungeon_trait
                          ? Asked().dungeonLevel(static_cast<int>(ModeOf(d.questTarget)))
                          : 0;
    return d.targetId < level;
}

int One(const QuestData&, const Message&) { return 1; }
// 1 if the message is about the game mode that the quest asks for, otherwise 0.
int IsInMode(const QuestData& d, const Message& m) { return m.As<GameplayMode>() == ModeOf(d.questTarget); }
// How much of the quest's currency was earned or spent, as the message says; 0 for another currency.
int Money(const QuestData& d, const Message& m) {
    const auto& money = m.As<MoneyMessage>();
    return money.type == static_cast<MoneyType>(d.targetId) ? static_cast<int>(std::min<double>(money.value.GetValueInDouble(), INT_MAX))
                                                            : 0;
}

}  // namespace

// How one kind of quest is counted. On a message, `level` replaces the progress; `add` is added to it while the quest is open. When the
// counting begins, `levelAtStart` can only raise the progress, and `progressAddedAtStart` is added to it.
struct BaseQuest::Rule {
    QuestType type;
    std::vector<QuestTarget> targets;                                         // empty: every target counts
    std::vector<MessageId> messages;                                          // the messages that can change the quest's progress
    int (*add)(const QuestData&, const Message&) = nullptr;                   // how far a message advances the quest
    std::optional<int> (*level)(const QuestData&, const Message&) = nullptr;  // the new progress; nullopt: not about this quest
    int (*progressAddedAtStart)(const QuestData&) = nullptr;                  // added to the progress when the counting begins
    int (*levelAtStart)(const QuestData&) = nullptr;  // progress below this number is raised to it when the counting begins
    // The same progress as another service has counted it. Repairs progress that an older version of the game has lost.
    int (*countInOtherService)(const QuestData&) = nullptr;
    bool startsAlways = false;  // whether progressAddedAtStart and levelAtStart also apply to a quest that is already done or claimed
    int order = MessagePriority::LOWEST;
    std::string_view page = {};  // the view in which the quest is done; empty: the home screen
};

const BaseQuest::Rule* BaseQuest::FindRule(const QuestData& data) {
    using enum QuestTarget;
    using T = QuestType;
    using M = MessageId;
    static const std::vector<QuestTarget> dungeons{dungeon_gem, dungeon_gold, dungeon_relic, dungeon_trait, dungeon_ring},
        levelled{dungeon_gem, dungeon_gold, dungeon_relic, dungeon_trait}, pools{item, skill, pet};
    static const std::vector<Rule> rules{
        {.type = T::enhance,
            .targets = {stat},
            .messages = {M::player_stat_enhance_success},
            .level =
                [](const QuestData& d, const Message& m) {
                    return m.As<PlayerStatEnhanceMessage>().StatType == static_cast<EnhanceStatType>(d.targetId)
                               ? std::optional(StatLevel(d))
                               : std::nullopt;
                },
            .levelAtStart = StatLevel},
        {.type = T::enhance, .targets = {ring}, .messages = {M::ring_enhanced}, .add = One, .page = "modal_ring"},
        {.type = T::enhance, .targets = {relic}, .messages = {M::relic_enhance_success}, .add = One, .page = "sheet_relic"},
        {.type = T::enhance,
            .targets = {hero_level},
            .messages = {M::hero_enhance_level_success},
            .add = One,
            .levelAtStart = [](const QuestData&) { return PlayerService::Of<HeroService>().GetTotalHeroLevel(); },
            .countInOtherService = [](const QuestData&) { return PlayerService::Of<HeroService>().GetTimesTrained(); },
            .page = "sheet_character"},
        {.type = T::try_any_mode,
            .targets = {campaign},
            .messages = {M::campaign_stage_change},
            .add = [](const QuestData& d, const Message&) { return int{CurrentStage() >= d.targetId}; },
            .progressAddedAtStart = [](const QuestData& d) { return int{CurrentStage() >= d.targetId}; }},
        {.type = T::try_any_mode, .targets = dungeons, .messages = {M::on_enter_game_mode}, .add = IsInMode, .page = "sheet_dungeon"},
        {.type = T::clear_mode,
            .targets = {campaign},
            .messages = {M::campaign_stage_change},
            .add = [](const QuestData& d, const Message&) { return IsLevelCleared(d); },
            .progressAddedAtStart = IsLevelCleared,
            .startsAlways = true},
        {.type = T::clear_mode,
            .targets = levelled,
            .messages = {M::dungeon_clear},
            .add = [](const QuestData& d, const Message& m) { return IsInMode(d, m) ? IsLevelCleared(d) : 0; },
            .progressAddedAtStart = IsLevelCleared,
            .startsAlways = true,
            .page = "sheet_dungeon"},
        {.type = T::clear_any_mode, .targets = dungeons, .messages = {M::dungeon_clear}, .add = IsInMode, .page = "sheet_dungeon"},
        {.type = T::clear_any_mode, .targets = {campaign, campaign_wave}, .messages = {M::campaign_wave_win}, .add = One},
        {.type = T::defeat_enemy, .targets = {enemy_campaign}, .messages = {M::enemy_campaign_die}, .add = One},
        {.type = T::summon,
            .targets = pools,
            .messages = {M::on_gacha_success},
            .level =
                [](const QuestData& d, const Message& m) {
                    return m.As<GachaMessage>().gachaType == SummonPoolOf(d.questTarget) ? std::optional(TotalPulls(d)) : std::nullopt;
                },
            .levelAtStart = TotalPulls,
            .page = "sheet_summon"},
        {.type = T::summon,
            .messages = {M::on_gacha_success},
            .level = [](const QuestData&, const Message& m) { return std::optional(m.As<GachaMessage>().numberOfGacha); },
            .page = "sheet_summon"},
        {.type = T::summon_event,
            .messages = {M::on_gacha_success},
            .add =
                [](const QuestData& d, const Message& m) {
                    const auto& pulled = m.As<GachaMessage>();
                    return d.questTarget == none || pulled.gachaType == SummonPoolOf(d.questTarget) ? pulled.numberOfGacha : 0;
                },
            .page = "sheet_summon"},
        {.type = T::watch_ad,
            .targets = {movable_ad},
            .messages = {M::watch_ads_succeed},
            .add = [](const QuestData&, const Message& m) { return int{m.As<std::string>() == EnumName(AdPlacementType::moving_ad)}; }},
        {.type = T::watch_ad, .messages = {M::watch_ads_succeed}, .add = One},
        {.type = T::complete,
            .targets = {research},
            .messages = {M::research_buff_learned},
            .add = One,
            .levelAtStart = [](const QuestData&) { return Asked().totalResearchLevel(); },
            .page = "modal_alchemy"},
        {.type = T::complete, .targets = {daily_quest}, .messages = {M::on_claim_daily_quest_new}, .add = One},
        {.type = T::weekly_login, .levelAtStart = [](const QuestData& d) { return d.requireNumber; }, .startsAlways = true},
        {.type = T::earn_currency, .targets = {money}, .messages = {M::money_earn}, .add = Money},
        {.type = T::earn_currency, .targets = {relic}, .messages = {M::relic_unlock_new}, .add = One, .page = "sheet_relic"},
        {.type = T::use_currency, .targets = {money}, .messages = {M::money_use}, .add = Money, .page = "sheet_summon"},
        {.type = T::obtain_idle_reward, .messages = {M::idle_reward_obtain}, .add = One, .page = "modal_idle_rewards"},
        {.type = T::receive_booster,
            .messages = {M::booster_receive},
            .add = One,
            // A quest for a single booster is done at once if the player has already had one, as the free boosters do not come again.
            .progressAddedAtStart =
                [](const QuestData& d) { return int{d.requireNumber == 1 && PlayerService::Of<BoosterService>().HasUsedAny()}; },
            .page = "modal_booster"},
        {.type = T::dismantle_item, .targets = {ring}, .messages = {M::ring_dismantle}, .add = One, .page = "modal_ring"},
        {.type = T::world_land_level_reach,
            .messages = {M::land_enhanced_success},
            .level = [](const QuestData& d,
                         const Message& m) { return m.As<int>() == d.targetId ? Asked().landLevel(d.targetId) : std::nullopt; },
            .levelAtStart = LandLevel,
            .order = MessagePriority::HIGHEST,
            .page = "screen_world_land"},
        {.type = T::destroy_tower_fog,
            .messages = {M::mini_game_destroy_fog},
            .level = Read<ClearedTowerCells>,
            .levelAtStart = ClearedTowerCells,
            .startsAlways = true,
            .page = "modal_mini_game"},
    };
    const auto found = std::ranges::find_if(rules, [&](const Rule& r) {
        return r.type == data.questType && (r.targets.empty() || std::ranges::find(r.targets, data.questTarget) != r.targets.end());
    });
    return found == rules.end() ? nullptr : &*found;
}

bool QuestHelper::IsPossible(const QuestData& data) { return BaseQuest::FindRule(data) != nullptr; }

int QuestHelper::DungeonOf(QuestTarget target) {
    return target >= QuestTarget::dungeon_gem && target <= QuestTarget::dungeon_trait ? static_cast<int>(ModeOf(target)) : -1;
}
int QuestHelper::SummonPoolOf(QuestTarget target) {
    return target >= QuestTarget::item && target <= QuestTarget::pet ? static_cast<int>(::SummonPoolOf(target)) : -1;
}

std::string_view QuestHelper::PageOf(const QuestData& data) {
    const BaseQuest::Rule* rule = BaseQuest::FindRule(data);
    return rule ? rule->page : std::string_view();
}

bool QuestHelper::CanBeDone(const QuestData& data) {
    return IsPossible(data) && (PageOf(data).empty() || FeatureGate::HasView(PageOf(data)));
}

// ---------------------------------------------------------------- counting one quest

void BaseQuest::Begin(PlayerQuestBase& record, const QuestData& data, MessageId questUpdateMessage) {
    // This pointer keeps the object alive until Begin returns: a listener may replace record.BaseQuest before that.
    const std::shared_ptr<BaseQuest> quest(new BaseQuest(record, data, questUpdateMessage));
    if (record.BaseQuest) record.BaseQuest->Dispose();
    record.BaseQuest = quest;
    const Rule* rule = FindRule(data);
    if (!rule)
        return engine::LogError(
            "quest {}: {} with target {} can never be finished", record.QuestId, EnumName(data.questType), EnumName(data.questTarget));
    quest->Listen(*rule);
    quest->Start(*rule);
}

void BaseQuest::Listen(const Rule& rule) {
    for (const MessageId id : rule.messages)
        _subscriptions.push_back(Sub(
            this, id,
            [this, &rule](const Message& message) {
                if (const auto level = rule.level ? rule.level(_data, message) : std::nullopt) return UpdateProgressCustom(*level);
                if (const int add = rule.add && _record->QuestState == QuestState::doing ? rule.add(_data, message) : 0)
                    UpdateProgress(add);
            },
            rule.order));
}

void BaseQuest::Start(const Rule& rule) {
    if (_record->QuestState != QuestState::doing && !rule.startsAlways) return;
    const int before = _record->QuestProgress;
    if (rule.levelAtStart)
        UpdateProgressCustom(
            std::max({before, rule.levelAtStart(_data), before > 0 && rule.countInOtherService ? rule.countInOtherService(_data) : 0}));
    else if (const int add = rule.progressAddedAtStart ? rule.progressAddedAtStart(_data) : 0) UpdateProgress(add);
    else if (_record->QuestProgress > 0 && _record->QuestProgress >= _data.requireNumber)
        UpdateProgress(0);  // in case an update of the game has lowered requireNumber
}

void BaseQuest::Dispose() {
    for (ISubscription& subscription : std::exchange(_subscriptions, {})) subscription.Unsubscribe();
}

void BaseQuest::UpdateProgress(int64_t numberAdd) {
    _record->QuestProgress = static_cast<int32_t>(std::min<int64_t>(_record->QuestProgress + numberAdd, _data.requireNumber));
    PublishProgress();
}

void BaseQuest::UpdateProgressCustom(int number) {
    _record->QuestProgress = number;
    PublishProgress();
}

void BaseQuest::PublishProgress() {
    if (_record->QuestProgress >= _data.requireNumber && _record->QuestState != QuestState::done)
        _record->QuestState = QuestState::done_not_claim;
    Pub(this, _updateMessage, int{_record->QuestId});
}

// ---------------------------------------------------------------- what the player reads

std::string BaseQuest::LocalizeKey() const {
    std::string key(EnumName(_data.questType));
    if (_data.questTarget != QuestTarget::none) key.append("_").append(EnumName(_data.questTarget));
    return key;
}

static std::string LowerCase(std::string_view name) {
    std::string text(name);
    std::ranges::transform(text, text.begin(), [](unsigned char c) { return std::tolower(c); });
    return text;
}

std::string BaseQuest::GetDescription(bool showProgress) const {
    const auto amount = [&](int progress) {
        return showProgress ? fmt::format("{}/{}", progress, _data.requireNumber) : std::to_string(_data.requireNumber);
    };
    switch (_data.questType) {
        case QuestType::daily_login: return {};
        case QuestType::weekly_login: return LocalizeService::GetLocalizedString(LocalizeKey());
        case QuestType::clear_mode:
        case QuestType::try_any_mode:
            if (_data.questTarget == QuestTarget::campaign && _data.requireNumber > 1)  // asks for so many stages, no matter which
                return LocalizeService::GetLocalizedString(LocalizeKey() + "_more", {amount(_record->QuestProgress)});
            if (_data.questTarget == QuestTarget::campaign)
                return LocalizeService::GetLocalizedString(LocalizeKey(), {CampaignHelper::GetLocalizeStage(_data.targetId)});
            if (_data.questType == QuestType::clear_mode) return LocalizeService::GetLocalizedString(LocalizeKey(), {_data.targetId});
            break;
        case QuestType::enhance:
            if (_data.questTarget != QuestTarget::stat) break;
            return LocalizeService::GetLocalizedString(
                LocalizeKey() + "_" + LowerCase(EnumName(static_cast<EnhanceStatType>(_data.targetId))), {amount(StatLevel(_data))});
        case QuestType::earn_currency:
        case QuestType::use_currency: {
            if (_data.questTarget != QuestTarget::money) break;
            const auto text = [](int value) { return BigNumber(UnitType::normal, value).GetValueTextInNormal(false); };
            const std::string key = fmt::format("{}_{}", EnumName(_data.questType), EnumName(static_cast<MoneyType>(_data.targetId)));
            return LocalizeService::GetLocalizedString(
                key, {showProgress ? text(_record->QuestProgress) + "/" + text(_data.requireNumber) : text(_data.requireNumber)});
        }
        case QuestType::world_land_level_reach:
            return LocalizeService::GetLocalizedString(LocalizeKey(),
                {amount(_record->QuestProgress), LocalizeService::GetLocalizedString("land_id_" + std::to_string(_data.targetId))});
        default: break;
    }
    return LocalizeService::GetLocalizedString(LocalizeKey(), {amount(_record->QuestProgress)});
}

// ---------------------------------------------------------------- sets of quests

void QuestHelper::InitQuests(
    std::map<int32_t, PlayerQuestBase>& playerQuests, const std::vector<const QuestDataConfig*>& rows, MessageId questUpdateMessage) {
    for (const QuestDataConfig* row : rows) {
        const auto [quest, isNew] = playerQuests.try_emplace(row->id);
        if (isNew) quest->second.QuestId = row->id;
        BaseQuest::Begin(quest->second, row->questData, questUpdateMessage);
    }
}

void QuestHelper::InitQuests(
    std::vector<PlayerQuestBase>& playerQuests, const std::vector<const QuestDataConfig*>& rows, MessageId questUpdateMessage) {
    const auto find = [&](int id) { return std::ranges::find(playerQuests, id, &PlayerQuestBase::QuestId); };
    for (const QuestDataConfig* row : rows)
        if (find(row->id) == playerQuests.end()) playerQuests.push_back({row->id});
    // Only after all insertions, as the quests must not move in memory any more.
    for (const QuestDataConfig* row : rows) BaseQuest::Begin(*find(row->id), row->questData, questUpdateMessage);
}

void QuestHelper::GetSortedQuests(std::vector<PlayerQuestBase*>& quests) {
    const auto rank = [](const PlayerQuestBase* quest) {
        return quest->QuestState == QuestState::done_not_claim ? 0 : quest->QuestState == QuestState::done ? 2 : 1;
    };
    std::ranges::sort(quests, {}, [&](const PlayerQuestBase* quest) { return std::pair(rank(quest), quest->QuestId); });
}
