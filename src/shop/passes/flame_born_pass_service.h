#pragma once
#include "shop/passes/pass.h"

namespace FlameBornPass {
struct FlameBornPassConfigData : PassConfigData {
    int32_t heroId = 0;               // the hero whom the pass brings
    int32_t levelAddWhenBuyPlus = 0;  // by how many levels the plus pack raises the pass
    DESCRIBE(FlameBornPassConfigData, heroId, levelAddWhenBuyPlus)
};
}  // namespace FlameBornPass
using FlameBornPass::FlameBornPassConfigData;

struct PlayerFlameBornPassCollection : PlayerPassCollection {
    std::vector<int32_t> PremiumPlusRewardClaimed;  // the levels whose rewards were claimed

    // Notes that the player has bought this pack. A plus pack also raises the pass by `levelsOfPlus` levels.
    void AddPack(const std::string& gameProductId, int levelsOfPlus);
    DESCRIBE(PlayerFlameBornPassCollection, (PremiumPlusRewardClaimed, Key("premium_plus_reward_claimed")))
};

// The flame's pass. It has no seasons, and is shown as a candle that burns down with its levels. The plus pack opens both paid tracks and
// adds some levels at once; players who have premium already pay the difference. When every reward is taken the pass is gone for good.
class FlameBornPassService final : public PassServiceOf<PlayerFlameBornPassCollection, FlameBornPassConfigData> {
public:
    static constexpr const char *PREMIUM_PRODUCT_ID = "flame_born_pass_premium", *PREMIUM_PLUS_PRODUCT_ID = "flame_born_pass_premium_plus",
                                *PREMIUM_PLUS_DISCOUNT_PRODUCT_ID = "flame_born_pass_premium_plus_discount";
    FlameBornPassService();
    void Initialize() override;
    const Info& GetInfo() const override;  // the feature, messages and pages of this pass

    // Returns whether the pass can still be opened: no longer once every reward has been taken.
    ResultCode PrepareToEnter() override {
        return IsEverythingTaken() ? LogicCode::FLAME_BORN_PASS_CLAIMED_ALL_REWARD : LogicCode::SUCCESS;
    }
    int GetHero() override { return GetTable().heroId; }
    bool IsUnlockPremiumPlus() const { return IsOpen(PassTrack::premium_plus); }
    bool IsOffered(const std::string& gameProductId) override;  // the reduced price of premium plus is for owners of premium
    bool IsSold(const std::string& gameProductId) override {    // whether the player has what this pack brings already
        return gameProductId == PREMIUM_PRODUCT_ID ? IsUnlockPremium() : IsUnlockPremiumPlus();
    }

private:
    void NotePurchase(const std::string& gameProductId, const Payment& payment) override;  // also adds the levels of a plus pack
};
