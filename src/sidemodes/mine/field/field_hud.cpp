#include "sidemodes/mine/field/field_hud.h"

#include "battle/gameplay_mode_controller.h"
#include "foundation/game_speed.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/pool_service.h"

using engine::Scaled;

static MinerService& Mine() { return PlayerService::Of<MinerService>(); }

Task<> ManagerModeMine::OnOpenModeAsync() {
    ManagerModeBase::OnOpenMode();
    co_await OpenScreen(ScreenType::screen_mine);
}

// ---------------------------------------------------------------- supplies and tools

void ItemConsumableUI::Initialize(ItemConsumableType type) {
    _type = type;
    icon->SetSprite(LoadSpriteService::LoadMinerIconItemConsumable(type));
    useBtn->onClick = [type] { Pub(nullptr, MessageId::on_mine_use_item_consumable, type); };
    Sub(this, MessageId::on_miner_item_consumable_update, [this](const Message& m) { HandleItemUpdate(m.As<ItemConsumableType>()); });
    HandleItemUpdate(type);
}

void ItemConsumableUI::HandleItemUpdate(ItemConsumableType type) {
    if (type == _type) quantityTxt->Set(std::to_string(Mine().RecordForPlayField().GetItemConsumable(type)));
}

void ItemNonConsumableElementUI::Initialize(ItemNonConsumableType type) {
    const auto show = [this, type] {
        levelTxt->Set(fmt::format("{}: {}", EnumName(type), Mine().RecordForPlayField().GetItemNonConsumableLevel(type)));
    };
    for (const auto& button : {addBtn, subBtn})
        button->onClick = [type, show] {
            Pub(nullptr, MessageId::on_miner_item_non_consumable_cheat, type);
            show();
        };
    show();
}

// ---------------------------------------------------------------- gains

void MineItemGetUI::InitData(int quantity, const engine::Sprite* picture) {
    content->Set(quantity > 0 ? fmt::format("+{}", quantity) : std::to_string(quantity));
    content->color = quantity > 0 ? addColor : lossColor;
    icon->SetSprite(picture);
    RiseAndFade().Forget();
}

Task<> MineItemGetUI::RiseAndFade() {
    Owner().alpha = 1;
    Owner().JumpTo({0, 0});
    co_await engine::MoveTo(Owner(), {0, endValueY}, Scaled{timeFadeIn}).Wait(WhileShown());
    co_await engine::Delay(Scaled{timeShow}, *this);
    co_await engine::FadeTo(Owner(), 0, Scaled{timeFadeOut}).Wait(WhileShown());
    SingleBehaviour::Of<PoolService>().DeSpawn(this);
}

void MinerGameplayUIManager::OnGetObject(const ObjectHookData& data) {
    if (data.quantity == 0) return;
    Object* label = SingleBehaviour::Of<PoolService>().Spawn(gainSample->Owner(), gainSample->Owner().Parent());
    if (!label) return;
    label->SetActive(true);
    label->Get<MineItemGetUI>()->InitData(
        data.quantity, data.isMoney ? LoadSpriteService::LoadMineIconMoney()
                                    : LoadSpriteService::LoadMinerIconItemConsumable(static_cast<ItemConsumableType>(data.id)));
}

// ---------------------------------------------------------------- a level

Task<> MinerGameplayUIManager::Initialize(Args) {
    quitBtn->onClick = [this] { OnClickQuit(); };
    cheatBtn->onClick = [this] {
        timeRemainUi->DisplayTimeOnly({});
        Pub(nullptr, MessageId::on_mine_run_out_of_time);
    };
    gainSample->Owner().SetActive(false);
    _itemConsumableUis.SetTemplate(*itemConsumableSample);
    for (const auto& item : engine::EnumMembers<ItemConsumableType>())
        _itemConsumableUis.Next().Initialize(static_cast<ItemConsumableType>(item.value));
    _tools.SetTemplate(*toolSample);
    for (const auto& tool : engine::EnumMembers<ItemNonConsumableType>())
        _tools.Next().Initialize(static_cast<ItemNonConsumableType>(tool.value));
    timePoisonUI->Owner().SetActive(false);
    LoadLevel({});
    Sub(this, MessageId::on_mine_spawn, [this](const Message& m) { LoadLevel(m.As<MineSpawnMessage>()); });
    Sub(this, MessageId::on_mine_start_count_down, [this](const Message&) { StartCountDown(); });
    Sub(this, MessageId::on_mine_update_gold, [this](const Message&) { UpdateGold().Forget(); });
    Sub(this, MessageId::on_mine_get_poison, [this](const Message& m) { StartPoison(m.As<float>()); });
    Sub(this, MessageId::on_mine_add_poison, [this](const Message& m) { timePoisonUI->AddTime(Duration::FromSeconds(m.As<float>())); });
    Sub(this, MessageId::on_mine_finish_level, [this](const Message&) { timePoisonUI->Owner().SetActive(false); });
    return {};
}

void MinerGameplayUIManager::LoadLevel(const MineSpawnMessage& level) {
    _level = level;
    clockHand->SwitchOn(false);
    timeRemainUi->DisplayTimeOnly(Duration::FromSeconds(level.timeRemain));
    levelTxt->Set(LocalizeService::GetLocalizedString("level_x", {level.level}));
    targetScoreTxt->Set(std::to_string(level.targetScore));
    ShowScore();
    for (const auto& member : engine::EnumMembers<ItemConsumableType>())
        for (const auto& item : _itemConsumableUis) item->HandleItemUpdate(static_cast<ItemConsumableType>(member.value));
}

void MinerGameplayUIManager::StartCountDown() {
    clockHand->SwitchOn(true);
    timeRemainUi->SetData(
        Duration::FromSeconds(_level.timeRemain), [] { Pub(nullptr, MessageId::on_mine_run_out_of_time); }, false, {}, true);
}

// Shows the new score after half a second, when the gold has arrived.
Task<> MinerGameplayUIManager::UpdateGold() {
    co_await engine::Delay(Scaled{0.5}, *this);
    ShowScore();
}

void MinerGameplayUIManager::ShowScore() {
    const int gold = Mine().RecordForPlayField().Gold;
    scoreTxt->Set(std::to_string(gold));
    scoreTxt->color = gold >= _level.targetScore ? passColor : usualColor;
}

void MinerGameplayUIManager::StartPoison(float seconds) {
    timePoisonUI->Owner().SetActive(true);
    timePoisonUI->SetData(Duration::FromSeconds(seconds), [this] {
        timePoisonUI->Owner().SetActive(false);
        Pub(nullptr, MessageId::on_mine_remove_poison);
    });
}

void MinerGameplayUIManager::OnClickQuit() {
    const auto goOn = [] { GameSpeed::Clear(SpeedSource::Question); };
    const auto leave = [goOn] {
        goOn();
        Singleton::Of<GameplayModeController>().OpenGameplayMode(GameplayMode::campaign);
    };
    UIService::OpenModalPopupWarning(leave, LocalizeService::GetLocalizedString("are_you_sure_to_quit_mine"), goOn, true, true, true)
        .Forget();
    GameSpeed::Set(SpeedSource::Question, 0);
}
