#pragma once

#include <vector>

#include "platform/physics/TouchListener.h"

class btCollisionDispatcher;
class btCollisionObject;
class btPersistentManifold;

namespace platform {

struct PhysicsWorld;

/// Compares the touches of each step with those of the step before, and notifies the TouchListeners:
///
///     two colliders                     │ both solid                   │ one is a zone
///     ──────────────────────────────────┼──────────────────────────────┼──────────────
///     begin to touch                    │ OnHit                        │ OnEnter
///     still touch, or are both asleep   │ OnTouching                   │ OnInside
///     no longer touch                   │ forgotten after 0.1 s apart  │ OnLeave
class Touches {
public:
    Touches();
    ~Touches();

    /// Finds what walkers touch. Call it before Bullet's step, which may push these things away.
    void LookAroundWalkers(PhysicsWorld& world);
    /// Finds all other touches, and compares them with those of the last step. Call it after Bullet's step.
    void Look(btCollisionDispatcher& dispatcher);
    /// Calls the listeners, which may destroy or change anything.
    void NotifyListeners();

private:
    struct Touch {
        /// The numbers of both colliders: the lower one is in the upper 32 bits. Touches are sorted by this
        /// value, and listeners are called in this order.
        uint64_t pair = 0;
        Ref<Collider> a, b;
        uint32_t activationOfA = 0, activationOfB = 0;
        uint32_t lastSeen = 0;  ///< number of the step in which the colliders last touched
        bool isZone = false;

        bool Holds() const;  ///< false if either collider was disabled or destroyed since the touch began
    };
    struct Contact {
        uint64_t pair;
        Collider *a, *b;
        const btPersistentManifold* manifold;
        bool isSwapped;  ///< whether `b`, not `a`, belongs to the first object of `manifold`
        bool isZone;
        /// Index in the order in which the contacts were found. Contacts of the same pair are sorted by it.
        size_t order;
    };
    /// A touch that has just begun.
    struct Meeting {
        size_t touch;  ///< index in `touches`
        /// The hit for listeners of collider `a`; those of `b` get it reversed. NotifyListeners() sets `mine`
        /// and `other`.
        Hit hit;
    };

    void Collect(btCollisionDispatcher& dispatcher);
    void Collect(const btPersistentManifold& manifold);
    void Compare();
    void Begin(size_t firstContact);
    Hit Describe(size_t firstContact) const;
    static bool HasListener(Collider& collider);
    static bool HasListener(const btCollisionObject& thing);
    template <class Call>
    static void NotifySide(const Touch& touch, Collider& collider, const char* name, Call call);
    template <class Call>
    static void NotifyBoth(const Touch& touch, const char* name, Call call);

    /// Present touches, sorted by `pair`. `before` has those of the previous step, only during Compare().
    std::vector<Touch> touches, before;
    std::vector<Contact> contacts;
    /// Contacts of walkers. Bullet doesn't find them, because walkers keep a small distance from obstacles.
    std::vector<btPersistentManifold> besideWalkers;
    std::vector<size_t> continuing;  ///< indexes in `touches` of those that began in an earlier step
    std::vector<Meeting> meetings;   ///< touches that have just begun
    std::vector<Touch> ended;        ///< touches of zones that have ended
    uint32_t step = 0;
};

}  // namespace platform
