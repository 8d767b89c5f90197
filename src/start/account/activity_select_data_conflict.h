#pragma once
// Shows the player two different copies of his game, this device's and the cloud's, and lets him choose the one with which he goes on.
#include "foundation/ui/ui_service.h"

class SelectDataElement : public engine::Component {
public:
    void InitData(bool isLocal);
    DESCRIBE(SelectDataElement, nameTxt, levelTxt, campaignLevelTxt, gemTxt, lastLoginTimeTxt, buttonTxt, selectBtn)

protected:
    void Created() override;

private:
    void OnClickSelect();
    Ref<Text> nameTxt, levelTxt, campaignLevelTxt, gemTxt, lastLoginTimeTxt, buttonTxt;  // buttonTxt: "device" or "cloud"
    Ref<Button> selectBtn;
    bool _isLocal = false;  // whether this is the device's copy, not the cloud's
};

// Argument: a std::function<void(bool)> that is called after the choice, with true if this device's copy was chosen.
class ActivitySelectDataConflict : public Activity {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ActivitySelectDataConflict, localData, cloudData)

protected:
    void Created() override;

private:
    void OnSelectSnapshotFinish(bool isLocal);  // called when the player has chosen a copy: closes the view and reports the choice
    Ref<SelectDataElement> localData, cloudData;
    std::function<void(bool)> _finishAction;  // called once after the choice; true: this device's copy was chosen
};
