#include "foundation/utility_game.h"

#include "engine/format.h"
#include "engine/game.h"

bool UtilityGame::CheckInternetConnection() { return engine::Game::Current().GetDevice().HasNetwork(); }
std::string UtilityGame::GetValueInPercent(float value) { return engine::Format("{0:0.##}%", {value * 100}); }
