#pragma once
#include "economy/effect_service.h"
#include "foundation/result_code.h"
#include "growth/ring_config_data.h"

// A ring that the player owns.
struct PlayerRing {
    int64_t Id = 0;
    RarityEnum Rarity = RarityEnum::common;
    int32_t RingSkillId = 0;
    int32_t Level = 0;  // set when the ring is made; only Star can be raised
    int32_t Star = 0;
    std::vector<EffectDataSave> RingEffects;

    int GetTotalLevel() const { return Level + Star; }
    void SortEffects();  // puts effects that change the same thing next to each other
    DESCRIBE(PlayerRing, (Id, Key("ring_id")), (Rarity, Key("rarity")), (RingSkillId, Key("ring_skill_id")), (Level, Key("level")),
        (Star, Key("star")), (RingEffects, Key("ring_effects")))
};

struct PlayerRingCollection : BasePlayerComponent {
    engine::Dictionary<int64_t, PlayerRing> RingOwned;  // by the ring's own id
    int64_t RingEquipped = -1;                          // -1: none
    DESCRIBE(PlayerRingCollection, (RingOwned, Key("ring_owned")), (RingEquipped, Key("ring_equipped")))
};

// The rings that come out of the ring dungeon: at most 30, one of them worn. Dust raises their stars; a ring that is dismantled turns into
// dust.
class RingService final : public PlayerServiceOf<PlayerRingCollection> {
public:
    static constexpr int RING_NUMBER_MAX = 30;  // how many rings the player can own

    RingService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    const ::RingConfigData& RingConfigData() const { return *_config; }

    // The ring with this PlayerRing::Id. Null if the player does not own it.
    const PlayerRing* GetRing(int64_t ringId) { return GetRecord().RingOwned.Find(ringId); }
    const PlayerRing* GetEquippingRing() { return GetRing(GetEquippingRingId()); }
    int64_t GetEquippingRingId() { return GetRecord().RingEquipped; }
    bool IsEquipping(int64_t ringId) { return ringId == GetEquippingRingId(); }
    std::vector<int64_t> GetAllRingsId();
    int GetRingOwnedNumber() { return static_cast<int>(GetRecord().RingOwned.size()); }
    bool IsRingReachedMaxNumber() { return GetRingOwnedNumber() >= RING_NUMBER_MAX; }
    const EffectList& GetAllActiveEffects() const { return _effects; }

    int64_t NewRingId();                     // derived from the time; never the id of an owned ring
    PlayerRing OnEarnRing(PlayerRing ring);  // gives it a skill, adds it to the record and returns it
    ResultCode EquipRing(int64_t ringId);
    ResultCode UnEquipRing();
    ResultCode EnhanceRing(int64_t ringId);  // gives the ring one more star, for ring dust
    ResultCode DismantleRing(int64_t ringId);

private:
    void ReloadEquippedRingEffectSummary();
    const ::RingConfigData* _config = nullptr;
    EffectList _effects;  // of the worn ring
};
