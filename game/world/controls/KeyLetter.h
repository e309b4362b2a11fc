#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Shows the letter of a control's key beside the control, while the player uses a keyboard or a mouse.
class KeyLetter : public Component {
public:
    static void Describe(TypeBuilder<KeyLetter>& type);

    /// Checks the input of this frame. Letters are shown as soon as a key is pressed or the mouse moves,
    /// until a finger touches the screen.
    static void NoticeKeyboard();

    Ref<SceneObject> letter;
    /// The letter of the key that presses the button around this object, for example "T". Empty if other code
    /// handles the key.
    std::string key;

    void OnEnable() override;
    void OnFrame() override;

private:
    static inline Static<bool> areLettersShown{false};
};

}  // namespace Game
