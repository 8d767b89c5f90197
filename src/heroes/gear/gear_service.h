#pragma once
#include "economy/effect_service.h"
#include "heroes/collectible/collectible_ladder.h"
#include "heroes/gear/gear_config_data.h"
#include "playerdata/player_service.h"

// The player's weapons and armour. Every owned piece makes the hero a little stronger, the equipped weapon and armour much more. Both kinds
// follow the same rules, so most functions take a GearType: weapon or armor.
class GearService final : public PlayerServiceOf<PlayerGearCollection> {
public:
    GearService();
    void Initialize() override;
    void UpdatePlayerCollection() override;

    // ---- reading the state
    const CollectibleLadder& Ladder(GearType type) const { return _byType[static_cast<size_t>(type)].ladder; }
    CollectibleState GetState(GearType type, int id) const { return Ladder(type).GetState(id); }
    int GetEquipped(GearType type);  // the id of the worn piece; -1 when the hero wears none
    // The id of the owned piece that would make the hero strongest if he wore it; -1 when none is owned.
    int GetBest(GearType type) const { return _byType[static_cast<size_t>(type)].best; }
    bool CanEquipBetter(GearType type) { return GetBest(type) != GearConstant::EQUIP_NONE && GetBest(type) != GetEquipped(type); }
    bool CanShowNoti(GearType type) { return Ladder(type).CanEnhanceAll() || CanEquipBetter(type); }  // whether the red dot is shown
    // Whether a weapon or armour has a level or a number of copies that is higher than play can bring.
    bool IsCheatGear() const { return Ladder(GearType::weapon).IsCheating() || Ladder(GearType::armor).IsCheating(); }

    // ---- bonuses. Level -1 stands for the piece's own level, which is 1 while it is not owned
    Stats GetOwnedEffectByStats(GearType type, int id, int level = -1) const;
    Stats GetEquipEffectByStats(GearType type, int id, int level = -1) const;  // the bonus while the hero wears the piece
    Stats GetTotalOwnedEffectByStats(GearType type) const;
    const EffectList& GetTotalEffects() const { return _effects; }

    // ---- changing the state
    void OnEarn(GearType type, int id, int number);
    void EnhanceOne(GearType type, int id);  // raises the piece by one level, or shows the player why that is impossible
    EnhanceAllResult EnhanceAll(GearType type);
    ResultCodeWithReward FuseCopies(GearType type, int id);
    void Equip(GearType type, int id);  // lets the hero wear the piece, or tells the player that it is not owned
    void QuickEquip(GearType type);     // equips the strongest owned piece

private:
    // What the service keeps for one GearType. `best` is the id that GetBest returns.
    struct TypeState {
        CollectibleLadder ladder;  // the levels and copies of the player's pieces
        int best = GearConstant::EQUIP_NONE;
    };
    int32_t& Equipped(GearType type) { return type == GearType::weapon ? GetRecord().WeaponEquipped : GetRecord().ArmorEquipped; }
    void Rebuild();                  // works out everything that depends on the record
    void ChooseBest(GearType type);  // works out which piece GetBest returns
    void OnEnhancedOrFused(GearType type, MessageId message);
    void UpdateRedDots(GearType type);
    // `level`, or the level of the player's own piece if `level` is -1.
    int GivenOrOwnLevel(GearType type, int id, int level) const { return level < 0 ? Ladder(type).GetLevel(id) : level; }

    const Gear::GearConfigData* _config = nullptr;
    std::array<TypeState, 2> _byType;
    EffectList _effects;  // the bonuses of all owned pieces, then those of the worn ones
};
