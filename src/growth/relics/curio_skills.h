#pragma once
#include <memory>

#include "foundation/time_update_service.h"
#include "growth/relics/curio_deeds.h"

class CurioCollection;

// Keeps worn things awake as long as their triggers hold: always, while enough pets of a type or a certain one go along, or while a
// skill of the player's works. Bonuses count from the beginning; deeds begin once the game has run for a moment.
class CurioSkills final : public IUpdateInGameTime {
public:
    explicit CurioSkills(CurioCollection& things) : _things(things) {}
    ~CurioSkills() override;
    void UpdateEquipped(const std::vector<int>& ids, bool anew = false);  // these and no others; anew: those that were there begin again
    void OnEnhance(int id);
    const EffectList& GetPassiveEffects() const { return _passive; }
    void UpdateInGameTime(float dt) override;

private:
    struct Worn {
        void StopListening() {
            for (ISubscription& subscription : trigger) subscription.Unsubscribe();
        }
        const CurioSkillCsv* row = nullptr;
        std::vector<ISubscription> trigger;
        bool isAwake = false;
        std::shared_ptr<CurioDeed> deed;  // shared, because what a deed sets off may remove it while it runs
    };
    std::vector<int> Ids() const;
    void TakeOff(int id);
    void Watch(int id, Worn& worn);
    void Wake(int id);
    void Sleep(int id);
    void ReloadPassive();

    CurioCollection& _things;
    engine::Dictionary<int, Worn> _worn;
    EffectList _passive;
    bool _isUpdating = false, _isPassiveOld = false;  // during UpdateEquipped, changes are published once, at its end
    float _untilDeeds = 2;                            // seconds of game time
    std::optional<double> _lastTick;
};
