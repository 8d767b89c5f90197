#pragma once
#include "battle/character/character_bridge.h"

// Holds the pet of one socket at its place beside the hero: the holder's own position, or `inTheAir` for a pet that flies.
class PetHolder : public engine::Component {
public:
    int32_t slot = 0;
    Vec2 inTheAir;       // the place of a pet that flies, relative to the hero
    float reaction = 0;  // seconds until the pet shoots at a new foe; different for each socket, so that the player sees five shots
    DESCRIBE(PetHolder, slot, inTheAir, reaction)

    void SetPet(CharacterBridge* pet);
    void RemovePet();
    CharacterBridge* Pet() const { return petHolding; }
    // Moves the pet to its place beside the hero. `wings`: extra distance, in units, that a flying pet keeps behind a hero who has wings.
    void MoveBesideHero(Vec2 hero, float wings);

private:
    CharacterRef petHolding;  // the pet at this place; null if there is none
    Vec2 _place;              // relative to the hero
    bool _isFlyer = false;
};

// Brings the pets that sit in the player's sockets onto the stage, and carries them along with the hero of the running game mode.
class PetManager : public engine::Component {
public:
    std::vector<Ref<PetHolder>> petHolders;
    int32_t wingedHero = 0;  // the id of the hero behind whom flying pets keep more distance
    float wings = 0;         // how much further than usual flying pets stay behind wingedHero, in units
    DESCRIBE(PetManager, petHolders, wingedHero, wings)

protected:
    void Created() override;
    void Enabled() override;
    void Frame(float seconds) override;
    void Disabled() override;

private:
    void SpawnPet(int slot);
};
