#include "home/mainmenu/sheet_main_menu_controller.h"

#include <utility>

#include "engine/input.h"
#include "engine/scoped_flag.h"
#include "uikit/feature_gate.h"

void SheetMainMenuController::Created() {
    Sub(this, TutorialMessageId::show_close_sheet, [this](const Message& m) { ShowHandCloseSheet(m.As<SheetType>()); });
}

Task<> SheetMainMenuController::InitializeAsync() {
    UIService::SetIsInMainMenu(true);
    for (const auto& button : buttons) button->SetOnClick([this](MenuButtonUI& b) { OnClickSheetBtn(b); });
    co_await InitializeHeroAndShopSheet();
    InitializedOtherSheets().Forget();
}

// Loads the sheets of the hero and of the shop (`first`), for which the start waits, or all others, while the player already plays. One
// that fails is loaded again when it is asked for.
Task<> SheetMainMenuController::RegisterSheets(bool first) {
    for (size_t i = 0; i < buttons.size(); ++i) {
        const SheetType type = buttons[i]->sheetType;
        if (IsLoadedAtStart(type) != first || !FeatureGate::HasView(EnumName(type))) continue;
        co_await engine::NextFrame(*this);  // at most one sheet is loaded in a frame
        try {
            co_await RegisterSheet(type);
        } catch (const std::exception& e) { engine::LogError("sheet {}: {}", EnumName(type), e.what()); }
    }
    if (!first) _isInitialized = true;
}

Task<int> SheetMainMenuController::RegisterSheet(SheetType type) {
    const int id = co_await sheetContainer->RegisterAsync({std::string(EnumName(type))});
    _sheets[type] = id;
    co_return id;
}

// The second half of a double tap is ignored: it would close the sheet that the first half has opened. A tap that does nothing because another
// sheet is just opening is not a first half.
void SheetMainMenuController::OnClickSheetBtn(MenuButtonUI& button) {
    constexpr double kDoubleTap = 0.3;  // seconds
    const double now = GetGame().UnscaledNow();
    const bool isSecondHalf = _lastTapped == &button && now - _lastTap < kDoubleTap;
    if (isSecondHalf || !(_isProcessing || sheetContainer->IsInTransition())) _lastTapped = &button, _lastTap = now;
    if (!isSecondHalf) ProcessWhenClickSheetButton(&button, {}).Forget();
}

Task<> SheetMainMenuController::ProcessWhenClickSheetButton(Ref<MenuButtonUI> button, Args args, bool isSentThere) {
    if (!GetGame().GetInput().IsAnswering())  // calls from the code wait for their turn; a tap is ignored meanwhile
        while (_isProcessing || sheetContainer->IsInTransition()) co_await engine::NextFrame(*this);
    if (_isProcessing || !button) co_return;
    const SheetType type = button->sheetType;
    if (!FeatureGate::CheckView(EnumName(type))) co_return;
    const engine::ScopedFlag processing(_isProcessing, *this);
    while (!_isInitialized) co_await engine::NextFrame(*this);
    if (sheetContainer->IsInTransition()) co_return;

    const auto known = _sheets.find(type);
    if (known != _sheets.end() && sheetContainer->ActiveSheetId() == known->second) {
        if (isSentThere) {  // the sheet is open already: it stays open and shows what `args` ask for
            co_await sheetContainer->ActiveSheet()->WillEnter(args);
            co_return;
        }
        button->SetStateButton(false);
        co_await sheetContainer->HideAsync(false);
        Pub(this, TutorialMessageId::main_sheet_closed);
        _isProcessing = false;
        OnInMainMenuChange(true);
        if (std::exchange(_hideHand, false)) HideTutorialHand();
        co_return;
    }
    for (const auto& other : buttons) other->SetStateButton(false);
    button->SetStateButton(true);
    try {
        const int id = known == _sheets.end() ? co_await RegisterSheet(type) : known->second;
        co_await sheetContainer->ShowAsync(id, false, args);
    } catch (...) {  // the sheet failed to open: the bar marks the one that is open, if any
        for (const auto& other : buttons) {
            const auto sheet = _sheets.find(other->sheetType);
            other->SetStateButton(sheet != _sheets.end() && sheetContainer->ActiveSheetId() == sheet->second);
        }
        const bool none = !sheetContainer->ActiveSheet();
        if (none != UIService::IsInMainMenu()) OnInMainMenuChange(none);
        throw;
    }
    Pub(this, TutorialMessageId::main_sheet_opened, type);
    OnInMainMenuChange(false);
}

MenuButtonUI* SheetMainMenuController::Find(SheetType sheetType) const {
    for (const auto& button : buttons)
        if (button->sheetType == sheetType) return button;
    return nullptr;
}

Task<> SheetMainMenuController::GoToSheet(SheetType sheetType, int targetId) {
    MenuButtonUI* button = Find(sheetType);
    if (!button) return {};
    return ProcessWhenClickSheetButton(button, targetId == -1 ? Args() : Args{targetId}, true);
}

Task<bool> SheetMainMenuController::GoToShopSheet(GoToShopMessage target) {
    MenuButtonUI* button = Find(SheetType::sheet_shop);
    if (!button) co_return false;
    co_await ProcessWhenClickSheetButton(button, {target}, true);
    co_return true;
}

Task<> SheetMainMenuController::CloseAllSheetsWhenIdle() {
    while (_isProcessing || sheetContainer->IsInTransition()) co_await engine::NextFrame(*this);
    CloseAllSheet();
}

bool SheetMainMenuController::CloseAllSheet() {
    if (sheetContainer->IsInTransition()) {
        CloseAllSheetsWhenIdle().Forget();
        return true;
    }
    bool wasOpen = false;
    for (const auto& button : buttons) {
        wasOpen = wasOpen || button->IsButtonActive();
        button->SetStateButton(false);
    }
    if (sheetContainer->ActiveSheet()) sheetContainer->Hide(false);
    Pub(this, TutorialMessageId::main_sheet_closed);
    if (!UIService::IsInMainMenu()) OnInMainMenuChange(true);
    return wasOpen;
}

bool SheetMainMenuController::IsSheetTypeInActive(SheetType sheetType) const {
    const Sheet* sheet = sheetContainer->ActiveSheet();
    return sheet && sheet->Key() == EnumName(sheetType) && sheet->Owner().IsActive();
}

void SheetMainMenuController::OnInMainMenuChange(bool value) {
    UIService::SetIsInMainMenu(value);
    Pub(this, MessageId::on_in_main_menu, value);
}

void SheetMainMenuController::ShowTutorialHand(SheetType sheetType) {
    const MenuButtonUI* button = Find(sheetType);
    if (!button) return;
    handTutorial->PointAt(
        button->Owner(), sheetType == SheetType::sheet_hero ? TutorialHandDirection::right_down : TutorialHandDirection::left_down);
}

void SheetMainMenuController::ShowHandCloseSheet(SheetType sheetType) {
    _hideHand = true;
    ShowTutorialHand(sheetType);
}

void SheetMainMenuController::HideTutorialHand() { handTutorial->Hide(); }
