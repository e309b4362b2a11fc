#pragma once

#include <vector>

#include "game/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// Turns its object, and takes along the cabins, which stay upright.
class FerrisWheel : public Component {
public:
    static void Describe(TypeBuilder<FerrisWheel>&) {}

    void Hang(SceneObject& cabin);  ///< where it is now, beside the wheel in the hierarchy

    void OnStart() override { rest = Owner().LocalRotation(); }
    void OnFrame() override;

private:
    struct Cabin {
        WeakRef<SceneObject> object;
        Vector3 place;  ///< from the hub
    };
    std::vector<Cabin> cabins;
    Quaternion rest;
    float turn = 0;  ///< degrees
};

}  // namespace Game
