#pragma once
#include "engine/particles.h"
#include "heroes/collectible/collectible_card.h"
#include "heroes/collectible/collectible_ladder.h"
#include "uikit/progress.h"

// The card of a weapon, piece of armour, skill or pet. Below the picture it shows how many copies the player has, and how many the next
// level takes.
class CopiesCard : public engine::Component {
public:
    void Show(const CollectibleState& state, const engine::Sprite* icon, bool isEquipped);
    void ShowPicture(RarityEnum rarity, const engine::Sprite* icon);  // shows only picture and frame, without the player's level and copies
    void SetOwned(bool isOwned);                                      // shows a lock and a frame in missingColor unless the thing is owned
    void ShowQuickButtons(bool canEquip, bool canUnEquip);            // does nothing on cards without these buttons
    void CelebrateLevel();                                            // celebrates a new level: the card grows for a moment and sparkles
    void SetLevelColor(int levelCompare, const engine::Color& color);  // colours the level if it is below levelCompare; white otherwise

    engine::Color missingColor;  // the frame's colour for a thing that is not owned
    Ref<CollectibleCard> card;
    Ref<ProcessLevelItemUI> processLevel;  // how much of the next level's price the player has
    Ref<Button> quickEquipBtn, quickUnEquipBtn;
    Ref<engine::Particles> cheers;  // played when the thing's level has risen
    DESCRIBE(CopiesCard, missingColor, card, processLevel, (quickEquipBtn, Optional), (quickUnEquipBtn, Optional), cheers)

protected:
    void Created() override { _scale = Owner().Scale(); }

private:
    int _level = 0;
    engine::Vec2 _scale{1, 1};  // of the card at rest: some pages show it larger
};

// Shows the level of a thing on its page, and the copies owned and needed for the next level.
void ShowLevel(ProcessLevelDetailUI& process, const CollectibleState& state);
