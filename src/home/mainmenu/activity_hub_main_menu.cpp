#include "home/mainmenu/activity_hub_main_menu.h"

#include "foundation/singleton.h"

namespace {
// The counters to which coins and gems fly: those of the hub that was opened last.
struct CurrencyCounters {
    Ref<Object> gold, gem;
};
}  // namespace

static engine::Vec2 MiddleOf(const Ref<Object>& icon) { return icon ? icon->WorldPlace() * icon->LocalRect().Center() : engine::Vec2(); }
engine::Vec2 ActivityHubMainMenu::GoldPosition() { return MiddleOf(Singleton::Of<CurrencyCounters>().gold); }
engine::Vec2 ActivityHubMainMenu::GemCounterPosition() { return MiddleOf(Singleton::Of<CurrencyCounters>().gem); }

void ActivityHubMainMenu::Created() {
    Singleton::Of<CurrencyCounters>() = {goldTransform, gemTransform};
    Sub(this, MessageId::on_enter_game_mode, [this](const Message& m) {
        if (mainQuestUI) mainQuestUI->SetActive(m.As<GameplayMode>() == GameplayMode::campaign);
    });
    Sub(this, MessageId::turn_off_hub_ui, [this](const Message&) {
        for (const auto& object : objectTurnOffs) object->SetActive(false);
    });
}

Task<> ActivityHubMainMenu::Initialize(Args) {
    currencyUI->Initilize();
    skills->Initialize();
    return {};
}
