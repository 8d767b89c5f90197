#pragma once
#include "economy/pet_type.h"
#include "heroes/collectible/socketed_views.h"

// The card of a pet, in the list of all pets and on other pages.
class PetElement : public SocketedElement {
public:
    DESCRIBE(PetElement)

protected:
    const SocketedLook& Look() const override;
};

// The page of the pets: the equipped ones as living figures in their sockets, and the cards of all.
class SheetPetUI : public SocketedSheet {
public:
    DESCRIBE(SheetPetUI)

protected:
    const SocketedLook& Look() const override;
    void ShowInSeat(SeatUI& seat, int petId) override;
    void ShowOnBoard(SocketBoard& board, int petId) override;
};

// The name of a kind of pets.
class PetTypeUI : public engine::Component {
public:
    Ref<Text> _petTypeName;
    DESCRIBE(PetTypeUI, _petTypeName)
    void SetType(PetType type);  // none hides it
};

class ModalPetDetail : public ModalSocketedDetail {
public:
    Ref<engine::PuppetView> figure;
    Ref<Text> _attackStatTxt, _attackSpeedStatTxt;
    std::vector<Ref<PetTypeUI>> _petTypeUIs;  // one for each kind that the pet belongs to; the others are hidden
    DESCRIBE(ModalPetDetail, figure, _attackStatTxt, _attackSpeedStatTxt, _petTypeUIs)

protected:
    const SocketedLook& Look() const override;
    void ShowTypeSpecificDetails(const Content& content) override;
};
