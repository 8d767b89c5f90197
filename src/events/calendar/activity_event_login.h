#pragma once
#include "events/calendar/login_cell.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// The page of both login calendars; its template says which one. Its button claims all open rewards and closes the page.
class ActivityEventLogin : public Activity {
public:
    std::string event;  // the name of the calendar's EventType
    Ref<TimeRemainUI> timeRemainUI;
    Ref<Text> weeklyTabTxt;
    Ref<EventLoginRewardUI> dailySample, cumulativeSample;  // the cells that are copied for each reward of the two lists
    Ref<Button> nextBtn, previousBtn;
    Ref<BaseButtonUI> okBtn, cheatBtn;
    DESCRIBE(ActivityEventLogin, event, timeRemainUI, weeklyTabTxt, dailySample, cumulativeSample, nextBtn, previousBtn, okBtn, cheatBtn)
    Task<> Initialize(Args args) override;
    // Run at the start of a day: opens the page if a reward can be claimed, and ends when the player has seen the rewards.
    static Task<> OpenIfClaimable(EventType type);

protected:
    void Created() override;

private:
    LoginEventService& Service() const {
        return LoginEventService::Of(engine::EnumValue<EventType>(event).value_or(EventType::event_login));
    }
    void LoadData();
    void TurnPages(int pages);  // turns so many pages forward, or back if the number is negative
    void Claim();
    void OnClickOK();
    void ClosePopup();  // closes this page, and publishes close_activity
    int _currentDailyRewardPage = 0;
    ReusedItems<EventLoginRewardUI> _daily, _cumulative;
};
