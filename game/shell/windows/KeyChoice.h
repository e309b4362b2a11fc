#pragma once

#include "game/base/Namespaces.h"
#include "platform/canvas/Button.h"

namespace Game {

/// In a window with several buttons of equal worth: arrows go from one to the next, Enter and Space press the
/// one that wears the mark. The first stroke only shows it: nobody means what he hasn't seen.
class KeyChoice : public Component {
public:
    static void Describe(TypeBuilder<KeyChoice>& type);

    Ref<SceneObject> mark;

    void OnFrame() override;

private:
    Button* FindNext(Vector2 way) const;
    void Choose(Button* button);

    WeakRef<Button> chosen;
    bool isShown = false;
};

}  // namespace Game
