#pragma once

#include "game/base/Static.h"
#include "platform/canvas/Image.h"

namespace Game {

/// A circle on the map that marks the player, or an enemy.
class PlayerMiniMapCircle : public Component {
public:
    static void Describe(TypeBuilder<PlayerMiniMapCircle>& type);

    Ref<Image> PlayerCicle;
    Color PlayerCircleColor, EnemyCircleColor;
    Ref<SceneObject> MiniMap;
    bool isPlayer = false;

    void OnFrame() override;  ///< sets up the circle and the map once, then disables this component
};

/// Turns a sign in the 3D world to the camera.
class UIElementFaceCamera : public Component {
public:
    static void Describe(TypeBuilder<UIElementFaceCamera>& type);

    Ref<SceneObject> uiElement;

    void OnFrame() override;

private:
    static inline Static<WeakRef<SceneObject>> _camera;
};

}  // namespace Game
