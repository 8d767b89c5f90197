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

PlainNumberScope::PlainNumberScope() : _marksBefore(std::exchange(Game::Current().Of<NumberMarks>(), {})) {}
PlainNumberScope::~PlainNumberScope() { Game::Current().Of<NumberMarks>() = _marksBefore; }

}  // namespace engine
