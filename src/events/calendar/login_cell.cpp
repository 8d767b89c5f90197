#include "events/calendar/login_cell.h"

#include "foundation/localize_service.h"

void EventLoginRewardUI::InitData(const EventLoginRewardMessage& message, Action onClaim) {
    dayTxt->Set(LocalizeService::GetLocalizedString("day_x", {message.day}));
    itemReward->InitData(message.reward, true);
    if (itemReward->valueTxt) itemReward->valueTxt->Owner().SetActive(message.reward.ResourceType != ResourceType::hero);
    if (const auto look = static_cast<size_t>(message.state); look < looks.size()) ground->SetSprite(looks[look]);
    claimableBtn->Owner().SetActive(message.state == EventLoginRewardState::Claimable);
    claimableBtn->onClick = std::move(onClaim);
}
