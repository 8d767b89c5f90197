#pragma once
// Two copies of one player that do not belong together: he sees both and chooses the one that goes on.
#include "foundation/ui/ui_service.h"

class SelectDataElement : public engine::Component {
public:
    void InitData(bool isLocal);
    DESCRIBE(SelectDataElement, nameTxt, levelTxt, campaignLevelTxt, gemTxt, lastLoginTimeTxt, buttonTxt, selectBtn)

protected:
    void Created() override;

private:
    void OnClickSelect();
    Ref<Text> nameTxt, levelTxt, campaignLevelTxt, gemTxt, lastLoginTimeTxt, buttonTxt;
    Ref<Button> selectBtn;
    bool _isLocal = false;
};

// Argument: a std::function<void(bool)> that hears whether this device's copy was chosen.
class ActivitySelectDataConflict : public Activity {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ActivitySelectDataConflict, localData, cloudData)

protected:
    void Created() override;

private:
    void OnSelectSnapshotFinish(bool isLocal);
    Ref<SelectDataElement> localData, cloudData;
    std::function<void(bool)> _finishAction;
};
