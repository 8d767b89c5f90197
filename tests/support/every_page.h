#pragma once
// Opens each page of the game after the other, or those that are asked for. A new feature is among them as soon as it has one.
#include <algorithm>
#include <string>
#include <vector>

#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"
#include "viewsheet/feature_views.h"

template <class See>
void OpenEveryPage(GameTest& game, See&& see, bool moves = false, const std::vector<std::string>& wanted = {}) {
    const auto isWanted = [&](std::string_view page) {
        return game.Game().GetTemplates().Has(page) && (wanted.empty() || std::ranges::find(wanted, page) != wanted.end());
    };
    for (const auto& sheet : engine::EnumMembers<SheetType>()) {
        if (!isWanted(sheet.name)) continue;
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{static_cast<SheetType>(sheet.value)});
        game.Play(0.5);
        see(sheet.name);
    }
    for (const auto& modal : engine::EnumMembers<ModalType>()) {
        if (!isWanted(modal.name)) continue;
        const auto sample = ShownWith::All().find(std::string(modal.name));
        const int below = UIService::GetModalCountActive(UiConstant::Modals);  // what asks a question stays there
        UIService::OpenModal(
            static_cast<ModalType>(modal.value), sample == ShownWith::All().end() ? Args() : sample->second(), {.playAnimation = moves});
        game.Play(moves ? 0.6 : 0.3);
        see(modal.name);
        if (UIService::GetModalCountActive(UiConstant::Modals) > below) UIService::CloseModal(false);
        game.Play(0.1);
    }
}
