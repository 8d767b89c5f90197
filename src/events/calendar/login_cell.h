#pragma once
#include "events/calendar/event_login_service.h"
#include "uikit/rewards.h"

// Shows one day of a login calendar: its reward, and whether that is still closed, can be claimed or has been claimed.
class EventLoginRewardUI : public engine::Component {
public:
    std::vector<std::string> looks;  // sprites, in the order of EventLoginRewardState
    Ref<Image> ground;               // the cell's background
    Ref<Text> dayTxt;
    Ref<ModuleUiItemReward> itemReward;
    Ref<Button> claimableBtn;
    DESCRIBE(EventLoginRewardUI, looks, ground, dayTxt, itemReward, claimableBtn)
    void InitData(const EventLoginRewardMessage& message, Action onClaim);
};
