#include "game/world/vehicles/VehicleSync.h"

#include <algorithm>

#include "game/base/Deeds.h"
#include "game/base/IHintArrow.h"
#include "game/base/PlaySound.h"
#include "game/base/Smoothing.h"
#include "game/base/SoundAt.h"
#include "game/world/bots/CarAI.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/bots/TrafficCar.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/people/Player.h"
#include "game/world/people/PoseFade.h"
#include "game/world/sounds/Music.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/DamageHandler.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleFit.h"
#include "game/world/vehicles/VehicleHealth.h"
#include "game/world/vehicles/VehicleMeshesDeformation.h"
#include "platform/navigation/Obstacle.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"
#include "platform/sounds/SoundSource.h"

namespace Game {

namespace {

constexpr float DoorSwing = 0.3f;  // seconds in which a door opens or closes
constexpr float DoorVolume = 0.21f;

/// Places the arrow that points to the mission above the vehicle instead of above the player.
void ShowArrowAt(const VehicleSync& vehicle) {
    auto player = Player::Instance->Get();
    if (!player || !player->hintArrow) return;
    player->hintArrow->SetVehicleView(vehicle.Owner().FindChild("indicator hint arrow anchor"));
}

void ShowArrowAtPlayer() {
    auto player = Player::Instance->Get();
    if (player && player->hintArrow) player->hintArrow->SetPlayerView();
}

void Drop(WeakRef<SceneObject>& object) {
    if (object) object->Destroy();
    object = nullptr;
}

/// Brakes a car that nobody drives any more.
void StopCarOf(const WeakRef<CarAI>& driver) {
    if (!driver || !driver->carController) return;
    driver->carController->verticalInput = 0;
    driver->carController->brakingForceInput = 1;
}

Routine SwingDoor(WeakRef<SceneObject> door, Quaternion to) {
    auto from = door->LocalRotation();
    for (float elapsed = 0; door && elapsed < DoorSwing;) {
        co_yield NextFrame();
        elapsed += Clock::Current().Delta();
        if (door) door->SetLocalRotation(Mix(from, to, elapsed / DoorSwing));
    }
}

}  // namespace

void VehicleSync::Describe(TypeBuilder<VehicleSync>& type) {
    type.Field<&VehicleSync::OnPlayerEntering>()
        .Field<&VehicleSync::OnPlayerEntered>()
        .Field<&VehicleSync::OnBotEntering>()
        .Field<&VehicleSync::OnBotEntered>()
        .Field<&VehicleSync::OnBotExit>()
        .Field<&VehicleSync::OnPlayerExit>()
        .Field<&VehicleSync::buttonVehicle>()
        .Field<&VehicleSync::EnterAnimationDuration>()
        .Field<&VehicleSync::EnterAnimationShortenedDuration>()
        .Field<&VehicleSync::KickOutAnimationDuration>()
        .Field<&VehicleSync::_seats>()
        .Field<&VehicleSync::openDoorSound>()
        .Field<&VehicleSync::closeDoorSound>()
        .Field<&VehicleSync::cameraTargetPoint>()
        .Field<&VehicleSync::_aiPlayers>()
        .Field<&VehicleSync::isLocked>()
        .Method("LockVehicle", &VehicleSync::LockVehicle)
        .Method("UnlockVehicle", &VehicleSync::UnlockVehicle)
        .Method("RequesExitingAll", &VehicleSync::RequesExitingAll);
}

void VehicleSync::OnCreate() {
    if (!buttonVehicle) buttonVehicle = Owner().FindBelow<ButtonVehicle>(true);
    _vehicle = Find<Vehicle>();
    _carAI = Find<CarAI>();
    _rigidBody = Find<Body>();
}

void VehicleSync::OnStart() {
    for (size_t seat = 0; seat < _aiPlayers.size(); ++seat) {
        auto bot = _aiPlayers[seat] ? _aiPlayers[seat]->Find<PlayerInteraction>() : nullptr;
        if (bot) RequestEntering(static_cast<int>(seat), *bot, false, false, true);
    }
}

void VehicleSync::OnFrame() {
    for (auto& seat : _seats) seat.Sync();
}

void VehicleSync::Vacate(const Seat& seat) {
    if (!seat.DriverSeat) return;
    EnableCarForDriver(false);
    if (_vehicle) _vehicle->isControlledByCarAi = false;
    StopCarOf(_carAI);
}

// Getting into the vehicle

void VehicleSync::RequestEntering(int seatID, PlayerInteraction& player, bool forcedEnter,
                                  bool /*driverKickedOut*/, bool instant) {
    if (auto fit = isInitalized ? nullptr : Find<VehicleFit>()) fit->DropSeats();
    if (seatID < 0 || static_cast<size_t>(seatID) >= _seats.size()) return;
    auto isLocal = player.IsPlayer();
    if (seatID != 0 && AI && isLocal) return;  // the player can't be a bot's passenger
    auto health = Find<VehicleHealth>();
    // A vehicle in a traffic car may be inactive, too, but InitializedAutonomousVehicle() activates it below.
    auto isHidden = isInitalized && !Owner().IsActive();
    if (isHidden || (health && health->isDestroyed)) {
        // Frees a character who has dragged the driver out and is still held beside the vehicle.
        if (!player.inVehicle()) player.InstantExitVehicle();
        return;
    }
    if (player.inVehicle() && player.ride.car.Get() != this) player.InstantExitVehicle();
    wasUsed = true;
    if (isLocal) {
        OnPlayerEntering.Run();
    } else {
        AI = true;
        OnBotEntering.Run();
    }
    InitializedAutonomousVehicle();
    if (isLocal) BeginRide();
    // He already sits here. Without this check, he would drag himself out if he asked for his own seat again.
    if (GetSeatIDPlayer(player) >= 0) return;

    auto& seat = _seats[static_cast<size_t>(seatID)];
    if (seat.Occupant()) {
        if (seat.DriverSeat && !seat.IsChanging()) {
            DragOut(seat, player, seatID);
        } else if (isLocal && !player.ride.IsOn()) {
            EndRide();
        }
        return;
    }
    FitToSeat(player.Owner(), seat.SeatPoint, Owner());
    if (!instant) PoseFade::Begin(player.Owner());  // moves him smoothly to the door
    player.Take(*this, seat, Ride::Stage::Entering);
    auto duration = forcedEnter ? EnterAnimationShortenedDuration : EnterAnimationDuration;
    player.Pass(EnterProcedure(this, player, instant ? 0 : duration));
    PlayerEnters(player, seatID, forcedEnter);
}

/// Starts the radio, and places the arrow that points to the mission above the vehicle. Call this only after
/// InitializedAutonomousVehicle(), which copies the vehicle: the copy must not have a radio.
void VehicleSync::BeginRide() {
    ShowArrowAt(*this);
    Drop(radio);
    radio = World().CreateInactive("Radio", &Owner());
    auto music = radio->Add<Music>();
    music->key = "radio";
    music->rank = Music::Radio;
    radio->SetActive(true);
}

void VehicleSync::DragOut(Seat& seat, PlayerInteraction& player, int seatID) {
    if (player.IsPlayer()) {
        Deeds::Tell("thief");
        PlaySound("dragged_out_of_car");
        PlaySound("man_get_out_1");
    }
    Drop(radio);
    RequestExiting(*seat.Occupant(), true);
    StopCarOf(_carAI);
    PlayerKickOut(player, seatID);
}

Routine VehicleSync::EnterProcedure(WeakRef<VehicleSync> vehicle, PlayerInteraction& player, float duration) {
    if (duration > 0) {
        co_yield Seconds(duration);
    } else {
        co_yield NextFrame();
    }
    if (!vehicle) co_return;  // the vehicle was destroyed: PlayerInteraction ends the ride
    player.ride.stage = Ride::Stage::Seated;
    auto& self = *vehicle;
    auto isDriver = player.ride.seat->DriverSeat;
    if (isDriver) self.EnableCarForDriver(true);
    if (player.IsPlayer()) {
        self.OnPlayerEntered.Run();
        co_return;
    }
    if (isDriver) {
        if (self._vehicle) self._vehicle->isControlledByCarAi = true;
        if (self._carAI) {
            self._carAI->canDrive = true;
            self._carAI->Brake(0);
        }
    }
    self.OnBotEntered.Run();
}

void VehicleSync::SeatAtOnce(PlayerInteraction& driver) {
    if (_seats.empty() || _seats[0].Occupant()) return;
    auto& seat = _seats[0];
    FitToSeat(driver.Owner(), seat.SeatPoint, Owner());
    driver.Take(*this, seat, Ride::Stage::Seated);
    driver.EnterVehicle(*this, seat.AnimID);
    seat.Sync();
    AI = true;
}

void VehicleSync::PlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter) {
    if (seatID < 0 || static_cast<size_t>(seatID) >= _seats.size()) return;
    auto& seat = _seats[static_cast<size_t>(seatID)];
    player.EnterVehicle(*this, forcedEnter ? seat.AnimShortenedID : seat.AnimID);
    PlayDoorAnimations(seat, forcedEnter ? EnterAnimationShortenedDuration : EnterAnimationDuration,
                       forcedEnter, false, false, false);
}

void VehicleSync::RpcPlayerEnters(PlayerInteraction& player, int seatID, bool forcedEnter) {
    PlayerEnters(player, seatID, forcedEnter);
}

void VehicleSync::PlayerKickOut(PlayerInteraction& player, int seatID) {
    player.KickOutOtherPlayer(_seats[static_cast<size_t>(seatID)].KickOutPoint(), KickOutAnimationDuration,
                              *this, true);
}

// Getting out of the vehicle

void VehicleSync::RequestExiting(PlayerInteraction& player, bool forcedExit) {
    auto id = GetSeatIDPlayer(player);
    if (id < 0 || !_seats[static_cast<size_t>(id)].PlayerSitting()) return;
    auto& seat = _seats[static_cast<size_t>(id)];
    player.ride.stage = forcedExit ? Ride::Stage::DraggedOut : Ride::Stage::Leaving;
    if (seat.DriverSeat) {
        EnableCarForDriver(false);
        StopCarOf(_carAI);
    }
    if (player.IsPlayer()) {
        EndRide();
    } else {
        AI = false;
        if (auto bot = player.Find<PlayerAI>()) bot->ServerEvent_GotKickedOutOfCar();
        if (seat.DriverSeat) {
            if (_carAI) _carAI->canDrive = false;
            if (_vehicle) _vehicle->isControlledByCarAi = false;
        }
        OnBotExit.Run();
    }
    PlayerExits(player, forcedExit);
}

void VehicleSync::FrightenDriver() {
    auto driver = _vehicleOwner();
    if (!driver || driver->IsPlayer()) return;
    StopCarOf(_carAI);
    StartRoutine(StopAndRun(*this, driver));
}

/// Waits until the car is slow, but not too long, then lets the driver get out. Does nothing if somebody has
/// dragged him out in the meantime.
Routine VehicleSync::StopAndRun(VehicleSync& self, WeakRef<PlayerInteraction> driver) {
    // The driver gets out when the car is slower than `Slow` (m/s), at the latest after `Longest` (seconds).
    constexpr float Slow = 1, Longest = 4;
    for (float waited = 0; waited < Longest && self._rigidBody && self._rigidBody->Velocity().Length() > Slow;
         waited += self.World().Time().Delta())
        co_yield NextFrame();
    if (driver) self.RequestExiting(*driver, false);
}

void VehicleSync::EndRide() {
    OnPlayerExit.Run();
    ShowArrowAtPlayer();
    Drop(radio);
}

void VehicleSync::PlayerExits(PlayerInteraction& player, bool forcedExit) {
    auto id = GetSeatIDPlayer(player);
    if (id < 0) return;
    auto& seat = _seats[static_cast<size_t>(id)];
    auto duration = forcedExit ? KickOutAnimationDuration : EnterAnimationDuration;
    player.ExitVehicle(seat, duration, seat.AnimID, forcedExit);
    PlayDoorAnimations(seat, 0.85f * duration, false, forcedExit, false, true);
}

void VehicleSync::ExitingInstant(PlayerInteraction& player) {
    if (player.ride.car.Get() == this) player.InstantExitVehicle();
}

void VehicleSync::NoteGone(PlayerInteraction& player, const Ride& ride) {
    if (ride.IsInside() && ride.seat->lastOccupant.Get() == &player) Vacate(*ride.seat);
    if (ride.IsInCommand() && player.IsPlayer()) EndRide();
}

void VehicleSync::RequesExitingAll() {
    for (auto& seat : _seats) {
        if (auto occupant = seat.Occupant()) RequestExiting(*occupant, false);
    }
}

// Movement and sounds of the doors

void VehicleSync::PlayDoorAnimations(Seat& seat, float animationDuration, bool forcedEnter, bool forcedExit,
                                     bool /*driverKickedOut*/, bool isExiting) {
    if (!seat.Door) return;
    seat.Door->SetLocalRotation(forcedEnter ? seat.DoorOpened : seat.DoorClosed);
    StartRoutine(MoveDoor(*this, seat, animationDuration, forcedEnter, forcedExit, isExiting));
    if (!forcedEnter) PlayClipAt(openDoorSound, Owner().Position(), DoorVolume, 1, 10);
}

Routine VehicleSync::MoveDoor(VehicleSync& self, Seat& seat, float duration, bool forcedEnter,
                              bool forcedExit, bool isExiting) {
    auto swingTo = [](VehicleSync& vehicle, Seat& door, const Quaternion& to) {
        vehicle.StopRoutine(door.LerpDoorAnimation);
        if (door.Door) door.LerpDoorAnimation = vehicle.StartRoutine(SwingDoor(door.Door, to));
    };
    if (forcedExit) {
        co_yield Seconds(0.11f);
        swingTo(self, seat, seat.DoorOpened);  // it stays open for the person who dragged him out
        co_return;
    }
    if (forcedEnter) {
        co_yield Seconds(isExiting ? 1.17f : std::max(duration - DoorSwing, 0.0f));
    } else {
        co_yield Seconds(0.1f);
        swingTo(self, seat, seat.DoorOpened);
        co_yield Seconds(std::max(duration - DoorSwing, 0.0f));
    }
    swingTo(self, seat, seat.DoorClosed);
    self.PlayClipAt(self.closeDoorSound, self.Owner().Position(), DoorVolume, 1, 10);
}

void VehicleSync::PlayClipAt(const std::shared_ptr<Clip>& clip, const Vector3& position, float volume,
                             float minDistance, float maxDistance) {
    constexpr float AllAround = 300;  // degrees; the player is so near that he hears the sound from all sides
    auto object = MakeSoundAt("CarDoorAudio", clip, position, volume, minDistance, maxDistance);
    if (object) object->Find<SoundSource>()->spread = AllAround;
}

// Turning a traffic car into a vehicle of its own

void VehicleSync::InitializedAutonomousVehicle() {
    if (isInitalized) return;
    auto traffic = Owner().FindUpward<TrafficCar>();
    auto successor = traffic ? LeaveSuccessor(*traffic) : nullptr;
    auto trafficButton = buttonVehicle;
    SwitchOn();
    if (traffic && _rigidBody) _rigidBody->SetVelocity(traffic->Velocity());
    Owner().SetActive(true);
    Owner().SetParent(nullptr);
    auto controller = TrafficController::Instance->Get();
    if (traffic && controller) {
        controller->NoteTaken(*this);
        traffic->SeatDriver(*this);
        traffic->MoveToPool();
    }
    // If the button for getting in belongs to the traffic car, it stays there, and this vehicle gets a copy.
    if (trafficButton && !trafficButton->Owner().IsBelow(Owner())) {
        auto own = World().Copy(trafficButton->Owner(), &Owner());
        own->SetPosition(trafficButton->Owner().Position());
        buttonVehicle = own->Find<ButtonVehicle>();
        buttonVehicle->vehicleSync = this;
        if (successor) trafficButton->vehicleSync = successor;
    }
    isInitalized = true;
}

/// Leaves an inactive copy of this vehicle in the traffic car, so that somebody can get in when the traffic
/// car is used again. Returns the copy.
VehicleSync* VehicleSync::LeaveSuccessor(TrafficCar& traffic) {
    auto copy = World().Copy(Owner(), Owner().Parent());
    copy->SetActive(false);
    copy->SetName(Owner().Name());
    auto successor = copy->Find<VehicleSync>();
    for (auto zone : traffic.Owner().FindAllBelow<VehicleEnter>(true)) {
        if (zone->VehicleSync == this && !zone->Owner().IsBelow(Owner())) zone->VehicleSync = successor;
    }
    return successor;
}

void VehicleSync::SwitchOn() {
    constexpr float Mass = 1500;
    if (!_rigidBody) _rigidBody = Find<Body>();
    if (!_rigidBody) _rigidBody = Owner().Add<Body>();
    _rigidBody->SetMass(Mass);
    _rigidBody->isSmooth = true;
    SetEnabled(true);
    for (auto collider : Owner().FindAll<Collider>()) collider->SetEnabled(true);
    std::initializer_list<Component*> parts{Find<CarController>(),
                                            Find<VehicleHealth>(),
                                            Find<CarAI>(),
                                            Find<Obstacle>(),
                                            Find<VehicleMeshesDeformation>(),
                                            Find<DamageHandler>()};
    for (auto part : parts) {
        if (part) part->SetEnabled(true);
    }
}

// Who sits in the vehicle, and who may drive it

bool VehicleSync::isPlayerInside() const {
    auto player = Player::Instance->Get();
    auto who = player ? player->Find<PlayerInteraction>() : nullptr;
    return who && who->ride.IsInCommand() && who->ride.car.Get() == this;
}

PlayerInteraction* VehicleSync::_vehicleOwner() const {
    auto seat = std::ranges::find_if(_seats, &Seat::DriverSeat);
    return seat == _seats.end() ? nullptr : seat->Occupant();
}

void VehicleSync::UnlockVehicle() {
    isLockedNoBought = isLocked = false;
    if (buttonVehicle) buttonVehicle->ChangeState(ButtonVehicle::ButtonState::None);
}

int VehicleSync::GetSeatIDPlayer(const PlayerInteraction& player) const {
    for (auto i = _seats.size(); i-- > 0;) {
        if (player.Holds(_seats[i])) return static_cast<int>(i);
    }
    return -1;
}

void VehicleSync::EnableCarForDriver(bool canDrive) {
    if (_rigidBody) _rigidBody->SetKinematic(false);
    auto owner = canDrive ? _vehicleOwner() : nullptr;
    if (_vehicle) _vehicle->canDrive = owner && owner->IsPlayer();
}

void RegisterVehicleSync(TypeRegistry& types) {
    types.Add<Seat>("Game.Seat");
    AddComponent<VehicleSync>(types, "Game.VehicleSync");
}

}  // namespace Game
