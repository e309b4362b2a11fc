#include "game/shell/hud/IndicatorHintArrow.h"

#include <algorithm>
#include <cmath>
#include <set>

#include "game/base/Cargo.h"
#include "game/base/LayerMasks.h"
#include "game/base/Show.h"
#include "game/base/Smoothing.h"
#include "game/missions/MissionController.h"
#include "game/shell/hud/HideIndicatorZone.h"
#include "game/shell/hud/ShowIndicator.h"
#include "game/world/bots/TrafficController.h"
#include "game/world/city/City.h"
#include "game/world/controls/CameraManager.h"
#include "game/world/controls/GameInput.h"
#include "game/world/people/Player.h"
#include "game/world/vehicles/PlayerInteraction.h"
#include "game/world/vehicles/VehicleStats.h"
#include "game/world/vehicles/VehiclesController.h"
#include "platform/core/Clock.h"
#include "platform/navigation/Navigation.h"
#include "platform/physics/Body.h"
#include "platform/physics/Physics.h"
#include "platform/render/Camera.h"
#include "platform/render/MeshView.h"

namespace Game {

namespace {

constexpr std::string_view Rubble = "transport_rubble", Materials = "transport_construction_materials";

Vector3 Unit(const Vector3& way) { return way.Length() > 1e-5f ? Normalized(way) : Vector3{}; }

/// Whether a place lies in a narrow passage, for example between a house and the wall of its yard. Returns
/// false for a pavement between a house and the street.
bool IsNarrow(const DriveGround& ground, const Vector3& place) {
    constexpr int Beside = 2;  // metres; a passage is narrow if there is no room for a car so close to it
    auto x = DriveGround::SquareAt(place.x), z = DriveGround::SquareAt(place.z);
    for (auto aside : {0, -Beside, Beside}) {
        for (auto ahead : {0, -Beside, Beside}) {
            if (ground.At(x + aside, z + ahead) == DriveGround::Kind::Open) return false;
        }
    }
    return true;
}

/// Cost of a way on foot: its length in metres, but more in narrow passages. A player who is led into a yard
/// doesn't find such a passage on its other side. If `ground` is null, the cost is the length.
float CostOf(const Vector3& from, const std::vector<Vector3>& corners, const DriveGround* ground) {
    constexpr float Step = 1;    // metres between the places that are checked
    constexpr float Narrow = 5;  // cost of a metre in a narrow passage
    auto cost = 0.0f;
    for (auto last = from; auto& corner : corners) {
        auto way = corner - last;
        auto steps = std::ceil(way.Length() / Step);
        for (auto step = 0.5f; step < steps; ++step)
            cost += way.Length() / steps *
                    (ground && IsNarrow(*ground, last + way * (step / steps)) ? Narrow : 1);
        last = corner;
    }
    return cost;
}

/// The vehicle that the player has to change to for a mission of this type. Null if the current vehicle will
/// do. `current` is null on foot.
VehicleDriver* NeededVehicle(const VehiclesController& vehicles, std::string_view missionType,
                             const VehicleStats* current) {
    if (missionType == "bulldozer" && !(current && current->isBulldozerVehicle))
        return vehicles.GetUnlockedBulldozerVehicle();
    if (missionType == "demolition" && !(current && current->isDemolitionVehicle))
        return vehicles.GetUnlockedDemolitionVehicle();
    if ((missionType == Rubble || missionType == Materials) && !(current && current->isTransportVehicle))
        return vehicles.GetUnlockedTransportVehicle();
    return nullptr;
}

bool IsWading(const Vector3& place) {
    constexpr float Shallow = 0.2f;  // metres; in less water, a person isn't wading
    return place.y < City::WaterAt(place) - Shallow;
}

/// Whether something stands between a person in the water and another place, for example a pier or a quay.
bool IsClosedOff(const Vector3& from, const Vector3& to) {
    // Metres: a ball with the radius `HalfWidth` is swept there at the height `Chest`.
    constexpr float Chest = 1.35f, HalfWidth = 0.45f;
    auto way = to - from;
    Ray ray{from + Vector3{0, Chest, 0}, Normalized(way), way.Length()};
    auto solid = LayerMask(1) << Layers::Default | MaskOf("Border");
    return Physics::Current().CastBall(ray, HalfWidth, solid, Movers::Skip).has_value();
}

/// Finds the nearest place where a person in the water can get out. Piers are too high for that. `wade` gets
/// the corners of the way there, which leads round piers and out from below bridges.
std::optional<WalkPoint> FindShore(const WalkMap& map, const Vector3& from, std::vector<Vector3>& wade) {
    // Metres: searches a grid of places that are `Step` apart. A shore must be within `Low` of such a place,
    // and of the water's surface.
    constexpr float Step = 4, Low = 1.2f;
    constexpr size_t MostPlaces = 2000;
    struct Place {
        Vector3 at;
        std::pair<int, int> square;
        size_t before;  ///< index of the place from which this one was reached
    };
    std::vector<Place> places{{from, {}, 0}};
    std::set reached{places[0].square};
    for (size_t i = 0; i < std::min(places.size(), MostPlaces); ++i) {
        auto [at, square, before] = places[i];
        auto shore = map.Nearest({at.x, City::WaterAt(from), at.z}, Low);
        if (shore && !IsClosedOff(at, shore->place)) {
            wade = {shore->place};
            for (auto corner = i; corner > 0; corner = places[corner].before) {
                auto isNeeded = IsClosedOff(places[places[corner].before].at, wade.front());
                if (isNeeded) wade.insert(wade.begin(), places[corner].at);
            }
            return shore;
        }
        for (auto [x, z] : {std::pair{0, 1}, {1, 0}, {0, -1}, {-1, 0}}) {
            auto next = at + Vector3{Step * static_cast<float>(x), 0, Step * static_cast<float>(z)};
            std::pair beside{square.first + x, square.second + z};
            if (reached.contains(beside) || IsClosedOff(at, next)) continue;
            reached.insert(beside);
            places.push_back({next, beside, i});
        }
    }
    return {};
}

}  // namespace

void IndicatorHintArrow::Describe(TypeBuilder<IndicatorHintArrow>& type) {
    type.Field<&IndicatorHintArrow::playerIndicator>()
        .Field<&IndicatorHintArrow::vehicleIndicator>()
        .Field<&IndicatorHintArrow::calculateDir>();
}

void IndicatorHintArrow::OnStart() {
    if (vehicleIndicator) vehicleIndicator->SetActive(false);
}

/// Metres by which the arrow above a vehicle must rise to clear the vehicle's roof and load.
static float RoomAbove(const SceneObject& anchor) {
    // Only parts of the vehicle less than `Beside` metres from the arrow's axis are in its way. The arrow
    // hangs `Gap` metres above the highest of them.
    constexpr float Beside = 0.9f, Gap = 0.8f;
    auto body = anchor.FindUpward<Body>();
    auto top = -Gap;
    for (auto view : body ? body->Owner().FindAllBelow<MeshView>() : std::vector<MeshView*>()) {
        auto& mesh = view->mesh;
        if (!mesh || view->Owner().FindUpward<Player>()) continue;  // skip the driver and the arrow
        auto pose = view->Owner().ToWorld();
        for (auto& vertex : mesh->vertices) {
            auto place = pose.Apply(vertex.position) - anchor.Position();
            if (std::hypot(place.x, place.z) < Beside) top = std::max(top, place.y);
        }
    }
    return top + Gap;
}

void IndicatorHintArrow::SetVehicleView(SceneObject* above) {
    anchor = above;
    raised = anchor ? RoomAbove(*anchor) : 0;
    Owner().SetLocalPosition(anchor ? Vector3{} : Vector3{0, 1.5f, 0});
    auto scale = anchor ? 1.2f : 0.7f;
    Owner().SetLocalScale({scale, scale, scale});
    playerView = false;
}

void IndicatorHintArrow::SetPlayerView() {
    anchor = nullptr;
    Owner().SetLocalPosition({});
    Owner().SetLocalScale({1, 1, 1});
    playerView = true;
}

void IndicatorHintArrow::OnFrame() {
    dir = MissionPath::indicatorDirection;
    *needed = {};
    auto player = Player::Instance->Get();
    if (player && IsShown()) dir = CalculateDirection();
    Turn();
    SetActive(playerIndicator, IsShown());
    LeanToCamera();
}

bool IndicatorHintArrow::IsShown() {
    auto leads = MissionController::IsMissionInitialized && !hideIndicator;
    return (leads || forceShow) && !HideIndicatorZone::IsInHideZone;
}

/// Null in a scene without streets.
DrivingWays* IndicatorHintArrow::Roads() {
    auto traffic = TrafficController::Instance->Get();
    if (!roads && traffic) roads.emplace(traffic->Lanes());
    return roads ? &*roads : nullptr;
}

Vector3 IndicatorHintArrow::LeadsFrom(const Vector3& road) {
    constexpr float Beside = 8;  // metres: skip nearer corners, since the first one may lie behind the driver
    if (!IsShown() || !Roads()) return {};
    auto corners = Roads()->Find(road, Goal(), DriveGround::Current->lock().get());
    if (corners.empty()) return {};
    auto isAhead = [&](auto& at) { return (at - road).Length() > Beside; };
    auto goal = corners.end() - 1;  // taken if all other corners are too near
    return *std::find_if(corners.begin(), goal, isAhead) - road;
}

/// Finds the shortest way on foot. If a way along the roads costs hardly more, it is preferred: it is easier
/// to see, and a player who gets into a car later needn't turn back.
std::vector<Vector3> IndicatorHintArrow::FindWalk(const Vector3& from, const Vector3& goal) {
    // Metres. If no walkable place is this close to the goal, there is no way on foot.
    constexpr float BesideWays = 6;
    // The way along the roads leads through stages: walkable places beside the way for cars, `Stage` metres
    // apart. It is preferred if both its cost and its length are less than `HardlyMore` times those of the
    // shortest way.
    constexpr float Stage = 20, HardlyMore = 1.2f;
    // Leave out a stage that makes the way between its neighbours cost more than `Detour` times as much: it
    // lies in a closed yard.
    constexpr float Detour = 1.05f;
    auto& map = Navigation::Current().map;
    auto wades = map && IsWading(from);
    std::vector<Vector3> wade;
    auto start = !map ? std::nullopt : wades ? FindShore(*map, from, wade) : map->Nearest(from);
    auto end = start ? map->Nearest(goal, BesideWays) : std::nullopt;
    std::vector<Vector3> corners;
    if (!end || !map->FindWay(*start, *end, corners)) return {};
    corners.insert(corners.begin(), wade.begin(), wade.end());
    corners.push_back(goal);
    if (!Roads()) return corners;
    FollowedWay drive;
    auto ground = DriveGround::Current->lock();
    drive.Take(from, roads->Find(from, goal, ground.get()));
    std::vector<WalkPoint> stages;
    for (auto metres = Stage; metres < drive.Rest() - Stage; metres += Stage) {
        if (auto stage = map->Nearest(drive.Ahead(metres))) stages.push_back(*stage);
    }
    stages.push_back(*end);
    std::vector<Vector3> staged = wade, there, onwards, direct;
    auto last = *start;
    if (!map->FindWay(last, stages.front(), there)) return corners;
    for (size_t i = 0; i + 1 < stages.size(); ++i) {
        auto &stage = stages[i], &next = stages[i + 1];
        if (!map->FindWay(stage, next, onwards) || !map->FindWay(last, next, direct)) return corners;
        auto through = CostOf(last.place, there, ground.get()) + CostOf(stage.place, onwards, ground.get());
        if (through > Detour * CostOf(last.place, direct, ground.get())) {
            there.swap(direct);
            continue;
        }
        staged.insert(staged.end(), there.begin(), there.end());
        there.swap(onwards);
        last = stage;
    }
    staged.insert(staged.end(), there.begin(), there.end());
    staged.push_back(goal);
    auto isCheap = CostOf(from, staged, ground.get()) < HardlyMore * CostOf(from, corners, ground.get());
    auto isShort = CostOf(from, staged, nullptr) < HardlyMore * CostOf(from, corners, nullptr);
    return isCheap && isShort ? staged : corners;
}

/// Updates `way`. On foot it leads around buildings and through gates, in a car along the roads.
void IndicatorHintArrow::FindWay(const Vector3& from, const Vector3& goal) {
    if (playerView) {
        way.Take(from, FindWalk(from, goal));
    } else if (Roads()) {
        way.Take(from,
                 roads->Find(from, goal, DriveGround::Current->lock().get(), way.heading, way.turningRound));
    }
}

/// Notices when the driver ignores an arrow that points back. Until the goal changes, U-turns then cost so
/// much that the arrow leads him ahead, even on a much longer way. Otherwise it would point back again after
/// each crossing.
void IndicatorHintArrow::NoteDrivingOn(const Vector3& from) {
    // A driver who goes on for `Ignored` metres ignores the arrow, and isn't just braking. From then on, a
    // U-turn costs as much as `Unwanted` metres of driving.
    constexpr float Ignored = 25, Unwanted = 800;
    if (playerView || !way.LeadsBack()) return toldToTurn.reset();
    if (!toldToTurn) toldToTurn = from;
    if ((from - *toldToTurn).Length() > Ignored) way.turningRound = Unwanted;
}

float IndicatorHintArrow::Speed() const {
    auto car = anchor ? anchor->FindUpward<Body>() : nullptr;
    return car ? car->Velocity().Length() : 0;
}

/// How far ahead the arrow points, in metres.
float IndicatorHintArrow::Sight() const {
    // `Walking` metres on foot. In a car `Standing` metres, plus the distance that it drives in `Driving`
    // seconds.
    constexpr float Walking = 10, Standing = 18, Driving = 0.5f;
    return playerView ? Walking : Standing + Driving * Speed();
}

/// Metres to the farthest point of the way, within Sight(), that can be reached in a straight line. Empty if
/// an obstacle hides even the nearest points.
std::optional<float> IndicatorHintArrow::FreeAhead(const Vector3& from) const {
    // `Least` is the shortest distance to try, in metres. Each try is `Nearer` times as far as the one
    // before.
    constexpr float Least = 1.5f, Nearer = 0.8f;
    auto& map = Navigation::Current().map;
    auto start = map && !IsWading(from) ? map->Nearest(from) : std::nullopt;
    for (auto metres = Sight(); metres > Least; metres *= Nearer) {
        if (!start || map->IsFree(*start, way.Ahead(metres))) return metres;
    }
    return {};
}

/// Returns the point that the arrow shows to a driver, about `seen` metres ahead. The way may run along
/// another lane than the driver's. A near point is therefore moved sideways to his lane. Otherwise the arrow
/// would point across the road instead of along it.
Vector3 IndicatorHintArrow::Beside(const Vector3& from, float seen) const {
    constexpr float Lanes = 8;  // metres beside the way that still belong to the same road
    auto ahead = way.Ahead(seen), aside = from - way.Nearest();
    aside.y = 0;
    auto there = ahead + aside * (1 - std::min(seen / Sight(), 1.0f));
    auto ground = DriveGround::Current->lock();
    auto isOnLane = ground && aside.Length() < Lanes && (ahead - leadsTo).Length() > Lanes;
    return isOnLane && ground->IsStraight(from, there, DriveGround::Kind::Tight) ? there : ahead;
}

/// Turns the arrow a little towards the next turn, so that the driver knows of it before he has to brake.
Vector3 IndicatorHintArrow::LeanToTurn(const Vector3& ahead, float seen) const {
    // Looks for a turn up to `Standing` metres ahead, plus the distance that the car drives in `Braking`
    // seconds.
    constexpr float Standing = 18, Braking = 2;
    // Checks the way every `Step` metres. There is a turn where the cosine of the
    // angle between the way and `ahead` is below `Turn`.
    constexpr float Step = 5, Turn = 0.77f;
    // Weight of the direction after the turn, 0 to 1. With 0.5, opposite directions would add up to zero.
    constexpr float Leaning = 0.45f;
    auto farthest = Standing + Braking * Speed();
    auto last = way.Ahead(seen);
    while ((seen += Step) < farthest) {
        auto next = way.Ahead(seen);
        auto along = Unit(next - std::exchange(last, next));
        if (along != Vector3{} && Dot(along, ahead) < Turn) return Unit(Mix(ahead, along, Leaning));
    }
    return ahead;
}

Vector3 IndicatorHintArrow::DirectionOfWay(const Vector3& from, const Vector3& goal) {
    constexpr double BetweenLooks = 0.5;  // seconds until the next regular search for a way
    // Metres. A new search begins when the player or the goal has moved by more than `Moved`. A goal that
    // has moved by more than `Another` is treated as a new goal.
    constexpr float Moved = 1, Another = 10;
    auto now = Clock::Current().Time();
    auto goalMoved = (goal - leadsTo).Length();
    auto isElsewhere = goalMoved > Another || playerView != leadsWalker;
    auto hasMoved = goalMoved > Moved || (from - leadsFrom).Length() > Moved;
    if (isElsewhere) {
        way.Forget();
        way.turningRound = DrivingWays::TurningRound;
        toldToTurn.reset();
    }
    way.Follow(from);
    NoteDrivingOn(from);
    // Forget a way that the player has left. Otherwise the arrow would point through the houses.
    auto hasStrayed = way.HasStrayed();
    if (hasStrayed) way.Forget();
    if (isElsewhere || hasStrayed || (now >= nextLook && hasMoved)) {
        nextLook = now + BetweenLooks;
        leadsFrom = from;
        leadsTo = goal;
        leadsWalker = playerView;
        way.strayDistance = playerView ? 3 : 15;
        way.heading = playerView ? Vector3{} : Player::Instance->Get()->Owner().Rotation() * Vector3{0, 0, 1};
        if (goalMoved > Moved) way.GoOnTo(goal);
        FindWay(from, goal);
    }
    constexpr float Near = 1.5f;
    if (way.IsLeft() || (goal - from).Length() < Near) return Unit(goal - from);
    auto ahead = FreeAhead(from);
    if (!ahead && now >= nextLook) {
        nextLook = now + BetweenLooks;
        way.Forget();
        FindWay(from, goal);
        way.Follow(from);
        ahead = FreeAhead(from);
    }
    auto seen = ahead.value_or(Near);
    if (playerView) return Unit(way.Ahead(seen) - from);
    auto straight = Unit(Beside(from, seen) - from);
    // In a yard, an arrow that leans towards the next turn would point at a wall.
    return roads && roads->BeganOffRoads() ? straight : LeanToTurn(straight, seen);
}

void IndicatorHintArrow::OnLateFrame() {
    if (anchor) Owner().SetPosition(anchor->Position() + Vector3{0, raised, 0});
}

/// Whether a large arrow would hide what the player looks at: he aims, or a sign offers him a car to get
/// into.
static bool IsInTheWay() {
    auto input = GameInput::Ins->Get();
    auto player = Player::Instance->Get();
    auto interaction = player ? player->playerInteraction.Get() : nullptr;
    return (input && input->aim) || (interaction && interaction->IsOfferedVehicle());
}

/// Returns `place`, moved down if it is too high for the screen, and away from the camera if it is too close.
/// Otherwise the arrow would be outside the screen while the player aims, behind the mission's progress bar,
/// or too close to a camera that has a wall behind it.
static Vector3 PlaceInPicture(const Vector3& place, const Camera& camera) {
    constexpr float Nearest = 1.5f;  // metres from the camera
    constexpr float Highest = 0.5f;  // 0 is the middle of the screen, 1 its upper edge; the bar ends at 0.64
    auto& eye = camera.Owner();
    auto seen = eye.Rotation().Inverse() * (place - eye.Position());
    seen.z = std::max(seen.z, Nearest);
    seen.y = std::min(seen.y, seen.z * std::tan(camera.fieldOfView / 2 * DegreesToRadians) * Highest);
    return eye.Position() + eye.Rotation() * seen;
}

/// Tilts the arrow, which is flat, so that the camera doesn't see it from the edge. Also sets its place and
/// size.
void IndicatorHintArrow::LeanToCamera() {
    auto cameras = CameraManager::Ins->Get();
    auto camera = cameras ? cameras->GetActiveCamera() : nullptr;
    if (!camera || !playerIndicator || !playerIndicator->IsActive()) return;
    constexpr float Lean = -40;  // degrees by which the arrow is tilted
    auto aside = camera->Owner().Rotation() * Vector3{1, 0, 0};
    playerIndicator->SetRotation(Quaternion::AngleAxis(Lean, aside) * Owner().Rotation());
    playerIndicator->SetPosition(PlaceInPicture(Owner().Position(), *camera));
    constexpr float Far = 4;  // metres; closer to the camera the arrow shrinks, or it would fill the picture
    auto away = (camera->Owner().Position() - playerIndicator->Position()).Length();
    // The arrow's size, where 1 is the full size: `OnFoot` while the player walks, `Small` near the goal and
    // while he aims. A larger arrow would hide what he looks at.
    constexpr float OnFoot = 0.55f, Small = 0.35f;
    constexpr float NearGoal = 25;  // metres from the goal at which the arrow begins to shrink
    auto left = (leadsTo - Owner().Position()).Length() / NearGoal;
    auto size = std::min({IsInTheWay() ? Small : playerView ? OnFoot : 1, std::max(left, Small)});
    size *= std::min(away / Far, 1.0f);
    playerIndicator->SetLocalScale({size, size, size});
}

/// Turns the arrow smoothly towards `dir`, only about the vertical axis.
void IndicatorHintArrow::Turn() {
    auto seconds = Clock::Current().SmoothDelta();
    auto wanted = Unit(dir), ahead = Owner().Rotation() * Vector3{0, 0, 1};
    // Cosine of almost 180 degrees. Mixing two opposite directions would never turn the arrow, so if it
    // points away from its target, begin a little to the side.
    constexpr float Opposite = -0.999f;
    if (Dot(ahead, wanted) < Opposite) ahead = Owner().Rotation() * Vector3{0.1f, 0, 1};
    auto forward = Mix(ahead, wanted, 10 * seconds);
    if (forward.Length() > 1e-5f) Owner().SetRotation(Quaternion::LookAlong(Normalized(forward)));
    auto level = Quaternion::FromEuler({0, Owner().LocalEuler().y, 0});
    Owner().SetLocalRotation(Mix(Owner().LocalRotation(), level, 100 * seconds));
}

Vector3 IndicatorHintArrow::CalculateDirection() {
    auto player = Player::Instance->Get();
    if (!player) return Unit(MissionPath::indicatorDirection);
    if (calculateDir) *needed = FindNeeded(*player);
    return DirectionOfWay(player->Owner().Position(), Goal());
}

/// The place where the player has to go before the mission's goal: to a vehicle, or to load or unload cargo.
/// Empty if there is none.
std::optional<Vector3> IndicatorHintArrow::FindNeeded(const Player& player) {
    auto missions = MissionController::Ins->Get();
    auto vehicles = VehiclesController::Instance->Get();
    if (ShowIndicator::UsedShowIndicatorComponent || !MissionController::IsMissionInitialized || !missions ||
        !vehicles)
        return {};
    auto details = missions->GetMissionDetails(MissionController::CurrentMission);
    auto current = player.isInsideVehicle() ? vehicles->GetCurrentVehicle() : nullptr;
    if (!details || (player.isInsideVehicle() && !current)) return {};

    auto stats = current ? current->Find<VehicleStats>() : nullptr;
    if (auto needed = NeededVehicle(*vehicles, details->missionType, stats))
        return needed->Owner().Position();
    auto cargo = current ? current->Find<Cargo>() : nullptr;
    return cargo ? cargo->NextStop(details->missionType) : std::nullopt;
}

void RegisterIndicatorHintArrow(TypeRegistry& types) {
    AddComponent<IndicatorHintArrow>(types, "Game.IndicatorHintArrow");
}

}  // namespace Game
