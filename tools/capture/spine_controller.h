// Poses a hero and plays his clips, for the pictures that are taken of him.
#pragma once
#include <string>
#include <vector>

#include "engine/widgets.h"

class SpineController : public engine::Component {
public:
    struct AnimationData {
        std::string animName;
        bool isLoop = false;
        int32_t trackIndex = 0;
    };
    engine::Ref<engine::Object> hero;
    engine::Ref<engine::PuppetView> anim;  // found below the hero
    std::vector<AnimationData> mixAnim;    // played together
    AnimationData mainAnimation;           // the one that the pictures are about

    bool IsModelActive() const { return hero && hero->IsActive(); }
    void SetupPose();  // at rest, nothing plays
    void PlayMixAnimation();
    void PlayAnimation(const std::string& animName, bool isLoop, int trackIndex);
    void PlayMainAnimation(bool isShowEffectWith);  // with or without the particles that hang on the hero
    std::string GetNameFolder() const;              // "character_spine_101_attack"
    float GetTimeOfAnim() const;
    void ShowHero();
    void HideHero();
    void SetAlphaSkeleton(float alpha);

protected:
    void Enabled() override;

private:
    void FindModel();
};
