#pragma once
// Base classes of the pages of relics and artifacts: the places of equipped things, the page of one kind, the collection, and the page that
// explains a tapped word of a description.
#include "foundation/ui/clickable_text.h"
#include "growth/relics/curio_collection.h"
#include "heroes/pets/pet_views.h"
#include "heroes/skills/skill_views.h"

// Writes the description of a thing's skill. Some of its words can be tapped.
void ShowSkillDescription(ClickableText& text, const CurioCollection& things, int id);

// Shows the equipped relic of one tier, or the equipped artifact of one god.
class CurioPlaceUI : public engine::Component {
public:
    void Initialize();
    virtual int Kind() const = 0;

    Ref<Image> holder, icon;
    Ref<Object> levelObj, cover, dot;  // cover: hides the place while the relics' tier or the artifacts' god is locked
    Ref<Object> opened;                // shown instead of the cover once the relics' tier or the artifacts' god is unlocked
    Ref<Text> levelTxt;
    Ref<Button> selectBtn;
    DESCRIBE(CurioPlaceUI, holder, icon, levelObj, cover, dot, (opened, Optional), levelTxt, selectBtn)

protected:
    void Created() override;
    void ShowDot() { dot->SetActive(NeedsDot()); }
    virtual CurioCollection& Things() const = 0;
    virtual bool IsOpen() const = 0;
    virtual bool NeedsDot() const = 0;  // whether the red dot is shown
    virtual void Select() = 0;
};

// Shows one relic or artifact in the list of its tier or god.
class CurioItemUI : public engine::Component {
public:
    void SetData(const CurioCollection& things, int id, std::function<void(int id)> callback);
    void Refresh();
    void SetSelected(int id) { highlightObj->SetActive(id == _id); }

    bool showsWhatCanRise = false;  // whether a red dot marks a thing whose level can be raised
    Ref<Image> icon;
    Ref<Object> coverObj, equipObj, highlightObj, dot;  // coverObj: the lock on a thing that the player does not own
    Ref<Button> selectBtn;
    DESCRIBE(CurioItemUI, showsWhatCanRise, icon, coverObj, equipObj, highlightObj, dot, selectBtn)

private:
    const CurioCollection* _collection = nullptr;
    int _id = CurioCollection::NONE;
};

// The page with all relics of one tier, or all artifacts of one god. The selected one is shown in detail.
class ModalCurioDetail : public Modal {
public:
    Ref<CurioItemUI> item;  // the entry that is copied for each relic or artifact of the kind
    Ref<Text> typeTxt, nameTxt, levelTxt, ownedEffectTxt;
    Ref<Image> holder, icon;
    Ref<ClickableText> descriptionTxt;
    Ref<BaseButtonUI> equipBtn;
    Ref<SpentButtonHoldUI> enhanceBtn;
    Ref<Object> enhanceMaxObj, enhanceDot;  // shown at the highest level, and while the player can pay for the next one
    Ref<BaseButtonUI> cheatBtn;             // for developers: raises the selected thing by ten levels, and gives and equips it
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalCurioDetail, item, typeTxt, nameTxt, levelTxt, ownedEffectTxt, holder, icon, descriptionTxt, equipBtn, enhanceBtn,
        enhanceMaxObj, enhanceDot, cheatBtn, handTutorial)

protected:
    void Created() override;
    virtual CurioCollection& Things() const = 0;
    virtual void ShowMissing(bool isMissing) = 0;  // shows or hides what replaces the buttons while the selected thing is not owned
    // Lists the relics of a tier or the artifacts of a god. Selects the equipped one, or else the first.
    void ShowKind(int kind, const std::string& name);
    void ShowSelectedCurio();
    void RefreshItems();  // shows the present state of each relic or artifact in the list
    int _selected = CurioCollection::NONE;

private:
    void ShowButtons();
    void OnSelected(int id);
    void Enhance();
    ReusedItems<CurioItemUI> _items;
};

// ---------------------------------------------------------------- the collection

// One relic or artifact in the list of all.
class CurioCollectionItemUI : public engine::Component {
public:
    void Initialize(const CurioCollection& things, int id);

    Ref<Image> icon;
    Ref<Text> nameTxt;
    Ref<ClickableText> descriptionTxt;
    Ref<Object> equipObj, equipBackgroundObj, unEquipBackgroundObj, unownedBackgroundObj;
    DESCRIBE(CurioCollectionItemUI, icon, nameTxt, descriptionTxt, equipObj, equipBackgroundObj, unEquipBackgroundObj, unownedBackgroundObj)
};

// All things of one kind, below a headline that folds and unfolds them.
class CurioCollectionUI : public engine::Component {
public:
    void Initialize(
        const CurioCollection& things, int kind, const std::string& name, bool isUnfolded, std::function<void(bool isUnfolded)> onFold);

    Ref<Text> typeTxt;
    Ref<ExpandButtonUI> expandButtonUI;  // folds and unfolds the list
    Ref<Object> contentContainer;
    Ref<CurioCollectionItemUI> item;
    DESCRIBE(CurioCollectionUI, typeTxt, expandButtonUI, contentContainer, item)

private:
    ReusedItems<CurioCollectionItemUI> _items;
    bool _isUnfolded = true;
};

class ModalCurioCollection : public Modal {
public:
    void DidPushEnter(Args args) override;
    Ref<ScrollView> scrollRect;
    Ref<CurioCollectionUI> section;  // copied for each tier or god
    DESCRIBE(ModalCurioCollection, scrollRect, section)

protected:
    void Created() override;
    ReusedItems<CurioCollectionUI> _sections;
};

// Shows the pets or skills that a tapped word stands for, one after the other in action.
class ModalCurioDescriptionDetail : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> titleTxt, nameTxt, sentenceTxt;  // sentenceTxt: what the shown pet or skill does
    Ref<SkillElement> skillSample;             // copied for each skill
    Ref<PetElement> petSample;                 // copied for each pet
    Ref<Object> works;                         // has a child with the animation of each skill, such as skill_101
    Ref<engine::PuppetView> figure;            // shows a pet
    float seconds = 2.6f;                      // for which each pet or skill is shown
    DESCRIBE(ModalCurioDescriptionDetail, titleTxt, nameTxt, sentenceTxt, skillSample, petSample, works, figure, seconds)

protected:
    void Frame(float seconds) override;

private:
    void ShowPetOrSkillInAction();
    // The list of the skills or pets that are shown; the other one is empty.
    ReusedItems<SkillElement> _skills;
    ReusedItems<PetElement> _pets;
    std::vector<int> _ids;      // of the pets or skills to show
    bool _showsSkills = false;  // true: _ids are skills; false: pets
    size_t _shownIndex = 0;     // how many pets or skills have been shown before the present one: they take turns
    float _secondsLeft = 0;     // until the next pet or skill is shown
};
