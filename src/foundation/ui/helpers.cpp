#include "foundation/ui/helpers.h"

#include <cmath>

#include "engine/game.h"
#include "foundation/log_helper.h"

using engine::Scaled, engine::Unscaled, engine::Vec2;

// Calls back after the time, unless `waiting` has become false by then. Sets it to false at the end.
template <class Time>
static Task<> CallAfter(std::shared_ptr<bool> waiting, Ref<engine::Component> mono, Time time, Action callback) {
    struct EndWaiting {
        std::shared_ptr<bool> waiting;
        ~EndWaiting() { *waiting = false; }
    } over{waiting};
    co_await time(*mono);
    if (!*waiting) co_return;
    if (callback) callback();
    else LogHelper::Log("Call back is destroyed");
}

template <class Time>
static DelayedCall StartDelayedCall(engine::Component& mono, Time time, Action callback) {
    if (!mono.Owner().IsActive()) return {};
    auto waiting = std::make_shared<bool>(true);
    CallAfter(waiting, Ref<engine::Component>(&mono), time, std::move(callback)).Forget();
    return DelayedCall(waiting);
}

DelayedCall Extension::StartDelayMethod(engine::Component& mono, float time, Action callback) {
    return StartDelayedCall(
        mono, [time](engine::Component& c) { return engine::Delay(Scaled{time}, c); }, std::move(callback));
}

DelayedCall Extension::StartDelayMethodByFrame(engine::Component& mono, int frameCount, Action callback) {
    return StartDelayedCall(
        mono, [frameCount](engine::Component& c) { return engine::Frames(frameCount, c); }, std::move(callback));
}

DelayedCall Extension::StartDelayMethodRealTime(engine::Component& mono, float time, Action callback) {
    return StartDelayedCall(
        mono, [time](engine::Component& c) { return engine::Delay(Unscaled{time}, c); }, std::move(callback));
}

void Extension::SetUp(ScrollView& scrollRect, float verticalNormalizedPosition) {
    scrollRect.scrolls = false;
    scrollRect.SetNormalized({scrollRect.Normalized().x, verticalNormalizedPosition});
}

// ---------------------------------------------------------------- lists

Vec2 ScrollRectService::GetAnchoredPosition(const ScrollView& scrollRect, const Object& target) {
    return scrollRect._content->Position() - scrollRect.Owner().WorldPlace().Inverse() * target.WorldPosition();
}

// Rounds `above`, how far a list is to scroll down, to where the nearest row begins, so that the first visible row is never cut.
static float RoundToRow(const ScrollView& view, const Object& target, float above) {
    const Object* row = &target;
    while (row->Parent() && row->Parent() != view._content && row->Parent()->Size().y <= view.Owner().Size().y) row = row->Parent();
    if (!row->Parent()) return above;
    const engine::Matrix toContent = view._content->WorldPlace().Inverse();
    float nearest = 0;  // the upper edge of the nearest row; at first that of the content
    for (const Object* other : row->Parent()->Children()) {
        if (!other->ActiveSelf()) continue;
        const float top = view._content->LocalRect().Top() - (toContent * other->WorldPlace()).Bounds(other->LocalRect()).Top();
        if (std::abs(top - above) < std::abs(nearest - above)) nearest = top;
    }
    return nearest;
}

void ScrollRectService::BringIntoView(ScrollView& scrollRect, const Object& target, float seconds) {
    const Object& content = *scrollRect._content;
    if (auto* layout = content.Get<engine::Layout>()) layout->Arrange();  // a list that has just been filled has no size yet
    const float hidden = content.Size().y - scrollRect.Owner().Size().y;
    if (hidden <= 0) return;
    const Vec2 middle = content.WorldPlace().Inverse() * (target.WorldPlace() * target.LocalRect().Center());
    const float above = content.LocalRect().Top() - middle.y - scrollRect.Owner().Size().y / 2;
    const float from = scrollRect.Normalized().y, to = 1 - std::clamp(RoundToRow(scrollRect, target, above) / hidden, 0.f, 1.f);
    engine::Animate(scrollRect.Owner(), from, to, engine::Unscaled{seconds}, [view = Ref<ScrollView>(&scrollRect)](float y) {
        view->SetNormalized({view->Normalized().x, y});
    });
}

// ---------------------------------------------------------------- depth

void SortLayer::UpdateDrawOrder() { Owner().order = static_cast<int>(std::abs(Owner().WorldPosition().y * 1000)); }
void SortLayer::Enabled() {
    Extension::StartDelayMethod(*this, 0.5f, [this] { UpdateDrawOrder(); });
}
