#pragma once

#include <memory>
#include <vector>

#include "game/base/Namespaces.h"
#include "platform/animation/AnimatorPlan.h"
#include "platform/physics/Collider.h"

namespace platform {
class Clip;
}

namespace Game {

/// Plays the sounds of a character's feet. Events in its animation clips call OnFootstep() and OnLand().
class Footsteps : public Component {
public:
    static void Describe(TypeBuilder<Footsteps>& type);

    std::shared_ptr<Clip> LandingAudioClip;
    std::vector<std::shared_ptr<Clip>> FootstepAudioClips;
    /// Sound of steps in water; if empty, they sound like steps on land.
    std::shared_ptr<Clip> wetFootstepClip;
    float FootstepAudioVolume = 0.6f;

    void OnFootstep(const AnimationEvent& event);
    void OnLand(const AnimationEvent& event);

    void OnStart() override { _controller = Find<Collider>(); }

private:
    bool IsHeard(const AnimationEvent& event) const;
    void PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                    float minDistance, float maxDistance);
    Vector3 Center() const;

    WeakRef<Collider> _controller;
};

}  // namespace Game
