#pragma once

#include <string>

#include "platform/network/Networked.h"
#include "platform/physics/TouchListener.h"

namespace platform {
class Animator;
}

namespace Game {

using namespace platform;

/// A door that is open while players stand in its zone, for everybody alike.
class DoorManager : public Networked, public TouchListener {
public:
    static void Describe(TypeBuilder<DoorManager>& type);

    bool isDoorOpen = false;
    Ref<SceneObject> door;
    Ref<Animator> animator;  ///< none: the one beside this
    std::string doorOpenTriggerName = "OpenDoor", doorCloseTriggerName = "CloseDoor";

    void OnEnable() override;
    void OnInside(Collider& visitor) override;
    void OnSynchronised() override { Show(); }

private:
    void Show();
    Routine CloseOnceEmpty();

    bool isShownOpen = false;
    bool isVisited = false;  ///< since it was last looked
};

}  // namespace Game
