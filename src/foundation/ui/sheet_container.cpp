#include "engine/painter.h"
#include "foundation/ui/showing.h"

using engine::LogError, engine::LogWarning;

void SheetContainer::Created() { RegisterName(*this); }

Task<int> SheetContainer::RegisterAsync(SheetOptions options, Args args) {
    CheckKey(options.resourcePath);
    WindowOptions how;
    how.resourcePath = options.resourcePath;
    how.poolingPolicy = PoolingPolicy::DisablePooling;
    const Ref<Sheet> sheet =
        MakeView<Sheet>(how, "Cannot register because the `{}` component is not attached to the specified resource `{}`.");
    const int id = sheet->InstanceId();
    _sheets[id] = sheet;
    _sheetIds[options.resourcePath] = id;
    if (options.onLoaded) options.onLoaded(id, *sheet);
    if (sheet) sheet->Owner().SetActive(false);
    co_await AwaitHook(sheet, &Sheet::Initialize, args);
    co_return id;
}

bool SheetContainer::TryGetSheetId(std::string_view resourcePath, int& sheetId) const {
    const auto it = _sheetIds.find(resourcePath);
    if (it != _sheetIds.end()) sheetId = it->second;
    return it != _sheetIds.end();
}

Sheet* SheetContainer::GetSheet(int sheetId) const {
    const auto it = _sheets.find(sheetId);
    return it == _sheets.end() ? nullptr : it->second.Get();
}

Task<> SheetContainer::ShowAsync(std::string resourcePath, bool playAnimation, Args args) {
    int id = 0;
    if (TryGetSheetId(resourcePath, id)) return ShowAsync(id, playAnimation, std::move(args));
    LogError("`{}` must be registered before showing.", resourcePath);
    return {};
}

// Slides a sheet that is shown without its animation the last bit into its place. The container doesn't wait for this.
static Task<> SlideIntoPlace(Ref<Sheet> sheet) {
    constexpr float kWay = 36, kSeconds = 0.16f;
    Object& o = sheet->Owner();
    const engine::Vec2 home = o.Position();
    const auto place = [&o, home](float left) { o.JumpTo(home - engine::Vec2{0, kWay * left}); };
    place(1);
    engine::Tween slide = engine::Animate(o, 1, 0, engine::Unscaled{kSeconds}, place, {.ease = engine::EaseType::BackEaseOut});
    ScopeGuard settled{[&] {
        slide.Stop();
        if (sheet) sheet->Owner().JumpTo(home);
    }};
    co_await slide.Wait(sheet->WhileShown());
}

Task<> SheetContainer::ShowAsync(int sheetId, bool playAnimation, Args args) {
    if (_inTransition) {
        LogError("Cannot transition because there is a sheet already in transition.");
        co_return;
    }
    if (_activeSheetId == sheetId) {
        LogWarning("Cannot transition because the sheet {} is already active.", sheetId);
        co_return;
    }
    const Ref<Sheet> sheet = GetSheet(sheetId), before = ActiveSheet();
    if (!sheet) throw std::out_of_range(fmt::format("there is no sheet {}", sheetId));
    engine::Life& life = WhileShown();
    const ScreenNavigatorSettings& settings = Settings();
    Transition transition(*this);
    const auto change = [&, self = Ref<SheetContainer>(this)] {
        if (!self) return;
        if (before) before->Owner().SetActive(false);
        if (sheet) sheet->Owner().alpha = 1;
        self->_activeSheetId = sheetId;
        transition.AllowOtherTransitions();
        CallHook(before, &Sheet::DidExit, args);
        CallHook(sheet, &Sheet::DidEnter, args);
    };
    ScopeGuard coming{[&sheet] {
        if (sheet) sheet->Owner().SetActive(false);
    }};
    const double latest = GetGame().SecondsUnpaused() + MAX_TIME_OPENING;
    co_await AwaitUntil(latest, AwaitHook(before, &Sheet::WillExit, args));
    if (sheet) {
        sheet->Owner().alpha = 0;
        sheet->Owner().SetActive(true);
    }
    co_await AwaitUntil(latest, AwaitHook(sheet, &Sheet::WillEnter, args));
    coming.isDismissed = true;
    ScopeGuard staying{change};  // shows the new sheet at the end, also if the view around the sheets is hidden during the movement
    if (sheet) co_await engine::WaitForPictures(sheet->Owner(), life);
    if (before) co_await before->PlayMotion(ChooseMotion(before->leaves, settings.sheetExit, playAnimation), false, life);
    if (before) before->Owner().SetActive(false);
    if (sheet) co_await sheet->PlayMotion(ChooseMotion(sheet->enters, settings.sheetEnter, playAnimation), true, life);
    if (sheet && !playAnimation) SlideIntoPlace(sheet).Forget();
}

Task<> SheetContainer::HideAsync(bool playAnimation, Args args) {
    if (_inTransition) {
        LogError("Cannot transition because there is a sheet already in transition.");
        co_return;
    }
    if (!_activeSheetId) {
        LogWarning("Cannot transition because there is no active sheet.");
        co_return;
    }
    const Ref<Sheet> sheet = ActiveSheet();
    engine::Life& life = WhileShown();
    const PaperMotion usual = Settings().sheetExit;
    Transition transition(*this);
    const auto leave = [&, self = Ref<SheetContainer>(this)] {
        if (!self) return;
        self->_activeSheetId.reset();
        transition.AllowOtherTransitions();
        CallHook(sheet, &Sheet::DidExit, args);
        if (sheet) sheet->Owner().SetActive(false);
    };
    co_await AwaitUntil(GetGame().SecondsUnpaused() + MAX_TIME_OPENING, AwaitHook(sheet, &Sheet::WillExit, args));
    ScopeGuard staying{leave};
    if (sheet) co_await sheet->PlayMotion(ChooseMotion(sheet->leaves, usual, playAnimation), false, life);
}
