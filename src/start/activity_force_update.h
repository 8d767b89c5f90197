#pragma once
// Tells the player that this version is too old to be played. He cannot go on: the only button opens the store.
#include "foundation/ui/ui_service.h"

class ActivityForceUpdate : public Activity {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ActivityForceUpdate, _buttonYes, _oldVersion, _newVersion)

private:
    Ref<Button> _buttonYes;
    Ref<Text> _oldVersion, _newVersion;
};
