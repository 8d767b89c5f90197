#pragma once
// A question in front of the whole game. It stands in for the dialogs of a phone's own services: purchase, sign-in, review.
#include "engine/game.h"
#include "engine/widgets.h"

namespace outside {

// Gives the back key to a view that covers the whole game, for as long as this object lives.
class BackKeyCapture {
public:
    explicit BackKeyCapture(std::function<void()> answer)
        : _game(engine::Game::Current()), _previousHandler(std::exchange(_game.GetInput().onBack, std::move(answer))) {}
    BackKeyCapture(const BackKeyCapture&) = delete;
    ~BackKeyCapture() { _game.GetInput().onBack = std::move(_previousHandler); }

private:
    engine::Game& _game;
    std::function<void()> _previousHandler;
};

// A dialog in front of the whole game: a title, a text, two buttons and, if asked for, a text field.
class LocalCard : public engine::Component {
public:
    static constexpr int kInFront = 1000;  // the draw order that puts a card or an ad in front of all views
    struct Answer {                        // the button that the player has pressed, and what he has typed
        bool yes = false;
        std::string typed;
    };
    // Shows the card over everything and waits for a button. `countdown` seconds pass before yes can be pressed. With
    // `types` there is a text field, and `typed` stands in it at first.
    static engine::Task<Answer> Ask(std::string title, std::string text, std::string yes, std::string no, double countdown, bool types,
        engine::Life& life, std::string typed = {});

private:
    engine::Ref<engine::Text> _title, _text, _countdown;
    engine::Ref<engine::Button> _yes, _no;
    engine::Ref<engine::Text> _yesLabel, _noLabel;
    engine::Ref<engine::TextInput> _input;
    engine::Completion<Answer> _answer;
    double _left = 0;

public:
    DESCRIBE(LocalCard, _title, _text, _countdown, _yes, _no, _yesLabel, _noLabel, _input)

protected:
    void Created() override;
    void Frame(float seconds) override;
};

}  // namespace outside
