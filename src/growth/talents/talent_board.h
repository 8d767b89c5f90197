#pragma once
#include <map>

#include "foundation/ui/ui_service.h"
#include "growth/talents/talent_tree.h"
#include "uikit/buttons.h"
#include "uikit/line_between.h"

// A node: what it gives, how far it has come, and whether it is closed, open, learned or full. Each of these has its own look; where
// one is missing in the template, the one before it stays.
class TalentElement : public engine::Component {
public:
    void InitData(TalentTree& tree, int id);
    void ReloadData();
    void SetSelected(bool isSelected) {
        if (bgSelect) bgSelect->SetActive(isSelected);
    }
    int Id() const { return _id; }

    Ref<Image> icon, fill;  // fill: rises with its level
    Ref<Object> bgClosed, bgOpen, bgLearned, bgFull, bgSelect, atWork;
    Ref<Text> levelTxt;
    Ref<Button> selectBtn;
    engine::Color colorClosed{1, 1, 1, 1};  // of the icon
    std::string props;                      // an atlas with larger pictures than the icons, of the same names
    DESCRIBE(TalentElement, icon, (fill, Optional), bgClosed, bgOpen, (bgLearned, Optional), bgFull, (bgSelect, Optional),
        (atWork, Optional), levelTxt, (selectBtn, Optional), colorClosed, props)

private:
    TalentTree* _tree = nullptr;
    int _id = 0;
};

// The chosen node: its effect as it is, and after the next level.
class TalentDetail : public engine::Component {
public:
    void InitData(TalentTree& tree, int id);
    Ref<TalentElement> element;
    Ref<Text> buffCurrent, buffNext, timeUpdate;
    Ref<Object> iconDown, holderTime;
    DESCRIBE(TalentDetail, element, buffCurrent, buffNext, iconDown, (timeUpdate, Optional), (holderTime, Optional))
};

// A tree, drawn from its table: nodes of one number side by side, the rows in the order in which their numbers first appear, and a line
// from each node to those before it, which lights up when they are full.
class TalentBoard : public engine::Component {
public:
    // The message that tells of a chosen node; the lessons hear it too.
    void InitData(TalentTree& tree, MessageId selected);
    void Open();  // at a node that can be learned now
    void ReloadData();
    void Select(int id);
    int Selected() const { return _selected; }
    TalentElement* Find(int id) const;
    std::function<void(ResultCode)> onLearn;  // what came of a tap on the button; a refusal is told to the player unless this is set
    Action onReload;

    std::string row, element;  // the templates of both. A row may have a child `whole`, which is seen when all in it is full
    Ref<ScrollView> scroll;
    Ref<LineBetween> lineSample;
    Ref<TalentDetail> detail;
    Ref<SpentButtonUI> enhanceBtn;
    Ref<Object> lockObj, maxObj;  // in the button's place
    engine::Color colorActive, colorDeactive;
    DESCRIBE(TalentBoard, row, element, scroll, lineSample, detail, enhanceBtn, lockObj, maxObj, colorActive, colorDeactive)

private:
    void Build();
    void ShowWholeRows();
    void LoadButton();
    void OnClickLearn();
    struct Line {
        int before;
        Ref<LineBetween> line;
    };
    TalentTree* _tree = nullptr;
    MessageId _message{};
    std::vector<Ref<TalentElement>> _elements;
    std::vector<Line> _lines;
    std::map<int, Object*> _rows;
    int _selected = 0;
    engine::Tween _pulse;
};
