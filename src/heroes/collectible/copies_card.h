#pragma once
#include "engine/particles.h"
#include "heroes/collectible/collectible_card.h"
#include "heroes/collectible/collectible_ladder.h"
#include "uikit/progress.h"

// The card of something that rises with its copies: under the picture stands how many there are for the next level. Weapons, armour,
// skills and pets look like this; what they have in common is read from the ladder.
class CopiesCard : public engine::Component {
public:
    void Show(const CollectibleState& state, const engine::Sprite* icon, bool isEquipped);
    void ShowPicture(RarityEnum rarity, const engine::Sprite* icon);  // without the player's level and copies
    void SetOwned(bool isOwned);
    void ShowQuickButtons(bool canEquip, bool canUnEquip);             // on cards that have them
    void Cheer();                                                      // celebrates a new level: the card grows for a moment and sparkles
    void SetLevelColor(int levelCompare, const engine::Color& color);  // for one below that level; white otherwise

    engine::Color missingColor;  // of the frame of what is not owned
    Ref<CollectibleCard> card;
    Ref<ProcessLevelItemUI> processLevel;
    Ref<Button> quickEquipBtn, quickUnEquipBtn;
    Ref<engine::Particles> cheers;
    DESCRIBE(CopiesCard, missingColor, card, processLevel, (quickEquipBtn, Optional), (quickUnEquipBtn, Optional), cheers)

private:
    int _level = 0;
};

// The same on a page: the level, and how many copies there are for the next one.
void ShowLevel(ProcessLevelDetailUI& process, const CollectibleState& state);
