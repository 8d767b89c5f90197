#include "home/direction/direction_service.h"

#include "home/mainmenu/feature_gate.h"

void DirectionService::GotoFeature(DirectionType directionType, int) {
    if (directionType != DirectionType::none) FeatureGate::Passes(FeatureType::none);
}
