#include "growth/zodiac/zodiac_views.h"

#include <algorithm>

#include "economy/money_service.h"
#include "economy/pet_type.h"
#include "engine/format.h"
#include "engine/scoped_flag.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"
#include "foundation/utility_game.h"
#include "heroes/hero_service.h"
#include "heroes/roster/hero_looks.h"
#include "uikit/ads_service.h"
#include "uikit/close_pages_and_go.h"

extern const ModalType modal_zodiac_type, modal_zodiac_instruction, modal_not_enough_zodiac_ticket, modal_zodiac_show_rewards;

static ZodiacService& Stars() { return PlayerService::Of<ZodiacService>(); }
static MoneyService& Money() { return PlayerService::Of<MoneyService>(); }
static std::string StarName(int starId) { return Localized("zodiac_star_name_" + std::to_string(starId)); }
static std::string Percent(float share) { return BigNumber(UnitType::normal, share).GetValueTextInPercent(); }

// Makes the view of a constellation with its stars and lines. Null if there is no template for it.
static ZodiacTypeElement* MakeFigure(Object& content, ZodiacType type) {
    Object* figure = content.GetGame().GetTemplates().Make(std::string(EnumName(type)) + "_type", &content);
    return figure ? figure->Get<ZodiacTypeElement>() : nullptr;
}

// ---------------------------------------------------------------- the main page of the zodiac

void ZodiacElement::Created() {
    zodiacBtn->onClick = [this] { UIService::OpenModal(modal_zodiac_type, {zodiacType}, {.playAnimation = false}); };
    nameTxt->Set(Localized(EnumName(zodiacType)));
    if (ZodiacTypeElement* figure = MakeFigure(*content, zodiacType)) figure->Show(false);
    Sub(this, MessageId::zodiac_notification_change, [this](const Message&) { UpdateRedDot(); });
    UpdateRedDot();
}

void ZodiacElement::UpdateRedDot() { notification->SetActive(Stars().CanNotificationInZodiac(zodiacType)); }

void ZodiacLevelBlock::Created() {
    for (const MessageId id : {MessageId::zodiac_exp_change, MessageId::zodiac_level_change})
        Sub(this, id, [this](const Message&) { Load(); });
}

void ZodiacLevelBlock::Load() {
    const int level = Stars().GetZodiacLevel();
    const auto [exp, needed] = Stars().GetZodiacCurrentExpByMaxExp();
    const bool isMax = level >= Stars().GetZodiacMaxLevel();
    levelTxt->Set(std::to_string(level));
    expTxt->Set(isMax ? Localized("max_level_reach") : engine::Format("{0}/{1}", {exp, needed}));
    FillBar(*expFill, isMax || needed <= 0 ? 1 : static_cast<float>(exp) / static_cast<float>(needed));
    const ZodiacLevelCsv* row = Stars().ZodiacConfig().GetZodiacMainBuffByLevel(level);
    if (atkValueTxt) atkValueTxt->Set("+" + Percent(row ? row->attackBuff : 0));
    if (hpValueTxt) hpValueTxt->Set("+" + Percent(row ? row->hpBuff : 0));
}

void ModalZodiacMain::Created() {
    infoBtn->onClick = [] { UIService::OpenModal(modal_zodiac_instruction); };
    quitBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    zodiacRollX1Btn->onClick = [this] { OnClickZodiacRoll(); };
    zodiacRollX20Btn->onClick = [this] { Roll(ZodiacConstant::ZODIAC_ROLL_MAX_NUMBER); };
    zodiacRollAdBtn->onClick = [] {
        PlayerService::Of<AdsService>().ShowAd(
            [](bool isWatched) {
                const ResultCode result = isWatched ? Stars().OnWatchAdGetTicket() : ResultCode();
                if (!result.IsSuccess()) UIService::ShowLogicCodePopup(result.LogicCode);
            },
            AdPlacementType::zodiac_ad_ticket, "");
    };
    shopBtn->onClick = [] {
        constexpr int kPackId = 10;
        ClosePagesAndGo(DirectionType::shop_special, kPackId);
    };
    rollScene->onClick = [this] { ShowRewards(); };
    cheatTicketBtn->onClick = [] { Money().AddMoney(MoneyType::zodiac_ticket, ZodiacConstant::ZODIAC_ROLL_MAX_NUMBER); };
    lamps->onHappening = [this](const engine::PuppetHappening& h) {
        if (h.kind == engine::PuppetHappening::Completed) ShowRewards();
        else if (h.name == "found") ShowFoundStar();
    };
    Sub(this, MessageId::money_change, [this](const Message& m) {
        if (m.As<MoneyType>() == MoneyType::zodiac_ticket) LoadButtons();
    });
    Sub(this, MessageId::shop_special_purchase_success, [this](const Message&) { LoadButtons(); });
}

Task<> ModalZodiacMain::Initialize(Args) {
    rollScene->Owner().SetActive(false);
    LoadButtons();
    return {};
}

void ModalZodiacMain::LoadButtons() {
    const int tickets = Money().GetMoney(MoneyType::zodiac_ticket).GetValueInInteger();
    const bool isForAd = Stars().CanWatchAdGetTicket();
    zodiacRollX20Btn->Owner().SetActive(tickets >= ZodiacConstant::ZODIAC_ROLL_MAX_NUMBER);
    zodiacRollX20Btn->SetData("x" + std::to_string(ZodiacConstant::ZODIAC_ROLL_MAX_NUMBER), true, false);
    zodiacRollAdBtn->Owner().SetActive(isForAd);
    zodiacRollX1Btn->Owner().SetActive(!isForAd);
    zodiacRollX1Btn->SetData("x" + std::to_string(ZodiacConstant::ZODIAC_ROLL_MIN_NUMBER), tickets > 0, tickets < 1);
    shopBtn->Owner().SetActive(!Stars().IsPackBuffBought());
}

void ModalZodiacMain::OnClickZodiacRoll(Action afterFinishRoll) {
    if (!Money().IsHaveEnoughMoney(MoneyType::zodiac_ticket, ZodiacConstant::ZODIAC_ROLL_MIN_NUMBER))
        return UIService::OpenModal(modal_not_enough_zodiac_ticket);
    _afterFinishRoll = std::move(afterFinishRoll);
    Roll(ZodiacConstant::ZODIAC_ROLL_MIN_NUMBER);
}

void ModalZodiacMain::Roll(int number) {
    if (!_rewards.empty() || _isOpeningRewards) return;  // the rewards of the last roll have not been shown yet
    ResultCodeWithRewards result = Stars().OnRollZodiac(number);
    if (!result.IsSuccess()) return UIService::ShowLogicCodePopup(result.LogicCode);
    _rewards = std::move(result.Rewards);
    if (Stars().IsSkipAnim()) ShowRewards();
    else PlayAnimRoll();
}

void ModalZodiacMain::PlayAnimRoll() {
    engine::StopTweens(rollScene->Owner());
    rollScene->Owner().alpha = 1;
    rollScene->Owner().SetActive(true);
    foundLight->Owner().SetActive(false);
    if (!lamps->Player().Play(2, animName, false, 0)) ShowRewards();
}

void ModalZodiacMain::ShowFoundStar() {
    if (_rewards.empty()) return;  // the player has skipped the animation, which goes on until it has faded
    RarityEnum best = RarityEnum::none;
    for (const ResourceItem& item : _rewards)
        if (item.ResourceType == ResourceType::zodiac_star) best = std::max(best, Stars().GetStarRarity(item.ResourceId));
    foundLight->color = RarityService::GetColor(best);
    foundLight->Owner().SetActive(true);
    foundLight->Owner().SetScale(0.1f);
    engine::ScaleTo(foundLight->Owner(), {1, 1}, engine::Unscaled{0.35}, {.ease = engine::EaseType::BackEaseOut});
    Sound::PlayUISound(AudioClipName::star_found);
}

void ModalZodiacMain::ShowRewards() {
    if (_rewards.empty()) return;
    // The dark scene fades while the list of rewards dims the page: without it the page would flash up in between.
    engine::FadeTo(rollScene->Owner(), 0, engine::Unscaled{0.2}).Then([this] { rollScene->Owner().SetActive(false); });
    const Action afterwards = std::exchange(_afterFinishRoll, {});
    if (afterwards) afterwards();
    OpenRewards(this, std::exchange(_rewards, {})).Forget();
}

// Opens the list of rewards in the next frame, so that it does not count as opened by the player's tap. A modal that a tap opens is refused while
// another one opens or closes, and this list must not be lost.
Task<> ModalZodiacMain::OpenRewards(Ref<ModalZodiacMain> page, std::vector<ResourceItem> rewards) {
    const engine::ScopedFlag showing(page->_isOpeningRewards, *page);
    co_await engine::NextFrame(engine::Game::Current().Forever());
    co_await UIService::OpenModalAsync(modal_zodiac_show_rewards, {rewards});
}

void ModalZodiacMain::DidPopExit(Args args) {
    ShowRewards();
    Modal::DidPopExit(args);
}

void ModalZodiacMain::ShowTutorialZodiacType(int starId) {
    const ZodiacStarConfigCsv* star = Stars().ZodiacConfig().GetStarConfigData(starId);
    const auto element = std::ranges::find_if(zodiacElements, [star](const auto& e) { return star && e->zodiacType == star->zodiacType; });
    if (element == zodiacElements.end()) return;
    UtilityGame::ScrollToCenter(*scrollRect, (*element)->Owner());
    handTutorial->PointAt((*element)->Owner(), TutorialHandDirection::right_up);
}

// ---------------------------------------------------------------- a figure's page

Task<> ModalZodiacType::Initialize(Args args) {
    _type = args.Or(0, ZodiacType::aries);
    zodiacTitleTxt->Set(Localized(EnumName(_type)));
    _element = MakeFigure(*zodiacContent, _type);
    if (_element) {
        const engine::Vec2 scale = _element->Owner().Scale();
        _element->Show(true);
        _element->Owner().SetScale(0.f);
        engine::ScaleTo(_element->Owner(), scale, engine::Unscaled{0.5}, {.ease = engine::EaseType::BackEaseOut});
    }
    ShowBuff();
    return {};
}

void ModalZodiacType::ShowBuff() {
    const ZodiacTypeBuffCsv* buff = Stars().ZodiacConfig().GetZodiacTypeBuffData(_type);
    zodiacBuffTxt->Set(buff ? buff->GetEffectData().GetDescription() : std::string());
    zodiacBuffTxt->color = Stars().IsUnLockAllStarInZodiacType(_type) ? unlockedColor : lockedColor;
}

void ModalZodiacType::ShowTutorialHandAtStar(int starId) {
    const ZodiacSmallStar* star = _element ? _element->GetStar(starId) : nullptr;
    if (star) handTutorial->PointAt(star->Owner(), TutorialHandDirection::left_up);
}

// ---------------------------------------------------------------- a star's page

void StarElement::Created() {
    starBtn->onClick = [this] { Pub(this, MessageId::zodiac_star_id_select, _starId); };
    Sub(this, MessageId::zodiac_star_id_select, [this](const Message& m) { selectingObj->SetActive(m.As<int>() == _starId); });
    Sub(this, MessageId::zodiac_equip_change, [this](const Message& m) {
        if (m.As<int>() == _starId) InitData(_starId);
    });
}

void StarElement::InitData(int starId) {
    _starId = starId;
    const ZodiacStarConfigCsv* row = Stars().ZodiacConfig().GetStarConfigData(starId);
    const PlayerStar* star = Stars().GetPlayerStar(starId);
    const bool hasItem = star && star->HasItem();
    rarityIcon->SetSprite(LoadSpriteService::LoadZodiacStar(starId));
    rarityIcon->Owner().greyed = !star;
    lockIcon->SetActive(!star);
    levelTxt->Owner().SetActive(star != nullptr);
    if (star) levelTxt->Set(Localized("lv_x", {star->Level}));
    plusIcon->SetActive(star && !hasItem);
    equipItemIcon->Owner().SetActive(hasItem);
    if (hasItem && row) equipItemIcon->SetSprite(ZodiacService::GetItemEquipSprite(row->equipItemType, star->EquippedItemId));
}

void EquipItemElement::Created() {
    card->SetOnClick([this](int itemId) { Pub(this, MessageId::zodiac_equip_item_select, itemId); });
    Sub(this, MessageId::zodiac_equip_item_select, [this](const Message& m) { card->SelectItem(m.As<int>()); });
}

void EquipItemElement::InitData(int starId, const ZodiacStarConfigCsv& star, int itemId, bool isEquipped) {
    const ZodiacService::Item item = ZodiacService::GetItem(star.equipItemType, itemId);
    card->SetId(itemId);
    card->icon->SetSprite(ZodiacService::GetItemEquipSprite(star.equipItemType, itemId));
    card->holderRarity->SetSprite(star.equipItemType == ZodiacEquipType::hero_id
                                      ? HeroLooks::RarityFrame(PlayerService::Of<HeroService>().GetHeroRarity(itemId))
                                      : LoadSpriteService::LoadHolderRaritySprite(item.rarity));
    card->equippedObj->SetActive(isEquipped);
    card->SetLockObj(item.isOwned);
    card->levelTxt->Set(item.isOwned ? Localized("lv_x", {item.level}) : Localized("unowned"));
    card->levelTxt->color = item.isOwned && item.level < star.equipItemLevel ? lowLevel : engine::Color();
    card->SelectItem(ZodiacConstant::STAR_EQUIPPED_ITEM_NONE);
}

void ModalZodiacStar::Created() {
    _items.SetTemplate(*equipItemElement);
    equipBtn->onClick = [this] {
        const ResultCode result = Stars().OnEquipItemToStar(_starId, _itemId);
        // One message for every refusal: it says what the star asks for.
        result.IsSuccess() ? void(Sound::PlayUISound(AudioClipName::equip))
                           : UIService::ShowLogicCodePopup(static_cast<int>(LogicCode::ZODIAC_ITEM_EQUIP_NOT_ENOUGH_LEVEL));
    };
    removeBtn->onClick = [this] { Stars().OnUnEquipItemFromStar(_starId); };
    Sub(this, MessageId::zodiac_star_id_select, [this](const Message& m) { OnSelectStar(m.As<int>()); });
    Sub(this, MessageId::zodiac_equip_item_select, [this](const Message& m) {
        _itemId = m.As<int>();
        LoadEquipButtons();
    });
    Sub(this, MessageId::zodiac_equip_change, [this](const Message& m) {
        const int chosen = _itemId;
        OnSelectStar(m.As<int>());
        Pub(this, MessageId::zodiac_equip_item_select, chosen);
    });
}

Task<> ModalZodiacStar::Initialize(Args args) {
    const int starId = args.Or(0, ZodiacConstant::ROLL_FIRST_STAR_GUARDIAN);
    const ZodiacStarConfigCsv* star = Stars().ZodiacConfig().GetStarConfigData(starId);
    if (!star) {
        engine::LogError("Not have data of star {}", starId);
        co_return;
    }
    zodiacNameTxt->Set(Localized(EnumName(star->zodiacType)));
    const std::vector<int>& ids = Stars().ZodiacConfig().GetStars(star->zodiacType);
    for (size_t i = 0; i < stars.size(); ++i) {
        stars[i]->Owner().SetActive(i < ids.size());
        if (i < ids.size()) stars[i]->InitData(ids[i]);
    }
    Pub(this, MessageId::zodiac_star_id_select, starId);
}

void ModalZodiacStar::OnSelectStar(int starId) {
    const ZodiacStarConfigCsv* row = Stars().ZodiacConfig().GetStarConfigData(starId);
    if (!row) return;
    _starId = starId;
    const PlayerStar* star = Stars().GetPlayerStar(starId);
    starNameTxt->Set(StarName(starId));
    starRarityTxt->Set(Localized(EnumName(row->starRarity)));
    starRarityTxt->color = RarityService::GetColor(row->starRarity);
    const ZodiacStarBuffCsv* buff = Stars().ZodiacConfig().GetStarBuffData(starId);
    equippedEffectTxt->Set(
        buff ? buff->GetEffectData(star ? star->Level : ZodiacConstant::STAR_LEVEL_DEFAULT).GetDescription() : std::string());

    const bool isKind = row->equipItemType == ZodiacEquipType::pet_type;
    const std::string which = isKind ? Localized("pet_type_name_" + std::string(EnumName(static_cast<PetType>(row->equipItemId))))
                                     : Localized(EnumName(static_cast<RarityEnum>(std::clamp(row->equipItemId, 0, 6))));
    equippedTypeTxt->Set(Localized(EnumName(row->equipItemType), {which}));
    levelRequireTxt->Set(Localized("from_lv_x", {row->equipItemLevel}));
    _items.Clear();
    for (const int itemId : Stars().GetItemIdStarCanEquip(starId))
        _items.Next().InitData(starId, *row, itemId, star && star->EquippedItemId == itemId);
    Pub(this, MessageId::zodiac_equip_item_select, static_cast<int>(ZodiacConstant::STAR_EQUIPPED_ITEM_NONE));
}

void ModalZodiacStar::LoadEquipButtons() {
    const PlayerStar* star = Stars().GetPlayerStar(_starId);
    const bool isChosen = _itemId != ZodiacConstant::STAR_EQUIPPED_ITEM_NONE;
    const bool isOther = star && isChosen && _itemId != star->EquippedItemId;
    equipBtn->Owner().SetActive(isOther);
    equipBtn->SetSprite(isOther && Stars().CanEquipItem(_starId, _itemId).IsSuccess());
    removeBtn->Owner().SetActive(star && star->HasItem() && !isOther);
    hintTxt->Owner().SetActive(!star || !(star->HasItem() || isOther));
    hintTxt->Set(Localized(star ? "zodiac_choose" : "zodiac_not_found_yet"));
}

// ---------------------------------------------------------------- the rewards of a roll

void ZodiacRewardUI::SetData(const ResourceItem& item) {
    const bool isStar = item.ResourceType == ResourceType::zodiac_star;
    const PlayerStar* star = isStar ? Stars().GetPlayerStar(item.ResourceId) : nullptr;
    const bool isNew = isStar && (!star || star->Level == ZodiacConstant::STAR_LEVEL_DEFAULT);
    holderStar->SetActive(isStar);
    arrowEnhance->SetActive(isStar && !isNew);
    newText->SetActive(isNew);
    iconReward->SetSprite(LoadSpriteService::LoadIcon(item.ResourceType, item.ResourceId));
    valueTxt->Set(item.ResourceBigNumber.GetValueTextInNormal(false));
    valueTxt->Owner().SetActive(!isStar);
    itemNameTxt->Set(Localized(isNew ? "zodiac_get_new_star" : isStar ? "zodiac_get_old_star" : "zodiac_receive_bonus"));
    itemDescriptionTxt->Set(isStar ? StarName(item.ResourceId) : Localized("zodiac_did_not_find_star"));
}

Task<> ModalZodiacShowRewards::Initialize(Args args) {
    skipAnim->Set(Stars().IsSkipAnim(), false);
    skipAnim->onChange = [](bool isOn) { Stars().SetSkipAnim(isOn); };
    _rewards.SetTemplate(*rewardElement);
    for (const ResourceItem& item : args.Or(0, std::vector<ResourceItem>())) _rewards.Next().SetData(item);
    return {};
}

void ModalZodiacShowRewards::DidPushEnter(Args args) {
    Modal::DidPushEnter(args);
    _scrolling = engine::Animate(Owner(), 1, 0, engine::Unscaled{scrollTime}, [this](float place) { scroll->SetNormalized({0, place}); });
}

// ---------------------------------------------------------------- help

Task<> ModalZodiacInstruction::Initialize(Args) {
    nextBtn->onClick = [this] { ShowPage(_page + 1); };
    closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    const Zodiac::ZodiacConfigData& config = Stars().ZodiacConfig();
    _levels.SetTemplate(*levelElement);
    for (const ZodiacLevelCsv& level : config.levels) {
        ZodiacInstructionRow& row = _levels.Next();
        row.firstTxt->Set(std::to_string(level.level));
        row.secondTxt->Set("+" + Percent(level.attackBuff));
        row.thirdTxt->Set("+" + Percent(level.hpBuff));
    }
    _chances.SetTemplate(*gachaElement);
    for (const ZodiacRollRateCsv& roll : config.rollRates) {
        ZodiacInstructionRow& row = _chances.Next();
        row.icon->SetSprite(LoadSpriteService::LoadIcon(roll.reward.resourceType, roll.reward.resourceId));
        row.firstTxt->Set(LocalizeService::GetLocalizeResourceName(roll.reward.resourceType, roll.reward.resourceId));
        row.secondTxt->Set(engine::Format("{0:N2}%", {roll.rate / config.GetTotalRate() * 100}));
    }
    ShowPage(0);
    return {};
}

void ModalZodiacInstruction::ShowPage(size_t page) {
    _page = std::min(page, pages.size() - 1);
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetActive(i == _page);
    nextBtn->Owner().SetActive(_page + 1 < pages.size());
    closeBtn->Owner().SetActive(_page + 1 == pages.size());
}
