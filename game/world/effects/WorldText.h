#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/core/Math.h"
#include "platform/scene/Component.h"

namespace platform {
class Picture;
}

namespace Game {

/// A line of text that stands in the world, shown by the PictureView beside it.
class WorldText : public Component {
public:
    static void Describe(TypeBuilder<WorldText>& type);

    std::string text;
    float height = 0.5f;  ///< metres of a line
    Color color, rimColor{0, 0, 0, 1};

    void SetText(std::string value);

    void OnEnable() override { Show(); }

private:
    void Show();
    std::shared_ptr<Picture> Draw() const;
};

/// Shows the text on an object that has text of any kind: on a canvas (TextBox) or in the world (WorldText,
/// TextMesh).
void ShowTextOn(const Ref<SceneObject>& object, const std::string& text);

}  // namespace Game
