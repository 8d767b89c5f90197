#pragma once
#include "home/developer/cheat_tabs.h"
#include "uikit/buttons.h"

extern const ModalType modal_cheat;

// One tab of the developers' panel. Its fields and buttons are copies of inputSample, choiceSample and buttonSample.
class CheatTabUI : public engine::Component {
public:
    void SetData(const CheatTab& tab);
    Ref<Text> title;
    Ref<Object> fields, buttons;
    Ref<engine::TextInput> inputSample;  // copied for each field to write into
    Ref<engine::DropDown> choiceSample;  // copied for each field that offers a choice
    Ref<BaseButtonUI> buttonSample;      // copied for each button
    DESCRIBE(CheatTabUI, title, fields, buttons, inputSample, choiceSample, buttonSample)

private:
    template <class T>
    T& Add(const Ref<T>& sample, const std::string& name);                            // adds a copy of the sample
    std::vector<std::function<std::pair<std::string, std::string>()>> _fieldReaders;  // each returns a field's name and text
};

// The developers' panel: all tabs, one below the other. Its texts are English in every language.
class ModalCheat : public Modal {
public:
    Task<> Initialize(Args args) override;
    Ref<CheatTabUI> tabSample;  // copied for each tab
    DESCRIBE(ModalCheat, tabSample)
};

// The button at the edge of the screen that opens the panel.
class CheatButton : public engine::Component {
public:
    Ref<engine::Button> button;
    DESCRIBE(CheatButton, button)
    void OnClickCheat() { UIService::OpenModal(modal_cheat); }

protected:
    void Created() override {
        button->onClick = [this] { OnClickCheat(); };
    }
};
