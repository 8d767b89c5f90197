#include "shop/passes/register_passes.h"

#include <algorithm>

#include "analytics/trackers.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/questions.h"
#include "playerdata/lasting_purchases.h"
#include "shop/passes/pass_views.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"
#include "uikit/turns.h"
#include "uikit/tutorial_service.h"

// Opens the page of a pass without a tap. Ends as soon as the page is open, so that rewards taken there are shown at once.
static Task<> Show(FeatureType feature) {
    Pass& pass = Pass::Of(feature);
    if (!FeatureGate::IsOpen(feature) || !FeatureGate::HasView(EnumName(pass.GetInfo().page))) co_return;
    const ResultCode code = pass.PrepareToEnter();
    if (!code.IsSuccess()) co_return UIService::ShowLogicCodePopup(code.LogicCode);
    FirebaseButtonClickTracker::LogMainBtn(EnumName(feature));
    Pub(&pass, TutorialMessageId::main_menu_function_opened, feature);
    co_await UIService::OpenModalAsync(pass.GetInfo().page);
}

// Opens the page of a pass that has just been unlocked, unless the player has seen this page already.
static Task<> ShowNewPass(FeatureType feature) {
    if (!PlayerService::Of<TutorialService>().IsNew(feature)) co_return;
    co_await Show(feature);
    PlayerService::Of<TutorialService>().RemoveNewFeature(feature);  // also a pass that cannot be entered is announced only once
}

// Until its hero has been seen, the flame's pass opens after another window was closed. A player who has begun something else by then is
// left alone until he closes the next one.
static void ShowFlamePassOnce() {
    constexpr double kSecondsAfterClosing = 6;
    const auto isNew = [] { return !Pass::Of(FeatureType::flame_born_pass).IsShowPreviewHero(); };
    if (!FeatureGate::IsOpen(FeatureType::flame_born_pass) || !UIService::IsInMainMenu() || !isNew()) return;
    const auto now = [] { return engine::Game::Current().UnscaledNow(); };
    Turns::Wait(ViewQueueTurn::Offer, [isNew, now, closed = now()]() -> Task<> {
        if (isNew() && now() - closed < kSecondsAfterClosing) co_await Show(FeatureType::flame_born_pass);
    });
}

// When the player chooses between two copies of his game, takes the paid tracks and levels of the other copy along.
static void MergeBoughtPassesWhenSaveIsChosen() {
    KeepLastingPurchase<PlayerBattlePassCollection>("player_battle_pass", [](auto& chosen, auto& other) { return chosen.Join(other); });
    KeepLastingPurchase<PlayerFlameBornPassCollection>("player_flame_born_pass", [](auto& chosen, auto& other) {
        std::vector<std::string> packs = chosen.PurchasedPacks;
        const auto missing = AddMissing(packs, other.PurchasedPacks);
        const int levels = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<FlameBornPassConfigData>().levelAddWhenBuyPlus;
        for (const std::string& pack : missing) chosen.AddPack(pack, levels);
        return !missing.empty();
    });
}

void RegisterPasses(engine::Game& game) {
    game.GetTemplates()
        .Register<PassReward, PassRewardElement, ModalBattlePassMain, ModalFlameBornPassMain, PassPackUI, ModalPassPacks, PassPrice,
            UIPassElement, ModalPass, PassButtonUI>();
    PlayerService::Register<BattlePassService>(15);
    PlayerService::Register<FlameBornPassService>(25);
    MergeBoughtPassesWhenSaveIsChosen();
    auto& tables = Singleton::Of<LoadResourceService>();
    tables.AddTableToPreload<BattlePassConfigData>();
    tables.AddTableToPreload<FlameBornPassConfigData>();

    const struct {
        FeatureType feature;
        ResourceType exp;
        IAPProductType product;
    } passes[] = {{FeatureType::battle_pass, ResourceType::battle_pass_exp, IAPProductType::battle_pass},
        {FeatureType::flame_born_pass, ResourceType::flame_born_pass_exp, IAPProductType::flame_born_pass}};
    for (const auto& [feature, exp, product] : passes) {
        ResourceService::SetOwner(exp, [feature](const ResourceItem&) { Pass::Of(feature).OnReceiveExp(); });
        IAPConfirmService::SetGrant(
            product, [feature](const std::string& id, const Payment& payment) { return Pass::Of(feature).OnPurchasePack(id, payment); });
        Turns::AddDailyStep(ViewQueueTurn::Offer, [feature] { return ShowNewPass(feature); });
    }
    auto& dots = Singleton::Of<NotificationService>();
    dots.SetTest(
        NotificationType::event_battle_pass_reward, [] { return Dot(Pass::Of(FeatureType::battle_pass).IsHaveClaimableReward()); });
    dots.SetTest(
        NotificationType::flame_born_pass_reward, [] { return Dot(Pass::Of(FeatureType::flame_born_pass).IsHaveClaimableReward()); });

    Sub(&game, MessageId::unlock_feature_has_new_unlocked, [](const Message& m) {
        const auto& opened = m.As<std::vector<FeatureType>>();
        for (const FeatureType feature : {FeatureType::battle_pass, FeatureType::flame_born_pass}) {
            if (std::ranges::find(opened, feature) == opened.end()) continue;
            PlayerService::Of<TutorialService>().AddNewFeature(feature);
            Turns::Wait(ViewQueueTurn::Offer, [feature] { return ShowNewPass(feature); });
        }
    });
    Sub(&game, MessageId::close_activity, [](const Message&) { ShowFlamePassOnce(); });

    Asked().hasBattlePass = [] { return Pass::Of(FeatureType::battle_pass).IsUnlockPremium(); };
    Asked().hasFlameBornPass = [] { return Pass::Of(FeatureType::flame_born_pass).IsUnlockPremium(); };
    Asked().canBattlePassLevelUp = [] {
        return !Pass::Of(FeatureType::battle_pass).IsMaxLevel() && PlayerService::Of<BattlePassService>().CheckCanOpenBattlePass();
    };
    Asked().canFlameBornPassLevelUp = [] { return !Pass::Of(FeatureType::flame_born_pass).IsMaxLevel(); };
    Asked().isHeroInBattlePass = [](int heroId) { return heroId == Pass::Of(FeatureType::battle_pass).GetHero(); };
    Asked().isHeroInFlameBornPass = [](int heroId) { return heroId == Pass::Of(FeatureType::flame_born_pass).GetHero(); };
}
