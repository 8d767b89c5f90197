#include "battle/character/battle_widgets.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <memory_resource>

#include "foundation/pool_service.h"
#include "foundation/singleton.h"

using engine::Scaled;

void BackgroundStatic::LateFrame(float) {
    if (const engine::Camera* camera = engine::Camera::Of(GetGame()))
        Owner().SetWorldPosition({camera->Owner().WorldPosition().x, Owner().WorldPosition().y}, false);
}

// ---------------------------------------------------------------- health

void UiHealthBar::Created() {
    _defaultScale = health->Scale();
    if (const auto* character = Owner().GetAbove<CharacterBridge>()) _characterInstanceId = character->InstanceId();
    Sub(this, MessageId::character_health_change, [this](const Message& message) {
        if (const auto& change = message.As<HealthBarChangeMessage>(); change.InstanceId == _characterInstanceId) OnHealthChange(change);
    });
}

void UiHealthBar::Enabled() {
    _sequence.Stop();  // of a former life
    container->SetActive(alwaysShow);
    _currentPercent = 1;
}

void UiHealthBar::OnHealthChange(const HealthBarChangeMessage& message) {
    const float percent = message.CurrentHealthPercent;
    const Vec2 scale{_defaultScale.x * percent, _defaultScale.y};
    health->SetScale(scale);
    _sequence.Stop();
    if (percent >= _currentPercent) {
        fakeHealth->SetScale(scale);
    } else {
        container->SetActive(true);
        _sequence = ScaleTo(*fakeHealth, scale, Scaled{0.5});
        if (percent <= 0) _sequence.Then([this] { container->SetActive(false); });
    }
    _currentPercent = percent;
}

// ---------------------------------------------------------------- numbers

namespace {

// The fields of the stage on which numbers stand just now.
class NumberFields {
public:
    int Taken(double now) {
        std::erase_if(_until, [now](const auto& field) { return field.second <= now; });
        return static_cast<int>(_until.size());
    }
    // The middle of the free field that lies closest above and behind who was hit, clear of the hero's face. If none is free, that of the number that goes first.
    Vec2 Take(Vec2 blow, Vec2 size, float left, float right, double now, double until) {
        constexpr int kAside = 4, kAbove = 6;
        const int x = static_cast<int>(std::floor(blow.x / size.x + 0.6f)), y = static_cast<int>(std::floor(blow.y / size.y + 0.5f));
        std::pair<int, int> best;
        double least = 1e18;
        for (int up = 1; up <= kAbove; ++up)
            for (int aside = -kAside; aside <= kAside; ++aside) {
                const auto taken = _until.find({x + aside, y + up});
                const double wait = taken == _until.end() ? 0 : taken->second - now;
                const float middle = (static_cast<float>(x + aside) + 0.5f) * size.x;
                const double hidden = std::max({0.0f, left - middle, middle - right});
                const double cost = 1000 * (wait + hidden) + up * up + (aside < 0 ? 14 : 1.6) * aside * aside;
                if (cost < least) least = cost, best = {x + aside, y + up};
            }
        _until[best] = until;
        return {(static_cast<float>(best.first) + 0.5f) * size.x, (static_cast<float>(best.second) + 0.5f) * size.y};
    }

private:
    std::pmr::unsynchronized_pool_resource _memory;  // numbers come and go all the time
    std::pmr::map<std::pair<int, int>, double> _until{&_memory};
};

struct AsideNumbers {
    int shown = 0;
};

}  // namespace

bool TextHpInGame::IsRoomForAside() { return Singleton::Of<AsideNumbers>().shown < 16; }

void TextHpInGame::Disabled() {
    if (std::exchange(_isAside, false)) --Singleton::Of<AsideNumbers>().shown;
}

void TextHpInGame::InitData(const BigNumber& amount, bool isCritical, bool isAside, bool isTaken) {
    if (_isAside = isAside; isAside) ++Singleton::Of<AsideNumbers>().shown;
    healthTxt->Set(amount.GetValueTextInNormal());
    healthTxt->color = isTaken ? takenColor : isCritical ? criticalColor : normalColor;
    criticalObj->SetActive(isCritical && !isTaken);
    Owner().SetActive(true);
    Owner().alpha = 1;
    constexpr int kAboveFighters = 50;
    Owner().order = kAboveFighters + (isTaken ? -1 : isCritical ? 1 : 0);

    auto& fields = Singleton::Of<NumberFields>();
    const double now = GetGame().ScaledNow();
    const float lasts = fields.Taken(now) < hail ? seconds.x : seconds.y;
    const float size = (isTaken ? takenScale : isCritical ? criticalScale : 1) * (isAside ? asideScale : 1);
    ScaleTo(Owner(), targetScale * size, Scaled{0.2}, {.ease = engine::EaseType::BackEaseOut});
    if (isTaken) {
        MoveTo(Owner(), Owner().Position() + drift * _chance.Range(0.8f, 1.2f), Scaled{lasts}, {.ease = engine::EaseType::QuadraticEaseIn});
    } else {
        const auto* camera = engine::Camera::Of(GetGame());
        const engine::Rect seen = camera ? camera->Seen() : engine::Rect{-1e6f, 0, 2e6f, 0};
        const Vec2 place = fields.Take(Owner().Position(), field, seen.x + edges, seen.Right() - edges, now, now + lasts);
        MoveTo(Owner(), place + Vec2{_chance.Range(-0.08f, 0.08f) * field.x, _chance.Range(-0.08f, 0.08f) * field.y}, Scaled{0.2},
            {.ease = engine::EaseType::CubicEaseOut});
    }
    constexpr float kFade = 0.3f;  // of its time
    FadeTo(Owner(), 0, Scaled{lasts * kFade}, {.delay = lasts * (1 - kFade)}).Then([this] {
        SingleBehaviour::Of<PoolService>().DeSpawn(this);
    });
}
