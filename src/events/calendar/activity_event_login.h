#pragma once
#include "events/calendar/login_cell.h"
#include "uikit/buttons.h"
#include "uikit/countdown.h"
#include "uikit/reused_items.h"

// The page of both login calendars; its template says which one. Its button takes all open rewards and closes it.
class ActivityEventLogin : public Activity {
public:
    std::string event;
    Ref<TimeRemainUI> timeRemainUI;
    Ref<Text> weeklyTabTxt;
    Ref<EventLoginRewardUI> dailySample, cumulativeSample;
    Ref<Button> nextBtn, previousBtn;
    Ref<BaseButtonUI> okBtn, cheatBtn;
    DESCRIBE(ActivityEventLogin, event, timeRemainUI, weeklyTabTxt, dailySample, cumulativeSample, nextBtn, previousBtn, okBtn, cheatBtn)
    Task<> Initialize(Args args) override;
    // For the start of a day: opens it if there is something to take, and ends when that has been looked at.
    static Task<> Offer(EventType type);

protected:
    void Created() override;

private:
    LoginEventService& Service() const {
        return LoginEventService::Of(engine::EnumValue<EventType>(event).value_or(EventType::event_login));
    }
    void LoadData();
    void Turn(int pages);
    void Claim();
    void OnClickOK();
    void ClosePopup();
    int _currentDailyRewardPage = 0;
    ReusedItems<EventLoginRewardUI> _daily, _cumulative;
};
