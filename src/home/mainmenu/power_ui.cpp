#include "home/mainmenu/power_ui.h"

#include "economy/player_stats_service.h"
#include "foundation/load_sprite_service.h"
#include "foundation/localize_service.h"
#include "foundation/ui/ui_service.h"
#include "heroes/hero_service.h"

extern const ModalType modal_my_info;

void PowerUI::Created() {
    Sub(this, MessageId::hero_enhance_level_success, [this](const Message&) { SetLevel(); });
    Sub(this, MessageId::on_earn_hero, [this](const Message&) { SetLevel(); });
    Sub(this, MessageId::hero_change, [this](const Message&) { SetIconHero(); });
    btn->onClick = [this] { OnClickedMyInfoBtn(); };
    SetLevel();
    SetIconHero();
}

void PowerUI::SetLevel() {
    _totalLevel->Set(LocalizeService::GetLocalizedString("lv_x", {PlayerService::Of<HeroService>().GetTotalHeroLevel()}));
}
void PowerUI::SetIconHero() { iconHero->SetSprite(LoadSpriteService::LoadHeroIcon(PlayerService::Of<HeroService>().GetHeroUsing())); }

void PowerUI::OnClickedMyInfoBtn() { UIService::OpenModal(modal_my_info); }

void UI::Model::PowerUI::Initialize() {
    _powerAnimation.Show(*_powerTxt, PlayerService::Of<PlayerStatsService>().Power);
    Sub(this, MessageId::on_update_power, [this](const Message& m) { UpdatePower(m.As<BigNumber>()); });
}
