#pragma once
#include "foundation/ui/view.h"
#include "uikit/countdown.h"

// The player's id with a button that copies it, and the game's version. A player without an id sees no row for it.
class PlayerIdUI : public engine::Component {
public:
    void LoadUI();  // shows the player's id and the game's version
    Ref<Object> playerIdObj;
    Ref<Text> playerIdTxt, versionTxt;
    Ref<Button> copyBtn;
    DESCRIBE(PlayerIdUI, playerIdObj, playerIdTxt, versionTxt, copyBtn)

protected:
    void Created() override;
};

// Shows for how long the player still has ads removed.
class RemoveAdUI : public engine::Component {
public:
    void SetTimeRemain();
    Ref<TimeRemainUI> _timeRemainUI;
    Ref<Text> _statusTxt;
    DESCRIBE(RemoveAdUI, _timeRemainUI, _statusTxt)
};
