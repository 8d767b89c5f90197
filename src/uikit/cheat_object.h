#pragma once
#include "foundation/ui/view.h"

// What only developers see: it and its targets are there while developer mode is on. A hidden one comes back with the mode.
class CheatObject : public engine::Component {
public:
    std::vector<Ref<Object>> targets;
    DESCRIBE(CheatObject, (targets, Optional))

protected:
    void Created() override;
    void Enabled() override { OnCheatStatusChange(); }

private:
    void OnCheatStatusChange();
};
