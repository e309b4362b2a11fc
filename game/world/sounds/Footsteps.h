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

/// The sounds of a walking character's feet. Its clips call them when one touches the ground.
class Footsteps : public Component {
public:
    static void Describe(TypeBuilder<Footsteps>& type);

    std::shared_ptr<Clip> LandingAudioClip;
    std::vector<std::shared_ptr<Clip>> FootstepAudioClips;
    std::shared_ptr<Clip> wetFootstepClip;  ///< in shallow water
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
