#pragma once
// The card that the local outside world shows where a phone would show somebody else's dialog: an ad, a purchase, a sign-in.
#include "engine/widgets.h"

namespace outside {

class LocalCard : public engine::Component {
public:
    struct Answer { bool yes = false; std::string typed; };
    // Shows the card over everything and waits for a button. `countdown` seconds pass before yes can be pressed.
    static engine::Task<Answer> Ask(std::string title, std::string text, std::string yes, std::string no, double countdown, bool types, engine::Life& life);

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
