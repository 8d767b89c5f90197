#include "home/developer/modal_cheat.h"

#include "engine/templates.h"

template <class T>
T& CheatTabUI::Add(const Ref<T>& sample, const std::string& name) {
    Object* made = GetGame().GetTemplates().Copy(sample->Owner(), sample->Owner().Parent());
    made->SetName(name);
    made->SetActive(true);
    return *made->template Get<T>();
}

void CheatTabUI::SetData(const CheatTab& tab) {
    Owner().SetName(tab.name);
    title->Set(tab.name);
    for (Object* sample : {&inputSample->Owner(), &choiceSample->Owner(), &buttonSample->Owner()}) sample->SetActive(false);
    for (const CheatTab::Field& field : tab.fields) {
        if (!field.options.empty()) {
            auto& choice = Add(choiceSample, field.name);
            choice.SetOptions(field.options);
            choice.Choose(0);
            _fieldReaders.emplace_back([name = field.name, options = field.options, list = Ref<engine::DropDown>(&choice)] {
                return std::pair(name, options[static_cast<size_t>(std::max(0, list->ChosenIndex()))]);
            });
        } else {
            auto& input = Add(inputSample, field.name);
            if (input._hint) input._hint->Set(field.name);
            _fieldReaders.emplace_back(
                [name = field.name, typed = Ref<engine::TextInput>(&input)] { return std::pair(name, typed->Get()); });
        }
    }
    for (const CheatTab::Button& button : tab.buttons) {
        auto& made = Add(buttonSample, button.name);
        made.SetButtonName(button.label);
        made.onClick = [this, press = button.press] {
            CheatInputs::Texts texts;
            for (const auto& read : _fieldReaders) texts.insert(read());
            press(CheatInputs(std::move(texts)));
        };
    }
    fields->SetActive(!tab.fields.empty());
}

Task<> ModalCheat::Initialize(Args) {
    tabSample->Owner().SetActive(false);
    for (const CheatTab& tab : GetCheatTabs()) {
        Object* made = GetGame().GetTemplates().Copy(tabSample->Owner(), tabSample->Owner().Parent());
        made->SetActive(true);
        made->Get<CheatTabUI>()->SetData(tab);
    }
    return {};
}
