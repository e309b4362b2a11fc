#include "game/world/people/FollowTransform.h"

#include <algorithm>
#include <utility>

#include "game/base/Smoothing.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/Player.h"
#include "game/world/people/ThirdPersonController.h"
#include "platform/core/TypeSource.h"
#include "platform/physics/Ragdoll.h"
#include "platform/scene/World.h"

namespace Game {

void FollowTransform::Describe(TypeBuilder<FollowTransform>& type) {
    type.Field<&FollowTransform::offset>().Field<&FollowTransform::aimOffset>();
}

void FollowTransform::OnStart() { calculateOffset = offset; }

/// Smooths the height of the ground, so that kerbs and stairs don't jolt the camera.
float FollowTransform::Level(float height, float seconds) {
    // Seconds of smoothing; metres by which the result may differ from `height`.
    constexpr float Length = 0.12f, Most = 0.3f;
    level = Smooth(level, height, rising, Length, seconds);
    level = std::clamp(level, height - Most, height + Most);
    return level;
}

/// The place to follow: a fixed height above the player's feet. The hips themselves would make the picture
/// sway with every step. The camera follows the hips only while he lies on the ground, because his body may
/// roll away.
Vector3 FollowTransform::FindPlace(float seconds) {
    constexpr float HipsHeight = 0.95f, Quickness = 5;
    auto standing = rotationTarget->Position();
    standing.y = Level(standing.y, seconds) + HipsHeight;
    auto limbs = rotationTarget->FindBelow<Ragdoll>();
    auto isFallen = positionTarget && limbs && limbs->IsFallen();
    if (isFallen) {
        lying = 1;
        lastLying = positionTarget->Position();
        return lastLying;
    }
    lying = MoveTowards(lying, 0, Quickness * seconds / 2);
    return Mix(standing, lastLying, lying * lying * (3 - 2 * lying));
}

void FollowTransform::OnLateFrame() {
    auto player = Player::Instance->Get();
    if (!player) return;
    positionTarget = player->healthModule ? player->healthModule->ragdollMainRigidbody : nullptr;
    rotationTarget = &player->Owner();
    auto controller = player->thirdPersonController.Get();
    auto isAiming = controller && controller->isAiming;
    auto& clock = World().Time();
    if (clock.Delta() <= 0) return;

    constexpr float Frames = 3;
    calculateOffset = Smooth(calculateOffset, isAiming ? aimOffset : offset, vel,
                             Frames * clock.SmoothDelta(), clock.Delta());
    Owner().SetPosition(FindPlace(clock.Delta()) + calculateOffset);

    constexpr float Upwards = -20;
    auto yaw = isAiming ? 0 : rotationTarget->Rotation().ToEuler().y;
    newAngle = rotationOffset + Vector3{isAiming ? Upwards : 0, yaw, 0};
    auto input = GameInput::Ins->Get();
    auto isFighting = Player::IsFightingInMMa && !(input && input->isMovingInput());
    auto most = (isFighting ? 180 : 360) * clock.Delta();
    // Change pitch and yaw separately: a direct rotation to the new direction would tilt the picture for a
    // moment.
    auto angles = Owner().Rotation().ToEuler();
    Vector3 way{std::remainder(newAngle.x - angles.x, 360.0f), std::remainder(newAngle.y - angles.y, 360.0f),
                0};
    // When aiming begins or ends, turn at once: another camera rig takes over, and the change between the two
    // rigs is smooth anyway.
    auto isNewRig = std::exchange(wasAiming, isAiming) != isAiming;
    auto share = !isNewRig && way.Length() > most ? most / way.Length() : 1;
    Owner().SetRotation(Quaternion::FromEuler({angles.x + way.x * share, angles.y + way.y * share, 0}));
}

void RegisterFollowTransform(TypeRegistry& types) {
    AddComponent<FollowTransform>(types, "Game.FollowTransform");
}

}  // namespace Game
