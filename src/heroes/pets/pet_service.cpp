#include "heroes/pets/pet_service.h"

#include "economy/player_stats_service.h"
#include "economy/stat_calculator.h"

using PetConstant::PET_NONE;

PetService::PetService() : PlayerServiceOf("player_pets") {}

void PetService::Initialize() {
    _config = &Pet::PetConfigData::Load();
    _ladder.SetUp(
        {ResourceType::pet, LogicCode::PET_ALREADY_MAX_LEVEL, _config->GetAllPetId(),
            [this](int level) { return _config->GetFragmentRequireOfLevel(level); }, [this](int id) { return _config->GetRarityType(id); }},
        [this]() -> auto& { return GetRecord().PetOwned; }, &PlayerPet::PetType);
    _sockets.SetUp(
        {.count = PetConstant::PET_SLOT_NUMBER,
            .firstFeature = FeatureType::pet_slot1,
            .notOwned = LogicCode::PET_NOT_OWNED_YET,
            .alreadyEquipped = LogicCode::PET_ALREADY_EQUIPPED,
            .notUnlocked = LogicCode::PET_SLOT_IS_NOT_UNLOCKED},
        _ladder, [this]() -> auto& { return GetRecord().PetSlots; }, &PlayerPetSlot::PetSlot, &PlayerPetSlot::PetId);
    SetSignals({ResourceType::pet, MessageId::pet_new_owned, MessageId::pet_enhanced, MessageId::pet_fused, NotificationType::pet_enhance,
        NotificationType::pet_slot_1});
    UpdatePlayerCollection();
    Listen(MessageId::player_stat_enhance_success, [this](const Message& message) {
        const StatType stat = StatHelper::GetParentStatType(message.As<PlayerStatEnhanceMessage>().StatType);
        if (stat == StatType::attack || stat == StatType::adv_atk) Pub(this, MessageId::pet_stat_change);
    });
}

void PetService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    RekeyById(GetRecord().PetOwned, &PlayerPet::PetType);
    RekeyById(GetRecord().PetSlots, &PlayerPetSlot::PetSlot);
    OnNewRecord();
}

void PetService::PublishSocketChange(const SocketChange& change) {
    Pub(this, change.now == PET_NONE ? MessageId::pet_un_equipped : MessageId::pet_equipped, int{change.slot});
}

std::vector<PetType> PetService::GetPetType(int petId) const {
    Pet::PetCommonConfig row;
    return _config->TryGetPetCommonConfig(petId, row) ? row.petType : std::vector{PetType::none};
}

std::map<PetType, int> PetService::GetEquippedPetTypeByNumber() const {
    std::map<PetType, int> numbers;
    Pet::PetCommonConfig row;
    for (const auto& [slot, petId] : GetPetSlots())
        if (_config->TryGetPetCommonConfig(petId, row))
            for (const PetType type : row.petType) ++numbers[type];
    return numbers;
}

// ---------------------------------------------------------------- stats of pets in a fight

Stats PetService::GetPetDetailUIStat(int petId) const {
    Stats stats = _config->GetPetGameplayStat(petId, GetPetLevel(petId));
    stats.ReplaceStat(
        StatType::attack, PlayerService::Of<PlayerStatsService>().GetPlayerStat(StatType::attack) * stats.GetStat(StatType::attack));
    return stats;
}

Stats PetService::GetPetGameplayStat(int petId) const {
    const std::vector<PetType> types = GetPetType(petId);
    Stats stats = GetPetDetailUIStat(petId);
    stats.ReplaceStat(StatType::attack, stats.GetStat(StatType::attack) * (StatCalculator::CalculateAllPetDamageBuff() *
                                                                              StatCalculator::CalculatePetTypeAttackBuff(types)));
    stats.ReplaceStat(StatType::attack_speed,
        stats.GetStat(StatType::attack_speed) *
            (StatCalculator::CalculatePetAttackSpeedBuff() * StatCalculator::CalculatePetTypeAttackSpeedBuff(types)));
    return stats;
}
