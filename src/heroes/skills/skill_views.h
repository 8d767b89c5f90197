#pragma once
#include "heroes/collectible/socketed_views.h"

// The card of a skill, in the list of all skills and on other pages.
class SkillElement : public SocketedElement {
public:
    DESCRIBE(SkillElement)

protected:
    const SocketedLook& Look() const override;
};

// The page of the skills: the six sockets, and below them the cards of all.
class SheetSkillUI : public SocketedSheet {
public:
    DESCRIBE(SheetSkillUI)

protected:
    const SocketedLook& Look() const override;
    void ShowInSeat(SeatUI& seat, int skillId) override;  // shows the skill's icon in its socket
    // Shows the skill's card on the board where the player chooses a socket for it.
    void ShowOnBoard(SocketBoard& board, int skillId) override;
};

// The page of one skill: its description and its cooldown.
class ModalSkillDetail : public ModalSocketedDetail {
public:
    Ref<Text> _descriptionTxt, _countDownTxt;  // _countDownTxt: the seconds that the skill's cooldown takes
    DESCRIBE(ModalSkillDetail, _descriptionTxt, _countDownTxt)

protected:
    const SocketedLook& Look() const override;
    void ShowTypeSpecificDetails(const Content& content) override;
};
