#pragma once
// The page on which the player chooses the game's language. The game closes after the choice, and starts in the new language next time.
#include "engine/strings.h"
#include "foundation/ui/ui_service.h"

class LanguageSelectElement : public engine::Component {
public:
    // Called when the language is tapped. isSelected: it was marked as the selected one already.
    using Callback = std::function<void(const engine::Locale&, bool isSelected)>;
    void InitData(const engine::Locale& locale, bool isSelected, Callback callback);
    DESCRIBE(LanguageSelectElement, languageTxt, btn, selectedObj)

private:
    Ref<Text> languageTxt;
    Ref<Button> btn;
    Ref<Object> selectedObj;
};

class ModalSelectLanguage : public Modal {
public:
    Task<> Initialize(Args args) override;
    DESCRIBE(ModalSelectLanguage, elementSample, scrollRect)

private:
    void OnClickSelect(const engine::Locale& locale, bool isSelected);
    Ref<LanguageSelectElement> elementSample;  // copied for each language
    Ref<ScrollView> scrollRect;
};
