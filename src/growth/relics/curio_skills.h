#pragma once
#include <memory>

#include "foundation/time_update_service.h"
#include "growth/relics/curio_deeds.h"

class CurioCollection;

// Runs the skills of the equipped relics or artifacts. A thing is awake while its trigger holds: always, while enough pets of a type or a
// certain pet are equipped, or while a certain skill of the player is active. Passive skills count at once. Skills that act in the
// fight (CurioDeed) begin when the game has run for two seconds.
class CurioSkills final : public IUpdateInGameTime {
public:
    explicit CurioSkills(CurioCollection& things) : _collection(things) {}
    ~CurioSkills() override;
    // Runs the skills of these things and no others. `anew` also restarts the skills that were running before.
    void UpdateEquipped(const std::vector<int>& ids, bool anew = false);
    void OnEnhance(int id);  // gives the running skill of this thing its new level
    const EffectList& GetPassiveEffects() const { return _passiveEffects; }
    void UpdateInGameTime(float dt) override;

private:
    struct EquippedThing {
        // Unsubscribes from the messages that set off the skill.
        void StopListening() {
            for (ISubscription& subscription : triggerSubscriptions) subscription.Unsubscribe();
        }
        const CurioSkillCsv* row = nullptr;
        std::vector<ISubscription> triggerSubscriptions;
        bool isTriggerMet = false;
        std::shared_ptr<CurioDeed> deed;  // shared, because the deed's own effects may remove it from here while it runs
    };
    std::vector<int> EquippedIds() const;
    void Unequip(int id);
    // Starts and stops the thing's skill whenever its trigger begins and ends to hold, from now until StopListening.
    void WatchTrigger(int id, EquippedThing& worn);
    void StartSkill(int id);
    void StopSkill(int id);
    void ReloadPassiveEffects();  // collects the effects of equipped passive skills whose trigger is met

    CurioCollection& _collection;
    engine::Dictionary<int, EquippedThing> _equippedThings;
    EffectList _passiveEffects;
    // _isUpdating: UpdateEquipped is running. _arePassivesOutdated: it has changed passive skills, and reloads their bonuses at its end.
    bool _isUpdating = false, _arePassivesOutdated = false;
    float _secondsUntilDeeds = 2;     // seconds of game time until skills that act in the fight (CurioDeed) begin
    std::optional<double> _lastTick;  // Game::ScaledNow at the last UpdateInGameTime
};
