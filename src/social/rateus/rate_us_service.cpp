#include "social/rateus/rate_us_service.h"

#include <algorithm>
#include <charconv>

#include "campaign/campaign_service.h"
#include "engine/scoped_flag.h"
#include "foundation/load_resource_service.h"
#include "foundation/ui/clickable_text.h"
#include "foundation/web_pages_config_data.h"
#include "outside/outside.h"
#include "uikit/turns.h"

using enum RateUsConditionType;

bool RateUs::RateUsConfigData::TryGetConditionValue(RateUsConditionType type, std::string& value) const {
    for (const RateUsConditionCsv& row : conditions)
        if (row.conditionType == type) value = row.conditionValue;
    return !value.empty();
}

RateUsService::RateUsService() : PlayerServiceOf("player_rate_us") {}

void RateUsService::Initialize() {
    CreateOrLoadPlayerCollection();
    const auto& table = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<RateUs::RateUsConfigData>();
    const auto value = [&](RateUsConditionType type) {
        std::string text;
        table.TryGetConditionValue(type, text);
        return text;
    };
    const auto number = [&](RateUsConditionType type) {
        const std::string text = value(type);
        int result = 0;
        std::from_chars(text.data(), text.data() + text.size(), result);
        return result;
    };
    _rarity = engine::EnumValue<RarityEnum>(value(summon_item_rarity)).value_or(RarityEnum::common);
    _stage = number(pass_map_campaign);
    _secondsToPlay = static_cast<float>(number(play_continuously));
    Listen(MessageId::rate_us_summon_item_rarity, [this](const Message& m) {
        const auto& rarities = m.As<std::vector<RarityEnum>>();
        if (std::ranges::find(rarities, _rarity) == rarities.end()) return;
        OnConditionMet(summon_item_rarity);
        OnVictory();
    });
    Listen(MessageId::campaign_stage_change, [this](const Message& m) {
        if (!m.As<bool>()) return;
        if (PlayerService::Of<CampaignService>().GetCurrentStage() > _stage) OnConditionMet(pass_map_campaign);
        OnVictory();
    });
    Listen(MessageId::dungeon_clear, [this](const Message&) { OnVictory(); });
    using enum MessageId;
    for (const MessageId lost : {hero_die, campaign_boss_fight_run_out_of_time, dungeon_gold_run_out_of_time, dungeon_gem_run_out_of_time,
             dungeon_relic_run_out_of_time, dungeon_ring_run_out_of_time})
        Listen(lost, [this](const Message&) { _hasJustLost = true; });
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void RateUsService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    _triggeredConditions.clear();
}

void RateUsService::UpdateRealTime(float dt) {
    if ((_playedSeconds += dt) < _secondsToPlay) return;
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    OnConditionMet(play_continuously);
}

bool RateUsService::IsTriggered(RateUsConditionType type) {
    const auto& triggered = GetRecord().TriggeredConditions;
    return std::ranges::find(triggered, static_cast<int32_t>(type)) != triggered.end();
}

void RateUsService::OnConditionMet(RateUsConditionType type) {
    if (GetRecord().IsRated || IsTriggered(type) || std::ranges::find(_triggeredConditions, type) != _triggeredConditions.end()) return;
    _triggeredConditions.push_back(type);
    QueueQuestion();
}

void RateUsService::OnVictory() {
    _hasJustLost = false;
    if (!_triggeredConditions.empty()) QueueQuestion();
}

// Queues the question like an offer: it waits until the player is on the home screen, with no page, reward or sleep mode over it. A player
// who has just lost, or who fights a boss, is asked after his next victory.
void RateUsService::QueueQuestion() {
    if (std::exchange(_isQuestionQueued, true)) return;
    Turns::Wait(ViewQueueTurn::Offer, []() -> Task<> {
        RateUsService& service = PlayerService::Of<RateUsService>();
        service._isQuestionQueued = false;
        co_await service.ShowPopUp();
    });
}

Task<> RateUsService::ShowPopUp() {
    const bool isFightingBoss = PlayerService::Of<CampaignService>().CurrentWave == CampaignConstant::WAVE_BOSS;
    if (_triggeredConditions.empty() || GetRecord().IsRated || _hasJustLost || isFightingBoss) co_return;
    for (const RateUsConditionType type : _triggeredConditions) GetRecord().TriggeredConditions.push_back(static_cast<int32_t>(type));
    _triggeredConditions.clear();
    SavePlayerCollection();
    co_await Turns::Open(ActivityType::activity_rate_us);
}

void RateUsService::RateGame() {
    GetRecord().IsRated = true;
    SavePlayerCollection();
}

// ---------------------------------------------------------------- the question

Task<> ActivityRateUs::Initialize(Args) {
    _closeBtn->onClick = [this] { Close(); };
    const std::string& feedback = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Setting::WebPagesConfigData>().feedback;
    _maybeLater->Owner().SetActive(!feedback.empty());
    _maybeLater->onClick = [this, feedback] {
        PlayerService::Of<RateUsService>().RateGame();
        OpenWebAddress(feedback);
        Close();
    };
    _rateUs->onClick = [this] { AskForReview().Forget(); };
    return {};
}

void ActivityRateUs::Close() { UIService::CloseActivityAsync(std::string(EnumName(ActivityType::activity_rate_us))); }

Task<> ActivityRateUs::AskForReview() {
    if (_isReviewOpen) co_return;
    const engine::ScopedFlag asking(_isReviewOpen, *this);
    const Ref<ActivityRateUs> self = this;
    const bool isRated = co_await outside::Outside::Get().review->Ask(engine::Game::Current().Forever());
    if (isRated) PlayerService::Of<RateUsService>().RateGame();
    if (self && isRated) Close();
}
