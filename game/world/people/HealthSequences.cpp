#include <algorithm>
#include <limits>

#include "game/base/Deeds.h"
#include "game/base/IHintArrow.h"
#include "game/base/LayerMasks.h"
#include "game/base/Smoothing.h"
#include "game/world/people/AimRig.h"
#include "game/world/people/Health.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/PoseFade.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/people/VectorExtensionMethods.h"
#include "game/world/vehicles/FreeGround.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleSync.h"
#include "platform/animation/Animator.h"
#include "platform/core/Random.h"
#include "platform/navigation/Navigator.h"
#include "platform/physics/Physics.h"
#include "platform/physics/Ragdoll.h"
#include "platform/scene/World.h"

// The sequences of Health are routines that let a body die, fall, fly and get up again. Run() ends the
// previous sequence before it starts a new one. TakeDamage(), GiveWay() and FallFromVehicle() do nothing
// after death.
//
// The body falls as a ragdoll while isLimp is set and the Animator is off.

namespace Game {
namespace {

constexpr auto Forever = std::numeric_limits<float>::infinity();
/// Seconds until a bot that gets up may walk. If it walked earlier, it would slide over the ground.
constexpr float GettingUp = 2;

/// Waits until the condition holds, but no longer than `seconds`.
template <class Condition>
Until AtMost(float seconds, Condition condition) {
    auto& clock = Clock::Current();
    return Until(
        [&clock, end = clock.Time() + seconds, condition] { return condition() || clock.Time() >= end; });
}

}  // namespace

void Health::Run(Routine routine) {
    StopRoutine(sequence);
    sequence = StartRoutine(std::move(routine));
}

// Switching the ragdoll, the Animator, the colliders and other parts of a body on or off

Ragdoll* Health::Limbs() const { return Owner().FindBelow<Ragdoll>(true); }

void Health::SetRigidbody(SceneObject* ragdoll, bool state, const Vector3& currentVehicleVelocity) {
    isLimp = state;
    limpVelocity = currentVehicleVelocity;
    auto limbs = Limbs();
    if (!limbs) return;
    if (state) {
        LetFall();
    } else {
        limbs->Stand();
        ShowShade(true);
    }
    if (!ragdoll || !ragdollRigidbodies.empty()) return;
    ragdollRigidbodies.assign(limbs->Bodies().begin(), limbs->Bodies().end());
    for (auto collider : ragdoll->FindAllBelow<Collider>(true)) ragdollColliders.push_back(collider);
}

void Health::LetFall() {
    auto limbs = Limbs();
    if (!isLimp || !limbs || (animator && animator->IsEnabled())) return;
    limbs->Fall(limpVelocity);
    ShowShade(false);
}

/// Shows or hides the shadow on the ground. The shadow doesn't follow a falling body, so it is hidden during
/// a fall.
void Health::ShowShade(bool value) {
    if (auto shade = Owner().FindChild("Shade")) shade->SetActive(value);
}

void Health::SetAnimated(bool value) {
    if (animator) animator->SetEnabled(value);
    LetFall();
}

/// Returns a part of the vehicle above a lying person, or null. If he got up there, the vehicle would push
/// him through the ground.
static Collider* FindVehicleAbove(const Vector3& hips) {
    constexpr float Chest = 0.9f, Inside = 0.1f;  // metres
    auto above = Physics::Current().Within(hips + Vector3{0, Chest, 0}, Inside, MaskOf("Vehicles"));
    return above.empty() ? nullptr : above.front();
}

/// Whether a vehicle stands still, so that a person who lies below it can get up beside it.
static bool IsParked(const Collider& vehicle) {
    constexpr float Still = 0.5f;  // m/s
    auto body = vehicle.AttachedTo();
    return body && body->Velocity().Length() < Still;
}

/// Whether a lying person can get up: his body has to be slower than `speed`. Below a vehicle, only the
/// vehicle has to stand still, because his limbs may tremble there for long.
bool Health::CanRise(float speed) const {
    auto limbs = Limbs();
    if (!limbs || !limbs->IsFallen()) return true;
    auto hips = ragdollMainRigidbody.Get();
    auto above = FindVehicleAbove(hips ? hips->Position() : Owner().Position());
    return above ? IsParked(*above) : limbs->IsSlowerThan(speed);
}

void Health::SetWalking(bool value) {
    if (auto walker = Find<Walker>()) walker->SetEnabled(value);
}

void Health::SetCapsule(bool value) {
    for (auto collider : Owner().FindAll<Collider>()) {
        if (!dynamic_cast<Walker*>(collider) && !collider->isZone) collider->SetEnabled(value);
    }
    // Switch the Body off together with its colliders: without them, it would fall through the ground.
    if (auto body = Find<Body>()) body->SetEnabled(value);
}

void Health::SetAgent(bool value) {
    if (!navMeshAgent) return;
    navMeshAgent->Halt(!value);
    navMeshAgent->SetEnabled(value);
}

void Health::DropRig() {
    if (!rig || !rig->IsEnabled()) return;
    rig->weight = 0;
    rig->SetEnabled(false);
}

void Health::LeaveVehicleFlags() {
    if (playerInteraction && playerInteraction->ride.IsOn()) playerInteraction->InstantExitVehicle();
    if (player && player->isPlayer) PlayerInteraction::ChangeStatePlayerInOutVehicle(false);
}

/// The highest static collider below a lying body, from `above` metres over the place to `reach` metres down.
/// Empty if the body is in the air.
static std::optional<RayHit> FindFloor(const Vector3& place, float reach, float above = 0.3f) {
    std::optional<RayHit> highest;
    for (auto& hit : Physics::Current().CastAll({place + Vector3{0, above, 0}, {0, -1, 0}, reach + above})) {
        auto isFloor = !hit.collider->AttachedTo() && hit.collider->Owner().Tag() != "Player";
        if (isFloor && (!highest || hit.distance < highest->distance)) highest = hit;
    }
    return highest;
}

bool Health::IsOnGround() const {
    constexpr float Near = 0.5f;
    return !ragdollMainRigidbody || FindFloor(ragdollMainRigidbody->Position(), Near);
}

/// Moves a person who has just begun to fall, until his hips are right above his object's position and no
/// limb is below the ground. In the pose in which he leaves a seat, his body is beside and below his object.
void Health::FreeLimbs() {
    constexpr float Reach = 1;  // metres by which the ground may be higher or lower than his object
    auto hips = ragdollMainRigidbody.Get();
    if (!hips) return;
    auto place = Owner().Position();
    auto shift = place - hips->Position();
    shift.y = 0;
    for (auto& body : ragdollRigidbodies) {
        if (!body) continue;
        for (auto limb : body->Colliders()) {
            auto extent = limb->WorldExtent();
            auto under = extent.Center() + shift;
            under.y = place.y;
            auto floor = FindFloor(under, Reach, Reach);
            if (floor) shift.y = std::max(shift.y, floor->point.y - extent.lower.y);
        }
    }
    Owner().SetPosition(place + shift);
}

void Health::RiseFromGround() {
    auto hips = ragdollMainRigidbody.Get();
    auto limbs = Limbs();
    auto isOnBack = false;
    if (hips && limbs && limbs->IsFallen()) {
        constexpr float Reach = 2;
        PoseFade::Begin(Owner());
        auto place = hips->Position();
        auto floor = FindFloor(place, Reach);
        if (floor) place.y = floor->point.y;
        auto above = FindVehicleAbove(hips->Position());
        // A person who gets up from his belly faces the direction in which his head lay. A person who gets up
        // from his back faces the direction in which his feet lay.
        isOnBack = (hips->Rotation() * Vector3{0, 0, 1}).y > 0;
        auto way = hips->Rotation() * Vector3{0, isOnBack ? -1.0f : 1.0f, 0};
        limbs->Stand();
        ShowShade(true);
        Owner().SetPosition(place);
        if (above && IsParked(*above)) {
            constexpr float Aside = 2;  // metres from the vehicle's middle
            auto& vehicle = above->AttachedTo()->Owner();
            Owner().SetPosition(vehicle.Position() - vehicle.Rotation() * Vector3{Aside, 0, 0});
            StandOnFreeGround(Owner(), Owner(), &vehicle);
        }
        auto before = Owner().Rotation().ToEuler().y;
        TurnTowards(Owner(), way, 1);
        if (thirdPersonController) thirdPersonController->KeepView(Owner().Rotation().ToEuler().y - before);
        if (navMeshAgent) navMeshAgent->Warp(Owner().Position());
    }
    isLimp = false;
    SetCapsule(true);
    SetAnimated(true);
    if (!animator) return;
    animator->ResetTrigger("FallFromVehicle");
    animator->Play(isOnBack ? "standingupback" : "standingupbelly");
    animator->OnFrame();  // apply the lying pose at once, or he would be seen standing for one frame
}

void Health::ActAgain() {
    SetAgent(true);
    LeaveVehicleFlags();
    SetRigidbody(ragdollMainRigidbody, false, {});
    isKnockedOver = isLying = false;
}

// Starting the sequences

void Health::NPCDie() {
    if (navMeshAgent && navMeshAgent->IsActive()) navMeshAgent->Halt(true);
    SetCapsule(false);
    SetWalking(false);
    SetRigidbody(ragdollMainRigidbody, true, {0, 1, 0});
}

void Health::FallFromVehicle(int32_t vehicleType, const Vector3& currentVehicleVelocity) {
    if (isDeath) return;
    constexpr int32_t Car = 1, Aeroplane = 2;
    isLying = true;
    SetWalking(false);
    if (thirdPersonController) thirdPersonController->SetEnabled(false);
    if (vehicleType == Aeroplane) {
        if (animator) {
            animator->Set("FreeFall", 1);
            animator->Play("InAir");
        }
        waitingForFallDamage = true;
        Run(StandUpPlane(*this));
    } else if (vehicleType == Car) {
        if (animator) animator->Trigger("FallFromVehicle");
        Run(StandUpCar(*this));
    } else {  // another vehicle: no routine lets him get up, so StandUp() must be called later
        StopRoutine(sequence);
        SetAgent(false);
        SetAnimated(false);
    }
    SetRigidbody(ragdollMainRigidbody, true, currentVehicleVelocity);
    if (vehicleType == Car) FreeLimbs();
}

void Health::StandUp() {
    if (isDeath) return;
    StopRoutine(sequence);  // or it would let him stand up once more, and take him out of his next vehicle
    RiseFromGround();
    SetWalking(true);
    if (thirdPersonController && player && player->isPlayer) thirdPersonController->SetEnabled(true);
    ActAgain();
}

void Health::EndFall() {
    if (isLying && currentHealth > 0) StandUp();
}

void Health::GiveWay() {
    if (IsBot() && IsStanding()) Run(KnockedOverRoutine(*this));
}

void Health::BombExplosionAnimation() { Run(EjectionFromExplodedCar(*this)); }
void Health::Death() { Run(DeathRoutine(*this)); }
void Health::ThrowAway(const Vector3& direction) { StartRoutine(ThrowingAwayRoutine(*this, direction)); }

void Health::FallingDown() {
    SetCapsule(false);
    SetAnimated(false);
}

void Health::RpcPlayAnimation(std::string Animation) {
    if (animator) animator->Play(Animation);
}

// The routines of the sequences

Routine Health::DeathRoutine(Health& self) {
    self.isDeath = true;
    if (auto& animator = self.animator) {
        animator->Set("Death", static_cast<float>(Random::Current().Range(0, 4)));
        for (auto trigger : {"Guard", "FearfulWalk", "FearfulRunning"}) animator->ResetTrigger(trigger);
        animator->SetLayerWeight(1, 0);
        animator->SetLayerWeight(2, 0);
        animator->Set("MotionSpeed", 0);
        animator->Set("Speed", 0);
        animator->Set("Grounded", 1);
        animator->Set("Kick", -1);
        animator->Set("Punch", -1);
        animator->Play(OnFoot);
    }
    if (self.navMeshAgent) self.navMeshAgent->speed = 0;
    self.DropRig();
    constexpr float Step = 0.5f;
    // On the ground, the animation of dying plays first. In the air, the person falls at once.
    auto isInAir = !FindFloor(self.Owner().Position(), Step);
    if (!isInAir) co_yield Seconds(1.5f);
    if (self.navMeshAgent) self.navMeshAgent->SetEnabled(false);
    self.DropRig();
    self.SetWalking(false);  // disables the Walker's collider: the limbs would hit it and fly away
    self.SetCapsule(false);
    self.isLimp = true;
    auto& controller = self.thirdPersonController;
    self.limpVelocity = {0, isInAir && controller ? controller->_verticalVelocity : 0, 0};
    self.SetAnimated(false);
}

Routine Health::KnockedOverRoutine(Health& self) {
    self.SetWalking(false);
    self.isKnockedOver = self.isLying = true;
    self.SetCapsule(false);
    self.SetAgent(false);
    self.SetRigidbody(self.ragdollMainRigidbody, true, {0, 1, 0});
    self.SetAnimated(false);
    Deeds::Tell("carmageddon");
    self.DropMoney();
    self.OnKnockedOverEvent.Run();
    co_yield Seconds(3);
    co_yield Until([&self] { return self.CanRise(2); });
    self.RiseFromGround();
    co_yield Seconds(GettingUp);
    self.ActAgain();
}

Routine Health::EjectionFromExplodedCar(Health& self) {
    constexpr float Above = 2, LongestFlight = 5, LongestRest = 6, Slow = 2;
    self.isLying = true;
    auto isPlayer = self.player && self.player->isPlayer;
    if (auto vehicle = self.playerInteraction ? self.playerInteraction->_myVehicle() : nullptr)
        self.Owner().SetPosition(vehicle->Owner().Position() + Vector3{0, Above, 0});
    if (isPlayer && self.player->hintArrow) self.player->hintArrow->SetPlayerView();
    if (self.playerInteraction) self.playerInteraction->InstantExitVehicle();
    self.SetWalking(false);
    self.SetCapsule(false);
    self.SetAgent(false);
    if (isPlayer && self.thirdPersonController) self.thirdPersonController->SetEnabled(false);
    self.SetRigidbody(self.ragdollMainRigidbody, true, {});
    self.SetAnimated(false);
    if (auto limbs = self.Limbs()) {
        auto& chance = Random::Current();
        for (auto& body : limbs->Bodies()) {
            body->Push({0, chance.Range(10.0f, 15.0f), 0}, PushKind::Speed);
            body->Twist({0, chance.Range(5.0f, 20.0f), 0}, PushKind::Speed);
        }
    }
    co_yield Seconds(2);
    co_yield AtMost(LongestFlight, [&self] { return self.IsOnGround(); });
    co_yield AtMost(LongestRest, [&self] { return self.CanRise(Slow); });
    if (self.currentHealth > 0) {
        self.StandUp();
    } else if (isPlayer) {
        co_yield Seconds(2);
        self.ShowFailPage();
    }
}

Routine Health::StandUpCar(Health& self) {
    constexpr float LongestForPlayer = 6, Slow = 1;
    self.SetAgent(false);
    self.SetAnimated(false);
    co_yield Seconds(2.5f);
    auto isPlayer = self.player && self.player->isPlayer;
    co_yield AtMost(isPlayer ? LongestForPlayer : Forever, [&self] { return self.CanRise(Slow); });
    if (!self.IsBot()) {
        self.StandUp();
        co_return;
    }
    self.RiseFromGround();
    co_yield Seconds(GettingUp);
    self.ActAgain();
}

Routine Health::StandUpPlane(Health& self) {
    co_yield Seconds(0.17f);
    self.SetRigidbody(self.ragdollMainRigidbody, false, {});
    self.SetAnimated(true);
    if (self.animator) {
        self.animator->Set("FreeFall", 0);
        self.animator->Play(OnFoot);
    }
    self.SetWalking(true);
    if (self.thirdPersonController && self.player && self.player->isPlayer)
        self.thirdPersonController->SetEnabled(true);
    self.SetCapsule(true);
    self.LeaveVehicleFlags();
    self.isKnockedOver = self.isLying = false;
}

Routine Health::ThrowingAwayRoutine(Health& self, Vector3 direction) {
    constexpr float Lift = 0.3f, Strength = 5;
    auto body = Ref<Body>(self.Find<Body>());
    if (body) body->SetUpright(true);
    if (self.navMeshAgent) self.navMeshAgent->SetEnabled(false);
    co_yield EndOfFrame();
    auto way = VectorExtensionMethods::Direction(direction + Vector3{0, Lift, 0});
    if (body) body->Push(way * (Random::Current().Unit() * Strength), PushKind::Speed);
    co_yield Seconds(0.5f);
    if (body) body->SetKinematic(true);
    if (self.navMeshAgent && !self.isDeath) self.navMeshAgent->SetEnabled(true);
}

}  // namespace Game
