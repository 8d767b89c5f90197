#include "shop/offers/segment_service.h"

#include <algorithm>

#include "economy/resource_service.h"
#include "foundation/ui/ui_service.h"
#include "outside/outside.h"
#include "shop/membership/membership_service.h"
#include "shop/packs/shop_service.h"
#include "shop/passes/battle_pass_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"
#include "uikit/rewards_together.h"

static ShopService& Packs() { return PlayerService::Of<ShopService>(); }

const ComboSegmentPackCsv* SegmentConfigData::FindBySaleProductId(const std::string& saleProductId) const {
    const auto combo = std::ranges::find(combos, saleProductId, &ComboSegmentPackCsv::saleProductId);
    return combo == combos.end() ? nullptr : &*combo;
}

SegmentService::SegmentService() : PlayerServiceOf("player_segment") {}

// Does not load the player's record: GetRecord does that once there is something to offer.
void SegmentService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SegmentConfigData>();
    Listen(
        MessageId::new_day, [this](const Message&) { ReloadData().Forget(); }, MessagePriority::HIGHEST);
    SingleBehaviour::Of<TimeUpdateService>().RegisterUpdateRealTime(this);
}

void SegmentService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    _segmentPacks.clear();
    InitRewards();
    ReloadData().Forget();
}

void SegmentService::UpdateRealTime(float dt) {
    _countTime += dt;
    if (_countTime < TIME_SHOW_PACK) return;
    SingleBehaviour::Of<TimeUpdateService>().RemoveUpdateRealTime(this);
    Pub(this, MessageId::segment_show_pack);
}

// ---------------------------------------------------------------- what is offered

// Splits the ids of combos, which the player's document in the cloud has in one text with ", " between them.
static std::vector<std::string> SplitPacks(std::string_view text) {
    std::vector<std::string> packs;
    while (!text.empty()) {
        const size_t end = std::min(text.find(", "), text.size());
        packs.emplace_back(text.substr(0, end));
        text.remove_prefix(std::min(end + 2, text.size()));
    }
    return packs;
}

Task<> SegmentService::LoadPlayerSegment(std::string playerId) {
    _isLoadingData = true;
    _requestedPlayerId = playerId;
    const outside::CloudReply reply =
        co_await outside::Outside::Get().cloud->Read(SEGMENT_COLLECTION_NAME, playerId, engine::Game::Current().Forever());
    if (_requestedPlayerId != playerId) co_return;  // another player has signed in meanwhile
    _isLoadingData = false;
    if (reply.status == engine::ReadStatus::Failed) LogHelper::Log("[LOAD FROM Segmentation] ERROR: " + reply.error);
    _segmentPacks = SplitPacks(reply.document["recommend_package"].AsText());
    const auto tell = [&](const std::string& what) { LogHelper::LogError("[LOAD FROM Segmentation] ERROR: " + playerId + ": " + what); };
    if (reply.status == engine::ReadStatus::Found && _segmentPacks.empty()) tell("recommend_package names no combo");
    for (const std::string& id : _segmentPacks)
        if (!_config->segmentPacks.Contains(id)) tell("there is no combo \"" + id + "\"");
    Pub(this, MessageId::segment_change_pack);
}

std::vector<const ComboSegmentPackCsv*> SegmentService::GetPacks() {
    std::vector<const ComboSegmentPackCsv*> packs;
    for (const std::string& id : _segmentPacks) {
        const ComboSegmentPackCsv* combo = _config->segmentPacks.Find(id);
        if (combo && std::ranges::find(packs, combo) == packs.end() && IsOffered(*combo)) packs.push_back(combo);
    }
    return packs;
}

bool SegmentService::IsOffered(const ComboSegmentPackCsv& combo) {
    const auto& bought = GetRecord().PurchasedPackages;
    if (std::ranges::find(bought, combo.productId) != bought.end() || Singleton::Of<IAPService>().IsPurchasePending(combo.saleProductId))
        return false;
    return std::ranges::all_of(combo.childPackTypes, [this](SegmentChildPackType type) {
        const SegmentChildPackCsv* part = _config->childPacks.Find(type);
        return part && CanBuyPart(*part);
    });
}

bool SegmentService::CanBuyPart(const SegmentChildPackCsv& part) {
    if (part.childPackType == SegmentChildPackType::PremiumPass) {
        auto& pass = PlayerService::Of<BattlePassService>();
        return FeatureGate::IsOpen(FeatureType::battle_pass) && pass.PrepareToEnter().IsSuccess() && !pass.IsUnlockPremium() &&
               !pass.IsPurchaseOnItsWay();
    }
    if (part.IsProduct())
        return std::ranges::any_of(Packs().GetShopSpecialPacks(), [&](const PlayerShop* pack) {
            return pack->PackData.gameProductId == part.childPackProductId && Packs().CanBuy(ShopGroup::special, *pack);
        });
    return std::ranges::all_of(part.rewards, [&](const ResourceItemCsv2& reward) {
        if (reward.resourceType == ResourceType::customize_reward) return GetPool(reward.resourceId).size() >= part.rewards.size();
        return Packs().CanUse(reward) && (reward.resourceType != ResourceType::select_hero_in_shop || Packs().CanShowHeroPack());
    });
}

const SegmentChildPackCsv& SegmentService::GetChildPack(SegmentChildPackType type) const {
    static const SegmentChildPackCsv none;
    const SegmentChildPackCsv* part = _config->childPacks.Find(type);
    return part ? *part : none;
}

std::vector<std::string> SegmentService::GetCombosWith(const std::string& partProductId) const {
    std::vector<std::string> sales;
    for (const ComboSegmentPackCsv& combo : _config->combos)
        if (std::ranges::any_of(
                combo.childPackTypes, [&](SegmentChildPackType type) { return GetChildPack(type).childPackProductId == partProductId; }))
            sales.push_back(combo.saleProductId);
    return sales;
}

bool SegmentService::ShowsOfferToday() {
    if (!CanShowPack() || !TimeService::IsOnNewDay(GetRecord().TimeShown)) return false;
    GetRecord().TimeShown = TimeService::CurrentTime();
    SavePlayerCollection();
    return true;
}

// ---------------------------------------------------------------- what is in a combo

static auto FindChoice(auto& choices, const std::string& productId, SegmentChildPackType type, int index) {
    return std::ranges::find_if(
        choices, [&](const SegmentChoice& c) { return c.ProductId == productId && c.ChildPackType == type && c.Index == index; });
}

std::vector<ResourceItem> SegmentService::GetRewardLines(
    const std::string& productId, SegmentChildPackType type, const Choices& choices) const {
    std::vector<ResourceItem> lines = ToResourceItems(GetChildPack(type).rewards);
    for (size_t i = 0; i < lines.size(); ++i)
        if (const auto choice = FindChoice(choices, productId, type, static_cast<int>(i)); choice != choices.end()) lines[i] = choice->Item;
    return lines;
}

void SegmentService::ReplaceReward(const std::string& productId, SegmentChildPackType type, int index, const ResourceItem& item) {
    if (const auto choice = FindChoice(_choices, productId, type, index); choice != _choices.end()) choice->Item = item;
    else _choices.push_back({productId, type, index, item});
}

std::vector<ResourceItem> SegmentService::GetPool(int groupId) const {
    std::vector<ResourceItem> pool = ResourceService::GetCustomizeRewards(groupId);
    std::erase_if(pool, [](const ResourceItem& item) { return !Packs().CanUse({item.ResourceType, item.ResourceId, 1}); });
    return pool;
}

// The rewards from which the player can choose one for this line of the pack. Leaves out those that the pack already has.
std::vector<ResourceItem> SegmentService::GetCustomizeRewards(const std::string& productId, SegmentChildPackType type, int index) const {
    const std::vector<ResourceItemCsv2>& rows = GetChildPack(type).rewards;
    std::vector<ResourceItem> pool = GetPool(rows.at(static_cast<size_t>(index)).resourceId);
    const std::vector<ResourceItem> chosen = GetRewards(productId, type);
    std::erase_if(pool, [&](const ResourceItem& item) { return std::ranges::find(chosen, item) != chosen.end(); });
    return pool;
}

std::optional<SegmentService::RewardPosition> SegmentService::FindUnchosenReward(const ComboSegmentPackCsv& combo) const {
    for (const SegmentChildPackType type : combo.childPackTypes) {
        const std::vector<ResourceItem> lines = GetRewards(combo.productId, type);
        const auto open = std::ranges::find(lines, ResourceType::customize_reward, &ResourceItem::ResourceType);
        if (open != lines.end()) return RewardPosition{type, static_cast<int>(open - lines.begin())};
    }
    return std::nullopt;
}

// ---------------------------------------------------------------- buying a combo

engine::Value SegmentService::GetChosenRewards(const ComboSegmentPackCsv& combo) const {
    Choices chosen;
    for (const SegmentChildPackType type : combo.childPackTypes) {
        if (GetChildPack(type).IsProduct()) continue;
        const std::vector<ResourceItem> lines = GetRewards(combo.productId, type);
        for (size_t i = 0; i < lines.size(); ++i) chosen.push_back({combo.productId, type, static_cast<int>(i), lines[i]});
    }
    return engine::Value::Map{{"lines", engine::ToValue(chosen)}};
}

Task<> SegmentService::Buy(const ComboSegmentPackCsv& combo, std::string name) {
    co_await Singleton::Of<IAPService>().PurchasePack(combo.saleProductId, std::move(name), GetChosenRewards(combo));
    Pub(this, MessageId::segment_change_pack);  // a combo whose purchase is on its way is no longer offered
}

static bool CanGive(const std::string& gameProductId) {
    const IAPProductCsv* product =
        Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().TryGetProductData(gameProductId);
    return product && IAPConfirmService::CanGrant(product->gameProductType);
}

bool SegmentService::OnPurchaseSegmentPack(const std::string& gameSaleProductId, const Payment& payment) {
    const ComboSegmentPackCsv* combo = _config->FindBySaleProductId(gameSaleProductId);
    if (!combo) return LogHelper::LogError("[IAP] [SegmentPack] not have pack=" + gameSaleProductId), false;
    // A combo of packs is given out whole or not at all: if this version cannot give one of its parts, the purchase waits
    // for a version that can.
    if (!std::ranges::all_of(combo->childPackTypes, [this](SegmentChildPackType type) {
            return !GetChildPack(type).IsProduct() || CanGive(GetChildPack(type).childPackProductId);
        }))
        return false;
    Choices chosen = GetRecord().Choices;
    if (const engine::Value& lines = payment.Chosen["lines"]; lines.IsList()) engine::LoadValue(chosen, lines);
    const RewardsTogether oneList;
    std::vector<ResourceItem> own;
    for (const SegmentChildPackType type : combo->childPackTypes) {
        const SegmentChildPackCsv& part = GetChildPack(type);
        if (type == SegmentChildPackType::Membership) {  // its window opens above the page of offers, which may still be open
            PlayerService::Of<MembershipService>().OnPurchaseMembershipPack(UiConstant::ModalPreview, payment);
            continue;
        }
        if (part.IsProduct()) {
            Singleton::Of<IAPService>().GiftCodeIAPPack(part.childPackProductId, payment);
            continue;
        }
        // Where the player has made no choice, as with a gift code, the first item of the pool that is not in the pack yet is given.
        std::vector<ResourceItem> lines = GetRewardLines(combo->productId, type, chosen);
        for (ResourceItem& line : lines) {
            if (line.ResourceType != ResourceType::customize_reward) continue;
            for (const ResourceItem& item : GetPool(line.ResourceId))
                if (std::ranges::find(lines, item) == lines.end()) {
                    line = item;
                    break;
                }
        }
        std::ranges::move(lines, std::back_inserter(own));
    }
    std::erase_if(own, [](const ResourceItem& item) { return item.ResourceType == ResourceType::customize_reward; });
    std::erase_if(GetRecord().Choices, [&](const SegmentChoice& c) { return c.ProductId == combo->productId; });
    GetRecord().PurchasedPackages.push_back(combo->productId);
    SavePlayerCollection();
    const std::vector<ResourceItem> rewards = Packs().GiveGoods(own, EarnSource::segment, gameSaleProductId, payment);
    UIService::ShowRewards(rewards, true, true, false);
    Pub(this, MessageId::segment_purchase_pack, combo->productId);
    Pub(this, MessageId::segment_change_pack);
    return true;
}
