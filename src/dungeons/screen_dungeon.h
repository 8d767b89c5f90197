#pragma once
#include "battle/battle_end_memo.h"
#include "campaign/hud/boss_widgets.h"
#include "engine/clip_player.h"
#include "foundation/ui/ui_service.h"
#include "uikit/rewards.h"

class ManagerModeDungeon;

// Shows what a fight pays. If `text` is empty, the text above the rewards stays as it is in the template.
class FightPrizeUI : public engine::Component {
public:
    Ref<Text> words;                 // the text above the rewards
    Ref<ModuleShowItemRewards> pay;  // the rewards that the fight gives
    DESCRIBE(FightPrizeUI, words, pay)
    void Show(const std::vector<ResourceItem>& rewards, const std::string& text = {}) {
        pay->InitData(rewards);
        if (!text.empty()) words->Set(text);
    }
};

// The screen below the stage during a fight for a prize: the clock, the waves or the boss's health, and the prize. Each template has only the
// parts that its fight needs. They show what the FightPlan says.
class ScreenDungeon : public Screen {
public:
    Task<> Initialize(Args args) override;

    bool namesLevel = false;    // the title is the level that was reached so far, not the dungeon's name
    int32_t firstWave = 0;      // the number on the waves' label before the first wave is won
    std::string waveWonSprite;  // the picture that the sign of a wave gets when it is won
    Ref<Text> levelTxt, waveTxt;
    std::vector<Ref<Image>> waves;
    Ref<UIInGameTimeCount> inGameTimeCount;
    Ref<UIBossHealth> bossHealth;
    Ref<Button> runAwayBtn, cheatWin;
    Ref<FightPrizeUI> prize, consolation;  // what a victory and a defeat bring
    DESCRIBE(ScreenDungeon, namesLevel, firstWave, waveWonSprite, levelTxt, (waveTxt, Optional), (waves, Optional), inGameTimeCount,
        (bossHealth, Optional), runAwayBtn, prize, consolation, (cheatWin, Optional))

protected:
    void Created() override;
    void Frame(float seconds) override;

private:
    void ReturnToCampaign(BattleEndResultEnum result);
    void ShowWaves(int won);             // `won`: the number that the label shows before the slash
    void ShowReachedLevel(int reached);  // lets the title count up to this level, and shows the prize for it
    Ref<ManagerModeDungeon> _fight;
    int _shownLevel = 0, _reachedLevel = 0;  // the title shows _shownLevel, and counts up until that is _reachedLevel
};
