// Sets up the passes for pictures of their pages: both are half way, and one of them is paid for.
#include "foundation/questions.h"
#include "shop/passes/pass.h"
#include "uikit/turns.h"
#include "uikit/unlock_feature_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress passes([] {
    Pass& season = Pass::Of(FeatureType::battle_pass);
    season.PrepareToEnter();
    season.CheatLevel(9);
    season.OnClaimAllRewards();
    season.CheatLevel(12);
    season.AddExp(75);
    Pass& flame = Pass::Of(FeatureType::flame_born_pass);
    flame.OnPurchasePack("flame_born_pass_premium");
    flame.CheatLevel(14);
    flame.OnClaimAllRewards();
    flame.CheatLevel(17);
    Turns::Clear();  // drops the pages that the purchase and the new levels would open
});

// Enters a pass and notes that its hero has been shown: otherwise the hero's page would come first.
Args EnterPass(FeatureType pass) { return Pass::Of(pass).PrepareToEnter(), Pass::Of(pass).OnShowPreviewHero(), Args{}; }
const ViewArguments season("modal_battle_pass", [] { return EnterPass(FeatureType::battle_pass); });
const ViewArguments flame("modal_flame_born_pass", [] { return EnterPass(FeatureType::flame_born_pass); });
const ViewArguments passMenu("modal_pass", [] {
    Asked().maxCampaignStage = [] { return 51001; };
    Singleton::Of<UnlockFeatureService>().ReloadData();
    return Args{};
});

}  // namespace
