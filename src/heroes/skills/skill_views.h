#pragma once
#include "heroes/collectible/modal_collectible_detail.h"
#include "heroes/collectible/socket_picker.h"
#include "heroes/skills/skill_service.h"
#include "uikit/rewards.h"

// A skill's lever with its card. Stands beside a CopiesCard; a tap opens the skill's page, the small buttons put it into a socket or
// take it out.
class SkillElement : public engine::Component, public RewardCard {
public:
    void InitData(int skillId, bool isPreviewItem = false);
    void LoadData();
    void ShowReward(int skillId) override;     // only what it looks like
    int SkillId() const { return _skillId; }

    Ref<CopiesCard> card;
    DESCRIBE(SkillElement, card)

protected:
    void Created() override;

private:
    void OnClickedQuickEquip();
    int _skillId = SkillConstant::SKILL_NONE;
    bool _isPreviewItem = false;
};

// The effects desk: the six sockets, all skills there are, and what those that are owned give together.
class SheetSkillUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHand();                   // at a skill, or at a free socket while one is asked for
    void HideTutorialHand();

    Ref<BaseButtonUI> enhanceAllBtn, equipButton;
    Ref<Text> totalOwnedEffectTxt;
    Ref<SkillElement> skillElement;            // the card that all others are made from
    Ref<ScrollView> scroll;
    Ref<SocketPicker> picker;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetSkillUI, enhanceAllBtn, equipButton, totalOwnedEffectTxt, skillElement, scroll, picker, handTutorial)

protected:
    void Created() override;

private:
    void ReloadData();
    Task<> PointAtSkill();
    ReusedItems<SkillElement> _allSkillElements;
    engine::Life _pointing;
    bool _isInSkillTutorial = false;
};

// The page of one skill.
class ModalSkillDetail : public ModalCollectibleDetail {
public:
    Ref<Text> _descriptionTxt, _countDownTxt;
    DESCRIBE(ModalSkillDetail, _descriptionTxt, _countDownTxt)

protected:
    Content GetContent(int id) override;
    void ShowMore(const Content& content) override;
    void OnClickEquip() override;
    void OnClickRemove() override;
    void EnhanceOne(int id) override;
    ResultCodeWithReward FuseOne(int id) override;
};
