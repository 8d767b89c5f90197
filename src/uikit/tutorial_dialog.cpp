#include "uikit/tutorial_dialog.h"

#include <deque>

#include "engine/scoped_flag.h"
#include "uikit/turns.h"
#include "uikit/tutorial_hand.h"

namespace {

struct Sentence {
    Args args;             // given to the dialog: the text, what runs when it closes, and how it looks
    bool isAboutOpenPage;  // the sentence is about the page that is open, or just opening
};
// The sentences that wait for their turn, and whether one is being shown.
struct Sentences {
    std::deque<Sentence> waiting;
    bool isShowing = false;  // whether ShowSentences is running
};
Sentences& State() { return Singleton::Of<Sentences>(); }

const std::string& DialogTemplateKey() {
    static const std::string key(EnumName(ActivityType::activity_tutorial_dialog));
    return key;
}

// Whether a dialog of the tutorial is on the screen.
bool IsShown() {
    const auto* layer = ActivityContainer::TryFind(UiConstant::ActivityTutorial);
    return layer && layer->GetShown<Activity>(DialogTemplateKey());
}

// Whether anything is open on the tutorial layer: this dialog, or the forced-update card, which uses the same layer.
bool IsTutorialLayerInUse() {
    const auto* layer = ActivityContainer::TryFind(UiConstant::ActivityTutorial);
    return layer && layer->Count() > 0;
}

bool IsAnyModalThere() {
    const auto* modals = ModalContainer::TryFind(UiConstant::Modals);
    return modals && (modals->Count() > 0 || modals->IsInTransition());
}

Task<> ShowSentences() {
    Sentences& sentences = State();
    if (sentences.isShowing) co_return;
    const engine::ScopedFlag showing(sentences.isShowing);
    engine::Life& forever = engine::Game::Current().Forever();
    while (!sentences.waiting.empty()) {
        const bool isReading = !sentences.waiting.front().isAboutOpenPage && IsAnyModalThere();
        if (isReading || Turns::IsBusy() || IsTutorialLayerInUse()) {
            co_await engine::NextFrame(forever);
            continue;
        }
        const Args next = sentences.waiting.front().args;
        sentences.waiting.pop_front();
        co_await UIService::OpenActivityAsync(ActivityType::activity_tutorial_dialog, false, UiConstant::ActivityTutorial, next);
    }
}

}  // namespace

void TutorialHelper::ShowTutorialDialog(std::string content, Action closeAction, float backgroundAlpha, BoardPosition boardPosition) {
    State().waiting.push_back({{std::move(content), std::move(closeAction), backgroundAlpha, boardPosition}, IsAnyModalThere()});
    ShowSentences().Forget();
}

void WhisperCover::OnClick(const engine::PointerEvent& e) {
    engine::Object& dialog = *Owner().Parent();
    dialog.blocksInput = false;
    const Ref<engine::Touchable> below = GetGame().GetInput().At(e.position);
    dialog.blocksInput = true;
    const bool isOnBoard = dialog.Get<ActivityTutorialDialog>()->boardRect->WorldRect().Contains(e.position);
    const bool isMeant = below && !isOnBoard && TutorialHand::IsPointedAt(below->Owner());
    Button::OnClick(e);
    if (!isMeant || !below) return;
    below->OnDown(e);
    if (below) below->OnUp(e);
    if (below) below->OnClick(e);
}

bool TutorialHelper::IsDialogShown() { return IsShown(); }

Task<> ActivityTutorialDialog::Initialize(Args args) {
    contentTxt->Set(args.Or<std::string>(0, {}));
    _closeAction = args.Or<Action>(1, {});
    background->color.a = args.Or(2, 0.0f);
    _requestedPosition = args.Or(3, BoardPosition::middle);
    PlaceBoard(_requestedPosition);
    closeBtn->onClick = [this] { Close(); };
    _isAboutOpenPage = !Turns::IsHeld() && Turns::IsAnyPageOpen();
    return {};
}

void ActivityTutorialDialog::PlaceBoard(BoardPosition position) {
    const engine::Vec2 place{0.5f, position == BoardPosition::top ? 1.0f : position == BoardPosition::bottom ? 0.0f : 0.5f};
    boardRect->SetAnchors(place, place);
    boardRect->SetPivot(place);
    boardRect->JumpTo({boardRect->Position().x, position == BoardPosition::top ? -edge : position == BoardPosition::bottom ? edge : 0});
}

void ActivityTutorialDialog::MoveBoardAside() {
    const engine::Object* pointedAt = TutorialHand::PointedWidget();
    const auto hidesIt = [&] { return boardRect->WorldRect().Overlaps(pointedAt->WorldRect()); };
    if (!pointedAt || !hidesIt()) return;
    for (const BoardPosition place : {BoardPosition::bottom, BoardPosition::top, BoardPosition::middle}) {
        PlaceBoard(place);
        if (!hidesIt()) return;
    }
    PlaceBoard(_requestedPosition);
}

void ActivityTutorialDialog::Frame(float) {
    MoveBoardAside();
    bool isHeld = Turns::IsHeld();
    const bool wasHeld = Owner().alpha == 0;
    if (!wasHeld && !isHeld) _isAboutOpenPage = Turns::IsAnyPageOpen();
    if (wasHeld && !_isAboutOpenPage && Turns::IsAnyPageOpen())
        isHeld = true;  // the sentence waits until the player has closed the new page
    // The back key does nothing while the dialog is visible. With an alpha of 0 the key closes the frontmost view as usual.
    Owner().alpha = isHeld ? 0 : 1;
    for (engine::Object* part : {boardRect.Get(), &closeBtn->Owner(), &background->Owner()}) part->SetActive(!isHeld);
}

void ActivityTutorialDialog::Close() {
    const Action closeAction = std::exchange(_closeAction, {});
    closeBtn->onClick = {};
    if (auto* layer = ActivityContainer::Of(Owner())) layer->Hide(DialogTemplateKey(), false);
    if (closeAction) closeAction();
}
