#include "game/world/vehicles/PlayerInteraction.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "game/base/Deeds.h"
#include "game/base/GameState.h"
#include "game/base/IHintArrow.h"
#include "game/base/Listed.h"
#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/world/bots/BenchSitter.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/CameraFollow.h"
#include "game/world/controls/GameInput.h"
#include "game/world/items/PlayerInventoryModule.h"
#include "game/world/people/Health.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/PoseFade.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/AeroplaneController.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/FreeGround.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "platform/animation/Animator.h"
#include "platform/navigation/Navigator.h"
#include "platform/render/Scenery.h"

namespace Game {

namespace {

constexpr float JumpSpeed = 15;  // km/h above which a character jumps out instead of stepping out
constexpr float JumpOut = 0.5f;  // seconds that a jump takes
constexpr auto ForEver = std::numeric_limits<double>::max();

void ShowArrowAt(const Player* player) {
    if (player && player->hintArrow) player->hintArrow->SetPlayerView();
}

/// Additional speed of somebody who jumps out, away from the vehicle, or its rear wheels would roll over him.
Vector3 AwayFrom(const SceneObject& vehicle, const SceneObject& who) {
    constexpr float Speed = 3;  // m/s
    auto right = vehicle.Rotation() * Vector3{1, 0, 0};
    return right * std::copysign(Speed, Dot(who.Position() - vehicle.Position(), right));
}

}  // namespace

void PlayerInteraction::Describe(TypeBuilder<PlayerInteraction>& type) {
    type.Field<&PlayerInteraction::HandcuffedEvent>()
        .Field<&PlayerInteraction::OnPlayerImmobilized>()
        .Field<&PlayerInteraction::stepOutDuration>()
        .Method("GetOutVehicle", &PlayerInteraction::GetOutVehicle)
        .Method("InstantExitVehicle", &PlayerInteraction::InstantExitVehicle)
        .Method("FindAndHandcuff", &PlayerInteraction::FindAndHandcuff)
        .Method("GetInVehicle", [](PlayerInteraction& who, const Ref<VehicleSync>& vehicle) {
            who.GetInVehicle(vehicle.Get());
        });
}

void PlayerInteraction::OnCreate() {
    Listed<PlayerInteraction>::Add(*this);
    _anim = Find<Animator>();
    health = Find<Health>();
    if (IsPlayer()) playerInVehicle = false;
}

Player* PlayerInteraction::player() const { return Find<Player>(); }

bool PlayerInteraction::IsPlayer() const {
    auto own = player();
    return own && own->isPlayer;
}

void PlayerInteraction::ChangeStatePlayerInOutVehicle(bool state) {
    playerInVehicle = state;
    PlayerInOutVehicleEvent.Raise(state);
}

/// Whether the ride's vehicle still exists and its object is active.
bool PlayerInteraction::HasVehicle() const {
    auto isThere = [](auto& vehicle) { return vehicle && vehicle->Owner().IsActive(); };
    return isThere(ride.car) || isThere(ride.machine);
}

SceneObject* PlayerInteraction::_transformToStickTo() const {
    return ride.stage == Ride::Stage::Taking && ride.car ? ride.seat->KickOutPoint() : nullptr;
}

/// Whether this character has the seat. He loses it when his object is deactivated while he gets in or out,
/// because the routine for that ends.
bool PlayerInteraction::Holds(const Seat& seat) const {
    if (ride.seat != &seat || seat.lastOccupant.Get() != this) return false;
    return inVehicle() && (ride.stage == Ride::Stage::Seated || IsActive());
}

void PlayerInteraction::OnEnable() {
    auto isBetween = ride.IsOn() && ride.stage != Ride::Stage::Seated;
    if (isBetween && !changing.IsRunning()) InstantExitVehicle();
}

void PlayerInteraction::OnDestroy() {
    if (auto car = _myVehicle()) car->Vacate(*ride.seat);
}

void PlayerInteraction::OnFrame() {
    if (ride.IsOn() && !HasVehicle()) InstantExitVehicle();  // the vehicle was removed or hidden
    if (auto place = _transformToStickTo()) PutAt(Owner(), *place);
    if (!offers.empty()) ShowOffer();
    auto player = Player::Instance->Get();
    if (player && &player->Owner() == &Owner()) Scenery::Current().followed = {&Owner(), Vehicle()};
    auto input = GameInput::Ins->Get();
    if (!input || !(input->tryHandcuff || input->getOUT) || !IsPlayer()) return;
    if (input->tryHandcuff) FindAndHandcuff();
    input->getOUT = false;
}

/// The object of the vehicle in which he sits; null if there is none.
SceneObject* PlayerInteraction::Vehicle() const {
    if (!ride.IsInside() || !HasVehicle()) return nullptr;
    return ride.car ? &ride.car->Owner() : &ride.machine->Owner();
}

// Zones around vehicles

void PlayerInteraction::OnInside(Collider& other) {
    if (inVehicle() || !IsPlayer()) return;
    auto zone = other.Owner().Find<VehicleEnter>();
    if (!zone || !zone->CanPlayerEnter()) return;
    if (auto button = zone->VehicleSync->buttonVehicle.Get()) Offer(*button);
}

void PlayerInteraction::Offer(ButtonVehicle& button) {
    constexpr double Lasts = 0.1;  // seconds until the offer expires; each physics step renews it
    constexpr float Slow = 1.5f;   // m/s: nobody opens the door of a car that drives past
    auto body = button.Owner().FindUpward<Body>();
    if (GameState::IsGamePaused || (body && body->Velocity().Length() > Slow)) return;
    auto known = std::ranges::find(offers, &button, [](auto& offer) { return offer.button.Get(); });
    if (known == offers.end()) known = offers.insert(known, {&button, 0});
    known->until = World().Time().Time() + Lasts;
}

/// Horizontal metres from a place to the nearest part of the button's vehicle. The button itself may be far
/// from that part.
static float DistanceTo(const ButtonVehicle& button, const Vector3& place) {
    auto body = button.Owner().FindUpward<Body>();
    if (!body) return (button.Owner().Position() - place).Length();
    auto nearest = std::numeric_limits<float>::max();
    for (auto part : body->Colliders()) {
        auto seen = part->Owner().ToWorld().Inverse().Apply(place) - part->center;
        auto aside = std::max(std::abs(seen.x) - part->size.x / 2, 0.0f);
        auto along = std::max(std::abs(seen.z) - part->size.z / 2, 0.0f);
        nearest = std::min(nearest, std::hypot(aside, along));
    }
    return nearest;
}

/// Shows the button of the nearest vehicle only, or the player would have to guess which door the key opens.
void PlayerInteraction::ShowOffer() {
    // Metres; another vehicle's button is shown only if it is nearer by this much, so that buttons don't
    // alternate.
    constexpr float Nearer = 0.3f;
    constexpr float Ahead = 0.7f;  // metres; distances are measured from a point this far in front of him
    // Hide all buttons while a menu covers them: they couldn't be tapped.
    WithdrawOffers(GameState::IsGamePaused ? ForEver : World().Time().Time());
    auto reach = Owner().Position() + Owner().Rotation() * Vector3{0, 0, Ahead};
    auto far = [&](const VehicleOffer& offer) {
        if (!offer.button) return std::numeric_limits<float>::max();
        auto isShown = offer.button->buttonState == ButtonVehicle::ButtonState::GetIn;
        return DistanceTo(*offer.button, reach) - (isShown ? Nearer : 0);
    };
    auto nearest = std::ranges::min_element(offers, {}, far);
    for (auto offer = offers.begin(); offer != offers.end(); ++offer) {
        using State = ButtonVehicle::ButtonState;
        // Repeat this in each frame: a tutorial may have hidden the button since the last frame.
        if (offer->button) offer->button->ChangeState(offer == nearest ? State::GetIn : State::None);
    }
}

/// Withdraws all offers that expire at the time `until` or earlier, and hides their buttons. Offers expire
/// because no event reports that a character left the zone when he is moved away or gets in.
void PlayerInteraction::WithdrawOffers(double until) {
    std::erase_if(offers, [&](auto& offer) {
        if (offer.until > until) return false;
        if (offer.button) offer.button->ChangeState(ButtonVehicle::ButtonState::None);
        return true;
    });
}

// Shared by all ways of getting in and out

void PlayerInteraction::BlockPlayer(bool block, bool /*blockCamera*/) {
    for (auto collider : Owner().FindAll<Collider>()) collider->SetEnabled(!block);
}

/// Switches off his colliders, physics and navigation, so that a vehicle or another character can hold him.
void PlayerInteraction::Pin(bool isPinned) {
    BlockPlayer(isPinned, false);
    if (auto body = Find<Body>()) body->SetKinematic(isPinned);
    if (auto agent = Find<Navigator>()) agent->SetEnabled(!isPinned);
    if (!isPinned) return;
    // End his fall, or the animation of falling would go on in the vehicle.
    if (auto controller = Find<ThirdPersonController>()) controller->Grounded = true;
    if (_anim) _anim->Set("FreeFall", 0);
}

void PlayerInteraction::Sit() {
    Pin(true);
    WithdrawOffers(ForEver);
}

void PlayerInteraction::StandOutside() {
    // Keep only the yaw, so that he stands upright even if the seat was tilted.
    Owner().SetRotation(Quaternion::FromEuler({0, Owner().Rotation().ToEuler().y, 0}));
    Pin(false);
    if (!IsPlayer()) return;
    ShowArrowAt(player());
    ChangeStatePlayerInOutVehicle(false);
    if (auto cameras = Find<ManageTPController>()) cameras->StickCameraToPlayer();
}

/// Lets the player look in the same direction as while driving.
void PlayerInteraction::LookOn() const {
    auto chase = CameraFollow::Ins->Get();
    auto controller = Find<ThirdPersonController>();
    if (IsPlayer() && controller && chase && chase->IsEnabled())
        controller->LookAlong(chase->Owner().Rotation());
}

void PlayerInteraction::InstantExitVehicle() {
    EndRide();
    if (ride.IsOn()) return;  // a listener of EndRide()'s events has put him into another vehicle
    StandOutside();
    if (_anim) _anim->Play(OnFoot);
}

/// Ends the ride, and tells the vehicle.
void PlayerInteraction::EndRide() {
    if (!ride.IsOn()) return;
    if (ride.stage == Ride::Stage::Taking) HideHint(false);
    StopRoutine(changing);
    auto ended = std::exchange(ride, {});
    if (auto controller = Find<ThirdPersonController>()) controller->BlockPlayer(false, false);
    if (ended.car) ended.car->NoteGone(*this, ended);
    if (ended.machine) ended.machine->NoteGone(*this);
}

void PlayerInteraction::StepOutAtOnce() {
    if (_myVehicleDriver()) return GetOutOfDriverVehicle();
    auto vehicle = ride.car;
    if (!vehicle) return;
    WeakRef<SceneObject> door = ride.seat->EnterPoint.Get();
    InstantExitVehicle();
    if (door) StandOnFreeGround(Owner(), *door, &vehicle->Owner());
}

// Getting in and out at the player's request

void PlayerInteraction::GetInVehicle(VehicleSync* vehicleSync) {
    if (!vehicleSync || !CanGetIn()) return;
    vehicleSync->RequestEntering(0, *this, false, false, false);
}

void PlayerInteraction::GetInVehicle(VehicleDriver* vehicleDriver) {
    if (!vehicleDriver || !CanGetIn()) return;
    if (auto cameras = Find<ManageTPController>())
        cameras->StickCameraToVehicle(vehicleDriver->cameraParameters);
    ChangeStatePlayerInOutVehicle(true);
    ride.stage = Ride::Stage::Seated;
    ride.machine = vehicleDriver;
    Sit();
    vehicleDriver->DriverEnter(*this);
}

/// Whether this is the player, on foot and standing. A player who lies on the ground can't get in, because
/// getting up would end the ride.
bool PlayerInteraction::CanGetIn() const {
    auto isStanding = !health || health->IsStanding();
    return IsPlayer() && isStanding && !ride.IsOn();
}

void PlayerInteraction::GetOutVehicle() {
    if (_myVehicleDriver()) return GetOutOfDriverVehicle();
    auto vehicle = _myVehicle();
    if (!vehicle) return;
    auto car = vehicle->Find<CarController>();
    if (car) {
        currentVehicleType = 1;
        currentVehicleVelocity = car->currentSpeed;
    } else if (auto plane = vehicle->Find<AeroplaneController>()) {
        currentVehicleType = 2;
        currentVehicleVelocity = plane->currentSpeed();
    }
    auto isJump = currentVehicleVelocity > JumpSpeed;
    vehicle->EnterAnimationDuration = isJump ? JumpOut : stepOutDuration;
    RequestExiting();
    if (!car || car->canDrive) return;
    if (isJump) {
        car->activeSlowdown = true;  // the car rolls on and slows down gently
    } else {
        car->Hold();  // pull the handbrake, or the car would run him over
    }
}

void PlayerInteraction::GetOutOfDriverVehicle() {
    constexpr float Aside = 3;
    auto& vehicle = _myVehicleDriver()->Owner();
    Owner().SetPosition(Owner().Position() - vehicle.Rotation() * Vector3{Aside, 0, 0});
    StandOnFreeGround(Owner(), Owner(), &vehicle);
    InstantExitVehicle();
    LookOn();
}

void PlayerInteraction::RequestEntering(VehicleSync& vehicleSync, int seatID, bool forcedEnter,
                                        bool driverKickedOut) {
    vehicleSync.RequestEntering(seatID, *this, forcedEnter, driverKickedOut, false);
}

void PlayerInteraction::RequestExiting() {
    if (auto vehicle = _myVehicle()) vehicle->RequestExiting(*this, false);
}

// Called by VehicleSync

void PlayerInteraction::Pass(Routine next) {
    StopRoutine(changing);
    changing = StartRoutine(std::move(next));
}

void PlayerInteraction::Take(VehicleSync& vehicle, Seat& seat, Ride::Stage stage) {
    ride = {stage, &vehicle, &seat, {}};
    if (inVehicle()) seat.lastOccupant = this;
}

void PlayerInteraction::EnterVehicle(VehicleSync& vehicleToEnter, int animID) {
    currentVehicleVelocity = 0;
    if (IsPlayer()) {
        auto followed = vehicleToEnter.cameraTargetPoint.Get();
        if (auto cameras = Find<ManageTPController>())
            cameras->StickCameraToVehicle(followed ? followed : &vehicleToEnter.Owner());
        ChangeStatePlayerInOutVehicle(true);
    }
    Sit();
    if (_anim) _anim->Play("EnterVehicle" + std::to_string(animID));
}

void PlayerInteraction::ExitVehicle(Seat& seat, float animDuration, int animID, bool forcedExit) {
    if (_anim) _anim->Play(forcedExit ? "GetKickedOut" : "ExitVehicle" + std::to_string(animID));
    if (auto place = seat.GetKickedOutPoint(); forcedExit && place) PutAt(Owner(), *place);
    if (currentVehicleVelocity > JumpSpeed) animDuration = JumpOut;
    Pass(Leave(*this, seat.EnterPoint, animDuration, forcedExit));
}

Routine PlayerInteraction::Leave(PlayerInteraction& self, WeakRef<SceneObject> enterPoint, float duration,
                                 bool isForced) {
    co_yield Seconds(duration);
    auto vehicle = std::exchange(self.ride, {}).car;
    auto isJump = self.currentVehicleVelocity > JumpSpeed;
    if (!isJump) PoseFade::Begin(self.Owner());
    if (isForced) {
        StandWhereHeLies(self.Owner());
    } else if (enterPoint) {
        StandOnFreeGround(self.Owner(), *enterPoint, vehicle ? &vehicle->Owner() : nullptr);
    }
    self.StandOutside();
    self.LookOn();
    if (!isJump) {
        if (self._anim) self._anim->Play(OnFoot);
    } else if (!isForced && self.health) {
        auto body = vehicle ? vehicle->Find<Body>() : nullptr;
        auto speed = body ? body->Velocity() + AwayFrom(vehicle->Owner(), self.Owner()) : Vector3{};
        self.health->FallFromVehicle(self.currentVehicleType, speed);
    }
}

/// Hides or shows the arrow to the mission. Does nothing for a bot that steals a car.
void PlayerInteraction::HideHint(bool isHidden) const {
    if (IsPlayer()) GameState::hideIndicator = isHidden;
}

void PlayerInteraction::KickOutOtherPlayer(SceneObject* /*pointToTeleport*/, float animDuration,
                                           VehicleSync& vehicle, bool forcedEnter) {
    auto staysOutside = MultiProjectTypeConfig::MultiProjectType() == Variant41;
    ShowArrowAt(player());
    if (!staysOutside) HideHint(true);
    Take(vehicle, vehicle._seats.front(), Ride::Stage::Taking);
    PoseFade::Begin(Owner());
    if (_anim) _anim->Play("KickOut");
    Pin(true);
    Pass(KickOut(*this, animDuration, forcedEnter, staysOutside));
}

Routine PlayerInteraction::KickOut(PlayerInteraction& self, float duration, bool forcedEnter,
                                   bool staysOutside) {
    co_yield Seconds(duration);
    auto vehicle = self.ride.car;
    if (!vehicle) {
        self.InstantExitVehicle();
        co_return;
    }
    if (staysOutside) {
        auto place = self.ride.seat->GetKickedOutPoint();
        self.InstantExitVehicle();
        if (place) StandOnFreeGround(self.Owner(), *place, &vehicle->Owner());
        co_return;
    }
    self.HideHint(false);
    if (self.health && self.health->IsUnconscious()) {
        self.EndRide();
        co_return;
    }
    self.changing = {};
    self.RequestEntering(*vehicle, 0, forcedEnter, true);
    // Without a new routine, his request was refused: somebody else has taken the seat.
    if (!self.changing) self.InstantExitVehicle();
}

// Handcuffs

/// Somebody nearby whom a mission wants arrested; else null. While he is there, passers-by can't be
/// handcuffed, however close they are.
PlayerInteraction* PlayerInteraction::FindWanted() const {
    constexpr float Near = 10;
    for (auto other : Listed<PlayerInteraction>::Active()) {
        auto isNear = (other->Owner().Position() - Owner().Position()).Length() < Near;
        auto isFree = !other->isHandcuffed && (!other->health || other->health->IsStanding());
        if (isNear && isFree && !other->HandcuffedEvent.calls.empty()) return other;
    }
    return nullptr;
}

void PlayerInteraction::FindAndHandcuff() {
    constexpr float Reach = 2.5f;
    if (isPuttingHandcuff || ride.IsOn() || (health && !health->IsStanding())) return;
    if (auto wanted = FindWanted()) {
        if ((wanted->Owner().Position() - Owner().Position()).Length() < Reach) Handcuff(wanted);
        return;
    }
    auto eyes = Find<PlayerAI>();
    if (!eyes) return;
    auto enemy = eyes->FindEnemy(PlayerAI::People(), Reach, [this](const Health& who) {
        if (!who.IsStanding()) return std::numeric_limits<float>::infinity();  // leaves him out
        return (who.Owner().Position() - Owner().Position()).Length();
    });
    Handcuff(enemy ? enemy->Find<PlayerInteraction>() : LetSitterRise(Reach));
}

/// Lets the nearest person on a bench get up, and returns him. Null when nobody is in reach.
PlayerInteraction* PlayerInteraction::LetSitterRise(float reach) const {
    auto away = [&](auto sitter) { return (sitter->Owner().Position() - Owner().Position()).Length(); };
    auto sitters = Listed<BenchSitter>::Active();
    auto nearest = std::ranges::min_element(sitters, {}, away);
    if (nearest == sitters.end() || away(*nearest) > reach) return nullptr;
    auto risen = (*nearest)->GetUp();
    return risen ? risen->playerInteraction() : nullptr;
}

void PlayerInteraction::Handcuff(PlayerInteraction* enemy) {
    if (!enemy) return;
    if (_anim) _anim->Play("Handcuff");
    enemy->Handcuffed(Owner());
    if (auto input = GameInput::Ins->Get()) input->tryHandcuff = false;
    isPuttingHandcuff = true;
    Deeds::Tell("handcuff");
    PlaySound("handcuff");
    StartRoutine(HandcuffRoutine(*this));
}

Routine PlayerInteraction::HandcuffRoutine(PlayerInteraction& self) {
    co_yield Seconds(6);
    self.isPuttingHandcuff = false;
}

void PlayerInteraction::Handcuffed(SceneObject& policeman) {
    isHandcuffed = true;
    if (_anim) _anim->Play("Handcuffed");
    Pin(true);
    if (auto controller = Find<ThirdPersonController>()) controller->BlockPlayer(true, false);
    StandBefore(Owner(), policeman);
    HandcuffedEvent.Run();
    OnPlayerImmobilized.Run();
    if (health) health->DropMoney();
    if (auto bot = Find<PlayerAI>(); bot && !IsPlayer()) bot->Stop();
}

void RegisterPlayerInteraction(TypeRegistry& types) {
    AddComponent<PlayerInteraction>(types, "Game.PlayerInteraction");
}

}  // namespace Game
