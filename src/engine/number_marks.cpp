#include "engine/number_marks.h"

#include "engine/game.h"

namespace engine {

std::string NumberMarks::Apply(std::string number) {
    Game* game = Game::CurrentOrNone();
    if (!game || !game->Has<NumberMarks>()) return number;
    const NumberMarks& marks = game->Of<NumberMarks>();
    for (char& c : number) c = c == '.' ? marks.point : c == ',' ? marks.group : c;
    return number;
}

PlainNumbers::PlainNumbers() : _before(std::exchange(Game::Current().Of<NumberMarks>(), {})) {}
PlainNumbers::~PlainNumbers() { Game::Current().Of<NumberMarks>() = _before; }

}  // namespace engine
