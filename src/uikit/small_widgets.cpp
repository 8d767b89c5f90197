#include "uikit/small_widgets.h"

#include <cmath>

#include "engine/input.h"
#include "engine/templates.h"
#include "foundation/ui/clickable_text.h"

using engine::Unscaled, engine::Vec2;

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
    const float turn = GetGame().GetRandom().Range(0.f, 6.28f);
    for (size_t i = 0; i < scraps.size(); ++i) {
        Object& scrap = *scraps[i];
        const bool isRing = i == 0;  // the first child is a ring that only widens; the others fly apart
        const float angle = turn + 6.2831853f * static_cast<float>(i) / static_cast<float>(scraps.size() - 1);
        scrap.alpha = 1;
        scrap.JumpTo({0, 0});
        scrap.SetScale(isRing ? 0.3f : 1);
        if (!isRing) {
            scrap.SetRotation(angle * 57);
            engine::MoveTo(scrap, Vec2{std::cos(angle), std::sin(angle)} * distance * GetGame().GetRandom().Range(0.7f, 1.f),
                Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseOut});
        }
        engine::ScaleTo(scrap, isRing ? Vec2{1, 1} : Vec2{0.3f, 0.3f}, Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseOut});
        engine::FadeTo(scrap, 0, Unscaled{seconds}, {.ease = engine::EaseType::CubicEaseIn});
    }
    engine::Animate(Owner(), 0, 1, Unscaled{seconds}, {}).Then([self = Ref<Object>(&Owner())] {
        if (self) self->SetActive(false);
    });
}

// ---------------------------------------------------------------- papers

void NoHigher::Fit() {
    if (!Owner().Parent()) return;
    const float room = Owner().Parent()->Size().y * (Owner().AnchorMax().y - Owner().AnchorMin().y);
    const engine::Vec2 size{Owner().SizeDelta().x, std::min(_usualSizeDelta, height - room)};
    if (size != Owner().SizeDelta()) Owner().SetSizeDelta(size);
}
