#pragma once
// The pages of relics and artifacts: the places of what is worn, the page of one kind, the collection, and what the words of their
// sentences stand for. Each of the two derives from them and says whose pages they are.
#include "foundation/ui/clickable_text.h"
#include "growth/relics/curio_collection.h"
#include "heroes/pets/pet_views.h"
#include "heroes/skills/skill_views.h"

// The sentence that says what a thing does. Its words can be tapped.
void ShowSentence(ClickableText& text, const CurioCollection& things, int id);

// The place of one kind, with what is worn of it.
class CurioPlaceUI : public engine::Component {
public:
    void Initialize();
    virtual int Kind() const = 0;

    Ref<Image> holder, icon;
    Ref<Object> levelObj, cover, dot;
    Ref<Object> opened;  // away as long as the cover is there
    Ref<Text> levelTxt;
    Ref<Button> selectBtn;
    DESCRIBE(CurioPlaceUI, holder, icon, levelObj, cover, dot, (opened, Optional), levelTxt, selectBtn)

protected:
    void Created() override;
    void ShowDot() { dot->SetActive(IsWaiting()); }
    virtual CurioCollection& Things() const = 0;
    virtual bool IsOpen() const = 0;
    virtual bool IsWaiting() const = 0;
    virtual void Select() = 0;
};

// One thing among those of its kind.
class CurioItemUI : public engine::Component {
public:
    void SetData(const CurioCollection& things, int id, std::function<void(int id)> callback);
    void Refresh();
    void SetSelected(int id) { highlightObj->SetActive(id == _id); }

    bool showsWhatCanRise = false;  // with a red dot
    Ref<Image> icon;
    Ref<Object> coverObj, equipObj, highlightObj, dot;
    Ref<Button> selectBtn;
    DESCRIBE(CurioItemUI, showsWhatCanRise, icon, coverObj, equipObj, highlightObj, dot, selectBtn)

private:
    const CurioCollection* _things = nullptr;
    int _id = CurioCollection::NONE;
};

// All things of one kind, one of them in detail.
class ModalCurioDetail : public Modal {
public:
    Ref<CurioItemUI> item;  // the one that all others are made from
    Ref<Text> typeTxt, nameTxt, levelTxt, ownedEffectTxt;
    Ref<Image> holder, icon;
    Ref<ClickableText> descriptionTxt;
    Ref<BaseButtonUI> equipBtn;
    Ref<SpentButtonHoldUI> enhanceBtn;
    Ref<Object> enhanceMaxObj, enhanceDot;
    Ref<BaseButtonUI> cheatBtn;  // for developers: makes it owned and equipped, ten levels higher
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalCurioDetail, item, typeTxt, nameTxt, levelTxt, ownedEffectTxt, holder, icon, descriptionTxt, equipBtn, enhanceBtn,
        enhanceMaxObj, enhanceDot, cheatBtn, handTutorial)

protected:
    void Created() override;
    virtual CurioCollection& Things() const = 0;
    virtual void ShowMissing(bool isMissing) = 0;  // what stands in place of the buttons while it is not owned
    void ShowKind(int kind, const std::string& name);
    void ShowSelected();
    void ShowItems();
    int _selected = CurioCollection::NONE;

private:
    void ShowButtons();
    void OnSelected(int id);
    void Enhance();
    ReusedItems<CurioItemUI> _items;
};

// ---------------------------------------------------------------- the collection

class CurioCollectionItemUI : public engine::Component {
public:
    void Initialize(const CurioCollection& things, int id);

    Ref<Image> icon;
    Ref<Text> nameTxt;
    Ref<ClickableText> descriptionTxt;
    Ref<Object> equipObj, equipBackgroundObj, unEquipBackgroundObj, unownedBackgroundObj;
    DESCRIBE(CurioCollectionItemUI, icon, nameTxt, descriptionTxt, equipObj, equipBackgroundObj, unEquipBackgroundObj, unownedBackgroundObj)
};

// Everything of one kind, below a line that folds it.
class CurioCollectionUI : public engine::Component {
public:
    void Initialize(
        const CurioCollection& things, int kind, const std::string& name, bool isUnfolded, std::function<void(bool isUnfolded)> onFold);

    Ref<Text> typeTxt;
    Ref<ExpandButtonUI> expandButtonUI;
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
    Ref<CurioCollectionUI> section;
    DESCRIBE(ModalCurioCollection, scrollRect, section)

protected:
    void Created() override;
    ReusedItems<CurioCollectionUI> _sections;
};

// The pets or skills that a tapped word stands for. One after the other is seen at work.
class ModalCurioDescriptionDetail : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<Text> titleTxt, nameTxt, sentenceTxt;
    Ref<SkillElement> skillSample;
    Ref<PetElement> petSample;
    Ref<Object> works;               // has a child for each skill: skill_101
    Ref<engine::PuppetView> figure;  // of a pet
    float seconds = 2.6f;            // until the next one
    DESCRIBE(ModalCurioDescriptionDetail, titleTxt, nameTxt, sentenceTxt, skillSample, petSample, works, figure, seconds)

protected:
    void Frame(float seconds) override;

private:
    void ShowAtWork();
    ReusedItems<SkillElement> _skills;
    ReusedItems<PetElement> _pets;
    std::vector<int> _ids;
    bool _isSkill = false;
    size_t _shown = 0;
    float _left = 0;
};
