#include "uikit/small_widgets.h"

#include <cmath>

#include "economy/money_service.h"
#include "engine/input.h"
#include "engine/templates.h"
#include "foundation/load_sprite_service.h"
#include "foundation/questions.h"
#include "foundation/ui/clickable_text.h"
#include "playerdata/player_service.h"
#include "uikit/unlock_feature_service.h"

using engine::Unscaled, engine::Vec2;

// ---------------------------------------------------------------- traits

void ItemViewIconUI::Started() {
    _imageIcon->SetSprite(LoadSpriteService::LoadTraitSynergyIcon(traitSynergy));
    btnShowSynergyDetail->onClick = [] {
        UIService::OpenModal(ModalType::modal_trait_synergy, {}, {.closeWhenClickOnBackDrop = true, .backDropAlpha = 0.7f});
    };
}

void ItemViewIconUI::SetData(int quantity) {
    _quantity->Set(std::to_string(quantity));
    _quantity->color = quantity > 0 ? activeColor : disableColor;
    _quantity->color.a = _imageIcon->color.a = quantity > 0 ? 1 : disableAlpha;
}

void ClickableTextMeshPro::OnClick(const engine::PointerEvent& e) {
    auto* text = Owner().GetBelow<Text>();
    if (!text) return;
    const Object& box = text->Owner();
    if (const auto* link = text->Layout().LinkAt(box.WorldPlace().Inverse() * e.position - box.LocalRect().Low())) OpenWebAddress(link->id);
}

// ---------------------------------------------------------------- sparkles

Task<> ActivityTouchEffect::Initialize(Args) {
    touchEffect->SetActive(false);
    GetGame().GetInput().onTouch = [self = Ref<ActivityTouchEffect>(this)](const engine::PointerEvent& e) {
        if (self) self->SpawnEffect(e.position);
    };
    return {};
}

void ActivityTouchEffect::Destroyed() { GetGame().GetInput().onTouch = nullptr; }

void ActivityTouchEffect::SpawnEffect(Vec2 position) {
    Object* free = nullptr;
    for (const auto& effect : _allEffects)
        if (effect && !effect->ActiveSelf()) {
            free = effect;
            break;
        }
    if (!free) {
        free = GetGame().GetTemplates().Copy(*touchEffect, &Owner(), false);
        if (!free) return;
        free->blocksInput = false;
        _allEffects.emplace_back(free);
    }
    free->SetWorldPosition(position);
    free->SetActive(true);
}

void SparkleBurst::Enabled() {
    const auto scraps = Owner().Children();
    const float turn = GetGame().Chance().Range(0.f, 6.28f);
    for (size_t i = 0; i < scraps.size(); ++i) {
        Object& scrap = *scraps[i];
        const bool isRing = i == 0;  // the first one widens, the others fly
        const float angle = turn + 6.2831853f * static_cast<float>(i) / static_cast<float>(scraps.size() - 1);
        scrap.alpha = 1;
        scrap.JumpTo({0, 0});
        scrap.SetScale(isRing ? 0.3f : 1);
        if (!isRing) {
            scrap.SetRotation(angle * 57);
            engine::MoveTo(scrap, Vec2{std::cos(angle), std::sin(angle)} * distance * GetGame().Chance().Range(0.7f, 1.f),
                Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseOut});
        }
        engine::ScaleTo(scrap, isRing ? Vec2{1, 1} : Vec2{0.3f, 0.3f}, Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseOut});
        engine::FadeTo(scrap, 0, Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseIn});
    }
    engine::Animate(Owner(), 0, 1, Unscaled{seconds}, {}).Then([self = Ref<Object>(&Owner())] {
        if (self) self->SetActive(false);
    });
}

// ---------------------------------------------------------------- the surprise gift

void UISurpriseGiftBtn::Created() {
    iconBtn->onClick = [] { UIService::OpenActivity(ActivityType::activity_surprise_gift_suggest, {true}); };
    for (const MessageId id : {MessageId::active_surprise_pack, MessageId::on_purchased_surprise_gift, MessageId::end_surprise_gift,
             MessageId::select_snapshot_finish})
        Sub(this, id, [this](const Message&) { LoadData(); });
}

void UISurpriseGiftBtn::LoadData() {
    const std::optional<double> left =
        Singleton::Of<UnlockFeatureService>().IsUnlocked(FeatureType::shop) ? Asked().surpriseGiftSeconds() : std::nullopt;
    iconBtn->Owner().SetActive(left.has_value());
    timeRemainUi->Owner().SetActive(left && *left > 0);
    if (left && *left > 0) timeRemainUi->SetData(Duration::FromSeconds(*left), [this] { iconBtn->Owner().SetActive(false); });
}

// ---------------------------------------------------------------- papers

void NoHigher::Fit() {
    if (!Owner().Parent()) return;
    const float room = Owner().Parent()->Size().y * (Owner().AnchorMax().y - Owner().AnchorMin().y);
    const engine::Vec2 size{Owner().SizeDelta().x, std::min(_usual, height - room)};
    if (size != Owner().SizeDelta()) Owner().SetSizeDelta(size);
}

// ---------------------------------------------------------------- dragging

void ToggleButtonUI::OnDragBegin(const engine::PointerEvent&) {
    _dragging = true;
    Set(true);
    Owner().blocksInput = false;  // what lies below must be found
    _order = std::exchange(Owner().order, _minSortOder);
    Pub(this, MessageId::mini_game_on_show_highlight, true);
}

void ToggleButtonUI::OnDrag(const engine::PointerEvent& e) { Owner().SetWorldPosition(e.position); }
void ToggleButtonUI::OnDragEnd(const engine::PointerEvent&) { OnCancelled(); }

void ToggleButtonUI::OnCancelled() {
    if (!std::exchange(_dragging, false)) return;
    Owner().JumpTo({0, 0});
    Owner().blocksInput = true;
    Owner().order = _order;
    Pub(this, MessageId::mini_game_on_show_highlight, false);
}
