#include "growth/zodiac/register_zodiac.h"

#include "economy/known_ids.h"
#include "economy/resource_service.h"
#include "engine/templates.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "growth/zodiac/zodiac_views.h"
#include "playerdata/lasting_purchases.h"
#include "shop/packs/shop_service.h"
#include "shop/purchases/iap_service.h"
#include "uikit/feature_gate.h"

static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }

void RegisterZodiac(engine::Game& game) {
    game.GetTemplates()
        .Register<ZodiacSmallStar, ZodiacLines, ZodiacTypeElement, ZodiacElement, ZodiacLevelBlock, ModalZodiacMain, ModalZodiacType,
            StarElement, EquipItemElement, ModalZodiacStar, ZodiacRewardUI, ModalZodiacShowRewards, ZodiacInstructionRow,
            ModalZodiacInstruction, ModalNotEnoughZodiacTicket>();
    PlayerService::Register<ZodiacService>(13);
    Singleton::Of<LoadResourceService>().AddTableToPreload<Zodiac::ZodiacConfigData>();
    EffectService::SetSource(EffectSource::ZODIAC, []() -> const EffectList& { return Stars().GetZodiacEffects(); });
    EffectService::SetSource(EffectSource::ZODIAC_LEVEL, []() -> const EffectList& { return Stars().GetZodiacLevelEffects(); });
    Singleton::Of<NotificationService>().SetTest(NotificationType::zodiac,
        [] { return Dot(FeatureGate::IsOpen(FeatureType::zodiac) && Stars().CanNotificationInZodiacFunction()); });
    LoadSpriteService::SetStarRarity([](int starId) { return Stars().GetStarRarity(starId); });

    ResourceService::SetOwner(ResourceType::zodiac_star,
        [](const ResourceItem& star) { Stars().OnReceiveZodiacStar(star.ResourceId, star.ResourceBigNumber.GetValueInInteger()); });
    KnownIds::Set(ResourceType::zodiac_star, [](int id) {
        return std::ranges::find(Stars().ZodiacConfig().stars, id, &ZodiacStarConfigCsv::id) != Stars().ZodiacConfig().stars.end();
    });
    ResourceService::SetOwner(
        MoneyType::zodiac_exp, [](const ResourceItem& exp) { Stars().OnReceiveZodiacExp(exp.ResourceBigNumber.GetValueInInteger()); });
    ResourceService::SetConverter(ResourceType::zodiac_star_random, [](const ResourceItem& stars) {
        return Stars().RandomStar(static_cast<RarityEnum>(stars.ResourceId), stars.ResourceBigNumber.GetValueInInteger());
    });
    ShopService::SetRule(PackType::zodiac, {.feature = FeatureType::zodiac,
                                               .isOwned = [] { return Stars().IsPackBuffBought(); },
                                               .refusal = LogicCode::ZODIAC_PACK_IS_ALREADY_BOUGHT});
    KeepLastingPurchase("player_zodiac", &PlayerZodiacCollection::PackBuffBought);
    IAPConfirmService::SetGrant(IAPProductType::zodiac_pack, [](const std::string& id, const Payment& payment) {
        Stars().OnPurchasePackBuff();
        return PlayerService::Of<ShopService>().OnPurchaseShopSpecialPack(id, payment);
    });
}
