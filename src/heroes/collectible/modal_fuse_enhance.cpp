#include "heroes/collectible/modal_fuse_enhance.h"

#include "foundation/localize_service.h"

using engine::ScaleTo, engine::Unscaled;

void UIFuseEnhanceItem::ShowLevels(const EnhanceMessage& message) {
    InitData(message.EnhancedItem);
    if (valueTxt) valueTxt->Set("");
    beforeLevelTxt->Set(std::to_string(message.LevelBefore));
    afterLevelTxt->Set(std::to_string(message.LevelAfter));
}

void ModalFuseEnhance::Created() {
    okBtn->onClick = [this] { OnClickOk(); };
    _rows.SetTemplate(*enhanceItemSample);
}

Task<> ModalFuseEnhance::Initialize(Args args) {
    ShowFusedItems(args.Or(0, std::vector<ResourceItem>()));
    _haveEnhance = args.Or(1, false);
    if (_haveEnhance) _enhanceMessage = args.Or(2, std::vector<EnhanceMessage>());
    return {};
}

void ModalFuseEnhance::DidPushEnter(Args) {
    baseFuseScroll->SetNormalized({0, 1});
    fuseScroll->SetNormalized({0, 1});
}

void ModalFuseEnhance::ShowFusedItems(const std::vector<ResourceItem>& fused) {
    enhanceObject->SetActive(false);
    fuseObject->SetActive(true);
    fuseShowFusedItems->InitData(fused, true);
    std::vector<ResourceItem> base = fused;
    for (ResourceItem& item : base) --item.ResourceId;
    fuseShowBaseItems->InitData(base, true);
    for (size_t i = 0; i < base.size(); ++i) fuseShowBaseItems->Items()[i]->valueTxt->Set(LocalizeService::GetLocalizedString("max"));
}

void ModalFuseEnhance::OnClickOk() {
    if (!_haveEnhance || enhanceObject->ActiveSelf()) return UIService::CloseModal(Owner());
    if (!_isShowingEnhancedItems) ShowEnhancedItems();  // ignores a second tap while the pages change
}

void ModalFuseEnhance::ShowEnhancedItems() {
    _isShowingEnhancedItems = true;
    for (const EnhanceMessage& message : _enhanceMessage) _rows.Next().ShowLevels(message);
    ScaleTo(*fuseObject, {0, 0}, Unscaled{seconds}).Then([this] {
        fuseObject->SetActive(false);
        enhanceObject->SetScale(0);
        enhanceObject->SetActive(true);
        ScaleTo(*enhanceObject, {1, 1}, Unscaled{seconds}).Then([this] { enhanceScroll->SetNormalized({0, 1}); });
    });
}
