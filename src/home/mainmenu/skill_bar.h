#pragma once
#include "foundation/ui/ui_service.h"

// One socket under the stage. A ring runs around it while its skill works; then a shade gives way as the skill rests.
class UISkillElement : public engine::Component {
public:
    int32_t slot = 1;
    Ref<Object> openObj;    // the socket itself; before it opens there is only an outline in the boards
    Ref<Object> filledObj;  // everything that shows the skill in the socket
    Ref<Image> skillIcon, cooldownImage, coolDownActivateImage;
    Ref<engine::Button> iconPlus, activeSkillBtn;
    DESCRIBE(UISkillElement, slot, openObj, filledObj, skillIcon, cooldownImage, coolDownActivateImage, iconPlus, activeSkillBtn)
    void LoadData();

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    int _skillId = -1;
};

// The sockets, and the switch that lets skills cast themselves. It only shows and asks: skills are cast in the fight.
class SkillBar : public engine::Component {
public:
    Ref<Object> onObj, offObj;
    Ref<engine::Button> autoSkillBtn;
    std::vector<Ref<UISkillElement>> skillElements;
    DESCRIBE(SkillBar, onObj, offObj, autoSkillBtn, skillElements)
    void Initialize();

protected:
    void Created() override;

private:
    void ShowAutoSkill();
    void OnClickAutoSkill();
};
