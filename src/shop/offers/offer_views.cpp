#include "shop/offers/offer_views.h"

#include "analytics/trackers.h"
#include "economy/resource_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/roster/hero_modals.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"
#include "uikit/modal_select_customize_reward.h"

extern const ModalType modal_swap_hero, modal_select_customize_reward;

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }
static SegmentService& Combos() { return PlayerService::Of<SegmentService>(); }

// ---------------------------------------------------------------- packs of a season, and parcels

void ActivityBundleSuggest::Created() {
    closeBtn->onClick = [this] { OnClickClose(); };
    _packs.SetTemplate(*packElement);
}

Task<> ActivityBundleSuggest::Initialize(Args args) {
    _packs.Clear();
    for (const PlayerShop* pack : Packs().GetShopBundlePacks()) {
        if (std::ranges::find(packTypes, pack->PackData.packType) == packTypes.end() || !Packs().CanBuy(ShopGroup::bundle, *pack)) continue;
        ShopPackElement& card = _packs.Next();
        card.InitData(*pack);
        card.SetOnDisable([this] { OnPackEndTime(); });
        if (args.Or(0, false)) FirebaseButtonClickTracker::LogMainBtn(pack->PackData.gameProductId);
    }
    return {};
}

void ActivityBundleSuggest::OnPackEndTime() {
    if (std::ranges::none_of(_packs, [](const auto& card) { return card->Owner().ActiveSelf(); })) OnClickClose();
}

void ActivityBundleSuggest::OnClickClose() {
    UIService::CloseActivityAsync(Key(), false);
    Pub(this, MessageId::close_activity);
}

// ---------------------------------------------------------------- a line of a combo

void SegmentRewardUI::Show(const ::ResourceItem& item) {
    const bool isOpen = item.ResourceType == ResourceType::customize_reward;
    customizeHolder->SetActive(isOpen);
    rewardHolder->SetActive(!isOpen);
    swapHeroBtn->Owner().SetActive(item.ResourceType == ResourceType::hero && Packs().GetPoolHeroInHeroPack().size() > 1);
    if (isOpen) benefitTxt->Set({});
    else InitData(item, true);
}

// The colour of the title above a combo's part.
static engine::Color TitleColor(SegmentChildPackType type) {
    using enum SegmentChildPackType;
    static const std::map<SegmentChildPackType, uint32_t> colors = {{EliteDungeon, 0xd72142}, {Adventure, 0xf66f00}, {RemoveAd, 0x1f85dc},
        {AutoBlessing, 0x64bb1f}, {Membership, 0xdfbf50}, {PremiumPass, 0xd63764}, {HeroPack, 0x42bdb9}, {Ascension, 0x894dbc}};
    const auto color = colors.find(type);
    return color == colors.end() ? engine::Color() : engine::Color::FromHex(color->second);
}

void SegmentChildPackUI::Created() {
    _segmentRewards.SetTemplate(*reward);
    _usualSize = Owner().SizeDelta();
    _usualPlace = lines->Position();
}

// Makes the part higher, so that there is room for the texts below its rewards.
void SegmentChildPackUI::MakeRoom(float height) {
    Owner().SetSizeDelta({_usualSize.x, _usualSize.y + height});
    lines->JumpTo({_usualPlace.x, _usualPlace.y + height / 2});
}

void SegmentChildPackUI::InitData(const ComboSegmentPackCsv& combo, SegmentChildPackType type) {
    titleText->Set(Localized(Combos().GetChildPack(type).childPackName));
    titleImage->Owner().SetActive(combo.packType == PackType::segment_combo);
    titleImage->color = TitleColor(type);
    const bool isPass = type == SegmentChildPackType::PremiumPass;
    battlePassDescription->SetActive(isPass);
    _segmentRewards.Clear();
    MakeRoom(0);
    if (isPass) return;
    const std::vector<ResourceItem> lines = Combos().GetRewards(combo.productId, type);
    for (int index = 0; index < static_cast<int>(lines.size()); ++index) {
        SegmentRewardUI& cell = _segmentRewards.Next();
        const ResourceItemCsv2& row = Combos().GetChildPack(type).rewards[static_cast<size_t>(index)];
        cell.Show(lines[static_cast<size_t>(index)]);
        cell.SetPreview(row.resourceType != ResourceType::customize_reward);
        cell.SetOnClick(row.resourceType == ResourceType::customize_reward
                            ? Action([id = combo.productId, type, index] { Choose(id, type, index); })
                            : Action());
        cell.swapHeroBtn->onClick = [id = combo.productId, type, index] {
            const auto take = [id, type, index](int heroId) {
                Combos().ReplaceReward(id, type, index, {ResourceType::hero, heroId, 1});
                Packs().SelectHeroInHeroPack(heroId);
                Pub(nullptr, MessageId::customize_reward_selected);
            };
            UIService::OpenModal(modal_swap_hero,
                {ModalSwapHeroData{Packs().GetSelectedHeroInHeroPack(), Packs().GetPoolHeroInHeroPack(), take, UiConstant::ModalPreview}},
                {.modalLayer = UiConstant::ModalPreview});
        };
    }
    if (std::ranges::any_of(_segmentRewards, [](const auto& cell) { return !cell->benefitTxt->Get().empty(); })) MakeRoom(roomForWords);
}

void SegmentChildPackUI::Choose(const std::string& productId, SegmentChildPackType type, int index) {
    const auto take = [productId, type, index](const ResourceItem& item) {
        Combos().ReplaceReward(productId, type, index, item);
        Pub(nullptr, MessageId::customize_reward_selected);
    };
    UIService::OpenModal(modal_select_customize_reward, {SelectRewardData{Combos().GetCustomizeRewards(productId, type, index), take}},
        {.modalLayer = UiConstant::ModalPreview});
}

// ---------------------------------------------------------------- a combo

void ShopBundleSegmentPack::InitData(const ComboSegmentPackCsv& combo) {
    _data = &combo;
    titleTxt->Set(Localized(combo.productId));
    Get<Image>()->SetSprite("combo/" + (combo.backgroundPath.empty() ? combo.productId : combo.backgroundPath));
    oldPrice->Set(IAPHelper::GetPrice(combo.originProductId));
    purchaseBtn->SetButtonName(IAPHelper::GetPrice(combo.saleProductId));
    purchaseBtn->onClick = [this] { OnClickedPurchase(); };
    _childPacks.Clear();
    for (const SegmentChildPackType type : combo.childPackTypes) _childPacks.Next().InitData(combo, type);
}

// Buys the combo. While the player has not chosen all its rewards yet, lets him choose the next one instead.
void ShopBundleSegmentPack::OnClickedPurchase() {
    if (const auto open = Combos().FindUnchosenReward(*_data)) return SegmentChildPackUI::Choose(_data->productId, open->type, open->index);
    Combos().Buy(*_data, titleTxt->Get()).Forget();
}

void ActivitySegmentSuggest::Created() {
    closeBtn->onClick = [this] { UIService::CloseActivityAsync(Key(), false); };
    _packs.SetTemplate(*pack);
    for (const MessageId id : {MessageId::segment_change_pack, MessageId::customize_reward_selected})
        Sub(this, id, [this](const Message&) { ReloadData(); });
}

Task<> ActivitySegmentSuggest::Initialize(Args args) {
    Combos().InitRewards();
    _offered = Combos().GetPacks();
    ReloadData();
    if (args.Or(0, false))
        for (const ComboSegmentPackCsv* combo : _offered) FirebaseButtonClickTracker::LogMainBtn(combo->productId);
    return {};
}

void ActivitySegmentSuggest::ReloadData() {
    _packs.Clear();
    std::erase_if(_offered, [](const ComboSegmentPackCsv* combo) { return !Combos().IsOffered(*combo); });
    for (const ComboSegmentPackCsv* combo : _offered) _packs.Next().InitData(*combo);
    if (_packs.size() == 0) UIService::CloseActivityAsync(Key(), false);
}

void ActivitySegmentSuggest::LateFrame(float) {
    list->SetSize({list->Size().x, std::min(_content->Size().y, GetGame().GetOptions().screen.y - edges)});
}

// ---------------------------------------------------------------- the surprise gift

void UISurpriseGiftBtn::Created() {
    iconBtn->onClick = [] { UIService::OpenActivity(ActivityType::activity_surprise_gift_suggest, {true}); };
    for (const MessageId id : {MessageId::active_surprise_pack, MessageId::on_purchased_surprise_gift, MessageId::end_surprise_gift,
             MessageId::campaign_stage_change, MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { LoadData(); });
}

void UISurpriseGiftBtn::LoadData() {
    const std::optional<double> left = FeatureGate::IsOpen(FeatureType::shop) ? Asked().surpriseGiftSeconds() : std::nullopt;
    iconBtn->Owner().SetActive(left.has_value());
    timeRemainUi->Owner().SetActive(left.has_value());
    if (left) timeRemainUi->SetData(Duration::FromSeconds(*left), [this] { LoadData(); });
}
