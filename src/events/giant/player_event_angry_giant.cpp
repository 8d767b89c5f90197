#include "events/giant/player_event_angry_giant.h"

#include <algorithm>
#include <cmath>

namespace EventAngryGiant {

// Sets CurrentTrophy for a day of the season: a share of TotalTrophy that lags behind the days gone by, and all of it on the last day.
void PlayerEventAngryGiantBot::LoadCurrentTrophy(float currentSeasonDay, int totalSeasonDay) {
    const float days = static_cast<float>(totalSeasonDay), all = static_cast<float>(TotalTrophy);
    if (currentSeasonDay >= days - 0.96f) CurrentTrophy = TotalTrophy;
    else if (currentSeasonDay >= days - 1.96f)
        CurrentTrophy = static_cast<int>(std::floor(std::floor(currentSeasonDay) * (1 / days) * all));
    else CurrentTrophy = std::max(0, static_cast<int>(std::floor((1 / days - 0.05f) * std::floor(currentSeasonDay + 1) * all)));
}

void PlayerEventAngryGiantCollection::OnNewDayRefresh() {
    WatchAdNumber = GemChangeKeyNumber = ShopRefreshItemNumber = ShopRefreshItemNumberAd = 0;
}

void PlayerEventAngryGiantCollection::OnNewSeason(EventAngryGiantRankType rankType) {
    Rank = rankType;
    Trophy = 0;
    IsPlaceRewardGiven = false;
    Level = EventAngryGiantConstant::DEFAULT_LEVEL;
    Season = TimeService::CurrentTime();
    BotPlayers.clear();
    ShopDailyItems.clear();
}

int64_t PlayerEventAngryGiantCollection::GetSavedSeason(const EventTime& eventTime) const {
    return SeasonHelper::GetSeasonNumber(eventTime.FirstSeason, eventTime.SeasonDuration, Season);
}

// The player's place in the league. A rival with as many trophies is ahead of him.
int PlayerEventAngryGiantCollection::GetPlayerRankPosition() const {
    return 1 + static_cast<int>(
                   std::ranges::count_if(BotPlayers, [this](const PlayerEventAngryGiantBot& bot) { return bot.TotalTrophy >= Trophy; }));
}

std::vector<PlayerEventAngryGiantBot> PlayerEventAngryGiantCollection::GetAllPlayerRanking(
    float currentSeasonDay, int totalSeasonDay) const {
    std::vector<PlayerEventAngryGiantBot> all = BotPlayers;
    for (PlayerEventAngryGiantBot& bot : all) bot.LoadCurrentTrophy(currentSeasonDay, totalSeasonDay);
    PlayerEventAngryGiantBot& player = all.emplace_back();
    player.IsPlayer = true;
    player.TotalTrophy = player.CurrentTrophy = Trophy;
    std::ranges::stable_sort(all, std::greater(), &PlayerEventAngryGiantBot::CurrentTrophy);
    for (size_t i = 0; i < all.size(); ++i) all[i].RankNumber = static_cast<int>(i) + 1;
    return all;
}

PlayerEventAngryGiantShopItem* PlayerEventAngryGiantCollection::GetShopDailyItem(int itemSlot) {
    const auto found = std::ranges::find(ShopDailyItems, itemSlot, &PlayerEventAngryGiantShopItem::ItemSlot);
    return found == ShopDailyItems.end() ? nullptr : &*found;
}

}  // namespace EventAngryGiant
