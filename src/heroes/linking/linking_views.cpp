#include "heroes/linking/linking_views.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/ui/helpers.h"
#include "heroes/collectible/copies_message.h"

// The service for the item sets.
static ItemLinkingService& Sets() { return PlayerService::Of<ItemLinkingService>(); }

// ---------------------------------------------------------------- one thing

void LinkingItemViewUI::SetData(int id, ResourceType resourceType, int levelItem, int levelLinking) {
    _icon->SetSprite(LoadSpriteService::LoadIcon(resourceType, id));
    _icon->Owner().greyed = levelItem == 0;
    _rarity->SetSprite(LoadSpriteService::LoadHolderRaritySprite(RarityService::GetRarity(resourceType, id)));
    _levelTxt->Set(LocalizeService::GetLocalizedString("lv_x", {fmt::format("{}/{}", levelItem, levelLinking)}));
    _coverObj->SetActive(levelItem < levelLinking);
}

// ---------------------------------------------------------------- one set

void LinkingRowItemViewUI::Created() {
    _itemViews.SetTemplate(*_item);
    _enhanceBtn->onClick = [this] {
        if (const auto enhance = _onClickEnhance) enhance(_id);
    };
}

void LinkingRowItemViewUI::SetData(ItemLinkingType type, int linkingId, std::function<void(int)> onClickEnhance) {
    _itemLinkingType = type;
    _id = linkingId;
    _onClickEnhance = std::move(onClickEnhance);
    ShowData();
}

bool LinkingRowItemViewUI::CanEnhance() const { return Sets().CanEnhance(_itemLinkingType, _id); }

void LinkingRowItemViewUI::ShowData() {
    const auto* set = Sets().GetSets(_itemLinkingType).Find(_id);
    if (!set) return;
    const int level = Sets().GetLinkingLevel(_itemLinkingType, _id), next = Sets().GetLinkingNextLevel(_itemLinkingType, _id);
    _name->Set(LocalizeService::GetLocalizedString(fmt::format("collection_{}_{}_name", EnumName(_itemLinkingType), _id)) + " " +
               LocalizeService::GetLocalizedString("lv_x", {level}));
    _buffEffect->Set(set->GetEffectStatData(level).GetDescription());
    _sealObj->SetActive(level > 0);
    _sealTxt->Set(std::to_string(level));
    _coverObj->SetActive(level <= 0 && !CanEnhance());
    _enhanceBtn->SetInteractable(CanEnhance());
    _enhanceBtn->Owner().SetActive(level < CollectibleConstant::MAX_LEVEL);
    _maxObj->SetActive(level >= CollectibleConstant::MAX_LEVEL);

    constexpr ResourceType kinds[] = {ResourceType::gear_weapon, ResourceType::pet, ResourceType::skill};
    _itemViews.Clear();
    for (const int id : set->itemId)
        _itemViews.Next().SetData(id, kinds[static_cast<size_t>(_itemLinkingType)], Sets().GetLinkingItemLevel(_itemLinkingType, id), next);
}

// Plays the animation and the sounds of the seal, after the set has gained a level.
void LinkingRowItemViewUI::PlaySealAnimation() {
    engine::StopTweens(*_sealObj);
    _sealObj->SetScale(2.4f);
    engine::ScaleTo(*_sealObj, {1, 1}, engine::Unscaled{0.2}, {.ease = engine::EaseType::CubicEaseIn}).Then([seal = _sealObj] {
        Sound::PlayUISound(AudioClipName::stamp);
        engine::Punch(*seal, {0.18f, -0.14f}, engine::Unscaled{0.3});
    });
    Sound::PlayUISound(AudioClipName::grade_up);
}

// ---------------------------------------------------------------- one page

void SheetLinkingUI::Created() {
    _rows.SetTemplate(*_row);
    Sub(this, CopiesMessage::Earned, [this](const Message&) { ReloadData(); });
    handTutorial->Hide();
}

Task<> SheetLinkingUI::Initialize(Args) {
    for (const auto& [id, set] : Sets().GetSets(itemLinkingType))
        _rows.Next().SetData(itemLinkingType, id, [this](int linkingId) { OnClickedEnhance(linkingId); });
    return {};
}

Task<> SheetLinkingUI::WillEnter(Args) {
    ReloadData();
    return {};
}

void SheetLinkingUI::ReloadData() {
    for (const auto& row : _rows) row->ShowData();
}

void SheetLinkingUI::OnClickedEnhance(int linkingId) {
    if (!Sets().EnhanceLinkingByTab(itemLinkingType, linkingId)) return;
    ReloadData();
    for (const auto& row : _rows)
        if (row->Id() == linkingId) row->PlaySealAnimation();
    ScrollToEnhanceableSetAfterDelay().Forget();
}

// Waits 0.6 s, so that the seal's animation on the enhanced set is seen, then scrolls to the first set that can be enhanced now.
Task<> SheetLinkingUI::ScrollToEnhanceableSetAfterDelay() {
    engine::Life& life = _scrolling.Restart();
    co_await engine::Delay(engine::Unscaled{0.6}, life);
    ScrollToItemCanEnhance(scrollSeconds);
}

LinkingRowItemViewUI* SheetLinkingUI::FindRowToEnhance() const {
    for (const auto& row : _rows)
        if (row->CanEnhance()) return row.Get();
    return nullptr;
}

void SheetLinkingUI::ScrollToItemCanEnhance(float seconds) {
    const LinkingRowItemViewUI* target = FindRowToEnhance();
    if (!target && _rows.size() > 0) target = _rows.begin()->Get();
    if (target) ScrollRectService::BringIntoView(*_scrollRect, target->Owner(), seconds);
}

void SheetLinkingUI::ShowTutorialHand() {
    if (const LinkingRowItemViewUI* row = FindRowToEnhance())
        handTutorial->PointAt(row->_enhanceBtn->Owner(), TutorialHandDirection::left_up);
}
