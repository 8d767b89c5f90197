#include "uikit/cheat_object.h"

#include "playerdata/player_service.h"

void CheatObject::Created() {
    Sub(this, MessageId::cheat_status_change, [this](const Message&) { OnCheatStatusChange(); });
    OnCheatStatusChange();
}

void CheatObject::OnCheatStatusChange() {
    const bool on = PlayerService::IsCheating();
    for (const auto& target : targets)
        if (target) target->SetActive(on);
    Owner().SetActive(on);
}
