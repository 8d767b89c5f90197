#include "app/hand.h"

#include <charconv>

#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"
#include "sidemodes/tower/mini_game_service.h"
#include "uikit/buttons.h"
#include "uikit/tutorial_dialog.h"
#include "uikit/tutorial_hand.h"

using engine::InputEvent;
using engine::Object;
using engine::Vec2;

static constexpr double kFrame = 1.0 / 60;

double SimulatedHand::Frame() {
    const double seconds = _frameRates.empty() ? kFrame : 1 / _frameRates[_frameCount++ % _frameRates.size()];
    _playStep(seconds);
    return seconds;
}

void SimulatedHand::PlayFrameAfterTouch() { _secondsAhead += Frame() - kFrame; }

void SimulatedHand::Play(double seconds) {
    if (_frameRates.empty()) {
        for (double left = seconds; left > 1e-6 && !_game.IsQuitting(); left -= kFrame) _playStep(std::min(left, kFrame));
        return;
    }
    for (_secondsAhead -= seconds; _secondsAhead < -1e-6 && !_game.IsQuitting();) _secondsAhead += Frame();
}

bool SimulatedHand::PlayUntil(const std::function<bool()>& holds, double seconds) {
    for (double left = seconds; !holds(); left -= Frame())
        if (left <= 0 || _game.IsQuitting()) return false;
    return true;
}

bool SimulatedHand::PlayUntil(MessageId message, double seconds) {
    bool heard = false;
    ISubscription subscription = Sub(this, message, [&heard](const Message&) { heard = true; });
    PlayUntil([&heard] { return heard; }, seconds);
    subscription.Unsubscribe();
    return heard;
}

// Returns the frontmost active object with this name or template; null when there is none.
static Object* FindFrontmost(Object& root, std::string_view name) {
    if (!root.IsActive()) return nullptr;
    for (size_t i = root.Children().size(); i-- > 0;)
        if (Object* found = FindFrontmost(*root.Children()[i], name)) return found;
    return root.Name() == name || root.TemplateKey() == name ? &root : nullptr;
}

Object* SimulatedHand::Find(std::string_view name) const {
    Object* at = nullptr;
    while (!name.empty()) {
        const size_t slash = std::min(name.find('/'), name.size());
        std::string_view part = name.substr(0, slash);
        name.remove_prefix(std::min(slash + 1, name.size()));
        int row = -1;
        if (const size_t bracket = part.find('['); bracket != part.npos) {
            std::from_chars(part.data() + bracket + 1, part.data() + part.size(), row);
            part = part.substr(0, bracket);
        }
        if (!at) {
            at = FindFrontmost(_game.Interface(), part);
            if (!at) at = FindFrontmost(_game.World(), part);
        } else {
            at = at->Find(part);
        }
        if (!at) return nullptr;
        if (row < 0) continue;
        if (auto* list = at->GetBelow<engine::RecycledList>()) {
            at = list->RowAt(row);
        } else {
            std::vector<Object*> shown;
            for (Object* child : at->Children())
                if (child->ActiveSelf()) shown.push_back(child);
            at = static_cast<size_t>(row) < shown.size() ? shown[static_cast<size_t>(row)] : nullptr;
        }
        if (!at) return nullptr;
    }
    return at;
}

std::vector<SimulatedHand::ReachableWidget> SimulatedHand::FindReachableWidgets() const {
    std::vector<engine::Touchable*> all;
    _game.Interface().GetAllBelow(all, false);
    std::vector<ReachableWidget> reachable;
    for (engine::Touchable* one : all) {
        if (!one->Owner().IsActive() || _game.GetInput().At(one->Owner().WorldRect().Center()) != one) continue;
        std::string name;
        for (const Object* o = &one->Owner(); o; o = o->Parent()) {
            const std::string part(o->Name().empty() ? o->TemplateKey() : o->Name());
            if (!part.empty()) name = name.empty() ? part : part + "/" + name;
        }
        reachable.push_back({one, std::move(name)});
    }
    return reachable;
}

bool SimulatedHand::IsShown(std::string_view name) const {
    const Object* o = Find(name);
    if (!o || !o->IsActive()) return false;
    for (; o; o = o->Parent())
        if (o->alpha <= 0.01f) return false;
    return true;
}

std::string SimulatedHand::TextOf(std::string_view name) const {
    Object* o = Find(name);
    if (!o) return {};
    std::vector<engine::Text*> texts;
    o->GetAllBelow(texts, false);
    std::string all;
    for (engine::Text* text : texts) {
        if (text->Get().empty()) continue;
        if (!all.empty()) all += ' ';
        bool tag = false;
        for (const char c : text->Get()) {
            if (c == '<' && text->markup) tag = true;
            if (!tag) all += c;
            if (c == '>') tag = false;
        }
    }
    return all;
}

static std::string PathTo(const Object& what) {
    std::string path;
    for (const Object* at = &what; at->Parent(); at = at->Parent())
        path = (at->Name().empty() ? at->TemplateKey() : at->Name()) + (path.empty() ? "" : "/") + path;
    return path;
}

std::string SimulatedHand::WhyCannotTouch(std::string_view name) const {
    const Object* o = Find(name);
    if (!o) return "is not there";
    return IsShown(name) ? WhyCannotTouch(*o) : "is hidden";
}

std::string SimulatedHand::WhyCannotTouch(const Object& what) const {
    const engine::Touchable* hit = _game.GetInput().At(what.WorldRect().Center());
    if (!hit) return "is nothing that answers a finger";
    return hit->Owner().IsPartOf(what) || what.IsPartOf(hit->Owner()) ? "" : "lies under " + PathTo(hit->Owner());
}

void SimulatedHand::Touch(InputEvent::Kind kind, Vec2 at, int finger) {
    InputEvent event;
    event.kind = kind;
    event.pointerId = finger;
    event.position = at;
    _game.GetInput().Handle(event);
}

// Scrolls the list that the widget is in until all of it can be seen, as a player would.
void SimulatedHand::ScrollTo(Object& what) {
    auto* list = what.GetAbove<engine::ScrollView>();
    if (!list || !list->_content || !what.IsPartOf(*list->_content)) return;
    const engine::Rect view = list->Owner().WorldRect(), target = what.WorldRect();
    if (view.Contains(target.Low()) && view.Contains(target.High() - Vec2{1, 1})) return;
    const Vec2 way = view.Center() - target.Center();
    list->MoveBy({list->horizontal ? way.x : 0, list->vertical ? way.y : 0});
    list->MoveIntoLimits();
    PlayFrameAfterTouch();
}

std::string SimulatedHand::Press(std::string_view name, Vec2& at) {
    if (Object* what = Find(name)) ScrollTo(*what);
    if (std::string obstacle = WhyCannotTouch(name); !obstacle.empty()) return obstacle;
    at = Find(name)->WorldRect().Center();
    Touch(InputEvent::Kind::Down, at);
    return {};
}

std::string SimulatedHand::Tap(std::string_view name) { return Hold(name, kFrame); }

std::string SimulatedHand::Hold(std::string_view name, double seconds) {
    Vec2 at;
    if (std::string wrong = Press(name, at); !wrong.empty()) return wrong;
    Play(seconds);
    Touch(InputEvent::Kind::Up, at);
    PlayFrameAfterTouch();
    return {};
}

std::string SimulatedHand::Drag(std::string_view name, Vec2 by) {
    Vec2 at;
    if (std::string wrong = Press(name, at); !wrong.empty()) return wrong;
    constexpr int kSteps = 12;
    for (int i = 1; i <= kSteps; ++i) {
        Touch(InputEvent::Kind::Move, at + by * (static_cast<float>(i) / kSteps));
        Play(kFrame);
    }
    Touch(InputEvent::Kind::Up, at + by);
    PlayFrameAfterTouch();
    return {};
}

std::string SimulatedHand::Type(std::string_view name, std::string_view text) {
    if (Object* o = Find(name); o && o->Get<engine::DropDown>()) {
        if (std::string wrong = Tap(name); !wrong.empty()) return wrong;
        std::vector<engine::Button*> rows;
        o->GetAllBelow(rows);
        for (engine::Button* row : rows)
            if (const auto* option = row->Owner().GetBelow<engine::Text>(); option && option->Get() == text && row->onClick)
                return row->Click(), "";
        return "has no such choice";
    }
    if (std::string wrong = Tap(name); !wrong.empty()) return wrong;
    if (!_game.GetInput().FocusedTextInput()) return "is no field to write into";
    for (const InputEvent::Kind kind : {InputEvent::Kind::SelectAll, text.empty() ? InputEvent::Kind::Erase : InputEvent::Kind::Text}) {
        InputEvent event;
        event.kind = kind;
        event.text = text;
        _game.GetInput().Handle(event);
    }
    _game.GetInput().SetFocusedTextInput(nullptr);
    PlayFrameAfterTouch();
    return {};
}

void SimulatedHand::Back() {
    Touch(InputEvent::Kind::Back, {});
    PlayFrameAfterTouch();
}

static bool IsAnythingToClose() {
    const auto* activities = ActivityContainer::TryFind(UiConstant::Activities);
    const std::vector<std::string> keys = activities ? activities->Keys() : std::vector<std::string>();
    return UIService::GetModalCountActive(UiConstant::Modals) + UIService::GetModalCountActive(UiConstant::ModalPreview) > 0 ||
           std::any_of(keys.begin(), keys.end(), [](const std::string& key) { return !BackKeyHelper::IsInNotBackKeyActivity(key); });
}

// The name of the next patch on the open page of the tower that has the uncovered chest, the gate to the next floor, a reward, or fog that the
// player has a torch for; empty if there is none.
std::string SimulatedHand::FindTowerPatch() const {
    if (!IsShown("modal_mini_game")) return {};
    auto& tower = PlayerService::Of<MiniGameService>();
    const auto nameOf = [](Array2DIndex index) { return fmt::format("modal_mini_game/{}_{}", index.row, index.col); };
    if (tower.IsUnLockChest())
        if (std::string name = nameOf(tower.GetIndexesOwnChest().front()); WhyCannotTouch(name).empty()) return name;
    const bool hasTorch = tower.IsEnoughMoney(MoneyType::mini_game_torch);
    for (const bool wantsReward : {true, false}) {
        for (int i = 0; i < MiniGameConstant::ROW * MiniGameConstant::COLUMN; ++i) {
            const Array2DIndex index{i / MiniGameConstant::COLUMN, i % MiniGameConstant::COLUMN};
            const PlayerMiniGameWeb* patch = tower.GetWeb(index);
            if (!patch || !(wantsReward ? patch->CanClaim() : hasTorch && !patch->IsOpened)) continue;
            if (std::string name = nameOf(index); WhyCannotTouch(name).empty()) return name;
        }
    }
    return {};
}

static constexpr double kPatience = 15;    // seconds without a touch, after which the hand taps the slip of the main quest
static constexpr double kHoldSeconds = 2;  // seconds on a button that goes on buying while it is held

std::string SimulatedHand::DoNextStep(const std::function<void(const std::string&)>& look) {
    std::string did;
    const auto Will = [&](std::string what) {
        did = std::move(what);
        if (look) look(did);
    };
    if (TutorialHelper::IsDialogShown() && IsShown("activity_tutorial_dialog/closeBtn")) {
        Will("\"" + TextOf("activity_tutorial_dialog") + "\"");
        Tap("activity_tutorial_dialog/closeBtn");
    } else if (const Object* there = TutorialHand::PointedWidget(); there && WhyCannotTouch(*there).empty()) {
        Will(PathTo(*there));
        const Vec2 at = there->WorldRect().Center();
        const bool isHeld = there->GetAbove<ButtonHold>() != nullptr;
        Touch(InputEvent::Kind::Down, at);
        isHeld ? Play(kHoldSeconds) : PlayFrameAfterTouch();
        Touch(InputEvent::Kind::Up, at);
    } else if (IsShown("activity_sleep_mode")) {
        Will("wakes the game");
        Drag("activity_sleep_mode/_sliderUnlock", {900, 0});
    } else if (IsShown("activity_seven_day_login") && WhyCannotTouch("activity_seven_day_login/_closeBtn").empty()) {
        Will("closes the seven days' pass");  // the back key does not close this view
        Tap("activity_seven_day_login/_closeBtn");
    } else if (IsShown("modal_mini_game/_openChestUI/button")) {
        Will("turns the key of the tower's chest");
        Tap("modal_mini_game/_openChestUI/button");
    } else if (const std::string patch = FindTowerPatch(); !patch.empty()) {  // the tower's page tells in words what to do, without a hand
        Will("clears the tower");
        Tap(patch);
    } else if (IsAnythingToClose()) {
        const auto* top = ModalContainer::TryFind(UiConstant::Modals);
        const std::string page = top ? top->Current().ResourcePath : "";
        Will("puts away " + (page.empty() ? "what lies there" : page));
        Back();
    } else if (IsShown("mainQuestUI/_noti") && WhyCannotTouch("mainQuestUI/_claimBtn").empty()) {
        Will("takes the reward of \"" + TextOf("mainQuestUI/_questDescription") + "\"");
        Tap("mainQuestUI/_claimBtn");
    } else if (IsShown("firstTapBossFightTutorial") && WhyCannotTouch("bossChallengeBtn").empty()) {
        Will("calls the boss");
        Tap("bossChallengeBtn");
    } else if (_game.UnscaledNow() - _game.GetInput().LastTouch() > kPatience && WhyCannotTouch("mainQuestUI/_claimBtn").empty()) {
        Will("asks the slip about \"" + TextOf("mainQuestUI/_questDescription") + "\"");
        Tap("mainQuestUI/_claimBtn");
    }
    Play(0.6);
    return did;
}
