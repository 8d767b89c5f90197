#include "start/modal_select_language.h"

#include "analytics/trackers.h"
#include "engine/templates.h"
#include "foundation/localize_service.h"

using engine::Locale;

void LanguageSelectElement::InitData(const Locale& locale, bool isSelected, Callback callback) {
    languageTxt->Set(locale.name);
    selectedObj->SetActive(isSelected);
    btn->onClick = [locale, isSelected, callback = std::move(callback)] { callback(locale, isSelected); };
}

Task<> ModalSelectLanguage::Initialize(Args) {
    const auto& locales = LocalizeService::AvailableLocales();
    float shown = 0;
    for (size_t i = 0; i < locales.size(); ++i) {
        const bool isSelected = locales[i].code == LocalizeService::GetSelectedLocale().code;
        Object* row = GetGame().GetTemplates().Copy(elementSample->Owner(), scrollRect->_content);
        row->Get<LanguageSelectElement>()->InitData(
            locales[i], isSelected, [this](const Locale& locale, bool current) { OnClickSelect(locale, current); });
        if (isSelected && i > 0) shown = static_cast<float>(i) / static_cast<float>(locales.size() - 1);
    }
    elementSample->Owner().SetActive(false);
    scrollRect->_content->Get<Column>()->Arrange();
    scrollRect->SetNormalized({0, 1 - shown});
    return {};
}

// Asks in the present and in the chosen language whether to change it. If the player agrees, the game closes.
void ModalSelectLanguage::OnClickSelect(const Locale& locale, bool isSelected) {
    if (isSelected) return;
    const std::string question = LocalizeService::GetLocalizedString("confirm_change_language") + "\n\n" +
                                 LocalizeService::GetOverrideLocalize("pop_up", "confirm_change_language", locale.code);
    UIService::OpenModalPopupConfirm(
        [locale] {
            FirebaseButtonClickTracker::LogButtonClick("language_notice", "ok");
            LocalizeService::SelectLocalize(locale);
            engine::Game::Current().Quit();
        },
        question, LocalizeService::GetLocalizedString("ok"), LocalizeService::GetLocalizedString("cancel"),
        [] { FirebaseButtonClickTracker::LogButtonClick("language_notice", "cancel"); })
        .Forget();
    FirebaseButtonClickTracker::LogButtonClick("language", "");
}
