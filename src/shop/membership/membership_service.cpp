#include "shop/membership/membership_service.h"

#include "economy/resource_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/localize_service.h"
#include "uikit/turns.h"

extern const ModalType modal_membership_daily_bonus, modal_pop_up_confirm;

std::vector<ResourceItem> MembershipConfigCsv::GetDailyBonusRewards() const { return ToResourceItems(dailyBonus); }

MembershipService::MembershipService() : PlayerServiceOf("player_membership") {}

void MembershipService::Initialize() {
    _data = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Membership::MembershipDataConfig>();
    CreateOrLoadPlayerCollection();
}

Duration MembershipService::GetTimeRemain() {
    if (GetRecord().Time().CheckClock()) SavePlayerCollection();
    return Duration::FromSeconds(static_cast<double>(GetRecord().Time().Left()));
}

ResultCode MembershipService::OnClaimDailyBonus(DateTime offeredAt) {
    if (!IsInActiveTime()) return LogicCode::MEMBERSHIP_IS_NOT_ACTIVED;
    const bool hasClaimedThatDay = GetRecord().DailyBonusReceived.Midnight() == offeredAt.Midnight();
    if (hasClaimedThatDay || !TimeService::IsOnNewDay(GetRecord().DailyBonusReceived)) return LogicCode::MEMBERSHIP_DAILY_BONUS_RECEIVED;
    ResourceService::AddAll(
        ResourceService::GetRewardConverted(GetDailyBonusRewards()), EarnSource::membership_daily_bonus, "", ResourceFromType::iap);
    GetRecord().DailyBonusReceived = std::min(offeredAt, TimeService::CurrentTime());
    SavePlayerCollection();
    return LogicCode::SUCCESS;
}

void MembershipService::OnPurchaseMembershipPack(const std::string& layerModel, const Payment& payment) {
    GetRecord().Time().Add(static_cast<int64_t>(_data->config.duration), payment);
    SavePlayerCollection();
    const Action showBonus = [this, layerModel] {
        Turns::Wait(ViewQueueTurn::Reward, [this, layerModel]() -> Task<> {
            if (CanClaimDailyBonus())
                co_await Turns::Open(
                    modal_membership_daily_bonus, {}, {.closeWhenClickOnBackDrop = true, .backDropAlpha = 0.9f, .modalLayer = layerModel});
        });
    };
    Turns::Wait(ViewQueueTurn::Reward, modal_pop_up_confirm,
        {ModalConfirmData{
            Localized("notice"), Localized("purchase_success"), showBonus, showBonus, Localized("confirm"), {}, false, false}},
        {.modalLayer = layerModel});
    constexpr int kPackId = 7;  // id of the pack's card in the shop
    // Published at once, not when the player closes the popup that waits for its turn (Turns): it may open later, or not at all.
    Pub(this, MessageId::membership_purchase_success);
    Pub(this, MessageId::shop_special_purchase_success, kPackId);
}
