/*
 * Turns the goal of a mission into one order to the hands for each call of Play. For a part
 * without a ProgressGoal, Play finds the object whose event calls the part's "Done" child and
 * passes it to a routine such as GoTo, Fight or Jump; Work does the same for machines. These
 * routines decide anew from the state of the world, so a plan of several steps, such as getting
 * out and then walking, unfolds over several calls. What must outlast a call is kept in members,
 * and the timers among them grow or shrink by Hands::Interval, so Play has to be called once per
 * interval.
 */
#include "tests/game/town/Pilot.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "game/demolition/CompactorVehicleController.h"
#include "game/demolition/ConstructionBuildingController.h"
#include "game/demolition/DemolitionBuilding.h"
#include "game/demolition/DemolitionRigidbodyController.h"
#include "game/demolition/DemolitionVehicleController.h"
#include "game/demolition/DestroyingMachineController.h"
#include "game/demolition/ProgressGoal.h"
#include "game/demolition/TransportingLoadingMaterialsTrigger.h"
#include "game/demolition/TransportingVehicleController.h"
#include "game/demolition/WarehouseController.h"
#include "game/missions/MissionGenericRacing.h"
#include "game/missions/MissionPart.h"
#include "game/missions/MissionPath.h"
#include "game/missions/TriggerGame.h"
#include "game/world/bots/CombatZone.h"
#include "game/world/bots/PlayerAI.h"
#include "game/world/loot/DroppedMoney.h"
#include "game/world/people/Health.h"
#include "game/world/vehicles/CarController.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/StartHold.h"
#include "game/world/vehicles/VehicleEnter.h"
#include "game/world/vehicles/VehicleSync.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/physics/Body.h"
#include "platform/scene/World.h"

namespace Game {
namespace {

// This is how Play tells what completes a part: one call in the event's list has to target exactly
// this object. An empty list gives false.
bool Reports(const AuthoredCalls& calls, const SceneObject& end) {
    return std::ranges::any_of(calls.calls, [&](auto& call) { return call.target.Get() == &end; });
}

bool IsSeated() { return PlayerInteraction::PlayerInVehicle() && Hands::Vehicle(); }

// Returns the closest car that he may enter and that is nearly at rest, or null. The search starts
// with Reach as the least distance, so a car 90 m away or farther is never chosen.
VehicleSync* NearestCar() {
    constexpr float Reach = 90, Parked = 0.5f;
    VehicleSync* nearest = nullptr;
    auto least = Reach;
    for (auto zone : World::Current().FindAll<VehicleEnter>()) {
        auto car = zone->VehicleSync.Get();
        auto body = car ? car->Owner().Find<Body>() : nullptr;
        if (!body || !zone->CanPlayerEnter() || body->Velocity().Length() > Parked) continue;
        auto away = (car->Owner().Position() - Hands::Place()).Length();
        if (away >= least) continue;
        least = away;
        nearest = car;
    }
    return nearest;
}

}  // namespace

/// Goes to a place: takes a car if it is far away, and walks the rest if the car gets stuck.
void Pilot::GoTo(const Vector3& goal, bool staysInside, bool isOnFoot) {
    constexpr float Far = 120, There = 14, Same = 5;
    constexpr int Patience = 3;       // how often he may get stuck
    constexpr float LongEnough = 40;  // seconds on the way to a car
    auto metres = (goal - Hands::Place()).Length();
    // A goal that has moved by more than 5 m counts as a new one and may be reached by car again.
    // Smaller shifts keep the decision to walk.
    if (walksTo && (*walksTo - goal).Length() > Same) walksTo.reset();
    if (Hands::Machine()) return hands.GetOut();  // machines are only for work
    if (IsSeated()) {
        seeksCar = 0;
        // He backs up for the first three seconds after getting in to clear the way. The timer
        // keeps falling below zero later, which has no effect because the 3 is assigned, not
        // added.
        if ((clearsWay -= Hands::Interval) > 0) return hands.BackUp();
        // Counts only the times since he last was on foot, because stuckBefore is renewed on each
        // call that gets past this branch.
        auto stuck = hands.timesStuck - stuckBefore;
        if (!staysInside && stuck >= Patience) walksTo = goal;
        // If he had to walk the end anyway, he gets out within 14 m, or within 40 m once he got
        // stuck. At 30 m he drives on while the ride is smooth, but walks after the first stop.
        auto isThere = isOnFoot && (metres < There || (metres < 40 && stuck > 0));
        return isThere || walksTo ? hands.GetOut() : hands.DriveTo(goal, isOnFoot);
    }
    stuckBefore = hands.timesStuck;
    // Something blocks him on foot and a car stands within 5 m, so he takes that car to move it,
    // even if the goal is near.
    if (auto own = hands.IsHeldUp() ? NearestCar() : nullptr;
        own && (own->Owner().Position() - Hands::Place()).Length() < Same) {
        clearsWay = 3;  // seconds; he had left the car in his own way
        return hands.GetIn(*own);
    }
    // He looks for a car only beyond 120 m or if he has to arrive in one, and not after he decided
    // to walk. If none is found he walks, even with staysInside.
    auto car = (metres > Far || staysInside) && !walksTo ? NearestCar() : nullptr;
    // Adds up only while a car is being sought without a break; sitting in one or finding none
    // sets it back to zero. After 40 s walksTo is set, but this call still heads for the car and
    // the next one walks.
    seeksCar = car ? seeksCar + Hands::Interval : 0;
    if (!staysInside && seeksCar > LongEnough) walksTo = goal;  // the car may be wedged between houses
    car ? hands.GetIn(*car) : hands.WalkTo(goal);
}

// Without a car of his own he first needs one, however close the target is, so GoTo is told to
// stay inside.
void Pilot::Ram(const VehicleSync& car) {
    IsSeated() && Hands::Car() ? hands.DriveTo(car.Owner().Position(), false, true)
                               : GoTo(car.Owner().Position(), true, false);
}

void Pilot::TakeCar(VehicleSync& car) {
    // Another vehicle has to be left first; a later call then gets him into this one.
    IsSeated() && Hands::Vehicle() != &car.Owner() ? hands.GetOut() : hands.GetIn(car);
}

/// Takes a run-up and jumps over the ramp that the arrow shows.
void Pilot::Jump(const Vector3& ramp, const Vector3& over) {
    constexpr float RunUp = 37, There = 6, Missed = 25;
    // Height is left out, so the run-up stays level and gone measures only the way along the
    // ground.
    auto line = Normalized(Vector3{over.x - ramp.x, 0, over.z - ramp.z});
    auto begin = ramp - line * RunUp;
    auto gone = Dot(Hands::Place() - begin, line);
    // Once he sits within 6 m of the start, isJumping keeps him on the straight line, although he
    // moves away from the start. Without it he would turn back at once.
    if (!isJumping) isJumping = IsSeated() && (Hands::Place() - begin).Length() < There;
    // With the zone 20 m behind the ramp, it lies 37 + 20 = 57 m from the start. Past 57 + 25 = 82
    // m the jump has missed, and he goes back for another run-up.
    if (gone > Dot(over - begin, line) + Missed) isJumping = false;
    isJumping ? hands.DriveStraight(begin, over) : GoTo(begin, true, false);
}

/// Drives from gate to gate and then through the finish. Returns false if there is no line to cross.
bool Pilot::CrossLine(const SceneObject& line) {
    if (StartHold::IsAnyTaken()) {
        hands.LetGo();  // waits for "Go!"
        return true;
    }
    // Gates may hang below the line or beside it, so the line must have a parent. The first active
    // one in the order of the children is the goal, and the next gets its turn only when that one
    // is no longer active.
    for (auto above : {&line, static_cast<const SceneObject*>(line.Parent())}) {
        for (auto bend : above->Children()) {
            if (!bend->Name().starts_with("Way ") || !bend->IsActive() || !bend->Find<TriggerGame>())
                continue;
            GoTo(bend->Position(), true, false);
            return true;
        }
    }
    auto end = line.FindChild("Finish");
    auto zone = end && end->IsActive() ? end->Find<TriggerGame>() : nullptr;
    // A finish that was already called no longer counts, so the caller can go on to other goals.
    if (!zone || zone->called) return false;
    GoTo(end->Position(), true, false);
    return true;
}

/// Fights from cover while there are many shooters. Returns false when it's time to go to them.
bool Pilot::FightFromCover(const CombatZone& zone, const SceneObject& target) {
    constexpr ptrdiff_t Most = 9;
    constexpr float There = 0.8f, Near = 8, Sight = 45, Patience = 30;
    // Half of all guards in the list, fallen ones included, but at most 9. With 7 guards he stays
    // in cover while 3 or more stand; with 20 guards the limit is 9. Fight must have counted
    // standing before.
    auto many = std::min(Most, std::ssize(zone.guards) / 2);
    SceneObject* cover = nullptr;
    auto away = [](const SceneObject& place) { return (place.Position() - Hands::Place()).Length(); };
    for (auto thing : zone.Owner().Parent()->Children()) {
        if (thing->Name().starts_with("Cover") && (!cover || away(*thing) < away(*cover))) cover = thing;
    }
    if (!cover) return false;
    auto own = cover->Rotation().Inverse() * (Hands::Place() - cover->Position());
    // copysign picks the side on which he already is, so he doesn't have to cross the barriers to
    // get there.
    auto entrance = cover->ToWorld().Apply({std::copysign(3.6f, own.x), 0, -1.5f});  // beside the barriers
    // The wait starts again when the number of standing enemies changes or he is more than 8 m
    // away. The exchange comes first in the condition so that stoodBefore is updated on each call.
    if (std::exchange(stoodBefore, standing) != standing || away(*cover) > Near) quiet = 0;
    quiet += Hands::Interval;
    // Nothing sets isBored back, so he doesn't return to cover when the number changes again.
    isBored = isBored || quiet > Patience;
    if (standing < many || isBored) {
        // He leaves by the entrance first. It lies 3.6 m to the side, beyond the limit of 3 m, so
        // on arrival this returns false and Fight sends him to the enemy.
        if (std::abs(own.x) > 3 || std::abs(own.z) > 2) return false;
        GoTo(entrance, false, true);
    } else if (!IsSeated() && away(*cover) < There) {
        hands.Shoot(target, 1.3f, Sight);
    } else {
        auto isBefore = own.z > -0.5f && away(*cover) < Near;
        GoTo(isBefore ? entrance : cover->Position(), false, true);
    }
    return true;
}

// Counts who still stands, picks the nearest of them and attacks him in a way that suits his type.
// The results stay in standing and enemy, which callers can read; enemy keeps its last value when
// nobody is left.
void Pilot::Fight(const CombatZone& zone) {
    Health* nearest = nullptr;
    auto away = [](auto& who) { return (who.Owner().Position() - Hands::Place()).Length(); };
    auto isArmed = false;
    standing = 0;
    for (auto& guard : zone.guards) {
        auto health = guard ? guard->Find<Health>() : nullptr;
        if (!health || health->IsUnconscious() || !guard->Owner().IsActive()) continue;
        // Has to come before the distance is compared, or guards farther away than the nearest
        // would not be counted.
        ++standing;
        if (nearest && away(*health) >= away(*nearest)) continue;
        nearest = health;
        isArmed = guard->botType == PlayerAI::BotTypeEnum::PatrolShooter;
    }
    if (!nearest) return hands.LetGo();
    enemy = nearest->Owner().Position();
    // Only an armed nearest enemy makes him use cover. If FightFromCover returns false, the lines
    // below take over in the same call.
    if (isArmed && FightFromCover(zone, nearest->Owner())) return;
    if (IsSeated() || away(*nearest) > 90) return GoTo(enemy, false, true);
    isArmed ? hands.Shoot(nearest->Owner(), 1.1f) : hands.Box(*nearest);
}

// Machines

void Pilot::TakeMachine(VehicleDriver* machine) {
    auto vehicle = Hands::Vehicle();
    // Already sitting in it is the end of this task, so he lets go of the keys. Otherwise he
    // leaves his present vehicle in one call and gets into the machine in a later one.
    if (!machine || vehicle == &machine->Owner()) return hands.LetGo();
    vehicle ? hands.GetOut() : hands.GetIn(*machine);
}

/// Breaks the parts of the house that he can reach.
void Pilot::TakeDown(const DemolitionBuilding& house) {
    // Metres: the distance at which he starts to work, and how high the blade reaches.
    constexpr float Near = 22, Blade = 2;
    auto goal = house.Owner().Position();
    if ((goal - Hands::Place()).Length() > Near) return hands.DriveTo(goal, false);
    // Parts 22 m away or farther are not considered. If no standing part is low and close enough,
    // goal is still the house itself and he pushes towards its middle.
    auto least = Near;
    for (auto& part : house.demolitionParts) {
        if (!part || !part->IsStanding() || part->Owner().Position().y - house.Owner().Position().y > Blade)
            continue;
        auto away = (part->Owner().Position() - Hands::Place()).Length();
        if (away >= least) continue;
        least = away;
        goal = part->Owner().Position();
    }
    hands.PushTo(goal);
}

/// Carries material with a truck, which loads and unloads by itself while it stands in a zone.
void Pilot::Carry(const SceneObject& from, const SceneObject& to) {
    constexpr float Edge = 1.5f;
    auto truck = Hands::Machine() ? Hands::Machine()->Find<TransportingVehicleController>() : nullptr;
    if (!truck) return TakeMachine(VehiclesController::Instance->Get()->GetUnlockedTransportVehicle());
    // Full, or nothing is left to load.
    if (truck->IsFull() || truck->NextStop("transport_rubble")) isLoaded = true;
    // Comes second so that an empty truck goes to load even if nothing is left there. A partly
    // filled truck changes neither way and keeps its direction from the calls before.
    if (truck->IsEmpty()) isLoaded = false;
    auto& place = isLoaded ? to : from;
    auto& zone = *place.FindBelow<Collider>();
    auto own = place.ToWorld().Inverse().Apply(Hands::Place()) - zone.center;
    // Measured along the zone's own axes, so a turned zone works too. If it is 10 wide, he has to
    // be within 5 - 1.5 = 3.5 of its centre; height doesn't matter.
    auto isThere = std::abs(own.x) < zone.size.x / 2 - Edge && std::abs(own.z) < zone.size.z / 2 - Edge;
    isThere ? hands.LetGo() : hands.DriveTo(place.ToWorld().Apply(zone.center), true);
}

/// Rolls the road in both directions.
void Pilot::Roll(const SceneObject& road) {
    constexpr float HalfWay = 25, There = 4, Near = 80;
    auto machine = Hands::Machine();
    if (!machine || !machine->Owner().FindBelow<VehicleCompactor>()) {
        for (auto& other : VehiclesController::Instance->Get()->vehiclesDrivers) {
            if (other->Owner().FindBelow<VehicleCompactor>()) return TakeMachine(other.Get());
        }
    }
    // The two ends lie 25 m before and behind the middle of the road, along its own z axis. Within
    // 4 m of one, the flag turns over and the next call aims at the other.
    auto end = road.ToWorld().Apply({0, 0, isComingBack ? -HalfWay : HalfWay});
    auto away = (end - Hands::Place()).Length();
    if (away < There) isComingBack = !isComingBack;
    away > Near ? hands.DriveTo(end, false) : hands.PushTo(end);
}

void Pilot::Work(const ProgressGoal& goal) {
    // Without progress to measure, sitting in the machine is all that is asked. The list must have
    // a first entry.
    if (!goal.progressOf) return TakeMachine(goal.machines[0].Get());
    auto& place = *goal.progressOf;
    if (place.Find<CompactorVehicleController>()) return Roll(place);
    if (place.Find<ConstructionBuildingController>())
        return Carry(WarehouseController::Ins->Get()->Owner(), place);
    auto& house = *place.Find<DemolitionBuilding>();
    // Has to be asked before the demolition below, because both kinds of goal belong to a
    // DemolitionBuilding.
    if (goal.missionType == "transport_rubble")
        return Carry(place.FindBelow<TransportingLoadingMaterialsTrigger>()->Owner(),
                     DestroyingMachineController::Ins->Get()->Owner());
    auto machine = Hands::Machine();
    auto canBreak = machine && machine->Owner().FindBelow<DemolitionVehicleController>();
    canBreak ? TakeDown(house)
             : TakeMachine(VehiclesController::Instance->Get()->GetUnlockedDemolitionVehicle());
}

void Pilot::Play(const MissionPart& part) {
    // Comes first because such a part is played without a "Done" child. Any other part must have
    // one, and a parent in which the things to do are found.
    if (auto goal = part.Find<ProgressGoal>()) return Work(*goal);
    auto& end = *part.Owner().FindChild("Done");
    auto& stage = *part.Owner().Parent();
    for (auto zone : stage.FindAllBelow<CombatZone>(false)) {
        if (Reports(zone->OnCombatZoneCleaned, end)) return Fight(*zone);
    }
    for (auto money : stage.FindAllBelow<DroppedMoney>(false)) {
        if (Reports(money->OnTakeEvent, end)) return GoTo(money->Owner().Position(), false, true);
    }
    for (auto thief : stage.FindAllBelow<PlayerInteraction>(false)) {
        if (Reports(thief->HandcuffedEvent, end)) return hands.Handcuff(thief->Owner());
    }
    for (auto board : stage.FindAllBelow<Health>(false)) {
        if (!Reports(board->OnHitByBullet, end)) continue;
        // He shoots only on foot, so he leaves a vehicle first.
        return IsSeated() ? hands.GetOut() : hands.Shoot(board->Owner(), 1.2f);
    }
    for (auto fence : stage.FindAllBelow<DemolitionRigidbodyController>(false)) {
        if (Reports(fence->OnActivationRigidbodyEvent, end)) return hands.PushTo(fence->Owner().Position());
    }
    for (auto car : World::Current().FindAll<VehicleSync>()) {
        // A car with a driver can't simply be entered, so he rams it; an empty one he takes.
        if (Reports(car->OnPlayerEntered, end)) return car->HasOwnDriver() ? Ram(*car) : TakeCar(*car);
    }
    // Includes inactive cars: one on a lane appears only when the player comes near.
    for (auto car : stage.FindAllBelow<VehicleSync>(true)) {
        if (Reports(car->OnPlayerEntered, end)) return GoTo(car->Owner().Position(), false, true);
    }
    if (CrossLine(part.Owner())) return;
    for (auto zone : part.Owner().FindAllBelow<TriggerGame>(false)) {
        if (!Reports(zone->OnTriggerEnterEvent, end)) continue;
        // Metres above the place of the arrow; a higher zone is reached by a jump.
        constexpr float High = 1;
        auto way = part.Owner().FindBelow<MissionPath>()->Owner().Position(),
             place = zone->Owner().ToWorld().Apply(zone->Find<Collider>()->center);
        // With the arrow at a height of 0.2 and the middle of the zone at 3, 3 > 1.2 means a jump.
        // A zone that doesn't ask for a vehicle is never jumped to.
        if (zone->checkIfPlayerInVehicle && place.y > way.y + High) return Jump(way, place);
        // True only if the mask holds the Player layer and no other. Then GoTo lets him get out
        // for the last metres.
        auto isOnFoot = zone->layerMask == LayerMask(1) << Layers::ByName("Player");
        return GoTo(zone->Owner().Position(), zone->checkIfPlayerInVehicle, isOnFoot);
    }
    hands.LetGo();  // nothing to do but wait
}

void Pilot::Play(const MissionGenericBase& mission) {
    if (auto race = dynamic_cast<const MissionGenericRacing*>(&mission)) {
        auto& car = *race->playerCar->Find<VehicleSync>();
        // The race counts only in its own car, so he changes into it before he looks at gates or
        // the finish.
        if (Hands::Car() != &car) return TakeCar(car);
        if (!CrossLine(*race->metaOBJ)) hands.LetGo();
        return;
    }
    // Comes before the money: as long as a combat zone is found, nothing is collected.
    if (auto zone = mission.Owner().FindBelow<CombatZone>()) return Fight(*zone);
    for (auto money : mission.Owner().FindAllBelow<DroppedMoney>(false)) {
        if (!money->collected) return GoTo(money->Owner().Position(), false, true);
    }
    hands.LetGo();
}

}  // namespace Game
