#pragma once

#include "game/Static.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Camera;
}

namespace Game {

/// Advertisements on the billboards of the city.
class GadsmeBinding : public Component {
public:
    static void Describe(TypeBuilder<GadsmeBinding>&) {}
    static GadsmeBinding* Instance();  ///< none in a scene without one

    void SetGadsmeCamera(Camera* value);  ///< by which they judge whether one sees them
    Camera* GadsmeCamera() const;

    void OnCreate() override;

private:
    static inline Static<Ref<GadsmeBinding>> known;
    Ref<Camera> camera;
};

}  // namespace Game
