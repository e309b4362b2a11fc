#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Keeps its object on the ground below it.
class SnapToGround : public Component {
public:
    static void Describe(TypeBuilder<SnapToGround>& type);

    Vector3 hitPointOffset;
    float above = 3;  ///< metres from which it looks down: what is higher is a roof
    Vector3 localStartPosition;

    void OnCreate() override { localStartPosition = Owner().LocalPosition(); }
    void OnFrame() override;
};

/// So that what is written on it can be read: level with the picture, whoever looks from wherever.
void TurnToCamera(SceneObject& board);

}  // namespace Game
