#include "shop/packs/shop_sheets.h"

#include <algorithm>

#include "foundation/utility_game.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

// ---------------------------------------------------------------- a page

void SheetShopPage::Created() {
    for (const MessageId id : {MessageId::new_day, MessageId::select_snapshot_finish, MessageId::shop_special_purchase_success,
             MessageId::shop_bundle_purchase_success})
        Sub(this, id, [this](const Message&) {
            if (Owner().IsActive()) LoadPacks();
        });
}

Task<> SheetShopPage::WillEnter(Args args) {
    Packs().CheckNewDay();
    LoadPacks();
    if (const int* packId = args.Get<int>(0)) ScrollToPack(*packId).Forget();
    return {};
}

Task<> SheetShopPage::ScrollToPack(int packId) {
    co_await engine::Delay(engine::Scaled{0.5}, *this);
    if (const ShopPackElement* card = FindCard(packId)) UtilityGame::ScrollToCenter(*scrollRect, card->Owner());
}

static ShopPackElement* Find(const ReusedItems<ShopPackElement>& cards, int packId) {
    for (const auto& card : cards)
        if (card->PackId() == packId && card->Owner().IsActive()) return card;
    return nullptr;
}

// ---------------------------------------------------------------- packs one below the other

// The place of a pack on its page, by its type. Types that are not listed are placed like `none`.
static int GetPositionOnPage(ShopGroup group, PackType type) {
    static constexpr std::array kBundles = {PackType::valentine, PackType::christmas, PackType::black_friday, PackType::halloween,
        PackType::honey_moon, PackType::mid_autumn, PackType::woman_day, PackType::easter, PackType::may_day, PackType::children_day,
        PackType::hero, PackType::none, PackType::surprise_gift_1, PackType::surprise_gift_2, PackType::surprise_gift_3};
    static constexpr std::array kSpecials = {PackType::membership, PackType::none, PackType::mine, PackType::world_land, PackType::zodiac,
        PackType::event_angry_giant, PackType::remove_ad};
    const std::span<const PackType> order =
        group == ShopGroup::special ? std::span<const PackType>(kSpecials) : std::span<const PackType>(kBundles);
    const auto place = std::ranges::find(order, type);
    return static_cast<int>((place == order.end() ? std::ranges::find(order, PackType::none) : place) - order.begin());
}

void SheetShopPacks::Created() {
    SheetShopPage::Created();
    _packs.SetTemplate(*packElement);
}

void SheetShopPacks::LoadPacks() {
    const ShopGroup group = packElement->group;
    std::vector<const PlayerShop*> packs = Packs().GetPacks(group);
    std::erase_if(packs, [group](const PlayerShop* pack) { return !Packs().IsForSale(group, *pack); });
    std::ranges::stable_sort(
        packs, {}, [group](const PlayerShop* pack) { return std::pair(GetPositionOnPage(group, pack->PackData.packType), pack->PackId); });
    _packs.Clear();
    for (const PlayerShop* pack : packs) _packs.Next().InitData(*pack);
    emptyObj->SetActive(packs.empty());
}

ShopPackElement* SheetShopPacks::FindCard(int packId) { return Find(_packs, packId); }

// ---------------------------------------------------------------- packs side by side

void ShopPackBlock::LoadPacks() {
    const ShopGroup group = _packElement->group;
    if (_timeRemainUI)
        _timeRemainUI->SetData(
            resetType == ShopResetType::daily ? Packs().GetRemainTimeToDailyRefresh() : Packs().GetRemainTimeToWeeklyRefresh(), {}, true);
    std::vector<const PlayerShop*> packs = Packs().GetPacks(group);
    std::erase_if(packs, [&](const PlayerShop* pack) {
        return !Packs().IsForSale(group, *pack) || (group == ShopGroup::limited && pack->PackData.resetType != resetType);
    });
    std::ranges::sort(packs, {}, &PlayerShop::PackId);
    _packs.Clear();
    for (const PlayerShop* pack : packs) _packs.Next().InitData(*pack);
}

ShopPackElement* ShopPackBlock::FindCard(int packId) { return Find(_packs, packId); }

void SheetShopLimited::LoadPacks() {
    for (const auto& block : {daily, weekly, gems}) block->LoadPacks();
}

ShopPackElement* SheetShopLimited::FindCard(int packId) {
    ShopPackElement* card = daily->FindCard(packId);
    return card ? card : weekly->FindCard(packId);
}
