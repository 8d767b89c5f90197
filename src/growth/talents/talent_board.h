#pragma once
#include <map>

#include "foundation/ui/ui_service.h"
#include "growth/talents/talent_tree.h"
#include "uikit/buttons.h"
#include "uikit/line_between.h"

// Shows a node: its icon, its level, and whether it is closed, open, learned or full. A state whose background the template lacks looks
// like the state before it.
class TalentElement : public engine::Component {
public:
    void InitData(TalentTree& tree, int id);
    void ReloadData();
    void SetSelected(bool isSelected) {
        if (bgSelect) bgSelect->SetActive(isSelected);
    }
    int Id() const { return _id; }

    Ref<Image> icon, fill;                                              // fill: rises with the node's level
    Ref<Object> bgClosed, bgOpen, bgLearned, bgFull, bgSelect, atWork;  // atWork: shown while the node is being learned
    Ref<Text> levelTxt;
    Ref<Button> selectBtn;
    engine::Color colorClosed{1, 1, 1, 1};  // the icon's colour while the node is closed
    std::string props;                      // an atlas with larger pictures of the same names; empty: the icons are used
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
    Ref<Text> buffCurrent, buffNext, timeUpdate;  // timeUpdate: how long the next level takes to learn
    Ref<Object> iconDown, holderTime;             // iconDown: the arrow from buffCurrent to buffNext; holderTime: contains timeUpdate
    DESCRIBE(TalentDetail, element, buffCurrent, buffNext, iconDown, (timeUpdate, Optional), (holderTime, Optional))
};

// Draws a tree from its table: nodes with the same horizontalLine side by side, the rows in the order in which their numbers first appear,
// and a line from each node to those that it requires, which lights up when they are full.
class TalentBoard : public engine::Component {
public:
    // `selected` is the message that is published, with the id, when a node is chosen.
    void InitData(TalentTree& tree, MessageId selected);
    void Open();  // chooses the node being learned, or else GetFirstNodeToLearn(), and scrolls to it
    void ReloadData();
    void Select(int id);
    int Selected() const { return _selected; }  // the id of the chosen node
    TalentElement* Find(int id) const;
    // Gets the result of each tap on the learn button. If it is not set, a refusal is shown to the player.
    std::function<void(ResultCode)> onLearn;
    Action onReload;  // called whenever the board has shown the tree's present state

    // The templates of a row and of a node. A row may have a child `whole`, which is shown when all nodes of the row have
    // their highest level.
    std::string row, element;
    Ref<ScrollView> scroll;
    Ref<LineBetween> lineSample;  // copied for each line between two nodes
    Ref<TalentDetail> detail;
    Ref<SpentButtonUI> enhanceBtn;
    Ref<Object> lockObj, maxObj;               // shown instead of the button: lockObj for a closed node, maxObj for a full one
    engine::Color colorActive, colorDeactive;  // the colour of a line to a node at its maximum level, and of other lines
    DESCRIBE(TalentBoard, row, element, scroll, lineSample, detail, enhanceBtn, lockObj, maxObj, colorActive, colorDeactive)

private:
    void Build();
    void HighlightFullRows();  // highlights the rows whose talents are all learned
    void LoadButton();
    void OnClickLearn();
    struct Line {
        int before;  // the id of the required node
        Ref<LineBetween> line;
    };
    TalentTree* _tree = nullptr;
    MessageId _message{};
    std::vector<Ref<TalentElement>> _elements;
    std::vector<Line> _lines;
    std::map<int, Object*> _rows;
    int _selected = 0;
    engine::Tween _pulse;  // makes the chosen node swell for a moment
};
