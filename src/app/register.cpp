#include "app/register.h"

#include "battle/register.h"
#include "campaign/register.h"
#include "dungeons/register.h"
#include "economy/register.h"
#include "engine/templates.h"
#include "events/register.h"
#include "foundation/register.h"
#include "growth/register.h"
#include "heroes/register.h"
#include "home/mainmenu/register.h"
#include "home/setting/register.h"
#include "lessons/register.h"
#include "shop/register.h"
#include "sidemodes/register.h"
#include "social/register.h"
#include "start/register.h"
#include "uikit/register.h"

void BeginGame(engine::Game& game) {
    if (!game.GetTemplates().Make("start_scene", &game.Interface()))
        throw std::runtime_error("The start scene is missing or wrong; the lines above say where.");
}

void RegisterGame(engine::Game& game, std::string_view withoutLessonsBecause) {
    RegisterFoundation(game);
    RegisterStart(game);
    RegisterEconomy(game);
    RegisterHeroes(game);
    RegisterBattle(game);
    RegisterCampaign(game);
    RegisterGrowth(game);
    RegisterDungeons(game);
    RegisterUiKit(game);
    RegisterSideModes(game);
    RegisterSocial(game);
    RegisterShop(game);
    RegisterEvents(game);
    RegisterMembersGift();
    RegisterMainMenu(game);
    RegisterSetting(game);
    RegisterLessons(game);
    if (!withoutLessonsBecause.empty()) LeaveOutLessons(withoutLessonsBecause);
}
