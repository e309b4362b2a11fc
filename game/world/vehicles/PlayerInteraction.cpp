#include "game/world/vehicles/PlayerInteraction.h"

#include <algorithm>
#include <limits>

#include "game/base/MultiProjectTypeConfig.h"
#include "game/base/PlaceCopy.h"
#include "game/base/PlaySound.h"
#include "game/shell/hud/IndicatorHintArrow.h"
#include "game/shell/stores/AchievementsWindow.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/companions/PlayerInventoryModule.h"
#include "game/world/controls/ButtonVehicle.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Health.h"
#include "game/world/people/ManageTPController.h"
#include "game/world/people/OnFoot.h"
#include "game/world/people/Player.h"
#include "game/world/people/PoseFade.h"
#include "game/world/people/ThirdPersonController.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/FreeGround.h"
#include "game/world/vehicles/VehicleDriver.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "platform/animation/Animator.h"
#include "platform/navigation/Navigator.h"

namespace Game {

namespace {

constexpr float JumpSpeed = 15;  // km/h above which one doesn't step out, but jumps
constexpr float JumpOut = 0.5f;  // seconds

void ShowArrowAt(const Player* player) {
    if (player && player->hintArrow) player->hintArrow->SetPlayerView();
}

}  // namespace

void PlayerInteraction::Describe(TypeBuilder<PlayerInteraction>& type) {
    type.Field<&PlayerInteraction::HandcuffedEvent>()
        .Field<&PlayerInteraction::OnPlayerImmobilized>()
        .Field<&PlayerInteraction::stepOutDuration>()
        .Method("GetOutVehicle", &PlayerInteraction::GetOutVehicle)
        .Method("InstantExitVehicle", &PlayerInteraction::InstantExitVehicle)
        .Method("FindAndHandcuff", &PlayerInteraction::FindAndHandcuff);
}

void PlayerInteraction::OnCreate() {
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

/// One that is switched off is as good as gone.
bool PlayerInteraction::HasVehicle() const {
    auto isThere = [](auto& vehicle) { return vehicle && vehicle->Owner().IsActive(); };
    return isThere(_myVehicle) || isThere(_myVehicleDriver);
}

void PlayerInteraction::OnFrame() {
    if (inVehicle && !HasVehicle()) LoseVehicle();
    if (_transformToStickTo) PutAt(Owner(), *_transformToStickTo);
    if (!offers.empty()) WithdrawOffers(World().Time().Time());
    auto input = GameInput::Ins->Get();
    if (!input || !(input->tryHandcuff || input->getOUT) || !IsPlayer()) return;
    if (input->tryHandcuff) FindAndHandcuff();
    input->getOUT = false;
}

// Zones around vehicles

void PlayerInteraction::OnInside(Collider& other) {
    if (inVehicle || !IsPlayer()) return;
    auto zone = other.Owner().Find<VehicleEnter>();
    if (!zone || !zone->CanPlayerEnter()) return;
    if (auto button = zone->VehicleSync->buttonVehicle.Get()) Offer(*button);
}

void PlayerInteraction::Offer(ButtonVehicle& button) {
    constexpr double Lasts = 0.1;                           // seconds: some steps
    button.ChangeState(ButtonVehicle::ButtonState::GetIn);  // each time: a tutorial may hide it meanwhile
    auto known = std::ranges::find(offers, &button, [](auto& offer) { return offer.button.Get(); });
    if (known == offers.end()) known = offers.insert(known, {&button, 0});
    known->until = World().Time().Time() + Lasts;
}

/// Who is moved away, or sits in a vehicle, touches no zone and so leaves none.
void PlayerInteraction::WithdrawOffers(double until) {
    std::erase_if(offers, [&](auto& offer) {
        if (offer.until > until) return false;
        if (offer.button) offer.button->ChangeState(ButtonVehicle::ButtonState::None);
        return true;
    });
}

// What all ways in and out have in common

void PlayerInteraction::BlockPlayer(bool block, bool /*blockCamera*/) {
    for (auto collider : Owner().FindAll<Collider>()) collider->SetEnabled(!block);
}

/// He goes where others put him, and is in nobody's way.
void PlayerInteraction::Pin(bool isPinned) {
    BlockPlayer(isPinned, false);
    if (auto body = Find<Body>()) body->SetKinematic(isPinned);
    if (auto agent = Find<Navigator>()) agent->SetEnabled(!isPinned);
}

void PlayerInteraction::Sit() {
    Pin(true);
    if (auto inventory = Find<PlayerInventoryModule>()) inventory->inCar = true;
    inVehicle = true;
    WithdrawOffers(std::numeric_limits<double>::max());
}

void PlayerInteraction::StandOutside() {
    Owner().SetRotation(
        Quaternion::FromEuler({0, Owner().Rotation().ToEuler().y, 0}));  // however the seat was
    Pin(false);
    if (auto inventory = Find<PlayerInventoryModule>()) inventory->inCar = false;
    inVehicle = false;
    if (!IsPlayer()) return;
    ShowArrowAt(player());
    ChangeStatePlayerInOutVehicle(false);
    if (auto cameras = Find<ManageTPController>()) cameras->StickCameraToPlayer();
}

void PlayerInteraction::InstantExitVehicle() {
    if (kickingOut.IsRunning()) HideHint(false);
    StopRoutine(leaving);
    StopRoutine(kickingOut);
    _transformToStickTo = nullptr;
    for (auto vehicle : {std::exchange(wanted, nullptr), _myVehicle}) {
        if (vehicle) vehicle->ExitingInstant(*this);
    }
    _myVehicle = nullptr;
    if (_myVehicleDriver) _myVehicleDriver->DriverExit(*this);
    _myVehicleDriver = nullptr;
    hasExit = false;
    StandOutside();
    if (_anim) _anim->Play(OnFoot);
}

/// It was removed or hidden with him inside, and can't let him go itself any more.
void PlayerInteraction::LoseVehicle() {
    if (IsPlayer()) player()->isInsideVehicle = false;
    if (auto controller = Find<ThirdPersonController>()) controller->BlockPlayer(false, false);
    InstantExitVehicle();
}

void PlayerInteraction::StepOutAtOnce() {
    if (_myVehicleDriver) return GetOutOfDriverVehicle();
    auto vehicle = wanted ? wanted : _myVehicle;
    if (!vehicle) return;
    auto seat = static_cast<size_t>(std::max(vehicle->GetSeatIDPlayer(*this), 0));
    InstantExitVehicle();
    if (auto& door = vehicle->_seats[seat].EnterPoint) StandOnFreeGround(Owner(), *door, &vehicle->Owner());
}

// The player's wishes

void PlayerInteraction::GetInVehicle(VehicleSync* vehicleSync) {
    if (!vehicleSync || !CanGetIn()) return;
    vehicleSync->RequestEntering(0, *this, false, false, false);
}

void PlayerInteraction::GetInVehicle(VehicleDriver* vehicleDriver) {
    if (!vehicleDriver || !CanGetIn()) return;
    if (auto cameras = Find<ManageTPController>())
        cameras->StickCameraToVehicle(vehicleDriver->cameraParameters);
    ChangeStatePlayerInOutVehicle(true);
    Sit();
    vehicleDriver->DriverEnter(*this);
    _myVehicleDriver = vehicleDriver;
}

/// Only the player, with both hands free, and only on his feet: standing up would end the ride for him.
bool PlayerInteraction::CanGetIn() const {
    auto isStanding = !health || health->IsStanding();
    return IsPlayer() && isStanding && !inVehicle && !kickingOut.IsRunning();
}

void PlayerInteraction::GetOutVehicle() {
    if (_myVehicleDriver && _myVehicleDriver->isDriverInside) {
        GetOutOfDriverVehicle();
        return;
    }
    if (!_myVehicle) return;
    auto car = _myVehicle->Find<CarController>();
    if (car) {
        currentVehicleType = 1;
        currentVehicleVelocity = car->currentSpeed;
    }
    auto isJump = currentVehicleVelocity > JumpSpeed;
    _myVehicle->EnterAnimationDuration = isJump ? JumpOut : stepOutDuration;
    RequestExiting();
    if (car && isJump && !car->canDrive) car->activeSlowdown = true;  // it rolls on
}

void PlayerInteraction::GetOutOfDriverVehicle() {
    constexpr float Aside = 3;
    auto& vehicle = _myVehicleDriver->Owner();
    auto place = Owner().Position() - vehicle.Rotation() * Vector3{Aside, 0, 0};
    auto driver = std::exchange(_myVehicleDriver, nullptr);
    driver->DriverExit(*this);
    Owner().SetPosition(place);
    StandOnFreeGround(Owner(), Owner(), &vehicle);
    StandOutside();
}

void PlayerInteraction::RequestEntering(VehicleSync& vehicleSync, int seatID, bool forcedEnter,
                                        bool driverKickedOut) {
    vehicleSync.RequestEntering(seatID, *this, forcedEnter, driverKickedOut, false);
}

void PlayerInteraction::RequestExiting() {
    if (_myVehicle) _myVehicle->RequestExiting(*this, false);
}

// The character's part in what a kit vehicle's seats do

void PlayerInteraction::EnterVehicle(VehicleSync& vehicleToEnter, int animID) {
    currentVehicleVelocity = 0;
    if (IsPlayer()) {
        auto followed = vehicleToEnter.cameraTargetPoint.Get();
        if (auto cameras = Find<ManageTPController>())
            cameras->StickCameraToVehicle(followed ? followed : &vehicleToEnter.Owner());
        ChangeStatePlayerInOutVehicle(true);
    }
    _myVehicle = &vehicleToEnter;
    Sit();
    if (_anim) _anim->Play("EnterVehicle" + std::to_string(animID));
}

void PlayerInteraction::ExitVehicle(Seat& seat, float animDuration, int animID, bool forcedExit) {
    if (_anim) _anim->Play(forcedExit ? "GetKickedOut" : "ExitVehicle" + std::to_string(animID));
    if (auto place = seat.GetKickedOutPoint(); forcedExit && place) PutAt(Owner(), *place);
    if (currentVehicleVelocity > JumpSpeed) animDuration = JumpOut;
    StopRoutine(leaving);
    leaving = StartRoutine(Leave(*this, seat.EnterPoint, animDuration, forcedExit));
}

Routine PlayerInteraction::Leave(PlayerInteraction& self, WeakRef<SceneObject> enterPoint, float duration,
                                 bool isForced) {
    co_yield Seconds(duration);
    auto vehicle = std::exchange(self._myVehicle, nullptr);
    auto isJump = self.currentVehicleVelocity > JumpSpeed;
    if (!isJump) PoseFade::Begin(self.Owner());
    if (isForced) {
        StandWhereHeLies(self.Owner());
    } else if (enterPoint) {
        StandOnFreeGround(self.Owner(), *enterPoint, vehicle ? &vehicle->Owner() : nullptr);
    }
    self.hasExit = isJump;
    self.StandOutside();
    if (!isJump) {
        if (self._anim) self._anim->Play(OnFoot);
    } else if (!isForced && self.health) {
        auto body = vehicle ? vehicle->Find<Body>() : nullptr;
        self.health->FallFromVehicle(self.currentVehicleType, body ? body->Velocity() : Vector3{});
    }
    self.hasExit = false;
}

/// The way to the player's mission; bots that steal cars have no say in it.
void PlayerInteraction::HideHint(bool isHidden) const {
    if (IsPlayer()) IndicatorHintArrow::hideIndicator = isHidden;
}

void PlayerInteraction::KickOutOtherPlayer(SceneObject* pointToTeleport, float animDuration,
                                           VehicleSync& vehicle, bool forcedEnter) {
    auto staysOutside = MultiProjectTypeConfig::MultiProjectType() == Variant41;
    if (auto inventory = Find<PlayerInventoryModule>(); inventory && !staysOutside) inventory->inCar = true;
    ShowArrowAt(player());
    if (!staysOutside) HideHint(true);
    _transformToStickTo = pointToTeleport;
    wanted = &vehicle;
    PoseFade::Begin(Owner());
    if (_anim) _anim->Play("KickOut");
    Pin(true);
    StopRoutine(kickingOut);
    kickingOut = StartRoutine(KickOut(*this, animDuration, &vehicle, forcedEnter, staysOutside));
}

Routine PlayerInteraction::KickOut(PlayerInteraction& self, float duration, WeakRef<VehicleSync> vehicle,
                                   bool forcedEnter, bool staysOutside) {
    co_yield Seconds(duration);
    self._transformToStickTo = nullptr;
    if (staysOutside) {
        self.wanted = nullptr;
        if (vehicle) vehicle->ExitingInstant(self);
        auto place = vehicle && !vehicle->_seats.empty() ? vehicle->_seats[0].GetKickedOutPoint() : nullptr;
        if (place) StandOnFreeGround(self.Owner(), *place, &vehicle->Owner());
        if (self._anim) self._anim->Play(OnFoot);
        self.Pin(false);
        co_return;
    }
    self.HideHint(false);
    if (self.health && self.health->IsUnconscious()) co_return;
    self.wanted = nullptr;
    self.kickingOut = {};
    if (vehicle) self.RequestEntering(*vehicle, 0, forcedEnter, true);
    // Somebody else was quicker, or there is no vehicle any more.
    auto hasSeat = vehicle && vehicle->GetSeatIDPlayer(self) >= 0;
    if (!hasSeat && !self.kickingOut) self.InstantExitVehicle();
}

// Handcuffs

void PlayerInteraction::FindAndHandcuff() {
    constexpr float Reach = 2.5f;
    if (isPuttingHandcuff || (health && !health->IsStanding())) return;
    auto eyes = Find<PlayerAI>();
    if (!eyes) return;
    if (auto enemy = eyes->FindClosestEnemy(PlayerAI::People(), Reach))
        Handcuff(enemy->Find<PlayerInteraction>());
}

void PlayerInteraction::Handcuff(PlayerInteraction* enemy) {
    if (!enemy) return;
    if (_anim) _anim->Play("Handcuff");
    enemy->Handcuffed(Owner());
    if (auto input = GameInput::Ins->Get()) input->tryHandcuff = false;
    isPuttingHandcuff = true;
    AchievementsWindow::Increase("handcuff", 1);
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
