#pragma once

#include <vector>

#include "platform/physics/TouchListener.h"

class btCollisionDispatcher;
class btCollisionObject;
class btPersistentManifold;

namespace platform {

struct PhysicsWorld;

/// Compares the touches of each step with those of the one before, and tells who listens.
///
///     touching now     │  new: hit, enter        known: touching, inside
///     not any more     │  solid: forgotten after 0.1 s apart        zone: leave
///     both asleep      │  as before
class Touches {
public:
    Touches();
    ~Touches();

    void LookAroundWalkers(PhysicsWorld& world);   ///< before Bullet's step, which throws what they push
    void Look(btCollisionDispatcher& dispatcher);  ///< after it
    void Tell();                                   ///< what has changed; anything may happen meanwhile

private:
    struct Touch {
        uint64_t pair = 0;  ///< the colliders' numbers, the lower one first: the order of telling
        Ref<Collider> a, b;
        uint32_t lifeOfA = 0, lifeOfB = 0;
        uint32_t lastSeen = 0;  ///< step
        bool isZone = false;

        bool Holds() const;  ///< neither has been switched off
    };
    struct Contact {
        uint64_t pair;
        Collider *a, *b;
        const btPersistentManifold* manifold;
        bool isSwapped;  ///< Bullet's first thing is b
        bool isZone;
        size_t order;  ///< in which Bullet tells them
    };
    struct Meeting {
        size_t touch;
        Hit hit;  ///< as a hears it; without references
    };

    void Collect(btCollisionDispatcher& dispatcher);
    void Collect(const btPersistentManifold& manifold);
    void Compare();
    void Begin(size_t firstContact);
    Hit Describe(size_t firstContact) const;
    static bool HasListener(Collider& collider);
    static bool HasListener(const btCollisionObject& thing);
    template <class Call>
    static void TellSide(const Touch& touch, Collider& collider, const char* name, Call call);
    template <class Call>
    static void TellBoth(const Touch& touch, const char* name, Call call);

    std::vector<Touch> touches, before;  ///< by pair
    std::vector<Contact> contacts;
    std::vector<btPersistentManifold> besideWalkers;  ///< of what they keep a little away from
    std::vector<size_t> going;                        ///< touches that go on
    std::vector<Meeting> meetings;                    ///< new ones
    std::vector<Touch> left;
    uint32_t step = 0;
};

}  // namespace platform
