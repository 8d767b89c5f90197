#pragma once
// What viewsheet needs to know of a feature: a file in features/.
//
//   const SampleProgress pets([] { PlayerService::Of<PetService>().… });           for --late: gives the player what some months of play bring
//   const ViewArguments modalPet("modal_pet", [] { return Args{104}; });         the arguments of a view that needs some
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "economy/resource_item.h"
#include "foundation/ui/view.h"

// Registers a function that gives the player what some months of play bring in one feature.
struct SampleProgress {
    explicit SampleProgress(std::function<void()> play) { All().push_back(std::move(play)); }
    static std::vector<std::function<void()>>& All() {
        static std::vector<std::function<void()>> all;
        return all;
    }
};

// Registers a function that makes the arguments with which a view is opened for its picture.
struct ViewArguments {
    ViewArguments(const std::string& view, std::function<Args()> make) { All()[view] = std::move(make); }
    static std::map<std::string, std::function<Args()>>& All() {
        static std::map<std::string, std::function<Args()>> all;
        return all;
    }
};

std::vector<ResourceItem> SampleRewards(int count);  // of many kinds

void GiveEverythingAtLastLevel();  // for --end: gives the player everything there is, at its last level
