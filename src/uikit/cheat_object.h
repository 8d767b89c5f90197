#pragma once
#include "foundation/ui/view.h"

// Shows its own object and its targets only while developer mode is on, and shows them again whenever the mode is switched on.
class CheatObject : public engine::Component {
public:
    std::vector<Ref<Object>> targets;  // further objects that are only shown in developer mode
    DESCRIBE(CheatObject, (targets, Optional))

protected:
    void Created() override;
    void Enabled() override { OnCheatStatusChange(); }

private:
    void OnCheatStatusChange();
};
