#include "growth/ring_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress rings([] {
    auto& rings = PlayerService::Of<RingService>();
    for (int i = 0; i < 12; ++i) {
        PlayerRing ring{.Id = rings.NewRingId(), .Rarity = static_cast<RarityEnum>(i * 5 % 7), .Level = 3 + i * 2, .Star = i % 4};
        for (int line = 0; line < 5; ++line)
            ring.RingEffects.push_back({EffectType::stat_change, EffectTarget::hero, CalculationType::multiply_add,
                static_cast<int>(line % 2 ? StatType::health : StatType::attack), 0.012f + 0.003f * static_cast<float>(line), -1, 0});
        const int64_t id = rings.OnEarnRing(ring).Id;
        if (i == 7) rings.EquipRing(id);
    }
});

const ViewArguments ringHeroSelection("modal_dungeon_ring_select_hero", [] { return Args{false}; });

}  // namespace
