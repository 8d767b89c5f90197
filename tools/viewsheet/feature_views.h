#pragma once
// What viewsheet needs to know of a feature: a file in features/.
//
//   const AfterMonths pets([] { PlayerService::Of<PetService>().… });        for --late: what a player has of it after some months
//   const ShownWith modalPet("modal_pet", [] { return Args{104}; });         what a view that needs something is given
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "economy/resource_item.h"
#include "foundation/ui/view.h"

struct AfterMonths {
    explicit AfterMonths(std::function<void()> play) { All().push_back(std::move(play)); }
    static std::vector<std::function<void()>>& All() {
        static std::vector<std::function<void()>> all;
        return all;
    }
};

struct ShownWith {
    ShownWith(const std::string& view, std::function<Args()> make) { All()[view] = std::move(make); }
    static std::map<std::string, std::function<Args()>>& All() {
        static std::map<std::string, std::function<Args()>> all;
        return all;
    }
};

std::vector<ResourceItem> SampleRewards(int count);  // of many kinds

void PlayToTheEnd();  // for --end: everything there is, at its last level
