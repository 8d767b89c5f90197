#pragma once
#include "battle/character/character_bridge.h"
#include "battle/character/custom_utilities.h"
#include "engine/widgets.h"

// Plays a fighter's animation clips. An empty name plays nothing. A TrackEntry stands for one playing of a clip; 0 means that none was
// started.
class CharacterSpineBridge : public engine::Component {
public:
    using TrackEntry = uint32_t;  // the number of one playing of a clip; 0: none was started
    std::string idleAnim = "idle", runAnim = "run", attackAnim = "attack", dieAnim = "die", hurtAnim = "hurt";
    std::string attackEvent = "attack";  // the event of the attack clip at which the fighter strikes or shoots
    DESCRIBE(CharacterSpineBridge, idleAnim, runAnim, attackAnim, dieAnim, hurtAnim, attackEvent)

    TrackEntry PlayAnimation(int trackIndex, std::string_view animationName, bool isLoop, float timeScale);
    TrackEntry PlayAnimation(std::string_view animName, bool isLoop);  // on the body, unless it plays there already
    void PlayIdle();                                                   // begins after the attack clip, if that still plays
    void PlayRun() { PlayAnimation(runAnim, true); }
    TrackEntry PlayAttack() { return PlayAnimation(attackAnim, false); }
    TrackEntry PlayDie() { return PlayAnimation(dieAnim, false); }
    void PlayHurt();  // plays on top of the fighter's present clip
    bool IsPlayingAnimation(std::string_view animationName, int trackIndex) const;
    // Plays a clip after the present one: `delay` seconds after that one began, or when 0 at its end.
    void AddAnimation(int trackIndex, std::string_view animationName, bool isLoop, float delay);
    void SetTimeScale(float timeScale);  // 0 freezes the fighter
    void ClearTrack();                   // ends the clip on ANIM_TRACK_INDEX at once, without a fade
    void StopAnimation(int trackIndex);
    void ChangeSkin(std::string_view skinName);
    void ApplySceneryLight();  // tints the fighter in the light of the present scenery
    // Runs `action` when the clip that was started as `entry` has ended; never, if another clip takes its place. Each track keeps one
    // action.
    void WhenComplete(TrackEntry entry, std::function<void()> action);

    EventCallbacks<const engine::PuppetHappening&> AnimationEvent;  // every event of every clip
    engine::PuppetView* View() const { return _view; }
    Vec2 BonePosition(std::string_view bone) const;  // the bone's place in the world; shots begin there
    ::CharacterBridge* CharacterBridge = nullptr;

protected:
    void Created() override;
    void Enabled() override;

private:
    struct ClipEndAction {
        TrackEntry entry = 0;
        std::function<void()> action;
    };
    engine::PuppetView* _view = nullptr;
    std::array<ClipEndAction, engine::PuppetPlayer::TrackCount> _clipEndActions;
};
