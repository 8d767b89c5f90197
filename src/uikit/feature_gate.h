#pragma once
#include <string>
#include <string_view>

#include "engine/object.h"
#include "foundation/view_types.h"
#include "uikit/feature_type.h"

// Checks whether a feature is open for the player, and whether its page exists.
struct FeatureGate {
    static bool IsOpen(FeatureType feature);
    static bool CheckOpen(FeatureType feature);         // whether the feature is open; if not, tells the player what opens it
    static bool HasView(std::string_view resourceKey);  // whether the game contains this page
    // Whether the game contains this page. If not, tells the player that it is still to come.
    static bool CheckView(std::string_view resourceKey);
    static bool OpenModal(ModalType modal);  // opens the page; if the game lacks it, tells the player so and returns false
};
