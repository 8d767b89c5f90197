#include "playerdata/base_player_component.h"

#include "playerdata/player_save_load_service.h"

BasePlayerComponent::BasePlayerComponent() : LastSaveTime(TimeService::CurrentTime()) {
    _binding = Sub(this, MessageId::player_reload_data_after_binding, [this](const Message&) { OnBindingAccountSuccess(); });
}

BasePlayerComponent::~BasePlayerComponent() { _binding.Unsubscribe(); }

void BasePlayerComponent::OnBindingAccountSuccess() { PlayerId = PlayerSaveLoadService::CurrentPlayerId(); }
