#pragma once

#include <optional>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class RivalPace;

/// Tells the player during a race how many rivals are ahead of him, whenever that has changed, and at last
/// that the finish is near.
class RaceCaller : public Component {
public:
    static void Describe(TypeBuilder<RaceCaller>& type);

    std::vector<Ref<RivalPace>> rivals;

    void OnEnable() override;

private:
    struct Standing {
        size_t ahead = 0;  ///< number of rivals ahead of the player
        float left = 0;    ///< metres from the leading car to the finish
    };
    static Routine Call(RaceCaller& self);
    std::optional<Standing> Look() const;  ///< empty while no rival races
};

}  // namespace Game
