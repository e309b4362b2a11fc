#pragma once

#include <string>

#include "platform/network/Networked.h"
#include "platform/physics/TouchListener.h"

namespace platform {
class Animator;
}

namespace Game {

using namespace platform;

/// A door that is open while players stand in its zone. For a door that belongs to the scene, the host
/// decides whether it is open. A door that a player has built isn't synchronised: each program opens its own
/// copy.
class DoorManager : public Networked, public TouchListener {
public:
    static void Describe(TypeBuilder<DoorManager>& type);

    bool isDoorOpen = false;
    Ref<SceneObject> door;   ///< the leaf; its Collider is only solid while the door is closed
    Ref<Animator> animator;  ///< if null, the Animator on this object is used
    std::string doorOpenTriggerName = "OpenDoor", doorCloseTriggerName = "CloseDoor";

    void OnEnable() override;
    void OnInside(Collider& visitor) override;
    void OnSynchronised() override { Show(); }

private:
    void Show();
    Routine CloseOnceEmpty();

    bool isShownOpen = false;
    bool isVisited = false;  ///< a player was inside since the last check
};

}  // namespace Game
