#include "game/demolition/LooseParts.h"

#include <algorithm>

#include "platform/core/Random.h"
#include "platform/physics/Physics.h"

namespace Game {

namespace {

/// False for parts that are sinking into the ground: their collider is disabled.
bool IsSolid(const Body& part) {
    auto collider = part.Find<Collider>();
    return collider && collider->IsActive();
}

/// Whether the part lies on something that doesn't move. If it lies on falling parts, its Body must stay
/// enabled, otherwise it would hang in the air when they fall on.
bool LiesFirmly(const Body& part) {
    constexpr float Gap = 0.05f;  // metres below the part in which this looks for a support
    auto& own = *part.Find<Collider>();
    auto around = own.WorldExtent();
    auto touched = Physics::Current().WithinBox(around.Center() - Vector3{0, Gap, 0}, around.Size(), {});
    return std::ranges::any_of(touched, [&](Collider* other) {
        auto isMoving = other->AttachedTo() && !other->AttachedTo()->IsKinematic();
        return other != &own && !isMoving && other->WorldExtent().Center().y < around.Center().y - Gap;
    });
}

}  // namespace

void LooseParts::Free(Body& part, const Vector3& houseMiddle) {
    // Speed away from the house in m/s, and rotation in radians per second. Without this push, the loose
    // stones of a wall would just stay on top of each other.
    constexpr float Nudge = 1.2f, Spin = 1;
    auto& chance = Random::Current();
    auto out = part.Owner().Position() - houseMiddle + Vector3{0.01f, 0, 0};
    out.y = 0;
    part.SetVelocity(Normalized(out) * (Nudge * chance.Range(0.3f, 1.3f)));
    part.SetTurning({chance.Range(-Spin, Spin), chance.Range(-Spin, Spin), chance.Range(-Spin, Spin)});
    falling.push_back({&part});
}

void LooseParts::Step(const Vector3* vehicle) {
    if (vehicle) PickUpAround(*vehicle);
    LookBelow();
    SetDownCalmOnes();
}

void LooseParts::SetDownCalmOnes() {
    // Limits in m/s and radians per second. Stones that just rock in place usually stay below them.
    constexpr float CalmSpeed = 0.5f, CalmTurning = 1;
    constexpr int CalmSteps = 15;  // physics steps; together 0.3 seconds
    std::erase_if(falling, [&](Part& part) {
        if (!part.body || !IsSolid(*part.body)) return true;
        auto isCalm =
            part.body->Velocity().Length() < CalmSpeed && part.body->Turning().Length() < CalmTurning;
        part.calm = isCalm ? part.calm + 1 : 0;
        if (part.calm < CalmSteps || !LiesFirmly(*part.body)) return false;
        part.body->SetEnabled(false);
        resting.push_back(part.body);
        return true;
    });
}

void LooseParts::PickUp(size_t place) {
    auto part = std::exchange(resting[place], resting.back());
    resting.pop_back();
    quickCheckSteps = SearchSteps;
    if (!part) return;
    part->SetEnabled(true);
    falling.push_back({part});
}

/// Checks whether parts that were set down still lie on something: nothing notifies them when their support
/// is gone. While parts move, all are checked every half second, otherwise only one part per step.
void LooseParts::LookBelow() {
    if (!falling.empty()) quickCheckSteps = SearchSteps;
    auto count = quickCheckSteps > 0 ? (resting.size() + SearchSteps - 1) / SearchSteps : 1;
    if (quickCheckSteps > 0) --quickCheckSteps;
    for (; count > 0 && !resting.empty(); --count) {
        lastChecked = lastChecked + 1 < resting.size() ? lastChecked + 1 : 0;
        auto& part = resting[lastChecked];
        if (!part || !IsSolid(*part) || !LiesFirmly(*part)) PickUp(lastChecked);
    }
}

void LooseParts::PickUpAround(const Vector3& vehicle) {
    constexpr float Reach = 3.5f;  // metres from the vehicle within which parts can move again
    for (size_t i = resting.size(); i-- > 0;) {
        if (!resting[i] || (resting[i]->Owner().Position() - vehicle).Length() <= Reach) PickUp(i);
    }
}

}  // namespace Game
