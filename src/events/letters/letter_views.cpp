#include "events/letters/letter_views.h"

#include "engine/format.h"
#include "engine/tween.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "uikit/close_pages_and_go.h"
#include "uikit/preview_service.h"

extern const ModalType modal_event_letter_gacha;

static EventLetterService& LetterEvent() { return PlayerService::Of<EventLetterService>(); }

void LetterUI::SetData(int id, int quantity) {
    icon->SetSprite(LoadSpriteService::LoadEvenLetter(id));
    icon->Owner().greyed = quantity == 0;
    quantityTxt->Set(engine::Format("x{0}", {quantity}));
}

// ---------------------------------------------------------------- the page of the letters

void ModalEventLetterCollect::Created() {
    _letters.SetTemplate(*letterSample);
    shopBtn->onClick = [] { UIService::OpenModal(modal_event_letter_gacha); };
    gotoDungeonBtn->onClick = [] { ClosePagesAndGo(DirectionType::dungeon); };
    cheatBtn->onClick = [this] {
        for (const LetterConfig& letter : LetterEvent().GetLetterConfigs())
            LetterEvent().OnGetLetter({ResourceType::event_letter_letter, letter.id, 5});
        LoadData();
    };
    exchangeBtn->onClick = [this] { OnClickedExchangeBtn(); };
    Sub(this, MessageId::event_letter_on_gacha, [this](const Message&) { ShowTicketCount(); });
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { LoadData(); });
}

Task<> ModalEventLetterCollect::Initialize(Args) {
    timeRemainUI->SetData(
        LetterEvent().GetTimeRemain(), [] { UIService::CloseAllModals(); }, true);
    LoadData();
    LetterEvent().FirstShowEvent();
    return {};
}

void ModalEventLetterCollect::LoadData() {
    _letters.Clear();
    for (const LetterConfig& letter : LetterEvent().GetLetterConfigs())
        _letters.Next().SetData(letter.id, LetterEvent().GetLetterQuantity(letter.id));
    const int words = LetterEvent().GetNumberCanExchange();
    exchangeBtn->SetData(engine::Format("{0}/1", {words}), words > 0, words <= 0);
    ShowTicketCount();
}

void ModalEventLetterCollect::ShowTicketCount() {
    const int tickets = LetterEvent().GetTicket();
    dialogTicketOwned->SetActive(tickets > 0);
    ticketTxt->Set(engine::Format("x{0}", {tickets}));
}

void ModalEventLetterCollect::OnClickedExchangeBtn() {
    const ResultCode result = LetterEvent().ExchangeTicket();
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    Sound::PlayUISound(AudioClipName::word_complete);
    LoadData();
}

// ---------------------------------------------------------------- the box

void EventLetterItemGachaUI::SetData(const ItemGachaConfig& config) {
    if (config.rewards.empty()) return Owner().SetActive(false);
    const ResourceItem reward = config.rewards.front().ToResourceItem();
    const int left = LetterEvent().GetNumberLeft(config);
    icon->SetSprite(LoadSpriteService::LoadIcon(reward.ResourceType, reward.ResourceId));
    quantityTxt->Set(engine::Format("x{0}", {reward.ResourceBigNumber.GetValueInInteger()}));
    poolTxt->Set(engine::Format("{0}/{1}", {left, config.numberInPool}));
    poolTxt->color = left > 0 ? _usualColor : emptyColor;
    previewBtn->onClick = [reward] { PreviewService::ShowPreview(reward.ResourceType, reward.ResourceId, false, false); };
}

void ModalEventLetterGacha::Created() {
    _itemGachaUis.SetTemplate(*prizeSample);
    gachaBtn->onClick = [this] { OnClickedGachaBtn(); };
    Sub(this, MessageId::select_snapshot_finish, [this](const Message&) { LoadData(); });
}

Task<> ModalEventLetterGacha::Initialize(Args) {
    LoadData();
    return {};
}

void ModalEventLetterGacha::LoadData() {
    _itemGachaUis.Clear();
    for (const ItemGachaConfig& prize : LetterEvent().GetItemGachaConfigs()) _itemGachaUis.Next().SetData(prize);
    const std::string left =
        engine::Format("<color=#FFFF00>{0}</color>/{1}", {LetterEvent().GetNumberLeft(), LetterEvent().MaxNumberGacha()});
    remainPrizesTxt->Set(LocalizeService::GetLocalizedString("remaining_prizes_x", {left}));
    const int tickets = LetterEvent().GetTicket();
    gachaBtn->SetData(engine::Format("{0}/1", {tickets}), tickets > 0, tickets <= 0);
}

void ModalEventLetterGacha::OnClickedGachaBtn() {
    const ResultCode result = LetterEvent().GetItemGacha();
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    Sound::PlayUISound(AudioClipName::prize_box);
    engine::StopTweens(*box);
    engine::Shake(*box, {14, 10}, engine::Unscaled{0.5});
    LoadData();
}
