#include "outside/local_card.h"

#include <cmath>

#include "engine/templates.h"

namespace outside {

using namespace engine;

Task<LocalCard::Answer> LocalCard::Ask(
    std::string title, std::string text, std::string yes, std::string no, double countdown, bool types, Life& life, std::string typed) {
    Game& game = Game::Current();
    co_await NextFrame(life);
    Object* view = game.GetTemplates().Make("local_card", &game.Interface());
    LocalCard* card = view ? view->Get<LocalCard>() : nullptr;
    if (!card) co_return Answer{};
    struct Close {
        Ref<Object> view;
        ~Close() {
            if (view) view->Destroy();
        }
    } close{view};
    card->_title->Set(title);
    card->_text->Set(text);
    card->_yesLabel->Set(yes);
    card->_noLabel->Set(no);
    card->_input->Owner().SetActive(types);
    card->_input->Set(typed);
    card->_left = countdown;
    card->Frame(0);
    const BackKeyCapture back([card] { card->_answer.Set({}); });
    co_return co_await card->_answer.Wait(life);
}

void LocalCard::Created() {
    Owner().order = kInFront;
    _yes->onClick = [this] { _answer.Set({true, _input->Get()}); };
    _no->onClick = [this] { _answer.Set({}); };
}

void LocalCard::Frame(float seconds) {
    _left = std::max(0.0, _left - seconds);
    _countdown->Set(_left > 0 ? std::to_string(static_cast<int>(std::ceil(_left))) : "");
    _yes->SetInteractable(_left <= 0);
}

}  // namespace outside
