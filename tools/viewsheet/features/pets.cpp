#include "heroes/pets/pet_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress pets([] {
    auto& pets = PlayerService::Of<PetService>();
    for (int id = 1; id <= 15; ++id) pets.OnEarn(id, 1 + 800 / (id * id));
    pets.EnhanceOne(1);
    for (const int id : {13, 10, 8, 11}) pets.TryQuickEquip(id);
});

const ViewArguments detail("modal_pet_detail", [] { return Args{11}; });

}  // namespace
