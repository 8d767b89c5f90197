// Checks for every product that is sold for money that the player gets exactly what its pack lists.
#include "dungeons/dungeon_modes.h"
#include "economy/money_service.h"
#include "events/giant/event_angry_giant_service.h"
#include "foundation/questions.h"
#include "growth/boosters/booster_service.h"
#include "growth/zodiac/zodiac_service.h"
#include "heroes/gear/gear_service.h"
#include "heroes/hero_service.h"
#include "heroes/pets/pet_service.h"
#include "heroes/skills/skill_service.h"
#include "playerdata/player_auth_service.h"
#include "shop/membership/membership_service.h"
#include "shop/offers/segment_service.h"
#include "shop/packs/shop_service.h"
#include "shop/passes/pass.h"
#include "shop/purchases/iap_service.h"
#include "sidemodes/land/world_land_service.h"
#include "sidemodes/mine/miner_service.h"
#include "support/game_test.h"
#include "uikit/ads_service.h"

namespace {

using Things = std::map<std::string, double>;

// What a player has of everything that can be bought. "finds" are weapons, armour, skills and pets together: a crate says only how many
// there are in it.
Things CountEverything() {
    Things have;
    for (const auto& money : engine::EnumMembers<MoneyType>())
        if (money.value >= 0)
            have[std::string(money.name)] =
                PlayerService::Of<MoneyService>().GetMoney(static_cast<MoneyType>(money.value)).GetValueInDouble();
    for (const int hero : PlayerService::Of<HeroService>().GetAllHeroesOwned()) have["hero " + std::to_string(hero)] = 1;
    const auto count = [&have](const char* kind, const CollectibleLadder& ladder) {
        for (const int id : ladder.GetOwned())
            have[kind + std::to_string(id)] = ladder.GetCopies(id), have["finds"] += ladder.GetCopies(id);
    };
    count("gear_weapon ", PlayerService::Of<GearService>().Ladder(GearType::weapon));
    count("gear_armor ", PlayerService::Of<GearService>().Ladder(GearType::armor));
    count("skill ", PlayerService::Of<SkillService>().Ladder());
    count("pet ", PlayerService::Of<PetService>().Ladder());
    const int64_t withoutAds = PlayerService::Of<AdsService>().GetRemoveAdRemainTime();
    have["days without ads"] = withoutAds < 0 ? -1 : std::round(static_cast<double>(withoutAds) / 86400);
    have["flowers for ever"] = PlayerService::Of<BoosterService>().GetAutoBoosterRemainTime() < 0;
    have["days in the club"] = std::max(0.0, std::round(PlayerService::Of<MembershipService>().GetTimeRemain().TotalSeconds() / 86400));

    auto& mine = PlayerService::Of<MinerService>();
    have["carts a day"] = mine.MaxTimePlayFree();
    have["crystals in a cart"] = mine.GetMineIdleReward(1);
    have["runs of a recruit"] = mine.RecruitRequire(*mine.Config().heroRecruitMap.Find(113));
    while (mine.OnMarketItemRefresh().IsSuccess()) ++have["other goods in the market"];
    auto& lands = PlayerService::Of<WorldLandService>();
    have["soul a round"] = lands.CalculateIdleSoulOfLandPerRound(1, 1, -1, false).GetValueInDouble();
    have["soul in store"] = lands.GetMaxStorage(BigNumber(UnitType::normal, 1)).GetValueInDouble();
    auto& giant = PlayerService::Of<EventAngryGiantService>();
    have["giant's keys a day"] = giant.GetMaxKeyReset();
    have["refills of the sweet shop"] = giant.MaxNumberShopRefreshFree();
    for (const ResourceItem& pay : giant.GetFightReward(true).rewards)
        if (pay == ResourceItem(MoneyType::candy, BigNumber())) have["candy of a fight"] += pay.ResourceBigNumber.GetValueInDouble();
    return have;
}

Things Add(Things all, const Things& more) {
    for (const auto& [name, amount] : more) all[name] += amount;
    return all;
}

// What the explanation of a reward (its text preview_…) promises, under the names of CountEverything. `before` is what the player has before the
// purchase.
Things PromisedRewards(const ResourceItem& line, const Things& before) {
    using enum ResourceType;
    const double amount = line.ResourceBigNumber.GetValueInDouble();
    const std::string kind(engine::EnumName(line.ResourceType));
    const auto twice = [&before](const char* what, double times) { return Things{{what, before.at(what) * (times - 1)}}; };
    switch (line.ResourceType) {
        case money: return {{std::string(engine::EnumName(static_cast<MoneyType>(line.ResourceId))), amount}};
        case hero: return {{"hero " + std::to_string(line.ResourceId), 1}};
        case gear_weapon:
        case gear_armor:
        case skill:
        case pet: return {{kind + " " + std::to_string(line.ResourceId), amount}, {"finds", amount}};
        case gacha_chest: return {{"finds", amount * std::array{11, 35, 105, 210}.at(line.ResourceId)}};
        case all_dungeon_key: {
            Things keys;
            for (const DungeonFacts& dungeon : DungeonConstant::DUNGEONS) keys[std::string(engine::EnumName(dungeon.key))] = amount;
            return keys;
        }
        case remove_ads: return {{"days without ads", amount}};
        case auto_booster: return {{"flowers for ever", 1}};
        case membership_daily_reward: return {{"days in the club", 30}};
        case mine_pack_increase_time_claim: return {{"carts a day", 1}};
        case mine_pack_increase_crystal: return twice("crystals in a cart", 1.5);
        case mine_pack_increase_hero_recruiting: return twice("runs of a recruit", 0.5);
        case mine_pack_refresh: return {{"other goods in the market", 3}};
        case world_pack_increase_idle_reward: return twice("soul a round", 1.5);
        case world_pack_larger_storage: return twice("soul in store", 2);
        // A pack that raises a daily number gives today's share at once.
        case ultimate_guardian_pack_item_1: return {{"giant's keys a day", 1}, {"event_angry_giant_key", 1}};
        case ultimate_guardian_pack_item_2: return {{"refills of the sweet shop", 1}};
        case ultimate_guardian_pack_item_3: return twice("candy of a fight", 1.5);
        case zodiac_pack_daily_observation: return {{"zodiac_ticket", 2}};
        default: return {};  // other rewards can't be counted before the player uses them
    }
}

class Goods : public testing::Test {
protected:
    // Begins the game of a player who can use every feature and has already got what a new day brings.
    void Begin() {
        game.reset();
        game.emplace();
        Asked().maxCampaignStage = [] { return 51001; };
        Asked().currentMainQuestId = [] { return 500; };
        PlayerSaveLoadService::AuthCollection().SaveData(PlayerAuthHelper::CreateNewPlayerAuth());
        PlayerService::InitializeServices().Forget();
        Pub(nullptr, MessageId::new_day);
        game->Play(1.5);  // until the rewards of the new day have come
    }
    // The rewards that a product's card or page lists.
    std::vector<ResourceItem> Lines(const IAPProductCsv& product) {
        for (const ShopGroup group : {ShopGroup::bundle, ShopGroup::special, ShopGroup::limited, ShopGroup::gem})
            for (const PlayerShop* pack : PlayerService::Of<ShopService>().GetPacks(group))
                if (pack->PackData.gameProductId == product.gameProductId) return pack->PackData.GetRewards();
        for (const FeatureType pass : {FeatureType::battle_pass, FeatureType::flame_born_pass})
            for (const PassPackCsv& pack : Pass::Of(pass).GetPacks())
                if (pack.gameProductId == product.gameProductId) return ToResourceItems(pack.rewards);
        std::vector<ResourceItem> lines;
        auto& combos = PlayerService::Of<SegmentService>();
        const auto* combo =
            Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<SegmentConfigData>().FindBySaleProductId(product.gameProductId);
        while (const auto open = combo ? combos.FindUnchosenReward(*combo) : std::nullopt)
            combos.ReplaceReward(
                combo->productId, open->type, open->index, combos.GetCustomizeRewards(combo->productId, open->type, open->index).back());
        for (const SegmentChildPackType part : combo ? combo->childPackTypes : std::vector<SegmentChildPackType>())
            std::ranges::copy(combos.GetRewards(combo->productId, part), std::back_inserter(lines));
        if (combo) payment.Chosen = combos.GetChosenRewards(*combo);
        return lines;
    }
    std::optional<GameTest> game;
    Payment payment;  // holds the rewards that were chosen for the product that is bought next
};

TEST_F(Goods, AreWhatTheirPackSays) {
    Begin();
    const auto products = Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<IAP::IAPProductsData>().GetAllProducts();
    for (const auto& [id, product] : products) {
        // Not for sale: only the price is used, as the old price that is shown beside a combo's new one.
        if (product.gameProductType == IAPProductType::undefined) continue;
        Begin();
        const Things before = CountEverything();
        const std::vector<ResourceItem> lines = Lines(product);
        EXPECT_FALSE(lines.empty()) << id << ": no page shows it";
        Things due = before;
        bool isByChance = false;
        for (const ResourceItem& line : lines) {
            due = Add(due, PromisedRewards(line, before));
            isByChance = isByChance || line.ResourceType == ResourceType::gacha_chest;
        }
        Singleton::Of<IAPService>().GiftCodeIAPPack(id, payment);
        game->Play(0.1);
        const Things now = CountEverything();
        for (const auto& [name, amount] : Add(now, due)) {
            const auto in = [&name = name](const Things& things) { return things.contains(name) ? things.at(name) : 0; };
            const bool isFind = name.starts_with("gear_") || name.starts_with("skill ") || name.starts_with("pet ");
            const bool isRight = isFind && isByChance ? in(now) >= in(due) : std::abs(in(now)-in(due)) <= 1e-3 * std::abs(in(due));
            EXPECT_TRUE(isRight) << id << ": " << name << " from " << in(before) << " to " << in(now) << ", and not to " << in(due);
        }
    }
}

}  // namespace
