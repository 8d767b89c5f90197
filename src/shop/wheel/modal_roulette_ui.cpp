#include "shop/wheel/modal_roulette_ui.h"

#include <cmath>

#include "engine/format.h"
#include "foundation/localize_service.h"
#include "foundation/sound/audio_utility.h"

using engine::Unscaled;

static RouletteService& Service() { return PlayerService::Of<RouletteService>(); }

// ---------------------------------------------------------------- the wheel

void ItemSpinWheel::Select() {
    engine::StopTweens(*_effect);
    _effect->alpha = 1;
}

void ItemSpinWheel::UnSelect() { engine::FadeTo(*_effect, 0, Unscaled{fadeDuaration}); }

// Spins the wheel for some rounds, until the field `indexSlot` is at the top.
void SpinWheel::RotateIndex(int indexSlot, Action onSpinFinish) {
    if (_spinTween.IsRunning()) return;
    engine::Random& chance = GetGame().GetRandom();
    const int fields = static_cast<int>(_itemSpins.size()), way = (indexSlot - _currentIndex + fields) % fields;
    const int rounds = chance.Range(static_cast<int>(_roundSpin.x), static_cast<int>(_roundSpin.y));
    const int from = _currentIndex, steps = (way > 0 ? way : fields) + rounds * fields;
    _fieldsPassed = from;
    _spinTween = engine::Animate(Owner(), 0, static_cast<float>(steps), Unscaled{chance.Range(_timeSpin.x, _timeSpin.y)},
        [this, from](float done) { TurnWheelTo(static_cast<float>(from) + done); }, {.ease = engine::EaseType::CubicEaseOut});
    _spinTween.Then([this, indexSlot, onSpinFinish = std::move(onSpinFinish)] {
        _currentIndex = indexSlot;
        onSpinFinish();
    });
    Sound::PlayUISound(Sound::AudioClipName::roulette);
}

// Turns the wheel to where this many fields have passed the flap, and lights the one at the top.
void SpinWheel::TurnWheelTo(float steps) {
    const int fields = static_cast<int>(_itemSpins.size());
    _wheel->SetRotation(std::fmod(steps * 360 / static_cast<float>(fields), 360.0f));
    const int step = static_cast<int>(std::lround(steps));
    if (step == _fieldsPassed) return;
    _itemSpins[static_cast<size_t>(_fieldsPassed % fields)]->UnSelect();
    _itemSpins[static_cast<size_t>(step % fields)]->Select();
    _fieldsPassed = step;
    engine::StopTweens(*_flap);
    _flap->SetRotation(flapTurn);
    engine::RotateTo(*_flap, 0, Unscaled{0.18}, {.ease = engine::EaseType::BackEaseOut});
}

// ---------------------------------------------------------------- the page

Task<> ModalRouletteUI::Initialize(Args) {
    _currencyUI->Initilize();
    _closeBtn->onClick = [this] { UIService::CloseModal(Owner()); };
    _spinFreeBtn->onClick = [this] {
        if (const auto spin = Service().SpinFree()) Run(*spin);
    };
    _adBtn->onClick = [self = Ref<ModalRouletteUI>(this)] {
        Service().SpinByAd([self](const RouletteSpin& spin) {
            if (self && !self->IsTransitioning()) self->Run(spin);
            else UIService::ShowRewards(spin.rewards);
        });
    };
    const auto& spins = Service().Config().spins;
    for (size_t i = 0; i < spins.size() && i < _spinWheel->_itemSpins.size(); ++i) _spinWheel->_itemSpins[i]->SetData(spins[i].GetReward());
    Load();
    return {};
}

void ModalRouletteUI::Load() {
    if (_runningSpin) return;  // called at midnight while the wheel turns: the page is loaded again when the wheel stops
    Service().CheckNewDay();
    _timeRefresh->SetData(TimeService::GetTimeRemainEndOfDay(), [this] { Load(); });
    LoadButtons();
}

void ModalRouletteUI::LoadButtons() {
    _spinLeftTxt->Set(engine::Format(
        "{0} {1}/{2}", {LocalizeService::GetLocalizedString("spin_left"), Service().SpinLeft(), RouletteConstant::MAX_NUMBER_SPIN}));
    _spinFreeBtn->Owner().SetActive(Service().CanSpinFree());
    _adBtn->Owner().SetActive(!Service().CanSpinFree());
    _adBtn->SetData(Service().Ads(), [this] { LoadButtons(); });
    _blockTarget->SetActive(_runningSpin != nullptr);
}

void ModalRouletteUI::Run(const RouletteSpin& spin) {
    _runningSpin = std::make_unique<RunningSpin>(spin);
    LoadButtons();
    _spinWheel->RotateIndex(spin.index, [this] { FinishSpin(); });
}

void ModalRouletteUI::FinishSpin() {
    const auto rested = std::move(_runningSpin);
    if (!rested) return;
    UIService::ShowRewards(rested->spin.rewards);
    Load();
}

Task<> ModalRouletteUI::WillPopExit(Args) {
    _spinWheel->Stop();
    FinishSpin();
    return {};
}
