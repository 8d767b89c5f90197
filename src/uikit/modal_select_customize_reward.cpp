#include "uikit/modal_select_customize_reward.h"

#include <algorithm>

#include "engine/templates.h"
#include "foundation/localize_service.h"

void ContentByResource::SetTitle(ResourceType kind) {
    title->Set(LocalizeService::GetLocalizedString("resource_type_" + std::string(EnumName(kind))));
}

void ContentByResource::RebuildUI() {
    container->Arrange();
    if (auto* block = Owner().Get<engine::Layout>()) block->Arrange();
}

void CustomizeRewardSelectItem::SetOnSelectedReward(std::function<void(CustomizeRewardSelectItem&)> onSelect) {
    _onSelectAction = std::move(onSelect);
    itemReward->SetOnClick([this] { OnClickSelect(); });
}

void CustomizeRewardSelectItem::OnClickSelect() {
    if (_onSelectAction) _onSelectAction(*this);
}

void CustomizeRewardSelectItem::LoadSelected(bool isSelected) { selectedObj->SetActive(isSelected); }

void ModalSelectCustomizeReward::Created() {
    confirmBtn->onClick = [this] { OnClickConfirm(); };
    rewardItem->Owner().SetActive(false);
    contentByResource->Owner().SetActive(false);
}

Task<> ModalSelectCustomizeReward::Initialize(Args args) {
    if (const auto* data = args.Get<SelectRewardData>(0)) {
        _onSelected = data->onSelected;
        LoadItems(data->poolResource);
    }
    confirmBtn->SetInteractable(false);
    return {};
}

// Shows the rewards in blocks, one for each kind of reward, in the order in which the kinds first occur in `rewards`.
void ModalSelectCustomizeReward::LoadItems(const std::vector<ResourceItem>& rewards) {
    engine::Templates& templates = GetGame().GetTemplates();
    std::vector<std::pair<ResourceType, Ref<ContentByResource>>> blocks;
    for (const ResourceItem& reward : rewards) {
        auto block = std::ranges::find(blocks, reward.ResourceType, [](const auto& b) { return b.first; });
        if (block == blocks.end()) {
            Object* made = templates.Copy(contentByResource->Owner(), &contentParent->Owner());
            block = blocks.insert(blocks.end(), {reward.ResourceType, made->Get<ContentByResource>()});
            block->second->SetTitle(reward.ResourceType);
        }
        auto* tile = templates.Copy(rewardItem->Owner(), &block->second->container->Owner())->Get<CustomizeRewardSelectItem>();
        tile->itemReward->InitData(reward, false, false, false, true);
        tile->LoadSelected(false);
        tile->SetOnSelectedReward([this](CustomizeRewardSelectItem& chosen) { OnSelectReward(chosen); });
        _items.emplace_back(tile);
    }
    for (const auto& [kind, block] : blocks) block->RebuildUI();
    contentParent->Arrange();
}

void ModalSelectCustomizeReward::OnSelectReward(CustomizeRewardSelectItem& chosen) {
    for (const auto& tile : _items) tile->LoadSelected(tile.Get() == &chosen);
    _selectedReward = chosen.ResourceItem();
    confirmBtn->SetInteractable(true);
}

// Gives the ticked reward once: a second tap, before the modal has closed, does nothing.
void ModalSelectCustomizeReward::OnClickConfirm() {
    if (!_selectedReward) return;
    const auto give = std::exchange(_onSelected, nullptr);
    if (!give) return;
    give(*_selectedReward);
    UIService::CloseModal(Owner());
}
