#include "heroes/skills/skill_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/utility_game.h"
#include "heroes/skills/skill_service.h"

extern const ModalType modal_skill_detail;

static SkillService& Skills() { return PlayerService::Of<SkillService>(); }

static const SocketedLook& SkillLook() {
    using enum MessageId;
    static const SocketedLook look{[]() -> SocketedCollection& { return Skills(); },
        [](int id) { return LoadSpriteService::LoadSkillIconSquare(id); }, "skill_name_", ResourceType::skill, modal_skill_detail,
        skill_selecting, skill_selecting_chosen, skill_selecting_cancel, {skill_equipped, skill_enhanced, skill_fused, skill_new_owned}};
    return look;
}
const SocketedLook& SkillElement::Look() const { return SkillLook(); }
const SocketedLook& SheetSkillUI::Look() const { return SkillLook(); }
const SocketedLook& ModalSkillDetail::Look() const { return SkillLook(); }

void SheetSkillUI::ShowInSeat(SeatUI& seat, int skillId) { seat.icon->SetSprite(LoadSpriteService::LoadSkillIconCircle(skillId)); }

void SheetSkillUI::ShowOnBoard(SocketBoard& board, int skillId) {
    board.card->Owner().SetActive(true);
    board.card->Show(Skills().GetState(skillId), LoadSpriteService::LoadSkillIconSquare(skillId), false);
}

void ModalSkillDetail::ShowTypeSpecificDetails(const Content& content) {
    _descriptionTxt->Set(Skills().GetSkillDescription(content.state.id));
    _countDownTxt->Set(UtilityGame::FormatSeconds(Skills().GetCooldownTime(content.state.id)) + "s");
}
