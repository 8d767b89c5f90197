#pragma once
// Opens each page of the game after the other. A new feature is among them as soon as it has one.
#include "foundation/ui/ui_service.h"
#include "support/game_test.h"
#include "uikit/menu_messages.h"
#include "viewsheet/feature_views.h"

template <class See>
void OpenEveryPage(GameTest& game, See&& see, bool moves = false) {
    auto& templates = game.Game().GetTemplates();
    for (const auto& sheet : engine::EnumMembers<SheetType>()) {
        if (!templates.Has(sheet.name)) continue;
        Pub(nullptr, MessageId::go_to_main_menu_sheet, GotoMainMenuSheet{static_cast<SheetType>(sheet.value)});
        game.Play(0.5);
        see(sheet.name);
    }
    for (const auto& modal : engine::EnumMembers<ModalType>()) {
        if (!templates.Has(modal.name)) continue;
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
