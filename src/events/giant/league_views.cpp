#include "events/giant/league_views.h"

#include <algorithm>

#include "battle/gameplay_mode_controller.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/helpers.h"
#include "heroes/hero_service.h"
#include "playerdata/player_auth_service.h"
#include "uikit/ads_service.h"
#include "uikit/close_pages_and_go.h"

extern const ModalType modal_event_angry_giant_shop, modal_event_angry_giant_instruction, modal_not_enough_candy, modal_event_angry_giant;

using namespace EventAngryGiant;
using Rank = EventAngryGiantRankType;

static EventAngryGiantService& League() { return PlayerService::Of<EventAngryGiantService>(); }
static std::string Name(Rank rank) { return Localized(EnumName(rank)); }

// ---------------------------------------------------------------- the ranking

void LeaguePlaceSign::Show(Image& picture, Text& number, int place) {
    constexpr int kFirstWithoutSign = 4;
    picture.SetSprite(LoadSpriteService::LoadAngryGiantPositionIcon(std::min(place, kFirstWithoutSign)));
    number.Set(place < kFirstWithoutSign ? std::string() : std::to_string(place));
}

void UIEventAngryGiantRankElement::InitData(const PlayerEventAngryGiantBot& entry, Rank rank, size_t faceIndex) {
    isPlayerIcon->SetActive(entry.IsPlayer);
    LeaguePlaceSign::Show(*rankIcon, *rankTxt, entry.RankNumber);
    nameTxt->Set(entry.IsPlayer ? PlayerService::Of<PlayerAuthService>().GetPlayerName() : entry.BotName);
    trophyTxt->Set(std::to_string(entry.CurrentTrophy));
    if (entry.IsPlayer) face->SetSprite(LoadSpriteService::LoadHeroIcon(PlayerService::Of<HeroService>().GetHeroUsing()));
    else if (!faces.empty()) face->SetSprite(faces[faceIndex % faces.size()]);

    const AngryGiantRankPositionCsv& place = League().GetRankPositionDataForBot(entry.RankNumber);
    const bool rises = place.promotion == EventAngryGiantPromotion::promote, falls = place.promotion == EventAngryGiantPromotion::demote;
    promoteIcon->SetActive(rises);
    demoteIcon->SetActive(falls);
    maintainIcon->SetActive(!rises && !falls);
    rankTypeIcon->SetSprite(LoadSpriteService::LoadAngryGiantRankIcon(static_cast<Rank>(static_cast<int>(rank) + rises - falls)));

    const size_t chest = static_cast<size_t>(entry.RankNumber) - 1;
    rewardChestBtn->Owner().SetActive(chest < rewardChestSprites.size());
    if (chest < rewardChestSprites.size()) rewardChestIcon->SetSprite(rewardChestSprites[chest]);
    rewardChestBtn->onClick = [rewards = place.GetRewards()] {
        if (!rewards.empty()) UIService::ShowPreviewReward(rewards);
    };
}

// ---------------------------------------------------------------- the page

Task<> ModalEventAngryGiantMain::Initialize(Args) {
    _rankElements.SetTemplate(*rankElementSample);
    enterBattleBtn->onClick = [this] { EnterBattle(); };
    enterBattleByAdBtn->onClick = [this] { EnterBattleByAd(); };
    shopBtn->onClick = [] { UIService::OpenModal(modal_event_angry_giant_shop); };
    infoBtn->onClick = [] { UIService::OpenModal(modal_event_angry_giant_instruction); };
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    // A new day may begin a new season with other rivals: then the page closes, and the result of the old one is shown at the next visit.
    Sub(this, MessageId::new_day, [this](const Message&) { League().IsSeasonOver() ? UIService::CloseAllModals() : Load(); });
    Sub(this, MessageId::shop_special_purchase_success, [this](const Message&) { LoadButtons(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::event_angry_giant_key) LoadButtons();
    });
    League().CheckNewDay();
    Load();
    if (_playerRow) ScrollRectService::BringIntoView(*rankParent, _playerRow->Owner(), 0);
    return {};
}

void ModalEventAngryGiantMain::Load() {
    titleLevelTxt->Set(Localized("event_angry_giant") + " " + std::to_string(League().GetBattleLevel()));
    rankTxt->Set(Name(League().GetRank()));
    rankIcon->SetSprite(LoadSpriteService::LoadAngryGiantRankIcon(League().GetRank()));
    LoadRanking();
    LoadButtons();
    ShowRemainingTimes();
}

void ModalEventAngryGiantMain::LoadRanking() {
    _rankElements.Clear();
    const auto players = League().GetRankingPlayers();
    std::vector<std::string> names;  // sorted, so that each rival keeps his portrait when his place changes
    for (const PlayerEventAngryGiantBot& entry : players) names.push_back(entry.BotName);
    std::ranges::sort(names);
    for (const PlayerEventAngryGiantBot& entry : players) {
        UIEventAngryGiantRankElement& row = _rankElements.Next();
        row.InitData(entry, League().GetRank(), static_cast<size_t>(std::ranges::lower_bound(names, entry.BotName) - names.begin()));
        if (entry.IsPlayer) _playerRow = &row;
    }
}

void ModalEventAngryGiantMain::LoadButtons() {
    const int keys = League().CountKeys();
    const bool isForAd = keys < 1 && League().CanWatchAdToGetKey();
    enterBattleBtn->Owner().SetActive(!isForAd);
    enterBattleByAdBtn->Owner().SetActive(isForAd);
    enterBattleBtn->SetData(std::to_string(keys) + "/1", keys > 0, keys < 1);
    enterBattleByAdBtn->SetData(League().KeyAds(), true);
}

void ModalEventAngryGiantMain::ShowRemainingTimes() {
    timeRefreshDay->SetData(League().GetRemainTimeToRefreshDay());
    timeToEndSeason->SetData(
        League().GetRemainTimeToEndSeason(), [] { UIService::CloseAllModals(); }, true);
}

void ModalEventAngryGiantMain::EnterBattle() {
    const ResultCode code = League().EnterBattleByKey();
    if (code == LogicCode::NOT_ENOUGH_RESOURCES) return UIService::OpenModal(modal_not_enough_candy);
    if (code == LogicCode::EVENT_ANGRY_GIANT_SEASON_ENDED) return static_cast<void>(League().Enter());
    if (!code.IsSuccess()) return UIService::ShowLogicCodePopup(code.LogicCode);
    Sound::PlayUISound(AudioClipName::giant_wakes);
    ClosePagesAndGo([] {  // the page closes first: the fight's half minute must not begin behind it
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::event_angry_giant);
        Pub(nullptr, TutorialMessageId::event_angry_giant_battle_entered);
    });
}

void ModalEventAngryGiantMain::EnterBattleByAd() {
    PlayerService::Of<AdsService>().ShowAd(
        [self = Ref<ModalEventAngryGiantMain>(this)](bool isWatched) {
            if (!isWatched) return;
            const ResultCode code = League().OnWatchAdToGetKey();
            if (!self) return;
            if (code.IsSuccess()) self->EnterBattle();
            else UIService::ShowLogicCodePopup(code.LogicCode);
        },
        AdPlacementType::angry_giant_event_enter_battle, "");
}

void ModalEventAngryGiantMain::ShowTutorialHandBattle() {
    const bool isForAd = enterBattleByAdBtn->Owner().ActiveSelf();
    handTutorial->PointAt(isForAd ? enterBattleByAdBtn->Owner() : enterBattleBtn->Owner(), TutorialHandDirection::right_down);
}

// ---------------------------------------------------------------- results

Task<> ModalEventAngryGiantEndSeason::Initialize(Args args) {
    const auto result = args.Or(0, EventAngryGiantEnterModeMessage{});
    League().OnSeasonResultShown();
    LeaguePlaceSign::Show(*rankIcon, *rankNumberTxt, result.rankNumber);
    oldRankTxt->Set(Name(result.oldRank));
    newRankTxt->Set(Name(result.newRank));
    oldRankIcon->SetSprite(LoadSpriteService::LoadAngryGiantRankIcon(result.oldRank));
    newRankIcon->SetSprite(LoadSpriteService::LoadAngryGiantRankIcon(result.newRank));
    moduleShowRewards->InitData(result.rewards, true);
    _emptyObj->SetActive(result.rewards.empty());
    closeBtn->onClick = [this] {
        UIService::CloseModal(Owner(), false);
        UIService::OpenModal(modal_event_angry_giant);
    };
    return {};
}

Task<> ModalEventAngryGiantReward::Initialize(Args args) {
    trophyRewardValueTxt->Set("+" + std::to_string(args.Or(0, 0)));
    showRewards->InitData(args.Or(1, std::vector<ResourceItem>()), true);
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    return {};
}
