#pragma once
#include "foundation/ui/ui_service.h"

// A skill's socket below the stage. A ring around it shows for how long the skill still works, then a shade shows the cooldown.
class UISkillElement : public engine::Component {
public:
    int32_t slot = 1;
    Ref<Object> openObj;                                         // the socket itself, hidden while the socket is locked
    Ref<Object> filledObj;                                       // everything that shows the skill in the socket
    Ref<Image> skillIcon, cooldownImage, coolDownActivateImage;  // the last one shows for how long the skill still works
    Ref<engine::Button> iconPlus, activeSkillBtn;
    DESCRIBE(UISkillElement, slot, openObj, filledObj, skillIcon, cooldownImage, coolDownActivateImage, iconPlus, activeSkillBtn)
    void LoadData();

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    int _skillId = -1;
};

// All sockets, and the switch for automatic casting. The bar only shows the skills and passes taps on: SkillManager casts them.
class SkillBar : public engine::Component {
public:
    Ref<Object> onObj, offObj;  // shown while skills are cast automatically, and while not
    Ref<engine::Button> autoSkillBtn;
    std::vector<Ref<UISkillElement>> skillElements;
    DESCRIBE(SkillBar, onObj, offObj, autoSkillBtn, skillElements)
    void Initialize();

protected:
    void Created() override;

private:
    void ShowAutoSkillSwitch();  // shows whether skills are cast automatically; hides the switch until its feature is unlocked
    void OnClickAutoSkill();     // switches the automatic casting of skills on or off
};
