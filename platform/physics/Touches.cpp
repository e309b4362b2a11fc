#include "platform/physics/Touches.h"

#include <algorithm>

#include "platform/physics/PhysicsWorld.h"
#include "platform/physics/Walker.h"
#include "platform/scene/FrameCallbacks.h"

namespace platform {
namespace {

// Steps without contact after which the touch of two solid colliders has ended. With fewer, a box that lands
// on one corner after the other would cause several OnHit.
constexpr uint32_t StepsApart = 5;
constexpr float Near = 0.001f;

bool IsZone(const btCollisionObject& thing) { return !thing.hasContactResponse(); }

bool IsMeeting(const btManifoldPoint& point, bool isZone) {
    return point.getDistance() < (isZone ? 0 : Near) || (!isZone && point.getAppliedImpulse() > 0);
}

/// Whether the bounding boxes overlap. Bullet's contacts don't tell this: it keeps a contact after something
/// has passed through a zone and left it on the far side.
bool AreNear(const btCollisionObject& a, const btCollisionObject& b) {
    auto &first = *a.getBroadphaseHandle(), &second = *b.getBroadphaseHandle();
    return TestAabbAgainstAabb2(first.m_aabbMin, first.m_aabbMax, second.m_aabbMin, second.m_aabbMax);
}

bool HasParts(const btCollisionObject& thing) {
    return thing.getCollisionShape()->getShapeType() == COMPOUND_SHAPE_PROXYTYPE;
}

Vector3 SpeedBefore(const Collider& collider) {
    return collider.AttachedTo() ? collider.AttachedTo()->VelocityBefore() : Vector3{};
}

Hit SeenByOther(Hit hit) {
    hit.speed = -hit.speed;
    for (auto& point : hit.points) point.normal = -point.normal;
    std::swap(hit.mine, hit.other);
    return hit;
}

}  // namespace

const std::vector<std::pair<Component*, TouchListener*>>& TouchListeners::On(const SceneObject& object) {
    if (version == object.ComponentsVersion()) return found;
    version = object.ComponentsVersion();
    found.clear();
    for (auto& component : object.Components()) {
        if (auto listener = dynamic_cast<TouchListener*>(component.Held()))
            found.emplace_back(component.Held(), listener);
    }
    return found;
}

bool Touches::HasListener(Collider& collider) {
    return !collider.listeners.On(collider.Owner()).empty() ||
           (collider.body && !collider.body->listeners.On(collider.body->Owner()).empty());
}

/// Whether any collider of this Bullet object has a listener.
bool Touches::HasListener(const btCollisionObject& thing) {
    auto parts = HasParts(thing)
                     ? static_cast<const btCompoundShape*>(thing.getCollisionShape())->getNumChildShapes()
                     : 1;
    for (int i = 0; i < parts; ++i) {
        if (auto collider = PhysicsWorld::ColliderOf(thing, i); collider && HasListener(*collider))
            return true;
    }
    return false;
}

bool Touches::Touch::Holds() const {
    return a->physics && b->physics && a->activation == activationOfA && b->activation == activationOfB;
}

/// Notifies the listeners on the collider's object, then those on its body's object. Checks before each call
/// whether the touch still holds, because an earlier call may have ended it.
template <class Call>
void Touches::NotifySide(const Touch& touch, Collider& collider, const char* name, Call call) {
    auto body = collider.body;
    auto tell = [&](const std::vector<std::pair<Component*, TouchListener*>>& listeners) {
        for (auto& [component, listener] : listeners) {
            if (!touch.Holds()) return;
            if (!component->IsDestroyed()) CallBack(*component, name, [&] { call(*listener); });
        }
    };
    tell(collider.listeners.On(collider.Owner()));
    if (body && &body->Owner() != &collider.Owner() && touch.Holds()) tell(body->listeners.On(body->Owner()));
}

template <class Call>
void Touches::NotifyBoth(const Touch& touch, const char* name, Call call) {
    if (!touch.Holds()) return;
    NotifySide(touch, *touch.a, name, [&](TouchListener& listener) { call(listener, *touch.b.Held()); });
    if (!touch.Holds()) return;
    NotifySide(touch, *touch.b, name, [&](TouchListener& listener) { call(listener, *touch.a.Held()); });
}

Touches::Touches() = default;
Touches::~Touches() = default;

/// Bullet finds no contacts for walkers, because they stop a little before obstacles. So this looks for
/// colliders that are very near.
void Touches::LookAroundWalkers(PhysicsWorld& world) {
    constexpr float Reach = 1.5f * WalkersSkin;
    struct Neighbours : btBroadphaseAabbCallback, btCollisionWorld::ContactResultCallback {
        bool process(const btBroadphaseProxy* proxy) override {
            auto& thing = *static_cast<btCollisionObject*>(proxy->m_clientObject);
            if (&thing != walker->alone.get() && !IsZone(thing) && HasListener(thing))
                world->bullet.contactPairTest(walker->alone.get(), &thing, *this);
            return true;
        }
        btScalar addSingleResult(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int indexOfA,
                                 const btCollisionObjectWrapper* b, int, int indexOfB) override {
            auto &first = *a->getCollisionObject(), &second = *b->getCollisionObject();
            auto isFirst = &first == walker->alone.get();
            auto other = PhysicsWorld::ColliderOf(isFirst ? second : first, isFirst ? indexOfB : indexOfA);
            if (point.getDistance() > Reach || !other || !PhysicsWorld::MayTouch(*walker, *other) ||
                other->Owner().IsBelow(walker->Owner()))
                return 0;
            point.setDistance(0);
            found->emplace_back(&first, &second, 0, 0.0f, 0.0f).addManifoldPoint(point);
            return 0;
        }
        PhysicsWorld* world;
        Collider* walker;
        std::vector<btPersistentManifold>* found;
    } neighbours;
    neighbours.world = &world;
    neighbours.found = &besideWalkers;
    neighbours.m_closestDistanceThreshold = Reach;
    besideWalkers.clear();
    for (auto walker : world.walkers) {
        neighbours.walker = walker;
        btVector3 lower, upper, reach(Reach, Reach, Reach);
        walker->shape->getAabb(walker->alone->getWorldTransform(), lower, upper);
        world.broadphase.aabbTest(lower - reach, upper + reach, neighbours);
    }
}

void Touches::Look(btCollisionDispatcher& dispatcher) {
    ++step;
    Collect(dispatcher);
    Compare();
}

void Touches::NotifyListeners() {
    for (auto& touch : ended)
        NotifyBoth(touch, "OnLeave",
                   [](TouchListener& listener, Collider& other) { listener.OnLeave(other); });
    for (auto& meeting : meetings) {
        auto& touch = touches[meeting.touch];
        if (touch.isZone) {
            NotifyBoth(touch, "OnEnter",
                       [](TouchListener& listener, Collider& other) { listener.OnEnter(other); });
            continue;
        }
        meeting.hit.mine = touch.a;
        meeting.hit.other = touch.b;
        auto seenByOther = SeenByOther(meeting.hit);
        NotifyBoth(touch, "OnHit", [&](TouchListener& listener, Collider& other) {
            listener.OnHit(&other == touch.b.Held() ? meeting.hit : seenByOther);
        });
    }
    for (auto at : continuing) {
        auto& touch = touches[at];
        if (touch.isZone) {
            NotifyBoth(touch, "OnInside",
                       [](TouchListener& listener, Collider& other) { listener.OnInside(other); });
        } else {
            NotifyBoth(touch, "OnTouching",
                       [](TouchListener& listener, Collider& other) { listener.OnTouching(other); });
        }
    }
    ended.clear();
    meetings.clear();
}

/// Collects the contacts that have a listener. Pairs that are asleep are left out: Compare() keeps their
/// touches.
void Touches::Collect(btCollisionDispatcher& dispatcher) {
    contacts.clear();
    for (int i = 0; i < dispatcher.getNumManifolds(); ++i) Collect(*dispatcher.getManifoldByIndexInternal(i));
    for (auto& manifold : besideWalkers) Collect(manifold);
    std::ranges::sort(contacts, {}, [](auto& contact) { return std::pair(contact.pair, contact.order); });
}

void Touches::Collect(const btPersistentManifold& manifold) {
    auto &first = *manifold.getBody0(), &second = *manifold.getBody1();
    if (!first.isActive() && !second.isActive()) return;
    auto isZone = IsZone(first) || IsZone(second);
    if (isZone && !AreNear(first, second)) return;
    auto hasParts = HasParts(first) || HasParts(second);
    for (int k = 0; k < manifold.getNumContacts(); ++k) {
        auto& point = manifold.getContactPoint(k);
        if (!IsMeeting(point, isZone)) continue;
        auto a = PhysicsWorld::ColliderOf(first, point.m_index0);
        auto b = PhysicsWorld::ColliderOf(second, point.m_index1);
        if (!a || !b) continue;
        auto isSwapped = a->number > b->number;
        if (isSwapped) std::swap(a, b);
        if (HasListener(*a) || HasListener(*b)) {
            contacts.push_back({static_cast<uint64_t>(a->number) << 32 | b->number, a, b, &manifold,
                                isSwapped, isZone, contacts.size()});
        }
        if (!hasParts) break;
    }
}

/// Goes through the old touches and the new contacts side by side, as both are sorted by `pair`.
void Touches::Compare() {
    std::swap(touches, before);
    touches.clear();
    continuing.clear();
    size_t at = 0;
    auto beginUpTo = [&](uint64_t pair) {
        while (at < contacts.size() && contacts[at].pair < pair) {
            auto first = at;
            while (at < contacts.size() && contacts[at].pair == contacts[first].pair) ++at;
            Begin(first);
        }
    };
    for (auto& touch : before) {
        beginUpTo(touch.pair);
        auto isSeen = at < contacts.size() && contacts[at].pair == touch.pair;
        // The touch ended when one of its colliders was disabled. If the colliders touch again by now, their
        // contacts are left for beginUpTo(), which begins a new touch.
        if (!touch.Holds()) continue;
        while (at < contacts.size() && contacts[at].pair == touch.pair) ++at;
        if (isSeen || (PhysicsWorld::IsAsleep(*touch.a) && PhysicsWorld::IsAsleep(*touch.b))) {
            touch.lastSeen = step;
            continuing.push_back(touches.size());
        } else if (touch.isZone) {
            ended.push_back(std::move(touch));
            continue;
        } else if (touch.lastSeen + StepsApart < step) {
            continue;
        }
        touches.push_back(std::move(touch));
    }
    beginUpTo(~uint64_t(0));
    before.clear();
}

void Touches::Begin(size_t firstContact) {
    auto& contact = contacts[firstContact];
    meetings.push_back({touches.size(), contact.isZone ? Hit{} : Describe(firstContact)});
    touches.push_back({contact.pair, contact.a, contact.b, contact.a->activation, contact.b->activation, step,
                       contact.isZone});
}

Hit Touches::Describe(size_t firstContact) const {
    Hit hit;
    auto& first = contacts[firstContact];
    hit.speed = SpeedBefore(*first.b) - SpeedBefore(*first.a);
    const btPersistentManifold* seen = nullptr;
    for (auto at = firstContact; at < contacts.size() && contacts[at].pair == first.pair; ++at) {
        auto manifold = contacts[at].manifold;
        if (manifold == seen) continue;
        seen = manifold;
        for (int k = 0; k < manifold->getNumContacts(); ++k) {
            auto& point = manifold->getContactPoint(k);
            if (!IsMeeting(point, false)) continue;
            hit.impulse += point.getAppliedImpulse();
            if (hit.pointCount == static_cast<int>(hit.points.size())) continue;
            // The normal points from Bullet's second object to its first.
            auto normal = FromBullet(point.m_normalWorldOnB);
            hit.points[hit.pointCount++] = {FromBullet(point.getPositionWorldOnB()),
                                            contacts[at].isSwapped ? -normal : normal};
        }
    }
    return hit;
}

}  // namespace platform
