#include "shop/passes/flame_born_pass_service.h"

#include <algorithm>

extern const ModalType modal_flame_born_pass, modal_flame_born_pass_purchase, modal_preview_hero_flame_born_pass;

void PlayerFlameBornPassCollection::AddPack(const std::string& gameProductId, int levelsOfPlus) {
    PurchasedPacks.push_back(gameProductId);
    if (gameProductId != FlameBornPassService::PREMIUM_PRODUCT_ID) Level = std::min(Level + levelsOfPlus, Pass::MAX_LEVEL);
}

FlameBornPassService::FlameBornPassService() : PassServiceOf("player_flame_born_pass") {}

void FlameBornPassService::Initialize() {
    LoadTable();
    _tracks = {{[] { return true; }, [this]() -> auto& { return GetRecord().NormalRewardClaimed; }},
        {[this] { return IsPurchased(PREMIUM_PRODUCT_ID) || IsUnlockPremiumPlus(); },
            [this]() -> auto& { return GetRecord().PremiumRewardClaimed; }, LogicCode::FLAME_BORN_PASS_NOT_PURCHASE_PREMIUM},
        {[this] { return IsPurchased(PREMIUM_PLUS_PRODUCT_ID) || IsPurchased(PREMIUM_PLUS_DISCOUNT_PRODUCT_ID); },
            [this]() -> auto& { return GetRecord().PremiumPlusRewardClaimed; }, LogicCode::FLAME_BORN_PASS_NOT_PURCHASE_PREMIUM_PLUS}};
    CreateOrLoadPlayerCollection();
    // The last reward takes the pass off the home screen.
    Listen(GetInfo().claimed, [this](const Message&) {
        if (IsEverythingTaken()) Pub(this, MessageId::flame_born_pass_claimed_all_rewards);
    });
}

const Pass::Info& FlameBornPassService::GetInfo() const {
    static const Info words{FeatureType::flame_born_pass, EarnSource::flame_born_pass, NotificationType::flame_born_pass_reward,
        MessageId::flame_born_pass_exp_level_change, MessageId::flame_born_pass_claim_rewards,
        MessageId::flame_born_pass_premium_pack_purchase_success, modal_flame_born_pass, modal_flame_born_pass_purchase,
        modal_preview_hero_flame_born_pass, LogicCode::FLAME_BORN_PASS_NOT_UNLOCK_ENOUGH_LEVEL,
        LogicCode::FLAME_BORN_PASS_ALREADY_CLAIMED_REWARD, LogicCode::FLAME_BORN_PASS_NOT_HAVE_DATA_REWARD};
    return words;
}

bool FlameBornPassService::IsOffered(const std::string& gameProductId) {
    return gameProductId == PREMIUM_PRODUCT_ID || (gameProductId == PREMIUM_PLUS_DISCOUNT_PRODUCT_ID) == IsUnlockPremium();
}

void FlameBornPassService::NotePurchase(const std::string& gameProductId, const Payment&) {
    GetRecord().AddPack(gameProductId, GetTable().levelAddWhenBuyPlus);
}
