#include "growth/talents/modal_alchemy_ui.h"

#include "economy/money_service.h"
#include "foundation/ui/helpers.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/feature_gate.h"
#include "uikit/close_pages_and_go.h"

extern const ModalType modal_not_enough_ore, modal_alchemy_completed, modal_mini_game, modal_daily_quest;

static AlchemyService& Alchemy() { return PlayerService::Of<AlchemyService>(); }

Task<> ModalAlchemyUI::Initialize(Args) {
    Alchemy().CheckNewDay();
    Alchemy().CheckResearchUpdateSuccess();
    adsBtn->onClick = [self = Ref<ModalAlchemyUI>(this)] {
        Alchemy().ReduceTimeByAd([self](bool isWatched) {
            if (isWatched && self) self->Reload();
        });
    };
    skipGemBtn->onClick = [] {
        if (const ResultCode result = Alchemy().ReduceTimeByGem(); !result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
    };
    cheatDoneBtn->onClick = [] {
        PlayerService::Of<MoneyService>().AddMoney(MoneyType::gem, Alchemy().GetCostReduceTime());
        Alchemy().ReduceTimeByGem();
    };
    cheatAdsBtn->onClick = [this] { Alchemy().RefreshAds(), LoadButtons(); };
    board->onLearn = [this](ResultCode result) { OnLearn(result); };
    board->onReload = [this] { LoadButtons(); };
    board->InitData(Alchemy(), MessageId::research_buff_selected);
    Sub(this, MessageId::research_buff_learned, [this](const Message&) {
        Reload();
        if (_isShown) ShowFinishedResearch();
    });
    Sub(this, MessageId::new_day, [this](const Message&) { Alchemy().CheckNewDay(), LoadButtons(); });
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::ore) board->ReloadData();  // the board's button shows the price in ore
        else if (m.As<MoneyType>() == MoneyType::gem) LoadButtons();
    });
    board->Open();
    CountDown();
    return {};
}

void ModalAlchemyUI::DidPushEnter(Args) {
    _isShown = true;
    ShowFinishedResearch();
}

void ModalAlchemyUI::Reload() {
    board->ReloadData();
    CountDown();
}

void ModalAlchemyUI::OnLearn(ResultCode result) {
    if (result == LogicCode::NOT_ENOUGH_RESOURCES) UIService::OpenModal(modal_not_enough_ore);
    else if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
    Reload();
}

void ModalAlchemyUI::LoadButtons() {
    AlchemyService& alchemy = Alchemy();
    const bool isChosen = alchemy.IsBusy() && alchemy.GetLearningId() == board->Selected();
    adsBtn->Owner().SetActive(isChosen);
    skipGemBtn->Owner().SetActive(isChosen);
    busyObj->SetActive(alchemy.IsBusy() && !isChosen);
    board->enhanceBtn->SetNoti(alchemy.CanLearn(board->Selected()));
    if (isChosen) {
        adsBtn->SetData(alchemy.Ads(), alchemy.CanWatchAd());
        const bool canPay = alchemy.CanReduceTimeByGem();
        skipGemBtn->SetData(alchemy.GetCostReduceTime(), canPay, !canPay);
    }
    if (_isInTutorial) UpdateTutorialHand();
}

// Counts down to the end of the research and then finishes it. Tries again every second while the time server is being asked, as nothing
// can be finished then.
void ModalAlchemyUI::CountDown() {
    working->SetActive(Alchemy().IsBusy());
    if (!Alchemy().IsBusy()) return;
    const auto over = [this] {
        if (!Alchemy().CheckResearchUpdateSuccess()) Extension::StartDelayMethodRealTime(*this, 1, [this] { CountDown(); });
    };
    if (Alchemy().GetUpdateTimeRemain() <= Duration()) over();
    else timeRemainUi->SetData(Alchemy().GetUpdateTimeRemain(), over, true, [this] { LoadButtons(); });
}

void ModalAlchemyUI::Frame(float seconds) {
    constexpr float kDegrees = 40;  // by which the clock's hand turns each second
    if (working->IsActive()) clockHand->SetRotation(clockHand->Rotation() - kDegrees * seconds);
}

void ModalAlchemyUI::ShowFinishedResearch() {
    if (const int id = Alchemy().TakeUnannouncedResearchId(); id != -1) UIService::OpenModal(modal_alchemy_completed, {id});
}

// ---------------------------------------------------------------- for the tutorial

Task<> ModalAlchemyUI::ShowTutorialHand() {
    _isInTutorial = true;
    co_await engine::Frames(3, *this);
    UpdateTutorialHand();
}

void ModalAlchemyUI::HideTutorialHand() {
    _isInTutorial = false;
    handTutorial->Hide();
}

void ModalAlchemyUI::UpdateTutorialHand() {
    const auto& nodes = Alchemy().Nodes();
    if (nodes.empty()) return;
    const int first = nodes.front().id;
    const Object& what = board->Selected() == first ? board->enhanceBtn->Owner() : board->Find(first)->Owner();
    handTutorial->PointAt(what, TutorialHandDirection::right_up);
}

// ---------------------------------------------------------------- the other pages of the research

Task<> ModalAlchemyCompleted::Initialize(Args args) {
    const int id = args.Or(0, 0);
    const TalentNode* node = Alchemy().Find(id);
    if (!node) return {};
    icon->SetSprite(HeroLooks::EffectIcon(node->effectType, node->effectTargetId));
    buffTxt->Set(node->GetEffectData(Alchemy().GetLevel(id)).GetDescription());
    return {};
}

Task<> ModalNotEnoughOre::Initialize(Args) {
    tower->SetActive(FeatureGate::HasView(EnumName(modal_mini_game)));
    redirectionBtn->onClick = [] { GoTo(FeatureType::mini_game, modal_mini_game); };
    dailyQuestBtn->onClick = [] { GoTo(FeatureType::daily_quest, modal_daily_quest); };
    return {};
}

void ModalNotEnoughOre::GoTo(FeatureType feature, ModalType modal) {
    if (FeatureGate::CheckOpen(feature)) ClosePagesAndGo([modal] { FeatureGate::OpenModal(modal); });
}
