#pragma once
#include <map>
#include <optional>

#include "economy/effect_service.h"
#include "economy/money_type.h"
#include "growth/traits/trait_config_data.h"
#include "uikit/feature_gate.h"
#include "uikit/notification_service.h"

struct TraitConstant {
    static constexpr int TRAIT_SLOT_MAX = 5;
    static constexpr MoneyType TRAIT_MONEY_TYPE = MoneyType::trait_key;
};

// A mask: what it brings, how good it is, and which race it shows.
struct PlayerTrait {
    int32_t Slot = 0, ID = 0;
    float Value = 0;
    bool TraitLocked = true;  // when the player rolls for new traits, this one stays
    ::TraitRarity TraitRarity = ::TraitRarity::SS;
    ::TraitSynergy TraitSynergy = ::TraitSynergy::Dwarf;
    bool IsNew = false;  // rolled, and not accepted yet

    DESCRIBE(PlayerTrait, (Slot, Key("slot")), (ID, Key("trait_id")), (Value, Key("trait_value")), (TraitLocked, Key("trait_locked")),
        (TraitRarity, Key("trait_rarity")), (TraitSynergy, Key("trait_synergy")), (IsNew, NotSaved))
};

// A stand of the mask table. Contains its mask, or nothing while the stand is empty.
struct TraitSlot : std::optional<PlayerTrait> {
    using std::optional<PlayerTrait>::optional;
    engine::Value Save() const;
    bool Load(const engine::Value& from);
};

struct PlayerTraitCollection : BasePlayerComponent {
    engine::Dictionary<int32_t, TraitSlot> TraitSlots{{1, {}}, {2, {}}, {3, {}}, {4, {}}, {5, {}}};
    engine::Dictionary<int32_t, PlayerTrait> NewTraitSlots;  // what the last roll brought, until it is accepted
    int32_t TraitProgress = 0, TraitLevel = 1;               // TraitProgress: points towards the next TraitLevel

    const PlayerTrait* GetTraitInSlot(int slot) const;
    int GetNumberOfTraitLocked() const;  // how many masks the player has locked, so that a roll does not replace them
    bool HasFullTrait() const;           // whether each stand in TraitSlots has a mask
    void SetNewTraits(const std::vector<PlayerTrait>& traits);  // replaces NewTraitSlots by the masks of a new roll
    bool ChangeLockTraitStatus(int slot);                       // locks the slot's trait, or unlocks it; returns whether it is locked now
    void UpdateTraits();  // replaces masks (traits) in TraitSlots by those of the last roll, from NewTraitSlots
    DESCRIBE(PlayerTraitCollection, (TraitSlots, Key("trait_slot")), (NewTraitSlots, Key("new_trait_slot")),
        (TraitProgress, Key("trait_progress")), (TraitLevel, Key("trait_level")))
};

// The mask table: five stands, each with a mask that gives a lasting bonus. Keys roll a new mask for every open stand that is not locked;
// the new masks wait beside the old ones until the player accepts them or rolls again. Spent keys also raise the table's level, which opens
// stands and makes good masks likelier. Several masks of one race give an extra bonus.
class TraitService final : public PlayerServiceOf<PlayerTraitCollection> {
public:
    TraitService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    const Trait::TraitConfigData& TraitConfig() const { return *_traitConfigData; }

    // ---- rolling
    bool CanChangeTrait();    // whether the player has enough keys and orbs for a roll
    bool TryRollNewTraits();  // false, without any change, when no roll is possible
    void UpdateTraits();      // accepts the masks of the last roll: they replace the old ones on their stands
    int TraitPointRequire() const { return _traitConfigData->traitPointRequire; }  // the keys that a roll costs
    // The orbs that a roll costs: some for each mask that the player has locked to keep it.
    int TraitOrbRequire() { return _traitConfigData->traitOrbRequire * GetRecord().GetNumberOfTraitLocked(); }
    bool HasNewTraits() { return !GetRecord().NewTraitSlots.empty(); }  // whether the masks of the last roll are still to be accepted
    bool HasTraitTierSUnlocked();   // whether a newly rolled trait has rank S or SS: another roll would throw it away
    bool WouldLoseValuableTrait();  // whether accepting the rolled masks (traits) replaces one that is locked or has rank S or SS

    // ---- the masks on the table
    bool IsHaveTrait();                                        // whether the player is using any mask
    std::map<int, PlayerTrait> GetShowTraits(bool isShowNew);  // the mask on each stand; isShowNew: new masks take the place of old ones
    bool CanLockTrait() { return GetRecord().GetNumberOfTraitLocked() < NumberOfAvailableTrait() - 1; }  // one trait always stays unlocked
    void ChangeLockTraitStatus(int slot);
    std::map<TraitSynergy, int> GetActiveTraitSynergy();  // how many of the worn masks belong to each set
    EffectData GetTraitEffectData(const PlayerTrait& trait) const;
    float GetValuePercent(const PlayerTrait& trait) const;  // the mask's value as a share (0 to 1) of the highest value of its rank
    const EffectList& GetAllActiveTraitEffects() const { return _traitActiveEffects; }
    const EffectList& GetTraitSynergyEffects() const { return _traitSynergyEffects; }

    // ---- the table's level
    int CurrentTraitLevel() { return GetRecord().TraitLevel; }
    int CurrentTraitProgress() { return GetRecord().TraitProgress; }                         // points gained towards the next TraitLevel
    int LevelMax() const { return static_cast<int>(_traitConfigData->rarityRates.size()); }  // the highest TraitLevel
    bool IsTraitLvMax() { return CurrentTraitLevel() >= LevelMax(); }
    const TraitRarityRateCsv& CurrentTraitRarityRate() { return _traitConfigData->GetRarityRate(CurrentTraitLevel()); }
    int NumberOfAvailableTrait() { return CurrentTraitRarityRate().slotUnlock; }  // how many slots for masks are open
    bool HasOpenTraitSlot(int slotId) { return NumberOfAvailableTrait() >= slotId; }
    void UpdateProgress(int progress);      // adds to the progress, and raises the level when that is full
    void CheatTraitLevel(int level);        // also removes all masks that the player uses
    void CheatTraitProgress(int progress);  // for developers: adds to the progress

    ShowNotificationType GetShowTraitNotificationType() { return Dot(FeatureGate::IsOpen(FeatureType::trait) && CanChangeTrait()); }

protected:
    void MendRecord(PlayerTraitCollection& record) override;

private:
    PlayerTrait GetRandomTrait(int slot);
    // For a player who has a mask on every stand: if TraitLevel is below oldUserLevel, raises it to that level, and the masks to their highest
    // values.
    void UpgradeOldUser();
    void ReloadEffects();
    static void PushNotification();  // updates the red dot of the traits

    const Trait::TraitConfigData* _traitConfigData = nullptr;
    EffectList _traitActiveEffects, _traitSynergyEffects;  // of each worn mask alone, and of the sets that worn masks form
};
