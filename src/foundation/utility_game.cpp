#include "foundation/utility_game.h"

#include <algorithm>

#include "engine/format.h"
#include "engine/game.h"
#include "engine/input.h"
#include "engine/widgets.h"
#include "foundation/ui/ui_service.h"

using engine::Vec2;

bool UtilityGame::CheckInternetConnection() { return engine::Game::Current().GetDevice().HasNetwork(); }

bool UtilityGame::IsSleepModeShown() {
    const auto* layer = ActivityContainer::TryFind(UiConstant::ActivitySleepMode);
    const std::string_view key = EnumName(ActivityType::activity_sleep_mode);
    ViewRef<Activity> shown;
    if (!layer || !layer->TryGet(key, shown) || layer->IsClosing(key) || shown.View->IsTransitioning()) return false;
    engine::Game& game = engine::Game::Current();
    return !game.GetInput().IsTouched() && game.UnscaledNow() - game.GetInput().LastTouch() > 2;
}

std::string UtilityGame::GetValueInPercent(float value) { return engine::Format("{0:0.##}%", {value * 100}); }
std::string UtilityGame::FormatSeconds(float value) { return engine::Format("{0:0.#}", {value}); }

void UtilityGame::ScrollToCenter(engine::ScrollView& scrollRect, const engine::Object& target, bool horizontal) {
    const engine::Matrix toView = scrollRect.Owner().WorldPlace().Inverse();
    const engine::Rect view = scrollRect.Owner().LocalRect(), box = (toView * target.WorldPlace()).Bounds(target.LocalRect());
    const Vec2 room = scrollRect._content->Size() - view.Size(), way = view.Center() - box.Center(), from = scrollRect.Normalized();
    const float length = horizontal ? room.x : room.y;
    if (length <= 0) return;
    const float start = horizontal ? from.x : from.y, end = std::clamp(start - (horizontal ? way.x : way.y) / length, 0.f, 1.f);
    engine::Animate(scrollRect.Owner(), start, end, engine::Unscaled{horizontal ? 1.0 : 0.5},
        [list = engine::Ref<engine::ScrollView>(&scrollRect), horizontal](float at) {
            if (!list) return;
            const Vec2 now = list->Normalized();
            list->SetNormalized(horizontal ? Vec2{at, now.y} : Vec2{now.x, at});
        });
}
