#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Keeps its object on the ground below it.
class SnapToGround : public Component {
public:
    static void Describe(TypeBuilder<SnapToGround>& type);

    Vector3 hitPointOffset;
    /// Metres above the object where the search for the ground starts. If that is above a roof, the object is
    /// put on the roof.
    float above = 3;
    Vector3 localStartPosition;

    void OnCreate() override { localStartPosition = Owner().LocalPosition(); }
    void OnFrame() override;
};

/// Turns a sign parallel to the screen, so that its text can be read.
void TurnToCamera(SceneObject& board);

}  // namespace Game
