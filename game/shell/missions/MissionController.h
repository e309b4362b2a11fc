#pragma once

#include "game/Static.h"
#include "game/shell/values/Stored.h"
#include "platform/scene/SceneObject.h"

namespace Game {

/// The chain of missions and how far the player has got.
class MissionController : public Component {
public:
    static void Describe(TypeBuilder<MissionController>&) {}

    static inline Static<Ref<MissionController>> Ins;
    static inline const StoredInt CurrentMission{"CurrentMission"};
    static inline const StoredFlag IsMissionInitialized{"IsMissionInitialized", FlagForm::Five};
    static inline const StoredText MissionSave{"MissionSave"};

    void OnCreate() override { Ins = this; }
};

}  // namespace Game
