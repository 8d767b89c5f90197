#include "growth/relics/artifact_service.h"

#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"
#include "heroes/collectible/collectible_ladder.h"

extern const ModalType modal_artifact_description_detail;

using Artifact::ArtifactConfigData, Artifact::ArtifactUnlockCsv;

static BigNumber Amount(const Unit& unit) { return {unit.unitType, unit.unitValue}; }

// ---------------------------------------------------------------- the tables

BigNumber Artifact::ArtifactEnhanceCostCsv::GetCost(int level) const {
    return Amount(addEnhanceCost) + Amount(baseEnhanceCost) * std::max(0, level - 1);
}

void ArtifactConfigData::Convert() {
    FillMaps();
    for (const ArtifactCommonInfoCsv& row : commons) _kinds[row.id] = static_cast<int32_t>(row.artifactType);
}

const ArtifactUnlockCsv* ArtifactConfigData::GetUnlockData(int artifactId) const {
    const auto row = std::ranges::find(unlocks, artifactId, &ArtifactUnlockCsv::artifactId);
    return row == unlocks.end() ? nullptr : &*row;
}

const ArtifactUnlockCsv* ArtifactConfigData::GetUnlockDataByArtifactType(::ArtifactType artifactType) const {
    const std::vector<int> ids = GetAllIdByType(static_cast<int>(artifactType));
    return ids.empty() ? nullptr : GetUnlockData(ids.front());
}

BigNumber ArtifactConfigData::GetArtifactBuyCost(int artifactId) const {
    const ArtifactUnlockCsv* row = GetUnlockData(artifactId);
    return row ? Amount(row->buyCost) : BigNumber::Zero();
}

BigNumber ArtifactConfigData::GetArtifactEnhanceCost(int id, int level) const {
    const auto row = std::ranges::find(enhanceCosts, id, &ArtifactEnhanceCostCsv::id);
    return row == enhanceCosts.end() ? BigNumber::Zero() : row->GetCost(level);
}

// ---------------------------------------------------------------- the service

ArtifactService::ArtifactService() : PlayerServiceOf("player_artifact") {}

void ArtifactService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<Artifact::ArtifactConfigData>();
    SetUp({.word = "artifact",
              .logName = "ARTIFACT",
              .icon = [](int type, int id) { return LoadSpriteService::LoadArtifactIcon(static_cast<ArtifactType>(type), id); },
              .wordListPage = modal_artifact_description_detail,
              .money = MoneyType::soul,
              .enhance = SpendSource::artifact_enhance,
              .notOwned = LogicCode::ARTIFACT_NOT_OWNED_YET,
              .maxLevel = LogicCode::ARTIFACT_MAX_LEVEL,
              .equipped = MessageId::artifact_equipped,
              .enhanced = MessageId::artifact_enhance_success,
              .skillChangeEffect = MessageId::artifact_skill_change_effect,
              .dot = NotificationType::artifact_can_equip,
              .giver = EffectGiver::Artifact},
        *_config);
    CreateOrLoadPlayerCollection();
    CurioCollection::Initialize();
}

int32_t* ArtifactService::FindLevel(int id, bool add) {
    auto& owned = GetRecord().ArtifactOwned;
    if (add) owned[id] = {.Id = id, .Level = LEVEL_DEFAULT};
    PlayerArtifact* const found = owned.Find(id);
    return found ? &found->Level : nullptr;
}

int32_t* ArtifactService::FindEquippedId(int kind, bool add) {
    auto& places = GetRecord().ArtifactEquipped;
    const auto type = static_cast<ArtifactType>(kind);
    if (add) places[type].ArtifactType = type;
    PlayerArtifactSlot* const found = places.Find(type);
    return found ? &found->Id : nullptr;
}

void ArtifactService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    OnNewRecord();
}

void ArtifactService::MendRecord(PlayerArtifactCollection& record) {
    RekeyById(record.ArtifactOwned, &PlayerArtifact::Id);
    RekeyById(record.ArtifactEquipped, &PlayerArtifactSlot::ArtifactType);
}

static bool IsLandLevelReached(const ArtifactUnlockCsv* row) {
    const std::optional<int> level = row ? Asked().landLevel(row->landIdRequire) : std::nullopt;
    return level && *level >= row->landLevelRequire;
}

bool ArtifactService::IsArtifactTypeUnlocked(ArtifactType artifactType) const {
    return IsLandLevelReached(_config->GetUnlockDataByArtifactType(artifactType));
}
bool ArtifactService::IsArtifactUnlocked(int artifactId) const {
    return IsOwned(artifactId) && IsLandLevelReached(_config->GetUnlockData(artifactId));
}

bool ArtifactService::IsAnyArtifactUnlocked() const {
    return std::ranges::any_of(engine::EnumMembers<ArtifactType>(),
        [this](const auto& type) { return IsArtifactTypeUnlocked(static_cast<ArtifactType>(type.value)); });
}

std::string ArtifactService::GetArtifactUnlockDescription(ArtifactType artifactType) const {
    const ArtifactUnlockCsv* row = _config->GetUnlockDataByArtifactType(artifactType);
    if (!row) return {};
    return LocalizeService::GetLocalizedString(
        "artifact_unlock_des", {LocalizeService::GetLocalizedString(fmt::format("land_id_{}", row->landIdRequire)), row->landLevelRequire});
}

bool ArtifactService::IsHaveArtifactCanEquip() const {
    return std::ranges::any_of(GetAllOwnedId(), [this](int id) { return GetEquippedId(_config->GetTypeById(id)) == NONE; });
}

ResultCode ArtifactService::OnBuyArtifact(int artifactId) {
    if (IsOwned(artifactId)) return LogicCode::ARTIFACT_ALREADY_OWNED;
    const ArtifactUnlockCsv* row = _config->GetUnlockData(artifactId);
    if (!row) return LogicCode::ARTIFACT_NOT_HAVE_DATA;
    if (!IsLandLevelReached(row)) return LogicCode::ARTIFACT_NOT_MEET_UNLOCK_CONDITION;
    auto& money = PlayerService::Of<MoneyService>();
    const BigNumber price = Amount(row->buyCost);
    if (!money.IsHaveEnoughMoney(MoneyType::soul, price)) return LogicCode::NOT_ENOUGH_RESOURCES;
    money.SubMoney(MoneyType::soul, price, SpendSource::artifact_buy, std::to_string(artifactId));
    Add(artifactId);
    SavePlayerCollection();
    ReloadOwnedEffects();
    Pub(this, MessageId::artifact_unlock_new);
    PushNotification();
    RecordLevelForPlayTest(artifactId);
    return LogicCode::SUCCESS;
}
