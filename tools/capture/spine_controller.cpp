#include "capture/spine_controller.h"

#include <algorithm>
#include <cmath>

#include "engine/game.h"
#include "engine/log.h"
#include "engine/particles.h"

using namespace engine;

void SpineController::Enabled() { FindModel(); }

void SpineController::FindModel() { anim = hero ? hero->GetBelow<PuppetView>() : nullptr; }

void SpineController::SetupPose() {
    if (Owner().IsActive() && anim) anim->Player().SetData(anim->Player().Data());
}

void SpineController::PlayMixAnimation() {
    for (const AnimationData& animation : mixAnim) PlayAnimation(animation.animName, animation.isLoop, animation.trackIndex);
    const float length = GetTimeOfAnim();
    if (!mainAnimation.isLoop || length <= 0) return;
    // Plays the clip for two seconds before the first picture, until hair and clothes, which swing after the body, have settled. So the last picture
    // leads over to the first one.
    constexpr float step = 0.01f, enough = 2;
    for (float left = length * std::ceil(enough / length); left > 0; left -= step) anim->Player().Advance(std::min(step, left));
}

void SpineController::PlayAnimation(const std::string& animName, bool isLoop, int trackIndex) {
    if (!anim || !anim->IsActive()) return LogError("Enabled anim first");
    if (!anim->Player().Play(trackIndex, animName, isLoop, 0)) LogError("{} has no clip \"{}\"", anim->puppet, animName);
}

void SpineController::PlayMainAnimation(bool isShowEffectWith) {
    std::vector<Particles*> effects;
    if (hero) hero->GetAllBelow(effects, true);
    for (Particles* effect : effects) effect->SwitchOn(isShowEffectWith);
    PlayAnimation(mainAnimation.animName, mainAnimation.isLoop, mainAnimation.trackIndex);
}

std::string SpineController::GetNameFolder() const { return (hero ? hero->Name() : "") + "_" + mainAnimation.animName; }

float SpineController::GetTimeOfAnim() const {
    const PuppetClip* const clip = anim && anim->Player().Data() ? anim->Player().Data()->FindClip(mainAnimation.animName) : nullptr;
    return clip ? clip->length : 0;
}

void SpineController::ShowHero() {
    if (!hero) return;
    hero->SetActive(true);
    FindModel();
}

void SpineController::HideHero() {
    if (hero) hero->SetActive(false);
}

void SpineController::SetAlphaSkeleton(float alpha) {
    if (anim) anim->color.a = alpha;
}
