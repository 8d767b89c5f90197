#pragma once
#include "events/calendar/login_cell.h"
#include "events/seven_days/seven_day_login_service.h"
#include "uikit/buttons.h"

// The page with the rewards of the first seven visits. However the page is closed, today's reward is claimed.
class ActivitySevenDayLogin : public Activity {
public:
    std::vector<Ref<EventLoginRewardUI>> _itemUIs;
    Ref<BaseButtonUI> _closeBtn;
    DESCRIBE(ActivitySevenDayLogin, _itemUIs, _closeBtn)
    Task<> Initialize(Args args) override;
    void DidShow(Args args) override;
    Task<> WillHide(Args args) override;  // claims the day's present if the player has not done so
    void DidHide(Args args) override { Pub(this, MessageId::close_activity); }

protected:
    void Created() override;

private:
    void ShowItem();         // shows the reward of each day and whether it can be claimed
    void HandleOnCheckIn();  // gives the player today's reward and shows it
};
