#pragma once
#include "shop/wheel/roulette_service.h"
#include "uikit/buttons.h"
#include "uikit/purse.h"
#include "uikit/rewards.h"

// A field of the wheel. It is lit while it is at the top.
class ItemSpinWheel : public engine::Component {
public:
    float fadeDuaration = 0.25f;
    Ref<Object> _effect;  // the light of the field at the top
    Ref<ModuleUiItemReward> _itemView;
    DESCRIBE(ItemSpinWheel, fadeDuaration, _effect, _itemView)
    void SetData(const ResourceItem& reward) { _itemView->InitData(reward, true); }
    void Select();  // lights the field up
    void UnSelect();
};

// The wheel, and the leather flap that clacks against its pins.
class SpinWheel : public engine::Component {
public:
    engine::Vec2 _timeSpin{3, 5};                // seconds that a spin takes: at least x, at most y
    engine::Vec2 _roundSpin{8, 10};              // whole rounds of a spin: at least x, fewer than y
    float flapTurn = 32;                         // degrees by which a pin pushes the flap aside
    Ref<Object> _wheel, _flap;                   // _flap: the pointer at the top, which the pins of the turning wheel push aside
    std::vector<Ref<ItemSpinWheel>> _itemSpins;  // clockwise, beginning with the one at the top
    DESCRIBE(SpinWheel, _timeSpin, _roundSpin, flapTurn, _wheel, _flap, _itemSpins)
    void RotateIndex(int indexSlot, Action onSpinFinish);  // turns the wheel until this field is at the top
    void Stop() { _spinTween.Stop(); }

protected:
    void Created() override { _itemSpins.front()->Select(); }

private:
    void TurnWheelTo(float steps);             // steps: how many fields have passed the flap
    int _currentIndex = 0, _fieldsPassed = 0;  // _fieldsPassed: the field at the flap during a spin, counted on with each round
    engine::Tween _spinTween;
};

// The page of the daily wheel.
class ModalRouletteUI : public Modal {
public:
    Task<> Initialize(Args args) override;
    Task<> WillPopExit(Args args) override;  // whoever closes the page while the wheel turns gets the prize at once

    Ref<Text> _spinLeftTxt;  // how many spins are left today
    Ref<TimeRemainUI> _timeRefresh;
    Ref<SpinWheel> _spinWheel;
    Ref<Button> _spinFreeBtn, _closeBtn;
    Ref<AdsButtonRemainUI> _adBtn;
    Ref<Object> _blockTarget;  // catches all taps on the buttons while the wheel turns
    Ref<MainCurrencyUI> _currencyUI;
    DESCRIBE(ModalRouletteUI, _spinLeftTxt, _timeRefresh, _spinWheel, _spinFreeBtn, _closeBtn, _adBtn, _blockTarget, _currencyUI)

private:
    void Load();
    void LoadButtons();
    void Run(const RouletteSpin& spin);
    void FinishSpin();

    struct RunningSpin {
        explicit RunningSpin(const RouletteSpin& s) : spin(s), moneyHiddenFromCounters(s.rewards) {}
        RouletteSpin spin;
        MoneyHiddenFromCounters moneyHiddenFromCounters;  // the prize: the counters show it only when the wheel has stopped
    };
    std::unique_ptr<RunningSpin> _runningSpin;
};
