#include "uikit/popups.h"

#include <algorithm>

#include "engine/format.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"

extern const ModalType modal_sweep_confirm;

// ---------------------------------------------------------------- yes or no

Task<> ModalPopUpConfirm::Initialize(Args args) {
    _onClickYes = _onClickNo = false;
    if (const auto* given = args.Get<ModalConfirmData>(0)) {
        data = *given;
        SetData();
    }
    return {};
}

void ModalPopUpConfirm::SetData() {
    _title->Set(data.title);
    _content->Set(data.content);
    _textYes->Set(data.textYes);
    _textNo->Set(data.textNo);
    _buttonYes->onClick = [this] { OnClickYes(); };
    _buttonNo->onClick = [this] { OnClickNo(); };
    _buttonNo->Owner().SetActive(data.haveNoButton);
    // The "yes" button is the last one, or with reverseButton the first.
    Object& yes = _buttonYes->Owner();
    yes.SetSiblingIndex(data.reverseButton ? 0 : INT32_MAX);
}

void ModalPopUpConfirm::OnClickYes() {
    _onClickYes = true;
    UIService::CloseModal(Owner(), true);
}

void ModalPopUpConfirm::OnClickNo() {
    _onClickNo = true;
    UIService::CloseModal(Owner(), true);
}

void ModalPopUpConfirm::DidPopExit(Args) {
    if (data.callsNoOnlyByButton && !_onClickYes && !_onClickNo) return;
    const Action answer = _onClickYes ? data.onYesClick : data.onNoClick;
    if (answer) answer();
}

// ---------------------------------------------------------------- how many runs

void ItemViewUI::SetData(const ResourceItem& resourceItem) {
    icon->SetSprite(LoadSpriteService::LoadIcon(resourceItem.ResourceType, resourceItem.ResourceId));
    quantityTxt->Set("x" + std::to_string(resourceItem.ResourceBigNumber.GetValueInInteger()));
}

void ItemViewUI::SetData(int quantity, bool active) {
    Owner().SetActive(active);
    quantityTxt->Set("x" + std::to_string(quantity));
}

Task<> ModalSweepConfirm::Initialize(Args args) {
    _confirmData = args.Or(0, SweepConfirmData());
    _maxNumberCanUse = _confirmData.resourceItem.ResourceBigNumber.GetValueInInteger() + _confirmData.sweepAdQuantity;
    titleTxt->Set(_confirmData.title);
    descriptionTxt->Set(_confirmData.description);
    sweepBtnName->Set(_confirmData.sweepButtonName);
    mainItemView->SetData(_confirmData.resourceItem);
    adItemView->SetData(_confirmData.sweepAdQuantity, _confirmData.sweepAdQuantity > 0);
    addBtn->onClick = [this] { SetNumberUse(_numberUse + 1); };
    subBtn->onClick = [this] { SetNumberUse(_numberUse - 1); };
    minBtn->onClick = [this] { SetNumberUse(0); };
    maxBtn->onClick = [this] { SetNumberUse(_maxNumberCanUse); };
    sweepBtn->onClick = [this] {
        _onClickedSweep = true;
        UIService::CloseModal(Owner(), true);
    };
    SetNumberUse(_maxNumberCanUse);
    return {};
}

void ModalSweepConfirm::SetNumberUse(int number) {
    _numberUse = std::clamp(number, 0, _maxNumberCanUse);
    numberUseTxt->Set(engine::Format("{0}/{1}", {_numberUse, _maxNumberCanUse}));
    sweepBtn->SetInteractable(_numberUse > 0);
}

void ModalSweepConfirm::DidPopExit(Args) {
    const auto sweep = _confirmData.onSweep;
    if (_onClickedSweep && _numberUse > 0 && sweep) sweep(_numberUse);
}

Task<> ModalSweepConfirm::Open(std::function<void(int)> onSweep, const ResourceItem& resourceItem, int sweepAdQuantity, std::string title,
    std::string description, std::string sweepButtonName) {
    ModalOptions options;
    options.options.resourcePath = EnumName(modal_sweep_confirm);
    options.closeWhenClickOnBackdrop = true;
    auto* container = ModalContainer::Find(UiConstant::Modals);
    if (!container) return {};
    return container->PushAsync(options, {SweepConfirmData{std::move(title), std::move(description), std::move(sweepButtonName),
                                             resourceItem, sweepAdQuantity, std::move(onSweep)}});
}

// ---------------------------------------------------------------- the privacy policy

Task<> ModalPolicy::Initialize(Args args) {
    const Action callback = args.Or(0, Action());
    slider->onChange = [this](float value) { ageTxt->Set(std::to_string(static_cast<int>(value))); };
    slider->Set(18, false);
    ageTxt->Set("18");
    const std::string name = LocalizeService::GetLocalizedString("privacy_policy_name");
    policyTxt->InitData({0, LocalizeService::GetLocalizedString("privacy_policy_format", {name}), {{name, 0}}}, {});
    acceptBtn->onClick = [this, callback] {
        const Ref<ModalPolicy> self = this;
        if (callback) callback();
        if (self) UIService::CloseModal(Owner(), true);
    };
    return {};
}
