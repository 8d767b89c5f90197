// Claims the rewards of the passes. A player who buys everything also opens every paid track, and buys every combo of packs.
#include "playcurve/feature_player.h"
#include "shop/offers/segment_service.h"
#include "shop/passes/pass.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"

namespace {

class PassPlayer : public FeaturePlayer {
    engine::Task<> ClaimAndPlay() override {
        if (person->buysEverything) co_await PlayerService::Of<SegmentService>().ReloadData();
        while (person->buysEverything && PlayerService::Of<SegmentService>().CanShowPack())
            Buy(PlayerService::Of<SegmentService>().GetPacks().front()->saleProductId);
        for (const FeatureType feature : {FeatureType::battle_pass, FeatureType::flame_born_pass}) {
            Pass& pass = Pass::Of(feature);
            if (!pass.PrepareToEnter().IsSuccess() || !FeatureGate::IsOpen(feature)) continue;
            for (const PassPackCsv& pack : pass.GetPacks())
                if (person->buysEverything && pass.IsOffered(pack.gameProductId) && !pass.IsSold(pack.gameProductId))
                    Buy(pack.gameProductId);
            if (pass.IsHaveClaimableReward()) pass.OnClaimAllRewards();
        }
    }
    std::string DescribeProgress() override { return fmt::format("pass {}", Pass::Of(FeatureType::battle_pass).GetLevel()); }
    static void Buy(const std::string& product) { Singleton::Of<IAPService>().GiftCodeIAPPack(product); }
};
const RegisterFeaturePlayer<PassPlayer> passes;

}  // namespace
