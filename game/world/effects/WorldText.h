#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {
class Picture;
}

namespace Game {

/// A line of text in the world. It is drawn into the picture of the PictureView on the same object.
class WorldText : public Component {
public:
    static void Describe(TypeBuilder<WorldText>& type);

    std::string text;
    float height = 0.5f;  ///< metres, including the outline of the letters
    Color color, rimColor{0, 0, 0, 1};

    void SetText(std::string value);

    void OnEnable() override { Show(); }

private:
    void Show();
    std::shared_ptr<Picture> Draw() const;
};

/// Sets the text of an object, whichever component it has for that: TextBox on a canvas, WorldText or
/// TextMesh in the world. Ignores null.
void ShowTextOn(const Ref<SceneObject>& object, const std::string& text);

}  // namespace Game
