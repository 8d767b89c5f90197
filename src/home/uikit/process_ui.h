#pragma once
#include "engine/widgets.h"

// A bar on the way to a goal: golden when it is reached.
class ProcessLevelItemUI : public engine::Component {
public:
    void SetData(float currentProcess, float maxProcess, bool isMaxLevel);
    engine::Ref<engine::Image> _fillImage;
    engine::Ref<engine::Text> _process;
    std::string normalSprite = "ui/bar_blue", fullSprite = "ui/bar_gold";
    DESCRIBE(ProcessLevelItemUI, _fillImage, _process, normalSprite, fullSprite)
};

// The same with the level that has been reached.
class ProcessLevelDetailUI : public engine::Component {
public:
    void SetData(int level, float currentProcess, float maxProcess, bool isMaxLevel);
    engine::Ref<engine::Text> _level;
    engine::Ref<ProcessLevelItemUI> _processLevel;
    DESCRIBE(ProcessLevelDetailUI, _level, _processLevel)
};
