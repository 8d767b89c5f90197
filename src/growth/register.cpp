#include "growth/register.h"

#include "foundation/load_resource_service.h"
#include "foundation/questions.h"
#include "foundation/singleton.h"
#include "growth/boosters/register_boosters.h"
#include "growth/modal_ring.h"
#include "growth/relics/register_relics.h"
#include "growth/talents/register_talents.h"
#include "growth/traits/register_traits.h"
#include "growth/zodiac/register_zodiac.h"

void RegisterGrowth(engine::Game& game) {
    RegisterTalents(game);
    game.GetTemplates().Register<ModalRing, RingItemElement, RingOptionElement, RingModalConfirmDismental>();
    PlayerService::Register<RingService>(2);
    EffectService::SetSource(
        EffectSource::RING, []() -> const EffectList& { return PlayerService::Of<RingService>().GetAllActiveEffects(); });
    Asked().wornRing = []() -> std::optional<WornPiece> {
        const PlayerRing* ring = PlayerService::Of<RingService>().GetEquippingRing();
        if (!ring) return std::nullopt;
        return WornPiece{.id = ring->RingSkillId, .level = ring->Level, .rarity = ring->Rarity, .star = ring->Star};
    };
    Singleton::Of<LoadResourceService>().AddTableToPreload<RingConfigData>();
    RegisterRelics(game);
    RegisterTraits(game);
    RegisterBoosters(game);
    RegisterZodiac(game);
}
