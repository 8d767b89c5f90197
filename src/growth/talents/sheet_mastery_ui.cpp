#include "growth/talents/sheet_mastery_ui.h"

#include "economy/money_service.h"
#include "foundation/localize_service.h"
#include "heroes/hero_service.h"

void PointBoard::InitData(PointTree& tree, BoardMessages words) {
    _tree = &tree;
    _resetQuestionKey = words.question;
    resetBtn->onClick = [this] { OnClickReset(); };
    cheatPointsBtn->onClick = [this] { _tree->Earn(100), ReloadData(); };
    onReload = [this] {
        masterPointTxt->Set(std::to_string(_tree->Points()));
        resetBtn->SetInteractable(_tree->CanReset());
    };
    TalentBoard::InitData(tree, words.selected);
    Sub(this, words.learned, [this](const Message&) { ReloadData(); });
    // After a reset the selected node may be locked, so the first one that can be learned is selected.
    Sub(this, words.reset, [this](const Message&) { Open(); });
}

void PointBoard::OnClickReset() {
    if (!PlayerService::Of<MoneyService>().IsHaveEnoughMoney(MoneyType::gem, PointTree::RESET_COST))
        return UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::NOT_ENOUGH_RESOURCES));
    const auto reset = [tree = _tree] {
        if (const ResultCode result = tree->Reset(); !result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
    };
    UIService::OpenModalPopupConfirm(reset, LocalizeService::GetLocalizedString(_resetQuestionKey)).Forget();
}

void SheetMasteryUI::Created() {
    auto& service = PlayerService::Of<MasteryService>();
    masteryBoard->InitData(service.Mastery(),
        {MessageId::mastery_buff_learned, MessageId::mastery_reset_point, MessageId::mastery_buff_selected, "confirm_reset_mastery"});
    ascensionBoard->InitData(service.Ascension(), {MessageId::ascension_buff_learned, MessageId::ascension_reset_point,
                                                      MessageId::ascension_buff_selected, "confirm_reset_ascension"});
    masteryToggle->onChange = [this](bool isOn) { OnMasteryValueChange(isOn); };
    lockAscension->onClick = [] { UIService::ShowToastNotification(LocalizeService::GetLocalizedString("ascension_closed")); };
    Sub(this, MessageId::hero_enhance_level_success, [this](const Message&) { LoadAscension(); });
}

Task<> SheetMasteryUI::WillEnter(Args) {
    masteryToggle->Set(true, false);
    ascensionToggle->Set(false, false);
    OnMasteryValueChange(true);
    LoadAscension();
    return {};
}

void SheetMasteryUI::OnMasteryValueChange(bool isOn) {
    masteryBoard->Owner().SetActive(isOn);
    ascensionBoard->Owner().SetActive(!isOn);
    (isOn ? masteryBoard : ascensionBoard)->Open();
}

void SheetMasteryUI::LoadAscension() {
    const bool isOpen = PlayerService::Of<HeroService>().GetTotalAscensionPoint() > 0;
    ascensionToggle->interactable = isOpen;
    lockAscension->Owner().SetActive(!isOpen);
}
