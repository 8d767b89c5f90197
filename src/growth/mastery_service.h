#pragma once

// The mastery and ascension trees and the points that heroes earn for them. Neither tree stands yet, and no point is lost by it:
// HeroService::GetTotalMasteryPoint and GetTotalAscensionPoint know how many were earned.
class MasteryService {
public:
    void Initialize() {}
    void OnEarnNewMasteryPoint(int points) {}
    void OnEarnNewAscensionPoint(int points) {}
};
