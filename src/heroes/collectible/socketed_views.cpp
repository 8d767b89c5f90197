#include "heroes/collectible/socketed_views.h"

#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/questions.h"
#include "heroes/collectible/copies_message.h"

// ---------------------------------------------------------------- one card

void SocketedElement::Created() {
    card->card->SetOnClick([this](int) { OnClickSelect(); });
    if (card->quickEquipBtn) card->quickEquipBtn->onClick = [this] { OnClickedQuickEquip(); };
    if (card->quickUnEquipBtn) card->quickUnEquipBtn->onClick = [this] { Look().things().UnEquip(_id); };
}

void SocketedElement::InitData(int id, bool isPreviewItem) {
    _id = id;
    _isPreviewItem = isPreviewItem;
    LoadData();
}

void SocketedElement::LoadData() { card->Show(Look().things().GetState(_id), Look().icon(_id), Look().things().Sockets().IsEquipped(_id)); }

void SocketedElement::ShowReward(int id) {
    _id = id;
    card->ShowPicture(Look().things().Ladder().GetRarity(id), Look().icon(id));
}

void SocketedElement::OnClickSelect() {
    if (_isPreviewItem) Asked().showPreview(Look().type, _id, false, false);
    else UIService::OpenModal(Look().detail, {_id});
}

void SocketedElement::OnClickedQuickEquip() {
    if (!Look().things().TryQuickEquip(_id).IsSuccess()) Pub(this, Look().selecting, int{_id});
}

// ---------------------------------------------------------------- the page with all things of a kind

// Whether the highest owned items fill all open sockets, in any order.
static bool AreBestEquipped(const SocketedCollection& things) {
    int open = 0;
    for (int slot = 1; slot <= things.Sockets().Count(); ++slot) open += things.Sockets().IsOpen(slot);
    return std::ranges::all_of(things.Ladder().GetHighestOwned(open), [&things](int id) { return things.Sockets().IsEquipped(id); });
}

void SocketedSheet::Created() {
    const SocketedLook& look = Look();
    _elements.SetTemplate(*element);
    enhanceAllBtn->onClick = [this] {
        Sound::PlayUISound(AudioClipName::enhance_stat);
        Look().things().EnhanceAll().ShowFusedItems();
    };
    quickEquipBtn->onClick = [this] {
        if (picker->GetFirstFree() && AreBestEquipped(Look().things())) return ShowHowToFillSocket();
        Look().things().QuickEquip();
        Sound::PlayUISound(AudioClipName::equip);
    };
    picker->SetUp({.selecting = look.selecting,
        .chosen = look.chosen,
        .cancel = look.cancel,
        .getIdInSlot = [this](int slot) { return Look().things().Sockets().GetIdInSlot(slot); },
        .equip = [this](int id, int slot) { return Look().things().Equip(id, slot); },
        .unEquip = [this](int id) { Look().things().UnEquip(id); },
        .open = [this](int id) { UIService::OpenModal(Look().detail, {id}); },
        .fill = [this] { ShowHowToFillSocket(); },
        .showInSeat = [this](SeatUI& seat, int id) { ShowInSeat(seat, id); },
        .showOnBoard = [this](SocketBoard& board, int id) { ShowOnBoard(board, id); }});
    const auto reload = [this](const Message&) {
        if (IsActive()) ReloadData();
    };
    for (const MessageId change : look.changes) Sub(this, change, reload);
    Sub(this, CopiesMessage::Earned, reload);
    for (const MessageId picking : {look.selecting, look.cancel})
        Sub(this, picking, [this](const Message&) {
            if (_isInTutorial) ShowTutorialHand();
        });
    handTutorial->Hide();
}

Task<> SocketedSheet::WillEnter(Args args) {
    if (_elements.size() == 0)
        for (const int id : Look().things().Ladder().GetAll()) _elements.Next().InitData(id);
    ReloadData();
    if (args.Get<int>(0)) ShowUpgradeHint();
    return {};
}

void SocketedSheet::ReloadData() {
    const std::string total = Look().things().GetTotalOwnedEffectByStats().GetStatDetailInTextWithColor();
    totalOwnedEffectTxt->Set(total.empty() ? "0" : total);
    for (const auto& one : _elements) one->LoadData();
    picker->LoadData();
    enhanceAllBtn->SetInteractable(Look().things().CanEnhanceAll());
    quickEquipBtn->SetSprite(!AreBestEquipped(Look().things()));
}

void SocketedSheet::ShowUpgradeHint() {
    const bool isAnyFitting = picker->GetFirstFree() && !AreBestEquipped(Look().things());
    if (!isAnyFitting && Look().things().CanEnhanceAll()) return PointAt(*enhanceAllBtn).Forget();
    ShowHowToFillSocket();
}

void SocketedSheet::ShowHowToFillSocket() {
    if (!AreBestEquipped(Look().things())) return PointAt(*quickEquipBtn).Forget();
    UIService::ShowToastNotification(LocalizeService::GetLocalizedString(fmt::format("more_{}", engine::EnumName(Look().type))));
}

Task<> SocketedSheet::PointAt(const BaseButtonUI& button) {
    constexpr double kSeconds = 3;
    engine::Life& life = _tutorialHandLife.Restart();
    co_await engine::Frames(3, life);
    handTutorial->PointAt(button.Owner(), TutorialHandDirection::left_up);
    co_await engine::Delay(engine::Unscaled{kSeconds}, life);
    handTutorial->Hide();
}

void SocketedSheet::ShowTutorialHand() {
    _isInTutorial = true;
    _tutorialHandLife.Restart();
    PointAtCardOrSocket().Forget();
}

void SocketedSheet::HideTutorialHand() {
    _isInTutorial = false;
    _tutorialHandLife.End();
    handTutorial->Hide();
}

Task<> SocketedSheet::PointAtCardOrSocket() {
    handTutorial->Hide();
    co_await engine::Frames(3, _tutorialHandLife);
    if (picker->IsPicking()) {
        if (SocketUI* free = picker->GetFirstFree()) handTutorial->PointAt(free->Owner(), TutorialHandDirection::left_up);
        co_return;
    }
    const int first = Look().things().Ladder().GetFirstOwned();
    for (const auto& one : _elements) {
        if (one->Id() != first) continue;
        scroll->SetNormalized({0, 1});
        handTutorial->PointAt(one->Owner(), TutorialHandDirection::left_up);
    }
}

// ---------------------------------------------------------------- the page of one thing

ModalCollectibleDetail::Content ModalSocketedDetail::GetContent(int id) {
    const SocketedCollection& things = Look().things();
    return {.state = things.GetState(id),
        .name = LocalizeService::GetLocalizedString(Look().nameKey + std::to_string(id)),
        .icon = Look().icon(id),
        .ownedEffect = things.GetSingleOwnedEffectByStats(id),
        .isEquipped = things.Sockets().IsEquipped(id),
        .canRemove = true};
}

void ModalSocketedDetail::OnClickEquip() {
    const int id = _id;
    const MessageId selecting = Look().selecting;
    UIService::CloseModal(Owner(), false);
    Pub(this, selecting, int{id});
}

void ModalSocketedDetail::OnClickRemove() {
    Look().things().UnEquip(_id);
    UIService::CloseModal(Owner(), true);
}
