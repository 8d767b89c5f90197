#include "sidemodes/tower/gameplay_minigame_ui.h"

#include <cmath>

#include "economy/chest_type.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/pool_service.h"
#include "foundation/sound/audio_utility.h"

using engine::Unscaled, engine::Vec2;

static MiniGameService& Tower() { return PlayerService::Of<MiniGameService>(); }

// ---------------------------------------------------------------- rooms

const Sprite* MiniGameHelper::LoadSprite(std::string_view part, MiniGameRoomType roomType) {
    return LoadSpriteService::LoadSprite(fmt::format("tower_{}_{}", part, EnumName(roomType)), "spriteatlas-tower");
}

engine::Color MiniGameHelper::GetTitleColor(MiniGameRoomType roomType) {
    switch (roomType) {
        case MiniGameRoomType::normal: return engine::Color::FromHex(0x81c2ef);
        case MiniGameRoomType::strange: return engine::Color::FromHex(0x96ef81);
        case MiniGameRoomType::special: return engine::Color::FromHex(0xebc7ff);
        case MiniGameRoomType::mysterious: return engine::Color::FromHex(0xea9696);
    }
    return {};
}

std::string MiniGameHelper::GetName(MiniGameRoomType roomType) {
    return LocalizeService::GetLocalizedString(fmt::format("{}_room", EnumName(roomType)));
}

// ---------------------------------------------------------------- a patch

// Shows the saved state of a patch: its fog, or the reward that was found under it.
void Array2DPoint::RefreshData(const PlayerMiniGameWeb& web, bool blowsAway) {
    constexpr Unscaled kTime{0.35};
    reward->Owner().SetActive(web.CanClaim());
    if (web.CanClaim()) reward->InitData(MiniGameService::WithBonus(web.Reward));
    Object& cloud = fog->Owner();
    engine::StopTweens(cloud);
    cloud.alpha = 1;
    cloud.SetScale(1);
    cloud.SetActive(!web.IsOpened || blowsAway);
    if (!web.IsOpened || !blowsAway) return;
    engine::ScaleTo(cloud, {1.5f, 1.5f}, kTime);
    engine::FadeTo(cloud, 0, kTime).Then([this] { fog->Owner().SetActive(false); });
    if (Object* puff = SingleBehaviour::Of<PoolService>().Spawn("impact_normal", Owner().Parent())) {
        puff->JumpTo(Owner().Position());
        engine::Animate(*puff, 0, 1, Unscaled{0.5}, {}).Then([puff = Ref<Object>(puff)] {
            SingleBehaviour::Of<PoolService>().DeSpawn(puff.Get());
        });
    }
}

// ---------------------------------------------------------------- the wall

void GameplayMinigameUI::Created() {
    _place = Owner().Position();
    auto& templates = GetGame().GetTemplates();
    for (int32_t row = 0; row < MiniGameConstant::ROW; ++row)
        for (int32_t col = 0; col < MiniGameConstant::COLUMN; ++col) {
            const Vec2 place = PlaceOf({row, col});
            Object* block = templates.Copy(blockSample->Owner(), blockSample->Owner().Parent());
            Object* point = templates.Copy(sample->Owner(), sample->Owner().Parent());
            block->JumpTo(place);
            point->JumpTo(place);
            point->SetName(fmt::format("{}_{}", row, col));
            _blocks.emplace_back(block->Get<Image>());
            _points.emplace_back(point->Get<Array2DPoint>());
        }
    blockSample->Owner().SetActive(false);
    sample->Owner().SetActive(false);
    Sub(this, MessageId::mini_game_on_show_highlight, [this](const Message& m) {
        if (!m.As<bool>()) UpdateHighLight({}, false);
    });
}

Vec2 GameplayMinigameUI::PlaceOf(Array2DIndex index) const {
    constexpr float kMiddle = (MiniGameConstant::COLUMN - 1) / 2.f;
    return {(static_cast<float>(index.col) - kMiddle) * cell, (kMiddle - static_cast<float>(index.row)) * cell};
}

std::optional<Array2DIndex> GameplayMinigameUI::IndexAt(Vec2 finger) const {
    const Vec2 at = patches->WorldPlace().Inverse() * finger - PlaceOf({0, 0});
    const Array2DIndex index{static_cast<int32_t>(std::lround(-at.y / cell)), static_cast<int32_t>(std::lround(at.x / cell))};
    return index.IsOnBoard() ? std::optional(index) : std::nullopt;
}

void GameplayMinigameUI::ShowFloor() {
    const MiniGameRoomType room = Tower().GetCurrentRoomType();
    wall->SetSprite(MiniGameHelper::GetBoard(room));
    for (const auto& block : _blocks) block->SetSprite(MiniGameHelper::GetBlockSprite(room));
    for (int32_t row = 0; row < MiniGameConstant::ROW; ++row)
        ShowFogPatches(MiniGameService::Reach(MoneyType::mini_game_magic_wand, {row, 0}), false);
    ShowChest();
}

void GameplayMinigameUI::ShowFogPatches(const std::vector<Array2DIndex>& indexes, bool blowsAway) {
    for (const Array2DIndex index : indexes) {
        const PlayerMiniGameWeb* web = Tower().GetWeb(index);
        if (!web) continue;
        PointOf(index).RefreshData(*web, blowsAway);
        _blocks[RowMajorIndex(index)]->color = web->IsOpened ? clearedColor : engine::Color();
    }
}

void GameplayMinigameUI::ShowChest() {
    const auto& indexes = Tower().GetIndexesOwnChest();
    const bool isGate = Tower().IsClaimedRewardChest();
    chest->Owner().SetActive(!isGate && std::ranges::any_of(indexes, [](Array2DIndex index) { return Tower().IsOpenWeb(index); }));
    gate->Owner().SetActive(isGate);
    if (indexes.empty()) return;
    Vec2 middle;
    for (const Array2DIndex index : indexes) middle = middle + PlaceOf(index) * (1.f / static_cast<float>(indexes.size()));
    const RarityEnum grade = Tower().GetChestStartGrade();
    const auto kind = grade >= RarityEnum::rare ? MiniGameChestType::silver : MiniGameChestType::wooden;
    chest->SetSprite(LoadSpriteService::LoadTowerChestIcon(kind));
    chest->Owner().JumpTo(middle);
    chest->Owner().SetScale(std::sqrt(static_cast<float>(indexes.size())));
    gate->SetSprite("tower/gate");
    gate->Owner().JumpTo(PlaceOf(indexes.front()));
}

void GameplayMinigameUI::OpenIndexes(const std::vector<Array2DIndex>& indexes) {
    if (indexes.empty()) return;
    Sound::PlayUISound(Sound::AudioClipName::fog_away);
    ShowChest();  // on a scripted floor the chest may have appeared just now
    ShowFogPatches(indexes, true);
}

Task<> GameplayMinigameUI::Climb() {
    constexpr Unscaled kGoes{0.3}, kComes{0.4};
    const Vec2 way{0, cell * 1.5f};
    engine::FadeTo(Owner(), 0, kGoes);
    co_await engine::MoveTo(Owner(), _place - way, kGoes, {.ease = engine::EaseType::CubicEaseIn}).Wait(WhileShown());
    ShowFloor();
    Owner().JumpTo(_place + way);
    engine::FadeTo(Owner(), 1, kComes);
    co_await engine::MoveTo(Owner(), _place, kComes, {.ease = engine::EaseType::BackEaseOut}).Wait(WhileShown());
}

// ---------------------------------------------------------------- touches

void GameplayMinigameUI::OnUp(const engine::PointerEvent& e) {
    UpdateHighLight({}, false);
    if (const auto index = IndexAt(e.position)) onTap(*index);
}

void GameplayMinigameUI::HoldTool(MoneyType held, Vec2 finger) {
    const auto index = IndexAt(finger);
    const auto reach = index ? MiniGameService::Reach(held, *index) : std::vector<Array2DIndex>();
    UpdateHighLight(reach, Tower().CanClear(reach));
}

void GameplayMinigameUI::UpdateHighLight(const std::vector<Array2DIndex>& indexes, bool canOpen) {
    for (const Array2DIndex index : std::exchange(_lastIndexHighlight, indexes)) PointOf(index).light->Owner().SetActive(false);
    for (const Array2DIndex index : indexes) {
        PointOf(index).light->Owner().SetActive(true);
        PointOf(index).light->color = canOpen ? canOpenColor : openedColor;
    }
}
