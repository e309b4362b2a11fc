#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
class Navigator;
}  // namespace platform

namespace Game {

/// An animal that follows a character, its owner. It vanishes when the owner's companion slot becomes empty.
class Companion : public Component {
public:
    static void Describe(TypeBuilder<Companion>& type);

    WeakRef<SceneObject> owner;
    std::string ownerName;
    Ref<SceneObject> companionText;        ///< shows whose companion it is; see ShowTextOn()
    Ref<SceneObject> companionTextCanvas;  ///< always turned towards the camera
    WeakRef<Navigator> agent;
    Ref<Animator> animator;
    bool isStopped = true;
    std::string idleAnimationName = "Idle", walkAnimationName = "Walk", runAnimationName = "Run";

    void Follow(SceneObject* whom, const std::string& name);  ///< sets the owner and his name
    void RpcDestroyCompanion();
    void Walk();
    void Run();
    void Stop();

    void OnStart() override;
    void OnFrame() override;

private:
    void Move(float speed, const std::string& animation);
    bool isFollowing = false;
};

/// Whether a character shows the companion and the outfit from its slots. In the city, only the player's
/// character does. In multiplayer, where characters have no Player component, all characters do: the contents
/// of the slots are sent to all players, so that each player's game can show them.
bool Shows(const Component& ofCharacter);

}  // namespace Game
