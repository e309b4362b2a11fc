#pragma once

#include "game/base/Static.h"
#include "platform/canvas/Image.h"

namespace Game {

/// Marks somebody on the map: the player himself, or an enemy.
class PlayerMiniMapCircle : public Component {
public:
    static void Describe(TypeBuilder<PlayerMiniMapCircle>& type);

    Ref<Image> PlayerCicle;
    Color PlayerCircleColor, EnemyCircleColor;
    Ref<SceneObject> MiniMap;
    bool isPlayer = false;

    void OnFrame() override;  ///< once
};

/// Turns a sign in the world to whoever looks.
class UIElementFaceCamera : public Component {
public:
    static void Describe(TypeBuilder<UIElementFaceCamera>& type);

    Ref<SceneObject> uiElement;

    void OnFrame() override;

private:
    static inline Static<WeakRef<SceneObject>> _camera;
};

}  // namespace Game
