#pragma once

#include <string>
#include <vector>

#include "game/base/Static.h"
#include "game/base/Stored.h"
#include "platform/canvas/ScrollArea.h"
#include "platform/canvas/TextBox.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

class LanguageButton;

/// Lists the languages to choose from, each by its own name.
class LanguageWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(TypeBuilder<LanguageWindow>& type);

    static inline const StoredText ChoosedLanguage{"ChoosedLanguage"};
    /// Index of the language to scroll to when the window shows next; -1: the list doesn't scroll.
    static inline Static<int32_t> ShowSliderOnID{-1};

    Ref<LanguageButton> languageButtonTemplate;         ///< the first entry, copied for the others
    std::vector<std::string> languageOrder{"English"};  ///< languages at the top of the list, in this order

    int32_t languagesCount = 0;
    std::vector<WeakRef<LanguageButton>> buttons;
    WeakRef<ScrollArea> scrollRect;
    bool initialized = false;

    void Init();
    void RefreshView();

    void OnCreate() override;

protected:
    void Initialize() override;
    void OnWillShow() override;
};

/// A language's entry in the LanguageWindow.
class LanguageButton : public Component {
public:
    static void Describe(TypeBuilder<LanguageButton>& type);

    Ref<SceneObject> toggleOn;
    Ref<TextBox> title;

    std::string languageName, nameStr;
    bool selectedState = false;

    void Init(const std::string& langName, const std::string& translatedLangName);
    void SelectLangeButton();
    void UpdateView(const std::string& lang);
};

}  // namespace Game
