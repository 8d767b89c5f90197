#pragma once
#include <string>
#include <vector>

#include "engine/widgets.h"

// Poses a hero and plays his clips, for the pictures that are taken of him.
class SpineController : public engine::Component {
public:
    struct AnimationData {
        std::string animName;
        bool isLoop = false;
        int32_t trackIndex = 0;
    };
    engine::Ref<engine::Object> hero;
    engine::Ref<engine::PuppetView> anim;  // the hero's figure: the first PuppetView among the objects inside `hero`
    std::vector<AnimationData> mixAnim;    // clips that are played together
    AnimationData mainAnimation;           // the clip that is recorded

    bool IsModelActive() const { return hero && hero->IsActive(); }
    void SetupPose();         // puts the hero into his rest pose and stops all clips
    void PlayMixAnimation();  // starts all clips of mixAnim
    void PlayAnimation(const std::string& animName, bool isLoop, int trackIndex);
    void PlayMainAnimation(bool isShowEffectWith);  // with or without the particles that hang on the hero
    std::string GetNameFolder() const;              // such as "character_spine_101_attack"
    float GetTimeOfAnim() const;                    // seconds that the main clip lasts
    void ShowHero();
    void HideHero();
    void SetAlphaSkeleton(float alpha);

protected:
    void Enabled() override;

private:
    void FindModel();  // sets `anim` to the puppet of the present hero
};
