#include "uikit/lock_overlay.h"

#include <algorithm>

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/log_helper.h"
#include "uikit/tutorial_service.h"
#include "uikit/unlock_feature_service.h"

void UIUnlockFeature::Created() {
    lockBtn->onClick = [this] { UIService::ShowToastNotification(_localizedUnlockString); };
    Sub(this, MessageId::unlock_feature_has_new_unlocked, [this](const Message& m) {
        const auto& opened = m.As<std::vector<FeatureType>>();
        if (Owner().IsActive() && (onlyNext || std::find(opened.begin(), opened.end(), featureType) != opened.end())) LoadFeatureUnlock();
    });
    Sub(this, MessageId::campaign_stage_change, [this](const Message&) {
        if (Owner().IsActive() && lockBtn->Owner().ActiveSelf()) LoadFeatureUnlock();
    });
}

void UIUnlockFeature::ChangeFeatureType(FeatureType target) {
    featureType = target;
    LoadFeatureUnlock();
}

void UIUnlockFeature::LoadFeatureUnlock() {
    const UnlockFeatureMessage data = Singleton::Of<UnlockFeatureService>().GetUnlockFeatureData(featureType);
    OnLoadFeatureUnlock(data.IsUnlocked);
    const Action opened = onUnlock;
    if (data.IsUnlocked && opened) opened();
    lockBtn->Owner().SetActive(!data.IsUnlocked);
    if (bg) bg->SetActive(!data.IsUnlocked && (!onlyNext || Singleton::Of<UnlockFeatureService>().NextFeature() == featureType));
    if (Object* grey = greys.empty() ? nullptr : Owner().Parent()->Child(greys)) grey->greyed = !data.IsUnlocked;
    if (!data.IsUnlocked) _localizedUnlockString = data.UnlockLocalizedMessage;
    if (!localizedUnlockTxt) return;
    localizedUnlockTxt->Owner().SetActive(!data.IsUnlocked && haveText);
    if (!data.IsUnlocked) localizedUnlockTxt->Set(_localizedUnlockString);
}

void GachaUIUnlockFeature::OnLoadFeatureUnlock(bool value) {
    if (coverTitle) coverTitle->SetActive(!value);
}

void ExpeditionUIUnlockFeature::OnLoadFeatureUnlock(bool value) {
    for (const auto& part : _setLockComponents) {
        if (!part) return;
        part->SetLock(!value);
    }
}

Task<> ModalOnUnlockFeature::Initialize(Args args) {
    const auto* feature = args.Get<FeatureType>(0);
    if (!feature) {
        LogHelper::LogError("[UNLOCK FEATURE] Wrong param feature type! Error=no feature was given");
        return {};
    }
    _keyLocalize = std::string(EnumName(*feature)) + "_unlock_content";
    if (icon) icon->SetSprite(LoadSpriteService::LoadSprite(EnumName(*feature), "icon_menu"));
    const auto* row = Singleton::Of<UnlockFeatureService>().Find(*feature);
    if (scene && row && !row->scene.empty()) scene->Show(row->scene);
    if (spine && row && !row->figure.empty()) {
        spine->SetPuppet(row->figure);
        spine->scale *= row->figureScale;
    }
    Play().Forget();
    OpenCurtain().Forget();
    return {};
}

void ModalOnUnlockFeature::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    if (const auto* feature = args.Get<FeatureType>(0)) PlayerService::Of<TutorialService>().RemoveNewFeature(*feature);
}

Task<> ModalOnUnlockFeature::OpenCurtain() {
    co_await engine::Delay(engine::Unscaled{curtainSeconds}, *this);
    _blockClick->SetActive(false);
}

// Plays the opening animation, then shows the text.
Task<> ModalOnUnlockFeature::Play() {
    content->Set("");
    if (!spine || !spine->Player().Play(2, openAnim, false)) {
        co_await engine::Delay(engine::Unscaled{0.3}, *this);
        OnCompleteOpenAnim();
        co_return;
    }
    spine->onHappening = [this](const engine::PuppetHappening& h) {
        if (h.kind == engine::PuppetHappening::Completed && h.track == 2 && h.clip == openAnim) OnCompleteOpenAnim();
    };
}

void ModalOnUnlockFeature::OnCompleteOpenAnim() {
    if (spine) spine->Player().Play(2, loopAnim, true);
    content->Set(LocalizeService::GetLocalizedString(_keyLocalize));
}
