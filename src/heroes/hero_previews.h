#pragma once
// Views that present a hero: his preview scene, the welcome when the player has won him, and the showcases of the two passes.
#include "foundation/ui/ui_service.h"
#include "uikit/buttons.h"

extern const ModalType modal_battle_pass_purchase, modal_flame_born_pass_purchase;

// A hero's short scene over the whole screen. Its template is "hero_preview_scene_<id>"; it plays over and over until it is closed.
class ModalPreviewHero : public Modal {
public:
    static constexpr engine::Vec2 DEFAULT_CLIP_SIZE{852, 480};  // the proportions of a preview scene
    Task<> Initialize(Args args) override;
    void DidPopExit(Args args) override;
    Ref<Object> stage, loadingObj;  // stage: the frame in which the scene plays
    Ref<Button> closeBtn;
    DESCRIBE(ModalPreviewHero, stage, loadingObj, closeBtn)

    // The size at which a clip fills the whole place without being distorted.
    static engine::Vec2 SizeToCover(engine::Vec2 clip, engine::Vec2 place);

protected:
    void LateFrame(float seconds) override;

private:
    Task<> LoadScene();
    Ref<Object> _scene;  // the hero's scene, in `stage`; null until it has been made
    int _heroPreviewId = 0;
    Action _callback;
};

// Welcomes a hero whom the player has just won, with his name, what he can do, and a fanfare. Argument: the hero's id. A tap closes it.
class ActivityPreviewHero : public Activity {
public:
    static void QueueWelcome(int heroId);  // puts the hero's welcome into the queue of views (uikit/turns.h)
    Task<> Initialize(Args args) override;
    void OnClick(const engine::PointerEvent& e) override;

    Ref<engine::PuppetView> figure;
    Ref<Text> heroName, heroRarity, heroInfo;
    float attackDelay = 1.6f;  // seconds until the hero shows his attack
    DESCRIBE(ActivityPreviewHero, figure, heroName, heroRarity, heroInfo, attackDelay)
};

// Base of the modals in which the two passes present a hero: his entrance, his name, his skill, then the button that buys the pass. The
// scene around him is the template "showcase_act_<id>", if there is one.
class ModalShowcase : public Modal {
public:
    Ref<Object> act, heroNameCanvasGroup, canvasGroup;  // act: contains the hero's scene; canvasGroup: the panel with the offer
    Ref<Text> heroName, heroInfo, skillInfo;
    Ref<Image> heroRarityImg, skillIcon;
    Ref<BaseButtonUI> purchaseBtn;
    Ref<Button> closeBtn;
    DESCRIBE(ModalShowcase, act, heroNameCanvasGroup, canvasGroup, heroName, heroInfo, skillInfo, heroRarityImg, skillIcon, purchaseBtn,
        closeBtn)

protected:
    void Created() override;
    void ShowHero(int heroId);
    void StartScene();  // starts the hero's scene from its beginning
    virtual ModalType PurchaseModal() const = 0;
    virtual MessageId PurchaseMessage() const = 0;

private:
    Ref<Object> _scene;
};

class ModalPreviewHeroBattlePass : public ModalShowcase {
public:
    // The puppet's clips, and the moments of the first one at which the hero's name appears and the hero shows a skill.
    static constexpr const char *INTRO_ANIM = "intro", *LOOP_ANIM = "idle", *TEXT_EVENT = "text", *SKILL_EVENT = "skill";
    Task<> Initialize(Args args) override;
    void DidPushEnter(Args args) override;
    Ref<engine::PuppetView> figure;
    DESCRIBE(ModalPreviewHeroBattlePass, figure)

private:
    ModalType PurchaseModal() const override { return modal_battle_pass_purchase; }
    MessageId PurchaseMessage() const override { return MessageId::battle_pass_premium_pack_purchase_success; }
    int _heroId = 0;
};

class ModalPreviewHeroFlameBornPass : public ModalShowcase {
public:
    static constexpr const char* TEXT_EVENT = "spawn";
    Task<> Initialize(Args args) override;
    Ref<engine::PuppetView> introAnim, loopAnim;
    DESCRIBE(ModalPreviewHeroFlameBornPass, introAnim, loopAnim)

protected:
    void Destroyed() override;

private:
    Task<> OnIntroEnd();  // replaces the intro by the looping animation, and fades the page's texts and buttons in
    ModalType PurchaseModal() const override { return modal_flame_born_pass_purchase; }
    MessageId PurchaseMessage() const override { return MessageId::flame_born_pass_premium_pack_purchase_success; }
};
