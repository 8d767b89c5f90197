#pragma once
#include "heroes/collectible/socketed_views.h"

// A skill's lever with its card. Also used where other pages show a skill.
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
    void ShowSeated(SeatUI& seat, int skillId) override;
    void ShowPicked(SocketBoard& board, int skillId) override;
};

// The page of one skill: what it does, and how long it rests then.
class ModalSkillDetail : public ModalSocketedDetail {
public:
    Ref<Text> _descriptionTxt, _countDownTxt;
    DESCRIBE(ModalSkillDetail, _descriptionTxt, _countDownTxt)

protected:
    const SocketedLook& Look() const override;
    void ShowMore(const Content& content) override;
};
