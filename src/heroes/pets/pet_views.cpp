#include "heroes/pets/pet_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "heroes/pets/pet_service.h"

extern const ModalType modal_pet_detail;

// What the pages that pets share with skills show for pets.
static const SocketedLook& PetLook() {
    using enum MessageId;
    static const SocketedLook look{[]() -> SocketedCollection& { return PlayerService::Of<PetService>(); },
        [](int id) { return LoadSpriteService::LoadPetIcon(id); }, "pet_name_", ResourceType::pet, modal_pet_detail, pet_selecting,
        pet_selecting_chosen, pet_selecting_cancel, {pet_equipped, pet_un_equipped, pet_enhanced, pet_fused, pet_new_owned}};
    return look;
}
const SocketedLook& PetElement::Look() const { return PetLook(); }
const SocketedLook& SheetPetUI::Look() const { return PetLook(); }
const SocketedLook& ModalPetDetail::Look() const { return PetLook(); }

static void ShowFigure(engine::PuppetView& figure, int petId) {
    figure.SetPuppet(fmt::format("spine_pet_{}", petId));
    if (!figure.Player().IsPlaying(0, "idle")) figure.Player().Play(0, "idle", true);
}

void SheetPetUI::ShowInSeat(SeatUI& seat, int petId) { ShowFigure(*seat.figure, petId); }
void SheetPetUI::ShowOnBoard(SocketBoard& board, int petId) { ShowFigure(*board.figure, petId); }

void PetTypeUI::SetType(PetType type) {
    Owner().SetActive(type != PetType::none);
    _petTypeName->Set(LocalizeService::GetLocalizedString(fmt::format("pet_type_name_{}", EnumName(type))));
}

void ModalPetDetail::ShowTypeSpecificDetails(const Content& content) {
    const PetService& pets = PlayerService::Of<PetService>();
    ShowFigure(*figure, content.state.id);
    const Stats stats = pets.GetPetDetailUIStat(content.state.id);
    _attackStatTxt->Set(stats.GetStat(StatType::attack).GetValueTextInNormal(false));
    _attackSpeedStatTxt->Set(stats.GetStat(StatType::attack_speed).GetValueTextInNormal(true));
    const std::vector<PetType> types = pets.GetPetType(content.state.id);
    for (size_t i = 0; i < _petTypeUIs.size(); ++i) _petTypeUIs[i]->SetType(i < types.size() ? types[i] : PetType::none);
}
