#include "growth/relics/relic_views.h"

#include "economy/money_service.h"
#include "engine/scoped_flag.h"
#include "foundation/localize_service.h"
#include "social/quests/quest_service.h"

extern const ModalType modal_relic_detail, modal_relic_collection, modal_reic_new_unlocked;

static RelicService& Relics() { return PlayerService::Of<RelicService>(); }

static std::string NameOf(RelicType tier) {
    std::string name(EnumName(tier));
    std::ranges::transform(name, name.begin(), [](unsigned char c) { return std::tolower(c); });
    return LocalizeService::GetLocalizedString("relic_type_name_" + name);
}

// ---------------------------------------------------------------- the Museum

CurioCollection& RelicEquippedUI::Things() const { return Relics(); }
bool RelicEquippedUI::IsOpen() const { return Relics().HasAnyOfKind(Kind()); }
bool RelicEquippedUI::NeedsDot() const {
    return std::ranges::any_of(Relics().Config().GetAllIdByType(Kind()), [](int id) { return Relics().CanEnhance(id); });
}
void RelicEquippedUI::Select() {
    if (IsOpen()) UIService::OpenModal(modal_relic_detail, {relicType});
}

void SheetRelicUI::Created() {
    findRelicBtn->onClick = [this] { Find().Forget(); };
    collectionBtn->onClick = [] { UIService::OpenModal(modal_relic_collection); };
    for (const MessageId message : {MessageId::relic_equipped, MessageId::relic_enhance_success, MessageId::relic_unlock_new})
        Sub(this, message, [this](const Message&) {
            if (IsActive()) Refresh();
        });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (IsActive() && m.As<MoneyType>() == MoneyType::relic) ShowPrice();
    });
    handTutorial->Hide();
}

Task<> SheetRelicUI::WillEnter(Args args) {
    Refresh();
    if (args.Get<int>(0)) PointAtQuestGoal();
    return {};
}

static bool IsQuestToEnhance() { return PlayerService::Of<QuestService>().IsAskingFor(QuestType::enhance, QuestTarget::relic); }

void SheetRelicUI::PointAtQuestGoal() {
    if (!IsQuestToEnhance()) {
        if (findRelicBtn->_noti->ActiveSelf()) ShowTutorialHand();
        return;
    }
    const auto place = std::ranges::find_if(relicEquipped, [](const auto& one) { return one->dot->ActiveSelf(); });
    if (place != relicEquipped.end()) handTutorial->PointAt((*place)->Owner(), TutorialHandDirection::left_up);
}

void SheetRelicUI::Refresh() {
    HideTutorialHand();
    for (const auto& place : relicEquipped) place->Initialize();
    const std::string total = Relics().GetTotalOwnedEffectByStats().GetStatDetailInTextWithColor();
    totalOwnedEffectTxt->Set(total.empty() ? "0" : total);
    relicDiscoveredTxt->Set(Relics().GetDiscoveredText());
    ShowPrice();
}

void SheetRelicUI::ShowPrice() {
    const BigNumber money = PlayerService::Of<MoneyService>().GetMoney(MoneyType::relic);
    BigNumber cost;
    const bool isLeft = Relics().GetFindCost(cost);
    findRelicBtn->Owner().SetActive(isLeft);
    findRelicBtn->SetData(cost, money >= cost, money < cost);
    findRelicBtn->SetNoti(isLeft && money >= cost);
    allDoneObj->SetActive(!isLeft);
}

// Finds a relic and shows it. Further taps are ignored until it is on the screen, so that the player sees each relic that he finds.
Task<> SheetRelicUI::Find() {
    int relicId = CurioCollection::NONE;
    RelicType tier = RelicType::None;
    if (_isFindingRelic || !Relics().UnlockNewRelic(relicId, tier)) co_return;
    const engine::ScopedFlag finding(_isFindingRelic, *this);
    co_await engine::NextFrame(*this);
    co_await UIService::OpenModalAsync(modal_reic_new_unlocked, {relicId});
}

void SheetRelicUI::ShowTutorialHand() { handTutorial->PointAt(findRelicBtn->Owner(), TutorialHandDirection::right_down); }

// ---------------------------------------------------------------- the pages that it opens

CurioCollection& ModalRelicDetail::Things() const { return Relics(); }

Task<> ModalRelicDetail::Initialize(Args args) {
    const auto tier = args.Or(0, RelicType::R1);
    ShowKind(static_cast<int>(tier), NameOf(tier));
    if (IsQuestToEnhance() && enhanceDot->ActiveSelf()) handTutorial->PointAt(enhanceBtn->Owner(), TutorialHandDirection::left_up);
    return {};
}

Task<> ModalRelicNewUnlock::Initialize(Args args) {
    const int relicId = args.Or(0, CurioCollection::NONE);
    relicName->Set(Relics().GetName(relicId));
    relicIcon->SetSprite(Relics().GetIcon(relicId));
    ShowSkillDescription(*relicDescription, Relics(), relicId);
    // The button is always enabled: equipping replaces the worn relic.
    equipBtn->SetData(LocalizeService::GetLocalizedString(Relics().IsEquipped(relicId) ? "relic_to_case" : "equip"), true);
    equipBtn->onClick = [this, relicId] {
        Relics().EquipRelic(relicId);
        UIService::CloseModal(Owner());
    };
    handTutorial->Hide();
    if (Relics().GetAllOwnedId().size() == 1) handTutorial->PointAt(equipBtn->Owner(), TutorialHandDirection::left_up);
    return {};
}

Task<> ModalRelicCollectionUI::Initialize(Args) {
    for (const auto& tier : engine::EnumMembers<RelicType>()) {
        const auto type = static_cast<RelicType>(tier.value);
        if (type != RelicType::None)
            _sections.Next().Initialize(Relics(), tier.value, NameOf(type), Relics().IsCollapse(type),
                [type](bool isUnfolded) { Relics().SetCollapse(type, isUnfolded); });
    }
    return {};
}
