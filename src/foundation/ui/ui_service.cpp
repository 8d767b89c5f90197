#include "foundation/ui/ui_service.h"

#include "engine/input.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"
#include "foundation/questions.h"

extern const ModalType modal_fuse_enhance, modal_pop_up_confirm, modal_pop_up_warning;

namespace {

struct UiState {
    bool isInMainMenu = false;
    std::vector<std::function<bool()>> backKeySteps;  // what the back key tries, from the last one on, until one returns true
};
UiState& State() { return Singleton::Of<UiState>(); }

// Activities that the back key does not close, because they wait for a tap: the seven days' login, the tutorial's dialog, the start, the
// story, and the choice between two copies of a game.
constexpr ActivityType kActivitiesIgnoringBackKey[] = {ActivityType::activity_seven_day_login, ActivityType::activity_tutorial_dialog,
    ActivityType::activity_start_game, ActivityType::activity_story, ActivityType::activity_data_conflict_select};

// The container of that name. Throws when there is none.
template <class T>
T& GetLayer(std::string_view name) {
    T* found = T::Find(name);
    if (!found) throw std::runtime_error("there is no layer " + std::string(name));
    return *found;
}

// `closes`: whether a tap on the backdrop closes the modal; without a value its template decides.
ModalOptions OptionsOf(ModalType modalType, bool playAnimation, std::optional<float> alpha, std::optional<bool> closes) {
    ModalOptions options;
    options.options.resourcePath = EnumName(modalType);
    options.options.playAnimation = playAnimation;
    options.backdropAlpha = alpha;
    options.closeWhenClickOnBackdrop = closes;
    return options;
}

template <class Container>
Task<> WaitForTransition(Container& container) {
    while (container.IsInTransition()) co_await engine::NextFrame(container);
}

// Opens a modal. While another one opens or closes, a modal that a tap opens is refused; one that the game opens by itself waits.
Task<> Push(ModalContainer& container, ModalOptions options, Args args, bool isOverlap = true) {
    if (!engine::Game::Current().GetInput().IsAnswering()) co_await WaitForTransition(container);
    // Removes an open modal of the same key, unless another modal is opening or closing: the new modal is refused then.
    if (!isOverlap && !container.IsInTransition()) container.DestroyRecentlyPushed(options.options.resourcePath, false);
    co_await container.PushAsync(std::move(options), std::move(args));
}

// The activity of this type that a layer shows; null if it shows none, or if there is no such layer.
template <class T>
T* FindShown(const char* layer, ActivityType type) {
    auto* container = ActivityContainer::TryFind(layer);
    return container ? container->GetShown<T>(EnumName(type)) : nullptr;
}

// Whether a layer shows anything that can be seen. The tutorial's dialog stays open with an alpha of 0 while a victory is shown.
bool IsAnythingVisible(const char* layer) {
    const auto* container = ActivityContainer::TryFind(layer);
    return container && std::ranges::any_of(container->Keys(), [container](const std::string& key) {
        const auto* activity = container->GetShown<Activity>(key);
        return activity && activity->Owner().alpha > 0;
    });
}

void PublishModalClosed() { Pub(nullptr, TutorialMessageId::tutorial_modal_closed); }

}  // namespace

bool BackKeyHelper::IsInNotBackKeyActivity(std::string_view key) {
    for (ActivityType type : kActivitiesIgnoringBackKey)
        if (EnumName(type) == key) return true;
    return false;
}

bool BackKeyHelper::IsInNotBackKeyModal(std::string_view) { return false; }  // every modal may be closed

// ---------------------------------------------------------------- modals

Task<> UIService::OpenModalAsync(ModalType modalType, Args args, ModalOpening how) {
    ModalOptions options = OptionsOf(modalType, how.playAnimation, how.backDropAlpha, how.closeWhenClickOnBackDrop);
    options.options.onLoaded = std::move(how.onLoaded);
    co_await Push(GetLayer<ModalContainer>(how.modalLayer), std::move(options), std::move(args), how.isOverlap);
    if (how.sendEvent) Pub(nullptr, TutorialMessageId::tutorial_modal_opened, modalType);
}

Task<> UIService::OpenMineModalAsync(
    ModalType modalType, Args args, bool playAnimation, std::optional<bool> closes, std::optional<float> alpha) {
    return Push(GetLayer<ModalContainer>(UiConstant::Modals), OptionsOf(modalType, playAnimation, alpha, closes), std::move(args));
}

Task<> UIService::OpenModalPreview(ModalType modalType, Args args) {
    return Push(GetLayer<ModalContainer>(UiConstant::ModalPreview), OptionsOf(modalType, true, 0.7f, true), std::move(args));
}

void UIService::CloseModal(bool playAnimation) {
    GetLayer<ModalContainer>(UiConstant::Modals).Pop(playAnimation);
    PublishModalClosed();
}

void UIService::CloseModal(const Object& inside, bool playAnimation) {
    ModalContainer* container = ModalContainer::Of(inside);
    if (!container) return;
    if (auto* modal = inside.GetAbove<Modal>()) container->CloseAsync(modal, playAnimation).Forget();
    else container->Pop(playAnimation);
    PublishModalClosed();
}

Task<> UIService::CloseModalAsync(std::string modalLayer, bool playAnimation) {
    co_await GetLayer<ModalContainer>(modalLayer.empty() ? UiConstant::Modals : modalLayer).PopAsync(playAnimation);
    PublishModalClosed();
}

void UIService::CloseAllModals() {
    auto& container = GetLayer<ModalContainer>(UiConstant::Modals);
    for (int left = container.Count(); left > 0; --left) container.Pop(false);
}

Task<> UIService::CloseAllModalsAsync() {
    auto& container = GetLayer<ModalContainer>(UiConstant::Modals);
    // Waits while a modal opens or closes; but not for ever, as the modal may itself be waiting for this call.
    for (int frames = 60; container.IsInTransition() && frames > 0; --frames) co_await engine::NextFrame(container);
    for (int left = container.Count(); left > 0 && container.Count() > 0; --left) co_await container.PopAsync(false);
}

int UIService::GetModalCountActive(std::string_view modalConstant) {
    const auto* container = ModalContainer::TryFind(modalConstant);
    return container ? container->Count() : 0;
}

// ---------------------------------------------------------------- screens

// Opening and closing a screen waits while another one comes or goes, and is never refused: the fight behind the screen has already changed.
Task<> UIService::OpenScreenAsync(
    std::string resourcePath, bool playAnimation, std::function<void(View&, const Args&)> onLoaded, Args args) {
    auto& container = GetLayer<ScreenContainer>(UiConstant::Screens);
    co_await WaitForTransition(container);
    co_await container.PushAsync({{resourcePath, playAnimation, std::move(onLoaded)}}, std::move(args));
    Pub(nullptr, TutorialMessageId::screen_opened, resourcePath);
}

Task<Screen*> UIService::OpenScreenMainMenuAsync() {
    const std::string key(EnumName(ScreenType::screen_main_menu));
    auto& container = GetLayer<ScreenContainer>(UiConstant::Screens);
    co_await container.PushAsync({{key, false}});
    Pub(nullptr, TutorialMessageId::screen_opened, key);
    const ViewRef<Screen> current = container.Current();
    co_return current.ResourcePath == key ? current.View.Get() : nullptr;
}

Task<> UIService::CloseScreenAsync(bool playAnimation, Args args) {
    auto& container = GetLayer<ScreenContainer>(UiConstant::Screens);
    co_await WaitForTransition(container);
    co_await container.PopAsync(playAnimation, std::move(args));
}

// ---------------------------------------------------------------- activities

Task<> UIService::OpenActivityAsync(
    std::string resourcePath, bool playAnimation, std::function<void(View&, const Args&)> onLoaded, Args args) {
    auto& container = GetLayer<ActivityContainer>(UiConstant::Activities);
    ViewRef<Activity> shown;
    if (container.TryGet(resourcePath, shown)) return {};
    return container.ShowAsync({std::move(resourcePath), playAnimation, std::move(onLoaded)}, std::move(args));
}

Task<> UIService::OpenActivityAsync(ActivityType activity, bool playAnimation, std::string layer, Args args) {
    return GetLayer<ActivityContainer>(layer).ShowAsync({std::string(EnumName(activity)), playAnimation}, std::move(args));
}

void UIService::CloseActivityAsync(std::string resourcePath, bool playAnimation) {
    GetLayer<ActivityContainer>(UiConstant::Activities).Hide(std::move(resourcePath), playAnimation);
}
Task<> UIService::CloseAllActivities(ActivityContainer& container) { return container.HideAllAsync(false); }
bool UIService::IsHasActivityShow() { return GetLayer<ActivityContainer>(UiConstant::Activities).Count() > 1; }
Task<> UIService::ShowActivityHubMainMenu(bool playAnimation) {
    return OpenActivityAsync(ActivityType::activity_hub_main_menu, playAnimation, UiConstant::ActivitiesHub);
}

void UIService::ActiveActivityHubMainMenu(bool active) {
    if (auto* hub = FindShown<Activity>(UiConstant::ActivitiesHub, ActivityType::activity_hub_main_menu)) hub->Owner().SetActive(active);
}

Task<> UIService::OpenActivitySleepMode() {
    return OpenActivityAsync(ActivityType::activity_sleep_mode, false, UiConstant::ActivitySleepMode);
}
void UIService::CloseSleepMode() {
    GetLayer<ActivityContainer>(UiConstant::ActivitySleepMode).Hide(std::string(EnumName(ActivityType::activity_sleep_mode)), false);
}

static bool MayShowCampaignResult() {
    return UIService::IsInMainMenu() && UIService::GetModalCountActive(UiConstant::Modals) == 0 &&
           GetLayer<ActivityContainer>(UiConstant::Activities).Count() == 0;
}

Task<> UIService::OpenWinCampaignActivity() {
    if (!MayShowCampaignResult()) return {};
    return OpenActivityAsync(std::string(EnumName(ActivityType::activity_campaign_win)));
}

Task<> UIService::OpenLoseCampaignActivity(bool showTip) {
    if (!MayShowCampaignResult()) return {};
    return OpenActivityAsync(
        std::string(EnumName(showTip ? ActivityType::activity_campaign_lose : ActivityType::activity_campaign_defeated)));
}

Task<> UIService::CloseAllUI() {
    std::vector<Task<>> all;
    all.push_back(CloseAllActivities(GetLayer<ActivityContainer>(UiConstant::ActivitiesHub)));
    all.push_back(CloseAllModalsAsync());
    all.push_back(CloseScreenAsync(false));
    return engine::All(std::move(all));
}

bool UIService::IsInMainMenu() { return State().isInMainMenu; }
void UIService::SetIsInMainMenu(bool value) { State().isInMainMenu = value; }

// ---------------------------------------------------------------- the back key

void UIService::AddBackKeyStep(std::function<bool()> step) { State().backKeySteps.push_back(std::move(step)); }

// Closes the layer's top modal if the back key may do so. False only if the layer is empty, so that the key goes on to other views.
static bool CloseTopModal(const char* layer) {
    auto& container = GetLayer<ModalContainer>(layer);
    if (container.IsInTransition()) return true;  // the back key does nothing while a modal opens or closes
    if (container.Count() == 0) return false;
    if (BackKeyHelper::IsInNotBackKeyModal(container.Current().ResourcePath)) return true;
    container.Pop(true);
    PublishModalClosed();
    return true;
}

// Closes the frontmost view that can be closed. If there is none, runs the steps that were added with AddBackKeyStep.
Task<> UIService::OnAndroidBackButtonTrigger() {
    if (!ModalContainer::TryFind(UiConstant::Modals)) co_return;  // before the first frame there is nothing to close
    if (IsAnythingVisible(UiConstant::ActivityTutorial)) co_return;
    // The sleep mode covers the view that would close.
    if (FindShown<Activity>(UiConstant::ActivitySleepMode, ActivityType::activity_sleep_mode)) co_return;
    if (CloseTopModal(UiConstant::ModalPreview)) co_return;
    auto& activities = GetLayer<ActivityContainer>(UiConstant::Activities);
    if (const auto children = activities.Owner().Children(); activities.Count() > 0 && !children.empty())
        for (const std::string& key : activities.Keys()) {
            if (activities.GetShown<Activity>(key) != children.back()->Get<Activity>()) continue;
            if (BackKeyHelper::IsInNotBackKeyActivity(key) || activities.IsClosing(key)) co_return;
            co_await activities.HideAsync(key, false);
            co_return;
        }
    if (CloseTopModal(UiConstant::Modals)) co_return;
    const auto steps = State().backKeySteps;
    for (auto step = steps.rbegin(); step != steps.rend(); ++step)
        if ((*step)()) co_return;
    OpenModalPopupWarning([] { engine::Game::Current().Quit(); }, LocalizeService::GetLocalizedString("are_you_sure_to_quit")).Forget();
}

// ---------------------------------------------------------------- short messages

// Opens the activity that shows toasts, then shows this text in it.
static Task<> FirstShowToastNotification(std::string content) {
    co_await UIService::OpenActivityAsync(ActivityType::activity_toast_notification, true, UiConstant::ActivitiesNotification);
    if (auto* toast = FindShown<ToastNotificationView>(UiConstant::ActivitiesNotification, ActivityType::activity_toast_notification))
        toast->ShowToastNotification(content);
}

void UIService::ShowToastNotification(const std::string& content) {
    if (FindShown<Activity>(UiConstant::ActivitiesNotification, ActivityType::activity_toast_notification)) {
        if (auto* toast = FindShown<ToastNotificationView>(UiConstant::ActivitiesNotification, ActivityType::activity_toast_notification))
            toast->ShowToastNotification(content);
    } else {
        FirstShowToastNotification(content).Forget();
    }
}

void UIService::ShowLogicCodePopup(int logicCode) {
    ShowToastNotification(LocalizeService::GetLocalizedString("logic_code_" + std::to_string(logicCode)));
}

// Toasts and rewards are shown by subsystems above this one, which are reached through foundation/questions.h.
void UIService::ShowToastPowerChange(const BigNumber& power) { Asked().showToastPower(power); }
void UIService::ShowToastRewards(const std::vector<ResourceItem>& resourceItems) { Asked().showToastRewards(resourceItems); }
void UIService::ShowReward(const ResourceItem& reward) { Asked().showReward(reward); }
void UIService::ShowRewards(const std::vector<ResourceItem>& rewards, bool checkCondition, bool useActivity, bool useToast) {
    Asked().showRewards(rewards, checkCondition, useActivity, useToast);
}
void UIService::ShowPreviewReward(const std::vector<ResourceItem>& rewards) { Asked().showPreviewReward(rewards); }
void UIService::ShowMiniGameRewards(const std::vector<ResourceItem>& rewards) { Asked().showMiniGameRewards(rewards); }

// Opens the page in the next frame, so that it does not count as opened by the player's tap. A modal that a tap opens is refused while another
// one opens or closes, and the player must see what has become of his things.
static Task<> OpenFuseEnhanceModal(Args args) {
    co_await engine::NextFrame(engine::Game::Current().Forever());
    co_await UIService::OpenModalAsync(modal_fuse_enhance, std::move(args), {.closeWhenClickOnBackDrop = false, .backDropAlpha = 0.85f});
}
void UIService::ShowFuseEnhanceModal(Args args) { OpenFuseEnhanceModal(std::move(args)).Forget(); }

// ---------------------------------------------------------------- questions

Task<> UIService::OpenModalSweepConfirm(std::function<void(int)> onSweep, const ResourceItem& resourceItem, int sweepAdQuantity,
    std::string title, std::string description, std::string sweepButtonName) {
    return Asked().openSweepConfirm(
        std::move(onSweep), resourceItem, sweepAdQuantity, std::move(title), std::move(description), std::move(sweepButtonName));
}

static Task<> OpenPopup(ModalType type, const std::string& layer, ModalConfirmData data, bool playAnimation) {
    return Push(GetLayer<ModalContainer>(layer), OptionsOf(type, playAnimation, {}, {}), {std::move(data)});
}

// The text or, if it is empty, the translated one of that key.
static std::string TextOrLocalized(std::string text, const char* key) {
    return text.empty() ? LocalizeService::GetLocalizedString(key) : std::move(text);
}

Task<> UIService::OpenModalPopupConfirm(Action onClickYes, std::string content, std::string textYes, std::string textNo, Action onClickNo,
    bool playAnimation, bool haveNoButton, bool reverseButton, std::string layerModal) {
    return OpenPopup(modal_pop_up_confirm, layerModal,
        {LocalizeService::GetLocalizedString("notice"), std::move(content), std::move(onClickYes), std::move(onClickNo),
            TextOrLocalized(std::move(textYes), "confirm"), TextOrLocalized(std::move(textNo), "no"), haveNoButton, reverseButton},
        playAnimation);
}

Task<> UIService::OpenModalPopupWarning(
    Action onClickYes, std::string content, Action onClickCancel, bool playAnimation, bool haveNoButton, bool reverseButton) {
    return OpenPopup(modal_pop_up_warning, UiConstant::Modals,
        {LocalizeService::GetLocalizedString("warning"), std::move(content), std::move(onClickYes), std::move(onClickCancel),
            LocalizeService::GetLocalizedString("confirm"), LocalizeService::GetLocalizedString("cancel"), haveNoButton, reverseButton},
        playAnimation);
}

// ---------------------------------------------------------------- waiting

void UIService::OpenLoadingActivity() {
    OpenActivityAsync(ActivityType::activity_loading, false, UiConstant::ActivitiesNotification).Forget();
}

void UIService::CloseLoadingActivity() {
    if (FindShown<Activity>(UiConstant::ActivitiesNotification, ActivityType::activity_loading))
        GetLayer<ActivityContainer>(UiConstant::ActivitiesNotification).Hide(std::string(EnumName(ActivityType::activity_loading)), false);
}

Task<> LoadingActivity::Initialize(Args) {
    _waiting.Restart();
    CloseAfterTimeout().Forget();
    return {};
}

Task<> LoadingActivity::CloseAfterTimeout() {
    co_await engine::Delay(engine::Scaled{MAX_TIME_SHOW}, _waiting);
    UIService::CloseLoadingActivity();
}

Task<> LoadingActivity::WillHide(Args) {
    _waiting.End();
    return {};
}

// ---------------------------------------------------------------- the start

void RegisterNavigator(engine::Game& game) {
    engine::Templates& t = game.GetTemplates();
    t.Register<ScreenNavigatorSettings>();
    t.Register<ScreenNavigatorLauncher>();
    t.Register<ModalContainer>();
    t.Register<ScreenContainer>();
    t.Register<ActivityContainer>();
    t.Register<ActivityContainerChild>();
    t.Register<SheetContainer>();
    t.Register<ModalBackdrop>();
    t.Register<StageCurtain>();
    t.Register<LoadingActivity>();
    t.Register<Screen>();
    t.Register<Modal>();
    game.GetInput().onBack = [] { UIService::OnAndroidBackButtonTrigger().Forget(); };
}
