#pragma once
// One day of a calendar: what it brings, and whether it waits, is ready or was taken.
#include "events/calendar/event_login_service.h"
#include "uikit/rewards.h"

class EventLoginRewardUI : public engine::Component {
public:
    std::vector<std::string> looks;  // waiting, ready, taken
    Ref<Image> ground;
    Ref<Text> dayTxt;
    Ref<ModuleUiItemReward> itemReward;
    Ref<Button> claimableBtn;
    DESCRIBE(EventLoginRewardUI, looks, ground, dayTxt, itemReward, claimableBtn)
    void InitData(const EventLoginRewardMessage& message, Action onClaim);
};
