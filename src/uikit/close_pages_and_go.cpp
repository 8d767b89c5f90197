#include "uikit/close_pages_and_go.h"

#include "foundation/singleton.h"
#include "foundation/ui/ui_service.h"

void ClosePagesAndGo(Action there) {
    const auto closeAndGo = [](Action go) -> Task<> {
        co_await UIService::CloseAllModalsAsync();
        go();
    };
    closeAndGo(std::move(there)).Forget();
}

void ClosePagesAndGo(DirectionType place, int targetId) {
    ClosePagesAndGo([place, targetId] { Singleton::Of<DirectionService>().GotoFeature(place, targetId); });
}
