#include "uikit/feature_gate.h"

#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"
#include "uikit/unlock_feature_service.h"

bool FeatureGate::IsOpen(FeatureType feature) { return Singleton::Of<UnlockFeatureService>().IsUnlocked(feature); }

bool FeatureGate::CheckOpen(FeatureType feature) {
    const UnlockFeatureMessage state = Singleton::Of<UnlockFeatureService>().GetUnlockFeatureData(feature);
    if (!state.IsUnlocked) UIService::ShowToastNotification(state.UnlockLocalizedMessage);
    return state.IsUnlocked;
}

bool FeatureGate::HasView(std::string_view resourceKey) { return engine::Game::Current().GetTemplates().Has(resourceKey); }

bool FeatureGate::CheckView(std::string_view resourceKey) {
    if (HasView(resourceKey)) return true;
    UIService::ShowToastNotification(LocalizeService::GetLocalizedString("not_open_yet"));
    return false;
}

bool FeatureGate::OpenModal(ModalType modal) {
    if (!CheckView(EnumName(modal))) return false;
    UIService::OpenModal(modal);
    return true;
}
