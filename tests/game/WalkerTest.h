#pragma once

#include "platform/input/Input.h"
#include "platform/physics/Walker.h"
#include "platform/render/Camera.h"
#include "tests/game/GameTest.h"

namespace Game {

/// A person who walks on level ground, and a camera.
class WalkerTest : public GameTest {
protected:
    WalkerTest() {
        auto ground = World::Current().Create("Ground");
        ground->SetPosition({0, -0.5f, 0});
        auto solid = ground->Add<Collider>();
        solid->size = {100, 1, 100};
        solid->Reshape();
        walker = World::Current().Create("Walker");
        walker->Add<Walker>();
        camera = World::Current().Create("Camera");
        camera->Add<Camera>();
    }
    void ExpectAt(float x, float z) const {
        EXPECT_NEAR(walker->Position().x, x, 0.3f);
        EXPECT_NEAR(walker->Position().z, z, 0.3f);
    }

    Ref<SceneObject> walker, camera;
    Input& input = Input::Current();
};

}  // namespace Game
