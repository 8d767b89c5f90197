#pragma once
#include "growth/relics/curio_views.h"
#include "growth/relics/relic_service.h"

// Shows the equipped relic of one tier, in its glass case on the page of the relics.
class RelicEquippedUI : public CurioPlaceUI {
public:
    ::RelicType relicType = ::RelicType::R1;
    DESCRIBE(RelicEquippedUI, relicType)
    int Kind() const override { return static_cast<int>(relicType); }

protected:
    CurioCollection& Things() const override;
    bool IsOpen() const override;
    bool NeedsDot() const override;  // red dot: a relic of this kind can be enhanced
    void Select() override;
};

// The page of the relics (the Museum): a case for each of the seven tiers, and the button that finds the next relic. Argument: any int, if
// the main quest has sent the player here; the hand then points at what the quest asks for.
class SheetRelicUI : public Sheet {
public:
    Task<> WillEnter(Args args) override;
    void ShowTutorialHand();
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<SpentButtonUI> findRelicBtn;
    Ref<BaseButtonUI> collectionBtn;
    Ref<Object> allDoneObj;  // replaces findRelicBtn when all relics have been found
    Ref<Text> relicDiscoveredTxt, totalOwnedEffectTxt;
    std::vector<Ref<RelicEquippedUI>> relicEquipped;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(SheetRelicUI, findRelicBtn, collectionBtn, allDoneObj, relicDiscoveredTxt, totalOwnedEffectTxt, relicEquipped, handTutorial)

protected:
    void Created() override;

private:
    void Refresh();
    void ShowPrice();
    void PointAtQuestGoal();  // points the hand at a relic to enhance, if a quest asks for that, or else at the button that finds relics
    Task<> Find();
    bool _isFindingRelic = false;  // a relic has been found and is not on the screen yet: further taps are ignored
};

class ModalRelicDetail : public ModalCurioDetail {
public:
    Task<> Initialize(Args args) override;  // args: a RelicType
    Ref<Object> notOwnedObj;
    DESCRIBE(ModalRelicDetail, notOwnedObj)

protected:
    CurioCollection& Things() const override;
    void ShowMissing(bool isMissing) override { notOwnedObj->SetActive(isMissing); }
};

// Shows a relic that has just been found, and offers to equip it.
class ModalRelicNewUnlock : public Modal {
public:
    Task<> Initialize(Args args) override;  // args: the relic's id
    Ref<Text> relicName;
    Ref<Image> relicIcon;
    Ref<ClickableText> relicDescription;
    Ref<BaseButtonUI> equipBtn;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalRelicNewUnlock, relicName, relicIcon, relicDescription, equipBtn, handTutorial)
};

class ModalRelicCollectionUI : public ModalCurioCollection {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalRelicCollectionUI)
};
