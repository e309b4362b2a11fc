#pragma once

#include <optional>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/core/Routine.h"
#include "platform/scene/SceneObject.h"

namespace Game {

class RivalPace;

/// Tells the player how many are ahead of him whenever that has changed, and at last that the end is near.
class RaceCaller : public Component {
public:
    static void Describe(TypeBuilder<RaceCaller>& type);

    std::vector<Ref<RivalPace>> rivals;

    void OnEnable() override;

private:
    struct Standing {
        size_t ahead = 0;  ///< rivals
        float left = 0;    ///< metres until the first of all is at the finish
    };
    static Routine Call(RaceCaller& self);
    std::optional<Standing> Look() const;  ///< none while nobody races
};

}  // namespace Game
