#include "economy/money_service.h"
#include "growth/relics/artifact_service.h"
#include "growth/relics/relic_service.h"
#include "viewsheet/feature_views.h"

namespace {

const SampleProgress relics([] {
    auto& relics = PlayerService::Of<RelicService>();
    auto& money = PlayerService::Of<MoneyService>();
    money.SetMoney(MoneyType::relic, BigNumber(UnitType::C, 1));
    int id = 0;
    RelicType tier = RelicType::None;
    for (int find = 0; find < 18; ++find) relics.UnlockNewRelic(id, tier);
    for (const int relic : relics.GetAllOwnedId())
        for (int level = relic % 7; level < 12; ++level) relics.Enhance(relic);
    money.SetMoney(MoneyType::relic, BigNumber(UnitType::A, 4.2));
});

const SampleProgress artifacts([] {
    auto& artifacts = PlayerService::Of<ArtifactService>();
    auto& money = PlayerService::Of<MoneyService>();
    money.SetMoney(MoneyType::soul, BigNumber(UnitType::D, 1));
    for (const int id : artifacts.Config().GetAllId())
        if (artifacts.OnBuyArtifact(id).IsSuccess() && id % 5 != 0) artifacts.Equip(id);
    money.SetMoney(MoneyType::soul, BigNumber(UnitType::B, 3.5));
});

const ViewArguments tier("modal_relic_detail", [] { return Args{RelicType::R3}; });
const ViewArguments modalRelicNewUnlocked("modal_reic_new_unlocked", [] { return Args{112}; });
const ViewArguments modalArtifactDetail("modal_artifact_detail", [] { return Args{ArtifactType::hermes}; });
const ViewArguments pets("modal_relic_description_detail", [] {
    return Args{CurioTargetKind::pet_type, std::vector{5, 9, 10}, std::string("Wolves")};
});
const ViewArguments skill("modal_artifact_description_detail", [] {
    return Args{CurioTargetKind::skill_id, std::vector{109}, std::string("Great Wave")};
});

}  // namespace
