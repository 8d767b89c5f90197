#include "growth/relics/artifact_views.h"

#include "economy/money_service.h"
#include "foundation/localize_service.h"

extern const ModalType modal_artifact_detail, modal_artifact_collection;

static ArtifactService& Artifacts() { return PlayerService::Of<ArtifactService>(); }
// The god's name in the player's language.
static std::string NameOf(ArtifactType god) {
    return LocalizeService::GetLocalizedString(fmt::format("artifact_type_name_{}", EnumName(god)));
}

// ---------------------------------------------------------------- the page of all gods

void ArtifactEquippedUI::Created() {
    CurioPlaceUI::Created();
    artifactNameTxt->Set(NameOf(artifactType));
}

CurioCollection& ArtifactEquippedUI::Things() const { return Artifacts(); }
bool ArtifactEquippedUI::IsOpen() const { return Artifacts().IsArtifactTypeUnlocked(artifactType); }
bool ArtifactEquippedUI::NeedsDot() const {
    return IsOpen() && Artifacts().GetEquippedId(Kind()) == CurioCollection::NONE && Artifacts().HasAnyOfKind(Kind());
}
void ArtifactEquippedUI::Select() {
    if (IsOpen()) UIService::OpenModal(modal_artifact_detail, {artifactType});
    else UIService::ShowToastNotification(Artifacts().GetArtifactUnlockDescription(artifactType));
}

void ModalArtifactMain::Created() {
    collectionBtn->onClick = [] { UIService::OpenModal(modal_artifact_collection); };
    for (const MessageId message : {MessageId::artifact_equipped, MessageId::artifact_enhance_success, MessageId::artifact_unlock_new})
        Sub(this, message, [this](const Message&) { Refresh(); });
    handTutorial->Hide();
}

Task<> ModalArtifactMain::Initialize(Args) {
    Refresh();
    return {};
}

void ModalArtifactMain::Refresh() {
    const std::string total = Artifacts().GetTotalOwnedEffectByStats().GetStatDetailInTextWithColor();
    totalOwnedEffectTxt->Set(total.empty() ? "0" : total);
    artifactDiscoveredTxt->Set(Artifacts().GetDiscoveredText());
    for (const auto& place : artifactEquipped) place->Initialize();
}

void ModalArtifactMain::ShowTutorialHandAtArtifact() {
    const auto open =
        std::ranges::find_if(artifactEquipped, [](const auto& place) { return Artifacts().IsArtifactTypeUnlocked(place->artifactType); });
    if (open != artifactEquipped.end()) handTutorial->PointAt((*open)->Owner(), TutorialHandDirection::left_up);
}

// ---------------------------------------------------------------- the pages that it opens

void ModalArtifactDetail::Created() {
    ModalCurioDetail::Created();
    buyBtn->onClick = [this] {
        const ResultCode result = Artifacts().OnBuyArtifact(_selected);
        if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
        ShowSelectedCurio();
        RefreshItems();
    };
}

CurioCollection& ModalArtifactDetail::Things() const { return Artifacts(); }

Task<> ModalArtifactDetail::Initialize(Args args) {
    const auto god = args.Or(0, ArtifactType::hephaestus);
    ShowKind(static_cast<int>(god), NameOf(god));
    return {};
}

void ModalArtifactDetail::ShowMissing(bool isMissing) {
    const BigNumber price = Artifacts().ArtifactConfigData().GetArtifactBuyCost(_selected);
    buyBtn->Owner().SetActive(isMissing);
    buyBtn->SetData(price, true, !PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::soul, price));
}

Task<> ModalArtifactCollectionUI::Initialize(Args) {
    for (const auto& god : engine::EnumMembers<ArtifactType>())
        if (const auto type = static_cast<ArtifactType>(god.value); type != ArtifactType::none)
            _sections.Next().Initialize(Artifacts(), god.value, NameOf(type), true, {});
    return {};
}
