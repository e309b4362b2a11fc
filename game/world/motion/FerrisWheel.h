#pragma once

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Turns its object, a Ferris wheel. Its child objects, the cabins, stay upright.
class FerrisWheel : public Component {
public:
    static void Describe(TypeBuilder<FerrisWheel>&) {}

    void OnStart() override { rest = Owner().LocalRotation(); }
    void OnFrame() override;

private:
    Quaternion rest;
    float turn = 0;  ///< current angle of the wheel, in degrees
};

}  // namespace Game
