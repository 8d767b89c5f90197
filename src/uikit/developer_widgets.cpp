#include "uikit/developer_widgets.h"

#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/loading_bar.h"
#include "uikit/progress.h"
#include "uikit/purse.h"
#include "uikit/rewards.h"
#include "uikit/small_widgets.h"

namespace {

template <class T>
std::vector<T*> All(Object& page) {
    std::vector<T*> all;
    page.GetAllBelow(all);
    return all;
}

// Calls the action for each widget with the number that it has among its kind.
template <class T, class F>
void ForEachWidget(Object& page, F&& fill) {
    const auto all = All<T>(page);
    for (size_t i = 0; i < all.size(); ++i) fill(*all[i], static_cast<int>(i));
}

}  // namespace

Task<> DeveloperWidgets::Initialize(Args) {
    Object& page = Owner();
    const BigNumber huge(UnitType::QQ, 987.65f);
    ForEachWidget<SpentButtonUI>(page, [&](SpentButtonUI& b, int i) {
        const bool enough = i % 3 != 1;
        b.SetData(i % 3 == 2 ? huge : BigNumber(UnitType::B, 1.2f), enough, !enough);
        if (b._secondQuantity) b.SetSecondData(5, enough, false);
    });
    ForEachWidget<AdsButtonUI>(page, [](AdsButtonUI& b, int i) {
        int32_t watched = 2;
        DateTime next = TimeService::CurrentTime() + Duration::FromSeconds(95);
        if (auto* remain = dynamic_cast<AdsButtonRemainUI*>(&b)) remain->SetData({3, watched, Duration::FromSeconds(95), next}, {});
        else b.SetData({5, watched}, i == 0);
    });
    ForEachWidget<MainCurrencyUI>(page, [](MainCurrencyUI& purse, int) { purse.Initilize(); });
    ForEachWidget<SwitchButtonUI>(page, [](SwitchButtonUI& s, int i) { s.Initialize(i % 2 == 1); });
    ForEachWidget<ProcessUI>(page, [](ProcessUI& p, int i) { p.SetData(i == 0 ? 0 : i == 1 ? 28 : 50, 40, i == 3); });
    ForEachWidget<ProcessLevelItemUI>(page, [](ProcessLevelItemUI& p, int i) {
        p.SetData(i % 3 == 0 ? 1.f : i % 3 == 1 ? 6.f : 25.f, 10, i == 5);
    });
    ForEachWidget<ProcessLevelDetailUI>(page, [](ProcessLevelDetailUI& p, int i) { p.SetData(i ? 128 : 7, i ? 12.f : 4.f, 10, false); });
    ForEachWidget<QuestProcessUI>(page, [](QuestProcessUI& p, int i) { p.SetData(i ? 40 : 13, 40, i == 1); });
    ForEachWidget<LoadingBar>(page, [](LoadingBar& p, int) { p.SetData(0.64f, 0); });
    ForEachWidget<TimeRemainUI>(page, [](TimeRemainUI& t, int i) {
        if (!t.Owner().GetAbove<AdsButtonRemainUI>()) t.SetData(Duration::FromSeconds(i > 1 ? 3 * 86'400 + 3'723 : 754), {}, i > 1);
    });
    ForEachWidget<TimeRemainUiGameTime>(
        page, [](TimeRemainUiGameTime& t, int i) { t.SetData(Duration::FromSeconds(i ? 12 : 90), {}, false, {}, true); });
    static const ResourceItem kRewards[] = {{MoneyType::gold, BigNumber(UnitType::C, 12.5f)},
        {MoneyType::gem, BigNumber(UnitType::normal, 1500)}, {ResourceType::gear_weapon, 7, 3}, {ResourceType::gear_armor, 20, 12},
        {ResourceType::skill, 105, 1}, {ResourceType::hero, 101, 1}, {ResourceType::gacha_chest, 1, 2}, {ResourceType::remove_ads, 0, -1}};
    ForEachWidget<ModuleUiItemReward>(page, [](ModuleUiItemReward& cell, int i) { cell.InitData(kRewards[i % std::size(kRewards)]); });
    ForEachWidget<QuestRewardUI>(page, [](QuestRewardUI& cell, int i) { cell.SetData(kRewards[i], i == 1); });
    return {};
}
