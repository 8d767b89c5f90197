#pragma once
#include <memory>

#include "foundation/time_update_service.h"
#include "growth/relics/curio_deeds.h"

class CurioCollection;

// Runs the skills of the equipped relics or artifacts. A thing is awake while its trigger holds: always, while enough pets of a type or a
// certain pet are equipped, or while a certain skill of the player is active. Passive skills count at once, deeds only when the game
// has run for two seconds.
class CurioSkills final : public IUpdateInGameTime {
public:
    explicit CurioSkills(CurioCollection& things) : _things(things) {}
    ~CurioSkills() override;
    // Runs the skills of these things and no others. `anew` also restarts the skills that were running before.
    void UpdateEquipped(const std::vector<int>& ids, bool anew = false);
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
        std::shared_ptr<CurioDeed> deed;  // shared, because the deed's own effects may remove it from here while it runs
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
    float _untilDeeds = 2;                            // seconds of game time until deeds begin
    std::optional<double> _lastTick;
};
