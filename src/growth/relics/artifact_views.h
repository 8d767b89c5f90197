#pragma once
#include "growth/relics/artifact_service.h"
#include "growth/relics/curio_views.h"

// The bust of one god on the artifacts' page. It holds the god's equipped artifact, if there is one.
class ArtifactEquippedUI : public CurioPlaceUI {
public:
    ::ArtifactType artifactType = ::ArtifactType::hephaestus;
    Ref<Text> artifactNameTxt;
    DESCRIBE(ArtifactEquippedUI, artifactType, artifactNameTxt)
    int Kind() const override { return static_cast<int>(artifactType); }

protected:
    void Created() override;
    CurioCollection& Things() const override;
    bool IsOpen() const override;
    bool NeedsDot() const override;  // red dot: nothing is equipped here, though the player owns something that fits
    void Select() override;
};

// The page of the artifacts: for each of the twelve gods, the bust that holds the equipped artifact.
class ModalArtifactMain : public Modal {
public:
    Task<> Initialize(Args args) override;
    void ShowTutorialHandAtArtifact();  // points at the bust of the first unlocked god
    void HideTutorialHand() { handTutorial->Hide(); }

    Ref<BaseButtonUI> collectionBtn;
    Ref<Text> artifactDiscoveredTxt, totalOwnedEffectTxt;
    std::vector<Ref<ArtifactEquippedUI>> artifactEquipped;
    Ref<TutorialHand> handTutorial;
    DESCRIBE(ModalArtifactMain, collectionBtn, artifactDiscoveredTxt, totalOwnedEffectTxt, artifactEquipped, handTutorial)

protected:
    void Created() override;

private:
    void Refresh();
};

class ModalArtifactDetail : public ModalCurioDetail {
public:
    Task<> Initialize(Args args) override;  // args: an ArtifactType
    void ShowTutorialBuyArtifact() { handTutorial->PointAt(buyBtn->Owner(), TutorialHandDirection::left_up); }
    void HideTutorial() { handTutorial->Hide(); }
    Ref<SpentButtonUI> buyBtn;
    DESCRIBE(ModalArtifactDetail, buyBtn)

protected:
    void Created() override;
    CurioCollection& Things() const override;
    void ShowMissing(bool isMissing) override;
};

class ModalArtifactCollectionUI : public ModalCurioCollection {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalArtifactCollectionUI)
};
