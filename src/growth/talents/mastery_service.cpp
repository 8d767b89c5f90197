#include "growth/talents/mastery_service.h"

#include "economy/money_service.h"
#include "foundation/load_resource_service.h"
#include "foundation/singleton.h"
#include "heroes/hero_service.h"

// What differs between the trees of mastery and ascension.
struct MasteryService::TreeSettings {
    std::vector<TalentNode> MasteryConfigData::*nodes;
    int32_t PlayerMasteryCollection::*points;  // the points that the player can still spend
    int (HeroService::*earned)();              // the points for all levels of the heroes, which the player can spend after a reset
    MessageId learned, reset;
    NotificationType dot;
    SpendSource spendSource;
    const char* eventName;  // names a learned level in the record of a play test
};

template <class Node>
class MasteryService::Tree final : public PointTree {
public:
    using LearnedNodesField = engine::Dictionary<int32_t, Node> PlayerMasteryCollection::*;
    Tree(MasteryService& service, TreeSettings settings, LearnedNodesField owned)
        : _service(service), _settings(settings), _learnedNodesField(owned) {}

    const std::vector<TalentNode>& Nodes() const override { return _service._config->*_settings.nodes; }
    int32_t& Points() override { return _service.GetRecord().*_settings.points; }
    int GetLevel(int id) override {
        const Node* node = LearnedNodes().Find(id);
        return node ? node->Level : 0;
    }
    const EffectList& GetAllActiveEffects() const override { return _effects; }
    void ReloadEffects() { _effects = GetEffects(); }

    ResultCode Learn(int id) override {
        if (!CanLearn(id)) return LogicCode::NOT_ENOUGH_RESOURCES;
        Points() -= GetCost(id).GetValueInInteger();
        Node& node = LearnedNodes()[id];
        node.Id = id;
        ++node.Level;
        SaveAndReloadEffects();
        Pub(&_service, _settings.learned, id);
        UpdateRedDot();
        Track(_settings.eventName, id);
        return LogicCode::SUCCESS;
    }

    bool CanReset() override { return !Nodes().empty() && GetLevel(Nodes().front().id) > 0; }

    ResultCode Reset() override {
        auto& money = PlayerService::Of<MoneyService>();
        if (!CanReset() || !money.IsHaveEnoughMoney(MoneyType::gem, RESET_COST)) return LogicCode::NOT_ENOUGH_RESOURCES;
        Points() = (PlayerService::Of<HeroService>().*_settings.earned)();
        LearnedNodes().clear();
        money.SubMoney(MoneyType::gem, BigNumber(UnitType::normal, RESET_COST), _settings.spendSource, "mastery");
        SaveAndReloadEffects();
        Pub(&_service, _settings.reset);
        UpdateRedDot();
        return LogicCode::SUCCESS;
    }

    void Earn(int points) override {
        Points() += points;
        _service.SavePlayerCollection();
        UpdateRedDot();
    }

private:
    engine::Dictionary<int32_t, Node>& LearnedNodes() { return _service.GetRecord().*_learnedNodesField; }
    void UpdateRedDot() { Singleton::Of<NotificationService>().PushNotification(_settings.dot); }
    void SaveAndReloadEffects() {
        _service.SavePlayerCollection();
        ReloadEffects();
    }

    MasteryService& _service;
    const TreeSettings _settings;
    const LearnedNodesField _learnedNodesField;
    EffectList _effects;
};

MasteryService::MasteryService()
    : PlayerServiceOf("player_mastery"),
      _mastery(std::make_unique<Tree<PlayerMastery>>(*this,
          TreeSettings{.nodes = &MasteryConfigData::mastery,
              .points = &PlayerMasteryCollection::MasteryPoint,
              .earned = &HeroService::GetTotalMasteryPoint,
              .learned = MessageId::mastery_buff_learned,
              .reset = MessageId::mastery_reset_point,
              .dot = NotificationType::mastery_normal,
              .spendSource = SpendSource::reset_mastery,
              .eventName = "mastery_upgrade"},
          &PlayerMasteryCollection::MasteryOwned)),
      _ascension(std::make_unique<Tree<PlayerAscension>>(*this,
          TreeSettings{.nodes = &MasteryConfigData::ascension,
              .points = &PlayerMasteryCollection::AscensionPoint,
              .earned = &HeroService::GetTotalAscensionPoint,
              .learned = MessageId::ascension_buff_learned,
              .reset = MessageId::ascension_reset_point,
              .dot = NotificationType::mastery_ascension,
              .spendSource = SpendSource::reset_ascension,
              .eventName = "ascension_upgrade"},
          &PlayerMasteryCollection::AscensionOwned)) {}

MasteryService::~MasteryService() = default;

PointTree& MasteryService::Mastery() { return *_mastery; }
PointTree& MasteryService::Ascension() { return *_ascension; }

void MasteryService::Initialize() {
    _config = &Singleton::Of<LoadResourceService>().LoadCsvOrEmpty<MasteryConfigData>();
    CreateOrLoadPlayerCollection();
    ReloadEffects();
}

void MasteryService::UpdatePlayerCollection() {
    PlayerServiceOf::UpdatePlayerCollection();
    ReloadEffects();
}

void MasteryService::ReloadEffects() {
    _mastery->ReloadEffects();
    _ascension->ReloadEffects();
}

// Gives a player without a saved record all the talent points that the levels of his heroes have brought so far.
void MasteryService::FillNewRecord(PlayerMasteryCollection& record) {
    record.MasteryPoint = PlayerService::Of<HeroService>().GetTotalMasteryPoint();
    record.AscensionPoint = PlayerService::Of<HeroService>().GetTotalAscensionPoint();
}

void MasteryService::MendRecord(PlayerMasteryCollection& record) {
    MendLevels(record.MasteryOwned);
    MendLevels(record.AscensionOwned);
}
