#include "sidemodes/mine/mine_market.h"

#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/progress.h"

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }

// Shows why a purchase was refused. When crystals are missing, MinerService has already opened the special pack's page.
static void ShowRefusal(ResultCode code) {
    if (!code.IsSuccess() && code != LogicCode::NOT_ENOUGH_RESOURCES) UIService::ShowLogicCodePopup(code.LogicCode);
}

// ---------------------------------------------------------------- recruits

void MinerHeroRecruitUI::Created() {
    nextBtn->onClick = [this] { Select(_heroSelectingIndex + 1); };
    backBtn->onClick = [this] { Select(_heroSelectingIndex - 1); };
    recruitBtn->onClick = [this] {
        const ResultCode code = Mine().OnRecruitHero(HeroId());
        if (code.IsSuccess()) Sound::PlayUISound(Sound::AudioClipName::recruit);
        ShowResult(code);
    };
    claimBtn->onClick = [this] { ShowResult(Mine().OnClaimRecruitHero(HeroId())); };
}

void MinerHeroRecruitUI::ShowResult(ResultCode code) {
    ShowRefusal(code);
    ReloadData();
}

int MinerHeroRecruitUI::HeroId() const { return Mine().Config().heroRecruits.at(static_cast<size_t>(_heroSelectingIndex)).heroId; }

void MinerHeroRecruitUI::InitData() {
    const auto& heroes = Mine().Config().heroRecruits;
    const PlayerMinerHeroRecruit* onRun = Mine().IsHaveAnyHeroRecruiting();
    const auto index = onRun ? std::ranges::find(heroes, onRun->HeroType, &MinerHeroRecruitCsv::heroId) : heroes.begin();
    Select(static_cast<int>(index - heroes.begin()));
}

void MinerHeroRecruitUI::Select(int index) {
    const int count = static_cast<int>(Mine().Config().heroRecruits.size());
    if (count == 0) return;
    _heroSelectingIndex = (index + count) % count;
    HeroLooks::ShowFigure(*heroSpine, HeroId());
    heroNameTxt->Set(HeroLooks::Name(HeroId()));
    heroRarityImg->SetSprite(LoadSpriteService::LoadHeroRarityIcon(PlayerService::Of<HeroService>().GetHeroRarity(HeroId())));
    ReloadData();
}

void MinerHeroRecruitUI::ReloadData() {
    const MinerHeroRecruitCsv* row = Mine().Config().heroRecruitMap.Find(HeroId());
    if (!row) return;
    const PlayerMinerHeroRecruit recruit = Mine().GetPlayerHeroRecruit(row->heroId);
    const bool hasStayed = recruit.HeroRecruitState == MinerHeroRecruitState::done;
    const int left = std::max(0, Mine().RecruitRequire(*row) - recruit.HeroRecruitNumber);
    descriptionTxt->Set(LocalizeService::GetLocalizedString(
        hasStayed ? "miner_recruit_stays" : "miner_recruit_require_x", {row->timeRecruit / 3600, left}));
    LoadButtons(*row, recruit);
    LoadProgress(*row, recruit);
}

void MinerHeroRecruitUI::LoadButtons(const MinerHeroRecruitCsv& row, const PlayerMinerHeroRecruit& recruit) {
    using enum MinerHeroRecruitState;
    const MinerHeroRecruitState state = recruit.HeroRecruitState;
    recruitBtn->Owner().SetActive(state == available_to_recruit);
    claimBtn->Owner().SetActive(state == done_not_claim);
    recruitingBtn->SetActive(state == recruiting);
    claimedBtn->SetActive(state == done);
    MinerService::MARKET.ShowPrice(*recruitBtn, row.cost);
    if (Mine().IsHaveAnyHeroRecruiting()) recruitBtn->SetSprite(false);
    if (state != recruiting) return;
    const auto goOn = [this] {
        if (const auto* shown = Mine().Config().heroRecruitMap.Find(HeroId()))
            LoadProgress(*shown, Mine().GetPlayerHeroRecruit(shown->heroId));
    };
    recruitingTimeRemainUI->SetData(
        recruit.HeroRecruitTimeFinish - TimeService::CurrentTime(), [this] { ReloadData(); }, true, goOn);
}

void MinerHeroRecruitUI::LoadProgress(const MinerHeroRecruitCsv& row, const PlayerMinerHeroRecruit& recruit) {
    using enum MinerHeroRecruitState;
    const auto runs = static_cast<float>(recruit.HeroRecruitNumber), needed = static_cast<float>(Mine().RecruitRequire(row));
    if (recruit.HeroRecruitState != recruiting) {
        const float share = recruit.HeroRecruitState == done ? 1 : std::min(runs / needed, 1.f);
        FillBar(*currentProgressFill, share);
        FillBar(*nextProgressFill, share);
        return progressTxt->Set(engine::Format("<color=#FFFFFF>{0:N2}%</color>", {share * 100}));
    }
    const float left = static_cast<float>((recruit.HeroRecruitTimeFinish - TimeService::CurrentTime()).TotalSeconds()) / row.timeRecruit;
    const float now = (runs + 1 - left) / needed, next = (runs + 1) / needed;
    FillBar(*currentProgressFill, now);
    FillBar(*nextProgressFill, next);
    progressTxt->Set(engine::Format("<color=#FFFFFF>{0:N2}%</color> + <color=#00FF00>{1:N2}%</color>", {now * 100, (next - now) * 100}));
}

// ---------------------------------------------------------------- the market

void UIMarketItemElement::InitData(const PlayerMinerMarketItem& item, std::function<void(const PlayerMinerMarketItem&)> onBuy) {
    Show(MinerService::MARKET, item.ItemSelling, item.IsSold, item.Cost, [item, onBuy = std::move(onBuy)] { onBuy(item); });
}

void MinerMarketItemUI::Created() {
    _allElements.SetTemplate(*itemSample);
    refreshBtn->onClick = [this] {
        const ResultCode code = Mine().OnMarketItemRefresh();
        if (code == LogicCode::MINER_MARKET_ITEM_PACK_IS_NOT_PURCHASED_YET) return MinerService::ShowPopupBuyCrystalBundle();
        ShowRefusal(code);
        InitData();
    };
}

void MinerMarketItemUI::InitData() {
    const bool hasPack = Mine().IsPurchasesSpecialPack();
    lockRefreshIcon->SetActive(!hasPack);
    refreshBtn->SetSprite(hasPack && Mine().CanRefreshMarket());
    _allElements.Clear();
    for (const PlayerMinerMarketItem& item : Mine().GetMarketItems())
        _allElements.Next().InitData(item, [this](const PlayerMinerMarketItem& shown) { Buy(shown); });
    timeRemainUI->SetData(TimeService::GetTimeRemainEndOfDay());
}

void MinerMarketItemUI::Buy(const PlayerMinerMarketItem& item) {
    ShowRefusal(Mine().OnMarketItemPurchase(item));
    InitData();
}

// ---------------------------------------------------------------- the page with both

void ModalMinerMarket::Created() {
    heroRecruitBtn->onClick = [this] { Initialize(MineSheetType::HERO_RECRUIT); };
    marketItemBtn->onClick = [this] { Initialize(MineSheetType::MARKET_ITEM); };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::crystal) ReloadData();
    });
}

void ModalMinerMarket::Initialize(MineSheetType sheet) {
    const bool isMarket = sheet == MineSheetType::MARKET_ITEM;
    engine::MoveTo(*buttonSlider, {isMarket ? anchoredSwitchBtn : -anchoredSwitchBtn, buttonSlider->Position().y}, engine::Unscaled{0.25f});
    heroRecruit->Owner().SetActive(!isMarket);
    marketItem->Owner().SetActive(isMarket);
    if (isMarket) marketItem->InitData();
    else heroRecruit->InitData();
}

void ModalMinerMarket::ReloadData() {
    if (marketItem->IsActive()) marketItem->InitData();
    if (heroRecruit->IsActive()) heroRecruit->ReloadData();
}
