#include "outside/local_card.h"

#include <cmath>

#include "engine/templates.h"

namespace outside {

using namespace engine;

static std::string InTheGamesLanguage(const std::string& text) {
    const auto& translate = Game::Current().GetTemplates().translate;
    std::string told;
    for (size_t from = 0; from <= text.size();) {
        const size_t end = std::min(text.find('\n', from), text.size());
        std::string line = text.substr(from, end - from), found;
        if (line.starts_with('@') && translate && translate(line.substr(1), found)) line = std::move(found);
        told += (from ? "\n" : "") + line;
        from = end + 1;
    }
    return told;
}

Task<LocalCard::Answer> LocalCard::Ask(std::string title, std::string text, std::string yes, std::string no, double countdown, bool types, Life& life) {
    Game& game = Game::Current();
    co_await NextFrame(life);
    Object* view = game.GetTemplates().Make("local_card", &game.Interface());
    LocalCard* card = view ? view->Get<LocalCard>() : nullptr;
    if (!card) co_return Answer{};
    struct Close { Ref<Object> view; ~Close() { if (view) view->Destroy(); } } close{view};
    card->_title->Set(InTheGamesLanguage(title));
    card->_text->Set(InTheGamesLanguage(text));
    card->_yesLabel->Set(InTheGamesLanguage(yes));
    card->_noLabel->Set(InTheGamesLanguage(no));
    card->_input->Owner().SetActive(types);
    card->_left = countdown;
    card->Frame(0);
    co_return co_await card->_answer.Wait(life);
}

void LocalCard::Created() {
    Owner().order = 1000;
    _yes->onClick = [this] { _answer.Set({true, _input->Get()}); };
    _no->onClick = [this] { _answer.Set({}); };
}

void LocalCard::Frame(float seconds) {
    _left = std::max(0.0, _left - seconds);
    _countdown->Set(_left > 0 ? std::to_string(static_cast<int>(std::ceil(_left))) : "");
    _yes->SetInteractable(_left <= 0);
}

}  // namespace outside
