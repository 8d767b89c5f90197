#pragma once
#include <string>
#include <string_view>

#include "engine/object.h"
#include "foundation/view_types.h"
#include "uikit/feature_type.h"

// Checks whether a feature is open for the player, and whether its page exists.
struct FeatureGate {
    static bool IsOpen(FeatureType feature);
    static bool CheckOpen(FeatureType feature);           // as IsOpen; tells the player what opens a locked feature
    static bool HasView(std::string_view resourceKey);    // whether the game contains this page
    static bool CheckView(std::string_view resourceKey);  // as HasView; tells the player that a missing page is still to come
    static bool OpenModal(ModalType modal);               // opens the page; if the game lacks it, tells the player so and returns false
};
