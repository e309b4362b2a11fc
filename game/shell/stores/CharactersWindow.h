#pragma once

#include <string_view>
#include <vector>

#include "game/world/people/CharactersController.h"
#include "platform/canvas/Image.h"
#include "platform/canvas/TextBox.h"
#include "sdk/core/BackRequest.h"
#include "sdk/ui/StandardWindow.h"

namespace Game {

class UICharacterElement;

/// Shows the characters, each on its own panel. The player can buy one and choose whom he plays.
class CharactersWindow : public Veltrane::UI::StandardWindow {
public:
    static void Describe(TypeBuilder<CharactersWindow>& type);
    static constexpr const char* WindowKey = "Characters Window";

    Ref<SceneObject> unlockButton, chooseButton, inUseContent, ownedContent, moneyContent, redDiamondContent;
    Ref<TextBox> moenyPriceLabel, redDiamondPriceLabel;
    std::vector<Ref<SceneObject>> panels;  ///< each is named after its character
    int32_t currentPanel = 0;
    std::vector<Ref<UICharacterElement>>
        characterElements;  ///< same order as CharactersController::charactersParameters

    using StandardWindow::Show;
    void Show(std::string_view characterName);
    void ShowPlayed();  ///< opens the panel of the character that is played

    void ShowSubPanel(int32_t index);
    void SetData();
    void UpdateView();
    void UnlockCharacterButton();
    void ChooseCharacterButton();

protected:
    void OnWillShow() override;
};

/// A character's tile in the CharactersWindow.
class UICharacterElement : public Component {
public:
    static void Describe(TypeBuilder<UICharacterElement>& type);

    Ref<Image> icon;
    std::vector<Ref<SceneObject>> ownedContent, in_useContent, inappContent, selectedContent;

    int32_t character = -1;  ///< id of the character; -1 before SetData()
    bool isSelected = false;

    void SetData(const CharactersController::CharactersParameters& parameters);
    void UpdateView();
};

/// True until the player has chosen a character. Stored as 1 when he has; 0 or a missing value means that he
/// hasn't.
class FirstShow {
public:
    FirstShow() : stored("IsFirstShow") {}
    operator bool() const { return stored == 0; }
    void operator=(bool value) const { stored = value ? 0 : 1; }

private:
    StoredInt stored;
};

/// Lets the player choose his character, only once, at the first start.
class ChooseCharacterWindow : public Veltrane::UI::StandardWindow,
                              public virtual Veltrane::UI::IBackRequestHandler {
public:
    static void Describe(TypeBuilder<ChooseCharacterWindow>& type);

    static inline const FirstShow IsFirstShow;
    static inline StaticEvent<int32_t> OnCharacterSelected;

    std::vector<Ref<SceneObject>> players;  ///< the characters to choose from

    void ChooseCharacterButton(int32_t index);
    void ProcessBackRequest() override {}  ///< the player has to choose
};

}  // namespace Game
