#pragma once
#include <string>
#include <string_view>

#include "engine/object.h"
#include "foundation/view_types.h"
#include "uikit/feature_type.h"

// Whether the player may go somewhere now.
struct FeatureGate {
    static bool IsOpen(FeatureType feature);
    static bool Passes(FeatureType feature);            // a closed one says what opens it
    static bool HasView(std::string_view resourceKey);  // whether the game has that page yet
    static bool Finds(std::string_view resourceKey);    // one it lacks is announced as coming
    static bool Opens(ModalType modal);                 // and opens it when it is there
};
