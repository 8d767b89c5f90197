#pragma once
// How a locked feature looks: covered, with the words that say what opens it, until it opens.
#include "engine/camera.h"
#include "foundation/ui/ui_service.h"
#include "uikit/feature_type.h"

// Makes its object grey while a feature is locked.
class SetLockComponent : public engine::Component {
public:
    DESCRIBE(SetLockComponent)
    void SetLock(bool isLock) { Owner().greyed = isLock; }
};

// The padlock over a feature's button while the feature is locked. A tap on it says what opens the feature.
class UIUnlockFeature : public engine::Component {
public:
    FeatureType featureType = FeatureType::none;
    bool haveText = false;  // whether localizedUnlockTxt says what opens the feature
    bool onlyNext = false;  // shows the padlock only on the feature that opens next
    std::string greys;      // name of a sibling that is grey while the feature is locked
    Ref<engine::Button> lockBtn;
    Ref<Object> bg;  // a backdrop that is shown while the feature is locked
    Ref<Text> localizedUnlockTxt;
    DESCRIBE(UIUnlockFeature, featureType, haveText, onlyNext, greys, lockBtn, (bg, Optional), (localizedUnlockTxt, Optional))
    Action onUnlock;                             // called each time the overlay finds the feature open
    void LoadFeatureUnlock();                    // shows the padlock if the feature is locked, and hides it if the feature is open
    void ChangeFeatureType(FeatureType target);  // makes this the padlock of another feature, and updates it

protected:
    void Created() override;
    void Enabled() override { LoadFeatureUnlock(); }
    virtual void OnLoadFeatureUnlock(bool value) {}  // called after each check with true if the feature is open

private:
    std::string _localizedUnlockString;  // says what opens the feature
};

class GachaUIUnlockFeature : public UIUnlockFeature {
public:
    Ref<Object> coverTitle;  // a title that is shown only while the feature is locked
    DESCRIBE(GachaUIUnlockFeature, (coverTitle, Optional))

protected:
    void OnLoadFeatureUnlock(bool value) override;
};

// A padlock that also turns the listed objects grey while the feature is locked.
class ExpeditionUIUnlockFeature : public UIUnlockFeature {
public:
    std::vector<Ref<SetLockComponent>> _setLockComponents;
    DESCRIBE(ExpeditionUIUnlockFeature, (_setLockComponents, Optional))

protected:
    void OnLoadFeatureUnlock(bool value) override;
};

// Presents a feature that has just opened.
class ModalOnUnlockFeature : public Modal {
public:
    std::string openAnim = "open", loopAnim = "loop";
    Ref<Text> content;
    Ref<Image> icon;
    Ref<engine::Backdrop> scene;
    Ref<engine::PuppetView> spine;
    Ref<engine::Object> _blockClick;
    float curtainSeconds = 1.1f;  // a tap in this time does not close the card, as it was meant for what was there before
    DESCRIBE(ModalOnUnlockFeature, openAnim, loopAnim, content, (icon, Optional), (scene, Optional), (spine, Optional), _blockClick,
        curtainSeconds)
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;

private:
    Task<> Play();
    Task<> OpenCurtain();
    void OnCompleteOpenAnim();
    std::string _keyLocalize;  // the key of the text about the feature that was unlocked
};
