#include "platform/navigation/Navigator.h"

#include <algorithm>

#include "platform/core/Clock.h"
#include "platform/core/TypeRegistry.h"
#include "platform/physics/Physics.h"
#include "platform/scene/World.h"

namespace platform {
namespace {

constexpr float Step = Clock::FixedStep();

float FlatLength(const Vector3& way) { return std::hypot(way.x, way.z); }

/// Degrees clockwise from one direction to another, seen from above, -180 to 180.
float TurnBetween(const Vector3& from, const Vector3& to) {
    return std::atan2(from.z * to.x - from.x * to.z, from.x * to.x + from.z * to.z) / DegreesToRadians;
}

}  // namespace

void Navigator::Describe(TypeBuilder<Navigator>& type) {
    type.Field<&Navigator::speed>()
        .Field<&Navigator::acceleration>()
        .Field<&Navigator::turnSpeed>()
        .Field<&Navigator::stoppingDistance>()
        .Field<&Navigator::radius>()
        .Field<&Navigator::moves>()
        .Field<&Navigator::turns>();
}

void Navigator::OnEnable() {
    self.radius = radius;
    self.owner = this;
    velocity = {};
    Stand(Owner().Position());
}

void Navigator::OnDisable() {
    LetGo(OwnBody());
    Navigation::Current().Remove(self);
    hasWay = false;
}

void Navigator::GoTo(const Vector3& to) {
    // Metres. If the new goal is further than this from the last one, the next step searches a new way.
    constexpr float Elsewhere = 2;
    if ((to - wayTo).Length() > Elsewhere) hasWay = false;
    goal = to;
    hasGoal = true;
}

void Navigator::Warp(const Vector3& to) {
    Owner().SetPosition(to);
    velocity = {};
    if (IsActive()) Stand(to);
}

void Navigator::SetVelocity(const Vector3& value) {
    auto isOnMap = map == Navigation::Current().map.get();  // otherwise `map` may have been deleted
    velocity = isOnMap ? AlongWalls(Normalized(value)) * value.Length() : value;
}

float Navigator::RemainingDistance() const {
    if (!hasGoal) return 0;
    return hasWay ? FlatLength(corners[corner] - at.place) + rest : FlatLength(goal - Owner().Position());
}

Body* Navigator::OwnBody() const {
    if (seenComponents != Owner().ComponentsVersion()) {
        seenComponents = Owner().ComponentsVersion();
        ownBody = Find<Body>();
    }
    return ownBody;
}

Body* Navigator::DrivenBody() const {
    auto body = moves ? OwnBody() : nullptr;
    return body && body->IsActive() && !body->IsKinematic() ? body : nullptr;
}

bool Navigator::IsIdle() const {
    return !hasGoal && !isGuiding && velocity == Vector3{} && before == at.place &&
           Owner().PoseVersion() == seenPose;
}

/// Finds the object's place on the map again after other code or physics has moved it to `place`. Keeps the
/// way to the goal if the object was moved by less than a metre: for people outside the map, this is called
/// in each step, and it would be slow to search a new way each time.
void Navigator::Stand(const Vector3& place) {
    constexpr float Close = 1;
    auto& navigation = Navigation::Current();
    auto isSameMap = map == navigation.map.get();
    auto left = at.place;
    map = navigation.map.get();
    auto found = map ? map->Nearest(place) : std::nullopt;
    at = found ? *found : WalkPoint{place, 0};
    before = at.place;
    shown = place;
    seenPose = Owner().PoseVersion();
    hasWay &= isSameMap && FlatLength(at.place - left) < Close;
    self.place = self.middle = place;
    navigation.Put(self);
}

/// Checks whether other code or physics has moved the object since the last step.
void Navigator::NoticePlace(const Body* body) {
    constexpr float Moved = 0.01f, Strayed = 1;
    auto place = Owner().Position();
    if (map != Navigation::Current().map.get()) Stand(place);
    if (moves && !body) {
        if ((place - shown).Length() > Moved) Stand(place);
        return;
    }
    at = map && at.area ? map->Walk(at, place) : WalkPoint{place, 0};
    if (map && (!at.area || FlatLength(at.place - place) > Strayed)) Stand(place);
}

void Navigator::OnStep() {
    if (IsIdle()) return;
    auto body = DrivenBody();
    if (!body) LetGo(OwnBody());
    before = at.place;
    NoticePlace(body);
    if (hasGoal) {
        FindWay();
        PassCorners();
    }
    auto wanted = WantedVelocity();
    auto change = wanted - velocity;
    auto most = acceleration * Step;
    auto length = change.Length();
    velocity = length > most ? velocity + change * (most / length) : wanted;
    if (moves) Move(body);
    self.radius = radius;
    self.place = self.middle = at.place;
    Navigation::Current().Put(self);
}

/// Searches for a way if the goal has changed, or if the object gets no nearer to the goal. If the goal
/// moves, searches at most four times per second.
void Navigator::FindWay() {
    constexpr float Same = 0.05f, Often = 0.25f, Patience = 1;
    sinceWay += Step;
    auto isSame = hasWay && (goal - wayTo).Length() < Same;
    if (hasWay && sinceWay < (isSame ? Patience : Often)) return;
    auto remains = RemainingDistance();
    auto isStuck =
        !isHalted && remains > stoppingDistance + 2 * Near && remainedThen - remains < 0.1f * speed;
    sinceWay = 0;
    remainedThen = remains;
    if (isSame && !isStuck) return;

    auto end = map && at.area ? map->Nearest(goal) : std::nullopt;
    if (end) map->FindWay(at, *end, corners);
    if (!end) corners.assign(1, map ? at.place : goal);
    if (corners.empty()) corners.push_back(end->place);
    corner = 0;
    rest = 0;
    for (size_t i = 1; i < corners.size(); ++i) rest += FlatLength(corners[i] - corners[i - 1]);
    wayTo = goal;
    hasWay = true;
    remainedThen = RemainingDistance();
}

void Navigator::PassCorners() {
    constexpr float Close = 0.4f;
    // From a place close to a corner, the straight way to the next corner may still lead through the wall or
    // post that stands there.
    auto isPast = [&] {
        auto distance = FlatLength(corners[corner] - at.place);
        return distance < Near || (distance < Close && (!map || map->IsFree(at, corners[corner + 1])));
    };
    while (corner + 1 < corners.size() && isPast()) {
        rest -= FlatLength(corners[corner + 1] - corners[corner]);
        ++corner;
    }
}

Vector3 Navigator::WantedVelocity() const {
    if (!hasGoal || !hasWay || isHalted) return {};
    auto left = RemainingDistance() - stoppingDistance;
    if (left < Near / 2) return {};
    auto way = corners[corner] - at.place;
    way.y = 0;
    // Metres. A body that was pushed off the map aims this far ahead on the map, so that it comes back.
    // Otherwise things beside the map, for example a pillar, could hold it for ever.
    constexpr float Ahead = 0.4f;
    if (DrivenBody()) way = Normalized(way) * Ahead + at.place - Owner().Position();
    way.y = 0;
    // The highest speed from which it can still stop at the goal if it brakes gently, with half of
    // `acceleration`.
    auto braking = std::sqrt(acceleration * left);
    auto pace = std::min({speed, braking, left / Step});
    auto straight = Normalized(way);
    auto aside = Navigation::Current().KeepAside(self, straight, pace);
    return (aside == straight ? straight : AlongWalls(aside)) * pace;
}

/// Changes a direction that leads into a wall so that it leads along the wall. Otherwise a walker who makes
/// way for somebody would press against the wall, and stay there.
Vector3 Navigator::AlongWalls(const Vector3& direction) const {
    constexpr float Ahead = 0.3f;  // metres
    if (!map || !at.area) return direction;
    auto way = map->Walk(at, at.place + direction * Ahead).place - at.place;
    return Vector3{way.x, 0, way.z} * (1 / Ahead);
}

void Navigator::Move(Body* body) {
    if (body) {
        if (velocity == Vector3{} && !hasGoal) return LetGo(body);
        if (Guide(*body)) return;
        // A body that is stuck, for example at a kerb, is lifted with the speed Climbing (m/s) if it is more
        // than Sunk (metres) below the map.
        constexpr float Climbing = 2, Sunk = 0.03f;
        // If the body moves at less than this share of the wanted speed, something blocks its feet.
        constexpr float Slowed = 0.7f;
        // Seconds for which a body must be slowed before it is lifted. Landing slows it only briefly.
        constexpr float Landing = 0.05f;
        auto isSlowed = FlatLength(body->Velocity()) < Slowed * FlatLength(velocity);
        heldUp = isSlowed ? heldUp + Step : 0;
        auto upward = body->Velocity().y;
        auto deep = at.area ? at.place.y - Owner().Position().y : 0;
        // The map's heights are inexact: a body slightly below the map is no problem. It is lifted only if it
        // has also been slowed for a while, because then something blocks its feet.
        if (deep > Sunk && heldUp > Landing) upward = std::max(upward, std::min(Climbing, deep / Step));
        body->SetVelocity({velocity.x, upward, velocity.z});
        Turn(body, Step);
        return;
    }
    auto to = at.place + velocity * Step;
    if (map && at.area) {
        at = map->Walk(at, to);
    } else {
        at.place = to;
    }
}

/// Moves a walking body and keeps it on the ground without collisions: a ray finds the height of the ground
/// every few steps. Collisions with the ground's mesh would cost more than everything else that the city's
/// people do.
///
/// Returns false if the caller has to move the body, which then collides with the ground as usual. This
/// happens outside the map, where the ray finds no ground, and for a second after something has pushed the
/// body.
bool Navigator::Guide(Body& body) {
    // A change of speed above Push (m/s) means that something pushed the body. Further than Beside (metres)
    // from the map, it is outside. In both cases, physics moves the body for the next Recovery seconds.
    constexpr float Push = 1, Beside = 0.25f, Recovery = 1;
    onItsOwn = std::max(onItsOwn - Step, 0.0f);
    auto isPushed = isGuiding && FlatLength(body.Velocity() - given) > Push;
    auto isOnMap = at.area && FlatLength(at.place - Owner().Position()) < Beside;
    if (isPushed || !isOnMap) onItsOwn = Recovery;
    if (onItsOwn > 0 || (--stepsToLook < 0 && !FindGround(body))) {
        LetGo(&body);
        return false;
    }
    if (!isGuiding) return false;
    // Largest speed up or down, and the upward speed that makes up for gravity in a step; m/s.
    constexpr float Fastest = 4, Weight = 9.81f * Step;
    auto rise = (ground - Owner().Position().y) / (static_cast<float>(stepsToLook + 1) * Step);
    given = {velocity.x, std::clamp(rise, -Fastest, Fastest) + (body.hasWeight ? Weight : 0), velocity.z};
    body.SetVelocity(given);
    Turn(&body, Step);
    return true;
}

/// Looks for the ground where the next steps lead. Returns false if Guide() has to let go of the body,
/// because there is no ground to walk on.
bool Navigator::FindGround(Body& body) {
    // Metres: distance between two rays, height above the feet at which a ray starts, length of a ray, and
    // the largest difference in height that the body can step over.
    constexpr float Apart = 0.35f, Above = 0.7f, Reach = 1.5f, Stride = 0.5f;
    constexpr int Fewest = 2, Most = 12;  // physics steps without a ray between two rays
    auto way = FlatLength(velocity) * Step;
    stepsToLook = way * Most > Apart ? std::max(static_cast<int>(Apart / way), Fewest) : Most;
    auto place = Owner().Position();
    auto ahead = isGuiding ? velocity * (static_cast<float>(stepsToLook + 1) * Step) : Vector3{};
    auto hit = Physics::Current().Cast({place + ahead + Vector3{0, Above, 0}, {0, -1, 0}, Reach});
    auto isGround = hit && hit->collider->form == Form::Mesh && !hit->collider->AttachedTo();
    // Metres. Guiding begins only when the feet are this close to the ground, not while the body falls.
    constexpr float Landed = 0.06f;
    if (!isGround || std::abs(hit->point.y - place.y) > (isGuiding ? Stride : Landed)) return !isGuiding;
    ground = hit->point.y;
    isGuiding = true;
    body.SetGuided(true);
    return true;
}

void Navigator::LetGo(Body* body) {
    if (!std::exchange(isGuiding, false)) return;
    if (body) body->SetGuided(false);
    stepsToLook = 0;
}

void Navigator::Turn(Body* body, float seconds) {
    constexpr float LeastSpeed = 0.1f;
    if (!turns) return;
    auto ahead = Owner().Rotation() * Vector3{0, 0, 1};
    auto most = turnSpeed * seconds;
    auto turn = FlatLength(velocity) < LeastSpeed ? 0 : std::clamp(TurnBetween(ahead, velocity), -most, most);
    if (body) {
        body->SetTurning({0, turn * DegreesToRadians / seconds, 0});
    } else if (turn != 0) {
        Owner().SetRotation(Quaternion::AngleAxis(turn, {0, 1, 0}) * Owner().Rotation());
    }
}

/// Moves the object smoothly: in each frame to a position between those of the last two steps.
void Navigator::OnFrame() {
    if (!moves || IsIdle() || DrivenBody()) return;
    constexpr float Moved = 0.01f;
    // If other code has moved the object, leave it there: NoticePlace() handles this in the next step.
    if ((Owner().Position() - shown).Length() > Moved) return;
    auto& clock = World().Time();
    shown = before + (at.place - before) * clock.StepShare();
    Owner().SetPosition(shown);
    Turn(nullptr, clock.Delta());
    seenPose = Owner().PoseVersion();
}

void RegisterNavigator(TypeRegistry& types) { AddComponent<Navigator>(types, "Platform.Navigator"); }

}  // namespace platform
