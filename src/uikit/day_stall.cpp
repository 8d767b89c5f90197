#include "uikit/day_stall.h"

#include "economy/money_service.h"
#include "economy/resource_service.h"

static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }

ResourceItem DayStall::PickItem(const ResourceItemCsv2& reward) {
    const ResourceItem item = reward.ToResourceItem();
    return item.ResourceType == ResourceType::item_random ? ResourceService::VerifyOneRandomItem(item, reward.resourceValue) : item;
}

void DayStall::Sell(const ResourceItem& item, int cost, std::string_view boughtId) const {
    const std::vector<ResourceItem> rewards = ResourceService::GetRewardConverted({item});
    Money().SubMoney(money, BigNumber(UnitType::normal, cost), spent, boughtId);
    ResourceService::AddAll(rewards, earned, "");
    UIService::ShowRewards(rewards);
}

void DayStall::ShowPrice(SpentButtonUI& button, int cost) const {
    const bool isEnough = Money().IsHaveEnoughMoney(money, cost);
    button.SetData(cost, isEnough, !isEnough);
}

void DayStallElement::Show(const DayStall& stall, const ResourceItem& item, bool isSold, int cost, Action buy) {
    itemReward->InitData(item, true);
    boughtBanner->SetActive(isSold);
    buyBtn->Owner().SetActive(!isSold);
    stall.ShowPrice(*buyBtn, cost);
    buyBtn->onClick = std::move(buy);
}
