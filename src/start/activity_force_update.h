#pragma once
// This version is too old to be played. There is no way past it but the store.
#include "foundation/ui/ui_service.h"

class ActivityForceUpdate : public Activity {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ActivityForceUpdate, _buttonYes, _oldVersion, _newVersion)

private:
    Ref<Button> _buttonYes;
    Ref<Text> _oldVersion, _newVersion;
};
