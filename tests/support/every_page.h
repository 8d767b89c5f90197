#pragma once
// Opens all pages of the game one after the other, or only the wanted ones. The pages of new features are included without a change here.
#include <algorithm>
#include <string>
#include <vector>

#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"
#include "uikit/sheet_custom_menu_bar_controller.h"
#include "viewsheet/feature_views.h"

// Opens the other tabs of a page: the first one is shown when the page opens.
template <class See>
void OpenOtherTabs(GameTest& game, engine::Object& in, See&& see, const std::function<bool(std::string_view)>& isWanted) {
    std::vector<SheetCustomMenuBarController*> found;
    in.GetAllBelow(found, false);
    const std::vector<Ref<SheetCustomMenuBarController>> bars(found.begin(), found.end());
    for (const auto& bar : bars)
        for (size_t i = 1; bar && i < bar->buttons.size(); ++i) {
            const SheetType tab = bar->buttons[i]->sheetType;
            if (!isWanted(EnumName(tab))) continue;
            bar->GoToSheet(tab, -1);
            game.Play(0.5);
            see(EnumName(tab));
        }
}

// Calls `see` with the name of each page while the page is open. wanted: the names of the pages to open; empty: all.
template <class See>
void OpenEveryPage(GameTest& game, See&& see, bool playAnimation = false, const std::vector<std::string>& wanted = {}) {
    const auto isWanted = [&](std::string_view page) {
        return game.Game().GetTemplates().Has(page) && (wanted.empty() || std::ranges::find(wanted, page) != wanted.end());
    };
    for (const SheetType place : {SheetType::sheet_hero, SheetType::sheet_skill, SheetType::sheet_pet, SheetType::sheet_dungeon,
             SheetType::sheet_expedition, SheetType::sheet_shop}) {
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{place});
        game.Play(0.5);
        if (isWanted(EnumName(place))) see(EnumName(place));
        if (engine::Object* page = game.Find(EnumName(place))) OpenOtherTabs(game, *page, see, isWanted);
    }
    for (const auto& modal : engine::EnumMembers<ModalType>()) {
        if (!isWanted(modal.name)) continue;
        const auto sample = ViewArguments::All().find(std::string(modal.name));
        const int below = UIService::GetModalCountActive(UiConstant::Modals);  // modals that were open before stay open
        UIService::OpenModal(static_cast<ModalType>(modal.value), sample == ViewArguments::All().end() ? Args() : sample->second(),
            {.playAnimation = playAnimation});
        game.Play(playAnimation ? 0.6 : 0.3);
        see(modal.name);
        if (engine::Object* page = game.Find(modal.name)) OpenOtherTabs(game, *page, see, isWanted);
        if (UIService::GetModalCountActive(UiConstant::Modals) > below) UIService::CloseModal(false);
        game.Play(0.1);
    }
}
