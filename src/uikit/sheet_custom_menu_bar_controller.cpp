#include "uikit/sheet_custom_menu_bar_controller.h"

#include "analytics/trackers.h"
#include "engine/input.h"
#include "engine/scoped_flag.h"
#include "uikit/feature_gate.h"

void SheetMoveableButtonUI::SetData(const std::string& buttonName, ShowNotificationType type) {
    _buttonName->Set(buttonName);
    UpdateNoti(type);
}

static void LogTab(SheetType type) {
    struct Name {
        SheetType type;
        const char *category, *name;  // what the analytics service is told
    };
    static constexpr Name names[] = {
        {SheetType::sheet_hero_infor, "hero", "hero_infor"},
        {SheetType::sheet_mastery, "hero", "mastery"},
        {SheetType::sheet_relic, "hero", "relic"},
        {SheetType::sheet_trait, "hero", "trait"},
        {SheetType::sheet_character, "hero", "character"},
        {SheetType::sheet_summon, "shop", "gacha"},
        {SheetType::sheet_shop_bundles, "shop", "bundle_shop"},
        {SheetType::sheet_shop_limited, "shop", "limited_shop"},
        {SheetType::sheet_shop_special, "shop", "special_shop"},
    };
    for (const Name& n : names)
        if (n.type == type) FirebaseButtonClickTracker::LogButtonClick(n.category, n.name);
}

Task<> SheetCustomMenuBarController::Initialize(bool initAll) {
    for (const auto& tab : buttons) tab->SetOnClick([this](ButtonSheetUI& t) { OnClickSheetBtn(t); });
    co_await RegisterPages(0, initAll ? buttons.size() : 1);
    if (!initAll) RegisterPages(1, buttons.size()).Forget();
}

Task<> SheetCustomMenuBarController::RegisterPages(size_t from, size_t to) {
    for (size_t i = from; i < to && i < buttons.size(); ++i) {
        const std::string key(EnumName(buttons[i]->sheetType));
        int known = 0;
        if (sheetContainer->TryGetSheetId(key, known) || !FeatureGate::HasView(key)) continue;
        try {
            co_await sheetContainer->RegisterAsync({key});
        } catch (const std::exception& e) {  // the page is loaded again when the player asks for it
            engine::LogError("page {}: {}", key, e.what());
        }
    }
    if (to >= buttons.size()) _isInitialized = true;
}

ButtonSheetUI* SheetCustomMenuBarController::Find(SheetType sheetType) const {
    for (const auto& tab : buttons)
        if (tab->sheetType == sheetType) return tab;
    return nullptr;
}

void SheetCustomMenuBarController::GoToFirstSheet() {
    if (buttons.empty()) return;
    OnClickSheetBtn(*buttons.front());
    if (Sheet* page = sheetContainer->ActiveSheet()) page->WillEnter({}).Forget();
}

void SheetCustomMenuBarController::GoToSheet(SheetType sheetType, int targetId) {
    if (ButtonSheetUI* tab = Find(sheetType)) OnClickSheetBtn(*tab, {targetId});
}

void SheetCustomMenuBarController::OnClickSheetBtn(ButtonSheetUI& tab, Args args) {
    // A tap that comes while another page is opening is ignored, so the mark stays with that page.
    if (GetGame().GetInput().IsAnswering() && (_isProcessing || sheetContainer->IsInTransition())) return;
    MoveSelectButton(tab);
    ProcessWhenClickSheetButton(&tab, std::move(args)).Forget();
}

Task<> SheetCustomMenuBarController::ProcessWhenClickSheetButton(Ref<ButtonSheetUI> tab, Args args) {
    // While another page is opening, a call from the code waits until that is done, and a tap on a tab is ignored.
    if (!GetGame().GetInput().IsAnswering())
        while (_isProcessing || sheetContainer->IsInTransition()) co_await engine::NextFrame(*this);
    if (_isProcessing) co_return;
    const engine::ScopedFlag processing(_isProcessing, *this);
    while (!_isInitialized) co_await engine::NextFrame(*this);
    if (sheetContainer->IsInTransition()) co_return;

    const SheetType type = tab->sheetType;
    const std::string key(EnumName(type));
    int id = 0;
    bool known = sheetContainer->TryGetSheetId(key, id);
    if (known && sheetContainer->ActiveSheetId() == id) {  // this page is open already
        co_await sheetContainer->ActiveSheet()->WillEnter(args);
        Pub(this, TutorialMessageId::sheet_opened, type);
        co_return;
    }
    Choose(tab);
    try {
        if (!known) id = co_await sheetContainer->RegisterAsync({key});
        co_await sheetContainer->ShowAsync(id, false, args);
    } catch (...) {
        Choose(nullptr);  // no tab is chosen, so that the player can tap this one again
        throw;
    }
    Pub(this, TutorialMessageId::sheet_opened, type);
    LogTab(type);
}

// Lets the player tap all tabs but the chosen one.
void SheetCustomMenuBarController::Choose(const ButtonSheetUI* tab) {
    for (const auto& other : buttons) other->SetInteractable(other.Get() != tab);
}

// ---------------------------------------------------------------- the mark

void SheetCustomMenuBarController::RemoveDotListener() {
    if (_currentButtonDataContainer && _currentButtonDataContainer->Observer())
        _currentButtonDataContainer->Observer()->RemoveListener(_listener);
}

void SheetCustomMenuBarController::MoveSelectButton(ButtonSheetUI& tab) {
    RemoveDotListener();
    moveButton->SetData("", ShowNotificationType::none);
    _sliding.Stop();
    Object& mark = moveButton->Owner();
    const engine::Vec2 at = mark.WorldPosition();
    mark.SetAnchors(tab.Owner().AnchorMin(), tab.Owner().AnchorMax());
    mark.SetSizeDelta({tab.Owner().SizeDelta().x, mark.SizeDelta().y});
    mark.SetWorldPosition(at);
    constexpr float kLeastDistance = 1;  // a shorter way counts as none: places are rounded in a page that is scaled down
    if ((mark.Position() - tab.Owner().Position()).Length() < kLeastDistance)
        return SetMoveButtonData(tab);  // no movement: shows the name at once
    _sliding = engine::MoveTo(mark, tab.Owner().Position(), engine::Unscaled{DURATION});
    _sliding.Then([this, tab = Ref<ButtonSheetUI>(&tab)] {
        if (tab) SetMoveButtonData(*tab);
    });
}

void SheetCustomMenuBarController::SetMoveButtonData(ButtonSheetUI& tab) {
    auto* data = tab.Get<ButtonSheetDataContainer>();
    if (!data) return engine::LogError("Button doesn't have ButtonSheetDataContainer component");
    _currentButtonDataContainer = data;
    if (NotificationObserver* observer = data->Observer())
        _listener = observer->AddListener([this](ShowNotificationType type) { moveButton->UpdateNoti(type); });
    moveButton->SetData(data->GetButtonName(), data->ShowNotiType());
}

// ---------------------------------------------------------------- for the lessons

bool SheetCustomMenuBarController::IsSheetTypeInActive(SheetType sheetType) const {
    const Sheet* page = sheetContainer->ActiveSheet();
    return page && page->Key() == EnumName(sheetType) && page->Owner().IsActive();
}

void SheetCustomMenuBarController::ShowTutorialHand(SheetType sheetType) {
    if (const ButtonSheetUI* tab = Find(sheetType)) handTutorial->PointAt(tab->Owner(), TutorialHandDirection::left_up);
}
