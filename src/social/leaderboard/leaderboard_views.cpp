#include "social/leaderboard/leaderboard_views.h"

#include <algorithm>

#include "campaign/campaign_helper.h"
#include "economy/resource_service.h"
#include "engine/painter.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/roster/hero_looks.h"
#include "playerdata/player_auth_service.h"

extern const ModalType modal_leaderboard_preview_rewards;

using engine::EnumName;

static LeaderboardService& Ranking() { return PlayerService::Of<LeaderboardService>(); }

// ---------------------------------------------------------------- names

// The name to show. Rows with an id like "theatre_111" are the game's own heroes, whose names are translated.
static std::string NameOf(const LeaderboardPlayerData& row) {
    return row.PlayerId == fmt::format("theatre_{}", row.HeroUsing) ? HeroLooks::Name(row.HeroUsing) : row.PlayerName;
}

void LeaderboardItemUI::SetData(int index, const LeaderboardPlayerData& row) {
    const int place = index + 1;
    holder->Owner().SetActive(place > 0);
    if (place > 0) holder->SetSprite(LoadSpriteService::LoadLeaderboardHolderRank(place));
    rankTxt->Owner().SetActive(place < 1 || place > 3);
    rankTxt->Set(place < 1 ? "--" : std::to_string(place));
    levelTxt->Set(std::to_string(row.PlayerLevel));
    nameTxt->Set(NameOf(row));
    powerTxt->Set(row.Power.GetValueTextInNormal());
    stageTxt->Set(CampaignHelper::GetLocalizeStage(row.CurrentStage));
    difficulty->SetSprite(LoadSpriteService::LoadLeaderboardIconDifficulty(LeaderboardService::GetDifficultyLevel(row.CurrentStage)));
}

void LeaderboardTopPlayerUI::SetData(int index, const LeaderboardPlayerData* row) {
    activeObjects->SetActive(row != nullptr);
    holder->SetSprite(LoadSpriteService::LoadLeaderboardHolderRank(index + 1));
    if (!row) return;
    levelTxt->Set(std::to_string(row->PlayerLevel));
    nameTxt->Set(NameOf(*row));
    powerTxt->Set(row->Power.GetValueTextInNormal());
    hero->Owner().SetActive(hero->SetPuppet("character_spine_" + std::to_string(row->HeroUsing)));
}

void LeaderboardRewardUI::Initialize(int difficulty, CampaignRewardState state, std::function<void(int, CampaignRewardState)> callback) {
    Owner().SetActive(state != CampaignRewardState::CLAIMED_ALL);
    lockObj->SetActive(state == CampaignRewardState::LOCK);
    button->SetNoti(state == CampaignRewardState::CAN_CLAIM);
    button->onClick = [difficulty, state, callback = std::move(callback)] { callback(difficulty, state); };
}

// ---------------------------------------------------------------- the page

void ModalLeaderboard::Created() {
    cheatBtn->onClick = [this] { LoadPlayers(true); };
}

Task<> ModalLeaderboard::Initialize(Args) {
    loadingObj->SetActive(true);
    emptyObj->Owner().SetActive(false);
    ownRow->Owner().SetActive(false);
    for (size_t i = 0; i < podium.size(); ++i) podium[i]->SetData(static_cast<int>(i), nullptr);
    SetRewardState();
    descriptionBiding->SetActive(!PlayerAuthService::IsAccountConnectedToAnyProvider());
    return {};
}

void ModalLeaderboard::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    LoadPlayers(false);
}

void ModalLeaderboard::LoadPlayers(bool ignoreBinding) {
    loadingObj->SetActive(true);
    Ranking()
        .LoadLeaderboardData(ignoreBinding,
            [self = Ref<ModalLeaderboard>(this)](bool success, const LeaderboardCollection* collection) {
                if (!self) return;
                self->loadingObj->SetActive(false);
                if (!success) {
                    const std::string problem = LocalizeService::GetLocalizedString("leaderboard_load_failed");
                    self->emptyObj->Set(problem);
                    self->emptyObj->Owner().SetActive(self->_topPlayers.empty());
                    return UIService::ShowToastNotification(problem);
                }
                if (!collection) return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("leaderboard_no_data"));
                self->ShowData(*collection);
            })
        .Forget();
}

// Keeps a part invisible until its pictures and letters are loaded. Pages do so when they open, but the ranking comes later than its page.
static Task<> ShowWhenLoaded(Ref<Object> part) {
    const struct ShowAtEnd {
        Ref<Object> part;
        ~ShowAtEnd() {
            if (part) part->alpha = 1;
        }
    } hidden{part};
    part->alpha = 0;
    co_await engine::WaitForPictures(*part, part->WhileShown());
}

void ModalLeaderboard::ShowData(const LeaderboardCollection& collection) {
    _topPlayers = collection.GetTopPlayers();
    list->Show(static_cast<int>(_topPlayers.size()),
        [this](Object& row, int index) { row.Get<LeaderboardItemUI>()->SetData(index, _topPlayers[static_cast<size_t>(index)]); });
    emptyObj->Set(LocalizeService::GetLocalizedString("leaderboard_empty"));
    emptyObj->Owner().SetActive(_topPlayers.empty());
    if (_topPlayers.empty()) return UIService::ShowToastNotification(LocalizeService::GetLocalizedString("leaderboard_no_data"));
    for (size_t i = 0; i < podium.size(); ++i) podium[i]->SetData(static_cast<int>(i), i < _topPlayers.size() ? &_topPlayers[i] : nullptr);
    bool inLeaderboard = false;
    const LeaderboardPlayerData own = Ranking().GetCurrentPlayer(collection, inLeaderboard);
    const auto place = std::ranges::find(_topPlayers, own.PlayerId, &LeaderboardPlayerData::PlayerId);
    ownRow->Owner().SetActive(true);
    ownRow->SetData(inLeaderboard && place != _topPlayers.end() ? static_cast<int>(place - _topPlayers.begin()) : -1, own);
    list->ScrollTo(0, true);
    for (Object* const part : {podium.front()->Owner().Parent(), &list->Owner(), &ownRow->Owner()}) ShowWhenLoaded(part).Forget();
}

void ModalLeaderboard::SetRewardState() {
    int difficulty = 0;
    const CampaignRewardState state = PlayerService::Of<CampaignService>().GetCampaignRewardState(difficulty);
    reward->Initialize(difficulty, state, [this](int level, CampaignRewardState shown) { OnClickedReward(level, shown); });
}

void ModalLeaderboard::OnClickedReward(int difficulty, CampaignRewardState state) {
    if (state == CampaignRewardState::LOCK)
        return UIService::OpenModal(
            modal_leaderboard_preview_rewards, {LeaderboardPreviewRewardsData{difficulty, Ranking().GetRewards(difficulty)}});
    if (state != CampaignRewardState::CAN_CLAIM) return;
    PlayerService::Of<CampaignService>().ClaimReward(difficulty);
    const auto rewards = ResourceService::GetRewardConverted(Ranking().GetRewards(difficulty));
    ResourceService::AddAll(rewards, EarnSource::leader_board, std::to_string(difficulty));
    SetRewardState();
    UIService::ShowRewards(rewards);
}

Task<> ModalLeaderboardPreviewRewards::Initialize(Args args) {
    okBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    const auto data = args.Or(0, LeaderboardPreviewRewardsData{});
    rewards->InitData(data.rewards, true);
    description->Set(LocalizeService::GetLocalizedString("leaderboard_preview_reward",
        {LocalizeService::GetLocalizedString(EnumName(static_cast<CampaignDifficultLevel>(data.difficulty)))}));
    return {};
}
