#pragma once

#include <string>

#include "game/base/Namespaces.h"
#include "platform/scene/SceneObject.h"

namespace platform {
class Animator;
class Navigator;
}  // namespace platform

namespace Game {

/// Follows its owner for as long as he carries its item.
class Companion : public Component {
public:
    static void Describe(TypeBuilder<Companion>& type);

    WeakRef<SceneObject> owner;
    std::string ownerName;
    Ref<SceneObject> companionText;        ///< with text of any kind, see ShowTextOn()
    Ref<SceneObject> companionTextCanvas;  ///< turned to the camera
    WeakRef<Navigator> agent;
    Ref<Animator> animator;
    bool isStopped = true;
    std::string idleAnimationName = "Idle", walkAnimationName = "Walk", runAnimationName = "Run";

    void Follow(SceneObject* whom, const std::string& name);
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

/// Whether a character shows what it carries. In the city only the player does. Those that friends share have
/// no Player; everybody sees what is in their slots, so each program shows it by itself and asks nobody.
bool Shows(const Component& ofCharacter);

}  // namespace Game
