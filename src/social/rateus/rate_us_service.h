#pragma once
// Asks the player to rate the game, at three good moments and never again once he has answered.
#include "foundation/rarity_enum.h"
#include "foundation/time_update_service.h"
#include "foundation/ui/ui_service.h"
#include "playerdata/player_service.h"
#include "uikit/buttons.h"

ENUM(RateUsConditionType, summon_item_rarity, pass_map_campaign, play_continuously, claim_main_quest)

namespace RateUs {

// A condition for asking the player to rate the game.
struct RateUsConditionCsv {
    RateUsConditionType conditionType = RateUsConditionType::summon_item_rarity;
    std::string conditionValue;  // a rarity, a stage or seconds
    DESCRIBE(RateUsConditionCsv, conditionType, conditionValue)
};

struct RateUsConfigData {
    std::vector<RateUsConditionCsv> conditions;
    bool TryGetConditionValue(RateUsConditionType type, std::string& value) const;
    DESCRIBE(RateUsConfigData, conditions)
};

}  // namespace RateUs

struct PlayerRateUsCollection : BasePlayerComponent {
    std::vector<int32_t> TriggeredConditions;  // the conditions after which the player has been asked
    bool IsRated = false;                      // whether the player has answered the card that asks for a rating
    DESCRIBE(PlayerRateUsCollection, (TriggeredConditions, Key("TRIGGERED_CONDITION")), (IsRated, Key("is_rated")))
};

class RateUsService final : public PlayerServiceOf<PlayerRateUsCollection>, public IUpdateRealTime {
public:
    RateUsService();
    void Initialize() override;
    void UpdatePlayerCollection() override;
    void UpdateRealTime(float dt) override;
    bool IsTriggered(RateUsConditionType type);  // whether the player has been asked after this condition already
    void RateGame();                             // notes that the player has answered: he is never asked again

private:
    void OnConditionMet(RateUsConditionType type);  // lets the player be asked to rate the game, once for each condition
    void OnVictory();                               // a won fight is the moment to ask for a rating, if a condition was met
    void QueueQuestion();                           // asks the player to rate the game as soon as nothing lies over the home screen
    // Asks for the rating, unless the player has given one or has just lost a fight.
    Task<> ShowPopUp();
    RarityEnum _rarity = RarityEnum::common;                // the player is asked after he has summoned an item of this rarity
    int _stage = 0;                                         // the player is asked after he has cleared this stage
    float _secondsToPlay = 0, _playedSeconds = 0;           // play time until the question comes: in all, and over already
    std::vector<RateUsConditionType> _triggeredConditions;  // met since the player was last asked to rate the game
    bool _isQuestionQueued = false, _hasJustLost = false;
};

class ActivityRateUs : public Activity {
public:
    Task<> Initialize(Args args) override;
    Ref<BaseButtonUI> _rateUs, _maybeLater;
    Ref<engine::Button> _closeBtn;
    DESCRIBE(ActivityRateUs, _rateUs, _maybeLater, _closeBtn)

private:
    void Close();
    Task<> AskForReview();
    bool _isReviewOpen = false;
};
