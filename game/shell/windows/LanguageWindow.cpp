#include "game/shell/windows/LanguageWindow.h"

#include <algorithm>

#include "game/base/Show.h"
#include "sdk/core/Core.h"
#include "sdk/localization/ILocalizationService.h"

namespace Game {
namespace {

using Veltrane::Localization::ILanguage;
using Languages = std::vector<const ILanguage*>;

void MoveToTop(Languages& languages, const std::vector<std::string>& order) {
    auto place = languages.begin();
    for (auto& name : order) {
        auto found = std::find_if(place, languages.end(), [&](auto each) { return each->Name() == name; });
        if (found != languages.end()) std::rotate(place++, found, std::next(found));
    }
}

}  // namespace

void LanguageWindow::Describe(TypeBuilder<LanguageWindow>& type) {
    type.Field<&LanguageWindow::languageButtonTemplate>().Field<&LanguageWindow::languageOrder>();
}

void LanguageWindow::OnCreate() {
    StandardWindow::OnCreate();
    if (Core::IsInitialized()) {
        Init();
    } else {
        Core::InitializationSucceeded.Add(this, &LanguageWindow::Init);
    }
}

void LanguageWindow::Initialize() {
    StandardWindow::Initialize();
    Init();
}

void LanguageWindow::Init() {
    auto service = Core::Localization.Get();
    if (initialized || !service || !service->ActiveLanguage() || !languageButtonTemplate) return;
    initialized = true;
    auto languages = service->GetAllLanguages();
    languagesCount = static_cast<int32_t>(languages.size());
    MoveToTop(languages, languageOrder);

    auto chosen = std::ranges::find(languages, ChoosedLanguage.Get(), &ILanguage::Name);
    if (chosen != languages.end()) {
        service->SetActiveLanguage(*chosen);
    } else {  // nothing chosen yet, or a language that no longer exists
        ChoosedLanguage = service->ActiveLanguage()->Name();
    }
    auto active = std::ranges::find(languages, service->ActiveLanguage());
    if (active != languages.end()) ShowSliderOnID = static_cast<int32_t>(active - languages.begin());

    for (auto language : languages) {
        auto button = buttons.empty()
                          ? languageButtonTemplate.Get()
                          : CopyEntry(languageButtonTemplate, languageButtonTemplate->Owner().Parent());
        button->Init(language->Name(), language->TranslatedName());
        buttons.emplace_back(button);
    }
    scrollRect = Owner().FindBelow<ScrollArea>(true);
}

void LanguageWindow::OnWillShow() {
    StandardWindow::OnWillShow();
    if (auto entry = std::exchange(*ShowSliderOnID, -1); entry != -1 && scrollRect && languagesCount > 1)
        scrollRect->SetPosition({0, static_cast<float>(entry) / static_cast<float>(languagesCount - 1)});
    RefreshView();
}

void LanguageWindow::RefreshView() {
    auto chosen = ChoosedLanguage.Get();
    for (auto& button : buttons) button->UpdateView(chosen);
}

void LanguageButton::Describe(TypeBuilder<LanguageButton>& type) {
    type.Field<&LanguageButton::toggleOn>().Field<&LanguageButton::title>().Method(
        "SelectLangeButton", &LanguageButton::SelectLangeButton);
}

void LanguageButton::Init(const std::string& langName, const std::string& translatedLangName) {
    Owner().SetName(langName);
    languageName = nameStr = langName;
    ShowText(title, translatedLangName);
    SetActive(toggleOn, false);
}

void LanguageButton::SelectLangeButton() {
    if (Core::Localization) Core::Localization->SetActiveLanguage(languageName);
    LanguageWindow::ChoosedLanguage = languageName;
    if (auto window = Owner().FindUpward<LanguageWindow>()) window->RefreshView();
}

void LanguageButton::UpdateView(const std::string& lang) {
    selectedState = languageName == lang;
    SetActive(toggleOn, selectedState);
}

void RegisterLanguageWindow(TypeRegistry& types) {
    AddComponent<LanguageWindow, Veltrane::UI::StandardWindow>(types, "Game.LanguageWindow");
    AddComponent<LanguageButton>(types, "Game.LanguageButton");
}

}  // namespace Game
