#include "battle/enemy/enemy_states.h"

#include "battle/enemy/enemy_bridges.h"
#include "battle/game_play_helper.h"

using engine::Scaled;

void EnemyMeleeAttackState::OnAttackEvent() {
    if (CharacterBridge* foe = characterBridge->CharacterBehaviour->Enemy; foe && foe->CharacterDamageBridge)
        foe->CharacterDamageBridge->TakeDamage(damageTransfer);
    StartWait();
}

// ---------------------------------------------------------------- death

static constexpr float kFlight = 0.34f, kCollapse = 0.48f;  // seconds until a foe and a boss lie on the ground

void EnemyDieState::SetCharacterBridge(::CharacterBridge* bridge) {
    DieState::SetCharacterBridge(bridge);
    _figure = &bridge->CharacterSpineBridge->Owner();
    if (!bridge->stand) return;
    _shadow = bridge->stand->Child("shadow");
    _healthBar = bridge->stand->Child("healthBar");
    if (_shadow) _shadowAt = _shadow->Position();
}

void EnemyDieState::Enabled() {
    if (_figure) _figure->SetRotation(0);
    if (_healthBar) _healthBar->alpha = 1;
    if (!_shadow) return;
    _shadow->JumpTo(_shadowAt);
    _shadow->alpha = 1;
}

void EnemyDieState::Disabled() {
    for (engine::Tween* tween : {&_fall, &_turn, &_shadowSlide, &_shadowFade, &_healthBarFade}) tween->Stop();
}

void EnemyDieState::EnterBehaviour(float, CharacterState*) {
    CharacterSpineBridge& spine = *characterBridge->CharacterSpineBridge;
    const auto* mind = characterBridge->GetCharacterBehaviour<EnemyBehaviour>();
    const bool isBoss = mind && mind->IsBoss;
    if (isBoss) spine.SetTimeScale(bossDieSpeed);
    if (GetGame().IsPainted()) {
        if (isBoss) Fall({bossSlide, 0}, kCollapse / bossDieSpeed);
        else Fall(thrown * _random.Range(0.7f, 1.3f), kFlight);
    }
    if (const auto entry = spine.PlayDie()) spine.WhenComplete(entry, [this] { characterBridge->DeSpawnCharacter(); });
    else characterBridge->DeSpawnCharacter();
}

void EnemyDieState::Fall(Vec2 way, float seconds) {
    const bool flies = way.y > 0;
    const engine::TweenOptions slide{.ease = flies ? engine::EaseType::Linear : engine::EaseType::QuadraticEaseOut};
    StopTweens(*_figure);  // the foe may have died while he hopped
    _fall = flies ? JumpTo(*_figure, {way.x, 0}, way.y, 1, Scaled{seconds}) : MoveTo(*_figure, way, Scaled{seconds}, slide);
    _fall.Then([this, flies] { GamePlayHelper::SpawnEnemyDieEffect(_figure->WorldPosition(), flies ? 1 : 1.9f); });
    if (flies) {
        _turn = RotateTo(*_figure, -lean, Scaled{seconds / 2});
        _turn.Then([this, seconds] { _turn = RotateTo(*_figure, 0, Scaled{seconds / 2}, {.ease = engine::EaseType::QuadraticEaseIn}); });
    }
    if (_healthBar) _healthBarFade = FadeTo(*_healthBar, 0, Scaled{0.15});
    if (!_shadow) return;
    _shadowSlide = MoveTo(*_shadow, _shadowAt + Vec2{way.x, 0}, Scaled{seconds}, slide);
    _shadowFade = FadeTo(*_shadow, 0, Scaled{seconds * 0.6f}, {.delay = seconds});
}
