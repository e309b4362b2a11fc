#pragma once

#include <string>

#include "game/base/Static.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Beside a control: tells which key does the same, while the player uses a keyboard.
class KeyLetter : public Component {
public:
    static void Describe(TypeBuilder<KeyLetter>& type);

    /// Looks at this frame's input: letters are shown from the first key until a finger touches the screen.
    static void NoticeKeyboard();

    Ref<SceneObject> letter;
    std::string key;  ///< "T": presses the button that it lies on. Empty where others listen to the key

    void OnEnable() override;
    void OnFrame() override;

private:
    static inline Static<bool> isKeyboardInUse{false};
};

}  // namespace Game
