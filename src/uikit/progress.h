#pragma once
// Bars that show progress: the coloured fill covers the share of the track that has been reached.
#include "foundation/ui/view.h"

// Fills a bar: the picture keeps its round ends, and is gone at 0.
void FillBar(Image& fill, float share);

// A progress bar with its numbers, such as "3/10".
class ProcessUI : public engine::Component {
public:
    Ref<Image> _fillImage;
    Ref<Text> _process;  // the numbers, such as "3/10"
    DESCRIBE(ProcessUI, _fillImage, (_process, Optional))
    void SetData(int currentValue, int maxValue, bool isMax);
};

// A bar that shows how much of the next level's price the player has. It is green, and golden when he has enough or the
// level is the last.
class ProcessLevelItemUI : public engine::Component {
public:
    std::string normalSprite = "ui/bar_green", maxSprite = "ui/bar_gold";  // maxSprite: for a full bar
    Ref<Image> _fillImage;
    Ref<Text> _process;  // the numbers, such as "3/10"
    DESCRIBE(ProcessLevelItemUI, normalSprite, maxSprite, _fillImage, (_process, Optional))
    void SetData(float currentProcess, float maxProcess, bool isMaxLevel);
};

// A level and, beside it, the bar with the progress towards the next one.
class ProcessLevelDetailUI : public engine::Component {
public:
    Ref<Text> _level;
    Ref<ProcessLevelItemUI> _processLevel;  // the bar with the progress towards the next level
    DESCRIBE(ProcessLevelDetailUI, _level, _processLevel)
    void SetData(int level, float currentProcess, float maxProcess, bool isMaxLevel);
};

class QuestProcessUI : public engine::Component {
public:
    engine::Color normalColor, claimColor;  // of the text; claimColor: for a claimed quest
    std::vector<std::string> fillSprites;   // pictures of the fill: for a claimed quest, and for any other
    Ref<Image> _fillImage;
    Ref<Text> _process;  // the numbers, such as "3/10"
    DESCRIBE(QuestProcessUI, normalColor, claimColor, fillSprites, _fillImage, _process)
    void SetData(int64_t questProgress, int64_t requireNumber, bool isClaimed);
};
