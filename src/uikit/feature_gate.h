#pragma once
#include <string>
#include <string_view>

#include "engine/object.h"
#include "foundation/view_types.h"
#include "uikit/feature_type.h"

// Whether the player may go somewhere now.
struct FeatureGate {
    static bool IsOpen(FeatureType feature);
    static bool Passes(FeatureType feature);            // as IsOpen; tells the player what opens a locked one
    static bool HasView(std::string_view resourceKey);  // whether the game has that page yet
    static bool Finds(std::string_view resourceKey);    // as HasView; tells the player that a missing one is still to come
    static bool Opens(ModalType modal);                 // as Finds; opens the page, too
};
