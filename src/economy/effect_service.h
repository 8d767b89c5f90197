#pragma once
#include <functional>

#include "economy/effect_data.h"
#include "playerdata/player_service.h"

using EffectList = std::vector<EffectData>;

// The list of bonuses of each source. Null for ADVANCE_ATTACK, which no feature fills.
class EffectMap {
public:
    const EffectList* operator[](EffectSource source) const { return _lists[static_cast<size_t>(source)]; }
    void Set(EffectSource source, const EffectList* effects) { _lists[static_cast<size_t>(source)] = effects; }

private:
    std::array<const EffectList*, EFFECT_SOURCE_COUNT> _lists{};
};

// Knows every lasting bonus the player has. A feature says once where its list comes from,
//
//   EffectService::SetSource(EffectSource::RING, []() -> const EffectList& { return PlayerService::Of<RingService>()._effects; });
//
// and publishes a message of its own when the list changes (effect_service.cpp has a list of these messages). Then this service reads the list
// again and publishes effect_passive_changed, so that the hero's stats, the enemies and the campaign's gold are updated. A source that nobody has
// set is an empty list.
class EffectService final : public PlayerServiceBase {
public:
    // `get` returns the source's bonuses: a reference if the feature keeps such a list, or a new list at each call.
    template <class Get>
    static void SetSource(EffectSource source, Get get) {
        if constexpr (std::is_reference_v<std::invoke_result_t<Get>>) Sources()[source] = [get](EffectList&) { return &get(); };
        else
            Sources()[source] = [get](EffectList& own) {
                own = get();
                return &std::as_const(own);
            };
    }

    void Initialize() override;
    void ReloadEffectSource(EffectSource source);
    EffectList GetEffectData(EffectType type) const;
    EffectList GetEffectData(EffectTarget target, EffectType type) const;

    EffectMap AllEffects;

    // This service saves nothing. When the player has chosen another copy of his saved game, it reads every source again.
    void CreateOrLoadPlayerCollection() override {}
    void SavePlayerCollection() override {}
    void UpdatePlayerCollection() override;

private:
    using Source = std::function<const EffectList*(EffectList& own)>;
    static std::map<EffectSource, Source>& Sources();  // for each source, the function that returns its bonuses
    void Read(EffectSource source);
    void ReadAllSources();
    engine::Task<> ReadAllSourcesInNextFrame();
    void IndexByType();  // fills _effectByTypeMap with the effects of all sources

    std::array<EffectList, EFFECT_SOURCE_COUNT> _createdLists;  // for sources that return a new list at each call
    std::map<EffectType, EffectList> _effectByTypeMap;
};
